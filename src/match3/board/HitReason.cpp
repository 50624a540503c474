#include "match3/board/HitReason.h"
#include "match3/board/BoardConstants.h"
#include "match3/board/GameCore.h"
#include "match3/mechanics/JamManager.h"

// A match spreads jam from the cells that already have it. Returns the delay, in seconds, before the jam appears on `target`: 0
// beside such a cell, and longer the further away the nearest one is.
static float JamDelay(GameCore& core, Point target, std::span<Cell* const> cells) {
    float nearest = -1;
    for (auto* cell : cells) {
        if (!core.JamManager.HasChipThatCanSpreadJamOnHit(*cell)) continue;
        float distance = Point::Distance(target, cell->Pos);
        if (nearest < 0 || distance < nearest) nearest = distance;
    }
    return std::max(0.f, (nearest - 1) * Constants::JamVisualAppearDelay);
}

namespace HitReasons {

static HitReason& Make(GameCore& core, HitReasonType type, Point target, bool jam) {
    return core.Memory.Make<HitReason>(HitReason{.Type = type, .Target = target, .Jam = jam});
}
const HitReason& Match(GameCore& core, HitReasonType type, Point target, bool needJam, std::span<Cell* const> cells, bool makesBonus,
                       const Cell* mainCell) {
    HitReason& reason = Make(core, type, target, needJam);
    if (needJam) reason.JamDelay = JamDelay(core, target, cells);
    reason.makesBonus = makesBonus;
    reason.MainCell = mainCell;
    return reason;
}
const HitReason& Neighbour(GameCore& core, Point target, const HitReason& original, Direction from, ChipColor color) {
    HitReason& reason = Make(core, HitReasonType::Neighbour, target, false);
    reason.Original = &original;
    reason.HitFromDir = from;
    reason.Color = color;
    return reason;
}
const HitReason& Wave(GameCore& core, HitReasonType type, Point center, float distance, Orientation walls, bool jam) {
    HitReason& reason = Make(core, type, center, jam || core.JamManager.JamExists(center));
    reason.Distance = distance;
    reason.Walls = walls;
    return reason;
}
const HitReason& Swap(GameCore& core, Point target, const ChipModelBase* partner, bool isBonus) {
    HitReason& reason = Make(core, HitReasonType::SwapActivate, target, core.JamManager.JamExists(target));
    reason.SwapPartner = partner;
    reason.IsSwapBonusActivate = isBonus;
    return reason;
}
const HitReason& Plane(GameCore& core, Point target, bool jam) { return Make(core, HitReasonType::HitReasonPlane, target, jam); }
const HitReason& FromJam(GameCore& core, HitReasonType type, Point target) {
    return Make(core, type, target, core.JamManager.JamExists(target));
}
const HitReason& Plain(GameCore& core, HitReasonType type, Point target) { return Make(core, type, target, false); }

}
