#pragma once
#include <memory>
#include <optional>

class LevelStructure;
struct GameStatistics;
struct StartLevel;

struct LevelSource {                                    // the campaign
    virtual ~LevelSource() = default;
    virtual std::shared_ptr<const LevelStructure> GetLevelStructure(int levelNum) = 0;     // null when there is none of that number
    virtual bool HasLesson(int /*levelNum*/) { return false; }
    virtual void Forget(int /*levelNum*/) {}            // its text has changed: read it anew
};

// How somebody comes to town.
struct TownOpenConfig {
    std::shared_ptr<const GameStatistics> lastLevelStats = {};      // null: from no level
    std::optional<int> townId = {};                     // none: the player's
    bool playBtnAction = false;                         // as if its play button had been tapped at once
    bool hasNoLives = false;                            // a level couldn't begin for want of one
};

// From one big screen to the next, behind the curtain.
struct GameFlow {
    virtual ~GameFlow() = default;
    virtual void PlayLevel(StartLevel start) = 0;
    virtual void GoToTown(std::shared_ptr<const GameStatistics> lastLevel) = 0;            // null: from no level
    virtual void OnWinScreenClosed() = 0;
    virtual void EnterRoom(const std::string& /*its scene*/) {}                // from the town, and from nowhere else
    virtual void LeaveRoom(TownOpenConfig) {}           // back to the town
    virtual void GoToTownByTrain() {}                   // to the one that is the player's by now; from a level behind the curtain
    virtual bool IsLoading() const { return false; }    // a loading picture covers everything
    virtual void OpenLevelEditor() {}                   // a test play leads back to the editor without a loading picture
};
