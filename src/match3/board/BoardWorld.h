#pragma once
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>
#include "engine/Enums.h"
#include "foundation/DateTime.h"
#include "foundation/GameEnums.h"
#include "foundation/UIEvent.h"
#include "match3/board/Visuals.h"

// What the board asks the world outside and tells it, in the board's own words. Everything here may be missing: a level
// plays to its end alone. The game plugs in the player, the commands, the screens and the sounds; tests plug in fakes.
class GameCore;
enum class BraceletTarget;
enum class EvtType;
enum class HourCompetitionType;
enum class TournamentTarget;
struct GameStatistics;

class BoardPlayer {
public:
    virtual ~BoardPlayer() = default;
    virtual int TrickCount(TrickId) const { return 1; }                         // left to use
    virtual int CampaignProgress() const { return 0; }                          // levels complete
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
    virtual bool SpendTrick(TrickId) { return true; }                           // false: there was none to spend
    virtual void RestorePledgedLife() {}
    virtual void StoreFirstTryAttempt(int /*levelNumber*/) {}
    // All that a won level brings, at once. Scores that their event doesn't take leave the statistics.
    virtual void StoreWin(GameStatistics&, int /*coins*/, bool /*tookLife*/) {}
    virtual void LeaveToTown(const GameStatistics&) {}
    virtual void LeaveToEditor() {}
    virtual void PlayLevel(const struct LevelDto&) {}                           // of the level server's list; the list goes along
};

// A live event that runs now, with what the player has reached in it.
struct BoardLiveEvent {
    int id = 0;
    EvtType type{};
    std::optional<TournamentTarget> target{};
    std::optional<BraceletTarget> gem{};
    std::optional<HourCompetitionType> competition{};
    bool isOpen = true;                         // it still takes scores from this player
    bool countsThisLevel = true;                // the crown of a first try is still to be had here
};
class BoardLiveEvents {
public:
    virtual ~BoardLiveEvents() = default;
    virtual std::vector<BoardLiveEvent> Active(DateTime /*now*/, int /*levelNumber*/) const { return {}; }
};

// The player's finger in a drawn frame.
struct BoardPointer {
    bool wentDown = false, wentUp = false, isOverUi = false;
    Point cell = Point::NaN();                                                  // under it; NaN beside the board
    Point offBoard = Point::NaN();                                              // the same, also beside the board; NaN: nothing is down
};

class BoardScreens {
public:
    virtual ~BoardScreens() = default;
    virtual void Open(GameCore&) {}                                           // the board is built: shows main screen, strip and camera
    virtual void Close() {}
    virtual void ShowStrip() {}                                                // the goals fly in; GameCore::OnCloseStartTaskUI follows
    virtual void OfferMoves(DefeatReason) {}                                    // out of moves
    virtual void OfferRetry(int /*buildingId*/) {}
    virtual void OfferLevelOfTheDayRetry() {}
    virtual void AskToExit(std::function<void()> /*onContinue*/) {}
    virtual void CloseExitQuestion() {}
    virtual void ShowLevelsComplete(std::function<void()> onClose) { onClose(); }
    virtual void ShowWin() {}                                               // stored by now; EndLevelManager::OnContinueClicked is next
    virtual void OfferTrick(TrickId) {}                                         // the player has none left: offers to buy one
    virtual void ShowTrickHint(TrickId) {}
    virtual void HideTrickHint() {}
    virtual void ShadeBackground() {}
    virtual void UnShadeBackground(std::function<void()> onEnd) { onEnd(); }
    virtual void StartTutorial(int /*levelNumber*/) {}
    virtual void Tell(const UIEvent&) {}                                        // onto the application's UI event bus
    virtual BoardPointer Pointer() const { return {}; }
    virtual bool IsUnderUi(Point /*cell*/) const { return false; }              // a finger there wouldn't reach the board
    virtual char DeveloperKey() const { return 0; }                             // pressed in this frame; see InputManager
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
    virtual void OfferMoment(const std::string& /*marker*/) {}                  // "startGame", "endGame", "preDefeat"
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

// Everything outside the board. What is not given is a silent stand-in that answers as above.
struct BoardWorld {
    BoardPlayer* player = nullptr;
    BoardCommands* commands = nullptr;
    BoardLiveEvents* liveEvents = nullptr;
    BoardScreens* screens = nullptr;
    BoardReports* reports = nullptr;
    BoardSounds* sounds = nullptr;
    BoardViews* views = nullptr;                                                // stays null when nobody draws

    BoardWorld WithStandIns() const;
};
