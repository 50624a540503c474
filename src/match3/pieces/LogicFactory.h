#pragma once
#include "match3/board/LevelStructure.h"
#include "match3/pieces/Layers.h"

// Creates layers, and pieces that consist of one layer.
namespace LogicFactory {

ChipModelBase& MakeModel(Chip& chip, LayerKind kind, const LayerArgs& args = {}); // not added to the piece yet
ChipModelBase& AddModel(Chip& chip, LayerKind kind, const LayerArgs& args = {});  // puts the new layer on top
// Returns type.Level, or for metal webs the number in type.Type.
int LevelOf(const ChipTypeStruct& type);

// The new piece isn't in a cell yet: the caller puts it there.
Chip& CreateChip(GameCore& core, Point pos, LayerKind kind, const LayerArgs& args = {});
Chip& CreateBonusChip(GameCore& core, Point pos, BonusType type, bool endLvl = false, bool uberPlane = false); // also plays its sound

}
