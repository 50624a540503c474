#include "match3/board/LevelText.h"
#include "match3/screens/BoardView.h"
#include "match3/screens/Match3Components.h"
#include "match3/screens/Match3Utils.h"
#include "tests/TestWorld.h"
#include "ui/UiComponents.h"

TEST_CASE("Pieces come to rest where they belong, though the board's clock stops under a banner") {
    TestWorld world;
    static const bool started = (AddUiComponentTypes(), AddMatch3ComponentTypes(), true);
    static_cast<void>(started);
    auto& view = SceneObject::New("Board").Add<BoardView>();
    GameCore core({.views = &view}, StartLevel(std::make_shared<LevelStructure>(LevelText::Parse(R"(moves 20
colours R G B Y O
goal COLOR R 400

board
? ? ? ? ? ?
? ? ? ? ? ?
? ? ? ? ? ?
? ? BIG_BOMB BIG_BOMB ? ?
? ? ? ? ? ?
? ? ? ? ? ?
)", "rest").record), 0, Match3GameReason::Common, {}, 3));
    view.Open(core);
    core.StartGame();
    core.InputManager.OnSwap({2, 3}, {3, 3}, Point::NaN());
    do {
        core.FixedUpdate();
        world.Frame();
    } while (core.ProcessManager.ProcessExists());
    CHECK(view.IsMoving());                             // the last ones have just landed
    world.Run(2);
    CHECK_FALSE(view.IsMoving());
    core.Grid.ForeachExistingChip([&](const Chip& chip) { CHECK((Vec2(view.ViewOf(chip)->transform->Position()) - Vec2(Match3Utils::GridToWorld(chip.Pos))).Length() < 0.001f); });
    view.Close();
}
