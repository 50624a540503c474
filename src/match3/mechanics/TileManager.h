#pragma once
#include "match3/board/HitReason.h"
#include "match3/board/LevelStructure.h"
#include "match3/board/LogicProcess.h"

class BoardHash;

// A gold bar under the turf. In the code, the turf in one cell is called a tile. The gold bar is released when the last tile over
// it is removed.
struct UndertileObject {
    Point pos;
    int Width = 0, Height = 0;
    bool isReleased = false;
};

class TileManager {
public:
    explicit TileManager(const LevelStructure& level);
    bool TunerTileExists(Point pos) const { return tiles.Get(pos) > 0; }
    int GetTileLevel(Point pos) const { return tiles.Get(pos); }
    int LowerTile(Point pos) { return --tiles[pos]; }
    UndertileObject* GetUndertileSafe(Point pos);         // null if there is none, or if it is released
    bool IsReleased(const UndertileObject& object) const; // true if no tile covers it any more
    int GetTilesAmountForLevelTask() const;
    int GetGoldbarAmountForLevelTask() const { return static_cast<int>(std::ranges::count(objects, false, &UndertileObject::isReleased)); }
    const std::vector<UndertileObject>& Undertiles() const { return objects; }
    void AddTo(BoardHash& hash) const;

private:
    PointGrid<int> tiles, objectAt; // tiles: hits left; objectAt: index in `objects` + 1
    std::vector<UndertileObject> objects;
};

struct HitTunerTile_LogicProcess : LogicProcessTimedBase {
    HitTunerTile_LogicProcess(GameCore& core, Point pos);
    bool CheckPreconditions() override;
    void DoOnEnter() override;
    void Show(BoardViews& views) const override;
    const Point pos;
};

struct DestroyUndertileObject_LogicProcess : ImmidiateProcessBase {
    DestroyUndertileObject_LogicProcess(GameCore& core, UndertileObject& object) : ImmidiateProcessBase(core), object(object) {}
    void DoOnEnter() override;
    void Show(BoardViews& views) const override;
    UndertileObject& object;
};
