#pragma once
#include "app/Game.h"
#include "app/StartScreens.h"
#include "app/States.h"
#include "match3/screens/Match3Screens.h"
#include "match3/screens/WinScreen.h"
#include "tests/BoardHand.h"
#include "tests/GameSession.h"
#include "town/TownMain.h"
#include "ui/screens/CurtainUI.h"

class BoosterPanel;

// Plays the whole game by touches: the start, levels, the map.
//
//     ScriptedPlayer player(*fresh.game);
//     player.ToMap();
//     player.WinLevel();                               // and back to the map
//     CHECK(player.game->playerProxy.Get().CampaignProgress() == 8);
class ScriptedPlayer : public BoardHand {
public:
    explicit ScriptedPlayer(Game& game) : game(&game) {}
    explicit ScriptedPlayer(GameSession& session) : game(session.game.get()), session(&session) {}
    Game* game;                                         // to read its state; play by taps, as a person does
    int badDay = 0;                                     // the level that is lost on purpose at the first try; 0: none
    int won = 0, lost = 0;                              // levels; `lost` counts only those lost on purpose

    // Closes the game and opens it again that much later. Only in scripted playthroughs.
    void StartAgain(float hoursLater = 0);

    void Start();                                       // up to the tap on "play"
    void ToMap();                                       // from the start until the map is open
    void WaitForMap();
    void Rest();                                        // in town: reads and closes everything that opens by itself

    // ---- a whole level, from the map and back to it; ten tries at most
    void WinLevel();
    void WinLevels(int count);
    void WinFirstLevels(int count);                     // from the very first start, which leads to level 1

    // ---- the parts of a level
    void OpenNextLevel();                               // does what the town asks for, until it offers a level
    virtual bool DoTown();                             // does one thing that the town asks for, or waits; true: a level is offered
    void WaitForLevel();
    void PlayOneLevel();
    void TakeWin();
    bool SeeFilm();                                     // closes the sample of a video ad; false: none is shown
    void TakeBoosters(const BoosterPanel& panel);
    bool BuyMoves();                                    // false: they are too expensive
    void GiveUp();
    void GiveUpAndRetry();

    GameSession* session = nullptr;                     // only in scripted playthroughs

protected:
    virtual void GoOn(TownMain& town);                  // called when nothing more opens by itself
    virtual void Leave(const BasePopup& popup);         // closes a popup that has opened by itself
    static const BasePopup* Opened();
    void ReadComic(TutorialComix& comix);

private:
    void Restore(BuildingBrokenPopup& popup);           // or, if a material is missing, goes where it can be won
    bool IsBadDay() const { return game->playerProxy.Get().CampaignProgress() + 1 == badDay; }
};
