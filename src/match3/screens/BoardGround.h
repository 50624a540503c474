#pragma once
#include "match3/board/GameCore.h"
#include "match3/screens/Looks.h"
#include "match3/screens/Match3Utils.h"
#include "match3/screens/ResourceManager.h"

// All of the board that doesn't move: cells and their border, water, roads, walls and marks, and what lies under the pieces.
class BoardGround {
public:
    BoardGround(const GameCore& core, ResourceManager& resources, Transform& board);
    void Follow();                                      // what has changed in the level
    static const std::string& EffectOf(const std::string& name);    // what bursts when it breaks, as its template says
    Looks& ShowJam(Point pos);                          // ahead of the level's next frame
    void GrowIvy(Point pos, Direction towards);
    void LightCell(Point pos) { lights[pos]->Play(); }  // a bomb reaches it; one that comes soon after begins anew
    void OpenTeleport(Point in, float until);           // board time: its masks hide a piece beyond the entry and before the exit
    void CloseTeleports(float now);
    void OpenEntrances(bool isOpen);                    // while new pieces come in, the edge above them hides what is still outside

private:
    struct Spot {
        Looks* looks = nullptr;
        int level = 0;
        bool isTurned = false;                          // ivy
    };
    struct Cover {                                      // of single cells
        const char* name;
        float z;
        PointGrid<Spot> spots;
    };
    struct Passage {                                    // of one teleport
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
    PointGrid<Particles*> lights;                       // one for each cell
    std::vector<Looks*> walls, golds;                   // in the level's order; null when broken, released
    std::vector<SceneObject*> crossings, entrances;
    std::vector<Passage> passages;
    int wallVersion = 0;
};
