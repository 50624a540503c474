#pragma once
#include <vector>
#include "match3/board/Grid.h"

// The opening board. Which generator calls happen, and in which order, is part of the rules: a level replays from its seed.
namespace BoardBuilder {

void InitializeChips(GameCore& core);                       // drawn pieces, bags, then random ones that make no match yet
void InitReshuffleAndSingleMoveCreate(GameCore& core);      // there is a move

// Which cells pieces can reach from a spawn cell, walls, holes and teleports considered: for levels that start empty elsewhere.
PointGrid<bool> GetAccessibleCells(GameCore& core);

}

// Three cells in a line that recolouring can turn into a move: two stay, the third gets its piece from a neighbour.
class PossibleMatchTrinity {
public:
    PossibleMatchTrinity(GameCore& core, Point p1, Point p2, Point p3) : core(core), points{p1, p2, p3} {}
    bool CanCreatePossibleMatch();
    void DoCreatePossibleMatch();

private:
    Point FindNeighbour(Point static1, Point static2, Point swap) const;
    bool IsReplaceable(Point p) const;                      // a plain piece, uncovered
    bool CanSwap(Point p) const;
    void ReplaceChip(Point p, ChipColor color);
    ChipColor GetAnyOtherColor(ChipColor color) const;

    GameCore& core;
    Point points[3];
    Point static1, static2, swapPoint, neighbour;
};

// Rearranges the plain pieces until nothing matches and something can.
namespace ReshuffleHelper {
bool NeedReshuffle(GameCore& core);
std::vector<Chip*> GetChipsToShuffle(GameCore& core);
bool DoReshuffle(GameCore& core, std::vector<Chip*>& chips);       // up to 200 tries, pieces − 1 draws each
}
