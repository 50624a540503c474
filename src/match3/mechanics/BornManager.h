#pragma once
#include <optional>
#include "match3/board/LevelStructure.h"

// The spawn cells, where new pieces enter the board.
class BornManager {
public:
    explicit BornManager(const LevelStructure& level);
    bool IsBorn(Point pos) const { return isBorn.Get(pos); }
    const std::vector<Point>& Borns() const { return borns; } // column by column

private:
    PointGrid<bool> isBorn;
    std::vector<Point> borns;
};

// A charging mechanism. A level from the level server can contain one, which the board shows, but no rule charges it.
struct ChargingMechanism {
    Point Pos;
    ChipColor Color = ChipColor::NONE;
    int NeedValue = 0, CurrentValue = 0;
    bool IsSelected = false;
};
struct ChargingMechanismManager {
    explicit ChargingMechanismManager(const LevelStructure& level) {
        if (level.IsChargingMechanismExists())
            Mechanism = ChargingMechanism{level.GetChargingMechanismPosition(), static_cast<ChipColor>(level.CharginMechanismColor),
                                          level.CharginMechanismMax};
    }
    std::optional<ChargingMechanism> Mechanism;
};

// A piece that would fall out of `In` appears in `Out` and continues to fall. In levels where holes don't stop pieces, fake
// teleports lead from the cell above a hole to the cell below it; the player sees an ordinary fall.
struct Teleport {
    Point In, Out;
    bool isFake = false;
};
class TeleportManager {
public:
    explicit TeleportManager(const LevelStructure& level);
    const Teleport* GetTeleportByInPoint(Point pos) const { return Find(byIn, pos); }
    const Teleport* GetTeleportByOutPoint(Point pos) const { return Find(byOut, pos); }

private:
    void Add(const Teleport& teleport);
    const Teleport* Find(const PointGrid<int>& grid, Point pos) const {
        const int index = grid.Get(pos);
        return index ? &teleports[static_cast<size_t>(index) - 1] : nullptr;
    }
    std::vector<Teleport> teleports;
    PointGrid<int> byIn, byOut; // index in `teleports` + 1; 0: none
};
