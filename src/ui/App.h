#pragma once
#include "commands/core/CommandsModule.h"
#include "commands/core/CommandsOldModule.h"
#include "commands/core/PlayerChanges.h"
#include "commands/sync/SyncRecords.h"
#include "match3/board/GameStatistics.h"

class CommonPopup;
class Component;
class SyncProgressManager;
struct BundleEventMeta;
struct FlyHub;
struct App;

// What screens ask of features that stand above this folder, or that this build doesn't have. The ones here are silent: they
// send nothing, and nobody waits for them. src/app plugs in what there is; tests answer as they need.
template<class Service> Service& Silent() {
    static Service silent;
    return silent;
}

enum class BundleEventMetaMode { prod, dev, none };     // which events file is read
struct LiveEventsInfo {
    virtual ~LiveEventsInfo() = default;
    virtual const BundleEventMeta* GetBundleEventMeta(int /*id*/) const { return nullptr; }
    virtual bool IsHappyTimesActive(DateTime /*now*/) const { return false; }
    virtual BundleEventMetaMode GetBundleEventMetaMode() const { return BundleEventMetaMode::prod; }
    virtual void StartMetaLoader() {}                   // once; the events file is fetched from then on
    virtual void ShowFirstTryCrownTooltip(App&, const Component& /*anchor*/, const BundleEventMeta&) {}
};
struct LivesPopups {                                    // filled and ready for the queue
    virtual ~LivesPopups() = default;
    virtual CommonPopup& CreateMaxLives(App& app) = 0;
    virtual CommonPopup& CreateNoLives(App& app) = 0;
    virtual CommonPopup& CreateCommonLives(App& app) = 0;
};

struct LevelSource {                                    // the campaign
    virtual ~LevelSource() = default;
    virtual std::shared_ptr<const LevelStructure> GetLevelStructure(int levelNum) = 0;     // null when there is none of that number
};
struct GameFlow {                                       // from one big screen to the next, behind the curtain
    virtual ~GameFlow() = default;
    virtual void PlayLevel(StartLevel start) = 0;
    virtual void GoToTown(std::shared_ptr<const GameStatistics> lastLevel) = 0;            // null: from no level
    virtual void StoreWonLevel() = 0;                   // the level, its attempt, its life, what it opens
    virtual void OnWinScreenClosed() = 0;
};

struct AdmModule {
    virtual ~AdmModule() = default;
    virtual bool IsAdm() const { return false; }        // may open the developers' tools
};
struct AbTestModule {
    virtual ~AbTestModule() = default;
    virtual bool CanActivateHourCompetition() const { return false; }
};

// What analytics hears, beside what commands report.
struct StatsModule : Reports {
    virtual void OnAppActivityLaunch() {}
    virtual void OnAppActivity(const std::string& /*"focus" or "pause"*/, bool /*hasFocus*/, bool /*isPaused*/) {}
    virtual void UpdatePlayer() {}                      // another one was loaded
    virtual void OnInstallReferrerFb(const std::string& /*referrer*/) {}
    virtual void OnInstallReferrerVk(const std::string& /*referrer*/, const std::string& /*hash*/) {}
    virtual void OnInstallReferrerOk(const std::string& /*refPlace*/, const std::string& /*referrer*/, const std::string& /*customArgs*/) {}
    virtual void OnInstallReferrerMm(const std::string& /*type*/, const std::string& /*id*/) {}
    virtual void OnPreLevelStart(const StartLevel&) {}
    virtual void OnLevelStart() {}
    virtual void OnLevelWin() {}
    virtual void OnLevelLoss() {}
    virtual void OnInventory() {}
    virtual void OnItemSpend(const std::string& /*itemType*/, int /*amount*/) {}
    virtual void OnPredefeatConfirmShow() {}
    virtual void OnTutorEvent(int /*tutorialId*/, int /*stepId*/, const std::string& /*"show" or "hide"*/) {}
    virtual void OnRateUsShow() {}
    virtual void OnRateUsRate() {}
};

struct DuvadeModule {                                   // personal offers
    virtual ~DuvadeModule() = default;
    virtual void TrackGameplayMarker(const std::string& /*"startGame", "endGame" or "preDefeat"*/) {}
};
struct PayController {
    virtual ~PayController() = default;
    virtual void TryInitialize() {}
};
struct SocialUserModule {
    virtual ~SocialUserModule() = default;
    virtual void Init(const std::optional<PayloadSocialDto>&) {}           // none: the server said nothing
};
struct FacebookModule {
    virtual ~FacebookModule() = default;
    virtual void Init(std::function<void()> /*onComplete*/) {}             // never calls where nobody can connect
    virtual bool IsLoggedIn() const { return false; }
    virtual void OnLoggedIn() {}                                            // fetches name and picture
    virtual void Connect(std::function<void()> onResult) { onResult(); }
};
struct PayValidationService {};
struct IgSocialModule {};
struct PlayerInfoManager {};
struct TutorialModule {};
struct WoodenLivesModule {};

// What every screen may ask for, handed on from screen to screen. src/app makes the one there is; tests make their own.
struct App {
    PlayerProxy& playerProxy;
    const Platform& platform;
    FlyHub& flyHub;
    LiveEventsInfo& liveEvents;
    LivesPopups* livesPopups = nullptr;

    // What follows is set for every screen but the small counters, which do without.
    const GameDataModel* model = nullptr;
    CommandContext* game = nullptr;
    PlayerChanges* changes = nullptr;
    CommandsModule* commands = nullptr;
    CommandsOldModule* commandsOld = nullptr;
    SyncProgressManager* sync = nullptr;
    LevelSource* levels = nullptr;
    GameFlow* flow = nullptr;
    bool shopIsOpen = false;                            // plus badges, offers, whatever leads to the shop or the bank

    AdmModule& adm = Silent<AdmModule>();
    AbTestModule& abTest = Silent<AbTestModule>();
    StatsModule& stats = Silent<StatsModule>();
    DuvadeModule& duvade = Silent<DuvadeModule>();
    PayController& payController = Silent<PayController>();
    PayValidationService& payValidation = Silent<PayValidationService>();
    SocialUserModule& socialUser = Silent<SocialUserModule>();
    IgSocialModule& igSocial = Silent<IgSocialModule>();
    PlayerInfoManager& playerInfo = Silent<PlayerInfoManager>();
    FacebookModule& facebook = Silent<FacebookModule>();
    TutorialModule& tutorial = Silent<TutorialModule>();
    WoodenLivesModule& woodenLives = Silent<WoodenLivesModule>();

    const Player& player() const { return playerProxy.Get(); }
};
