#include "match3/mechanics/Hourglasses.h"
#include "match3/board/BoardHash.h"
#include "match3/board/GameCore.h"
#include "match3/moves/DestroyProcesses.h"

LAYER_CLASS(ChipModelHourGlass)

void ChipModelHourGlass::OnChangedPosition() { Core().HourglassManager.SetNeedCheckFlag(); }
void ChipModelHourGlass::OnBecameTopModel() { Core().HourglassManager.SetNeedCheckFlag(); }

bool HourglassManager::IsExit(Point pos) const {
    return level.HourGlassExits && core.Grid.IsInGridBounds(pos.X, pos.Y) &&
           (*level.HourGlassExits)[static_cast<size_t>(pos.X)][static_cast<size_t>(pos.Y)];
}
void HourglassManager::CheckExits() {
    if (!std::exchange(needCheck, false)) return;
    for (auto* chip : core.Grid.GetChipsByFunc([this](const Chip& chip) { return chip.TopIs(LayerKind::HOURGLASS) && IsExit(chip.Pos); }))
        if (chip->IsIdle()) core.Start<DestroyChipModel_LogicProcess>(*chip->TopModel);
        else needCheck = true; // tries again, for example until the splinters of its box are gone
}
void HourglassManager::AddTo(BoardHash& hash) const { hash.Add(needCheck); }
