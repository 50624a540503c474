#include "match3/pieces/LogicFactory.h"
#include "match3/board/GameCore.h"

namespace LogicFactory {

ChipModelBase& MakeModel(Chip& chip, LayerKind kind, const LayerArgs& args) {
    const LayerRow& row = RowOf(kind);
    return row.make(chip, row, args);
}
ChipModelBase& AddModel(Chip& chip, LayerKind kind, const LayerArgs& args) {
    ChipModelBase& model = MakeModel(chip, kind, args);
    chip.AddModel(model);
    return model;
}
int LevelOf(const ChipTypeStruct& type) {
    return type.Type == "SPIDERWEB_METAL_1_TYPE" ? 1 : type.Type == "SPIDERWEB_METAL_2_TYPE" ? 2 : type.Level;
}
Chip& CreateChip(GameCore& core, Point pos, LayerKind kind, const LayerArgs& args) {
    Chip& chip = core.Memory.Make<Chip>(core, pos);
    AddModel(chip, kind, args);
    return chip;
}
Chip& CreateBonusChip(GameCore& core, Point pos, BonusType type, bool endLvl, bool uberPlane) {
    const LayerRow* row = FindPiece(EnumName(type));
    if (!row) throw InvalidOperationError("GetNewChipBonus! Unkown bonus type: " + EnumName(type));
    core.PlaySound(endLvl ? BoardSound::createBonusEndLvl : BoardSound::createBonus);
    return CreateChip(core, pos, row->kind, {.uberPlane = uberPlane});
}

}
