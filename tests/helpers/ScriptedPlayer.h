#pragma once
#include "app/Game.h"
#include "app/StartScreens.h"
#include "app/States.h"
#include "level/Match3Screens.h"
#include "level/WinScreen.h"
#include "tests/helpers/BoardHand.h"
#include "tests/helpers/GameSession.h"
#include "town/TownMain.h"
#include "ui/screens/CurtainUI.h"

class BoosterPanel;

// Plays the whole game by touches: the start, levels, the map.
//
//     ScriptedPlayer player(*fresh.game);
//     player.ToMap();
//     player.WinLevel();                               // wins the next level and returns to the map
//     CHECK(player.game->playerProxy.Get().CampaignProgress() == 8);
class ScriptedPlayer : public BoardHand {
public:
    explicit ScriptedPlayer(Game& game) : game(&game) {}
    explicit ScriptedPlayer(GameSession& session) : game(session.game.get()), session(&session) {}
    Game* game;            // only for reading its state; everything else is done by taps
    int badDay = 0;        // the level that is lost on purpose at the first try; 0: none
    int won = 0, lost = 0; // levels; `lost` counts only those lost on purpose

    // Closes the game, and opens it again `hoursLater` hours later. Works only in scripted playthroughs.
    void StartAgain(float hoursLater = 0);

    void Start(); // goes through the start screens, up to the tap on "play"
    void ToMap(); // from the start until the map is open
    void WaitForMap();
    void Rest(); // in town: reads and closes everything that opens by itself

    // ---- a whole level, from the map and back to it; ten tries at most
    void WinLevel();
    void WinLevels(int count);
    void WinFirstLevels(int count); // for a new player, whose first start leads directly to level 1

    // ---- the parts of a level
    void OpenNextLevel();  // does what the town asks for, until it offers a level
    virtual bool DoTown(); // does one thing that the town asks for, or waits; true: a level is offered
    void WaitForLevel();
    void PlayOneLevel();
    void TakeWin();
    bool SeeFilm(); // closes the sample of a video ad; false: none is shown
    void TakeBoosters(const BoosterPanel& panel);
    bool BuyMoves(); // false: they are too expensive
    void GiveUp();
    void GiveUpAndRetry();

    GameSession* session = nullptr; // null outside scripted playthroughs

protected:
    virtual void GoOn(TownMain& town);          // called when nothing more opens by itself
    virtual void Leave(const BasePopup& popup); // closes a popup that has opened by itself
    static const BasePopup* Opened();
    void ReadComic(TutorialComix& comix);

private:
    void Restore(BuildingBrokenPopup& popup); // if a material is missing, goes to the place where it can be won
    bool IsBadDay() const { return game->playerProxy.Get().CampaignProgress() + 1 == badDay; }
};
