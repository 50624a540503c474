#include "leveldrawing/Tools.h"
#include <algorithm>
#include <cmath>

namespace {

// Returns the next place, or the previous one for the right mouse button. The last place is followed by the first.
int Step(int place, int places, bool isRight) { return (place + (isRight ? places - 1 : 1)) % places; }
ChipColor StepColor(ChipColor color, ChipColor first, int step) {
    const int least = static_cast<int>(first), count = static_cast<int>(ChipColor::PINK) - least + 1;
    return static_cast<ChipColor>((static_cast<int>(color) - least + step + count) % count + least);
}
ModifierTypeStruct* FirstOf(LEGrid& grid, Point p, ModifierType type) {
    auto& modifiers = grid.In(p).Modifiers;
    auto there = std::ranges::find(modifiers, type, &ModifierTypeStruct::Type);
    return there == modifiers.end() ? nullptr : &*there;
}
void RemoveAll(LEGrid& grid, Point p, ModifierType type) {
    std::erase_if(grid.In(p).Modifiers, [type](auto& modifier) { return modifier.Type == type; });
}

// ---- pieces

LEAction Piece(std::string name) {
    const ChipTypeStruct type{std::move(name), -1};
    return {
        [type](LEGrid& grid, Point p, bool) { grid.At(p).Type == type ? grid.RemoveChip(p) : grid.SetType(p, type); },
        "add or remove",
        "the same",
    };
}
LEAction PlainChip(const char* name, int levels) {
    return {
        [=](LEGrid& grid, Point p, bool isRight) {
            auto& type = grid.At(p).Type;
            const bool isLevel = type && type->Type == name && type->Color == ChipColor::NONE && type->Level >= 1 && type->Level <= levels;
            const int next = Step(isLevel ? type->Level : 0, levels + 1, isRight);
            next ? grid.SetType(p, {name, next}) : grid.RemoveChip(p);
        },
        "one level more",
        "one level less",
    };
}
LEAction BoxEmpty() {
    auto there = [](LEGrid& grid, Point p) {
        return grid.At(p).Type && grid.At(p).Type->Type == "BOX_EMPTY" ? grid.At(p).Type : std::nullopt;
    };
    return {
        [=](LEGrid& grid, Point p, bool isRight) {
            const auto box = there(grid, p);
            const int next = Step(box ? std::clamp(box->Level, 1, 4) : 0, 5, isRight);
            next ? grid.SetType(p, {"BOX_EMPTY", next, box ? box->Color : ChipColor::RED}) : grid.RemoveChip(p);
        },
        "one level more",
        "one level less",
        [=](LEGrid& grid, Point p, int step) {
            if (auto box = there(grid, p)) grid.SetType(p, {"BOX_EMPTY", box->Level, StepColor(box->Color, ChipColor::RED, step)});
        },
    };
}
LEAction Jar() {
    return {
        [](LEGrid& grid, Point p, bool isRight) {
            auto& type = grid.At(p).Type;
            const int next = Step(type && type->Type == "JAR" ? static_cast<int>(type->Color) + 2 : 0, colorCount + 2, isRight);
            next ? grid.SetType(p, {"JAR", -1, static_cast<ChipColor>(next - 2)}) : grid.RemoveChip(p);
        },
        "the next colour",
        "the previous colour",
    };
}

// ---- layers on pieces

LEAction SetModifier(ModifierType type, int level = 1) {
    return {
        [=](LEGrid& grid, Point p, bool) {
            if (FirstOf(grid, p, type)) RemoveAll(grid, p, type);
            else grid.AddModifier(p, {.Type = type, .Level = level});
        },
        "add or remove",
        "the same",
    };
}
// `forms` are layers of one type, for example its levels. Each click replaces the cell's layer of this type by the next form, and
// after the last form removes it. The right mouse button goes through the forms backwards.
LEAction Ladder(std::vector<ModifierTypeStruct> forms) {
    const ModifierType type = forms[0].Type;
    return {
        [=](LEGrid& grid, Point p, bool isRight) {
            int place = 0;
            for (size_t i = forms.size(); i-- > 0;)
                if (std::ranges::count(grid.At(p).Modifiers, forms[i]) > 0) place = static_cast<int>(i) + 1;
            RemoveAll(grid, p, type);
            if (const int next = Step(place, static_cast<int>(forms.size()) + 1, isRight))
                grid.AddModifier(p, forms[static_cast<size_t>(next) - 1]);
        },
        "one level more",
        "one level less",
    };
}
LEAction Ladder(ModifierType type, int levels) {
    std::vector<ModifierTypeStruct> forms;
    for (int level = 1; level <= levels; ++level) forms.push_back({.Type = type, .Level = level});
    return Ladder(std::move(forms));
}
void Recolour(LEGrid& grid, Point p, ModifierType type, ChipColor first, int step) {
    if (!FirstOf(grid, p, type)) return;
    ModifierTypeStruct modifier = *FirstOf(grid, p, type);
    RemoveAll(grid, p, type);
    modifier.Color = StepColor(modifier.Color, first, step);
    grid.AddModifier(p, modifier);
}
LEAction Box() {
    return {
        [](LEGrid& grid, Point p, bool isRight) {
            const ModifierTypeStruct* there = FirstOf(grid, p, ModifierType::BOX);
            const ChipColor color = there ? there->Color : ChipColor::RED;
            const int next = Step(there ? std::clamp(there->Level, 1, 4) : 0, 5, isRight);
            RemoveAll(grid, p, ModifierType::BOX);
            if (next) grid.AddModifier(p, {.Type = ModifierType::BOX, .Level = next, .Color = color});
        },
        "one level more",
        "one level less",
        [](LEGrid& grid, Point p, int step) { Recolour(grid, p, ModifierType::BOX, ChipColor::RED, step); },
    };
}
LEAction Surprize() {
    LEAction action = SetModifier(ModifierType::SURPRIZE);
    action.scroll = [](LEGrid& grid, Point p, int step) { Recolour(grid, p, ModifierType::SURPRIZE, ChipColor::NONE, step); };
    return action;
}

// ---- ground

LEAction Tile() {
    return {
        [](LEGrid& grid, Point p, bool isRight) { grid.SetTileLevel(p, Step(grid.At(p).TileLevel, 4, isRight)); },
        "one layer more",
        "one layer less",
    };
}
LEAction Ivy() {
    return {
        [](LEGrid& grid, Point p, bool isRight) {
            const int next = Step(grid.At(p).Ivy, 3, isRight);
            grid.SetIvy(p, next);
            RemoveAll(grid, p, ModifierType::IVY);
            if (next == 2) grid.AddModifier(p, {.Type = ModifierType::IVY, .Level = 1});
        },
        "a patch, a patch with a cover, none",
        "in the opposite order",
    };
}
LEAction BuildWall() {
    return {
        [](LEGrid& grid, Point p, bool isRight) {
            constexpr int unbreakable = Constants::WallLevelConsiderInfinite; // others can only be written into the level's file by hand
            auto& wall = grid.At(p).Wall;
            if (wall && wall->Level != unbreakable) return;
            const int next = Step(wall ? static_cast<int>(wall->Orientation) + 1 : 0, 4, isRight);
            next ? grid.AddWall(p, {unbreakable, static_cast<WallOrientation>(next - 1)}) : grid.RemoveWall(p);
        },
        "below, to the right, both, none",
        "in the opposite order",
    };
}
bool GoldFits(const LEGrid& grid, Point p, LESize size) {
    for (int x = 0; x < size.Width; ++x)
        for (int y = 0; y < size.Height; ++y)
            if (!grid.CellExists(p + Point(x, y))) return false;
    bool isFree = true;
    LEGrid::ForEach([&](Point other) {
        if (auto& gold = grid.At(other).Undertile; gold && other != p) isFree &= !Overlap(p, size, other, *gold);
    });
    return isFree;
}
void PutGold(LEGrid& grid, Point p, LESize size) {
    for (int x = 0; x < size.Width; ++x)
        for (int y = 0; y < size.Height; ++y) grid.RemoveUnfitElements(p + Point(x, y), CommonCellContentType::UNDERTILE);
    grid.SetUndertile(p, size);
}
LEAction Undertile() {
    return {
        [](LEGrid& grid, Point p, bool isRight) {
            static constexpr LESize none, sizes[] = {{1, 2}, {2, 1}, {2, 4}, {4, 2}, {3, 6}, {6, 3}, {4, 8}, {8, 4}, none};
            const auto there = std::ranges::find(sizes, grid.At(p).Undertile.value_or(none));
            int place = there == std::end(sizes) ? 8 : static_cast<int>(there - sizes);
            do place = Step(place, 9, isRight);
            while (sizes[place] != none && !GoldFits(grid, p, sizes[place]));
            sizes[place] == none ? grid.SetUndertile(p, std::nullopt) : PutGold(grid, p, sizes[place]);
        },
        "the next size that fits",
        "the previous one",
    };
}
LEAction FoxRoad() {
    return {
        [](LEGrid& grid, Point p, bool isRight) {
            static constexpr int next[2][5] = {{2, 0, 3, 4, 1}, {1, 4, 0, 2, 3}};
            grid.SetFoxRoad(p, static_cast<FoxDirectionType>(next[isRight][static_cast<int>(grid.At(p).FoxRoad)]));
        },
        "turn right",
        "turn left",
    };
}

// ---- cells

LEAction SetCell() {
    return {
        [](LEGrid& grid, Point p, bool) { grid.CellExists(p) ? grid.RemoveCell(p) : grid.CreateCell(p); },
        "a cell or a hole; the ground stays",
        "the same",
        {},
        LEAction::Where::anywhere,
    };
}
LEAction EraseCell() {
    return {
        [](LEGrid& grid, Point p, bool) {
            grid.SetFlag(p, &LECell::Water, false);
            if (!grid.CellExists(p)) return grid.CreateCell(p);
            grid.RemoveCell(p);
            grid.RemoveOverlappingUndertiles(p);
            grid.In(p) = LECell();
        },
        "remove everything, or add a cell",
        "the same",
        {},
        LEAction::Where::anywhere,
    };
}
LEAction Water() {
    return {
        [](LEGrid& grid, Point p, bool) {
            grid.RemoveCell(p);
            LECell& cell = grid.In(p);
            for (bool LECell::* flag : {&LECell::Jam, &LECell::BirdBornPoint, &LECell::HourglassExit}) cell.*flag = false;
            if (cell.TileLevel > 0) grid.SetTileLevel(p, 0);
            cell.Undertile.reset();
            cell.Ivy = 0;
            cell.FoxRoad = FoxDirectionType::NONE;
            cell.Water = !cell.Water;
            if (cell.Water) cell.BornPoint = false;
        },
        "water or nothing",
        "the same",
        {},
        LEAction::Where::anywhere,
    };
}

// ---- marks

LEAction Flag(bool LECell::* flag) {
    return {[flag](LEGrid& grid, Point p, bool) { grid.SetFlag(p, flag, !(grid.At(p).*flag)); }, "set or remove", "the same"};
}
LEAction Prefer(bool LECell::* flag, bool LECell::* other) {
    return {
        [=](LEGrid& grid, Point p, bool isRight) {
            if (!isRight) grid.SetFlag(p, other, false);
            grid.SetFlag(p, flag, !isRight);
        },
        "set",
        "remove",
        {},
        LEAction::Where::rightAnywhere,
    };
}
// The first click places an entry, the next one its exit. A new exit belongs to the first entry without one.
LEAction TeleportCreate() {
    return {
        [](LEGrid& grid, Point p, bool isRight) {
            grid.RemoveTeleport(p);
            if (isRight) return;
            auto has = [&](TeleportPointType type, int index) {
                return std::ranges::any_of(grid.Teleports(), [&](auto& end) { return end.Type == type && end.Index == index; });
            };
            for (auto& end : grid.Teleports())
                if (end.Type == TeleportPointType::In && !has(TeleportPointType::Out, end.Index))
                    return grid.CreateTeleport(p, TeleportPointType::Out, end.Index);
            int free = 0;
            while (has(TeleportPointType::In, free) || has(TeleportPointType::Out, free)) ++free;
            grid.CreateTeleport(p, TeleportPointType::In, free);
        },
        "first the entrance, then the exit",
        "remove both",
        {},
        LEAction::Where::rightAnywhere,
    };
}

}

const std::vector<LETool>& LETools() {
    using enum ToolGroup;
    using enum ModifierType;
    static const std::vector<LETool> tools = {
        {"_cell", Cells, "cell", "Cell", SetCell()},
        {"eraser", Cells, "eraser", "Eraser", EraseCell()},
        {"water", Cells, "water", "Water", Water()},

        {"_normalRed", Pieces, "red", "Red", Piece("RED")},
        {"_normalGreen", Pieces, "green", "Green", Piece("GREEN")},
        {"_normalBlue", Pieces, "blue", "Blue", Piece("BLUE")},
        {"_normalYellow", Pieces, "yellow", "Yellow", Piece("YELLOW")},
        {"_normalOrange", Pieces, "orange", "Orange", Piece("ORANGE")},
        {"_normalCyan", Pieces, "emerald", "Emerald", Piece("EMERALD")},
        {"_normalPink", Pieces, "pink", "Pink", Piece("PINK")},
        {"_stone", Pieces, "stone", "Crate", PlainChip("STONE", 5)},
        {"box_empty", Pieces, "box_empty", "Coloured box", BoxEmpty()},
        {"_granite", Pieces, "granite", "Granite", PlainChip("GRANITE", 2)},
        {"_ground", Pieces, "ground", "Earth", PlainChip("GROUND", 5)},
        {"_groundWithGold", Pieces, "ground_with_gold", "Earth with gold", PlainChip("GROUND_WITH_GOLD", 5)},
        {"_flower", Pieces, "flower", "Flower", PlainChip("FLOWER", 5)},
        {"_cogwheel", Pieces, "cogwheel", "Acorn", PlainChip("COGWHEEL", 3)},
        {"_black", Pieces, "black", "Black acorn", PlainChip("BLACK", 3)},
        {"jar", Pieces, "jar", "Jar", Jar()},
        {"_hourGlass", Pieces, "hourglass", "Ladybug", Piece("HOURGLASS")},
        {"_fox", Pieces, "fox", "Fox", Piece("FOX")},
        {"_foxTarget", Pieces, "foxtarget", "The fox's den", Piece("FOXTARGET")},
        {"_bird", Pieces, "bird", "Bird", Piece("BIRD")},
        {"_addMoves", Pieces, "extra_moves", "Extra moves", PlainChip("EXTRA_MOVES", 5)},

        {"_bonusLineH", Bonuses, "line_h", "Arrow, clears a row", Piece("LINE_H")},
        {"_bonusLineV", Bonuses, "line_v", "Arrow, clears a column", Piece("LINE_V")},
        {"_bonusBomb", Bonuses, "bomb", "Bomb", Piece("BOMB")},
        {"_bonusBigBomb", Bonuses, "big_bomb", "Big bomb", Piece("BIG_BOMB")},
        {"_bonusPlane", Bonuses, "plane", "Rocket", Piece("PLANE")},
        {"_bonusLightning", Bonuses, "lightning", "Rainbow", Piece("LIGHTNING")},

        {"_ice1", Layers, "ice", "Ice", Ladder(ICE, 2)},
        {"_block1", Layers, "block", "Chain", Ladder({{BLOCK, 1}, {BLOCK, 2}, {BLOCK, 1, true}})},
        {"_glass", Layers, "glass", "Amber", Ladder(GLASS, 5)},
        {"groundWithChip", Layers, "ground_with_chip", "Earth over a piece", Ladder(GROUND_WITH_CHIP, 4)},
        {"stone_chip", Layers, "stone_chip", "Crate over a piece", Ladder(STONE, 5)},
        {"box", Layers, "box", "Coloured box over a piece", Box()},
        {"surprize", Layers, "surprize", "Sack", Surprize()},
        {"_foxMoveModifier", Layers, "foxmove", "Paw", SetModifier(FOXMOVE)},
        {"_birdMoveModifier", Layers, "birdmove", "Feather", SetModifier(BIRDMOVE)},
        {"_arrowModifier", Layers, "arrow", "Piece with an arrow mark (no rule uses it)", SetModifier(ARROW)},
        {"_lockKeyModifier", Layers, "lockkey", "Key", SetModifier(LOCKKEY)},
        {"_lockModifierCreate", Layers, "lock", "Lock", SetModifier(LOCK, 4)},

        {"_tile", Ground, "tile", "Turf", Tile()},
        {"_undertile", Ground, "undertile", "Gold under the turf", Undertile()},
        {"_jam", Ground, "jam", "Jam", Flag(&LECell::Jam)},
        {"ivy", Ground, "ivy", "Ivy", Ivy()},
        {"_wall", Ground, "wall", "Wall", BuildWall()},
        {"_foxRoad", Ground, "fox_road", "The fox's road", FoxRoad()},

        {"_born", Marks, "born", "Spawn cell", Flag(&LECell::BornPoint), true},
        {"_teleport", Marks, "teleport", "Teleport", TeleportCreate(), true},
        {"_hourglassExit", Marks, "hourglass_exit", "The ladybugs' exit", Flag(&LECell::HourglassExit)},
        {"_birdBorn", Marks, "bird_born", "Bird point", Flag(&LECell::BirdBornPoint)},
        {"nm", Marks, "nm", "Quiet zone: no move is possible there at the start", Flag(&LECell::Nm)},
        {"bonusPlus", Marks, "bonus_plus", "Start boosters land here first", Prefer(&LECell::BonusPlus, &LECell::BonusMinus)},
        {"bonusMinus", Marks, "bonus_minus", "Start boosters land here last", Prefer(&LECell::BonusMinus, &LECell::BonusPlus)},
    };
    return tools;
}
std::string GetChipIconSpritePath(std::string_view type) {
    static constexpr std::pair<std::string_view, const char*> others[] = {
        {"red", "task/color_red"},
        {"green", "task/color_green"},
        {"blue", "task/color_blue"},
        {"yellow", "task/color_yellow"},
        {"orange", "task/color_orange"},
        {"emerald", "task/color_emerald"},
        {"pink", "task/color_pink"},
        {"hourglass", "task/hourglass"},
        {"cogwheel", "task/cogwheel"},
        {"ice", "task/ice"},
        {"glass", "glass"},
    };
    std::string name(type);
    for (char& letter : name) letter = static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
    for (auto& [kind, icon] : others)
        if (kind == name) return std::string("Sprites/Icons/") + icon;
    return "Sprites/LevelEditor/" + name;
}
const LETool& ToolOf(std::string_view control) {
    for (auto& tool : LETools())
        if (tool.control == control) return tool;
    throw Error("there is no tool " + std::string(control));
}

void LETool::Click(LEGrid& grid, Point p, bool isRight) const {
    if (LEGrid::OutOfBounds(p)) return;
    if (!grid.CellExists(p) && action.where != LEAction::Where::anywhere && !(isRight && action.where == LEAction::Where::rightAnywhere))
        return;
    const bool follows = !placesSpawns && grid.SpawnsAreTops();
    action.click(grid, p, isRight);
    if (follows) grid.SpawnAtTops();
}
void LETool::Scroll(LEGrid& grid, Point p, float value) const {
    if (action.scroll && grid.CellExists(p)) action.scroll(grid, p, value > 0 ? 1 : -1);
}

void LEInputManager::SetState(const LETool* tool) {
    if (!tool) return;
    state = tool;
    oldMousePos = Point::NaN();
}
void LEInputManager::Update(LEGrid& grid, const LEPointer& pointer, const std::function<void()>& addInputAction) {
    const bool wasHeld = std::exchange(isHeld, pointer.left || pointer.right);
    if (!wasHeld) beganOnPanel = pointer.isBlocked;
    if (!state) return;
    if (pointer.isBlocked || (isHeld && beganOnPanel)) {
        oldMousePos = Point::NaN();
        return;
    }
    for (bool isRight : {false, true}) {
        if (!(isRight ? pointer.right : pointer.left)) continue;
        if (pointer.cell != oldMousePos && !pointer.cell.IsNaN()) {
            // In one frame, a quick hand can move by several cells. The cells in between are edited too.
            const Point from = oldMousePos.IsNaN() ? pointer.cell : oldMousePos, moved = pointer.cell - from;
            const int steps = std::max({1, std::abs(moved.X), std::abs(moved.Y)});
            auto part = [steps](int all, int i) { return static_cast<int>(std::lround(1.0 * all * i / steps)); };
            for (int i = 1; i <= steps; ++i) {
                state->Click(grid, from + Point(part(moved.X, i), part(moved.Y, i)), isRight);
                addInputAction();
            }
        }
        oldMousePos = pointer.cell;
    }
    if (pointer.wheel != 0) {
        state->Scroll(grid, pointer.cell, pointer.wheel);
        addInputAction();
    }
    if (!isHeld) oldMousePos = Point::NaN();
}
