#include "leveldrawing/CellLooks.h"
#include <map>
#include <fmt/format.h>
#include "engine/files/Resources.h"
#include "engine/json/JsonValue.h"
#include "match3/pieces/HighestLevels.h"
#include "match3/pieces/LogicFactory.h"
#include "match3/pieces/PieceName.h"

std::string LayerLook::For(ChipColor color, int level) const {
    std::string name = look;
    auto fill = [&name](std::string_view gap, const std::string& value) {
        if (size_t at = name.find(gap); at != std::string::npos) name.replace(at, gap.size(), value);
    };
    fill("{color}", PieceName(color));
    fill("{level}", std::to_string(std::clamp(level, 1, std::max(1, highestLevel))));
    return name;
}
const LayerLook& LookOf(const LayerRow& row) {
    static std::map<std::string_view, LayerLook> looks;
    auto [found, isNew] = looks.try_emplace(row.name);
    if (!isNew) return found->second;
    found->second.highestLevel = HighestLevel(row.kind);
    const std::string path = fmt::format("templates/Prefabs/Match3Elements/PREF_Chip_{}.json", row.name);
    if (auto text = Resources::LoadText(path)) {
        const JsonValue json = JsonValue::Parse(*text, path, JsonValue::Dialect::relaxed);
        if (auto* look = json["Looks"].Find("look")) found->second.look = look->Text();
        if (auto* children = json.Find("children"))
            if (auto* sprite = children->Items()[0].Find("sprite")) found->second.mark = sprite->Text();
    }
    return found->second;
}

std::string RoadLook(Point p, const std::function<FoxDirectionType(Point)>& roadAt) {
    using enum FoxDirectionType;
    struct Side {
        FoxDirectionType towards, back;
        Point step;
    };
    static constexpr Side sides[] = {{TOP, DOWN, {0, -1}}, {RIGHT, LEFT, {1, 0}}, {DOWN, TOP, {0, 1}}, {LEFT, RIGHT, {-1, 0}}};
    static constexpr const char* looks[16] = {nullptr, "end-top",  "end-right", "top-right",  "end-down", "vertical", "right-down",
                                              nullptr, "end-left", "left-top",  "horizontal", nullptr,    "down-left"};
    const FoxDirectionType own = roadAt(p);
    size_t joined = 0;
    for (size_t i = 0; i < 4; ++i) {
        const FoxDirectionType next = roadAt(p + sides[i].step);
        if (next != NONE && (own == sides[i].towards || next == sides[i].back)) joined |= size_t{1} << i;
    }
    const char* look = looks[joined];
    return std::string("road-") + (look ? look : own == LEFT || own == RIGHT ? "horizontal" : "vertical");
}

namespace {

class CellPicture {
public:
    CellPicture(const LEGrid& grid, Point p) : grid(grid), p(p), cell(grid.At(p)) {}
    std::vector<LELook> Draw() {
        Add(cell.Exists, {"PREF_CellBg", (p.X + p.Y) % 2 ? "cell-b" : "cell-a", 10});
        Add(!cell.Exists && !cell.Water, {"no cell", "le-hole", 11});
        if (cell.Type) Piece(*cell.Type);
        for (size_t i = 0; i < cell.Modifiers.size(); ++i) Layer(cell.Modifiers[i], i);
        if (cell.Wall) Walls(*cell.Wall);
        Ground();
        if (cell.FoxRoad != FoxDirectionType::NONE) FoxRoad();
        Marks();
        return std::move(looks);
    }

private:
    void Add(LELook look) { looks.push_back(std::move(look)); }
    void Add(bool is, LELook look) {
        if (is) Add(std::move(look));
    }
    // If there is no picture for such a high level, the highest one is used, with the level's number written on it.
    void AddLevel(LELook look, int level, int highest) {
        if (highest > 0 && level > highest) look.text = std::to_string(level);
        Add(std::move(look));
    }

    void Piece(const ChipTypeStruct& type) {
        const auto color = EnumValue<ChipColor>(type.Type);
        const LayerRow* row = color ? &RowOf(LayerKind::COLOR) : FindPiece(type.Type);
        const LayerLook look = row ? LookOf(*row) : LayerLook();
        AddLevel({.name = "LE_TYPE_" + type.Type + (type.Level > 0 ? std::to_string(type.Level) : ""),
                  .sprite = look.For(color.value_or(type.Color), LogicFactory::LevelOf(type)),
                  .canBeTransparent = true},
                 type.Level, look.highestLevel);
    }
    void Layer(const ModifierTypeStruct& layer, size_t index) {
        const std::string type = EnumName(layer.Type), name = "LE_MODIFIER_" + type;
        const float z = -1 - static_cast<float>(index);
        if (const LayerRow* cover = FindCover(type)) {
            const bool isClear = layer.Type == ModifierType::GLASS || layer.Type == ModifierType::GROUND_WITH_CHIP;
            const LayerLook& look = LookOf(*cover);
            return AddLevel({name, look.For(layer.Color, layer.Level), z, {}, isClear, layer.Mirror.value_or(false)}, layer.Level,
                            look.highestLevel);
        }
        const LayerRow* piece = FindPiece(type);
        if (layer.Type == ModifierType::SURPRIZE)
            return Add({name, layer.Color == ChipColor::NONE ? "le-sack" : LookOf(*piece).For(layer.Color, 1), z, {}, true});
        Add({name, piece ? LookOf(*piece).mark : "", z});
        Add(piece && !cell.Type && index == 0, {"any colour", "le-piece", 0, {}, true});
    }
    void Walls(const WallInfo& wall) {
        // A wall that never breaks has no levels.
        const int highest = wall.Level == Constants::WallLevelConsiderInfinite ? 0 : highestWall;
        const std::string name = fmt::format("LE_WALL_{}_{}", EnumName(wall.Orientation), wall.Level),
                          level = highest ? std::to_string(std::clamp(wall.Level, 1, highest)) : "firm";
        if (wall.Orientation != WallOrientation::VERTICAL) AddLevel({name, "wall-flat-" + level, -0.3f, {0, -0.5f}}, wall.Level, highest);
        if (wall.Orientation != WallOrientation::HORIZONTAL)
            AddLevel({name, "wall-upright-" + level, -0.3f, {0.5f, 0}}, wall.Level, highest);
    }
    void Ground() {
        if (cell.TileLevel)
            AddLevel(
                {fmt::format("LE_TILE_{}", cell.TileLevel), fmt::format("turf-{}", std::min(cell.TileLevel, highestTurf)), 4, {}, true},
                cell.TileLevel, highestTurf);
        if (auto& gold = cell.Undertile) {
            LELook bar{fmt::format("LE_UNDERTILE_{}x{}", gold->Width, gold->Height), fmt::format("gold-{}x{}", gold->Width, gold->Height),
                       6, Vec2{static_cast<float>(gold->Width - 1), static_cast<float>(1 - gold->Height)} / 2};
            Add(bar);
            bar.name += " through the turf";
            bar.z = 3.9f;
            bar.alpha = 0.45f;
            Add(bar);
        }
        Add(cell.Jam, {"LE_TUNER_JAM", "jam", 7});
        Add(cell.Ivy, {"LE_TUNER_IVY", "ivy-patch", 5});
        Add(cell.Water, {"LE_WATER", "water", 9});
        Add(cell.HourglassExit, {"LE_HOURGLASS_EXIT", "ladybug-exit", 8});
        Add(cell.BornPoint, {"LE_Born_Point", "spawn-mark", -7});
    }
    void FoxRoad() {
        const std::string name = "LE_FoxRoad_" + EnumName(cell.FoxRoad);
        Add({name, RoadLook(p, [this](Point at) { return LEGrid::OutOfBounds(at) ? FoxDirectionType::NONE : grid.At(at).FoxRoad; }), 4});
        Add({name + " arrow", "le-arrow", -7.1f, {}, false, false, -90.f * static_cast<float>(static_cast<int>(cell.FoxRoad) - 1)});
    }
    void Marks() { // draws each mark in its own corner of the cell, above everything else
        for (auto& end : grid.Teleports()) {
            if (end.Pos != p) continue;
            const bool isIn = end.Type == TeleportPointType::In;
            Add({isIn ? "LE_Teleport_In" : "LE_Teleport_Out", isIn ? "teleport-in" : "teleport-out", 8});
            Add({"LE_Teleport index", "le-teleport", -7.2f, {}, false, false, 0, std::to_string(end.Index)});
        }
        Add(cell.Nm, {"LE_TUNER_NM", "le-quiet", -7.3f});
        Add(cell.BonusPlus, {"LE_TUNER_BP", "le-bonus-plus", -7.3f});
        Add(cell.BonusMinus, {"LE_TUNER_BM", "le-bonus-minus", -7.3f});
        Add(cell.BirdBornPoint, {"LE_BirdBornPoint", "le-bird-point", -7.3f});
    }

    const LEGrid& grid;
    const Point p;
    const LECell& cell;
    std::vector<LELook> looks;
};

}

std::vector<LELook> LooksOf(const LEGrid& grid, Point p) { return CellPicture(grid, p).Draw(); }
