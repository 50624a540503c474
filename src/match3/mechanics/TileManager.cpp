#include "match3/mechanics/TileManager.h"
#include "match3/board/BoardHash.h"
#include "match3/board/GameCore.h"

TileManager::TileManager(const LevelStructure& level)
    : tiles(level.GetWidth(), level.GetHeight()),
      objectAt(level.GetWidth(), level.GetHeight()) {
    for (int x = 0; x < level.GetWidth(); ++x)
        for (int y = 0; y < level.GetHeight(); ++y) {
            tiles[{x, y}] = std::max(level.GetTunerTile(x, y), 0);
            auto gold = level.GetUndertileObjectData(x, y);
            if (!gold) continue;
            objects.push_back({{x, y}, gold->Width, gold->Height});
            for (int i = x; i < x + gold->Width; ++i)
                for (int j = y; j < y + gold->Height; ++j) objectAt[{i, j}] = static_cast<int>(objects.size());
        }
}
UndertileObject* TileManager::GetUndertileSafe(Point pos) {
    const int index = objectAt.Get(pos);
    if (!index || objects[static_cast<size_t>(index) - 1].isReleased) return nullptr;
    return &objects[static_cast<size_t>(index) - 1];
}
bool TileManager::IsReleased(const UndertileObject& object) const {
    for (int x = 0; x < object.Width; ++x)
        for (int y = 0; y < object.Height; ++y)
            if (TunerTileExists(object.pos + Point(x, y))) return false;
    return true;
}
int TileManager::GetTilesAmountForLevelTask() const {
    int sum = 0;
    for (int x = 0; x < tiles.Width(); ++x)
        for (int y = 0; y < tiles.Height(); ++y) sum += tiles[{x, y}];
    return sum;
}
void TileManager::AddTo(BoardHash& hash) const {
    for (int x = 0; x < tiles.Width(); ++x)
        for (int y = 0; y < tiles.Height(); ++y) hash.Add(tiles[{x, y}]);
    for (auto& object : objects) hash.Add(object.isReleased);
}

HitTunerTile_LogicProcess::HitTunerTile_LogicProcess(GameCore& core, Point pos)
    : LogicProcessTimedBase(core, Constants::Timing_HitTunerTileProcess),
      pos(pos) {}
bool HitTunerTile_LogicProcess::CheckPreconditions() { return core.TileManager.TunerTileExists(pos); }
void HitTunerTile_LogicProcess::DoOnEnter() {
    core.LevelTasksProgress.OnTileHit();
    core.PlaySound(BoardSound::breakGroundGrass);
    if (core.TileManager.LowerTile(pos) > 0) return;
    if (auto* gold = core.TileManager.GetUndertileSafe(pos); gold && core.TileManager.IsReleased(*gold))
        core.Start<DestroyUndertileObject_LogicProcess>(*gold);
}
void HitTunerTile_LogicProcess::Show(BoardViews& views) const { views.Show({.kind = Visual::Kind::tile, .to = pos}); }

void DestroyUndertileObject_LogicProcess::DoOnEnter() {
    object.isReleased = true;
    core.LevelTasksProgress.OnUndertileDestroyed(object);
}
void DestroyUndertileObject_LogicProcess::Show(BoardViews& views) const {
    const Point last = object.pos + Point(object.Width - 1, object.Height - 1);
    views.Show({.kind = Visual::Kind::undertile, .from = object.pos, .to = last});
}
