#pragma once
#include "match3/board/BoardConstants.h"
#include "match3/board/LevelStructure.h"
#include "match3/pieces/Compatibility.h"

struct LESize { // size of a gold bar, which extends right and down from its cell
    int Width = 0, Height = 0;
    FIELDS(Width, Height)
    friend bool operator==(const LESize&, const LESize&) = default;
};
struct LECell { // a position of the drawing with everything in it
    bool Exists = false;
    std::optional<ChipTypeStruct> Type;        // a piece without levels has Type->Level −1
    std::vector<ModifierTypeStruct> Modifiers; // in the order in which they were placed
    std::optional<WallInfo> Wall;
    std::optional<LESize> Undertile;
    int TileLevel = 0, Ivy = 0; // Ivy 1: on the ground; 2: also over the piece, as a modifier
    FoxDirectionType FoxRoad = FoxDirectionType::NONE;
    bool Jam = false, Water = false, HourglassExit = false, BirdBornPoint = false, BornPoint = false, Nm = false, BonusPlus = false,
         BonusMinus = false;

    FIELDS(Exists, Type, Modifiers, Wall, Undertile, TileLevel, Ivy, FoxRoad, Jam, Water, HourglassExit, BirdBornPoint, BornPoint, Nm,
           BonusPlus, BonusMinus)
    friend bool operator==(const LECell&, const LECell&) = default;
};
enum class TeleportPointType { In, Out };
ENUM_NAMES(TeleportPointType, In, Out)
struct LETeleportData { // one end of a teleport; both ends have the same index
    int Index = 0;
    Point Pos;
    TeleportPointType Type = TeleportPointType::In;
    FIELDS(Index, Pos, Type)
    friend bool operator==(const LETeleportData&, const LETeleportData&) = default;
};

// The board that a designer draws. Placing something first removes everything that can't share a cell with it (Compatibility.h),
// so that a cell never contains an impossible combination. Positions must be on the board.
class LEGrid {
public:
    static constexpr int Width = Constants::WidthMax, Height = Constants::HeightMax;
    LEGrid() : cells(Width * Height) {}

    static bool OutOfBounds(Point p) { return p.X < 0 || p.Y < 0 || p.X >= Width || p.Y >= Height; }
    bool CellExists(Point p) const { return !OutOfBounds(p) && At(p).Exists; }
    const LECell& At(Point p) const { return cells[static_cast<size_t>(p.X * Height + p.Y)]; }
    const std::vector<LETeleportData>& Teleports() const { return teleports; }
    const LETeleportData* TeleportAt(Point p) const;
    template<class F> static void ForEach(F visit) { // column by column
        for (int x = 0; x < Width; ++x)
            for (int y = 0; y < Height; ++y) visit(Point(x, y));
    }

    void CreateCell(Point p); // the new cell is empty
    // Also removes the cell's piece, modifiers and teleport. The rest, such as turf, gold and walls, stays in the drawing.
    void RemoveCell(Point p);
    void RemoveChip(Point p) { In(p).Type.reset(); }
    void SetType(Point p, ChipTypeStruct type);
    // If the cell has an equal modifier already, moves it to the end.
    void AddModifier(Point p, const ModifierTypeStruct& modifier);
    void RemoveModifierOfType(Point p, const ModifierTypeStruct& modifier);
    void AddWall(Point p, WallInfo wall);
    void RemoveWall(Point p) { In(p).Wall.reset(); }
    void SetTileLevel(Point p, int level); // removes what can't be combined with turf, even if level is 0
    void SetUndertile(Point p, std::optional<LESize> gold) { In(p).Undertile = gold; }
    void SetIvy(Point p, int level);
    void SetFoxRoad(Point p, FoxDirectionType direction);
    void SetFlag(Point p, bool LECell::* flag, bool value);
    void CreateTeleport(Point p, TeleportPointType type, int index);
    void RemoveTeleport(Point p); // removes both ends
    // Removes the ends of teleports that don't have exactly one entry and one exit.
    void RemoveInvalidTeleports();

    void RemoveUnfitElements(Point p, CommonCellContentType newType);
    void RemoveOverlappingUndertiles(Point p);

    // Returns whether the spawn cells, in which new pieces appear, are exactly the top cells of all columns. If so, the editor
    // calls SpawnAtTops after each change of the board, which makes the new top cells the spawn cells.
    bool SpawnsAreTops() const;
    void SpawnAtTops();

    // Gives access to a cell without applying any rules, for loading a level.
    LECell& In(Point p) { return cells[static_cast<size_t>(p.X * Height + p.Y)]; }
    void Load(LETeleportData end) { teleports.push_back(end); }
    friend bool operator==(const LEGrid&, const LEGrid&) = default;
    FIELDS(cells, teleports)

private:
    std::vector<LECell> cells;
    std::vector<LETeleportData> teleports;
};

bool Overlap(Point pos1, LESize size1, Point pos2, LESize size2);
