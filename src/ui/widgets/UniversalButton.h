#pragma once
#include <any>
#include "ui/nls/LocalizedText.h"
#include "ui/screens/UiBase.h"
#include "ui/widgets/Btn.h"

// A button, a switch with a check mark, or a member of a group in which only one is selected. The template decides which: a
// "checkMark" makes it a switch, a groupName a member of that group. Groups with the same name are one group, even on different
// screens.
class UniversalButton : public UIElement, public PointerClickHandler {
public:
    Optional<Label> label;
    Optional<Image> icon, checkMark;
    std::string groupName;
    bool selected = true; // whether a switch is on
    FIELDS(label, icon, checkMark, groupName, selected)

    void SetCallback(std::function<void()> callback) { onClickCallback = std::move(callback); }
    Listeners<UniversalButton&> onClickEvent; // raised when the button is clicked or switched
    std::any data;                            // for any use by the button's owner

    void Press();
    void InternalToggle() { SelectToggle(!selected, true); }
    void SelectToggle(bool value, bool forceNotify);
    bool IsToggleButton() const { return static_cast<bool>(checkMark); }

    bool Enabled() const { return Target().interactable; }
    void SetEnabled(bool value); // grey while disabled, if its object has a GrayscaleEffect
    void SetStates(SpriteRef normal, SpriteRef pressed, SpriteRef disabled);

    // Set the label's text. SetTexts sets two: one for a switch that is on, one for a switch that is off.
    void SetLocalizedText(const TextId0& id);
    void SetLocalizedText(const std::string& textId);
    void SetLocalizedText(UILocalizedTextData text);
    void SetTexts(UILocalizedTextData checked, UILocalizedTextData notChecked);
    const UILocalizedTextData& GetActualTextData() const { return selected ? checkedTextData : uncheckedTextData; }
    void SetLabel(std::string text) { TextLabel().SetText(std::move(text)); } // the same in every language
    void SetLabelVisibility(bool isVisible) { TextLabel().object->SetActive(isVisible); }
    bool LabelVisibility() { return TextLabel().object->IsActive(); }

    void SetIcon(const std::string& path); // a missing picture is logged, and hides the icon
    void SetIcon(SpriteRef sprite);
    void SetIconVisibility(bool isVisible);
    bool IconVisibility() const { return icon && icon->object->IsActive(); }

    void OnPointerClick(PointerEvent& event) override;
    void OnCreated() override;

protected:
    void OnDoDestroy() override;

private:
    Selectable& Target() const { return object->Need<Selectable>(); }
    LocalizedText& LabelFor(const std::string& complaint);
    Label& TextLabel();
    void ShowState();
    static inline std::vector<UniversalButton*> group; // all buttons of all groups

    UILocalizedTextData uncheckedTextData, checkedTextData;
    std::function<void()> onClickCallback;
};
