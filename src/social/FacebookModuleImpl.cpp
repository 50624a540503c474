#include "social/FacebookModuleImpl.h"
#include <filesystem>
#include "commands/core/CommandsModule.h"
#include "commands/families/Bonuses.h"
#include "commands/families/Settings.h"
#include "engine/draw/Texture.h"
#include "engine/files/AtomicWrite.h"
#include "engine/files/Files.h"
#include "foundation/GameSettings.h"
#include "social/SocialUserModuleImpl.h"
#include "ui/events/UIEventManager.h"
#include "ui/services/Town.h"

static const Log logger = Log::create<FacebookModule>();
static constexpr size_t largestPicture = 2'000'000; // bytes
static const std::vector<std::string> permissions = {"public_profile"};

FacebookModuleImpl::FacebookModuleImpl(App& app) : app(app), http("FacebookModule", 3, Files::DataFolder()) {}
std::string FacebookModuleImpl::PicturePath() { return Files::DataFolder() + "/facebook-picture.jpg"; }

bool FacebookModuleImpl::IsConnected() const { return app.platform.isFacebookAllowed && app.player().facebook.GetUserId(); }

// ---- login and logout

void FacebookModuleImpl::Init(std::function<void()> onInitComplete) {
    if (!IsAvailable() || IsInitialized()) return;
    logger.info("Initializing app");
    Sdk().Init([self = Ref(this), onInitComplete = std::move(onInitComplete)] {
        if (!self) return;
        if (onInitComplete) onInitComplete();
        self->OnInitComplete();
    });
}
void FacebookModuleImpl::OnInitComplete() {
    logger.info(fmt::format("IsLoggedIn: {}", IsLoggedIn()));
    if (IsLoggedIn()) OnLoggedIn();
    else if (app.platform.isFb) // a page on Facebook needs a login, so a player who refuses is asked again
        Sdk().LogIn(permissions, [self = Ref(this)] {
            if (self) self->Invoke(1, [self] { self->OnInitComplete(); });
        });
    for (auto& action : std::exchange(delayedActions, {})) action();
}

// Calls `onResult` after `longestLogin` at the latest, even if the library never replies. A login that takes longer still counts.
void FacebookModuleImpl::Connect(std::function<void()> onResult) {
    auto answer = [onResult = std::make_shared<std::function<void()>>(std::move(onResult))] {
        const auto call = std::exchange(*onResult, {});
        if (call) call();
        return call != nullptr;
    };
    Invoke(longestLogin, answer);
    logger.info("Connect");
    Sdk().LogIn(permissions, [self = Ref(this), answer] {
        if (self) logger.info(fmt::format("FB.IsLoggedIn: {}", self->IsLoggedIn()));
        if (!answer() && self && self->IsLoggedIn()) self->OnLoggedIn();
    });
}

void FacebookModuleImpl::OnLoggedIn() {
    logger.info("OnLoggedIn");
    // Listeners are notified now, because the network may never send the player's data.
    UIEventManager::OnEvent(FacebookConnectDisconnectEvent());
    app.Get<TownScreen>().RecheckTasks(); // so that the town shows the gift for a first login
    Sdk().Get("/me?fields=id,first_name,picture.width(320).height(320)", [self = Ref(this)](const JsonValue& reply) {
        if (self && self->IsLoggedIn()) self->TakeUserData(reply);
    });
}
void FacebookModuleImpl::TakeUserData(const JsonValue& reply) {
    if (!reply.Find("id")) return logger.info("The reply doesn't contain the player's id; the stored data stays");
    app.commands->ExecuteOrFail(FacebookUpdateUserCommand{reply});
    auto& social = app.Get<SocialUserModule>();
    if (const JsonValue* name = reply.Find("first_name"); name && name->IsText()) social.SetNickIfEmpty(name->Text());
    const JsonValue* picture = reply.Find("picture");
    const JsonValue* data = picture ? picture->Find("data") : nullptr;
    if (const JsonValue* url = data ? data->Find("url") : nullptr; url && url->IsText()) Start(LoadAndSavePic(url->Text()));
}

// Stores the downloaded file only if it is a picture, and only if the player is still logged in.
Task<> FacebookModuleImpl::LoadAndSavePic(std::string url) {
    if (!IsSafeAddress(url)) {
        logger.warn("The player's picture isn't downloaded, because its address isn't https");
        co_return;
    }
    try {
        const std::string bytes = co_await http.Get(url, false);
        if (bytes.size() > largestPicture || DecodePicture(bytes).IsEmpty())
            throw ArgumentError("The downloaded file is no picture, or too large");
        if (!IsLoggedIn()) co_return;
        AtomicWrite(PicturePath(), bytes);
        app.Get<SocialUserModule>().SetAvatar(GetSelfAvatar());
    } catch (const Error&) {
        logger.info("The player's picture can't be updated:", std::current_exception());
    }
}

void FacebookModuleImpl::Disconnect() {
    Sdk().LogOut();
    app.commands->ExecuteOrFail(FacebookDisconnectCommand());
    Files::Delete(PicturePath());
    app.Get<SocialUserModule>().SetAvatar(std::nullopt);
}

// ---- for other features

std::optional<AvatarPic> FacebookModuleImpl::GetSelfAvatar() const {
    if (!IsConnected() || !std::filesystem::exists(PicturePath())) return std::nullopt;
    return AvatarPicFile{PicturePath()};
}
std::optional<AvatarPic> FacebookModuleImpl::GetAvatarForId(const std::string& fbUserId, int width) const {
    const std::string& server = GameSettings::Get().facebookServer;
    if (server.empty()) return std::nullopt;
    return AvatarPicUrl{fmt::format("{}/v16.0/{}/picture?type=square&width={}&height={}", server, EscapeForUrl(fbUserId), width, width)};
}
bool FacebookModuleImpl::MaybeDoLoginReward() {
    if (app.platform.isSocialNetwork || !IsInitialized() || !IsLoggedIn() || !FacebookLoginRewardCommand().Validate(*app.game))
        return false;
    app.commands->ExecuteOrFail(FacebookLoginRewardCommand());
    return true;
}
void FacebookModuleImpl::LogInAppPurchase(const std::string& currency, double amount) {
    if (!IsAvailable()) return;
    auto log = [this, currency, amount] { Sdk().LogPurchase(amount, currency); };
    if (IsInitialized()) log();
    else delayedActions.push_back(log);
}
