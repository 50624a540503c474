#include "competitions/CompetitionUi.h"
#include "commands/core/CommandsModule.h"
#include "commands/families/EventLifecycle.h"
#include "foundation/time/TimeFormat.h"
#include "ui/App.h"
#include "ui/effects/FlyGroup.h"
#include "ui/nls/TextId.h"
#include "ui/screens/CommonPopup.h"
#include "ui/services/People.h"
#include "ui/services/Town.h"

namespace CompetitionUi {

void PrepareCompetitors(App& app, const GroupTable& table) {
    std::vector<std::string> ids;
    for (auto& row : table) ids.push_back(row.userId);
    app.Get<PlayerInfoManager>().PreGenerateCompetitorsInfo(ids);
}
PlayerInfo ShowAvatar(App& app, const CompetitionTableRow& row, AvatarCache& avatars, Image& icon, SceneObject* loadingIcon) {
    auto& people = app.Get<PlayerInfoManager>();
    const bool isSelf = row.userId == app.player().userId;
    PlayerInfo info = isSelf ? people.GetMe() : people.GetForCompetition(row);
    if (isSelf && info.name.empty()) info.name = TextId::competition_leaderboard_you.GetText();
    if (info.avatar != AvatarPic()) avatars.LoadAvatarTo(icon, info.avatar, icon.object, loadingIcon);
    return info;
}

std::string PlaceText(const CompetitionTableRow& row, int place) { return row.score > 0 ? std::to_string(place) : "–"; }

bool AskForNick(App& app, BasePopup& popup) {
    if (app.player().social.nick && !app.player().social.nick->empty()) return false;
    CommonPopup* editor = app.Get<ProfilePopups>().CreateEditProfile(app);
    if (!editor) return false; // without the profile editor nobody can choose a name
    popup.GoIn(*editor);
    return true;
}

void ShowRewards(App& app, const RectTransform& anchor, TooltipArrowDirection arrow, const std::vector<Reward>& rewards,
                 const std::string& title, int columns) {
    using Box = SimpleFlexibleRewardsTooltip;
    if (rewards.empty()) return;
    if (auto* tooltip = FlexibleTooltipWrapper::CreateIfNotShownAndCloseOthers<Box>(anchor, {arrow}))
        tooltip->Init(app, rewards, title, 150).SetLayout(Box::Constraint::FixedColumnCount, columns).ShowTooltip();
}

void ShowNoInternet(App& app, const TextId0& title) {
    app.Get<TownScreen>().CreateAndStartFlyText(
        {.distance = 50, .text = TextId::SystemMessage_needInternet.GetText(title.GetText()), .duration = 3});
}

void OpenNextLevel(const App& app) {
    const Player& player = app.player();
    app.Get<TownScreen>().OpenBuildingAvailablePopup(player.buildings.GetBuildingWithMaxAssignedLevelId(player.ActiveTownId()).id);
}

std::string TimerText(const App& app, const BundleEventMeta& meta, const std::function<std::string()>& past) {
    return TimeFormatUtils::GetTimerTextShort(ServerTime::GetUtcNow(), meta.GetDisplayFinishTime(app.player().bundleEvents.Get(meta.id)),
                                              past);
}

void PopupShown(App& app, int eventId, DateTime when) { app.commands->CheckAndExecute(BundleEventPopupShownCommand{eventId, when}); }

}
