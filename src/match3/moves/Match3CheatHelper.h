#pragma once
#include "engine/SplitMix.h"
#include "match3/board/GameCore.h"

// What developers do to a running board: by the panel over it, by keys, and at random in tests. The drawn board follows by
// itself. A cell that isn't there, or is empty, stays as it is.
//
//     Match3CheatHelper(core).CheatCreateBonusBomb(core.InputManager.SelectedChip());
class Match3CheatHelper {
public:
    explicit Match3CheatHelper(GameCore& core) : core(core) {}

    // ---- another piece. The old one goes without a hit, a match or a goal.
    void CheatCreateBonusBomb(Point gridPos) { Replace(gridPos, LayerKind::BOMB); }
    void CheatCreateBonusBombBig(Point gridPos) { Replace(gridPos, LayerKind::BIG_BOMB); }
    void CheatCreateBonusLineH(Point gridPos) { Replace(gridPos, LayerKind::LINE_H); }
    void CheatCreateBonusLineV(Point gridPos) { Replace(gridPos, LayerKind::LINE_V); }
    void CheatCreateBonusLightning(Point gridPos) { Replace(gridPos, LayerKind::LIGHTNING); }
    void CheatCreateBonusPlane(Point gridPos) { Replace(gridPos, LayerKind::PLANE); }
    void CheatCreateChip(ChipColor color, Point gridPos) { Replace(gridPos, LayerKind::COLOR, {.color = color}); }
    void CheatCreateNextColorNormalChip(Point gridPos) { CheatCreateChip(GetNextColorOf(LayerKind::COLOR, gridPos), gridPos); }
    void CheatCreatArrow(Point gridPos) { Replace(gridPos, LayerKind::ARROW, {.color = GetNextColorOf(LayerKind::ARROW, gridPos)}); }
    void CheatCreateBlackChip(Point gridPos) { Replace(gridPos, LayerKind::BLACK, {.level = 5}); }
    void CheatCreateStoneChip(Point gridPos) { Replace(gridPos, LayerKind::STONE, {.level = 5}); }
    void CheatCreateCogwheelChip(Point gridPos) { Replace(gridPos, LayerKind::COGWHEEL, {.level = 5}); }
    void CheatCreateSpiderWeb(Point gridPos) { Replace(gridPos, LayerKind::SIMPLE_WEB); }
    void CheatCreateMetalSpiderWeb(Point gridPos) { Replace(gridPos, LayerKind::METAL_WEB, {.level = 2}); }
    void CheatCreateSpider(Point gridPos) { Replace(gridPos, LayerKind::SPIDER); }
    void CheatCreateHourGlass(Point gridPos) { Replace(gridPos, LayerKind::HOURGLASS); }
    void CheatCreateAddMoves(Point gridPos) { Replace(gridPos, LayerKind::EXTRA_MOVES, {.level = 3}); }

    // ---- one more layer on the piece, unless it has one of that kind
    void CheatAddBlockModelOnTop(Point point) { AddOnTop(point, LayerKind::BLOCK, 2); }
    void CheatAddIceModelOnTop(Point point) { AddOnTop(point, LayerKind::ICE, 1); }
    void CheatAddGlassModelOnTop(Point point) { AddOnTop(point, LayerKind::GLASS, 1); }

    // ---- the ground: there, or gone again
    void CheatCreateTunerJam(Point gridPos);
    void CheatCreateTunerIvy(Point gridPos);

    void AtRandom(SplitMix& random);                        // one of all these, anywhere
    void CheatReshuffle();
    void CheatLeaveOneOfEachGoal();
    void Settle();                                          // the board comes to rest as after a move

    // The colour that follows the piece's own, if its top layer is of this kind; else the first colour.
    ChipColor GetNextColorOf(LayerKind kind, Point pos) const;

private:
    void Replace(Point pos, LayerKind kind, const LayerArgs& args = {});
    void AddOnTop(Point pos, LayerKind kind, int level);
    GameCore& core;
};
