#pragma once
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>
#include "engine/Enums.h"
#include "engine/Math.h"
#include "foundation/GameEnums.h"
#include "foundation/UIEvent.h"
#include "foundation/time/DateTime.h"
#include "match3/board/Visuals.h"

// The interfaces between the board and the rest of the game. All of them are optional: a level can be played to its end without
// any. The game plugs in the player, the commands, the screens and the sounds; tests plug in fakes.
class GameCore;
enum class BraceletTarget;
enum class EvtType;
enum class HourCompetitionType;
enum class TournamentTarget;
struct GameStatistics;

class BoardPlayer {
public:
    virtual ~BoardPlayer() = default;
    virtual int TrickCount(TrickId) const { return 1; } // how many the player has left
    virtual int CampaignProgress() const { return 0; }  // number of completed levels
    virtual int LivesLeft() const { return 5; }
    virtual bool HasUnlimitedLives() const { return false; }
    virtual int AttemptsAtLevel(int /*levelNumber*/) const { return 0; }
    virtual int AttemptsAtLevelOfTheDay(int /*eventId*/) const { return 0; }
    virtual bool IsAdmin() const { return false; }
    virtual bool HasBuilding(int /*buildingId*/) const { return false; }
};

class BoardCommands {
public:
    virtual ~BoardCommands() = default;
    virtual bool SpendTrick(TrickId) { return true; } // false: there was none left
    virtual void RestorePledgedLife() {}
    virtual void StoreFirstTryAttempt(int /*levelNumber*/) {}
    // Saves, in one step, everything that a won level earns. Scores that their event doesn't accept are removed from the statistics.
    virtual void StoreWin(GameStatistics&, int /*coins*/, bool /*tookLife*/) {}
    virtual void LeaveToTown(const GameStatistics&) {}
    virtual void LeaveToEditor() {}
    // Plays a level of the level server's list. The new game gets the same list, so that PlayNextLevel works there, too.
    virtual void PlayLevel(const struct LevelDto&) {}
};

// A running live event, and whether the player can still score in it.
struct BoardLiveEvent {
    int id = 0;
    EvtType type{};
    std::optional<TournamentTarget> target{};
    std::optional<BraceletTarget> gem{};
    std::optional<HourCompetitionType> competition{};
    bool isOpen = true;          // the event still accepts scores from this player
    bool countsThisLevel = true; // for the event firstTry: this level can still earn a crown
};
class BoardLiveEvents {
public:
    virtual ~BoardLiveEvents() = default;
    virtual std::vector<BoardLiveEvent> Active(DateTime /*now*/, int /*levelNumber*/) const { return {}; }
};

// The player's finger or mouse in a drawn frame.
struct BoardPointer {
    bool wentDown = false, wentUp = false, isOverUi = false;
    Point cell = Point::NaN();     // the cell under the pointer; NaN off the board
    Point offBoard = Point::NaN(); // like `cell`, but also valid off the board
    Vec2 position;                 // on the screen, in pixels
};

class BoardScreens {
public:
    virtual ~BoardScreens() = default;
    virtual void Open(GameCore&) {} // shows the board and the main screen
    virtual void Close() {}
    virtual void ShowStrip() {}              // shows the goals, then calls GameCore::OnCloseStartTaskUI
    virtual void OfferMoves(DefeatReason) {} // offers more moves when none are left
    virtual void OfferRetry(int /*buildingId*/) {}
    virtual void OfferLevelOfTheDayRetry() {}
    virtual void AskToExit(std::function<void()> /*onContinue*/) {}
    virtual void CloseExitQuestion() {}
    virtual void ShowLevelsComplete(std::function<void()> onClose) { onClose(); }
    // Shows the win screen; the win is saved already. When the player continues, the screen calls EndLevelManager::OnContinueClicked.
    virtual void ShowWin() {}
    virtual void OfferTrick(TrickId) {} // offers to buy a trick when none is left
    virtual void ShowTrickHint(TrickId) {}
    virtual void HideTrickHint() {}
    virtual void ShadeBackground() {}
    virtual void UnShadeBackground(std::function<void()> onEnd) { onEnd(); }
    virtual void StartTutorial(int /*levelNumber*/) {}
    virtual void SendEvent(const UIEvent&) {} // sends it to the application's UI event bus
    virtual BoardPointer Pointer() const { return {}; }
    virtual bool IsUnderUi(Point /*cell*/) const { return false; } // a tap there would hit the UI, not the board
    virtual char DeveloperKey() const { return 0; }                // the key pressed in this frame; see InputManager
    virtual float TimeScale() const { return 1; }
    virtual void SetTimeScale(float) {}
};

class BoardReports {
public:
    virtual ~BoardReports() = default;
    virtual void BoosterSpent(BoosterId) {}
    virtual void TrickSpent(TrickId) {}
    virtual void LevelWon(const GameStatistics&) {}
    virtual void LevelLost(const GameStatistics&) {}
    virtual void Inventory() {}
    // Tells the offers service that it can show an offer now. The marker says when: "startGame", "endGame" or "preDefeat".
    virtual void OfferMoment(const std::string& /*marker*/) {}
};

// clang-format off
enum class BoardSound {
    clear, gemDrop, line, bomb, bigBomb, rainbow, rocketStart, rocketExplode, createBonus, createBonusEndLvl, breakChain, breakIce, hammer,
    breakStone, breakGround, breakGroundGrass, breakBox, groundCrystalComplete, breakAcorn, breakBlackAcorn, jamExpansion, getPaw, getFeather,
    moveFrog, moveBird, breakJar, hitJar, wrongHitJar, flower, swapWrong, swapStop, levelLose, levelWin, starComplete, none
};
ENUM_NAMES(BoardSound, clear, gemDrop, line, bomb, bigBomb, rainbow, rocketStart, rocketExplode, createBonus,
           createBonusEndLvl, breakChain, breakIce, hammer, breakStone, breakGround, breakGroundGrass, breakBox,
           groundCrystalComplete, breakAcorn, breakBlackAcorn, jamExpansion, getPaw, getFeather, moveFrog, moveBird,
           breakJar, hitJar, wrongHitJar, flower, swapWrong, swapStop, levelLose, levelWin, starComplete, none)
// clang-format on
class BoardSounds {
public:
    virtual ~BoardSounds() = default;
    virtual void Play(BoardSound) {}
};

// The objects through which the board uses the rest of the game. WithDefaults() replaces null pointers, except for `views`, by
// objects with the default behaviour above.
struct BoardContext {
    BoardPlayer* player = nullptr;
    BoardCommands* commands = nullptr;
    BoardLiveEvents* liveEvents = nullptr;
    BoardScreens* screens = nullptr;
    BoardReports* reports = nullptr;
    BoardSounds* sounds = nullptr;
    BoardViews* views = nullptr; // null if nothing is drawn

    BoardContext WithDefaults() const;
};
