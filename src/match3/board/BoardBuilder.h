#pragma once
#include <vector>
#include "match3/board/Grid.h"

// Builds the opening board. The random draws and their order are part of the rules: a level can be replayed from its seed.
namespace BoardBuilder {

// Fills the board: first with the designer's pieces, then with sacks of random colours, then with random pieces. Random colours
// are chosen so that they make no match.
void InitializeChips(GameCore& core);
void InitReshuffleAndSingleMoveCreate(GameCore& core); // makes sure that the player has a possible move

// Returns the cells that pieces can reach from a spawn cell, considering walls, holes and teleports. Used for levels in which the
// other cells start empty, unless the designer has filled them (LevelStructure::CreateEmpty).
PointGrid<bool> GetAccessibleCells(GameCore& core);

}

// Three cells in a line, which can be recoloured to create a possible move: two of them and a neighbour of the third get the same
// colour, so that swapping the neighbour into the line makes a match.
class PossibleMatchTrinity {
public:
    PossibleMatchTrinity(GameCore& core, Point p1, Point p2, Point p3) : core(core), points{p1, p2, p3} {}
    bool CanCreatePossibleMatch();
    void DoCreatePossibleMatch();

private:
    Point FindNeighbour(Point static1, Point static2, Point swap) const;
    bool IsReplaceable(Point p) const; // a plain piece without a cover
    bool CanSwap(Point p) const;
    void ReplaceChip(Point p, ChipColor color);
    ChipColor GetAnyOtherColor(ChipColor color) const;

    GameCore& core;
    Point points[3];
    Point static1, static2, swapPoint, neighbour;
};

// Rearranges the plain pieces until there is no match, but at least one possible move.
namespace ReshuffleHelper {
bool NeedReshuffle(GameCore& core);
std::vector<Chip*> GetChipsToShuffle(GameCore& core);
bool DoReshuffle(GameCore& core, std::vector<Chip*>& chips); // up to 200 attempts, each with (pieces − 1) random draws
}
