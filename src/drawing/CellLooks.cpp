#include "drawing/CellLooks.h"
#include <fmt/format.h>
#include <map>
#include "engine/JsonValue.h"
#include "engine/Resources.h"
#include "match3/board/HighestLevels.h"
#include "match3/board/LogicFactory.h"

std::string LayerLook::For(ChipColor color, int level) const {
    static constexpr const char* colors[] = {"empty", "strawberry", "clover", "blueberries", "star", "tangerine", "gem", "tulip"};
    std::string name = look;
    auto fill = [&name](std::string_view gap, const std::string& value) {
        if (size_t at = name.find(gap); at != std::string::npos) name.replace(at, gap.size(), value);
    };
    fill("{color}", colors[static_cast<int>(color) + 1]);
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
        FoxDirectionType way, back;
        Point step;
    };
    static constexpr Side sides[] = {{TOP, DOWN, {0, -1}}, {RIGHT, LEFT, {1, 0}}, {DOWN, TOP, {0, 1}}, {LEFT, RIGHT, {-1, 0}}};
    static constexpr const char* looks[16] = {nullptr, "end-top",  "end-right", "top-right",  "end-down", "vertical", "right-down",
                                              nullptr, "end-left", "left-top",  "horizontal", nullptr,    "down-left"};
    const FoxDirectionType own = roadAt(p);
    size_t joined = 0;
    for (size_t i = 0; i < 4; ++i) {
        const FoxDirectionType next = roadAt(p + sides[i].step);
        if (next != NONE && (own == sides[i].way || next == sides[i].back)) joined |= size_t{1} << i;
    }
    const char* look = looks[joined];
    return std::string("road-") + (look ? look : own == LEFT || own == RIGHT ? "horizontal" : "vertical");
}

std::vector<LELook> LooksOf(const LEGrid& grid, Point p) {
    const LECell& cell = grid.At(p);
    std::vector<LELook> looks;
    auto add = [&](bool is, LELook look) {
        if (is) looks.push_back(std::move(look));
    };
    // If there is no picture for such a high level, the highest one is used, with the level's number written on it.
    auto addLevel = [&](LELook look, int level, int highest) {
        if (highest > 0 && level > highest) look.text = std::to_string(level);
        looks.push_back(std::move(look));
    };
    add(cell.Exists, {"PREF_CellBg", (p.X + p.Y) % 2 ? "cell-b" : "cell-a", 10});
    add(!cell.Exists && !cell.Water, {"no cell", "le-hole", 11});

    if (cell.Type) {
        const auto color = EnumValue<ChipColor>(cell.Type->Type);
        const LayerRow* row = color ? &RowOf(LayerKind::COLOR) : FindPiece(cell.Type->Type);
        const std::string level = cell.Type->Level > 0 ? std::to_string(cell.Type->Level) : "";
        const LayerLook look = row ? LookOf(*row) : LayerLook();
        const std::string sprite = look.For(color.value_or(cell.Type->Color), LogicFactory::LevelOf(*cell.Type));
        addLevel({.name = "LE_TYPE_" + cell.Type->Type + level, .sprite = sprite, .canBeTransparent = true}, cell.Type->Level,
                 look.highestLevel);
    }
    float z = -1;
    for (auto& layer : cell.Modifiers) {
        const std::string name = "LE_MODIFIER_" + EnumName(layer.Type);
        const LayerRow *cover = FindCover(EnumName(layer.Type)), *mark = cover ? nullptr : FindPiece(EnumName(layer.Type));
        const bool isSack = layer.Type == ModifierType::SURPRIZE;
        const bool isClear = layer.Type == ModifierType::GLASS || layer.Type == ModifierType::GROUND_WITH_CHIP;
        if (cover)
            addLevel({name, LookOf(*cover).For(layer.Color, layer.Level), z, {}, isClear, layer.Mirror.value_or(false)}, layer.Level,
                     LookOf(*cover).highestLevel);
        else if (isSack) add(true, {name, layer.Color == ChipColor::NONE ? "le-sack" : LookOf(*mark).For(layer.Color, 1), z, {}, true});
        else add(true, {name, mark ? LookOf(*mark).mark : "", z});
        add(mark && !isSack && !cell.Type && z == -1, {"any colour", "le-piece", 0, {}, true});
        z -= 1;
    }

    if (cell.Wall) {
        const int strength = cell.Wall->Level, highest = strength == 999 ? 0 : highestWall;         // 999: never breaks, has no levels
        const std::string name = fmt::format("LE_WALL_{}_{}", EnumName(cell.Wall->Orientation), strength),
                          level = highest ? std::to_string(std::clamp(strength, 1, highest)) : "firm";
        if (cell.Wall->Orientation != WallOrientation::VERTICAL)
            addLevel({name, "wall-flat-" + level, -0.3f, {0, -0.5f}}, strength, highest);
        if (cell.Wall->Orientation != WallOrientation::HORIZONTAL)
            addLevel({name, "wall-upright-" + level, -0.3f, {0.5f, 0}}, strength, highest);
    }
    if (cell.TileLevel)
        addLevel({fmt::format("LE_TILE_{}", cell.TileLevel), fmt::format("turf-{}", std::min(cell.TileLevel, highestTurf)), 4, {}, true},
                 cell.TileLevel, highestTurf);
    if (auto& gold = cell.Undertile) {
        LELook bar{fmt::format("LE_UNDERTILE_{}x{}", gold->Width, gold->Height), fmt::format("gold-{}x{}", gold->Width, gold->Height), 6,
                   Vec2{static_cast<float>(gold->Width - 1), static_cast<float>(1 - gold->Height)} / 2};
        add(true, bar);
        bar.name += " through the turf";
        bar.z = 3.9f;
        bar.alpha = 0.45f;
        add(true, bar);
    }
    add(cell.Jam, {"LE_TUNER_JAM", "jam", 7});
    add(cell.Ivy, {"LE_TUNER_IVY", "ivy-patch", 5});
    add(cell.Water, {"LE_WATER", "water", 9});
    add(cell.HourglassExit, {"LE_HOURGLASS_EXIT", "ladybug-exit", 8});
    add(cell.BornPoint, {"LE_Born_Point", "spawn-mark", -7});
    if (cell.FoxRoad != FoxDirectionType::NONE) {
        const std::string name = "LE_FoxRoad_" + EnumName(cell.FoxRoad);
        add(true, {name, RoadLook(p, [&](Point at) { return LEGrid::OutOfBounds(at) ? FoxDirectionType::NONE : grid.At(at).FoxRoad; }), 4});
        add(true, {name + " arrow", "le-arrow", -7.1f, {}, false, false, -90.f * static_cast<float>(static_cast<int>(cell.FoxRoad) - 1)});
    }
    // Each mark is drawn in its own corner of the cell, above everything else.
    for (auto& end : grid.Teleports())
        if (end.Pos == p) {
            const bool isIn = end.Type == TeleportPointType::In;
            add(true, {isIn ? "LE_Teleport_In" : "LE_Teleport_Out", isIn ? "teleport-in" : "teleport-out", 8});
            add(true, {"LE_Teleport index", "le-teleport", -7.2f, {}, false, false, 0, std::to_string(end.Index)});
        }
    add(cell.Nm, {"LE_TUNER_NM", "le-quiet", -7.3f});
    add(cell.BonusPlus, {"LE_TUNER_BP", "le-bonus-plus", -7.3f});
    add(cell.BonusMinus, {"LE_TUNER_BM", "le-bonus-minus", -7.3f});
    add(cell.BirdBornPoint, {"LE_BirdBornPoint", "le-bird-point", -7.3f});
    return looks;
}
