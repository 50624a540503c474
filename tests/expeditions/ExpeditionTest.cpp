#include "engine/scene/ComponentFields.h"
#include "expeditions/GridCtl.h"
#include "tests/ContentFolder.h"
#include "tests/screens/ScreensWorld.h"
#include "ui/helpers/SceneHelpers.h"

Feature ExpeditionsFeature();

struct ExpeditionWorld : ScreensWorld {
    ExpeditionWorld() {
        static const bool started = (ExpeditionsFeature().addComponents(), true);
        static_cast<void>(started);
    }
    // Plain ground with these things on it.
    GridCtl& Open(const std::vector<std::string>& things, int width, int height) {
        std::string ground, rows;
        for (int y = 0; y < height; ++y) ground += (y ? ", \"" : "\"") + std::string(static_cast<size_t>(width), 'g') + "\"";
        for (auto& row : things) rows += (rows.empty() ? "\"" : ", \"") + row + "\"";
        content.Write("templates/Map.json", fmt::format(R"({{"children": [{{"name": "camera", "tag": "MainCamera", "at": [10, 7], "z": -10, "Camera": {{"orthographicSize": 8}}}},
            {{"name": "grid", "GridCtl": {{"ground": [{}], "things": [{}], "tiles": [{{"letter": "g", "look": "coin"}}, {{"letter": "P", "kind": "player", "look": "coin"}},
            {{"letter": "W", "kind": "wall", "look": "coin"}}, {{"letter": "o", "kind": "obstacle", "look": "coin"}}, {{"letter": "O", "kind": "obstacle", "look": "coin", "size": [2, 2]}}]}}}}]}})", ground, rows));
        return *Templates::Load("Map").Copy().GetInChildren<GridCtl>();
    }
    void Tap(Vec2 place) {
        Pointer::Down(place);
        Frame();
        Pointer::Up(place);
        Frame();
    }
    ContentFolder content;
};
// "o" open, "u" seen but out of reach, "." hidden; rows from above.
static std::string States(const GridCtl& grid) {
    std::string all;
    for (int y = grid.BlockCount().y; y-- > 0;) {
        for (int x = 0; x < grid.BlockCount().x; ++x) all += "?ou."[static_cast<int>(grid.GetBlock({x, y}).state)];
        if (y > 0) all += '/';
    }
    return all;
}

TEST_CASE("What stands in the way hides what is behind it, until it is cleared") {
    ExpeditionWorld world;
    const std::string free(16, ' ');
    GridCtl& grid = world.Open({free, "    W           ", free, free, free, "     o          ", free, free, free, "      W         ", "P               ", free}, 16, 12);
    CHECK(States(grid) == "oou./oou./oou.");
    grid.ClearObstacle({5, 6});
    CHECK(States(grid) == "oooo/oooo/oooo");
    CHECK_THROWS_WITH(grid.ClearObstacle({5, 6}), "No obstacle to clear");
}

TEST_CASE("A large obstacle in the corner of four blocks clears all of them; one of two opens nothing") {
    ExpeditionWorld world;
    const std::string free(12, ' ');
    GridCtl& corner = world.Open({free, free, free, free, "       O    ", free, free, free}, 12, 8);
    CHECK(States(corner) == "oou/oou");
    corner.ClearObstacle({7, 3});
    CHECK(States(corner) == "ooo/ooo");
    GridCtl& two = world.Open({"    o  o    "}, 12, 1);
    two.ClearObstacle({4, 0});
    CHECK(States(two) == "oou");
    two.ClearObstacle({7, 0});
    CHECK(States(two) == "ooo");
}

TEST_CASE("A broken map names the tile that breaks it") {
    struct { std::vector<std::string> things; const char* fault; } cases[] = {
        {{"   O", "    "}, "FillBusyMapTile size overflow pos: (3, 1), (3, 1), (2, 2)"}, {{"     P"}, "tile \"P\" at (5, 0) lies outside the ground"},
        {{" Oo  "}, "Tile overlap at position 2, 0 (started from tile at 2, 0)"}, {{"o"}, "Starting block cannot be cluttered"}, {{"?"}, "no tile is called \"?\""}};
    for (auto& [things, fault] : cases) {
        INFO(fault);
        ExpeditionWorld world;
        world.Open(things, 4, 2);
        const auto told = world.TakeErrors();
        REQUIRE(told.size() == 1);
        CHECK(told[0].contains(fault));
    }
}

TEST_CASE("A finger clears the whole map: once to see how firm a thing is, once to clear it") {
    ExpeditionWorld world;
    auto scene = Content::LoadScene("Expedition");
    while (!scene.IsDone()) world.Frame();
    auto* grid = World::FindFirst<GridCtl>();
    REQUIRE(grid);
    const std::string first = States(*grid);
    for (char state : {'o', 'u', '.'}) CHECK(first.contains(state));
    int cleared = 0;
    for (bool isStuck = false; !isStuck;) {
        isStuck = true;
        for (ObstacleTilePref* obstacle : grid->Obstacles()) {
            if (!obstacle->interactable) continue;
            const TilePos cell = obstacle->position;
            auto& box = obstacle->object->Need<BoxCollider>();
            const Vec2 place = UIUtils::WorldToUIPosition(Vec3(obstacle->transform->WorldPoint(box.offset)));
            const std::string before = States(*grid);
            world.Tap(place);
            auto* popup = World::FindFirst<ObstaclePopup>();
            REQUIRE(popup);
            CHECK(States(*grid) == before);
            world.Run(0.5f);
            world.Tap(UIUtils::WorldToUIPosition(Vec3(obstacle->Top())) + Vec3{0, 40, 0});
            REQUIRE_FALSE(grid->ObstacleAt(cell));
            world.Run(0.5f);
            CHECK_FALSE(World::FindFirst<ObstaclePopup>());
            for (size_t i = 0; i < before.size(); ++i) CHECK((before[i] == '/' || static_cast<int>(States(*grid)[i] == 'o') >= static_cast<int>(before[i] == 'o')));
            ++cleared;
            isStuck = false;
            break;
        }
    }
    CHECK(cleared > 20);
    CHECK(grid->Obstacles().empty());
}
