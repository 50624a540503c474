#include "analytics/UserAnalyticsManagerImpl.h"
#include "foundation/GameSettings.h"
#include "foundation/Log.h"
#include "foundation/http/Requests.h"
#include "ui/Consent.h"

static const Log logger = Log::create<UserAnalyticsManager>();
static constexpr int timeout = 30; // seconds

UserAnalyticsManagerImpl::UserAnalyticsManagerImpl(App& app) : app(app) { loading = Start(LoadData()); }

Task<> UserAnalyticsManagerImpl::LoadData() {
    co_await Until([this] { return HasConsent(app); });
    if (!co_await GetPlayerInfo()) co_return;
    userAnalyticsCallbacks.InvokeAll("UserAnalyticsManager", *profile);
    userAnalyticsCallbacks.Clear();
}

Task<std::optional<UserAnalyticsDto>> UserAnalyticsManagerImpl::GetPlayerInfo() {
    if (const UserAnalyticsDto* known = GetCachedPlayerInfo()) co_return *known;
    if (!HasConsent(app)) co_return std::nullopt;
    profile.reset();
    const std::string id = app.player().userId, server = OnlySafeAddress(GameSettings::Get().profilesServer, "The profilesServer", logger);
    UserAnalyticsDto answer;
    if (!server.empty()) {
        logger.info("Loading player data");
        const std::string url = fmt::format("{}/api/v1/app/zq/user/{}/lifetime", server, EscapeForUrl(id));
        const auto reply = co_await Requests::ExecuteJson<UserAnalyticsDto>([url] { return Requests::MakeGet(url, timeout); });
        try {
            if (reply.IsLeft()) std::rethrow_exception(reply.GetLeft());
            answer = reply.GetRight();
            answer.GetLastPurchaseDate(); // throws if it can't be parsed
            logger.info("Data loaded successfully");
        } catch (const Error&) {
            logger.info("Unable to load player data", std::current_exception());
            co_return std::nullopt;
        }
    }
    playerId = id;
    profile = answer;
    co_return profile;
}

const UserAnalyticsDto* UserAnalyticsManagerImpl::GetCachedPlayerInfo() const {
    return profile && app.playerProxy.HasPlayer() && app.player().userId == playerId ? &*profile : nullptr;
}
void UserAnalyticsManagerImpl::GetDataOnReady(const Referable* owner, std::function<void(const UserAnalyticsDto&)> callback) {
    if (const UserAnalyticsDto* known = GetCachedPlayerInfo()) return callback(*known);
    userAnalyticsCallbacks.Add(owner, std::move(callback));
    if (loading->IsDone()) loading = Start(LoadData());
}
