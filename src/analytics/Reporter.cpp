#include "analytics/Reporter.h"
#include "commands/sync/SyncProgressManager.h"
#include "engine/Device.h"
#include "engine/files/Preferences.h"
#include "foundation/GameSettings.h"
#include "foundation/Log.h"
#include "foundation/encoding/Signature.h"
#include "ui/Consent.h"
#include "ui/adm/AdmServices.h"
#include "ui/services/Developers.h"

static const Log logger = Log::create<Reporter>();

static std::string OffersUrl() {
    const GameSettings& settings = GameSettings::Get();
    const std::string url = Preferences::GetText(Reporter::offersAddressKey,
                                                 settings.offersServer.empty() ? "" : settings.offersServer + "/zq/v1/process_events");
    return IsSafeAddress(url) && BytesOfHex(settings.offersKey).size() == 32 ? url : "";
}
std::optional<std::string> Reporter::AddressOf(const std::string& server) {
    return server.empty() ? std::nullopt : std::optional(server + "/api/v1/push");
}
std::string Reporter::GetUrl() { return Preferences::GetText(addressKey, AddressOf(GameSettings::Get().reportsServer).value_or("")); }
bool Reporter::HasAddress() { return !GetUrl().empty() || !OffersUrl().empty(); }

Reporter::Reporter(App& app) : app(app) { Start(StartAfterConsent()); }
Task<> Reporter::StartAfterConsent() {
    co_await Until([this] { return TryBegin(); });
}

bool Reporter::TryBegin() {
    if (hasBegun) return true;
    if (!HasConsent(app)) return false;
    hasBegun = true;
    BeginOwnReports();
    if (const std::string url = OffersUrl(); !url.empty())
        zideroReveRurori = std::make_unique<ZideroReveRurori>(app, url, BytesOfHex(GameSettings::Get().offersKey));
    else if (!GameSettings::Get().offersServer.empty())
        logger.error(
            "No reports are sent to the offersServer in settings.json: its address must be https, and the offersKey needs 64 hex digits");
    for (auto& [event, priority] : std::exchange(waiting, {})) PassToServices(std::move(event), priority);
    return true;
}

void Reporter::BeginOwnReports() {
    const std::string url = GetUrl();
    module = IsSafeAddress(url) ? std::make_unique<StatisticsModule>(url) : nullptr;
    refusal = url.empty() || module ? "" : "Reports can't be sent to " + url + ": the address isn't https";
    if (!refusal.empty()) logger.error(refusal);
}

// Returns the device's time in UTC, such as "2024-05-01T12:00:00.000".
static std::string ClientDT() {
    const DateTime now(Device::UtcTicks());
    const TimeSpan time = now.TimeOfDay();
    return fmt::format("{:04}-{:02}-{:02}T{:02}:{:02}:{:02}.{:03}", now.Year(), now.Month(), now.Day(), time.Hours(), time.Minutes(),
                       time.Seconds(), time.Milliseconds());
}
// Returns the time zone at this moment, including daylight saving, such as "-05:30".
static std::string ClientTZ() {
    const auto minutes =
        static_cast<int>(std::lround(static_cast<double>(Device::LocalTicks() - Device::UtcTicks()) / (60.0 * Device::ticksPerSecond)));
    return fmt::format("{}{:02}:{:02}", minutes < 0 ? '-' : '+', std::abs(minutes) / 60, std::abs(minutes) % 60);
}
static std::optional<std::string> NoneIfEmpty(std::string text) { return text.empty() ? std::nullopt : std::optional(std::move(text)); }

StatEvent Reporter::CreateStatEvent(const std::string& eventType, JsonValue eventData) const {
    const Player* player = app.playerProxy.HasPlayer() ? &app.player() : nullptr;
    StatEvent event{.uuid = NewGuid(),
                    .appId = "zq",
                    .platform = app.platform.platform,
                    .socialId = app.sync ? NoneIfEmpty(app.sync->socialUserId) : std::nullopt,
                    .deviceId = NoneIfEmpty(Device::UniqueId()),
                    .fbId = player ? player->facebook.GetUserId() : std::nullopt,
                    .playerId = player ? NoneIfEmpty(player->userId) : std::nullopt,
                    .launchId = launchId,
                    .clientDT = ClientDT(),
                    .clientVer = GameSettings::Get().version.ToString(),
                    .clientTZ = ClientTZ(),
                    .timeDelta = ServerTime::GetOffset(),
                    .eventType = eventType,
                    .eventData = std::move(eventData)};
    event.extraParams["admin"] = app.Get<AdmModule>().IsAdm();
    if (const AbTestStatus test = app.Get<AdmShell>().GetAbTest(); test.isParticipant) {
        event.extraParams["abTestId"] = test.testId;
        event.extraParams["abCohortId"] = test.cohort;
    }
    if (app.platform.isAnonymous) event.extraParams["anonymous"] = true;
    return event;
}

void Reporter::TrackEvent(const std::string& eventType, JsonValue eventData, StatEventPriority priority) {
    const bool mayLeave = TryBegin();
    if (mayLeave ? !module && !zideroReveRurori : !HasAddress() || waiting.size() >= mostWaiting) return;
    StatEvent event = CreateStatEvent(eventType, std::move(eventData));
    if (mayLeave) PassToServices(std::move(event), priority);
    else waiting.push_back({std::move(event), priority});
}
void Reporter::PassToServices(StatEvent event, StatEventPriority priority) {
    if (module) module->TrackEvent(event, priority);
    event.uuid = NewGuid();
    if (zideroReveRurori) zideroReveRurori->TrackEvent(std::move(event), priority);
}

Pending<> Reporter::TrackGameplayMarker(const std::string& marker) {
    if (!app.playerProxy.HasPlayer()) {
        Log::create("StatsModule").error("Player is not initialized in TrackGameplayMarker");
        return Pending<>::Done();
    }
    if (!TryBegin() || !zideroReveRurori) return Pending<>::Done();
    return zideroReveRurori->TrackGameplayMarker(marker, app.player().userId);
}

void Reporter::SetUrl(const std::optional<std::string>& url) {
    if (url) Preferences::Set(addressKey, *url);
    else Preferences::Remove(addressKey);
    if (hasBegun) BeginOwnReports(); // reports that still wait in the folder are sent to the new address, too
}
