#include "app/LevelUnderWay.h"
#include "engine/Clock.h"
#include "engine/Device.h"
#include "engine/Engine.h"
#include "engine/EngineLog.h"
#include "engine/Preferences.h"
#include "match3/board/GameCore.h"

static constexpr const char* preference = "levelUnderWay";
static bool isUnderWay = false;

static void Note(bool begins) {
    try {
        begins ? Preferences::Set(preference, 1) : Preferences::Remove(preference);
    } catch (const std::exception& error) {             // a note that can't be written must not stop the level
        EngineLog::Write(LogLevel::warning, "LevelUnderWay", error.what());
    }
}

void LevelUnderWay::Begins(bool costsLife) {
    isUnderWay = true;
    Device::TellPage("inLevel", "true");
    if (costsLife) Note(true);
}
void LevelUnderWay::Ends() {
    if (!std::exchange(isUnderWay, false)) return;
    Device::TellPage("inLevel", "false");
    Note(false);
}
bool LevelUnderWay::TakeLostHeart() {
    const bool wasUnderWay = Preferences::Has(preference);
    if (wasUnderWay) Note(false);
    return wasUnderWay;
}

// A win and its rewards are stored after the last fireworks. So the game runs on until then, without drawing.
void LevelUnderWay::KeepWin() {
    auto isOwed = [] {
        if (!GameCore::IsMatch3()) return false;
        const GameCore& core = GameCore::Instance();
        return core.Started().reason != Match3GameReason::LevelEditor && core.LevelTasksProgress.IsComplete() &&
               !core.EndLevelManager.IsFinished();
    };
    constexpr float atMost = 90;                        // seconds
    for (float passed = 0; passed < atMost && isOwed(); passed += Clock::longestFrame) Engine::Frame(Clock::longestFrame);
}
