#pragma once
#include <set>
#include "competitions/TournamentCtl.h"
#include "engine/Task.h"
#include "engine/ui/ScrollView.h"

// A row of the tournament's table.
class TntLeaderboardItem : public Component {
public:
    Ref<Image> background, medal, playerIcon, scoreIcon, present, leagueIcon, leagueMark; // leagueIcon: the league this place leads to
    Optional<SceneObject> playerLoadingIcon;
    Ref<Label> placeTxt, playerName, scoreText;
    Ref<Btn> itemTooltipBtn; // shows the prize of this place
    Ref<RectTransform> tooltipAnchor;
    FIELDS(background, medal, playerIcon, scoreIcon, present, leagueIcon, leagueMark, playerLoadingIcon, placeTxt, playerName, scoreText,
           itemTooltipBtn, tooltipAnchor)
    void FillWithInfo(TournamentCtl& ctl, const CompetitionTableRow& usr, int place);
};

// The tournament's table. A row is created when it first becomes visible, and then kept. When the player's own row is scrolled out, a copy
// of it stays at the edge.
class TntTable : public Component {
public:
    Ref<ScrollView> scroll;
    Ref<TntLeaderboardItem> listItemTemplate;
    Ref<RectTransform> stickyTop, stickyBot; // where the copy of the player's row is shown
    float gap = 8, upPadding = 10;           // pixels between two rows, and above the first one
    FIELDS(scroll, listItemTemplate, stickyTop, stickyBot, gap, upPadding)
    static constexpr float animationDuration = 2, maxSwapDuration = 0.3f; // seconds

    // `from`: index of the player's row when it was last shown; Climb moves it to its new place.
    void Show(std::shared_ptr<TournamentCtl> newCtl, GroupTable newUsers, int from);
    Task<> Climb();
    TntLeaderboardItem& VisibleOwnRow(); // the player's row in the list, or its copy at the edge

    void OnLateUpdate() override;

private:
    float RowY(int index) const { return -upPadding - itemHeight * (static_cast<float>(index) + 0.5f); }
    TntLeaderboardItem& Row(int index); // creates the row when it is first needed
    void Render();
    void FocusOnOwn();
    float ScrolledBy() const { return scroll->content->AnchoredPosition().y; }

    std::shared_ptr<TournamentCtl> ctl;
    GroupTable users;                  // the members, in the order in which they are shown now
    std::map<std::string, int> places; // the members' real places, by user id
    std::map<std::string, Ref<TntLeaderboardItem>> items;
    std::set<std::string> shown;
    Ref<TntLeaderboardItem> topItem, botItem;
    float itemHeight = 0;
    int own = -1; // index of the player's row
    bool isClimbing = false;
};
