#pragma once
#include "competitions/GroupService.h"
#include "competitions/Tournament.h"
#include "engine/Task.h"
#include "events/core/EventProgressBtn.h"
#include "ui/people/AvatarCache.h"
#include "ui/tasks/UITaskManager.h"

struct App;

enum class PrizeBoxType { Blue, Bronze, Silver, Gold };

// The data and the popups of one tournament. Each TournamentEventBtn has its own TournamentCtl, which the popups share.
class TournamentCtl : public Owner, public std::enable_shared_from_this<TournamentCtl> {
public:
    TournamentCtl(App& app, UITaskManager& taskManager, const BundleEventMeta& meta);
    ~TournamentCtl() override { StopAll(); }
    std::string Describe() const override { return "TournamentCtl"; }

    const EventState* EventStateOrNull() const;
    const ActiveTournament* Active() const; // valid only until the player's list of events changes
    const Tournament& Rules() const { return *eventMeta.tournament; }
    int Score() const { return Active() ? Active()->score : 0; }
    std::optional<League> OwnLeague() const; // the player's league in this tournament; none: it has no leagues
    int LeagueNum() const;
    bool IsFirstGoalDue() const;    // the first goal is reached, but its reward isn't taken yet
    bool DoesSomethingWait() const; // true if a reached goal's box is waiting, or the tournament is over

    // Loads the group's table. After the tournament's end, a table that was requested before the end is loaded again.
    Task<GroupTable> LoadTable(bool ignoreRetryDelay);
    GroupTable LastTable() const; // the table loaded last; empty: none yet
    // Loads the table if the player has a group, and stores the player's first position. The next time that the table is shown,
    // the player's row moves from there to its new position. Returns false if the table couldn't be loaded.
    Task<bool> InitGroup();

    void OnEventBtnClick();
    UITaskRef MaybeOpenFirstPopups(); // popups that open without a tap
    UITaskRef MinGoalPopup();
    UITaskRef LeaderboardOrProfile();
    UITaskRef TutorialBasic();
    UITaskRef LeaderboardPopup();
    UITaskRef EditProfileIfNeeded();
    std::vector<Reward> PrizeOf(const UnresolvedRewardList& rewardList, int goal) const;
    // Grants a goal's rewards before its box opens, and returns the screen with the box; empty if the goal has no rewards.
    UITaskRef TakeGoal(const UnresolvedRewardList& rewardList, int goal, PrizeBoxType box);

    App& app;
    const BundleEventMeta eventMeta;
    UITaskManager& taskManager;
    AvatarCache avatarCache{100};
    bool enabled = true;  // false once the screen is being left
    Listeners<> onJoined; // called when the first goal's reward was taken
};

// Pictures of the things that players collect in a tournament, and of its leagues and chests.
namespace TournamentLooks {
SpriteRef Icon(TournamentTarget target);
SpriteRef Background(TournamentTarget target);
inline constexpr int leagues = 8;
inline int NamedLeague(int num) { return std::clamp(num, 1, leagues); } // higher leagues are shown as the highest one that has a name
SpriteRef League(int num, bool isLarge);
SpriteRef Chest(int number);                           // number: 0 (gold) to 3 (blue)
void ShowTitle(Label& title, TournamentTarget target); // the title's ribbon is berry red for the target redGem, else blue
}

class TournamentEventBtn : public EventProgressBtn {
public:
    static constexpr UseTemplate useTemplate{"TournamentEventBtn"};
    void Init(App& newApp, UITaskManager& taskManager, const BundleEventMeta& meta, bool isWinScreen);
    void UpdateState() override;
    void RunWinAnim(const EventScores& scores) override;
    void SetWinScreenMode(const EventScores& scores) override;
    std::string GetTextDataForPastTime() const override;
    void UpdateFromAdm() override;
    void Disable() override { ctl->enabled = false; }
    const std::shared_ptr<TournamentCtl>& Ctl() const { return ctl; }

protected:
    void UpdateTimer() override;

private:
    void Begin(UITaskManager& taskManager);
    int Goal() const { return ctl->Rules().minGoal->goal; }
    int ScoreBefore(const EventScores& scores) const;
    std::shared_ptr<TournamentCtl> ctl;
};
