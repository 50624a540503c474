#pragma once
#include <span>
#include <vector>
#include "match3/board/Point.h"

class Cell;
class ChipModelBase;
class GameCore;

// clang-format off
enum class HitReasonType {
    Match3, Match2x2, Match4l, Match5l, MatchCross, Neighbour, LineExplodeWave, BombExplodeWave, UseHammerBombExplodeWave, SwapActivate,
    DoubleClick, Lightning, LightningFtBonusAutoGenerateAutoHit, HitReasonPlane, HitReasonLightningActivate, TrickHammer, TrickPick,
    TrickHand, Flower, TwoLightnings, EndLevel
};
// clang-format on

// Why a cell is hit. It is passed on to everything that the hit affects, and never changes. The functions below create it.
struct HitReason {
    HitReasonType Type;
    Point Target;       // the cell that is hit; for waves, rainbows and rockets, where they start
    bool Jam = false;   // the hit spreads jam into the cells that it clears
    float JamDelay = 0; // seconds until the jam becomes visible

    const Cell* MainCell = nullptr; // if a match makes a bonus, the cell in which the bonus appears
    bool makesBonus = false;
    float Distance = 0;                    // from a wave's centre to the hit cell; decides which walls the wave hits
    Orientation Walls = Orientation::BOTH; // which walls the wave can hit

    const HitReason* Original = nullptr; // if a neighbouring cell has passed on its hit, the reason of that hit
    Direction HitFromDir = Direction::DOWN;
    ChipColor Color = ChipColor::NONE; // colour of the neighbour's piece that was hit

    const ChipModelBase* SwapPartner = nullptr; // if a swap has triggered a bonus, the other piece's top layer
    bool IsSwapBonusActivate = false;           // a swap has triggered a bonus other than a rainbow

    bool IsMatch() const { return Type <= HitReasonType::MatchCross; }
    bool IsMatchMerger() const { return makesBonus; }
    bool IsWave() const {
        return Type == HitReasonType::LineExplodeWave || Type == HitReasonType::BombExplodeWave ||
               Type == HitReasonType::UseHammerBombExplodeWave || Type == HitReasonType::TwoLightnings;
    }
    bool CanHitNeighboursOfTarget() const { return IsMatch() || Type == HitReasonType::Lightning; }
    bool IsByBonus() const {
        return Type == HitReasonType::LineExplodeWave || Type == HitReasonType::BombExplodeWave || Type == HitReasonType::Lightning ||
               Type == HitReasonType::LightningFtBonusAutoGenerateAutoHit || Type == HitReasonType::HitReasonPlane ||
               Type == HitReasonType::TwoLightnings;
    }
};

// Hit reasons live as long as the level.
namespace HitReasons {

// `makesBonus`: the match has the right shape for a bonus. `mainCell`: the cell in which the bonus appears; null if it can't
// appear, because all pieces of the match are covered.
const HitReason& Match(GameCore& core, HitReasonType type, Point target, bool needJam, std::span<Cell* const> cells,
                       bool makesBonus = false, const Cell* mainCell = nullptr);
const HitReason& Neighbour(GameCore& core, Point target, const HitReason& original, Direction from, ChipColor color);
const HitReason& Wave(GameCore& core, HitReasonType type, Point center, float distance, Orientation walls, bool jam = false);
const HitReason& Swap(GameCore& core, Point target, const ChipModelBase* partner, bool isBonus);
const HitReason& Plane(GameCore& core, Point target, bool jam);
// For taps, rainbows and the bonuses that rainbows create. The hit spreads jam if there is jam at `target`, which is the tapped
// cell or the cell of the rainbow.
const HitReason& FromJam(GameCore& core, HitReasonType type, Point target);
const HitReason& Plain(GameCore& core, HitReasonType type, Point target);

}
