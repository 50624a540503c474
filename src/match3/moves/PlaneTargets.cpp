#include "match3/moves/PlaneTargets.h"
#include "foundation/CollectionUtils.h"
#include "match3/board/BoardHash.h"
#include "match3/board/GameCore.h"
#include "match3/mechanics/BornManager.h"
#include "match3/mechanics/FoxRoad.h"
#include "match3/mechanics/Ivy.h"
#include "match3/mechanics/JamManager.h"
#include "match3/mechanics/TileManager.h"
#include "match3/moves/Planes.h"
#include "match3/pieces/Layers.h"

struct Candidate {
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
    bool (*accepts)(const Candidate& candidate);
    LayerKind layer = LayerKind::COLOR; // the layer to look for if `accepts` is null
    bool Accepts(const Candidate& candidate) const { return accepts ? accepts(candidate) : candidate.Has(layer); }
};

static bool IsAny(const Candidate& a) { return !a.Has(LayerKind::JAR) || a.chip.Color != ChipColor::NONE; }
static bool IsObstacle(const Candidate& a) { return a.chip.AnyHas(Trait::Obstacle) || a.HasIvyPatch(); }
static bool IsBelowLadybug(const Candidate& a) {
    if (!IsObstacle(a) && !a.Has(LayerKind::COLOR) && !a.chip.IsBonus()) return false;
    auto holdsOne = [&](Point p) {
        const Cell* cell = a.core.Grid.GetCellSafe(p);
        return cell && cell->Chip && cell->Chip->Has(LayerKind::HOURGLASS);
    };
    auto* teleport = a.core.TeleportManager.GetTeleportByOutPoint(a.chip.Pos);
    return holdsOne(a.chip.Pos + Offset(Direction::TOP)) || (teleport && holdsOne(teleport->In));
}
static bool BlocksFox(const Candidate& a) {
    return !a.chip.IsValidForFoxMoveSwap() && a.core.OnGridStableManagers.FoxRoadManager.HasFoxRoad(a.chip.Pos) &&
           !a.Has(LayerKind::FOXTARGET) && !a.Has(LayerKind::FOX);
}

#define WHEN(condition) [](const Candidate& a) -> bool { return condition; }
#define LAYER_FILTER(kind, ...) {#kind, nullptr, LayerKind::kind},
static constexpr PlaneTargetSelector::Filter filters[] = {
    {"any", IsAny},
    {"obstacle", IsObstacle},
    {"obstacle with a paw", WHEN(IsObstacle(a) && a.Has(LayerKind::FOXMOVE))},
    {"in the fox's way", BlocksFox},
    {"goal's colour", WHEN(a.chip.Color == a.selector.desiredColor)},
    {"goal's bonus",
     WHEN(a.selector.desiredBonus == BonusType::NONE ? a.chip.IsBonus() : a.chip.GetBonusType() == a.selector.desiredBonus)},
    {"filled jar", WHEN(a.Has(LayerKind::JAR) && a.chip.Color != ChipColor::NONE)},
    {"web", WHEN(a.Has(LayerKind::SIMPLE_WEB) || a.Has(LayerKind::METAL_WEB))},
    {"ivy", WHEN(a.HasIvyPatch())},
    {"all covers at once", WHEN(a.Has(LayerKind::BLOCK) && a.Has(LayerKind::ICE) && a.Has(LayerKind::GLASS) && a.HasIvyPatch() &&
                                a.Has(LayerKind::GROUND_WITH_CHIP))},
    {"covered ladybug",
     WHEN((a.Has(LayerKind::ICE) || a.Has(LayerKind::BLOCK) || a.HasIvyPatch() || a.Has(LayerKind::GLASS)) && a.Has(LayerKind::HOURGLASS))},
    {"below a ladybug", IsBelowLadybug},
    {"tile", WHEN(a.HasTile() && IsAny(a))},
    {"tile over gold", WHEN(a.HasTile() && a.HasGold() && IsAny(a))},
    {"blocker over gold", WHEN(a.HasGold() && a.chip.HasAnyBlocker())},
    {"open piece", WHEN(a.Has(LayerKind::COLOR) && !a.chip.HasAnyBlocker())},
    {"open piece, no jam", WHEN(a.Has(LayerKind::COLOR) && !a.chip.HasAnyBlocker() && !a.HasJam())},
    {"blocker, no jam", WHEN(a.chip.HasAnyBlocker() && !a.HasJam())},
    {"blocker on jam", WHEN(a.chip.HasAnyBlocker() && a.HasJam())},
    {"bonus, no jam", WHEN(a.chip.IsBonus() && !a.HasJam())},
    EACH_LAYER(LAYER_FILTER)};
#undef WHEN
#undef LAYER_FILTER

static std::vector<std::vector<const PlaneTargetSelector::Filter*>> ParseGroups(std::string text) {
    if (!text.ends_with("any")) text += ";obstacle;EXTRA_MOVES|COLOR;any";
    std::vector<std::vector<const PlaneTargetSelector::Filter*>> groups(1);
    for (size_t at = 0;; ++at) {
        const size_t end = std::min(text.find_first_of("|;", at), text.size());
        const std::string name = text.substr(at, end - at);
        auto filter = std::ranges::find(filters, name, &PlaneTargetSelector::Filter::name);
        if (filter == std::end(filters)) throw InvalidOperationError("GoalTable.h: no layer or filter is named \"" + name + "\"");
        groups.back().push_back(filter);
        if (end == text.size()) return groups;
        if (text[end] == ';') groups.emplace_back();
        at = end;
    }
}

PlaneTargetSelector::PlaneTargetSelector(std::string_view text, ChipColor color, BonusType bonus)
    : desiredColor(color),
      desiredBonus(bonus) {
    const size_t slash = text.find('/');
    groups = ParseGroups(std::string(text.substr(0, slash)));
    if (slash != std::string_view::npos) groupsOffJam = ParseGroups(std::string(text.substr(slash + 1)));
}

static float ChanceOfBestGroup(const GameCore& core, PlaneActivateReason why, bool uberPlane) {
    if (uberPlane || core.LevelTasksProgress.IsOneRemain()) return 1;
    return why == PlaneActivateReason::Common ? 0.9f : why == PlaneActivateReason::PlaneFeatPlane ? 0.75f : 0.5f;
}

Chip* PlaneTargetSelector::GetPetardTarget(GameCore& core, Point startPos, const std::vector<Point>& excludes, PlaneActivateReason why,
                                           bool uberPlane) {
    auto& table = groupsOffJam.empty() || core.JamManager.JamExists(startPos) ? groups : groupsOffJam;
    auto find = [&](const Filter& filter) -> Chip* {
        auto candidates =
            core.Grid.GetChipsByFunc([&](const Chip& chip) { return filter.Accepts({core, chip, *this}) && !chip.Is(ChipState::FREEZED); });
        RandomUtils::Shuffle(candidates, core.Random);
        for (Chip* chip : candidates)
            if (!Contains(excludes, chip->Pos)) return chip;
        return nullptr;
    };
    std::vector<Group*> order; // pointers, so that the groups in `table` are shuffled, not copies
    for (auto& group : table) order.push_back(&group);
    if (!RandomUtils::GetBoolRandom(core.Random, ChanceOfBestGroup(core, why, uberPlane)))
        std::rotate(order.begin(), order.begin() + 1, order.end());
    for (auto* group : order) {
        RandomUtils::Shuffle(*group, core.Random);
        for (auto* filter : *group)
            if (Chip* chip = find(*filter); chip && chip->Pos != startPos) return chip;
    }
    EngineLog::Write(LogLevel::warning, "", "can't get target for petard: take last: ");
    // No filter has found a target. Tries the last filter of the last group again, and now accepts even a target at `startPos`.
    // For the jam goal, the last group is the one that was tried last; for other goals, it is the last one in `table`.
    return find(*(groupsOffJam.empty() ? table.back() : *order.back()).back());
}

void PlaneTargetSelector::AddTo(BoardHash& hash) const {
    for (auto* table : {&groups, &groupsOffJam})
        for (auto& group : *table)
            for (auto* filter : group) hash.Add(filter->name);
}
