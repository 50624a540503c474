#pragma once
#include <map>
#include "engine/draw/Image.h"
#include "engine/ui/Pointer.h"
#include "expeditions/BlockMap.h"
#include "ui/screens/BasePopup.h"
#include "ui/screens/Templates.h"
#include "ui/widgets/Btn.h"

enum class TileKind { ground, wall, building, obstacle, player };
ENUM_NAMES(TileKind, ground, wall, building, obstacle, player)

// What a letter of the map stands for.
struct ExpeditionTile {
    std::string letter;
    TileKind kind = TileKind::ground;
    SpriteRef look;
    Color color;
    Vec2 size = {1, 1};                                 // in tiles, from its letter to the right and upwards
    float scale = 1;
    bool stands = false;                                // its picture touches the ground with its pivot; else it lies in the middle
    int health = 1;
    float popupPivotY = 1;
    FIELDS(letter, kind, look, color, size, scale, stands, health, popupPivotY)
    TilePos Size() const { return {static_cast<int>(size.x), static_cast<int>(size.y)}; }
};

class GridCtl;

// An obstacle on the map. The first tap shows how firmly it stands, the second clears it.
class ObstacleTilePref : public Component, public PointerClickHandler {
public:
    const ExpeditionTile* tile = nullptr;
    TilePos position;
    bool interactable = false;                          // its block is open
    Ref<GridCtl> grid;
    void OnPointerClick(PointerEvent& event) override;
    Vec2 Top() const;                                   // in the world: there its popup stands
};

class ObstaclePopup : public BasePopup {
public:
    static constexpr UseTemplate useTemplate{"ObstaclePopup"};
    Ref<RectTransform> popup;                           // stands on the obstacle
    Ref<Btn> clickablePopup;
    Ref<Label> text;                                    // its health
    FIELDS(popup, clickablePopup, text)
    Ref<ObstacleTilePref> tilePref;
    ObstaclePopup& InitAndShow(ObstacleTilePref& obstacle);
};

// The way of the one who explores. She slows down as she arrives.
class PlayerMovementCtl : public Component {
public:
    float movementSpeed = 1;                            // units in a second
    FIELDS(movementSpeed)
    void SetMoveTo(Vec2 point) { moveTo = point; }
    void OnUpdate() override;

private:
    std::optional<Vec2> moveTo;
};

// An expedition's map, written in letters: `ground` below, `things` on it, rows from the top. It lies in the mist but for what
// can be reached from the start; each cleared obstacle opens more.
class GridCtl : public Component {
public:
    std::vector<std::string> ground, things;
    std::vector<ExpeditionTile> tiles;
    FIELDS(ground, things, tiles)

    void OnCreated() override;
    const Block& GetBlock(TilePos block) const { return blocks[block]; }
    TilePos BlockCount() const { return math.blockMapSize; }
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
    static std::map<TilePos, char> Read(const std::vector<std::string>& rows);
    SpriteRenderer& Draw(TilePos cell, const ExpeditionTile& tile, int order);
    void PlacePlayer(TilePos cell, const ExpeditionTile& tile);
    void UpdateBlocks();
    void ShowBlock(TilePos block);

    BlockmapMath math;
    std::optional<BlockmapBusy> busy;
    Blockmap blocks;
    TilePos playerStartBP;
    std::map<TilePos, Placed> placed;                      // all things but the player
    Ref<PlayerMovementCtl> player;
    Ref<ObstaclePopup> opened;
};

// What is to be cleared: the obstacle of one place, or some of a kind. Checked as the map is set up.
struct QuestTask {
    std::optional<Vec2> at;
    std::string tile;                                   // its letter
    int amount = 0;
    FIELDS(at, tile, amount)
};
class Quest : public Component {
public:
    std::vector<QuestTask> tasks;
    FIELDS(tasks)
    void Validate(const GridCtl& grid) const;
};
