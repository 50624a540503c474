#include "social/EditProfilePopup.h"
#include "commands/core/CommandsModule.h"
#include "commands/families/Settings.h"
#include "engine/draw/Screen.h"
#include "foundation/TextParser.h"
#include "ui/nls/TextId.h"
#include "ui/services/People.h"

EditProfilePopup& EditProfilePopup::Init(App& newApp, OwnFace& face) {
    app = &newApp;
    for (auto& button : {closeBtn, blackVeil}) button->onClick.Add(this, [this] { HideAndClose(); });
    okBtn->onClick.Add(this, [this] { SaveAndClose(); });
    input->onSubmit.Add(this, [this](const std::string&) { SaveAndClose(); });
    const PlayerSocial& social = app->player().social;
    input->SetValue(social.nick.value_or(""));
    avatarId = social.avatarEmbedded.value_or(1);
    if (app->Get<FacebookModule>().IsConnected() || app->platform.hasUserAvatar) SetSocialAvatar(face);
    else FillDefaultAvatars();
    avatarTemplate->SetActive(false);
    Initialized();
    return *this;
}

SceneObject& EditProfilePopup::AddEntry() { return avatarTemplate->Copy(avatarContainer->transform); }
void EditProfilePopup::FillDefaultAvatars() {
    for (int avatar = 1; avatar <= PlayerSocial::lastAvatar; ++avatar) {
        SceneObject& entry = AddEntry();
        entry.name = std::to_string(avatar);
        entry.Find("image")->Need<Image>().sprite = ResourcesHelper::LoadSprite(AvatarPicResource::Embedded(avatar).path);
        entry.Need<Btn>().onClick.Add(this, [this, avatar] { Choose(avatar); });
    }
    Choose(avatarId);
    FitFingers();
}
// On a phone there are fewer in a row, and one scrolls to the others. The chosen one can be seen.
void EditProfilePopup::FitFingers() {
    constexpr float finger = 9;                         // millimetres
    const Vec2 usual = avatarContainer->cellSize, gap = avatarContainer->spacing;
    const float width = faces->viewport->Size().x, least = finger * Screen::Millimetre() * usual.x / usual.y;
    if (least <= usual.x) return;
    const int columns = std::max(1, static_cast<int>((width + gap.x) / (least + gap.x)));
    const float cell = (width + gap.x) / static_cast<float>(columns) - gap.x;
    avatarContainer->columns = columns;
    avatarContainer->cellSize = {cell, cell * usual.y / usual.x};
    avatarTemplate->SetActive(false);                   // takes no place
    Layout::RebuildNow(*faces->content);
    const int lastRow = (PlayerSocial::lastAvatar - 1) / columns;
    faces->SetPosition({0, 1 - static_cast<float>((avatarId - 1) / columns) / static_cast<float>(std::max(1, lastRow))});
}
// The picture from a social network. It can only be changed there.
void EditProfilePopup::SetSocialAvatar(OwnFace& face) {
    SceneObject& entry = AddEntry();
    face.ShowIn(*app, entry.Find("image")->Need<Image>());
    entry.Find("stroke")->SetActive(true);
}
void EditProfilePopup::Choose(int avatar) {
    avatarId = avatar;
    for (Transform* entry : avatarContainer->transform->Children())
        entry->object->Find("stroke")->SetActive(entry->object->name == std::to_string(avatar));
}

void EditProfilePopup::SaveAndClose() {
    input->SetValue(std::string(TextParser::Trim(input->Value())));
    if (input->Value().empty()) {
        if (!flyText->IsPlayAnimNow)
            flyText->PlayFlyTextAnim({.distance = 50, .text = TextId::editProfilePopup_tooltip.GetText(), .duration = 1.5f});
        return;
    }
    app->commands->ExecuteOrFail(SetSocialDataCommand{avatarId, input->Value()});
    HideAndClose();
}
