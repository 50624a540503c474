#pragma once
#include "engine/draw/Label.h"
#include "engine/ui/Selectable.h"

// The button of all screens. Add a handler for its taps:
//
//     buyBtn->onClick.Add(this, [this] { Buy(); });
using Btn = Button;

// A button whose text is set by code.
class BtnTextRich : public Btn {
public:
    Ref<Label> buttonText;
    FIELDS_ON(Btn, buttonText)
    const std::string& Text() const { return buttonText->Text(); }
    void SetText(std::string text) { buttonText->SetText(std::move(text)); }
};
using BtnTextLegacy = BtnTextRich; // for plain text; the same class, because a Label can show both

// Turns pictures grey and back.
class GrayscaleEffect : public Component {
public:
    std::vector<Optional<Image>> imageList; // if empty: all images of this object and of active objects below it
    FIELDS(imageList)
    void Show() { SetGrey(true); }
    void Hide() { SetGrey(false); }
    void OnCreated() override;

private:
    void SetGrey(bool grey);
};
