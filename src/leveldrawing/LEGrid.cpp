#include "leveldrawing/LEGrid.h"
#include <algorithm>

using enum CommonCellContentType;

bool Overlap(Point pos1, LESize size1, Point pos2, LESize size2) {
    return pos1.X < pos2.X + size2.Width && pos2.X < pos1.X + size1.Width && pos1.Y < pos2.Y + size2.Height &&
           pos2.Y < pos1.Y + size1.Height;
}

// ---- cells and pieces

void LEGrid::CreateCell(Point p) {
    LECell& cell = In(p);
    cell.Exists = true;
    cell.Water = false;
    cell.Type.reset();
    cell.Modifiers.clear();
}
void LEGrid::RemoveCell(Point p) {
    LECell& cell = In(p);
    if (!cell.Exists) return;
    CreateCell(p);
    cell.Exists = false;
    RemoveTeleport(p);
}
void LEGrid::SetType(Point p, ChipTypeStruct type) {
    RemoveUnfitElements(p, ToCommonCellContentType(type.Type));
    In(p).Type = std::move(type);
}
void LEGrid::AddModifier(Point p, const ModifierTypeStruct& modifier) {
    RemoveUnfitElements(p, ToCommonCellContentType(modifier.Type));
    RemoveModifierOfType(p, modifier);
    In(p).Modifiers.push_back(modifier);
}
void LEGrid::RemoveModifierOfType(Point p, const ModifierTypeStruct& modifier) {
    auto& modifiers = In(p).Modifiers;
    if (auto there = std::ranges::find(modifiers, modifier); there != modifiers.end()) modifiers.erase(there);
}

// ---- ground and marks

void LEGrid::AddWall(Point p, WallInfo wall) {
    RemoveUnfitElements(p, WALL);
    In(p).Wall = wall;
}
void LEGrid::SetTileLevel(Point p, int level) {
    RemoveUnfitElements(p, TILE);
    In(p).TileLevel = level;
}
void LEGrid::SetIvy(Point p, int level) {
    if (level > 0) RemoveUnfitElements(p, level == 1 ? IVY_1 : IVY_2);
    In(p).Ivy = level;
}
void LEGrid::SetFoxRoad(Point p, FoxDirectionType direction) {
    if (direction != FoxDirectionType::NONE) RemoveUnfitElements(p, FOX_ROAD);
    In(p).FoxRoad = direction;
}

static constexpr std::pair<bool LECell::*, CommonCellContentType> flags[] = {
    {&LECell::Jam, JAM},
    {&LECell::Water, WATER},
    {&LECell::Nm, NM},
    {&LECell::BonusPlus, BONUS_PLUS},
    {&LECell::BonusMinus, BONUS_MINUS},
    {&LECell::BirdBornPoint, BIRD_BORN},
    {&LECell::HourglassExit, CHIP_TYPES},
    {&LECell::BornPoint, BORN_POINTS},
};

void LEGrid::SetFlag(Point p, bool LECell::* flag, bool value) {
    if (value) RemoveUnfitElements(p, std::ranges::find(flags, flag, &std::pair<bool LECell::*, CommonCellContentType>::first)->second);
    In(p).*flag = value;
}

// ---- teleports

const LETeleportData* LEGrid::TeleportAt(Point p) const {
    auto there = std::ranges::find(teleports, p, &LETeleportData::Pos);
    return there == teleports.end() ? nullptr : &*there;
}
void LEGrid::CreateTeleport(Point p, TeleportPointType type, int index) {
    RemoveUnfitElements(p, TELEPORT);
    teleports.push_back({index, p, type});
}
void LEGrid::RemoveTeleport(Point p) {
    while (const LETeleportData* there = TeleportAt(p)) {
        const LETeleportData end = *there;
        teleports.erase(teleports.begin() + (there - teleports.data()));
        auto partner = std::ranges::find_if(teleports, [&](auto& other) { return other.Index == end.Index && other.Type != end.Type; });
        if (partner == teleports.end()) return;
        p = partner->Pos;
    }
}
void LEGrid::RemoveInvalidTeleports() {
    const auto all = teleports;
    std::erase_if(teleports, [&](const LETeleportData& end) {
        auto count = [&](TeleportPointType type) {
            return std::ranges::count_if(all, [&](auto& other) { return other.Index == end.Index && other.Type == type; });
        };
        return count(TeleportPointType::In) != 1 || count(TeleportPointType::Out) != 1;
    });
}

// ---- contents that can't share a cell

void LEGrid::RemoveOverlappingUndertiles(Point p) {
    ForEach([&](Point anchor) {
        if (auto& gold = In(anchor).Undertile; gold && Overlap(anchor, *gold, p, {1, 1})) gold.reset();
    });
}

void LEGrid::RemoveUnfitElements(Point p, CommonCellContentType newType) {
    auto unfit = [newType](CommonCellContentType there) { return Blocks(newType, there); };
    LECell& cell = In(p);
    if (cell.Type && unfit(ToCommonCellContentType(cell.Type->Type))) cell.Type.reset();
    std::erase_if(cell.Modifiers, [&](auto& modifier) { return unfit(ToCommonCellContentType(modifier.Type)); });
    if (unfit(UNDERTILE)) RemoveOverlappingUndertiles(p);
    if (cell.TileLevel > 0 && unfit(TILE)) SetTileLevel(p, 0);
    if (cell.Wall && unfit(WALL)) RemoveWall(p);
    if (cell.Ivy > 0 && unfit(cell.Ivy == 1 ? IVY_1 : IVY_2)) cell.Ivy = 0;
    for (auto& [flag, kind] : flags)
        if (unfit(kind)) cell.*flag = false;
    if (unfit(TELEPORT) && TeleportAt(p)) {
        RemoveTeleport(p);
        RemoveInvalidTeleports();
    }
    if (unfit(FOX_ROAD)) cell.FoxRoad = FoxDirectionType::NONE;
}

// ---- spawn cells

template<class F> static void EachTop(const LEGrid& grid, F visit) {
    for (int x = 0; x < LEGrid::Width; ++x) {
        bool isTop = true;
        for (int y = 0; y < LEGrid::Height; ++y) {
            const bool isCell = grid.CellExists({x, y}) && !grid.At({x, y}).Water;
            visit(Point(x, y), isCell && isTop);
            isTop &= !isCell;
        }
    }
}
bool LEGrid::SpawnsAreTops() const {
    bool are = true;
    EachTop(*this, [&](Point p, bool isTop) { are &= At(p).BornPoint == isTop; });
    return are;
}
void LEGrid::SpawnAtTops() {
    EachTop(*this, [&](Point p, bool isTop) { In(p).BornPoint = isTop; });
}
