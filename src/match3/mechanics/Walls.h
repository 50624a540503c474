#pragma once
#include "match3/board/BoardConstants.h"
#include "match3/board/LevelStructure.h"
#include "match3/board/LogicProcess.h"

class BoardHash;

// A wall between two cells. Explosions lower its level until it breaks, unless the wall is infinite.
struct Wall {
    Point Pos1, Pos2; // the left or upper cell first
    int Level = 0;
    bool IsHittingNow = false;
    bool IsInfinite() const { return Level == Constants::WallLevelConsiderInfinite; }
    float DistanceToNearerCorner(Point from) const;
};

class WallManager {
public:
    explicit WallManager(const LevelStructure& level);
    bool HasWallBetweenCells(Point a, Point b) const { return !walls.empty() && GetWallBetween(a, b); }
    const Wall* GetWallBetween(Point a, Point b) const;
    Wall* GetWallBetween(Point a, Point b) { return const_cast<Wall*>(std::as_const(*this).GetWallBetween(a, b)); }
    void Remove(const Wall& wall);
    const std::vector<Wall>& All() const { return walls; } // broken ones have level 0
    int Version() const { return version; }                // changes when a wall breaks
    void AddTo(BoardHash& hash) const;

private:
    void Add(Point a, Point b, int level);
    std::vector<Wall> walls;
    // For each cell, the wall below it and the wall to its right: the index in `walls` + 1, or 0 if there is none.
    PointGrid<int> below, right;
    int version = 0;
};

struct HitWall_LogicProcess : LogicProcessTimedBase {
    HitWall_LogicProcess(GameCore& core, Wall& wall) : LogicProcessTimedBase(core, 0.33f), wall(wall) {}
    bool CheckPreconditions() override { return !wall.IsInfinite(); }
    void DoOnEnter() override;
    void DoOnExit() override;
    void Show(BoardViews& views) const override;
    Wall& wall;
};
