#pragma once
#include "engine/SplitMix.h"
#include "match3/board/GameCore.h"

// Cheats that change the board during a level. Developers use them through a panel and through keys, and tests run random ones.
// The drawn board updates itself. Missing and empty cells stay as they are.
//
//     Match3CheatHelper(core).CheatCreateBonusBomb(core.InputManager.SelectedChip());
class Match3CheatHelper {
public:
    explicit Match3CheatHelper(GameCore& core) : core(core) {}

    // ---- replace a piece; the old one counts for no hit, match or goal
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

    // ---- add a layer to the piece, unless it has one of that kind
    void CheatAddBlockModelOnTop(Point point) { AddOnTop(point, LayerKind::BLOCK, 2); }
    void CheatAddIceModelOnTop(Point point) { AddOnTop(point, LayerKind::ICE, 1); }
    void CheatAddGlassModelOnTop(Point point) { AddOnTop(point, LayerKind::GLASS, 1); }

    // ---- add jam or ivy to the ground, or remove it if it is there already
    void CheatCreateTunerJam(Point gridPos);
    void CheatCreateTunerIvy(Point gridPos);

    void AtRandom(SplitMix& random); // runs a random one of these cheats, in any cell
    void CheatReshuffle();
    void CheatLeaveOneOfEachGoal();
    void Settle(); // lets the board come to rest as after a move

    // Returns the colour after the piece's own colour if the piece's top layer is of this kind, otherwise the first colour.
    ChipColor GetNextColorOf(LayerKind kind, Point pos) const;

private:
    void Replace(Point pos, LayerKind kind, const LayerArgs& args = {});
    void AddOnTop(Point pos, LayerKind kind, int level);
    GameCore& core;
};
