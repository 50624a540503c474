#include "analytics/SdkManager.h"
#include "commands/sync/SyncProgressManager.h"
#include "foundation/BuildInfo.h"
#include "foundation/Log.h"
#include "ui/Consent.h"

static const Log logger = Log::create<SdkManager>();

SdkManager::SdkManager(App& app) : app(app) { Start(StartAll()); }

// Besides errors, crash reports contain warnings about personal offers: an unusable offer is no bug in the program, but must be fixed.
static bool IsOfferWarning(const LogLine& line) { return line.level == LogLevel::warning && line.tag == "ZideroReveRurori"; }

Task<> SdkManager::StartAll() {
    co_await Until([this] { return HasConsent(app); });
    hasBegun = true;
    const auto build = BuildInfo::Read();
    Start(StartOnlineServices());
    app.Get<CrashReportsSdk>().Start(app.platform.platform, build ? build->branchName + ":" + build->buildNum : "", IsOfferWarning);
    app.Get<AttributionSdk>().Start(app.platform.isDev);
    app.Get<PushSdk>().Start();
    const std::string userId = app.player().userId;
    app.Get<CrashReportsSdk>().SetUser(userId, app.sync ? app.sync->socialUserId : "");
    app.Get<AttributionSdk>().SetCustomerUserId(userId);
    app.Get<PushSdk>().SetExternalUserId(userId);
    for (auto& action : std::exchange(untilConsent, {})) action();
    Start(StartFirebase());
}

Task<> SdkManager::StartOnlineServices() {
    try {
        co_await app.Get<OnlineServicesSdk>().Initialize("production");
        online = State::ready;
    } catch (const std::exception&) {
        online = State::broken;
        logger.error("Initialization error:", std::current_exception());
    }
    if (online == State::ready) onInit.InvokeAll("SdkManager");
    onInit.Clear();
}
void SdkManager::WhenReady(std::function<void()> action) {
    if (online == State::ready) action();
    else if (online == State::waiting) onInit.Add(std::move(action));
}

Task<> SdkManager::StartFirebase() {
    auto& sdk = app.Get<FirebaseSdk>();
    const std::string status = co_await sdk.CheckDependencies();
    firebase = status == "available" ? State::ready : State::broken;
    if (firebase == State::broken) logger.error("Could not resolve all Firebase dependencies: " + status);
    else sdk.SetUserId(app.player().userId);
    if (firebase == State::ready && sdk.IsAvailable()) logger.info("Firebase initialized");
    for (auto& event : std::exchange(buffer, {})) LogEvent(std::move(event));
}
void SdkManager::LogEvent(FirebaseEvent event) {
    if (firebase == State::ready) app.Get<FirebaseSdk>().LogEvent(event);
    else if (firebase == State::broken) logger.info("Can't log event - Firebase initialization error");
    else if (buffer.size() < eventBufferLimit) buffer.push_back(std::move(event));
}

// Starts without consent are never reported, so every start counts as the first one until the player has given consent.
void SdkManager::OnPlayerLoaded() {
    if (app.player().lastVisitActionDate == 0 || !HasConsent(app)) SendEvent("first_open");
    SendEvent("af_login");
}
// Developers' events aren't sent: the attribution service would count them as successes of an advertisement.
void SdkManager::SendEvent(const std::string& name, const std::map<std::string, std::string>& values) {
    if (app.platform.isDev) return;
    if (hasBegun) app.Get<AttributionSdk>().SendEvent(name, values);
    else if (untilConsent.size() < eventBufferLimit) untilConsent.push_back([this, name, values] { SendEvent(name, values); });
}
