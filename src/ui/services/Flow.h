#pragma once
#include <memory>
#include <optional>

class LevelStructure;
struct GameStatistics;
struct StartLevel;

struct LevelSource { // the levels of the campaign
    virtual ~LevelSource() = default;
    virtual std::shared_ptr<const LevelStructure> GetLevelStructure(int levelNum) = 0; // null if there is no such level
    virtual bool HasLesson(int /*levelNum*/) { return false; }
    virtual void Forget(int /*levelNum*/) {} // call it when the level's file has changed, to read the file again
};

// How the player enters the town.
struct TownOpenConfig {
    std::shared_ptr<const GameStatistics> lastLevelStats = {}; // null if the player doesn't come from a level
    std::optional<int> townId = {};                            // if empty: the player's active town
    bool playBtnAction = false;                                // act as if the town's play button had been tapped on arrival
    bool hasNoLives = false;                                   // a level couldn't start because the player had no lives left
};

// Switches between the town, its rooms, the levels and the level editor.
struct GameFlow {
    virtual ~GameFlow() = default;
    virtual void PlayLevel(StartLevel start) = 0;
    virtual void GoToTown(std::shared_ptr<const GameStatistics> lastLevel) = 0; // null: the player wasn't in a level
    virtual void OnWinScreenClosed() = 0;
    virtual void EnterRoom(const std::string& /*scene*/) {} // works only from the town
    virtual void LeaveRoom(TownOpenConfig) {}               // returns to the town
    virtual void GoToTownByTrain() {}                       // to the player's active town, by train unless the player is in a level
    virtual bool IsLoading() const { return false; }        // whether a loading screen covers everything
    virtual void OpenLevelEditor() {}                       // shows a loading screen only if opened from the start screen
};
