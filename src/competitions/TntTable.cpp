#include "competitions/TntTable.h"
#include "competitions/CompetitionUi.h"
#include "engine/Clock.h"
#include "ui/App.h"
#include "ui/helpers/ResourcesHelper.h"

void TntLeaderboardItem::FillWithInfo(TournamentCtl& ctl, const CompetitionTableRow& usr, int place) {
    static constexpr const char *rows[] = {"rank-row-first", "rank-row-second", "rank-row-third", "rank-row"},
                                *medals[] = {"medal-gold-small", "medal-silver-small", "medal-bronze-small", "rank-plate"};
    const size_t rank = static_cast<size_t>(std::min(place, 4) - 1);
    background->sprite = ResourcesHelper::LoadSprite(usr.userId == ctl.app.player().userId ? "rank-row-own" : rows[rank]);
    medal->sprite = ResourcesHelper::LoadSprite(medals[rank]);
    placeTxt->SetText(std::to_string(place));
    playerName->SetText(CompetitionUi::ShowAvatar(ctl.app, usr, ctl.avatarCache, *playerIcon, playerLoadingIcon.get()).name);
    scoreText->SetText(std::to_string(usr.score));
    scoreIcon->sprite = TournamentLooks::Icon(ctl.Rules().target);

    const auto league = ctl.OwnLeague();
    const int chest = league ? TournamentRules::ChestOf(*league, place) : -1,
              step = league ? TournamentRules::LeagueStep(*league, place) : 0;
    itemTooltipBtn->object->SetActive(chest >= 0);
    if (chest >= 0) present->sprite = TournamentLooks::Chest(chest);
    const int next = league ? league->num + step : 0;
    leagueMark->object->SetActive(step != 0);
    leagueIcon->object->SetActive(step != 0 && next >= 1);
    if (step != 0) leagueMark->sprite = ResourcesHelper::LoadSprite(step > 0 ? "rank-up" : "rank-down");
    if (leagueIcon->object->IsActive()) leagueIcon->sprite = TournamentLooks::League(next, false);
    itemTooltipBtn->onClick.RemoveAll(this);
    if (chest < 0) return;
    const std::vector<Reward> prize = ctl.PrizeOf(league->rewards[static_cast<size_t>(chest)].rewards, TournamentRules::finalPrizeKey);
    itemTooltipBtn->onClick.Add(this, [this, &app = ctl.app, prize] {
        CompetitionUi::ShowRewards(app, *tooltipAnchor, TooltipArrowDirection::Right, prize, "", static_cast<int>(prize.size()));
    });
}

void TntTable::Show(std::shared_ptr<TournamentCtl> newCtl, GroupTable newUsers, int from) {
    ctl = std::move(newCtl);
    users = std::move(newUsers);
    places.clear();
    for (size_t i = 0; i < users.size(); ++i) places[users[i].userId] = static_cast<int>(i) + 1;
    own = GroupTables::PlaceOf(users, ctl->app.player().userId) - 1;
    if (from > own && from < static_cast<int>(users.size()) && own >= 0) { // the player's row starts at its old place and climbs later
        std::rotate(users.begin() + own, users.begin() + own + 1, users.begin() + from + 1);
        own = from;
    }
    listItemTemplate->object->SetActive(false);
    itemHeight = listItemTemplate->GetRectTransform().Size().y + gap;
    scroll->content->SetSizeAlong(1, 2 * upPadding + itemHeight * static_cast<float>(users.size()));
    // Updates the contents and places of the rows that already exist.
    for (size_t i = 0; i < users.size(); ++i)
        if (const auto item = items.find(users[i].userId); item != items.end()) {
            item->second->FillWithInfo(*ctl, users[i], places[users[i].userId]);
            item->second->GetRectTransform().SetAnchoredPosition({0, RowY(static_cast<int>(i))});
        }
    scroll->onValueChanged.RemoveAll(this);
    scroll->onValueChanged.Add(this, [this](Vec2) { Render(); });
    if (own >= 0) {
        for (auto [sticky, holder] : {std::pair(&topItem, stickyTop.get()), std::pair(&botItem, stickyBot.get())}) {
            if (!*sticky) *sticky = listItemTemplate->object->Copy(holder).Need<TntLeaderboardItem>();
            auto& rect = (*sticky)->GetRectTransform();
            rect.SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
            rect.SetAnchoredPosition({});
            (*sticky)->FillWithInfo(*ctl, users[static_cast<size_t>(own)], places[users[static_cast<size_t>(own)].userId]);
        }
        FocusOnOwn();
    }
    Render();
}

TntLeaderboardItem& TntTable::Row(int index) {
    const CompetitionTableRow& user = users[static_cast<size_t>(index)];
    Ref<TntLeaderboardItem>& item = items[user.userId];
    if (!item) {
        item = listItemTemplate->object->Copy(scroll->content.get()).Need<TntLeaderboardItem>();
        item->object->name = user.userId;
        item->FillWithInfo(*ctl, user, places[user.userId]);
        item->GetRectTransform().SetAnchoredPosition({0, RowY(index)});
    }
    item->object->SetActive(true);
    shown.insert(user.userId);
    return *item;
}

void TntTable::Render() {
    if (users.empty()) return;
    const float top = ScrolledBy() - upPadding, height = scroll->viewport->Size().y;
    const int first = std::max(static_cast<int>(top / itemHeight) - 1, 0),
              last = std::min(static_cast<int>((top + height) / itemHeight) + 1, static_cast<int>(users.size()) - 1);
    std::set<std::string> wanted;
    for (int index = first; index <= last; ++index) wanted.insert(users[static_cast<size_t>(index)].userId);
    std::erase_if(shown, [&](const std::string& userId) {
        if (wanted.contains(userId)) return false;
        items[userId]->object->SetActive(false);
        return true;
    });
    for (int index = first; index <= last; ++index)
        if (!shown.contains(users[static_cast<size_t>(index)].userId)) Row(index);
}

void TntTable::FocusOnOwn() {
    const float height = scroll->viewport->Size().y, row = Row(own).GetRectTransform().AnchoredPosition().y;
    const float most = std::max(scroll->content->Size().y - height, 0.0f);
    scroll->StopMovement();
    scroll->content->SetAnchoredPosition({0, std::clamp(-row - height / 2, 0.0f, most)});
}
void TntTable::OnLateUpdate() {
    if (own < 0) return;
    if (isClimbing) {
        FocusOnOwn();
        Render();
    }
    const float middle = -Row(own).GetRectTransform().AnchoredPosition().y - ScrolledBy();
    topItem->object->SetActive(middle < itemHeight / 2);
    botItem->object->SetActive(middle > scroll->viewport->Size().y - itemHeight / 2);
}
TntLeaderboardItem& TntTable::VisibleOwnRow() {
    return botItem->object->IsActive() ? *botItem : topItem->object->IsActive() ? *topItem : Row(own);
}

// The player's row overtakes one row after the other.
Task<> TntTable::Climb() {
    if (own < 0) co_return;
    const int place = places[users[static_cast<size_t>(own)].userId] - 1;
    const float duration = std::min(animationDuration / static_cast<float>(std::max(own - place, 1)), maxSwapDuration);
    isClimbing = own > place;
    double end = Clock::Time();
    while (own > place) {
        Transform &mine = *Row(own).transform, &other = *Row(own - 1).transform;
        mine.SetAsLastSibling();
        const float above = RowY(own - 1), below = RowY(own);
        std::swap(users[static_cast<size_t>(own)], users[static_cast<size_t>(own - 1)]);
        --own;
        end += duration;
        const auto left = static_cast<float>(end - Clock::Time()); // less than `duration` if the last row's frame ended late
        Tweens::AnchorMoveY(&other.GetRectTransform(), below, left).SetEase(Ease::Linear);
        co_await Tweens::AnchorMoveY(&mine.GetRectTransform(), above, left).SetEase(Ease::Linear).Done();
    }
    isClimbing = false;
}
