#include "match3/board/LayerTable.h"
#include "match3/board/GameCore.h"
#include "match3/board/LogicFactory.h"
#include "match3/mechanics/Birds.h"
#include "match3/mechanics/BoxesStonesChains.h"
#include "match3/mechanics/FlowersAndMoves.h"
#include "match3/mechanics/FoxRoad.h"
#include "match3/mechanics/Hourglasses.h"
#include "match3/mechanics/IceAndGround.h"
#include "match3/mechanics/Ivy.h"
#include "match3/mechanics/Jar.h"
#include "match3/mechanics/Locks.h"
#include "match3/mechanics/SpiderWebs.h"
#include "match3/mechanics/Surprize.h"
#include "match3/moves/BonusLayers.h"

using namespace Answer;

static constexpr BonusType BonusNamed(std::string_view name) { return EnumValue<BonusType>(name).value_or(BonusType::NONE); }

#define LAYER_ROW(kind, Class, piece, cover, answers, removed, lowered)                                                     \
    {LayerKind::kind, #kind, piece, cover, answers, BoardSound::removed, BoardSound::lowered, BonusNamed(piece),                      \
     [](Chip& chip, const LayerRow& row, const LayerArgs& args) -> ChipModelBase& { return chip.core.Memory.Make<Class>(chip, row, args); }},
static const LayerRow rows[] = {EACH_LAYER(LAYER_ROW)};

const LayerRow& RowOf(LayerKind kind) { return rows[static_cast<size_t>(kind)]; }

const LayerRow* FindPiece(std::string_view name) {
    if (name == "SPIDERWEB_METAL_2_TYPE") name = "SPIDERWEB_METAL_1_TYPE";         // the same web, thicker
    for (auto& row : rows)
        if (!name.empty() && row.piece == name) return &row;
    return nullptr;
}
const LayerRow* FindCover(std::string_view name) {
    for (auto& row : rows)
        if (!name.empty() && row.cover == name) return &row;
    return nullptr;
}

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
