#pragma once
#include "commands/core/CommandContext.h"
#include "competitions/GroupService.h"
#include "engine/Task.h"
#include "player/rewards/Rewards.h"
#include "ui/people/AvatarCache.h"
#include "ui/tasks/UITaskManager.h"
#include "ui/widgets/ExtraPanel.h"

class TextId0;
struct App;

// A competition of one hour against four others: the player who collects most gets the prize.

struct HourCompetitionConstants {
    static const std::vector<Reward>& FirstPlaceRewards();
    static const std::vector<Reward>& StartRewards();
};

// The differences between the two hour competitions, rainbow rush and raining hearts.
struct HourCompetitionConfig {
    const TextId0 &titleTextId, &infoScreenTextId1, &infoScreenTargetTextId, &rewardScreenTitle;
    // `look`: start of the pictures' names, such as "hour-rainbow". `target`: the picture of what the player collects.
    const char *look, *target;
    static const HourCompetitionConfig& Of(const BundleEventMeta& meta);
};

enum class HourCompetitionState { notStarted, active, collectingRewards, finished };
HourCompetitionState StateOfHour(const BundleEventMeta& meta, const EventState* state, DateTime now);

enum class HourCompetitionStartContext { autoStart, manual, panel };
ENUM_NAMES(HourCompetitionStartContext, ("auto", autoStart), manual, panel)

// Runs an hour competition on one screen. The event's button owns this object, and the popups that it opens share it.
class HourCompetitionCtl : public Owner, public ExtraPanelProvider, public std::enable_shared_from_this<HourCompetitionCtl> {
public:
    HourCompetitionCtl(App& app, UITaskManager& taskManager, const BundleEventMeta& meta);
    ~HourCompetitionCtl() override { StopAll(); }
    std::string Describe() const override { return "HourCompetitionCtl"; }

    const EventState* EventStateOrNull() const;
    HourCompetitionState GetState() const;
    void UpdateState();                             // call often: detects the end of the hour, and reports the result
    std::optional<DateTime> ActivePhaseEnd() const; // none: the hour hasn't started

    // Returns the group's table. When the hour is over, that is always a table that was requested after its end.
    Task<GroupTable> UpdateScore(bool ignoreRetryDelay);
    Task<bool> CanCollectReward();
    Task<bool> StartCompetition(HourCompetitionStartContext context); // false: no group could be joined
    void Finish(bool isFirst); // ends the event, and grants the prize if isFirst; later calls do nothing

    void OnEventBtnClick();
    void ShowMainPopup();
    void OpenFinishedPopup();
    UITaskRef MaybeShowStartPopup(); // the popup that opens by itself after a won level
    UITaskRef CreateStartRewardScreen();
    void ShowStartRewardScreenAndMainPopup();
    void ShowNoInternet();
    ExtraPanel* CreateExtraPanel(Transform& parent) override;

    App& app;
    const BundleEventMeta eventMeta;
    UITaskManager& taskManager;
    AvatarCache avatarCache{5};

private:
    Task<> FinishActivePhase();
    GroupService& Service() const;
    bool isFinishing = false, isFailureLogged = false;
};
