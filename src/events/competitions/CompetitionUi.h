#pragma once
#include "events/competitions/GroupTable.h"
#include "player/gamedata/BundleEventMeta.h"
#include "ui/people/AvatarCache.h"
#include "ui/people/PlayerInfo.h"
#include "ui/screens/BasePopup.h"
#include "ui/tooltips/FlexibleTooltip.h"

class TextId0;
struct App;

// What the screens of all competitions do alike.
namespace CompetitionUi {

// Before the first row of a table is filled: so everybody in it has the same face tomorrow, whatever was shown earlier.
void Introduce(App& app, const GroupTable& table);

// A face and a name for a row; while a picture is on its way something else is shown.
PlayerInfo ShowFace(App& app, const CompetitionTableRow& row, AvatarCache& avatars, Image& icon, SceneObject* loadingIcon);

// A player who hasn't begun has no place yet.
std::string PlaceText(const CompetitionTableRow& row, int place);

// Only somebody with a name competes. True: the popup waits while the player chooses one.
bool AskForNick(App& app, BasePopup& popup);

void ShowRewards(App& app, const RectTransform& anchor, TooltipArrowDirection arrow, const std::vector<Reward>& rewards,
                 const std::string& title, int columns);
void ShowNoInternet(App& app, const TextId0& title);    // in the town
void OpenNextLevel(const App& app);                     // its card, in the town

// The time left until the moment that timers of this event count down to; `past` says what follows it.
std::string TimerText(const App& app, const BundleEventMeta& meta, const std::function<std::string()>& past);
void PopupShown(App& app, int eventId, DateTime when);  // the town's button loses its mark

}
