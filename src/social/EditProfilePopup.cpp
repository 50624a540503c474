#include "social/EditProfilePopup.h"
#include "commands/core/CommandsModule.h"
#include "commands/families/Settings.h"
#include "engine/draw/Screen.h"
#include "ui/nls/TextId.h"
#include "ui/services/People.h"

EditProfilePopup& EditProfilePopup::Init(App& newApp, PlayerAvatar& avatar) {
    app = &newApp;
    for (auto& button : {closeBtn, blackVeil}) button->onClick.Add(this, [this] { HideAndClose(); });
    okBtn->onClick.Add(this, [this] { SaveAndClose(); });
    input->onSubmit.Add(this, [this](const std::string&) { SaveAndClose(); });
    const PlayerSocial& social = app->player().social;
    input->SetValue(social.nick.value_or(""));
    avatarId = social.avatarEmbedded.value_or(1);
    // hasUserAvatar only means that the network has pictures. It may not have sent one for this player.
    const bool hasPicture = app->platform.hasUserAvatar && app->Get<SocialUserModule>().GetSelfAvatar();
    if (app->Get<FacebookModule>().IsConnected() || hasPicture) SetSocialAvatar(avatar);
    else FillDefaultAvatars();
    Initialized();
    return *this;
}

SceneObject& EditProfilePopup::AddEntry() {
    SceneObject& entry = avatarTemplate->Copy(avatarContainer->transform);
    entry.SetActive(true);
    return entry;
}
void EditProfilePopup::FillDefaultAvatars() {
    for (int avatar = 1; avatar <= PlayerSocial::lastAvatar; ++avatar) {
        SceneObject& entry = AddEntry();
        entry.name = std::to_string(avatar);
        entry.Find("image")->Need<Image>().sprite = ResourcesHelper::LoadSprite(AvatarPicResource::Embedded(avatar).path);
        entry.Need<Btn>().onClick.Add(this, [this, avatar] { Choose(avatar); });
    }
    Choose(avatarId);
}
void EditProfilePopup::OnUpdate() {
    const float now = Screen::Fingertip() / transform->LocalScale().x;
    if (std::exchange(fingertip, now) != now) FitFingers();
}
// Makes the avatars large enough for a finger. If they don't all fit, as on a phone, the list can be scrolled. Its last visible row
// is cut in half, to show that there are more. The selected avatar is scrolled into view.
void EditProfilePopup::FitFingers() {
    GridLayout& grid = *avatarContainer;
    const Vec2 gap = grid.spacing, room = faces->viewport->Size() - Vec2{2 * grid.padding[0], 2 * grid.padding[2]} + gap;
    constexpr float allFit = 108; // at this size, seven rows of seven
    const float least = std::max(allFit, fingertip);
    grid.columns = std::max(1, static_cast<int>(room.x / (least + gap.x)));
    const float rows = least == allFit ? 7 : std::max(1.0f, std::floor(room.y / (least + gap.y) - 0.5f)) + 0.5f;
    grid.cellSize = Vec2{room.x / static_cast<float>(grid.columns), room.y / rows} - gap;
    Layout::RebuildNow(*faces->content);
    const int lastRow = std::max(1, (PlayerSocial::lastAvatar - 1) / grid.columns);
    faces->SetPosition({0, 1 - static_cast<float>((avatarId - 1) / grid.columns) / static_cast<float>(lastRow)});
}
// Shows only the picture from the social network, because it can only be changed there.
void EditProfilePopup::SetSocialAvatar(PlayerAvatar& avatar) {
    SceneObject& entry = AddEntry();
    avatar.ShowIn(*app, entry.Find("image")->Need<Image>());
    entry.Find("stroke")->SetActive(true);
}
void EditProfilePopup::Choose(int avatar) {
    avatarId = avatar;
    for (Transform* entry : avatarContainer->transform->Children())
        entry->object->Find("stroke")->SetActive(entry->object->name == std::to_string(avatar));
}

// Besides the ordinary space, keyboards can type other kinds of spaces. These are all the kinds that the font contains.
static std::string WithoutBlanksAround(std::string_view name) {
    static constexpr std::string_view blanks[] = {" ", "\u00A0", "\u2007", "\u2008", "\u2009", "\u200A", "\u200B"};
    for (size_t before = 0; before != name.size();) {
        before = name.size();
        for (const std::string_view blank : blanks) {
            if (name.starts_with(blank)) name.remove_prefix(blank.size());
            if (name.ends_with(blank)) name.remove_suffix(blank.size());
        }
    }
    return std::string(name);
}
void EditProfilePopup::SaveAndClose() {
    input->SetValue(WithoutBlanksAround(input->Value()));
    if (input->Value().empty()) {
        if (!flyText->IsPlayAnimNow)
            flyText->PlayFlyTextAnim({.distance = 50, .text = TextId::editProfilePopup_tooltip.GetText(), .duration = 1.5f});
        return;
    }
    app->commands->ExecuteOrFail(SetSocialDataCommand{avatarId, input->Value()});
    HideAndClose();
}
