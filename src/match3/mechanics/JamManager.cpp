#include "match3/mechanics/JamManager.h"
#include "match3/board/GameCore.h"
#include "match3/mechanics/TileManager.h"
#include "match3/pieces/Layers.h"

JamManager::JamManager(const LevelStructure& level) : jam(level.GetWidth(), level.GetHeight()) {
    for (int x = 0; x < level.GetWidth(); ++x)
        for (int y = 0; y < level.GetHeight(); ++y)
            if (level.HasJam(x, y)) CreateJam({x, y});
}
void JamManager::CreateJam(Point pos) {
    if (jam[pos]) throw InvalidOperationError("CreateJam error - already exists");
    jam[pos] = true;
    ++count;
}
void JamManager::CheatRemoveJam(Point pos) {
    jam[pos] = false;
    --count;
}
bool JamManager::HasChipThatCanSpreadJamOnHit(const Cell& cell) const {
    return JamExists(cell.Pos) && cell.Chip && cell.Chip->TopModel->CanSpredJamIfHit();
}
bool JamManager::CanCurrentMatchMakeSpeadJam(std::span<Cell* const> cells) const {
    return count > 0 && std::ranges::any_of(cells, [this](auto* cell) { return HasChipThatCanSpreadJamOnHit(*cell); });
}

bool CreateJam_LogicProcess::CheckPreconditions() {
    return core.Grid.GetCellSafe(pos) && !core.JamManager.JamExists(pos) && !core.TileManager.TunerTileExists(pos);
}
void CreateJam_LogicProcess::DoOnEnter() {
    core.PlaySound(BoardSound::jamExpansion);
    core.JamManager.CreateJam(pos);
    core.LevelTasksProgress.OnJamSpreaded();
}
void CreateJam_LogicProcess::Show(BoardViews& views) const { views.Show({.kind = Visual::Kind::jam, .to = pos, .delay = visualDelay}); }
