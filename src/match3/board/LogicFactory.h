#pragma once
#include "match3/board/Layers.h"
#include "match3/board/LevelStructure.h"

// The one place where pieces and layers are made.
namespace LogicFactory {

ChipModelBase& MakeModel(Chip& chip, LayerKind kind, const LayerArgs& args = {});      // not yet added
ChipModelBase& AddModel(Chip& chip, LayerKind kind, const LayerArgs& args = {});       // on top
int LevelOf(const ChipTypeStruct& type);                                               // a metal web has it in its name

// In no cell yet: the caller puts it where it belongs.
Chip& CreateChip(GameCore& core, Point pos, LayerKind kind, const LayerArgs& args = {});
Chip& CreateBonusChip(GameCore& core, Point pos, BonusType type, bool endLvl = false, bool uberPlane = false);     // with its sound

}
