#pragma once
#include "match3/board/LogicProcess.h"

// The fireworks after a win: all bonuses go off, the moves that are left become bombs and planes, and each pays coins.
class EndLevelManager {
public:
    explicit EndLevelManager(GameCore& core) : core(core) {}
    void Run();
    void DestroyBonuses(bool runConvertAfter);              // a pass; then the conversion, or the win screen
    int GetBaseReward() const;                              // coins before the first bonus goes off
    int GetRewardAmount() const { return reward; }          // coins so far
    bool IsFinished() const { return isFinished; }          // the win screen has been opened
    void OpenWinScreen();
    bool TakesTooLong() const;                              // boards with few colours can go on matching for ever
    void OnContinueClicked();

private:
    GameCore& core;
    int reward = 0;
    uint64_t hashBefore = 0;
    int begun = 0;                                          // logic frame
    bool isFinished = false;
};
