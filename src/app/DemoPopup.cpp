#include "app/DemoPopup.h"
#include "ui/nls/TextId.h"

DemoPopup& DemoPopup::Init(int level) {
    title->SetText(TextId::start_match3_level_number.GetText(level));
    closeBtn->onClick.Add(this, [this] { HideAndClose(); });
    playBtn->onClick.Add(this, [this] {
        onPlay();
        HideAndClose();
    });
    Initialized();
    return *this;
}

void DemoTown::OnCreated() {
    levelBtn->onClick.Add(this, [this] { Open(); });
}
