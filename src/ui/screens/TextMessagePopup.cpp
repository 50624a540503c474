#include "ui/screens/TextMessagePopup.h"
#include "engine/draw/Canvas.h"

TextMessagePopup& TextMessagePopup::Init(const std::string& text, int buttons, std::function<void(ButtonType)> onAnswer) {
    object->Need<Canvas>().sortingOrder = CanvasSortOrder::systemErrorPopup;
    message->SetText(text);
    HideCloseButton();
    HideTitle();
    if (onAnswer) callback.Add(std::move(onAnswer));
    for (auto [button, type] : {std::pair(continueBtn.get(), Continue), std::pair(yesBtn.get(), Yes), std::pair(noBtn.get(), No)}) {
        button->object->SetActive(buttons & type);
        button->onClick.Add(this, [this, type] {
            HideAndClose();
            callback(type);
        });
    }
    Initialized();
    return *this;
}
