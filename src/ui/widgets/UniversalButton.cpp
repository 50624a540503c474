#include "ui/widgets/UniversalButton.h"
#include "engine/EngineLog.h"
#include "foundation/CollectionUtils.h"
#include "ui/helpers/ResourcesHelper.h"
#include "ui/helpers/SceneHelpers.h"
#include "ui/nls/TextId.h"
#include "ui/sound/Sounds.h"

void UniversalButton::OnCreated() {
    if (!groupName.empty()) {
        group.push_back(this);
        selected = false;
    }
    SelectToggle(selected, true);
}
void UniversalButton::OnDoDestroy() {
    std::erase(group, this);
    onClickEvent.Clear();
    onClickCallback = nullptr;
}

void UniversalButton::OnPointerClick(PointerEvent& event) {
    if (event.button != 0 || !IsActiveAndEnabled() || !Target().IsInteractable()) return;
    EngineLog::Breadcrumb("ui.click", TransformExtensions::GetSceneObjectPathNavStyle(*transform));
    if (IsToggleButton()) InternalToggle();
    else Press();
}
void UniversalButton::Press() {
    Sounds::PlayClick();
    if (auto call = onClickCallback) call(); // a copy, because the callback may set another one
    onClickEvent(*this);
}

// ---- switches

void UniversalButton::SelectToggle(bool value, bool forceNotify) {
    const bool isGrouped = Contains(group, this);
    if (!checkMark || (selected && isGrouped)) return; // a group's selected button stays selected until another one is
    selected = value;
    ShowState();
    if (forceNotify) onClickEvent(*this);
    for (UniversalButton* other : group) {
        if (other == this || other->groupName != groupName) continue;
        other->selected = false;
        other->ShowState();
    }
}
void UniversalButton::ShowState() {
    if (checkMark) checkMark->object->SetActive(selected);
    if (label && !GetActualTextData().TextData.empty()) LocalizedText::Of(*label).Initialize(GetActualTextData());
}

// ---- looks

void UniversalButton::SetEnabled(bool value) {
    Target().SetInteractable(value);
    if (auto* effect = object->Get<GrayscaleEffect>()) value ? effect->Hide() : effect->Show();
}
void UniversalButton::SetStates(SpriteRef normal, SpriteRef pressed, SpriteRef disabled) {
    Target().looks.pressed = std::move(pressed);
    Target().looks.disabled = std::move(disabled);
    Target().SetSprite(std::move(normal));
}

LocalizedText& UniversalButton::LabelFor(const std::string& complaint) {
    if (!label) label = object->GetInChildren<Label>();
    if (!label) throw Error(complaint);
    return LocalizedText::Of(*label);
}
void UniversalButton::SetLocalizedText(const TextId0& id) { SetLocalizedText(id.Key()); }
void UniversalButton::SetLocalizedText(const std::string& textId) {
    if (!textId.empty()) LabelFor("No label defined for button with text " + textId).Initialize(textId);
}
void UniversalButton::SetLocalizedText(UILocalizedTextData text) {
    LocalizedText& shown = LabelFor("Localized text not exist for " + text.ToString());
    if (!text.TextData.empty()) shown.Initialize(std::move(text));
}
void UniversalButton::SetTexts(UILocalizedTextData checked, UILocalizedTextData notChecked) {
    checkedTextData = std::move(checked);
    uncheckedTextData = std::move(notChecked);
    ShowState();
}
Label& UniversalButton::TextLabel() {
    if (label) return *label;
    if (Label* found = object->GetInChildren<Label>(true)) return *found;
    throw Error("UI Text not Exist!");
}

void UniversalButton::SetIcon(const std::string& path) { SetIcon(ResourcesHelper::LoadSprite(path)); }
void UniversalButton::SetIcon(SpriteRef sprite) {
    if (!icon) throw Error("Icon image not setted!");
    const bool isThere = static_cast<bool>(sprite);
    icon->sprite = std::move(sprite);
    SetIconVisibility(isThere);
}
void UniversalButton::SetIconVisibility(bool isVisible) {
    if (icon) icon->object->SetActive(isVisible);
}
