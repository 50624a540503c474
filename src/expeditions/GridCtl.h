#pragma once
#include <map>
#include "engine/draw/Image.h"
#include "engine/motion/Animator.h"
#include "expeditions/BlockMap.h"
#include "expeditions/ObstacleTilePref.h"
#include "expeditions/PlayerMovementCtl.h"

enum class TileKind { wall, building, obstacle, player }; // player: the explorer's starting point
ENUM_NAMES(TileKind, wall, building, obstacle, player)

// A kind of thing on the map, written there as one letter. Its picture is placed at the lower edge of its tiles.
struct ExpeditionTile {
    std::string letter;
    TileKind kind = TileKind::obstacle;
    SpriteRef look;
    Vec2 size = {1, 1}; // in tiles; the thing extends to the right and upwards from its letter
    int health = 1;
    float popupPivotY = 1; // height of its popup; 1: at the top of the picture, 0: half a tile lower
    std::string effect;    // particle effect played when the obstacle is cleared
    FIELDS(letter, kind, look, size, health, popupPivotY, effect)
    TilePos Size() const { return {static_cast<int>(size.x), static_cast<int>(size.y)}; }
};

// Colours of the map's blocks in the developers' overlay: open, open but with a wall or an obstacle in it, unreachable, hidden.
struct GroundDebugTiles {
    Color green, yellow, red, black;
    FIELDS(green, yellow, red, black)
};

// The map of an expedition, written in letters: `ground`, and the `things` on it, each with the top row first. Mist covers everything that
// can't be reached from the start; each cleared obstacle uncovers more.
class GridCtl : public Component {
public:
    std::vector<std::string> ground, things;
    std::vector<ExpeditionTile> tiles;
    Optional<PlayerMovementCtl> player;          // the explorer
    Optional<EventSystemListener> childListener; // receives the taps that no obstacle handles
    Optional<SceneObject> mist;                  // copied onto each block; its Animator has an integer "state", a BlockState
    bool showDebugTiles = false;
    GroundDebugTiles groundDebugTiles;
    FIELDS(ground, things, tiles, player, childListener, mist, showDebugTiles, groundDebugTiles)

    void OnCreated() override;
    void OnStarted() override;
    void OnGui() override;
    void SetShowDebugTiles(bool show);
    const Block& GetBlock(TilePos block) const { return blocks[block]; }
    TilePos BlockCount() const { return math.blockMapSize; }
    bool IsOpenAt(Vec2 place) const; // whether the explorer can walk on this place, in world coordinates
    void Walk(Vec2 place);           // walks straight towards `place`, up to the shore or the mist
    const ExpeditionTile* ObstacleAt(TilePos tile) const;
    std::vector<ObstacleTilePref*> Obstacles() const;
    void OnObstacleClick(ObstacleTilePref& obstacle);
    void ClearObstacle(TilePos tile);
    static int OrderAt(float y) { return 1000 - static_cast<int>(y * 10); } // things further down the map are drawn in front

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
    std::map<TilePos, Placed> placed;       // all things except the player
    std::map<TilePos, Ref<Animator>> mists; // the clouds, by block
    std::map<TilePos, Ref<SpriteRenderer>> debugTiles;
    Ref<ObstaclePopup> opened;
};
