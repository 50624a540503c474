#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>
#include "foundation/GameEnums.h"
#include "foundation/time/DateTime.h"
#include "match3/board/LevelDto.h"
#include "player/gamedata/BundleEventMeta.h"
#include "ui/tasks/UITask.h"

class LevelStructure;
class UITaskManager;
struct App;
struct CompetitionTableRow;
struct EventMetaDto;
struct EventState;
struct GameStatistics;
struct InAppProduct;
struct OneWeightedReward;
class UnresolvedRewardList;

// The developer console's interfaces to the features. Each feature implements its own part and registers it with the App; until then the
// controls that need it are greyed out.
//
//     struct ShopAdmService : AdmShop {
//         bool IsAvailable() const override { return true; }
//         …
//     };
struct AdmService {
    virtual ~AdmService() = default;
    virtual bool IsAvailable() const { return false; }
};

// A section of the console that the feature draws itself, each time the console is drawn. It lives as long as the console, and is empty
// if the feature has no such section.
using AdmSection = std::function<void()>;
using HideAdm = std::function<void()>; // closes the console

// ---- live events

struct BundleEventMetaStatus {
    const BundleEventMeta* meta = nullptr;
    bool loading = false; // waits in the loading queue
    bool cached = false;  // the event's graphics are stored on this machine
};
enum class BundleEventMetaMode;

struct AdmLiveEvents : AdmService {
    virtual void ActivateAllBundleEvents() {}
    virtual std::vector<BundleEventMetaStatus> AdmGetStatuses() { return {}; } // in the events file's order, including fake ones
    virtual void AdmSetBundleEventMetaMode(BundleEventMetaMode) {}             // takes effect at the next start

    // Fake events, created in the console. They last until the game is closed.
    virtual std::vector<std::shared_ptr<const EventMetaDto>> AdmLoadFakeEvents() { return {}; }
    virtual void AdmUpdateFakeEvent(const EventMetaDto&) {} // adds the event, or replaces the one with its id
    virtual void AdmRemoveFakeEvent(int /*eventId*/) {}     // also ends the event

    virtual AdmSection CreateWoodenLives(App&) { return {}; }
    virtual UITaskRef CreateWheelOfFortune(App&, const std::string& /*video placement; empty: no video*/,
                                           const std::vector<OneWeightedReward>& /*wheel*/, const UnresolvedRewardList& /*box*/) {
        return {};
    }
};

// ---- competitions and offers

struct AdmCompetitions : AdmService { // groups of made-up players, for fake events
    virtual int GetFakeGroupSize(App&, const BundleEventMeta&) { return 0; }
    virtual void SetFakeTable(App&, const BundleEventMeta&, const std::vector<CompetitionTableRow>&) {}
    virtual AdmSection CreateGroupEditor(App&, const BundleEventMeta&, int /*maxScore*/) { return {}; }
};
struct AdmOffers : AdmService {
    virtual AdmSection CreateDuvade(App&, HideAdm, UITaskManager&) { return {}; }
};

// ---- shop

struct AdmShop : AdmService {
    virtual UITaskRef CreateGiftLink(App&) { return {}; } // popup of the first gift link, if there is any
    virtual const InAppProduct* GetSmallestCoinsProduct() { return nullptr; }
};
struct AdmAds : AdmService { // for the console only; screens use ui/services/Ads.h
    virtual bool IsInterstitialVideoPreloaded() { return false; }
    virtual void AdmRemovePreloaded() {}
    virtual void PreLoadRewardedAd() {}
    virtual std::string GetProviderName() { return ""; }
    virtual std::vector<std::string> AdmGetUnitsStatus() { return {}; } // one per ad unit: "unitId - isReady"
    virtual void AdmShowMediationDebugger() {}
    virtual bool IsFakeAdsEnabled() { return false; }
    virtual void SetFakeAdsEnabled(bool) {}
};

// ---- reports, outside services, people

struct AdmReports : AdmService {
    virtual std::string GetUrl() { return ""; }
    // Stores another address on this machine. Without a value, the game's own address applies again.
    virtual void SetUrl(const std::optional<std::string>&) {}
    virtual std::optional<std::string> GetDevUrl() { return {}; } // from the settings
    virtual std::optional<std::string> GetProdUrl() { return {}; }
    virtual std::string GetLastResultMsg() { return ""; }
    virtual void OnTestEvent() {}
};
struct AdmOutsideServices : AdmService {
    virtual AdmSection CreateFirebase(App&) { return {}; }
    virtual AdmSection CreateInstantGames(App&) { return {}; } // empty where instant games aren't available
    virtual UITaskRef CreateFacebookLoginReward(App&, int /*coins*/) { return {}; }
};

// ---- lessons, level editor

struct AdmLessons : AdmService {
    virtual std::vector<std::string> Lessons() const { return {}; }
    virtual void AdmStartCustomLevelLesson(const std::string& /*lessonId*/) {} // also switches to the lesson's level
};
struct AdmLevelEditor : AdmService {
    // Opens the editor. If it is opened from a level, it receives that level and how the game went, otherwise null.
    virtual void Open(App&, std::shared_ptr<const LevelStructure>, std::shared_ptr<const GameStatistics>) {}
    virtual void Enter(App&) {} // called after loading the editor's scene
    virtual void Update() {}    // called in every frame until Leave
    virtual void Leave() {}
    virtual void OnNotPlayed(const std::string& /*why*/) {} // called if a test play couldn't start
    virtual LevelsDictionary Levels() { return {}; }        // levels that a test play can continue with
    virtual void PlayLevel(App&, const LevelDto&) {}
};

// ---- the game itself

struct AbTestStatus {
    std::string testName;
    int testId = 0;
    bool isParticipant = false;
    int cohort = 0; // the cohort that applies; 0 if there is none
    std::string cohortAB;
    int overriddenCohort = 0; // the cohort chosen in the console instead; 0 if none was chosen
};
enum class ShellPopup { rateUs, playerReturn, playerReturnPayer, connectionError, commonMessage, appUpdate, appUpdateReward, textMessage };

struct AdmShell : AdmService {
    virtual bool IsDevContent() { return false; } // whether downloads come from the development server
    virtual void SetDevContent(bool) {}
    virtual void LoadTown(App&) {} // reloads the active town
    virtual AbTestStatus GetAbTest() { return {}; }
    virtual void OverrideCohort(int) {}
    virtual void PlayCurtain(std::optional<int> /*show the hint for this level*/) {}
    virtual UITaskRef CreatePopup(App&, ShellPopup, const std::string& /*text*/) { return {}; }
};
