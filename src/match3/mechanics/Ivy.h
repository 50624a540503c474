#pragma once
#include <vector>
#include "match3/board/LogicProcess.h"
#include "match3/pieces/Layers.h"

// Ivy has two layers: a patch on the ground, which the goal counts, and a cover over the piece there. The first hit removes the
// cover, the next one the patch. After a move that hits no patch the ivy grows.
class ChipModelIvy : public ChipModelBase {
public:
    using ChipModelBase::ChipModelBase; // IvyManager handles its hits
};

class IvyManager {
public:
    IvyManager(GameCore& core, int width, int height) : core(core), tuners(width, height) {}

    bool TunerExists(Point pos) const { return tuners.Get(pos); }
    void CreateTuner(Point pos);
    void DestroyTuner(Point pos);
    std::vector<Point> GetAllGenerators() const;
    int GetAmountForLevelTask() const { return count; }

    void Hit(Cell& target, const HitReason& reason);
    // Called for each move, before anything is hit. Predicts which cells the move will hit. If none of them has an ivy patch, the
    // ivy grows. A rainbow chooses its cells itself, and passes them as `hitCells`.
    void OnMoveMade(Point pos1, Point pos2, const std::vector<Point>& hitCells = {});
    void AddTo(BoardHash& hash) const;

private:
    void DestroyIvy(Cell& cell);
    bool PredictSwap(const Chip* chip1, const Chip* chip2, Point pos1, Point pos2, std::vector<Point>& notToCover);
    void AddBonusArea(BonusType type, Point pos);
    void AddCombinationArea(BonusType bonus1, BonusType bonus2, Point pos);
    void Affect(const std::vector<Cell*>& cells);
    bool IsJarException(const Chip& chip) const;

    GameCore& core;
    PointGrid<bool> tuners;
    int count = 0;
    std::vector<Point> newlyCreated, affectedCells; // patches that grew in this move; cells that this move hits
};
