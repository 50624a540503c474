#include "match3/board/BoardText.h"
#include "match3/board/GameCore.h"
#include "match3/levelfiles/LevelText.h"
#include "match3/mechanics/BoxesStonesChains.h"
#include "match3/mechanics/WaterManager.h"

static std::string LayerText(const ChipModelBase& layer, bool isBottom) {
    auto letter = [](ChipColor color) { return std::string(1, LevelText::colorLetters[static_cast<size_t>(color)]); };
    if (layer.Kind() == LayerKind::COLOR) return letter(layer.GetColor());
    if (layer.Kind() == LayerKind::METAL_WEB) return layer.GetLevel() == 1 ? "SPIDERWEB_METAL_1_TYPE" : "SPIDERWEB_METAL_2_TYPE";
    std::string text(isBottom && !layer.row.piece.empty() ? layer.row.piece : layer.row.cover.empty() ? layer.row.piece : layer.row.cover);
    if (const int level = layer.GetLevel()) text += std::to_string(level);
    if (layer.Kind() == LayerKind::BLOCK && static_cast<const ChipModelBlock&>(layer).Mirror) text += "m";
    const ChipColor color = layer.Kind() == LayerKind::BOX ? static_cast<const ChipModelBox&>(layer).BoxColor : layer.GetColor();
    if (color != ChipColor::NONE) text += ":" + letter(color);
    return text;
}

std::string BoardText::Of(const Chip& chip) {
    std::string text;
    for (auto* layer : chip.Models) text += (text.empty() ? "" : "+") + LayerText(*layer, text.empty());
    return text;
}
std::string BoardText::Of(const GameCore& core) {
    std::string text;
    for (int y = 0; y < core.Grid.Height; ++y)
        for (int x = 0; x < core.Grid.Width; ++x) {
            const Cell* cell = core.Grid.GetCellSafe(x, y);
            text += cell ? cell->Chip ? Of(*cell->Chip) : "." : core.WaterManager.WaterExists({x, y}) ? "~" : "#";
            text += x + 1 < core.Grid.Width ? ' ' : '\n';
        }
    return text;
}
