#include "level/view/BoardGround.h"
#include "engine/draw/Label.h"
#include "level/view/CellBorders.h"
#include "level/view/Match3Utils.h"
#include "match3/mechanics/BornManager.h"
#include "match3/mechanics/FoxRoad.h"
#include "match3/mechanics/Hourglasses.h"
#include "match3/mechanics/Ivy.h"
#include "match3/mechanics/JamManager.h"
#include "match3/mechanics/TileManager.h"
#include "match3/mechanics/Walls.h"
#include "match3/mechanics/WaterManager.h"
#include "match3/pieces/HighestLevels.h"
#include "ui/helpers/ResourcesHelper.h"
#include "ui/screens/Templates.h"

using namespace Match3Utils;

// The walls that meet at a corner, as bits, and the names of the pictures for them: 12 is up, 3 right, 6 down, 9 left, as on a
// clock. A single wall has no picture.
enum Arm { up = 1, right = 2, down = 4, left = 8 };
static constexpr std::array<const char*, 16> crossingNames{"", "",     "",    "12-3",   "",    "12-6",   "3-6",   "12-3-6",
                                                           "", "12-9", "3-9", "9-12-3", "6-9", "6-9-12", "3-6-9", "12-3-6-9"};

static bool IsUpright(const Wall& wall) { return wall.Pos1.Y == wall.Pos2.Y; }
static int SeenLevel(const Wall& wall) { return wall.IsInfinite() ? 0 : std::min(wall.Level, highestWall); }

static void Remove(Looks*& looks) {
    if (looks) looks->object->Destroy();
    looks = nullptr;
}

BoardGround::BoardGround(const GameCore& core, ResourceManager& resources, Transform& board)
    : core(core),
      resources(resources),
      board(board) {
    PutCells();
    PutSpawnMarks();
    PutEntrances();
    PutWalls();
    PutGold();
    PutRoads();
    PutMechanism();
    for (Cover* cover : {&tile, &jam, &ivy}) cover->spots = PointGrid<Spot>(core.Grid.Width, core.Grid.Height);
    Follow();
}

SceneObject& BoardGround::Put(const std::string& name, Vec3 place) {
    SceneObject& object = resources.InstantiateTemplate("Prefabs/Match3Elements/PREF_" + name, &board);
    object.transform->SetLocalPosition(place);
    return object;
}
Looks& BoardGround::Put(const std::string& name, Vec3 place, Looks::State state) {
    auto& looks = Put(name, place).Need<Looks>();
    looks.Show(state);
    return looks;
}

const std::string& BoardGround::EffectOf(const std::string& name) {
    return Templates::Load("Prefabs/Match3Elements/PREF_" + name).Need<Looks>().effect;
}

void BoardGround::PutCells() {
    PointGrid<bool> isBoard(core.Grid.Width, core.Grid.Height);
    lights = PointGrid<Particles*>(core.Grid.Width, core.Grid.Height);
    for (int x = 0; x < core.Grid.Width; ++x)
        for (int y = 0; y < core.Grid.Height; ++y) {
            const Point pos{x, y};
            const bool isWater = core.WaterManager.WaterExists(pos);
            isBoard[pos] = isWater || core.Grid.CellExists(x, y);
            if (isWater) PutShores(pos);
            if (!core.Grid.CellExists(x, y)) continue;
            Put("CellBg", GridToWorld(pos, Depth::cell), {(x + y) % 2});
            lights[pos] = &Put("CellLight", GridToWorld(pos, Depth::light)).Need<Particles>();
            if (core.HourglassManager.IsExit(pos)) Put("Tuner_HourglassExit", GridToWorld(pos, Depth::mark));
            if (const Teleport* teleport = core.TeleportManager.GetTeleportByInPoint(pos); teleport && !teleport->isFake)
                PutTeleport(*teleport);
        }
    CellBorderManager(resources, board).CreateBorders(isBoard);
}

void BoardGround::PutTeleport(const Teleport& teleport) {
    Put("Tuner_TeleportIn", GridToWorld(teleport.In, Depth::ground));
    Put("Tuner_TeleportOut", GridToWorld(teleport.Out, Depth::ground));
    passages.push_back({teleport.In,
                        {&Put("SpriteMask", GridToWorld(teleport.In + Point{0, 1}, Depth::mark)),
                         &Put("SpriteMask", GridToWorld(teleport.Out - Point{0, 1}, Depth::mark))}});
    for (auto* mask : passages.back().masks) mask->SetActive(false);
}
void BoardGround::OpenTeleport(Point in, float until) {
    Passage& passage = *std::ranges::find(passages, in, &Passage::in);
    passage.openUntil = until;
    for (auto* mask : passage.masks) mask->SetActive(true);
}
void BoardGround::CloseTeleports(float now) {
    for (auto& passage : passages)
        if (passage.openUntil <= now)
            for (auto* mask : passage.masks) mask->SetActive(false);
}

// The template contains all pieces of shore: four lines, four outer bends and four inner ones, numbered clockwise from the top.
// This removes those that the cell doesn't need.
void BoardGround::PutShores(Point pos) {
    const auto isWater = core.WaterManager.GetNeighboursFor(pos);
    SceneObject& water = Put("Water", GridToWorld(pos, Depth::water));
    // For each corner, the neighbours on its two sides and the diagonal one between them.
    static constexpr std::array<std::array<size_t, 3>, 4> corners{{{0, 2, 1}, {2, 4, 3}, {4, 6, 5}, {0, 6, 7}}};
    for (size_t i = 0; i < 4; ++i) {
        auto keep = [&](const char* piece, bool isSeen) {
            if (!isSeen) water.Find(piece + std::to_string(i + 1))->Destroy();
        };
        auto [a, b, between] = corners[i];
        keep("line", !isWater[2 * i]);
        keep("cornerBig", !isWater[a] && !isWater[b]);
        keep("cornerSmall", isWater[a] && isWater[b] && !isWater[between]);
    }
}

// Usually pieces fall in at the top cells. Spawn cells are marked only in levels where that is different.
void BoardGround::PutSpawnMarks() {
    std::vector<Point> tops;
    for (int x = 0; x < core.Grid.Width; ++x)
        for (int y = 0; y < core.Grid.Height; ++y)
            if (core.Grid.CellExists(x, y)) {
                tops.emplace_back(x, y);
                break;
            }
    if (core.BornManager.Borns() == tops) return;
    for (Point pos : core.BornManager.Borns()) Put("Tuner_Born", GridToWorld(pos, Depth::mark));
}

void BoardGround::PutEntrances() {
    for (Point pos : core.BornManager.Borns()) {
        if (core.BornManager.IsBorn(pos - Point{1, 0})) continue; // neighbouring spawn cells share one mask
        int count = 1;
        while (core.BornManager.IsBorn(pos + Point{count, 0})) ++count;
        SceneObject& mask = Put("SpriteMask", GridToWorld(pos - Point{0, 1}, Depth::mark) + Vec3{static_cast<float>(count - 1) / 2, 0, 0});
        mask.Need<SpriteMask>().size = {static_cast<float>(count), 1};
        mask.SetActive(false);
        entrances.push_back(&mask);
    }
}
void BoardGround::OpenEntrances(bool isOpen) {
    for (auto* mask : entrances) mask->SetActive(isOpen);
}

void BoardGround::PutWalls() {
    for (auto& wall : core.WallManager.All()) {
        const Vec2 middle = (Vec2(GridToWorld(wall.Pos1)) + Vec2(GridToWorld(wall.Pos2))) / 2;
        walls.push_back(&Put(IsUpright(wall) ? "Wall_Vertical" : "Wall_Horizontal", {middle, Depth::wall}, {SeenLevel(wall)}));
    }
    PutCrossings();
}
// Puts a picture where walls meet. A corner has the position of the cell below and right of it.
void BoardGround::PutCrossings() {
    wallVersion = core.WallManager.Version();
    for (auto* crossing : crossings) crossing->Destroy();
    crossings.clear();
    PointGrid<int> arms(core.Grid.Width + 1, core.Grid.Height + 1);
    for (auto& wall : core.WallManager.All()) {
        if (wall.Level < 1) continue;
        arms[wall.Pos2] |= IsUpright(wall) ? down : right;
        arms[wall.Pos2 + (IsUpright(wall) ? Point{0, 1} : Point{1, 0})] |= IsUpright(wall) ? up : left;
    }
    for (int x = 0; x < arms.Width(); ++x)
        for (int y = 0; y < arms.Height(); ++y)
            if (const std::string name = crossingNames[static_cast<size_t>(arms[{x, y}])]; !name.empty()) {
                crossings.push_back(&Put("Wall_Cross", GridToWorld(x, y, Depth::wall - 0.01f) + Vec3{-0.5f, 0.5f}));
                crossings.back()->Need<SpriteRenderer>().sprite = ResourcesHelper::LoadSprite("crossing-" + name);
            }
}

void BoardGround::PutGold() {
    for (auto& gold : core.TileManager.Undertiles()) {
        const Vec2 middle = Vec2(GridToWorld(gold.pos)) + Vec2{static_cast<float>(gold.Width - 1), static_cast<float>(1 - gold.Height)} / 2;
        golds.push_back(&Put(fmt::format("UndertileObject_{}x{}", gold.Width, gold.Height), {middle, Depth::undertile}, {1}));
    }
}

// The picture of a piece of road is named after the sides that it connects.
void BoardGround::PutRoads() {
    static constexpr std::pair<Point, const char*> sides[] = {{{0, -1}, "top"}, {{1, 0}, "right"}, {{0, 1}, "down"}, {{-1, 0}, "left"}};
    static const std::map<std::string, std::string> otherNames{
        {"top-down", "vertical"}, {"right-left", "horizontal"}, {"top-left", "left-top"}};
    const auto& roads = core.OnGridStableManagers.FoxRoadManager.Roads();
    for (size_t i = 0; i < roads.size(); ++i) {
        std::vector<std::string> joined;
        for (auto& [step, name] : sides)
            for (size_t other : {i - 1, i + 1})
                if (other < roads.size() && roads[other].Pos == roads[i].Pos + step) joined.emplace_back(name);
        if (joined.empty()) continue;
        std::string name = joined.size() == 1 ? "end-" + joined[0] : joined[0] + "-" + joined[1];
        if (auto other = otherNames.find(name); other != otherNames.end()) name = other->second;
        Put("Tuner_FoxRoad", GridToWorld(roads[i].Pos, Depth::ground)).Need<SpriteRenderer>().sprite =
            ResourcesHelper::LoadSprite("road-" + name);
    }
}

void BoardGround::PutMechanism() {
    const auto& mechanism = core.ChargingMechanismManager.Mechanism;
    if (!mechanism) return;
    SceneObject& object = Put("ChargingMechanism", GridToWorld(mechanism->Pos, Depth::piece));
    object.Find("charge")->Need<Label>().SetText(
        fmt::format("{} : {}/{}", EnumName(mechanism->Color), mechanism->CurrentValue, mechanism->NeedValue));
    object.Find("chosen")->SetActive(mechanism->IsSelected);
}

// ---- parts that change

void BoardGround::Show(Cover& cover, Point pos, int level) {
    Spot& spot = cover.spots[pos];
    if (spot.level == level) return;
    spot.level = level;
    if (level == 0) Remove(spot.looks);
    else if (spot.looks) spot.looks->Show({level});
    else spot.looks = &Put(cover.name, GridToWorld(pos, cover.z), {level});
}

void BoardGround::Follow() {
    for (int x = 0; x < core.Grid.Width; ++x)
        for (int y = 0; y < core.Grid.Height; ++y) {
            const Point pos{x, y};
            Show(tile, pos, std::min(core.TileManager.GetTileLevel(pos), highestTurf));
            Show(jam, pos, core.JamManager.JamExists(pos));
            Show(ivy, pos, core.IvyManager.TunerExists(pos));
            if (ivy.spots[pos].looks && !ivy.spots[pos].isTurned) TurnIvy(pos);
        }
    for (size_t i = 0; i < walls.size(); ++i) {
        const Wall& wall = core.WallManager.All()[i];
        if (wall.Level < 1) Remove(walls[i]);
        else walls[i]->Show({SeenLevel(wall)});
    }
    if (wallVersion != core.WallManager.Version()) PutCrossings();
    for (size_t i = 0; i < golds.size(); ++i)
        if (core.TileManager.Undertiles()[i].isReleased) Remove(golds[i]);
}

Looks& BoardGround::ShowJam(Point pos) {
    Show(jam, pos, 1);
    return *jam.spots[pos].looks;
}
void BoardGround::GrowIvy(Point pos, Direction towards) {
    Show(ivy, pos, 1);
    const float angle = towards == Direction::DOWN ? 270 : towards == Direction::LEFT ? 180 : towards == Direction::TOP ? 90 : 0;
    ivy.spots[pos].looks->transform->SetLocalAngle(angle);
    ivy.spots[pos].isTurned = true;
}
// Ivy that was there from the start is turned towards one of its neighbours.
void BoardGround::TurnIvy(Point pos) {
    static constexpr Direction sides[] = {Direction::RIGHT, Direction::TOP, Direction::LEFT, Direction::DOWN};
    const int first = pos.X * 5 + pos.Y * 3;
    Direction towards = sides[first % 4];
    for (int i = 3; i >= 0; --i)
        if (const Direction side = sides[(first + i) % 4]; core.IvyManager.TunerExists(pos + Offset(side))) towards = side;
    GrowIvy(pos, towards);
}
