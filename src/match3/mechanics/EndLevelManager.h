#pragma once
#include <cstdint>
#include "match3/board/LogicProcess.h"

// The fireworks after a win: all bonuses go off, the remaining moves become bombs and rockets, and each bonus earns coins.
class EndLevelManager {
public:
    explicit EndLevelManager(GameCore& core) : core(core) {}
    void Run();
    // Triggers all bonuses once. Then converts the remaining moves if `runConvertAfter` is set; otherwise opens the win screen.
    void DestroyBonuses(bool runConvertAfter);
    int GetBaseReward() const;                     // coins for winning the level, without those for bonuses
    int GetRewardAmount() const { return reward; } // coins so far
    bool IsFinished() const { return isFinished; } // the win screen has been opened
    void OpenWinScreen();
    // True after a minute, because boards with few colours could make matches forever.
    bool TakesTooLong() const;
    void OnContinueClicked();

private:
    GameCore& core;
    int reward = 0;
    uint64_t hashBefore = 0;
    int begun = 0; // logic frame in which the fireworks began
    bool isFinished = false;
};
