#include "social/SocialUserModuleImpl.h"
#include "commands/core/CommandsModule.h"
#include "commands/families/Settings.h"
#include "commands/sync/SyncRecords.h"
#include "engine/draw/Font.h"
#include "foundation/Log.h"
#include "social/OkApi.h"
#include "ui/events/UIEventManager.h"
#include "ui/events/UIEvents.h"

static const Log logger = Log::create<SocialUserModule>();

void SocialUserModuleImpl::Init(const std::optional<PayloadSocialDto>& socialDto) {
    const auto& page = app.platform.UserData;
    if (app.platform.isOk) Start(AskOk());
    else if (app.platform.isIg && page && page->ig) SetNickAvatar(page->ig->playerName, page->ig->playerPhoto);
    else if (app.platform.isDrg && socialDto) SetNickAvatar(socialDto->firstName, socialDto->pictureUrl);
    else if (app.platform.isVk || app.platform.isMm || app.platform.isFs) AskPage();
    if (!app.platform.isFacebookAllowed) return;
    // Uses the picture from an earlier login.
    if (const auto picture = app.Get<FacebookModule>().GetSelfAvatar()) SetAvatar(picture);
}
Task<> SocialUserModuleImpl::AskOk() {
    try {
        if (const auto found = co_await OkApi::GetFirstNameAndPicUrl(app.platform)) SetNickAvatar(found->firstName, found->pictureUrl);
    } catch (const Error&) {
        logger.info("The player's name and picture can't be requested from the network:", std::current_exception());
    }
}

// The networks vk, mm and fs give the player's name and picture only to a script on their page.
void SocialUserModuleImpl::AskPage() {
    app.Get<NetworkPage>().AskWhoPlays([self = Ref(this)](const JsonValue& answer) {
        if (!self || !answer.IsObject()) return;
        auto text = [&answer](const char* key) {
            const JsonValue* value = answer.Find(key);
            return value && value->IsText() ? std::optional(value->Text()) : std::nullopt;
        };
        self->SetNickAvatar(text("firstName"), text("pictureUrl"));
    });
}

void SocialUserModuleImpl::SetAvatar(std::optional<AvatarPic> avatar) {
    selfAvatar = std::move(avatar);
    UIEventManager::OnEvent(PlayerAvatarChangedEvent());
}
// Ignores a name that our font can't write, because it would be a row of boxes: the player is then asked for another one.
void SocialUserModuleImpl::SetNickIfEmpty(const std::string& nick) {
    if (Font::CanWrite(nick) && app.player().social.nick.value_or("").empty())
        app.commands->ExecuteOrFail(SocialUpdateUserNickCommand{nick});
}
void SocialUserModuleImpl::SetNickAvatar(const std::optional<std::string>& firstName, const std::optional<std::string>& pictureUrl) {
    if (firstName && !firstName->empty()) SetNickIfEmpty(*firstName);
    SetAvatar(pictureUrl && !pictureUrl->empty() ? std::optional<AvatarPic>(AvatarPicUrl{*pictureUrl}) : std::nullopt);
}
