#pragma once
#include "ui/screens/CommonPopup.h"
#include "ui/screens/Templates.h"
#include "ui/widgets/Btn.h"

// For developers: a message or a question, in English only.
class TextMessagePopup : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"TextMessagePopup"};
    Ref<Label> message;
    Ref<Btn> continueBtn, yesBtn, noBtn;
    FIELDS_ON(CommonPopup, message, continueBtn, yesBtn, noBtn)

    enum ButtonType { Continue = 1, Yes = 2, No = 4 };
    Listeners<ButtonType> callback;
    TextMessagePopup& Init(const std::string& text, int buttons, std::function<void(ButtonType)> onAnswer);
};
