#include "app/DemoPopup.h"
#include "engine/Resources.h"

static constexpr float duration = 0.25f;        // seconds, of opening and closing

void DemoPopup::OnCreated() {
    closeBtn->onClick.Add(this, [this] { Close(); });
    playBtn->onClick.Add(this, [this] {
        onPlay();
        Close();
    });
    float dimmed = blackVeil->color.a;
    blackVeil->color.a = 0;
    Tweens::Fade(blackVeil.get(), dimmed, duration);
    root->transform->SetLocalScale(0);
    root->interactable = false;
    Tweens::Scale(root->transform, 1, duration).SetEase(Ease::OutBack).OnComplete([this] { root->interactable = true; });
}

void DemoPopup::SetLevel(int number) { title->SetText(fmt::format("Level {}", number)); }

void DemoPopup::Close() {
    if (!root->interactable) return;
    root->interactable = false;
    Tweens::Fade(blackVeil.get(), 0, duration);
    Tweens::Scale(root->transform, 0, duration).SetEase(Ease::InBack).OnComplete([this] { object->Destroy(); });
}

void DemoTown::OnCreated() {
    levelBtn->onClick.Add(this, [this] { Open(); });
}

void DemoTown::Open() {
    if (popup) return;
    popup = Resources::LoadTemplate("DemoPopup")->Copy(transform).Need<DemoPopup>();
    popup->SetLevel(12);
}
