#include "match3/moves/PlaneTargets.h"
#include "match3/board/BoardHash.h"
#include "match3/board/GameCore.h"
#include "match3/board/Layers.h"
#include "match3/moves/Planes.h"

struct Asked {
    GameCore& core;
    const Chip& chip;
    const PlaneTargetSelector& selector;
    bool Has(LayerKind kind) const { return chip.Has(kind); }
    bool HasJam() const { return core.JamManager.JamExists(chip.Pos); }
    bool HasTile() const { return core.TileManager.TunerTileExists(chip.Pos); }
    bool HasGold() const { return core.TileManager.GetUndertileSafe(chip.Pos); }
    bool HasIvyPatch() const { return core.IvyManager.TunerExists(chip.Pos); }
};
struct PlaneTargetSelector::Filter {
    std::string_view name;
    bool (*accepts)(const Asked& asked);
};

static bool IsAnyValid(const Asked& a) { return !a.Has(LayerKind::JAR) || a.chip.Color != ChipColor::NONE; }
static bool IsNegative(const Asked& a) {                // in the way, and can be hit
    for (LayerKind kind : {LayerKind::GROUND_WITH_GOLD, LayerKind::GROUND, LayerKind::STONE, LayerKind::FLOWER, LayerKind::BLOCK, LayerKind::ICE,
                           LayerKind::COGWHEEL, LayerKind::BLACK, LayerKind::GRANITE, LayerKind::GROUND_WITH_CHIP, LayerKind::GLASS, LayerKind::BOX,
                           LayerKind::SURPRIZE, LayerKind::EXTRA_MOVES})
        if (a.Has(kind)) return true;
    return a.HasIvyPatch();
}
static bool IsUnderHourglass(const Asked& a) {
    if (!IsNegative(a) && !a.Has(LayerKind::COLOR) && !a.chip.IsBonus()) return false;
    auto holdsOne = [&](Point p) {
        const Cell* cell = a.core.Grid.GetCellSafe(p);
        return cell && cell->Chip && cell->Chip->Has(LayerKind::HOURGLASS);
    };
    auto* teleport = a.core.TeleportManager.GetTeleportByOutPoint(a.chip.Pos);
    return holdsOne(a.chip.Pos + Offset(Direction::TOP)) || (teleport && holdsOne(teleport->In));
}
static bool BlocksFox(const Asked& a) {
    return !a.chip.IsValidForFoxMoveSwap() && a.core.OnGridStableManagers.FoxRoadManager.HasFoxRoad(a.chip.Pos) && !a.Has(LayerKind::FOXTARGET) && !a.Has(LayerKind::FOX);
}

#define HAS(kind) [](const Asked& a) { return a.Has(LayerKind::kind); }
#define WHEN(condition) [](const Asked& a) -> bool { return condition; }
static const PlaneTargetSelector::Filter filters[] = {
    {"isBirdMove", HAS(BIRDMOVE)},
    {"isNegativeHittableChip", IsNegative},
    {"isAddMoves", HAS(EXTRA_MOVES)},
    {"isSimpleColorChip", HAS(COLOR)},
    {"isAnyValid", IsAnyValid},
    {"isBlack", HAS(BLACK)},
    {"isBlock", HAS(BLOCK)},
    {"isColoredBoxType", HAS(BOX)},
    {"isFoxMove", HAS(FOXMOVE)},
    {"isChipBlockingFoxMove", BlocksFox},
    {"isNegativeHittableChip, isFoxMove", WHEN(IsNegative(a) && a.Has(LayerKind::FOXMOVE))},
    {"isGlass", HAS(GLASS)},
    {"isGranite", HAS(GRANITE)},
    {"isGround", HAS(GROUND)},
    {"isGroundWithChip", HAS(GROUND_WITH_CHIP)},
    {"isGroundWithGold", HAS(GROUND_WITH_GOLD)},
    {"isJar", WHEN(a.Has(LayerKind::JAR) && a.chip.Color != ChipColor::NONE)},
    {"IsDesiredBonus", WHEN(a.selector.desiredBonus == BonusType::NONE ? a.chip.IsBonus() : a.chip.GetBonusType() == a.selector.desiredBonus)},
    {"isCogwheel", HAS(COGWHEEL)},
    {"isBlock,isIce,isSimpleGlass,isIvy,isGroundWithChip", WHEN(a.Has(LayerKind::BLOCK) && a.Has(LayerKind::ICE) && a.Has(LayerKind::GLASS) && a.HasIvyPatch() && a.Has(LayerKind::GROUND_WITH_CHIP))},
    {"isDesiredColorType", WHEN(a.chip.Color == a.selector.desiredColor)},
    {"isFlower", HAS(FLOWER)},
    {"isNegativeUnderHourglass", WHEN((a.Has(LayerKind::ICE) || a.Has(LayerKind::BLOCK) || a.HasIvyPatch() || a.Has(LayerKind::GLASS)) && a.Has(LayerKind::HOURGLASS))},
    {"isUnderHourglass", IsUnderHourglass},
    {"isIce", HAS(ICE)},
    {"isIvy", WHEN(a.HasIvyPatch())},
    {"isAnySpiderWeb", WHEN(a.Has(LayerKind::SIMPLE_WEB) || a.Has(LayerKind::METAL_WEB))},
    {"hasTile", WHEN(a.HasTile() && IsAnyValid(a))},
    {"hasTileAboveUndertile", WHEN(a.HasTile() && a.HasGold() && IsAnyValid(a))},
    {"hasNegativeAboveUndertile", WHEN(a.HasGold() && a.chip.HasAnyBlocker())},
    {"isSimpleBox", HAS(STONE)},
    {"isSurprize", HAS(SURPRIZE)},
    {"isSimpleColorChip, hasNoBlocker, hasNoJam", WHEN(a.Has(LayerKind::COLOR) && !a.chip.HasAnyBlocker() && !a.HasJam())},
    {"hasAnyBlocker, hasNoJam", WHEN(a.chip.HasAnyBlocker() && !a.HasJam())},
    {"isBonus, hasNoJam", WHEN(a.chip.IsBonus() && !a.HasJam())},
    {"isSimpleColorChip, hasNoBlocker", WHEN(a.Has(LayerKind::COLOR) && !a.chip.HasAnyBlocker())},
    {"hasAnyBlocker, hasJam", WHEN(a.chip.HasAnyBlocker() && a.HasJam())},
};
#undef HAS
#undef WHEN

// Groups are parted by ";", filters by "|". Most end alike.
#define TAIL ";isNegativeHittableChip;isAddMoves|isSimpleColorChip;isAnyValid"
static const char* GroupsOf(LevelTaskType goal) {
    switch (goal) {
    case LevelTaskType::REMOVE_ICE: return "isIce" TAIL;
    case LevelTaskType::REMOVE_COLOR: return "isDesiredColorType" TAIL;
    case LevelTaskType::REMOVE_TILE: return "hasTile|isNegativeHittableChip;isAddMoves|isSimpleColorChip;isAnyValid";
    case LevelTaskType::REMOVE_HOURGLASS: return "isNegativeUnderHourglass;isUnderHourglass" TAIL;
    case LevelTaskType::REMOVE_BONUS:
    case LevelTaskType::REMOVE_BONUS_ANY: return "IsDesiredBonus" TAIL;
    case LevelTaskType::REMOVE_SPIDERWEB: return "isAnySpiderWeb" TAIL;
    case LevelTaskType::SPREAD_JAM:
        return "isSimpleColorChip, hasNoBlocker, hasNoJam|hasAnyBlocker, hasNoJam|isBonus, hasNoJam;isNegativeHittableChip;isAddMoves|isSimpleColorChip, hasNoBlocker;isAnyValid";
    case LevelTaskType::REMOVE_GOLDBAR: return "hasTileAboveUndertile|hasNegativeAboveUndertile" TAIL;
    case LevelTaskType::REMOVE_GROUND_WITH_GOLD: return "isGroundWithGold" TAIL;
    case LevelTaskType::FOX: return "isFoxMove|isChipBlockingFoxMove|isNegativeHittableChip, isFoxMove;isAddMoves|isSimpleColorChip;isAnyValid";
    case LevelTaskType::BIRD: return "isBirdMove" TAIL;
    case LevelTaskType::REMOVE_COGWHEEL: return "isCogwheel|isBlock,isIce,isSimpleGlass,isIvy,isGroundWithChip" TAIL;
    case LevelTaskType::REMOVE_FLOWER: return "isFlower" TAIL;
    case LevelTaskType::REMOVE_IVY: return "isIvy" TAIL;
    case LevelTaskType::REMOVE_COLORED_BOX: return "isColoredBoxType" TAIL;
    case LevelTaskType::REMOVE_SURPRIZE: return "isSurprize;isAnyValid";
    case LevelTaskType::REMOVE_JAR: return "isJar;isAnyValid";
    case LevelTaskType::REMOVE_GROUND: return "isGround;isGroundWithChip;isAnyValid";
    case LevelTaskType::REMOVE_GRANITE: return "isGranite;isAnyValid";
    case LevelTaskType::REMOVE_AMBER: return "isGlass;isAnyValid";
    case LevelTaskType::REMOVE_PEBBLES: return "isBlack;isAnyValid";
    case LevelTaskType::REMOVE_CHAIN: return "isBlock;isAnyValid";
    case LevelTaskType::REMOVE_SIMPLE_BOX: return "isSimpleBox;isAnyValid";
    }
    return "isAnyValid";
}
static constexpr const char* jamFromElsewhere =
    "isNegativeHittableChip|hasAnyBlocker, hasNoJam|isBonus, hasNoJam;hasAnyBlocker, hasJam;isAddMoves|isSimpleColorChip;isAnyValid";

static std::vector<std::vector<const PlaneTargetSelector::Filter*>> ParseGroups(std::string_view text) {
    std::vector<std::vector<const PlaneTargetSelector::Filter*>> groups(1);
    while (true) {
        const size_t end = text.find_first_of("|;");
        const std::string_view name = text.substr(0, end);
        auto filter = std::ranges::find(filters, name, &PlaneTargetSelector::Filter::name);
        if (filter == std::end(filters)) throw InvalidOperationError("No plane filter " + std::string(name));
        groups.back().push_back(filter);
        if (end == std::string_view::npos) return groups;
        if (text[end] == ';') groups.emplace_back();
        text = text.substr(end + 1);
    }
}

PlaneTargetSelector::PlaneTargetSelector(LevelTaskType goal, ChipColor color, BonusType bonus)
    : desiredColor(color), desiredBonus(bonus), groups(ParseGroups(GroupsOf(goal))) {
    if (goal == LevelTaskType::SPREAD_JAM) groupsOffJam = ParseGroups(jamFromElsewhere);
}

static float ChanceOfBestGroup(const GameCore& core, PlaneActivateReason why, bool uberPlane) {
    if (uberPlane || core.LevelTasksProgress.IsOneRemain()) return 1;
    return why == PlaneActivateReason::Common ? 0.9f : why == PlaneActivateReason::PlaneFeatPlane ? 0.75f : 0.5f;
}

Chip* PlaneTargetSelector::GetPetardTarget(GameCore& core, Point startPos, const std::vector<Point>& excludes, PlaneActivateReason why, bool uberPlane) {
    auto& table = groupsOffJam.empty() || core.JamManager.JamExists(startPos) ? groups : groupsOffJam;
    auto find = [&](const Filter& filter) -> Chip* {
        auto candidates = core.Grid.GetChipsByFunc([&](const Chip& chip) { return filter.accepts({core, chip, *this}) && !chip.Is(ChipState::FREEZED); });
        RandomUtils::Shuffle(candidates, core.Random);
        for (Chip* chip : candidates)
            if (std::ranges::find(excludes, chip->Pos) == excludes.end()) return chip;
        return nullptr;
    };
    std::vector<Group*> order;                          // the groups themselves are shuffled in place
    for (auto& group : table) order.push_back(&group);
    if (!RandomUtils::GetBoolRandom(core.Random, ChanceOfBestGroup(core, why, uberPlane))) std::rotate(order.begin(), order.begin() + 1, order.end());
    for (auto* group : order) {
        RandomUtils::Shuffle(*group, core.Random);
        for (auto* filter : *group)
            if (Chip* chip = find(*filter); chip && chip->Pos != startPos) return chip;
    }
    EngineLog::Write(LogLevel::warning, "", "can't get target for petard: take last: ");
    // Planes with jam look at the order of this flight, all others at their own.
    return find(*(groupsOffJam.empty() ? table.back() : *order.back()).back());
}

void PlaneTargetSelector::AddTo(BoardHash& hash) const {
    for (auto* table : {&groups, &groupsOffJam})
        for (auto& group : *table)
            for (auto* filter : group) hash.Add(filter - filters);
}
