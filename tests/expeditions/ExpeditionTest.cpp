#include <set>
#include "engine/scene/ComponentFields.h"
#include "expeditions/GridCtl.h"
#include "expeditions/Quest.h"
#include "tests/helpers/ContentFolder.h"
#include "tests/helpers/DeveloperHand.h"
#include "tests/level/ScreensWorld.h"
#include "ui/helpers/SceneHelpers.h"

Feature ExpeditionsFeature();

struct ExpeditionWorld : ScreensWorld {
    ExpeditionWorld() { ExpeditionsFeature().addComponents(); }
    // Opens plain ground with these things on it.
    GridCtl& Open(const std::vector<std::string>& things, int width, int height) {
        std::string ground, rows;
        for (int y = 0; y < height; ++y) ground += (y ? ", \"" : "\"") + std::string(static_cast<size_t>(width), 'g') + "\"";
        for (auto& row : things) rows += (rows.empty() ? "\"" : ", \"") + row + "\"";
        content.Write(
            "templates/Map.json",
            fmt::format(
                R"({{"children": [{{"name": "camera", "tag": "MainCamera", "at": [10, 7], "z": -10, "Camera": {{"orthographicSize": 8}}}},
            {{"name": "grid", "GridCtl": {{"ground": [{}], "things": [{}], "tiles": [{{"letter": "P", "kind": "player"}},
            {{"letter": "W", "kind": "wall", "look": "coin"}}, {{"letter": "o", "look": "coin"}}, {{"letter": "O", "look": "coin", "size": [2, 2]}}]}}}}]}})",
                ground, rows));
        return *Templates::Load("Map").Copy().GetInChildren<GridCtl>();
    }
    ContentFolder content;
};
// The state of each block: "o" open, "u" visible but out of reach, "." hidden; rows from top to bottom.
static std::string States(const GridCtl& grid) {
    std::string all;
    for (int y = grid.BlockCount().y; y-- > 0;) {
        for (int x = 0; x < grid.BlockCount().x; ++x) all += "?ou."[static_cast<int>(grid.GetBlock({x, y}).state)];
        if (y > 0) all += '/';
    }
    return all;
}

TEST_CASE("An obstacle hides what is behind it until it is cleared") {
    ExpeditionWorld world;
    const std::string free(16, ' ');
    GridCtl& grid = world.Open(
        {free, "    W           ", free, free, free, "     o          ", free, free, free, "      W         ", "P               ", free},
        16, 12);
    CHECK(States(grid) == "oou./oou./oou.");
    grid.ClearObstacle({5, 6});
    CHECK(States(grid) == "oooo/oooo/oooo");
    CHECK_THROWS_WITH(grid.ClearObstacle({5, 6}), "No obstacle to clear");
}

TEST_CASE("Clearing a large obstacle in the corner of four blocks opens all of them; clearing one of two opens nothing") {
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

TEST_CASE("The error about a broken map names the faulty tile") {
    struct {
        std::vector<std::string> things;
        const char* fault;
    } cases[] = {{{"   O", "    "}, "FillBusyMapTile size overflow pos: (3, 1), (3, 1), (2, 2)"},
                 {{"     P"}, "tile \"P\" at (5, 0) is outside the ground"},
                 {{" Oo  "}, "Tile overlap at position 2, 0 (started from tile at 2, 0)"},
                 {{"o"}, "Starting block cannot be cluttered"},
                 {{"?"}, "\"tiles\" has no entry for the letter \"?\""}};
    for (auto& [things, fault] : cases) {
        INFO(fault);
        ExpeditionWorld world;
        world.Open(things, 4, 2);
        const auto told = world.TakeErrors();
        REQUIRE(told.size() == 1);
        CHECK(told[0] == Containing(fault));
    }
}

TEST_CASE("A map without a camera causes one error, and doesn't end the game") {
    ExpeditionWorld world;
    GridCtl& grid = world.Open({"P"}, 4, 4);
    for (auto* camera : World::FindAll<Camera>()) camera->object->Destroy();
    world.Frame();
    SceneObject::New("ground").Add<ExpeditionGround>().grid = grid;
    world.Run(0.1f);
    const auto told = world.TakeErrors();
    REQUIRE(told.size() == 1);
    CHECK(told[0] == Containing("Camera not found"));
}

TEST_CASE("If a map has several starts, the last one counts, row by row from the bottom") {
    ExpeditionWorld world;
    CHECK(States(world.Open({"P    W      ", "           P"}, 12, 2)) == "oou");
}

TEST_CASE("Developers see the blocks in colours, which change from yellow to green when a block is cleared") {
    DeveloperHand hand;
    ExpeditionWorld world;
    GridCtl& grid = world.Open({"P   o           "}, 16, 1);
    grid.groundDebugTiles = {.green = {0, 1, 0}, .yellow = {1, 1, 0}, .red = {1, 0, 0}, .black = {0, 0, 0}};
    auto colours = [&] {
        std::string seen;
        for (auto* tile : grid.object->GetAllInChildren<SpriteRenderer>())
            if (tile->object->name == "debug tile" && tile->transform->LocalPosition().y < 1)
                seen += "brgy"[(tile->color.r > 0) + 2 * (tile->color.g > 0)];
        return seen;
    };
    CHECK(colours().empty());
    hand.Press("Blocks");
    CHECK(colours() == "ggggyyyyrrrrbbbb");
    grid.ClearObstacle({4, 0});
    CHECK(colours() == "gggggggggggggggg");
    hand.Press("Blocks");
    CHECK(colours().empty());
}

// The expected states, found without walking: blocks that can be reached over free blocks are open, and their neighbours visible.
static std::string Expected(const GridCtl& grid, const std::set<TilePos>& cluttered) {
    const TilePos size = grid.BlockCount();
    std::map<TilePos, char> state{{{0, 0}, 'o'}};
    auto spread = [&](char to, auto&& from) {
        for (bool hasChanged = true; hasChanged;) {
            hasChanged = false;
            TileBox{{}, size}.Each([&](TilePos at) {
                if (state.contains(at)) return;
                for (TilePos next : {TilePos{at.x + 1, at.y}, {at.x - 1, at.y}, {at.x, at.y + 1}, {at.x, at.y - 1}})
                    if (state.contains(next) && from(next)) hasChanged = state.insert({at, to}).second;
            });
        }
    };
    spread('o', [&](TilePos next) { return !cluttered.contains(next); });
    spread('u', [&](TilePos next) { return state[next] == 'o'; });
    std::string all;
    for (int y = size.y; y-- > 0; all += y > 0 ? "/" : "")
        for (int x = 0; x < size.x; ++x) all += state.contains({x, y}) ? state[{x, y}] : '.';
    return all;
}

// A place where a tap hits this obstacle: a part of it that nothing covers.
static Vec2 Solid(const ObstacleTilePref& obstacle) {
    const Rect bounds = obstacle.object->Need<SpriteRenderer>().Bounds();
    for (float y = 0.05f; y < 1; y += 0.05f)
        for (float x = 0.05f; x < 1; x += 0.05f) {
            const Vec2 place = UIUtils::WorldToUIPosition(
                Vec3(obstacle.transform->WorldPoint({bounds.x + x * bounds.width, bounds.y + y * bounds.height})));
            if (UIEventUtils::SeenAt<ObstacleTilePref>(place) == &obstacle) return place;
        }
    throw Error(obstacle.tile->letter + " can't be tapped anywhere");
}

TEST_CASE("In a narrow window a finger can drag the map from anywhere, and everything on the map keeps its place") {
    ExpeditionWorld world;
    Screen::SetDeviceSize({720, 1280});
    auto scene = Content::LoadScene("Expedition");
    while (!scene.IsDone()) world.Frame();
    world.Run(0.1f);
    auto* grid = World::FindFirst<GridCtl>();
    auto seenAt = [](const Transform& thing) { return Vec2(UIUtils::WorldToUIPosition(thing.Position())); };
    const Vec2 explorer = grid->player->transform->Position();
    CHECK(Rect{0, 0, Screen::Size().x, Screen::Size().y}.Contains(seenAt(*grid->player->transform)));

    ObstacleTilePref* held = nullptr; // the spruce beside the explorer
    for (auto* obstacle : grid->Obstacles())
        if (obstacle->position == TilePos{3, 4}) held = obstacle;
    REQUIRE(held);
    const Vec2 finger = Solid(*held), before = seenAt(*held->transform);
    world.Tap(finger);
    world.Run(0.5f);
    auto* popup = World::FindFirst<ObstaclePopup>();
    REQUIRE(popup);
    const Vec2 above = Vec2(popup->popup->Position()) - before;
    Pointer::Down(finger);
    for (int step = 1; step <= 10; ++step) {
        Pointer::Move(finger + Vec2{-20.0f * static_cast<float>(step), 0});
        world.Frame();
    }
    Pointer::Up(finger + Vec2{-200, 0});
    world.Run(0.5f);
    const Vec2 after = seenAt(*held->transform);
    CHECK(after.x == doctest::Approx(before.x - 200).epsilon(0.02));
    CHECK((Vec2(popup->popup->Position()) - after - above).Length() < 1);
    CHECK(grid->ObstacleAt({3, 4}));
    CHECK((Vec2(grid->player->transform->Position()) - explorer).Length() < 0.01f);
}

TEST_CASE("The explorer walks to where the player taps, but neither into the sea nor into the mist") {
    ExpeditionWorld world;
    auto scene = Content::LoadScene("Expedition");
    while (!scene.IsDone()) world.Frame();
    const Transform& explorer = *World::FindFirst<GridCtl>()->player->transform;
    for (const auto& [place, isWay] :
         {std::pair{Vec2{5.5f, 1.5f}, true}, {{1, 0.5f}, false}, {{11.5f, 1.5f}, false}, {{13.5f, 1.5f}, false}, {{17, 6.5f}, false}}) {
        CAPTURE(place.x);
        world.Tap(UIUtils::WorldToUIPosition(Vec3(place)));
        world.Run(3);
        CHECK(((Vec2(explorer.Position()) - place).Length() < 0.1f) == isWay);
    }
}

TEST_CASE("A finger can clear the whole map: the first tap shows how hard a thing is, the second one clears it") {
    ExpeditionWorld world;
    auto scene = Content::LoadScene("Expedition");
    while (!scene.IsDone()) world.Frame();
    auto* grid = World::FindFirst<GridCtl>();
    REQUIRE(grid);
    world.Run(0.1f); // long enough for the quests to be checked
    auto expected = [&] {
        std::set<TilePos> cluttered{{4, 2}}; // the block at the waterfall is never free
        for (auto* obstacle : grid->Obstacles())
            TileBox{obstacle->position, obstacle->tile->Size()}.Each([&](TilePos cell) { cluttered.insert({cell.x / 4, cell.y / 4}); });
        return Expected(*grid, cluttered);
    };
    const std::string first = States(*grid);
    for (char state : {'o', 'u', '.'}) CHECK(first.contains(state));
    for (Quest* card : World::FindAll<Quest>()) // the cards must not cover an obstacle
        for (auto* obstacle : grid->Obstacles()) {
            INFO(obstacle->tile->letter << " at " << obstacle->position.ToString());
            const Vec2 middle = obstacle->transform->WorldPoint(obstacle->object->Need<SpriteRenderer>().Bounds().Center());
            CHECK_FALSE(card->GetRectTransform().WorldRect().Contains(UIUtils::WorldToUIPosition(Vec3(middle))));
        }
    CHECK(first == expected());
    int cleared = 0;
    auto next = [&]() -> ObstacleTilePref* {
        for (ObstacleTilePref* obstacle : grid->Obstacles())
            if (obstacle->interactable) return obstacle;
        return nullptr;
    };
    while (ObstacleTilePref* obstacle = next()) {
        const TilePos cell = obstacle->position;
        INFO(obstacle->tile->letter << " at " << cell.ToString());
        world.Tap(Solid(*obstacle));
        auto* popup = World::FindFirst<ObstaclePopup>();
        REQUIRE(popup);
        REQUIRE(popup->tilePref == obstacle);
        CHECK(States(*grid) == expected());
        world.Run(0.5f);
        world.Tap(popup->clickablePopup->transform->WorldPoint({0, 40}));
        REQUIRE_FALSE(grid->ObstacleAt(cell));
        for (int i = 0; i < 60; ++i) {
            world.Frame();
            REQUIRE(grid->IsOpenAt(grid->player->transform->Position())); // the explorer stays on land
        }
        CHECK_FALSE(World::FindFirst<ObstaclePopup>());
        CHECK(States(*grid) == expected());
        ++cleared;
    }
    CHECK(cleared > 20);
    CHECK(grid->Obstacles().empty());
}
