#include "match3/mechanics/EndLevelManager.h"
#include "foundation/EvtType.h"
#include "foundation/time/ServerTime.h"
#include "match3/board/BoardProcesses.h"
#include "match3/moves/DestroyProcesses.h"
#include "match3/moves/HitCell.h"
#include "match3/pieces/LogicFactory.h"

// Seconds between two bonuses that go off, and between two remaining moves that become bonuses.
static constexpr float step = 0.1f;

static int CoinsFor(BonusType type) {
    switch (type) {
    case BonusType::NONE: return 0;
    case BonusType::PLANE: return 1;
    case BonusType::LIGHTNING:
    case BonusType::BIG_BOMB: return 3;
    default: return 2;
    }
}

namespace {

struct CollectEndLevelCoinProcess : LogicProcessTimedBase {
    CollectEndLevelCoinProcess(GameCore& core, Cell& cell, int coins)
        : LogicProcessTimedBase(core, 0.7f),
          cell(cell),
          chip(*cell.Chip),
          coins(coins) {}
    void DoOnEnter() override {
        // The bonus may have fallen in the meantime.
        Cell* target = cell.Chip && cell.Chip->IsBonus() ? &cell : core.Grid.GetCellSafe(chip.Pos);
        if (target) core.Start<HitCell_LogicProcess>(*target, HitReasons::Plain(core, HitReasonType::EndLevel, target->Pos));
    }
    void Show(BoardViews& views) const override {
        views.Show({.kind = Visual::Kind::coins,
                    .frames = DurationFrames(),
                    .from = chip.Pos,
                    .effect = "Prefabs/UI/Match3MainElements/TaskFly/CoinCollected",
                    .count = coins});
    }
    Cell& cell;
    const Chip& chip;
    const int coins;
};

struct ConvertMoveProcess : LogicProcessTimedBase {
    ConvertMoveProcess(GameCore& core, bool isBomb) : LogicProcessTimedBase(core, 0.5f), isBomb(isBomb) {}
    void DoOnEnter() override {
        Cell* cell = core.Grid.GetRandomCellForChipSwap();
        if (!cell) return;
        Chip& bonus = LogicFactory::CreateBonusChip(core, cell->Pos, isBomb ? BonusType::BOMB : BonusType::PLANE, true);
        core.Start<ReplaceChipProcess_LogicProcess>(*cell, bonus);
    }
    void Show(BoardViews& views) const override { views.Show({.kind = Visual::Kind::spendMove}); }
    const bool isBomb;
};

struct ConvertMovesToBombsProcess : LogicProcessTimedBase {
    explicit ConvertMovesToBombsProcess(GameCore& core) : LogicProcessTimedBase(core) {
        const int places = core.Grid.CountChipsByFunc([](const Chip& chip) { return !chip.CanBeTaskTarget(); });
        count = std::min(core.TurnsManager.turns, places);
        SetTimer(step * static_cast<float>(std::max(count, 0)));
    }
    void DoOnEnter() override {
        for (int i = 0; i < count; ++i) core.StartAfter<ConvertMoveProcess>(step * static_cast<float>(i), i % 2 == 0);
    }
    void DoOnExit() override { core.EndLevelManager.DestroyBonuses(false); }
    int count = 0;
};

struct WaitForFireworks : LogicProcessConditionBase {
    using LogicProcessConditionBase::LogicProcessConditionBase;
    bool IsComplete() override { return core.ProcessManager.FieldIsStable(this) || core.EndLevelManager.TakesTooLong(); }
};

struct WinScreenOpenProcess : ImmidiateProcessBase {
    using ImmidiateProcessBase::ImmidiateProcessBase;
    void DoOnEnter() override { core.EndLevelManager.OpenWinScreen(); }
};

}

int EndLevelManager::GetBaseReward() const {
    const LevelHardnessType hardness = core.LevelStructure.HardnessType;
    return hardness == LevelHardnessType::HARD || hardness == LevelHardnessType::VERY_HARD ? 100 : 50;
}
void EndLevelManager::Run() {
    reward = GetBaseReward();
    core.HintManager.HideHint();
    begun = core.Frame();
    DestroyBonuses(true);
}
bool EndLevelManager::TakesTooLong() const { return core.Frame() > begun + FrameManager::TimeToFrames(60); }

void EndLevelManager::DestroyBonuses(bool runConvertAfter) {
    hashBefore = core.Grid.GetAllBonusCells().empty() ? 0 : core.BoardOnlyHash();
    LogicProcessBase& wait = core.Make<WaitForFireworks>();
    if (runConvertAfter) wait.NextProcess = &core.Make<ConvertMovesToBombsProcess>();
    else wait.NextProcess = &core.Make<WinScreenOpenProcess>();

    const auto cells = core.Grid.GetAllBonusCells();
    if (cells.empty()) return core.ProcessManager.StartLogicProcess(wait);
    LogicProcessBase* last = nullptr;
    for (size_t i = 0; i < cells.size(); ++i) {
        const int coins = CoinsFor(cells[i]->Chip->TopModel->row.bonus);
        reward += coins;
        last = &core.StartAfter<CollectEndLevelCoinProcess>(step * static_cast<float>(i), *cells[i], coins);
    }
    last->NextProcess = &wait;
}

void EndLevelManager::OpenWinScreen() {
    // Triggers the bonuses again only if the last time has changed anything. Otherwise a bonus that can't be triggered, like one
    // under a lock, would keep the player waiting forever.
    if (!TakesTooLong() && !core.Grid.GetAllBonusCells().empty() && core.BoardOnlyHash() != hashBefore) return DestroyBonuses(false);
    isFinished = true;
    core.Context.screens->SetTimeScale(1);
    Match3EventManager::OnEvent({.kind = Match3Event::OnWin});
    const auto active = core.ActiveEvents(ServerTime::GetUtcNow());
    if (auto piggy = std::ranges::find(active, EvtType::piggy, &BoardLiveEvent::type); piggy != active.end())
        core.GameStatistics.eventScores.Add(piggy->id, 3 * reward);
    // Up to here nothing of the win is saved. This saves all of it, whatever happens to the screens.
    core.Context.commands->StoreWin(core.GameStatistics, reward, core.PledgeLifeOnLevelStart());
    Match3EventManager::OnEvent({.kind = Match3Event::WinStored});
    core.Context.screens->ShowWin();
}

void EndLevelManager::OnContinueClicked() {
    core.Context.reports->Inventory();
    core.Context.reports->OfferMoment("endGame");
}
