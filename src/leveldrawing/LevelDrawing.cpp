#include "leveldrawing/LevelDrawing.h"
#include <fmt/format.h>
#include "engine/json/JsonRecord.h"
#include "match3/pieces/LayerRow.h"

JSON_RECORD(LevelDrawing)

namespace {

template<class T> using Balance = std::vector<SpawnBalance<T>>;
using Weights = PairMap<int, float>;

Weights FirstOf(int levels) {
    Weights weights;
    for (int level = 1; level <= levels; ++level) weights.Set(level, level == 1 ? 1.f : 0.f);
    return weights;
}
const Balance<std::string>& DefaultContents() {
    static const Balance<std::string> rows = [] {
        Balance<std::string> rows;
        // clang-format off
        for (auto& [id, levels] : std::initializer_list<std::pair<const char*, int>>{
                 {"PLANE", 0}, {"BOMB", 0}, {"BIG_BOMB", 0}, {"LINE_H", 0}, {"LINE_V", 0}, {"LIGHTNING", 0},
                 {"ICE", 2}, {"BLOCK", 2}, {"COGWHEEL", 3}, {"BLACK", 3}, {"GLASS", 5}, {"FOXMOVE", 0}, {"BIRDMOVE", 0},
                 {"BOX_EMPTY", 4}, {"GRANITE", 5}, {"GROUND", 5}, {"STONE", 5}, {"EXTRA_MOVES", 5}})
            rows.push_back({.Id = id, .LevelByWeight = FirstOf(levels)});
        // clang-format on
        return rows;
    }();
    return rows;
}

template<class T> auto* Find(Balance<T>& rows, const T& id) {
    auto row = std::ranges::find(rows, id, &SpawnBalance<T>::Id);
    return row == rows.end() ? nullptr : &*row;
}
template<class T> auto* Find(const Balance<T>& rows, const T& id) { return Find(const_cast<Balance<T>&>(rows), id); }

// Returns the default rows in their order, with the values from `rows` or 0. Rows and layer levels that exist only in `rows` are kept.
template<class T> Balance<T> WithDefaults(const Balance<T>& rows, const Balance<T>& defaults) {
    Balance<T> all = defaults;
    for (auto& row : all) row.Val1 = row.Val2 = 0;
    for (auto& row : rows) {
        auto* there = Find(all, row.Id);
        if (!there) {
            all.push_back(row);
            continue;
        }
        Weights weights = row.LevelByWeight.empty() ? there->LevelByWeight : row.LevelByWeight;
        for (auto& [level, weight] : there->LevelByWeight)
            if (!weights.Contains(level)) weights.Set(level, 0);
        *there = row;
        there->LevelByWeight = weights;
    }
    return all;
}
// Removes rows and layer levels with a weight of 0. The board would draw random numbers even for these, and the same seed would
// then lead to other pieces. Rows that the designer hasn't changed are kept as they were.
template<class T> Balance<T> WithoutUnused(const Balance<T>& edited, const Balance<T>& opened, const Balance<T>& defaults) {
    const Balance<T> shown = WithDefaults(opened, defaults);
    Balance<T> rows;
    auto add = [&](SpawnBalance<T> row) {
        if (row.Val1 <= 0 && (row.Val2 <= 0 || row.BalanceType == BalanceType::Weights)) return;
        Weights weights;
        for (auto& [level, weight] : row.LevelByWeight)
            if (weight > 0) weights.Set(level, weight);
        row.LevelByWeight = weights;
        rows.push_back(std::move(row));
    };
    for (auto& row : opened)
        if (auto* now = Find(edited, row.Id)) *now == *Find(shown, row.Id) ? rows.push_back(row) : add(*now);
    for (auto& row : edited)
        if (!Find(opened, row.Id)) add(row);
    return rows;
}

template<class T> void Clear(LevelStructure::Cells<T>& map) { map.clear(); }
template<class T> void Clear(std::optional<LevelStructure::Cells<T>>& map) { map.reset(); }
template<class T> void Clear(T&) {} // nothing to do, because this member isn't a map

const LevelStructure& Defaults() {
    static const LevelStructure level = LevelDrawing::CreateDefaultLevelStructure();
    return level;
}

// The maps of a level that store only yes or no for each cell.
constexpr std::pair<bool LECell::*, std::optional<LevelStructure::Cells<bool>> LevelStructure::*> markMaps[] = {
    {&LECell::Jam, &LevelStructure::JamPattern},
    {&LECell::Water, &LevelStructure::WaterPattern},
    {&LECell::HourglassExit, &LevelStructure::HourGlassExits},
    {&LECell::BirdBornPoint, &LevelStructure::BirdBornPoints},
    {&LECell::BornPoint, &LevelStructure::BornPoints},
    {&LECell::Nm, &LevelStructure::NmPattern},
    {&LECell::BonusPlus, &LevelStructure::BonusPlus},
    {&LECell::BonusMinus, &LevelStructure::BonusMinus},
};

bool IsMark(ModifierType type) { // true for marks that a plain piece of any colour can carry, such as a key
    const LayerRow* row = FindPiece(EnumName(type));
    return row && row->IsColoured();
}
bool IsColour(const std::optional<ChipTypeStruct>& type) {
    return !type || ToCommonCellContentType(type->Type) == CommonCellContentType::CHIP;
}

// Converts a drawn cell to the piece and the layers that the level's record contains. If the cell has several marks, only the one
// that comes first in `marks` is kept, and only on a plain piece.
void Build(const LECell& cell, std::optional<ChipTypeStruct>& type, std::vector<ModifierTypeStruct>& layers) {
    type = cell.Type;
    if (type) type->Level = std::max(0, type->Level);
    static constexpr ModifierType marks[] = {ModifierType::ARROW, ModifierType::FOXMOVE, ModifierType::BIRDMOVE, ModifierType::LOCKKEY,
                                             ModifierType::SURPRIZE};
    auto find = [&](ModifierType mark) { return std::ranges::find(cell.Modifiers, mark, &ModifierTypeStruct::Type); };
    auto strongest = std::ranges::find_if(marks, [&](ModifierType mark) { return find(mark) != cell.Modifiers.end(); });
    if (strongest != std::end(marks) && IsColour(type)) {
        ModifierTypeStruct mark = *find(*strongest);
        mark.Level = 0;
        const auto sack = find(ModifierType::SURPRIZE);
        if (mark.Type == ModifierType::SURPRIZE) type.reset();
        else if (sack != cell.Modifiers.end() && sack->Color != ChipColor::NONE) type = ChipTypeStruct{EnumName(sack->Color)};
        layers.push_back(mark);
    }
    std::optional<ModifierTypeStruct> ivy;
    for (auto layer : cell.Modifiers) {
        if (IsMark(layer.Type)) continue;
        if (!layer.Mirror.value_or(false)) layer.Mirror.reset();
        if (layer.Type == ModifierType::IVY) layer.Level = 0;
        if (layer.Type == ModifierType::IVY && cell.Ivy > 0) ivy = layer;
        else layers.push_back(layer);
    }
    if (ivy) layers.push_back(*ivy);
}

LECell CellOf(const LevelStructure& record, int x, int y) {
    LECell cell;
    if (auto* type = record.GetChipType(x, y)) cell.Type = *type;
    if (cell.Type && cell.Type->Level == 0) cell.Type->Level = -1;
    cell.Modifiers = record.GetModifiers(x, y);
    for (auto& layer : cell.Modifiers)
        if (layer.Level == 0 && (IsMark(layer.Type) || layer.Type == ModifierType::IVY)) layer.Level = 1;
    cell.Wall = record.GetWallInfo(x, y);
    if (auto gold = record.GetUndertileObjectData(x, y)) cell.Undertile = LESize{gold->Width, gold->Height};
    cell.TileLevel = record.GetTunerTile(x, y);
    cell.Ivy = record.GetTunerIvy(x, y);
    if (cell.Ivy > 0) cell.Ivy = Contains(cell.Modifiers, ModifierType::IVY, &ModifierTypeStruct::Type) ? 2 : 1;
    cell.FoxRoad = record.GetTunerFoxRoad(x, y);
    for (auto& [mark, map] : markMaps)
        if (record.*map) cell.*mark = (*(record.*map))[static_cast<size_t>(x)][static_cast<size_t>(y)];
    cell.Exists = record.GetFieldValue(x, y) && !cell.Water;
    return cell;
}
void PutCell(LevelStructure& level, size_t x, size_t y, const LECell& cell) {
    auto put = [&]<class T>(std::optional<LevelStructure::Cells<T>>& map, const T& value) {
        if (value == T()) return; // so that a map without any value is left out
        if (!map) map.emplace(level.FieldValues.size(), std::vector<T>(level.FieldValues[0].size()));
        (*map)[x][y] = value;
    };
    level.FieldValues[x][y] = cell.Exists;
    if (cell.Exists) Build(cell, level.TypePattern[x][y], level.ModifierPattern[x][y]);
    put(level.Walls, cell.Wall);
    if (auto& gold = cell.Undertile) put(level.undertilePattern, std::optional(fmt::format("{}|{}", gold->Width, gold->Height)));
    put(level.TilesPattern, cell.TileLevel);
    put(level.IvyPattern, std::min(cell.Ivy, 1));
    put(level.TunerFoxRoad, cell.FoxRoad);
    for (auto& [mark, map] : markMaps) put(level.*map, cell.*mark && !(mark == &LECell::Water && cell.Exists));
}
std::vector<TeleportData> TeleportsOf(const LEGrid& grid, Point corner) {
    std::vector<TeleportData> teleports;
    for (auto& in : grid.Teleports()) {
        if (in.Type != TeleportPointType::In) continue;
        const auto out =
            std::ranges::find_if(grid.Teleports(), [&](auto& end) { return end.Type == TeleportPointType::Out && end.Index == in.Index; });
        if (out != grid.Teleports().end()) teleports.push_back({in.Pos - corner, out->Pos - corner});
    }
    return teleports;
}
bool HasSacks(const LevelStructure& level) {
    for (auto& column : level.ModifierPattern)
        for (auto& layers : column)
            if (Contains(layers, ModifierType::SURPRIZE, &ModifierTypeStruct::Type)) return true;
    return std::ranges::any_of(level.ChipModifierSpawnBalance, [](auto& row) { return row.Id == ModifierType::SURPRIZE && row.Val2 > 0; });
}

}

LevelStructure LevelDrawing::CreateDefaultLevelStructure() {
    LevelStructure level;
    auto whole = []<class T>(T value) { return LevelStructure::Cells<T>(LEGrid::Width, std::vector<T>(LEGrid::Height, value)); };
    level.FieldValues = whole(1);
    level.TypePattern = whole(std::optional<ChipTypeStruct>());
    level.ModifierPattern = whole(std::vector<ModifierTypeStruct>());
    level.LevelTasksData = {{LevelTaskType::REMOVE_COLOR, {{"amount", "111"}, {"color", "2"}}}};
    for (const char* color : {"RED", "GREEN", "BLUE", "YELLOW", "ORANGE"}) level.ChipTypeSpawnBalance.push_back({.Id = color, .Val1 = 100});
    for (auto& [id, levels] : std::initializer_list<std::pair<const char*, int>>{
             {"EMERALD", 0}, {"PINK", 0}, {"BLACK", 3}, {"COGWHEEL", 3}, {"HOURGLASS", 0}, {"JAR", 0}})
        level.ChipTypeSpawnBalance.push_back({.Id = id, .LevelByWeight = FirstOf(levels)});
    for (ModifierType id :
         {ModifierType::ICE, ModifierType::FOXMOVE, ModifierType::BIRDMOVE, ModifierType::SURPRIZE, ModifierType::LOCKKEY})
        level.ChipModifierSpawnBalance.push_back(
            {.Id = id, .BalanceType = BalanceType::MinMax, .LevelByWeight = FirstOf(id == ModifierType::ICE ? 2 : 0)});
    level.SurprizeChipTypeSpawnBalance = DefaultContents();
    level.Version = 1;
    level.MinClientVersion = ::Version{0, 0, 0};
    level.MovesCount = 33;
    level.CreateEmpty = level.BlockingHoles = level.ShuffleSpecials = level.DiagonalFalling = true;
    return level;
}

LevelDrawing LevelDrawing::New() {
    LevelDrawing drawing;
    drawing.Load(CreateDefaultLevelStructure());
    drawing.Grid.SpawnAtTops();
    return drawing;
}

LevelDrawing LevelDrawing::Open(const LevelStructure& record) {
    LevelDrawing drawing;
    drawing.opened = record;
    drawing.corner = {(LEGrid::Width - record.GetWidth()) / 2, (LEGrid::Height - record.GetHeight()) / 2};
    drawing.Load(record);
    return drawing;
}

void LevelDrawing::Reopen(const LevelStructure& record) {
    if (record.GetWidth() != opened.GetWidth() || record.GetHeight() != opened.GetHeight()) return void(*this = Open(record));
    Load(record);
    opened = record;
}

void LevelDrawing::Load(const LevelStructure& record) {
    const int width = record.GetWidth(), height = record.GetHeight();
    if (width > LEGrid::Width || height > LEGrid::Height)
        throw Error(fmt::format("the board is {} x {}; the editor can open at most {} x {}", width, height, LEGrid::Width, LEGrid::Height));
    const Point at = width == opened.GetWidth() && height == opened.GetHeight()
                         ? corner
                         : Point((LEGrid::Width - width) / 2, (LEGrid::Height - height) / 2);
    Settings = record;
    // Removes the maps of cells from the settings, because a drawing keeps the cells in its grid.
    LevelStructure::EachField(Settings, [](FieldKey, auto& member) { Clear(member); });
    Settings.Teleports.reset();
    // The charging mechanism's position must refer to the grid, not to the level's own rectangle.
    if (Settings.IsChargingMechanismExists()) Settings.CharginMechanismPosition = Settings.CharginMechanismPosition + Point(at.Y, at.X);
    Settings.ChipTypeSpawnBalance = WithDefaults(record.ChipTypeSpawnBalance, Defaults().ChipTypeSpawnBalance);
    Settings.ChipModifierSpawnBalance = WithDefaults(record.ChipModifierSpawnBalance, Defaults().ChipModifierSpawnBalance);
    Settings.SurprizeChipTypeSpawnBalance =
        WithDefaults(record.SurprizeChipTypeSpawnBalance.value_or(Balance<std::string>()), DefaultContents());

    Grid = LEGrid();
    for (int x = 0; x < width; ++x)
        for (int y = 0; y < height; ++y) Grid.In(at + Point(x, y)) = CellOf(record, x, y);
    for (size_t i = 0; record.Teleports && i < record.Teleports->size(); ++i) {
        Grid.Load({static_cast<int>(i), at + (*record.Teleports)[i].In, TeleportPointType::In});
        Grid.Load({static_cast<int>(i), at + (*record.Teleports)[i].Out, TeleportPointType::Out});
    }
}

// Returns the part of the grid that belongs to the level: the rectangle that was opened, enlarged if something is drawn outside it.
// For a new level, or one that filled the grid, it is the rectangle around everything that is drawn.
IntRect LevelDrawing::Area() const {
    const bool isGiven = opened.GetWidth() > 0 && !(opened.GetWidth() == LEGrid::Width && opened.GetHeight() == LEGrid::Height);
    IntRect area{LEGrid::Width, -1, LEGrid::Height, -1};
    if (isGiven) area = {corner.X, corner.X + opened.GetWidth() - 1, corner.Y, corner.Y + opened.GetHeight() - 1};
    auto hold = [&](Point p, LESize size) {
        area = {std::min(area.minX, p.X), std::max(area.maxX, p.X + size.Width - 1), std::min(area.minY, p.Y),
                std::max(area.maxY, p.Y + size.Height - 1)};
    };
    LEGrid::ForEach([&](Point p) {
        const LECell& cell = Grid.At(p);
        if (cell.Exists || cell.Water) hold(p, {1, 1});
    });
    LEGrid::ForEach([&](Point p) {
        if (auto& gold = Grid.At(p).Undertile; gold && area.Contains(p)) hold(p, *gold);
    });
    return area;
}
Point LevelDrawing::Corner() const {
    const IntRect area = Area();
    return {area.minX, area.minY};
}
Point LevelDrawing::Growth() const { return opened.GetWidth() ? corner - Corner() : Point(); }

void LevelDrawing::NormalizeWeights() {
    float commonest = 0;
    for (auto& row : Settings.ChipTypeSpawnBalance)
        if (EnumValue<ChipColor>(row.Id) && row.BalanceType == BalanceType::Weights) commonest = std::max(commonest, row.Val1);
    for (auto& row : Settings.ChipTypeSpawnBalance)
        if (commonest > 0 && row.BalanceType == BalanceType::Weights) row.Val1 /= commonest;
}

void LevelDrawing::Saved(const LevelStructure& record) {
    corner = Corner();
    opened = record;
    ownText.reset();
}
void LevelDrawing::Follow(const LevelDrawing& saved) {
    if (!ownText) {
        opened = saved.opened;
        corner = saved.corner;
    }
    Settings.id = saved.Settings.id;
    Settings.LevelId = saved.Settings.LevelId;
    Settings.GroupId = saved.Settings.GroupId;
    Settings.GroupName = saved.Settings.GroupName;
}

LevelStructure LevelDrawing::Result() const {
    const IntRect area = Area();
    if (area.maxX < 0) throw Error("the board has no cell");
    const Point corner(area.minX, area.minY);
    const size_t width = static_cast<size_t>(area.maxX - area.minX + 1), height = static_cast<size_t>(area.maxY - area.minY + 1);
    LevelStructure level = Settings;
    level.FieldValues.assign(width, std::vector<int>(height));
    level.TypePattern.assign(width, std::vector<std::optional<ChipTypeStruct>>(height));
    level.ModifierPattern.assign(width, std::vector<std::vector<ModifierTypeStruct>>(height));
    level.BornPoints.emplace(width, std::vector<bool>(height));
    for (size_t x = 0; x < width; ++x)
        for (size_t y = 0; y < height; ++y) PutCell(level, x, y, Grid.At(corner + Point(static_cast<int>(x), static_cast<int>(y))));
    if (level.IsChargingMechanismExists()) level.CharginMechanismPosition = level.CharginMechanismPosition - Point(corner.Y, corner.X);
    if (auto teleports = TeleportsOf(Grid, corner); !teleports.empty()) level.Teleports = std::move(teleports);

    level.ChipTypeSpawnBalance = WithoutUnused(Settings.ChipTypeSpawnBalance, opened.ChipTypeSpawnBalance, Defaults().ChipTypeSpawnBalance);
    level.ChipModifierSpawnBalance =
        WithoutUnused(Settings.ChipModifierSpawnBalance, opened.ChipModifierSpawnBalance, Defaults().ChipModifierSpawnBalance);
    auto contents = WithoutUnused(Settings.SurprizeChipTypeSpawnBalance.value_or(Balance<std::string>()),
                                  opened.SurprizeChipTypeSpawnBalance.value_or(Balance<std::string>()), DefaultContents());
    if (HasSacks(level) && contents.empty()) // without this, nothing would come out of the sacks
        for (const char* id : {"LINE_H", "LINE_V", "BOMB", "PLANE"}) contents.push_back({.Id = id, .Val1 = 1});
    level.SurprizeChipTypeSpawnBalance.reset();
    if (!contents.empty()) level.SurprizeChipTypeSpawnBalance = std::move(contents);
    return level;
}
