#include "match3/board/GameCore.h"
#include "match3/moves/DestroyProcesses.h"

// Hits don't affect a lock. Any key opens any lock: when a key is destroyed, it flies to a lock that still needs one.
struct ChipModelLock : ChipModelMultiLevelBase {
    using ChipModelMultiLevelBase::ChipModelMultiLevelBase;
    int KeysInFlyInMe = 0;
    HitResultType CheckHit(const HitReason&) override { return HitResultType::None; }
};
class ChipModelLockKey : public ChipModelColor {
public:
    using ChipModelColor::ChipModelColor;
    void OnDestroy(const HitReason& reason) override;

private:
    ChipModelLock* FindLock() const;
};
LAYER_CLASS(ChipModelLock)
LAYER_CLASS(ChipModelLockKey)

namespace {

// Removes the lock itself, even if it isn't the top layer: a cover over it stays.
struct DestroyChipLock_LogicProcess : LogicProcessTimedBase {
    DestroyChipLock_LogicProcess(GameCore& core, ChipModelLock& lock)
        : LogicProcessTimedBase(core, 2.5f),
          lock(lock),
          chip(lock.rootChip) {}
    void DoOnEnter() override {
        wasTop = chip.TopModel == &lock;
        Match3EventManager::OnEvent({.kind = Match3Event::ChipModelDestroyed, .ChipModel = &lock});
        chip.RemoveModel(lock);
        if (chip.Models.empty()) core.Start<DestroyChip_LogicProcess>(core.Grid.GetCell(chip.Pos));
        else chip.AddState(ChipState::BORNING);
    }
    void DoOnExit() override {
        if (!chip.Models.empty()) {
            chip.RemoveState(ChipState::BORNING);
            if (wasTop) chip.TopModel->OnBecameTopModel();
        }
        core.FallManager.FallFlag = true;
        core.MatchManager.RequestCheck();
    }
    void Show(BoardViews& views) const override {
        views.Show({.kind = Visual::Kind::destroyLayer,
                    .chip = chip.number,
                    .layer = lock.number,
                    .to = chip.Pos,
                    .delay = 2.1f}); // seconds: the lock opens visibly before it bursts
    }
    ChipModelLock& lock;
    Chip& chip;
    bool wasTop = false;
};

struct KeyFlyToLock_LogicProcess : LogicProcessTimedBase {
    KeyFlyToLock_LogicProcess(GameCore& core, const ChipModelLockKey& key, ChipModelLock& lock)
        : LogicProcessTimedBase(core, Point::Distance(key.rootChip.Pos, lock.rootChip.Pos) / 10),
          key(key.rootChip),
          lock(lock) {}
    void DoOnEnter() override { ++lock.KeysInFlyInMe; } // reserves one of the lock's levels for this key
    void DoOnExit() override {
        --lock.KeysInFlyInMe;
        if (lock.Level < 2) core.Start<DestroyChipLock_LogicProcess>(lock);
        else core.Start<DecrementModelLevel_LogicProcess>(lock);
    }
    void Show(BoardViews& views) const override {
        views.Show({.kind = Visual::Kind::key, .frames = DurationFrames(), .chip = key.number, .from = key.Pos, .to = lock.rootChip.Pos});
    }
    const Chip& key;
    ChipModelLock& lock;
};

}

// Searches the columns from the right, and each of them from the top.
ChipModelLock* ChipModelLockKey::FindLock() const {
    const Grid& grid = Core().Grid;
    for (int x = grid.Width - 1; x >= 0; --x)
        for (int y = 0; y < grid.Height; ++y) {
            const Cell* cell = grid.GetCellSafe(x, y);
            if (!cell || !cell->Chip || !cell->Chip->Has(LayerKind::LOCK)) continue;
            auto* lock = static_cast<ChipModelLock*>(cell->Chip->Find(LayerKind::LOCK));
            if (lock->Level - lock->KeysInFlyInMe >= 1) return lock;
        }
    return nullptr;
}
void ChipModelLockKey::OnDestroy(const HitReason& reason) {
    ChipModelColor::OnDestroy(reason);
    if (ChipModelLock* lock = FindLock()) Core().Start<KeyFlyToLock_LogicProcess>(*this, *lock);
}
