#include "match3/pieces/LayerRow.h"
#include <utility>

using namespace Trait;

// LAYER_CLASS defines these functions, in the source file of each class.
#define LAYER_MAKER(kind, Class, ...) ChipModelBase& Make##Class(Chip& chip, const LayerRow& row, const LayerArgs& args);
EACH_LAYER(LAYER_MAKER)

// Completes a row of LayerTable.h. In levels, a bonus has the name of its LayerKind. A layer with a colour of its own is a piece
// for the game, but levels store it as a cover on a coloured piece. So its name is moved from `cover` to `piece`.
static constexpr LayerRow MakeRow(LayerRow row) {
    auto name = [](std::string_view member) { return member.substr(0, member.find(' ')); }; // "ICE = 20" → "ICE"
    row.piece = name(row.piece);
    row.cover = name(row.cover);
    row.bonus = EnumValue<BonusType>(row.name).value_or(BonusType::NONE);
    if (row.bonus != BonusType::NONE) row.piece = row.name;
    if (row.IsColoured()) row.piece = std::exchange(row.cover, {});
    return row;
}
#define LAYER_ROW(kind, Class, piece, cover, levels, traits, removed, lowered)                                                             \
    MakeRow(                                                                                                                               \
        {LayerKind::kind, #kind, #piece, #cover, levels, traits, BoardSound::removed, BoardSound::lowered, BonusType::NONE, Make##Class}),
static constexpr LayerRow rows[] = {EACH_LAYER(LAYER_ROW)};

const LayerRow& RowOf(LayerKind kind) { return rows[static_cast<size_t>(kind)]; }

const LayerRow* FindPiece(std::string_view name) {
    if (name == "SPIDERWEB_METAL_2_TYPE") name = "SPIDERWEB_METAL_1_TYPE"; // a thicker web, but the same layer
    for (auto& row : rows)
        if (!name.empty() && row.piece == name) return &row;
    return nullptr;
}
const LayerRow* FindCover(std::string_view name) {
    for (auto& row : rows)
        if (!name.empty() && row.cover == name) return &row;
    return nullptr;
}
