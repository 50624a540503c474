#pragma once
#include <map>
#include "engine/draw/Image.h"
#include "engine/motion/Animator.h"
#include "expeditions/BlockMap.h"
#include "expeditions/ObstacleTilePref.h"
#include "expeditions/PlayerMovementCtl.h"

enum class TileKind { wall, building, obstacle, player };           // player: where the walk begins
ENUM_NAMES(TileKind, wall, building, obstacle, player)

// What a letter of the map stands for. Its picture stands on the lower edge of its tiles.
struct ExpeditionTile {
    std::string letter;
    TileKind kind = TileKind::obstacle;
    SpriteRef look;
    Vec2 size = {1, 1};                                 // in tiles, from its letter to the right and upwards
    int health = 1;
    float popupPivotY = 1;                              // how high its popup stands; 1: on its top
    std::string effect;                                 // what flies when it is cleared
    FIELDS(letter, kind, look, size, health, popupPivotY, effect)
    TilePos Size() const { return {static_cast<int>(size.x), static_cast<int>(size.y)}; }
};

// Colours of the developers' overlay: open, open but cluttered, unreachable, hidden.
struct GroundDebugTiles {
    Color green, yellow, red, black;
    FIELDS(green, yellow, red, black)
};

// An expedition's map, written in letters: `ground` below, `things` on it, rows from the top. It lies in the mist but for what
// can be reached from the start; each cleared obstacle opens more.
class GridCtl : public Component {
public:
    std::vector<std::string> ground, things;
    std::vector<ExpeditionTile> tiles;
    Optional<PlayerMovementCtl> player;                 // who explores it
    Optional<EventSystemListener> childListener;        // gets the taps that no obstacle takes
    Optional<SceneObject> mist;                         // copied over each block; its animation knows "state", a BlockState
    bool showDebugTiles = false;
    GroundDebugTiles groundDebugTiles;
    FIELDS(ground, things, tiles, player, childListener, mist, showDebugTiles, groundDebugTiles)

    void OnCreated() override;
    void OnStarted() override;
    void OnGui() override;
    void SetShowDebugTiles(bool show);
    const Block& GetBlock(TilePos block) const { return blocks[block]; }
    TilePos BlockCount() const { return math.blockMapSize; }
    bool IsOpenAt(Vec2 place) const;                    // in the world: ground that can be walked on
    void Walk(Vec2 place);                              // there goes who explores it: straight, up to the shore or the mist
    const ExpeditionTile* ObstacleAt(TilePos tile) const;
    std::vector<ObstacleTilePref*> Obstacles() const;
    void OnObstacleClick(ObstacleTilePref& obstacle);
    void ClearObstacle(TilePos tile);
    static int OrderAt(float y) { return 1000 - static_cast<int>(y * 10); }        // what stands lower stands in front

private:
    struct Placed {
        const ExpeditionTile* tile = nullptr;
        Ref<SpriteRenderer> picture;
    };
    const ExpeditionTile& TileOf(char letter) const;
    void MeasureGround();
    void ReadThings();
    void Place(TilePos cell, const ExpeditionTile& tile);
    void SpreadMist();
    void UpdateBlocks();
    void SetBlockState(TilePos block, BlockState state);
    void FillGroundDebugTiles();
    SpriteRenderer& DebugTile(TilePos cell);
    void Burst(const ExpeditionTile& obstacle, Vec2 place);

    BlockmapMath math;
    std::optional<BlockmapBusy> busy;
    Blockmap blocks;
    TilePos playerStartBP;
    std::map<TilePos, Placed> placed;                   // all things but the player
    std::map<TilePos, Ref<Animator>> mists;             // by block
    std::map<TilePos, Ref<SpriteRenderer>> debugTiles;
    Ref<ObstaclePopup> opened;
};
