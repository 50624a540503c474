#include "level/view/BoardView.h"
#include <map>
#include "engine/draw/Canvas.h"
#include "level/view/CellBorders.h"
#include "level/view/Match3Utils.h"
#include "match3/levelfiles/LevelText.h"
#include "match3/moves/Match3CheatHelper.h"
#include "match3/pieces/LogicFactory.h"
#include "tests/level/ScreensWorld.h"

static const std::string twoBigBombs = R"(moves 20
colours R G B Y O
goal COLOR R 400

board
? ? ? ? ? ?
? ? ? ? ? ?
? ? ? ? ? ?
? ? BIG_BOMB BIG_BOMB ? ?
? ? ? ? ? ?
? ? ? ? ? ?
)";

struct ShownLevel {
    explicit ShownLevel(const std::string& text) {
        view = &SceneObject::New("Board").Add<BoardView>();
        core.emplace(BoardContext{.views = view}, StartLevel(std::make_shared<LevelStructure>(LevelText::Parse(text, "view").record), 0,
                                                             Match3GameReason::Common, {}, 3));
        view->Open(*core);
        core->StartGame();
    }
    ~ShownLevel() { view->Close(); }

    TemplatesWorld world;
    BoardView* view;
    std::optional<GameCore> core;
};

TEST_CASE("Pieces have a picture even if the level file doesn't say how many hits they take") {
    ShownLevel level(
        "moves 20\ncolours R G B\ngoal COLOR R 400\nspawn COGWHEEL 3..3\nspawn BOX_EMPTY 1\ncover ICE 3..3\ncover BOX 3..3\n"
        "board\n? ? ? ? ?\n? ? ? ? ?\n? ? ? ? ?\n\nwalls 9\n.+...\n.....\n.....");
    for (auto* looks : level.view->object->GetAllInChildren<Looks>())
        CHECK_MESSAGE(looks->object->Need<SpriteRenderer>().sprite, looks->object->Path());
}

TEST_CASE("A wall is drawn between the cells that it separates") {
    ShownLevel level("moves 20\ncolours R G B\ngoal COLOR R 400\nboard\n? ? ? ?\n? ? ? ?\n? ? ? ?\n\nwalls\n....\n.+..\n....");
    std::map<std::string, Vec2> walls;
    for (auto* looks : level.view->object->GetAllInChildren<Looks>())
        if (looks->object->name.contains("Wall_")) walls[looks->object->name] = looks->object->transform->LocalPosition();
    CHECK(walls == std::map<std::string, Vec2>{{"PREF_Wall_Horizontal", {1, -1.5f}}, {"PREF_Wall_Vertical", {1.5f, -1}}});
}

TEST_CASE("The content of a sack is visible only once the sack has disappeared") {
    ShownLevel level("moves 20\ncolours R G B Y O\ngoal COLOR R 400\nsack ICE 1 levels 2:1\nboard\nR G SURPRIZE:R\nB R B");
    auto& [world, view, core] = level;
    const Chip& sack = *core->Grid.GetCell({2, 0}).Chip;
    core->InputManager.OnSwap({1, 0}, {1, 1}, Point::NaN());
    const Looks& looks = *view->ViewOf(sack)->GetInChildren<Looks>();
    while (sack.Has(LayerKind::SURPRIZE)) {
        CHECK(view->ViewOf(sack)->GetAllInChildren<Looks>().size() == 1);
        core->FixedUpdate();
        world.Frame();
    }
    CHECK(sack.Has(LayerKind::ICE));
    CHECK(looks.object->Need<SpriteRenderer>().color.a == 0);
    CHECK(view->ViewOf(sack)->transform->LocalScale().x < 1); // the content grows out of the sack
}

TEST_CASE("Covered pieces and sacks stay in their cells when their match makes a bonus") {
    for (const char* stays : {"R+ICE1", "R+ICE2", "R+IVY", "SURPRIZE:R"}) {
        CAPTURE(std::string(stays));
        ShownLevel level(
            fmt::format("moves 20\ncolours R G B Y O\ngoal COLOR R 400\nsack ICE 1 levels 2:1\nboard\n{} R G R\nB G R B", stays));
        auto& [world, view, core] = level;
        const Chip& piece = *core->Grid.GetCell({0, 0}).Chip;
        const SceneObject* seen = view->ViewOf(piece);
        core->InputManager.OnSwap({2, 1}, {2, 0}, Point::NaN());
        for (int i = 0; i < 30; ++i) {
            core->FixedUpdate();
            world.Frame();
            REQUIRE(view->ViewOf(piece) == seen);
            REQUIRE(Match3Utils::WorldToGrid(seen->transform->Position()) == Point(0, 0));
            REQUIRE(std::ranges::count(view->object->GetAllInChildren<Looks>(), "sack-{color}", &Looks::look) <= 1);
        }
        CHECK(core->Grid.GetCell({2, 0}).Chip->IsBonus());
    }
}

TEST_CASE("Pieces that fly into a new bonus don't burst in their cells") {
    for (const char* row : {"R R G R", "FOXMOVE:R LOCKKEY:R G BIRDMOVE:R"}) {
        CAPTURE(std::string(row));
        ShownLevel level(fmt::format("moves 20\ncolours R G B Y O\ngoal COLOR Y 400\nboard\n{}\nB G R B", row));
        auto& [world, view, core] = level;
        core->InputManager.OnSwap({2, 1}, {2, 0}, Point::NaN());
        while (core->Grid.GetCell({0, 0}).Chip) {
            core->FixedUpdate();
            world.Frame();
        }
        CHECK(core->Grid.GetCell({2, 0}).Chip->IsBonus());
        for (auto* burst : view->object->GetAllInChildren<Particles>()) CHECK(burst->effect != "piece");
    }
}

TEST_CASE("Each cell that a bomb reaches lights up, and goes out again") {
    ShownLevel level("moves 20\ncolours R G B Y O\ngoal COLOR R 400\nboard\nR G B Y O\nB Y O R G\nO R BOMB B Y\nG B Y O R\nY O R G B");
    auto& [world, view, core] = level;
    auto lit = [&board = *view->object] {
        return std::ranges::count_if(board.GetAllInChildren<Particles>(),
                                     [](auto* light) { return light->effect == "cell-light" && light->IsPlaying(); });
    };
    while (!core->InputManager.IsInputAllowed()) core->FixedUpdate();
    core->InputManager.OnDoubleClick({2, 2});
    for (int i = 0; i < 5; ++i) core->FixedUpdate();
    CHECK(lit() == 9);
    world.Run(1);
    CHECK(lit() == 0);
}

TEST_CASE("Pieces come to rest in their cells, even if the board's clock stops under a banner") {
    ShownLevel level(twoBigBombs);
    auto& [world, view, core] = level;
    core->InputManager.OnSwap({2, 3}, {3, 3}, Point::NaN());
    do {
        core->FixedUpdate();
        world.Frame();
    } while (core->ProcessManager.ProcessExists());
    CHECK(view->IsMoving()); // the last pieces have just landed and still bounce
    world.Run(2);
    CHECK_FALSE(view->IsMoving());
    core->Grid.ForeachExistingChip([&](const Chip& chip) {
        CHECK((Vec2(view->ViewOf(chip)->transform->Position()) - Vec2(Match3Utils::GridToWorld(chip.Pos))).Length() < 0.001f);
    });
}

TEST_CASE("Falling pieces don't jump: from one frame to the next, each moves at most half a cell") {
    ShownLevel level(twoBigBombs);
    auto& [world, view, core] = level;
    core->InputManager.OnSwap({2, 3}, {3, 3}, Point::NaN());
    std::map<int, Vec2> places;
    float longest = 0;
    do {
        core->FixedUpdate();
        world.Frame();
        core->Grid.ForeachExistingChip([&](const Chip& chip) {
            const Vec2 place = view->ViewOf(chip)->transform->Position();
            if (auto before = places.find(chip.number); before != places.end())
                longest = std::max(longest, (place - before->second).Length());
            places[chip.number] = place;
        });
    } while (core->ProcessManager.ProcessExists());
    CHECK(longest > 0);
    CHECK(longest < 0.51f);
}

TEST_CASE("The piece that the player moves passes over the piece with which it changes places") {
    ShownLevel level(twoBigBombs);
    auto& [world, view, core] = level;
    for (auto [from, to] : {std::pair(Point(0, 5), Point(1, 5)), {Point(1, 5), Point(0, 5)}, {Point(2, 3), Point(3, 3)}}) {
        CAPTURE(from.ToString());
        while (!core->InputManager.IsInputAllowed()) core->FixedUpdate();
        SceneObject* moved = view->ViewOf(*core->Grid.GetCell(from).Chip);
        SceneObject* other = view->ViewOf(*core->Grid.GetCell(to).Chip);
        core->DoSwap(core->Grid.GetCell(from), core->Grid.GetCell(to), SwapReason::PLAYER);
        world.Frame();
        CHECK(moved->transform->Position().z < other->transform->Position().z);
    }
}

TEST_CASE("Shuffled pieces fly above those that stay where they are") {
    ShownLevel level("moves 20\ncolours R G B Y O\ngoal COLOR R 400\nboard\nR G B Y O\nG B STONE2 O R\nB Y O R G");
    auto& [world, view, core] = level;
    while (!core->InputManager.IsInputAllowed()) core->FixedUpdate();
    Match3CheatHelper(*core).CheatReshuffle();
    for (int i = 0; i < 34; ++i) core->FixedUpdate(), world.Frame();
    const Vec3 stone = view->ViewOf(*core->Grid.GetCell({2, 1}).Chip)->transform->Position();
    const Vec3 piece = view->ViewOf(*core->Grid.GetCell({0, 0}).Chip)->transform->Position();
    REQUIRE((Vec2(piece) - Vec2(stone)).Length() < 0.01f);
    CHECK(piece.z < stone.z);
    while (core->ProcessManager.ProcessExists()) core->FixedUpdate(), world.Frame();
    world.Run(0.1f);
    core->Grid.ForeachExistingChip([&](const Chip& chip) {
        CHECK(std::remainder(view->ViewOf(chip)->transform->LocalAngle(), 360.0f) == doctest::Approx(0)); // the pieces are upright
    });
}

TEST_CASE("A piece with a level that has no picture, which only a cheat can give it, looks like the highest level") {
    ShownLevel level(twoBigBombs);
    for (auto cheat : {&Match3CheatHelper::CheatCreateBlackChip, &Match3CheatHelper::CheatCreateCogwheelChip})
        (Match3CheatHelper(*level.core).*cheat)({0, 0});
    level.world.Run(0.5f); // a missing picture would be logged and fail the test
}

TEST_CASE("A piece that can't go where it is pushed is squeezed in that direction") {
    ShownLevel level(twoBigBombs);
    auto& [world, view, core] = level;
    for (auto [target, isSqueezed] : {std::pair(Point(-1, 5), Vec2(1, 0)), {Point(0, 6), Vec2(0, 1)}}) {
        CAPTURE(target.ToString());
        while (!core->InputManager.IsInputAllowed() || view->IsMoving()) core->FixedUpdate(), world.Frame();
        core->DoBounceAnimation(core->Grid.GetCell({0, 5}), target);
        core->FixedUpdate();
        world.Frame();
        const Vec2 scale = view->ViewOf(*core->Grid.GetCell({0, 5}).Chip)->transform->LocalScale();
        CHECK((scale.x < 0.99f) == (isSqueezed.x > 0));
        CHECK((scale.y < 0.99f) == (isSqueezed.y > 0));
    }
}

TEST_CASE("A fox chews once, and then jumps once for each paw, or shows once that it can't go on") {
    // Three paws make the fox jump three times, and each jump takes 0.84 s. If its way is blocked, it bumps into the next piece
    // once, which takes as long as one jump.
    for (auto& [next, seconds] : {std::pair("Y", 2.5f), std::pair("GRANITE2", 0.84f)}) {
        CAPTURE(std::string(next));
        ShownLevel level(
            fmt::format("moves 20\ncolours R G B Y O\ngoal FOX\nboard\nFOX {} B O FOXTARGET\n# # # # #\nG FOXMOVE:R # # #\n"
                        "FOXMOVE:R G FOXMOVE:R # #\n\nfox\n>>>>>\n.....\n.....\n.....",
                        next));
        auto& [world, view, core] = level;
        const Chip& fox = *core->Grid.GetCell({0, 0}).Chip;
        core->InputManager.OnSwap({1, 2}, {1, 3}, Point::NaN());
        float chewed = 0, moved = 0, before = 0, nearest = 0;
        do {
            core->FixedUpdate();
            world.Frame();
            const Vec3 place = view->ViewOf(fox)->transform->Position();
            if (place.x != std::exchange(before, place.x)) moved += 0.03f;
            else if (std::abs(view->ViewOf(fox)->transform->LocalScale().y - 1) > 0.02f) chewed += 0.03f; // it is squashed four times
            nearest = std::min(nearest, place.z);
        } while (core->ProcessManager.ProcessExists() || core->OnGridStableManagers.IsWaitingForStable);
        CHECK(chewed == doctest::Approx(0.6).epsilon(0.2));
        CHECK(moved == doctest::Approx(seconds).epsilon(0.05));
        // During a jump, the fox is drawn above the other pieces. A blocked fox isn't.
        CHECK((nearest < Match3Utils::Depth::piece) == (seconds > 1));
    }
}

TEST_CASE("The fox is inside its den before the den disappears") {
    ShownLevel level(
        "moves 20\ncolours R G B Y O\ngoal FOX\nboard\nFOX FOXTARGET #\n# # #\nG FOXMOVE:R G\nFOXMOVE:R G FOXMOVE:R\n\n"
        "fox\n>>.\n...\n...\n...");
    auto& [world, view, core] = level;
    const Cell& home = core->Grid.GetCell({1, 0});
    core->InputManager.OnSwap({1, 2}, {1, 3}, Point::NaN());
    do {
        core->FixedUpdate();
        world.Frame();
        if (home.Chip && home.Chip->Has(LayerKind::FOXTARGET)) continue;
        for (auto* looks : view->object->GetAllInChildren<Looks>())
            if (looks->look == "fox") CHECK(looks->object->Need<SpriteRenderer>().color.a == 0);
    } while (core->ProcessManager.ProcessExists() || core->OnGridStableManagers.IsWaitingForStable);
    CHECK_FALSE((home.Chip && home.Chip->Has(LayerKind::FOXTARGET)));
}

TEST_CASE("A piece sinks into a teleport and comes out at its exit") {
    ShownLevel level(twoBigBombs + R"(
teleports
......
....A.
a.....
......
......
......
)");
    auto& [world, view, core] = level;
    core->InputManager.OnSwap({2, 3}, {3, 3}, Point::NaN());
    int hidden = 0;
    for (int i = 0; i < 200; ++i) {
        core->FixedUpdate();
        world.Frame();
        for (auto* looks : view->object->GetAllInChildren<Looks>()) {
            auto* renderer = looks->object->Get<SpriteRenderer>();
            if (!renderer || renderer->maskInteraction == Drawable::Mask::none) continue;
            ++hidden;
            CHECK_FALSE(World::FindAll<SpriteMask>().empty()); // masks exist only while a piece uses a teleport
        }
    }
    CHECK(hidden > 0);
    CHECK(World::FindAll<SpriteMask>().empty());
}

TEST_CASE("The hand stays on the piece that it has taken until it is used or cancelled") {
    for (bool isUsed : {true, false}) {
        CAPTURE(isUsed);
        ShownLevel level(twoBigBombs);
        auto& [world, view, core] = level;
        auto hand = [&] { return view->object->Find("PREF_Trick_Hand"); };
        while (!core->InputManager.IsInputAllowed()) core->FixedUpdate();
        core->TrickManager.OnTrickClicked(TrickId::hand);
        core->InputManager.OnSingleClick({0, 5});
        world.Run(1);
        REQUIRE(hand());
        CHECK(Match3Utils::WorldToGrid(hand()->transform->Position()) == Point(0, 5));
        isUsed ? core->InputManager.OnSingleClick({1, 5}) : core->TrickManager.OnTrickClicked(TrickId::hand);
        do {
            core->FixedUpdate();
            world.Frame();
        } while (core->ProcessManager.ProcessExists());
        world.Run(0.1f);
        CHECK_FALSE(hand());
    }
}

TEST_CASE("A lock is visible until its piece is free") {
    ShownLevel level("moves 20\ncolours R G B Y O\ngoal COLOR R 400\nboard\nB+LOCK1 # # G\nLOCKKEY:R G R O\nY R O B");
    auto& [world, view, core] = level;
    const Chip& piece = *core->Grid.GetCell({0, 0}).Chip;
    core->InputManager.OnSwap({1, 1}, {1, 2}, Point::NaN());
    float opens = 0;
    do {
        core->FixedUpdate();
        world.Frame();
        const auto looks = view->ViewOf(piece)->GetAllInChildren<Looks>();
        if (!piece.Has(LayerKind::LOCK) && looks.size() == 2 && looks[1]->object->Need<SpriteRenderer>().color.a == 1) opens += 0.03f;
    } while (core->ProcessManager.ProcessExists());
    CHECK(opens == doctest::Approx(2.1).epsilon(0.05));
}

TEST_CASE("Each empty place beside the board gets its part of the outline") {
    auto board = [](std::initializer_list<Point> cells) {
        PointGrid<bool> isBoard(3, 3);
        for (Point cell : cells) isBoard[cell] = true;
        return isBoard;
    };
    const auto one = board({{0, 0}}), bend = board({{0, 0}, {1, 0}, {0, 1}});
    const auto ring = board({{0, 0}, {1, 0}, {2, 0}, {0, 1}, {2, 1}, {0, 2}, {1, 2}, {2, 2}});
    const std::tuple<const PointGrid<bool>*, Point, CellBorderImgInfo> cases[] = {
        {&one, {1, -1}, {"01", 0}},       {&one, {1, 1}, {"01", 90}},  {&one, {-1, 1}, {"01", 180}}, {&one, {-1, -1}, {"01", 270}},
        {&one, {-1, 0}, {"02", 0}},       {&one, {0, -1}, {"02", 90}}, {&one, {1, 0}, {"02", 180}},  {&one, {0, 1}, {"02", 270}},
        {&bend, {1, 1}, {"03", 0, true}}, {&ring, {1, 1}, {"10", 0}}};
    for (auto& [isBoard, place, piece] : cases) {
        CAPTURE(place.ToString());
        CHECK(CellBorderManager::FindMatching(*isBoard, place) == piece);
    }
    CHECK_FALSE(CellBorderManager::FindMatching(one, {2, 2}));
    // Whatever the shape, no place that touches the board is left without a frame.
    for (int around = 1; around < 256; ++around) {
        PointGrid<bool> isBoard(3, 3);
        for (int i = 0, bit = 0; i < 9; ++i)
            if (i != 4) isBoard[{i % 3, i / 3}] = around >> bit++ & 1;
        CAPTURE(around);
        CHECK(CellBorderManager::FindMatching(isBoard, {1, 1}));
    }
    ShownLevel level("moves 20\ncolours R G B\ngoal COLOR R 400\nboard\n? ? ?\n? ? ?");
    CHECK(level.view->object->GetAllInChildren<CellBorder>().size() == 5 * 4); // the board's cells and all places around them
}

TEST_CASE("Two merged rainbows begin to spin in their old position, side by side or one above the other") {
    for (auto [first, second, angle] : {std::tuple(Point(2, 3), Point(3, 3), 0.0f), {Point(2, 3), Point(2, 2), 90.0f}}) {
        CAPTURE(angle);
        ShownLevel level(twoBigBombs);
        GameCore& core = *level.core;
        core.FixedUpdate();
        for (Point pos : {first, second}) core.Grid.GetCell(pos).Chip = &LogicFactory::CreateBonusChip(core, pos, BonusType::LIGHTNING);
        core.DoSwap(core.Grid.GetCell(first), core.Grid.GetCell(second), SwapReason::PLAYER);
        for (int i = 0; i < 10; ++i) core.FixedUpdate();
        SceneObject* pair = level.view->object->Find("DoubleRainbowFx");
        REQUIRE(pair);
        CHECK(pair->transform->LocalAngle() == doctest::Approx(angle));
    }
}

TEST_CASE("A rocket or an arrow that goes off shrinks, so that the rocket is visible until it takes off") {
    for (const char* bonus : {"PLANE", "LINE_H", "LINE_V"}) {
        CAPTURE(std::string(bonus));
        ShownLevel level(fmt::format("moves 20\ncolours R G B Y O\ngoal COLOR R 400\nboard\nR G B Y O\nB Y {} R G\nO R B G Y", bonus));
        auto& [world, view, core] = level;
        while (!core->InputManager.IsInputAllowed()) core->FixedUpdate();
        const SceneObject& looks = *view->ViewOf(*core->Grid.GetCell({2, 1}).Chip)->GetInChildren<Looks>()->object;
        core->InputManager.OnDoubleClick({2, 1});
        while (core->Grid.GetCell({2, 1}).Chip) core->FixedUpdate();
        world.Frame();
        CHECK(looks.Need<SpriteRenderer>().color.a == 1);
        world.Run(0.33f);
        CHECK(looks.transform->LocalScale().x < 0.7f);
    }
}

TEST_CASE("A rocket shows the bonus that it carries") {
    for (auto [bonus, picture] : {std::pair(BonusType::NONE, "nothing"), {BonusType::BOMB, "bomb"}}) {
        ShownLevel level(twoBigBombs);
        level.view->Show({.kind = Visual::Kind::plane, .frames = 30, .from = {0, 0}, .to = {5, 5}, .luggage = bonus});
        level.world.Frame();
        std::vector<std::string> carried;
        for (Transform* part : World::FindAll<Transform>())
            if (part->object->name == "PREF_FX_PlaneFly") {
                const SceneObject* load = part->object->Find("luggage");
                carried.push_back(load->IsActive() ? load->Need<SpriteRenderer>().sprite->name : "nothing");
            }
        CHECK(carried == std::vector<std::string>{picture});
    }
}

TEST_CASE("The paw flies to the fox, and the feather to the bird") {
    for (auto& [animal, gift, effect] : {std::tuple("FOX", "FOXMOVE", "paw"), std::tuple("BIRD", "BIRDMOVE", "feather")}) {
        ShownLevel level(
            fmt::format("moves 20\ncolours R G B Y O\ngoal COLOR R 400\nboard\nB Y O\nY B Y\nB {} O\n{}:R G R\nY R O", animal, gift));
        auto& [world, view, core] = level;
        const SpriteRef mark = Sprite::Find(std::string("mark-") + effect); // either on its piece or in flight
        core->InputManager.OnSwap({1, 3}, {1, 4}, Point::NaN());
        bool isSeen = false;
        do {
            core->FixedUpdate();
            world.Frame();
            for (auto* burst : view->object->GetAllInChildren<Particles>()) isSeen |= burst->effect == effect;
            CHECK(std::ranges::count(view->object->GetAllInChildren<SpriteRenderer>(), mark, &SpriteRenderer::sprite) <= 1);
        } while (core->ProcessManager.ProcessExists());
        CHECK(isSeen);
    }
}

TEST_CASE("For developers, cells and pieces show what they are doing, until the level ends") {
    ShownLevel level(twoBigBombs);
    auto& [world, view, core] = level;
    auto text = [&](SceneObject* at) { return at && at->GetInChildren<Label>() ? at->GetInChildren<Label>()->Text() : "none"; };
    Cell& cell = core->Grid.GetCell({3, 5});
    const SceneObject* piece = view->ViewOf(*cell.Chip);
    core->FixedUpdate();
    world.Frame();
    CHECK(text(view->ViewOf(*cell.Chip)) == "none");
    view->DebugCellVisualizer = view->DebugChipVisualizer = true;
    cell.AddState(CellState::LOCK_FROM_FALL_IN_ME);
    cell.AddState(CellState::LOCK_FROM_FALL_FROM_ME);
    cell.HasSlowFallFromMeNow = true;
    cell.Chip->AddState(ChipState::FALLING);
    cell.Chip->AddState(ChipState::FREEZED);
    core->FixedUpdate();
    world.Run(0.1f);
    CHECK(text(view->object->Find("cell 3:5")) == "Lin LfrS!");
    CHECK(text(const_cast<SceneObject*>(piece)) == " 3:5FFr");
    view->Close();
    world.Frame();
    CHECK_FALSE(view->object->GetInChildren<Label>());
}

TEST_CASE("Gold shines when the last turf over it is removed") {
    ShownLevel level("moves 20\ncolours R G B Y O\ngoal GOLDBAR\nboard\nR G R Y\nB R B O\n\nturf\n11..\n....\n\ngold\naa..\n....");
    auto& [world, view, core] = level;
    core->InputManager.OnSwap({1, 0}, {1, 1}, Point::NaN());
    Visual flight{};
    view->onFlight = [&](const Visual& visual) { flight = visual; };
    bool shines = false;
    do {
        core->FixedUpdate();
        world.Frame();
        for (auto* burst : view->object->GetAllInChildren<Particles>()) shines |= burst->effect == "gold";
    } while (core->ProcessManager.ProcessExists());
    CHECK(shines);
    // `from` and `to` are the two cells that the gold covers. Its flight begins in the middle between them.
    CHECK(flight.from == Point(0, 0));
    CHECK(flight.to == Point(1, 0));
}
