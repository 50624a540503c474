#include "app/LostHeart.h"
#include "engine/Clock.h"
#include "engine/Engine.h"
#include "engine/EngineLog.h"
#include "engine/Preferences.h"
#include "match3/board/GameCore.h"

static constexpr const char* preference = "levelUnderWay";
static bool isUnderWay = false;

static void Note(bool begins) {
    isUnderWay = begins;
    try {
        begins ? Preferences::Set(preference, 1) : Preferences::Remove(preference);
    } catch (const std::exception& error) {             // a note that can't be written must not stop the level
        EngineLog::Write(LogLevel::warning, "LostHeart", error.what());
    }
}

void LostHeart::OnLevelBegins(bool costsLife) {
    if (costsLife) Note(true);
}
void LostHeart::OnLevelEnds() {
    if (isUnderWay) Note(false);
}
bool LostHeart::TakeNews() {
    const bool isNews = Preferences::Has(preference);
    if (isNews) Note(false);
    return isNews;
}
// All that a win brings is stored together, behind the last fireworks. They burn down unseen.
void LostHeart::KeepWin() {
    auto isOwed = [] {
        if (!GameCore::IsMatch3()) return false;
        const GameCore& core = GameCore::Instance();
        return core.Started().reason != Match3GameReason::LevelEditor && core.LevelTasksProgress.IsComplete() &&
               !core.EndLevelManager.IsFinished();
    };
    constexpr float atMost = 90;                        // seconds
    for (float passed = 0; passed < atMost && isOwed(); passed += Clock::longestFrame) Engine::Frame(Clock::longestFrame);
}
