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

// Why a cell is hit: passed with the hit to everything it touches, and never changed. Made by the functions below.
struct HitReason {
    HitReasonType Type;
    Point Target;                               // what the hit is aimed at; of a wave, its centre
    bool Jam = false;                           // it spreads jam into the cells that it clears
    float JamDelay = 0;                         // seconds until that is seen

    const Cell* MainCell = nullptr;             // of a match that makes a bonus: the pieces fly there
    bool makesBonus = false;
    float Distance = 0;                         // of a wave: from its centre to the hit cell, for walls
    Orientation Walls = Orientation::BOTH;      // that it can strike

    const HitReason* Original = nullptr;        // of a hit from the neighbour: what hit the neighbour
    Direction HitFromDir = Direction::DOWN;
    ChipColor Color = ChipColor::NONE;          // of the piece hit there

    const ChipModelBase* SwapPartner = nullptr; // of a bonus set off by a swap: the top layer it was swapped with
    bool IsSwapBonusActivate = false;           // a swap has set off a bonus other than a lightning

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

// Reasons live as long as the level.
namespace HitReasons {

// A match; one that makes a bonus says where (null: nowhere, its pieces are all covered).
const HitReason& Match(GameCore& core, HitReasonType type, Point target, bool needJam, std::span<Cell* const> cells,
                       bool makesBonus = false, const Cell* mainCell = nullptr);
const HitReason& Neighbour(GameCore& core, Point target, const HitReason& original, Direction from, ChipColor color);
const HitReason& Wave(GameCore& core, HitReasonType type, Point center, float distance, Orientation walls, bool jam = false);
const HitReason& Swap(GameCore& core, Point target, const ChipModelBase* partner, bool isBonus);
const HitReason& Plane(GameCore& core, Point target, bool jam);
// Taps, lightnings and what they make: jam comes along when it lies on the target.
const HitReason& FromJam(GameCore& core, HitReasonType type, Point target);
const HitReason& Plain(GameCore& core, HitReasonType type, Point target);

}
