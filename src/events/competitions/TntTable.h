#pragma once
#include "engine/Task.h"
#include "engine/ui/ScrollView.h"
#include "events/competitions/TournamentCtl.h"

// A row of the tournament's table.
class TntLeaderboardItem : public Component {
public:
    Ref<Image> background, medal, playerIcon, scoreIcon, present, leagueIcon, leagueMark;       // leagueIcon: where the place leads
    Optional<SceneObject> playerLoadingIcon;
    Ref<Label> placeTxt, playerName, scoreText;
    Ref<Btn> itemTooltipBtn;                            // what the place wins
    Ref<RectTransform> tooltipAnchor;
    FIELDS(background, medal, playerIcon, scoreIcon, present, leagueIcon, leagueMark, playerLoadingIcon, placeTxt, playerName, scoreText,
           itemTooltipBtn, tooltipAnchor)
    void FillWithInfo(TournamentCtl& ctl, const CompetitionTableRow& usr, int place);
};

// The tournament's table. It makes a row when it first comes into view, and keeps it. The player's own row stays at the edge when it is
// scrolled out.
class TntTable : public Component {
public:
    Ref<ScrollView> scroll;
    Ref<TntLeaderboardItem> listItemTemplate;
    Ref<RectTransform> stickyTop, stickyBot;            // where the own row stays
    float gap = 8, upPadding = 10;                      // pixels between rows; above the first
    FIELDS(scroll, listItemTemplate, stickyTop, stickyBot, gap, upPadding)
    static constexpr float animationDuration = 2, maxSwapDuration = 0.3f;       // seconds

    // `from`: where the own row stood when it was seen last; Climb brings it to its place.
    void Show(std::shared_ptr<TournamentCtl> newCtl, GroupTable newUsers, int from);
    Task<> Climb();
    TntLeaderboardItem& VisibleOwnRow();                // the one in the list, or its copy at the edge

    void OnLateUpdate() override;

private:
    float RowY(int index) const { return -upPadding - itemHeight * (static_cast<float>(index) + 0.5f); }
    TntLeaderboardItem& Row(int index);                 // made on first need
    void Render();
    void FocusOnOwn();
    float ScrolledBy() const { return scroll->content->AnchoredPosition().y; }

    std::shared_ptr<TournamentCtl> ctl;
    GroupTable users;                                   // as they are shown now
    std::map<std::string, int> places;                  // real places, by user id
    std::map<std::string, Ref<TntLeaderboardItem>> items;
    std::set<std::string> shown;
    Ref<TntLeaderboardItem> topItem, botItem;
    float itemHeight = 0;
    int own = -1;                                       // index of the player's row
    bool isClimbing = false;
};
