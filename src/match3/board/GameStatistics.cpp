#include "match3/board/GameStatistics.h"
#include "engine/Device.h"
#include "engine/GlobalRandom.h"
#include "match3/pieces/Layers.h"

void SelectedBoosters::SelectBooster(BoosterId id) {
    if (IsBoosterSelected(id)) EngineLog::Write(LogLevel::warning, "", "Booster: " + EnumName(id) + " double select");
    else Boosters.push_back(id);
}
void SelectedBoosters::DeselectBooster(BoosterId id) {
    if (std::erase(Boosters, id) == 0)
        EngineLog::Write(LogLevel::warning, "", "Can't deselect Booster: " + EnumName(id) + " because not selected");
}

int GameElementStatistics::GetAllBonusCreatedCount() const {
    int all = 0;
    for (auto& [type, count] : bonusCreated) all += count;
    return all;
}
void GameElementStatistics::OnEvent(const Match3Event& event, Match3GameResult result) {
    if (event.kind == Match3Event::BonusCreated && event.ChipModel->row.bonus != BonusType::NONE) {
        ++bonusCreated[event.ChipModel->row.bonus];
        BonusesCreatedAfterWin += result == Match3GameResult::PlayerWin;
    } else if (event.kind == Match3Event::ChipModelDestroyed && event.ChipModel->row.IsColoured()) {
        ++colorDestroyed[event.ChipModel->GetColor()];
    } else if (event.kind == Match3Event::SimpleColorChipModelDestroy) {
        ColorChipsDestroyedByBonusInGame += event.hitReason->IsByBonus() && result == Match3GameResult::GameOn;
    }
}

GameStatistics::GameStatistics(StartLevel start)
    : start(std::move(start)),
      gameId(static_cast<int>(static_cast<int64_t>(GlobalRandom().NextDouble() * 4294967295.0) - 2147483648)),
      started(Device::UtcTicks()) {}

void GameStatistics::OnEvent(const Match3Event& event) {
    turnsMade += event.kind == Match3Event::OnMoveMade;
    gameElementStatistics.OnEvent(event, gameResultState);
}
