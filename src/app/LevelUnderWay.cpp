#include "app/LevelUnderWay.h"
#include "engine/Clock.h"
#include "engine/Device.h"
#include "engine/Engine.h"
#include "engine/EngineLog.h"
#include "engine/files/Preferences.h"
#include "engine/json/JsonRecord.h"
#include "match3/board/GameCore.h"

JSON_RECORD(LivesDto)

// This preference exists during a level that costs a life. Until the first move it contains, in JSON, the lives that the player
// had before the level. After the first move it is 1.
static constexpr const char* preference = "levelUnderWay";
static bool isUnderWay = false, isOwed = false;

static void Note(const JsonValue& note) {
    try {
        note.IsNull() ? Preferences::Remove(preference) : Preferences::Set(preference, note);
    } catch (const std::exception& error) { // a note that can't be written must not stop the level
        EngineLog::Write(LogLevel::warning, "LevelUnderWay", error.what());
    }
}

void LevelUnderWay::Begins(const PlayerLives& before, bool costsLife) {
    isUnderWay = true;
    isOwed = costsLife;
    Device::NotifyPage("inLevel", "true");
    if (isOwed) Note(JsonHelper::SerializeToString(before.ToDto()));
}
void LevelUnderWay::MoveMade() {
    if (std::exchange(isOwed, false)) Note(1);
}
void LevelUnderWay::Ends() {
    if (!std::exchange(isUnderWay, false)) return;
    isOwed = false;
    Device::NotifyPage("inLevel", "false");
    Note({});
}
LevelUnderWay::Life LevelUnderWay::TakeLast(const Player& player) {
    if (!Preferences::Has(preference)) return Life::kept;
    const std::string before = Preferences::GetText(preference);
    Note({});
    if (before.empty()) return Life::lost;
    auto now = [&player](const PlayerLives& lives) {
        return lives.ContextNow(player.ActiveTownId(), player.woodenLives.active).GetCurrentLives();
    };
    // The player would have `withoutLevel` lives now if the level hadn't taken one. If that life is still missing, they have one
    // fewer.
    const int withoutLevel = now(PlayerLives(JsonHelper::Deserialize<LivesDto>(before)));
    return now(player.lives) == withoutLevel - 1 ? Life::owed : Life::kept;
}

// The game stores a win and its rewards only after the last fireworks. So this function immediately runs all frames up to that
// moment, without drawing them.
void LevelUnderWay::SaveWinIfReached() {
    auto isOwed = [] {
        if (!GameCore::IsMatch3()) return false;
        const GameCore& core = GameCore::Instance();
        return core.Started().reason != Match3GameReason::LevelEditor && core.LevelTasksProgress.IsComplete() &&
               !core.EndLevelManager.IsFinished();
    };
    constexpr float atMost = 90; // seconds
    for (float passed = 0; passed < atMost && isOwed(); passed += Clock::longestFrame) Engine::Frame(Clock::longestFrame);
}
