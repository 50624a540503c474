#pragma once
#include "commands/families/BoatRaceCommands.h"
#include "competitions/BoatRaceRules.h"
#include "competitions/GroupService.h"
#include "engine/Task.h"
#include "ui/people/AvatarCache.h"
#include "ui/tasks/UITaskManager.h"
#include "ui/widgets/ExtraPanel.h"

struct App;

enum class BoatRaceStartType { start, info, end };

// Controls a boat race: loads its table, starts and ends it, and opens its popups. Each button of the race creates a controller
// of its own, which the popups opened by that button share.
class BoatRaceCtl : public Owner, public ExtraPanelProvider, public std::enable_shared_from_this<BoatRaceCtl> {
public:
    BoatRaceCtl(App& app, UITaskManager& taskManager, const BundleEventMeta& meta);
    ~BoatRaceCtl() override { StopAll(); }
    std::string Describe() const override { return "BoatRaceCtl"; }

    const EventState* EventStateOrNull() const;
    BoatRaceState GetState() const;
    bool HasSession() const;
    GroupTable GetCachedCompetitors() const { return BoatRaceRules::StoredTable(EventStateOrNull()); }
    std::optional<int> GetCachedPlayerPrizePlace() const;
    std::string TextOnceTimeIsUp() const; // "overtime" while a race that has begun may still be finished, else "finished"

    Task<GroupTable> UpdateScore(TableRefresh refresh = {});   // loads and stores the newest table; throws if there is none
    Task<bool> StartCompetition(BoatRaceStartContext context); // false: no group could be joined
    void ReceiveRewardsAndCloseSession();

    void OnEventBtnClick();
    void ShowMainPopup();
    void OpenStartPopup(BoatRaceStartType type);
    void ShowNoInternet();
    ExtraPanel* CreateExtraPanel(Transform& parent) override;

    // The scores that the leaderboard has shown last; its boats sail on from there.
    std::map<std::string, int>& ShownScores() const;

    App& app;
    const BundleEventMeta eventMeta;
    UITaskManager& taskManager;
    AvatarCache avatarCache{15};

private:
    GroupService& Service() const;
};
