#pragma once
#include "level/view/Looks.h"
#include "level/view/Match3Utils.h"
#include "level/view/ResourceManager.h"
#include "match3/board/GameCore.h"

// Draws everything on the board that doesn't move: cells and their border, water, roads, walls and marks, and the ground under
// the pieces.
class BoardGround {
public:
    BoardGround(const GameCore& core, ResourceManager& resources, Transform& board);
    void Follow();                                               // updates what has changed in the level
    static const std::string& EffectOf(const std::string& name); // returns the effect shown when the part `name` breaks
    Looks& ShowJam(Point pos);                                   // immediately, without waiting for the next Follow()
    void GrowIvy(Point pos, Direction towards);
    // Shows a flash of light on a cell that a bomb reaches. If another bomb follows soon, the flash starts again.
    void LightCell(Point pos) { lights[pos]->Play(); }
    void OpenTeleport(Point in, float until); // until: board time; masks hide the piece below the entry and above the exit
    void CloseTeleports(float now);
    // Pass true while new pieces fall in. Then masks hide the part of a piece that is still outside the board.
    void OpenEntrances(bool isOpen);

private:
    struct Spot {
        Looks* looks = nullptr;
        int level = 0;
        bool isTurned = false; // only for ivy: its picture was turned towards a neighbour
    };
    struct Cover { // a kind of ground that covers single cells
        const char* name;
        float z;
        PointGrid<Spot> spots;
    };
    struct Passage { // a teleport, with the masks that hide a piece at its two ends
        Point in;
        std::array<SceneObject*, 2> masks;
        float openUntil = 0;
    };
    SceneObject& Put(const std::string& name, Vec3 place);
    Looks& Put(const std::string& name, Vec3 place, Looks::State state);
    void PutCells();
    void PutTeleport(const Teleport& teleport);
    void PutShores(Point pos);
    void PutSpawnMarks();
    void PutEntrances();
    void PutWalls();
    void PutCrossings();
    void PutGold();
    void PutRoads();
    void TurnIvy(Point pos);
    void PutMechanism();
    void Show(Cover& cover, Point pos, int level);

    const GameCore& core;
    ResourceManager& resources;
    Transform& board;
    Cover tile{"Tuner_Tile", Match3Utils::Depth::ground, {}}, jam{"Tuner_Jam", Match3Utils::Depth::jam, {}},
        ivy{"Tuner_Ivy", Match3Utils::Depth::ground, {}};
    PointGrid<Particles*> lights;     // one for each cell
    std::vector<Looks*> walls, golds; // in the level's order; null if broken or released
    std::vector<SceneObject*> crossings, entrances;
    std::vector<Passage> passages;
    int wallVersion = 0;
};
