#pragma once
#include "competitions/GroupTable.h"
#include "player/gamedata/BundleEventMeta.h"
#include "ui/people/AvatarCache.h"
#include "ui/people/PlayerInfo.h"
#include "ui/screens/BasePopup.h"
#include "ui/tooltips/FlexibleTooltip.h"

class TextId0;
struct App;

// Functions that the screens of all competitions share.
namespace CompetitionUi {

// Chooses faces for the players in a table. Call it before filling the first row, so that the rows' order doesn't matter.
void PrepareCompetitors(App& app, const GroupTable& table);

// Shows the face of a row's player, and returns face and name. While a picture is loading, `loadingIcon` is shown.
PlayerInfo ShowAvatar(App& app, const CompetitionTableRow& row, AvatarCache& avatars, Image& icon, SceneObject* loadingIcon);

// Returns a dash for a player who hasn't begun: there is no place yet.
std::string PlaceText(const CompetitionTableRow& row, int place);

// Opens the profile editor if the player has no name yet, because only players with a name can compete. Returns true if the editor was
// opened: the popup then waits for it.
bool AskForNick(App& app, BasePopup& popup);

void ShowRewards(App& app, const RectTransform& anchor, TooltipArrowDirection arrow, const std::vector<Reward>& rewards,
                 const std::string& title, int columns);
void ShowNoInternet(App& app, const TextId0& title); // shows a short text over the town
void OpenNextLevel(const App& app);                  // opens the popup of the player's next level in the town

// Returns the time left on this event's timers or, once they have ended, what `past` returns.
std::string TimerText(const App& app, const BundleEventMeta& meta, const std::function<std::string()>& past);
void PopupShown(App& app, int eventId, DateTime when); // records that the player has seen the event; its button then loses the "!"

}
