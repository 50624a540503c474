#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>
#include "foundation/DateTime.h"
#include "foundation/GameEnums.h"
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

// What the developers' console asks the features. Who owns a feature implements its part and plugs it into the App; until then
// the controls that need it are grey.
//
//     struct ShopAdmService : AdmShop {
//         bool IsThere() const override { return true; }
//         …
//     };
struct AdmService {
    virtual ~AdmService() = default;
    virtual bool IsThere() const { return false; }
};

// A section that the feature draws itself, in the console's pass; it lives as long as the console. Empty: there is none.
using AdmSection = std::function<void()>;
using HideAdm = std::function<void()>;                  // closes the console

// ---- live events

struct BundleEventMetaStatus {
    const BundleEventMeta* meta = nullptr;
    bool loading = false;                               // it waits in the loading queue
    bool cached = false;                                // its bundle lies on this machine
};
enum class BundleEventMetaMode;

struct AdmLiveEvents : AdmService {
    virtual void ActivateAllBundleEvents() {}
    virtual std::vector<BundleEventMetaStatus> AdmGetStatuses() { return {}; }        // of the events file, in its order, fake ones too
    virtual void AdmSetBundleEventMetaMode(BundleEventMetaMode) {}                     // for the next start

    // Events made in the console. They live as long as this run.
    virtual std::vector<std::shared_ptr<const EventMetaDto>> AdmLoadFakeEvents() { return {}; }
    virtual void AdmUpdateFakeEvent(const EventMetaDto&) {}                            // new, or in place of the one with its id
    virtual void AdmRemoveFakeEvent(int /*eventId*/) {}                                // and ends it

    virtual AdmSection CreateWoodenLives(App&) { return {}; }
    virtual UITaskRef CreateWheelOfFortune(App&, const std::string& /*video placement; empty: no video*/,
                                           const std::vector<OneWeightedReward>& /*wheel*/, const UnresolvedRewardList& /*box*/) {
        return {};
    }
};

// ---- competitions and offers

struct AdmCompetitions : AdmService {                   // groups of made-up players, for fake events
    virtual int GetFakeGroupSize(App&, const BundleEventMeta&) { return 0; }
    virtual void SetFakeTable(App&, const BundleEventMeta&, const std::vector<CompetitionTableRow>&) {}
    virtual AdmSection CreateGroupEditor(App&, const BundleEventMeta&, int /*maxScore*/) { return {}; }
};
struct AdmOffers : AdmService {
    virtual AdmSection CreateDuvade(App&, HideAdm, UITaskManager&) { return {}; }
};

// ---- shop

struct AdmShop : AdmService {
    virtual UITaskRef CreateGiftLink(App&) { return {}; }                              // the first window; empty: there is none
    virtual const InAppProduct* GetSmallestCoinsProduct() { return nullptr; }
};
struct AdmAds : AdmService {                            // besides the films themselves: ui/services/Ads.h
    virtual bool IsInterstitialVideoPreloaded() { return false; }
    virtual void AdmRemovePreloaded() {}
    virtual void PreLoadRewardedAd() {}
    virtual std::string GetProviderName() { return ""; }
    virtual std::vector<std::string> AdmGetUnitsStatus() { return {}; }                // "unitId - isReady"
    virtual void AdmShowMediationDebugger() {}
    virtual bool IsFakeAdsEnabled() { return false; }
    virtual void SetFakeAdsEnabled(bool) {}
};

// ---- reports, outside services, people

struct AdmReports : AdmService {
    virtual std::string GetUrl() { return ""; }
    virtual void SetUrl(const std::optional<std::string>&) {}                          // kept; none: the game's own again
    virtual std::optional<std::string> GetDevUrl() { return {}; }                      // of the settings
    virtual std::optional<std::string> GetProdUrl() { return {}; }
    virtual std::string GetLastResultMsg() { return ""; }
    virtual void OnTestEvent() {}
};
struct AdmOutsideServices : AdmService {
    virtual AdmSection CreateFirebase(App&) { return {}; }
    virtual AdmSection CreateInstantGames(App&) { return {}; }                         // only where it is available
    virtual UITaskRef CreateFacebookLoginReward(App&, int /*coins*/) { return {}; }
};

// ---- lessons, level editor

struct AdmLessons : AdmService {
    virtual std::vector<std::string> Lessons() const { return {}; }
    virtual void AdmStartCustomLevelLesson(const std::string& /*lessonId*/) {}         // goes to its level
};
struct AdmLevelEditor : AdmService {
    // Opens the editor, after a test play with its level and how that went.
    virtual void Open(App&, std::shared_ptr<const LevelStructure>, std::shared_ptr<const GameStatistics>) {}
    virtual void Enter(App&) {}                                                        // the editor's scene is there
    virtual void Update() {}                                                           // each frame until it is left
    virtual void Leave() {}
    virtual void OnNotPlayed(const std::string& /*why*/) {}                            // the board can't show the level of a test play
    virtual LevelsDictionary Levels() { return {}; }                                   // a test play can go on through them
    virtual void PlayLevel(App&, const LevelDto&) {}
};

// ---- the game itself

struct AbTestStatus {
    std::string testName;
    int testId = 0;
    bool isParticipant = false;
    int cohort = 0;                                     // in force; 0: none
    std::string cohortAB;
    int overriddenCohort = 0;                           // on this machine; 0: none
};
enum class ShellPopup { rateUs, playerReturn, playerReturnPayer, connectionError, commonMessage, appUpdate, appUpdateReward, textMessage };

struct AdmShell : AdmService {
    virtual bool IsDevContent() { return false; }       // where downloadable content comes from
    virtual void SetDevContent(bool) {}
    virtual void LoadTown(App&) {}                      // the active one, anew
    virtual AbTestStatus GetAbTest() { return {}; }
    virtual void OverrideCohort(int) {}
    virtual void PlayCurtain(std::optional<int> /*with the hints of this level*/) {}
    virtual UITaskRef CreatePopup(App&, ShellPopup, const std::string& /*text*/) { return {}; }
};
