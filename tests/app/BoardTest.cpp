#include "commands/families/Bonuses.h"
#include "engine/draw/SceneDrawing.h"
#include "tests/app/FreshGame.h"
#include "tests/helpers/BusyBoard.h"
#include "tests/helpers/ContentFolder.h"
#include "tests/helpers/DeveloperHand.h"
#include "tests/helpers/ScriptedPlayer.h"
#include "tests/helpers/TempFolder.h"
#include "tutorial/LessonPicture.h"
#include "ui/events/UIEvents.h"
#include "ui/services/Offers.h"

namespace {

// Gives the game access to its content until the test calls TakeAway. After that, the game can't load anything.
struct ContentToTakeAway {
    ContentToTakeAway() {
        std::vector<std::string> links;
        for (auto& folder : Resources::SetFolders({})) {
            former.push_back(folder);
            links.push_back((place.path / std::to_string(links.size())).string());
            std::filesystem::create_directory_symlink(folder, links.back());
        }
        Resources::SetFolders(links);
    }
    ~ContentToTakeAway() {
        TakeAway();
        Resources::SetFolders(former);
    }
    void TakeAway() { std::filesystem::remove_all(place.path); }

    std::vector<std::string> former;
    TempFolder place;
};

bool IsPlayersTurn() {
    return GameCore::Instance().InputManager.IsInputAllowed() && !Pointer::IsOverUi() && !UiManager::GetUI<Match3_StripUI>()->IsShowed();
}
const LessonStep* CurrentLessonStep() {
    auto* lesson = World::FindFirst<TutorialMatch3>();
    return lesson ? lesson->CurrentStep() : nullptr;
}

// A level in which many things can happen, ready for the player's first move.
struct BusyLevel : FreshGame {
    BusyLevel() {
        hand.Start();
        hand.WaitForLevel();
        hand.Wait("the first move", IsPlayersTurn);
    }
    ContentFolder busy{"levels/campaign/1.level", busyBoard};
    ScriptedPlayer hand{*game};
};

}

TEST_CASE("The first cascade of a level loads no files and creates no effects") {
    FreshGame fresh;
    ContentFolder busy("levels/campaign/1.level", busyBoard);
    ContentToTakeAway content;
    ScriptedPlayer hand(*fresh.game);
    hand.Start();
    hand.WaitForLevel();
    hand.Wait("the first move", IsPlayersTurn);
    auto& board = *World::FindFirst<BoardView>();
    const int made = board.Effects().Made();
    content.TakeAway();
    hand.Play(busyMove);
    const GameCore& core = GameCore::Instance();
    hand.Wait("rest", [&] { return core.TurnsManager.movesMade == 1 && !core.ProcessManager.ProcessExists() && !board.IsMoving(); });
    CHECK(core.LevelTasksProgress.Tasks[0].CurrentAmount < core.LevelTasksProgress.Tasks[0].InitialAmount - 5);
    CHECK(board.Effects().Made() == made);
    CHECK(fresh.TakeWarnings().empty());
}

TEST_CASE("While the player thinks about a move, most frames are the same as the last one, even if a hint is shown") {
    BusyLevel level;
    constexpr int frames = 30 * 60;
    int drawn = 0;
    for (int i = 0; i < frames; ++i) {
        Engine::Frame(1.0 / 60);
        drawn += SceneDrawing::Draw();
    }
    CHECK(drawn < frames / 2);
}

TEST_CASE("A piece follows the mouse only while the button is held") {
    BusyLevel level;
    ScriptedPlayer& hand = level.hand;
    const Vec2 besideBoard = UiManager::GetUI<Match3MainUI>()->goalsCard->WorldRect().Center();
    REQUIRE(!Pointer::HitsAt(besideBoard).empty());
    Pointer::Down(Match3Utils::GridToScreen({4, 4})); // dragged out of the board, the piece matches nothing and returns
    hand.Frames(0.1f);
    Pointer::Up(besideBoard);
    hand.Frames(1);
    Pointer::Move(Match3Utils::GridToScreen(busyMove.Pos1));
    hand.Frames(0.5f);
    CHECK(GameCore::Instance().TurnsManager.movesMade == 0);
    hand.Play(busyMove);
    CHECK(GameCore::Instance().TurnsManager.movesMade == 1);
}

TEST_CASE("The developers' key + clears the board except for the piece under the mouse") {
    const DeveloperHand developer;
    BusyLevel level;
    const Cell& kept = GameCore::Instance().Grid.GetCell({4, 3});
    const Chip* piece = kept.Chip;
    Pointer::Move(Match3Utils::GridToScreen(kept.Pos));
    level.hand.Press("Keypad +");
    CHECK(kept.Chip == piece);
    CHECK(GameCore::Instance().Grid.CountChipsByFunc([](const Chip&) { return true; }) == 1);
}

TEST_CASE("A trick hits nothing that was tapped before the trick was chosen, even in a slow frame") {
    BusyLevel level;
    ScriptedPlayer& hand = level.hand;
    level.game->commands.ExecuteOrFail(AdmSetItemsCommand{ItemId::hammer, 1, false});
    const Component& hammer = *UiManager::GetUI<Match3MainUI>()->tricks[0]->button;
    for (Vec2 place : {Match3Utils::GridToScreen(busyMove.Pos1), Hand::PlaceOf(hammer)}) {
        Pointer::Down(place);
        Pointer::Up(place);
    }
    hand.Frames(0.5f);
    CHECK(GameCore::Instance().TrickManager.IsInTrickMode());
    CHECK(level.game->playerProxy.Get().items.GetAmount(ItemId::hammer) == 1);
}

static std::string LevelWith(const std::string& lesson) {
    std::string text = "moves 20\ncolours R G B Y\ngoal COLOR R 400\nseed 7\n" + lesson + "\nboard\n";
    for (int row = 0; row < 5; ++row) text += "? ? ? ? ? ?\n";
    return text;
}
static void BeginLesson(ScriptedPlayer& hand) {
    hand.Start();
    hand.WaitForLevel();
    hand.Wait("the lesson", CurrentLessonStep);
}

TEST_CASE("When a trick's free time ends, its real number is shown again, and a lesson stops asking for it") {
    FreshGame fresh;
    fresh.game->commands.ExecuteOrFail(TransferRewardsCommand({UnlimitedItemsReward(ItemId::hammer, 900)}, StatRewardType::goal));
    ContentFolder level("levels/campaign/1.level", LevelWith(R"(lesson button hammer
lesson hammer 2,2
text tutor.lvl32.steps0.text.message
text tutor.lvl32.steps1.text.message
)"));
    ScriptedPlayer hand(*fresh.game);
    BeginLesson(hand);
    hand.Frames(2);
    CHECK(CurrentLessonStep()->move == "button hammer");
    const TrickSlot& hammer = *UiManager::GetUI<Match3MainUI>()->tricks[0];
    CHECK(hammer.countTxt->Text() == "999");
    Device::SetUtcTicks(Device::UtcTicks() + 900 * Device::ticksPerSecond); // the device has slept, with the level open
    hand.Frames(2);
    CHECK(hammer.plus->IsActive());
    hand.Play(ScriptedPlayer::ChooseMove(GameCore::Instance()).value());
    hand.Frames(1);
    CHECK(GameCore::Instance().TurnsManager.movesMade == 1);
}

TEST_CASE("A lesson skips steps that the board doesn't allow, leaves time to read each message and ends only once") {
    struct : UIEventSubscriber {
        int count = 0;
        void OnUiEvent(const UIEvent& event) override { count += event.Is<Match3TutorUnloaded>(); }
    } ends;
    ends.Subscribe();
    FreshGame fresh;
    ContentFolder level("levels/campaign/1.level", LevelWith(R"(lesson double 0,0
lesson read
lesson read
text tutor.lvl262.steps0.text.message
text tutor.lvl262.steps0.text.message
text tutor.lvl262.steps1.text.message
)"));
    ScriptedPlayer hand(*fresh.game);
    BeginLesson(hand);
    const LessonStep* first = CurrentLessonStep();
    CHECK(first->move == "read");
    hand.Frames(0.5f);
    const GameCore& core = GameCore::Instance();
    hand.Play(ScriptedPlayer::ChooseMove(core).value()); // the touch closes the message, and then makes the move
    hand.Wait("the move", [&] { return core.TurnsManager.movesMade == 1; }, 1);
    hand.Frames(0.5f);
    CHECK(CurrentLessonStep() == first + 1);
    hand.TapAt({30, 30});
    Match3EventManager::OnEvent({.kind = Match3Event::OnGridStable});
    CHECK(ends.count == 1);
}

TEST_CASE("When a lesson's own move wins the level, no message or offer interrupts the fireworks") {
    struct : DuvadeModule {
        int asked = 0;
        CommonPopup* CreateOfferPopup(const std::string& marker) override { return asked += marker == "startGame", nullptr; }
    } offers;
    FreshGame fresh;
    fresh.game->app.Register<DuvadeModule>(offers);
    ContentFolder level("levels/campaign/1.level", R"(moves 20
colours R G B Y
goal COLOR R 3
lesson swap 2,0 3,0
lesson read
text tutor.lvl1.steps0.text.message
text tutor.lvl1.steps1.text.message

board
R R G R B
G B Y G Y
B Y G B G
)");
    ScriptedPlayer hand(*fresh.game);
    BeginLesson(hand);
    hand.Play({{3, 0}, {2, 0}});
    hand.Wait("the win", [] { return GameCore::Instance().GameStatistics.gameResultState == Match3GameResult::PlayerWin; }, 5);
    hand.Frames(0.5f);
    CHECK_FALSE(World::FindFirst<TutorialMatch3>());
    CHECK(offers.asked == 0);
}

TEST_CASE("A lesson highlights the right cells in any window, and a player who ignores it can play on") {
    FreshGame fresh;
    ScriptedPlayer hand(*fresh.game);
    Screen::SetDeviceSize({1080, 1920});
    hand.Start();
    hand.WaitForLevel();
    auto isAt = [](const std::string& move) { return CurrentLessonStep() && CurrentLessonStep()->move == move; };
    hand.Wait("the first step", [&] { return isAt("swap 5,3 4,3"); });
    Screen::SetDeviceSize({1920, 1080}); // the window changes while Mila appears
    hand.Frames(0.5f);
    CHECK(World::FindFirst<LessonPicture>()->mila->GetRectTransform().WorldRect().y >= 0);
    Screen::SetDeviceSize({2560, 1080});
    Match3Camera::ZoomOut(1.5f);
    hand.Frames(0.1f);
    hand.Play({{5, 3}, {4, 3}});
    Match3Camera::ZoomOut(-1.5f);
    hand.Wait("the second step", [&] { return isAt("read"); }, 10);
    hand.Frames(0.5f);
    Screen::SetDeviceSize({844, 390});
    Screen::SetDpi(160); // the density of a phone
    hand.Frames(0.5f);
    CHECK(World::FindFirst<LessonPicture>()->bubble->WorldRect().Top() <= Screen::Size().y);
    Screen::SetDpi(0);
    const GameCore& core = GameCore::Instance();
    hand.Play(ScriptedPlayer::ChooseMove(core).value());
    hand.Wait("the second move", [&] { return core.TurnsManager.movesMade == 2; }, 2);
    hand.Wait("the end of the lesson", [] { return !World::FindFirst<TutorialMatch3>(); }, 2);
}

TEST_CASE("A lesson goes on when the player deselects its trick, and hints return when it ends") {
    FreshGame fresh;
    ScriptedPlayer hand(*fresh.game);
    hand.WinFirstLevels(1);
    fresh.game->commands.ExecuteOrFail(AddTutorRewardCommand{{ItemReward(ItemId::pick, 3)}});
    ContentFolder level("levels/campaign/24.level", R"(moves 20
colours R G B Y
goal COLOR R 400
lesson button pick
lesson pick 1,1
lesson read
text tutor.lvl24.steps0.text.message
text tutor.lvl24.steps1.text.message
text tutor.lvl262.steps0.text.message

board
? ? ? ? ? ?
? ? ? ? ? ?
? ? ? ? ? ?
)");
    auto play = [&] {
        fresh.game->PlayLevel(StartLevel(fresh.game->levels.GetLevelStructure(24), 0, Match3GameReason::Common));
        hand.WaitForLevel();
    };
    play();
    auto isAt = [](const std::string& move) { return CurrentLessonStep() && CurrentLessonStep()->move == move; };
    hand.Wait("the lesson", CurrentLessonStep);
    hand.DoLesson(*CurrentLessonStep());
    hand.Wait("the aim", [&] { return isAt("pick 1,1"); }, 5);
    hand.Press("Escape");
    hand.Wait("the last step", [&] { return isAt("read"); }, 1);
    hand.Frames(0.5f);
    CHECK_FALSE(GameCore::Instance().HintManager.Hint());
    hand.TapAt({30, 30});
    CHECK(GameCore::Instance().HintManager.Hint());

    fresh.game->GoToTown(nullptr);
    hand.WaitForMap();
    play(); // plays the level again, now without its lesson
    auto isMarked = [] {
        return std::ranges::any_of(World::FindAll<Animator>(), [](auto* one) {
            SceneObject* mark = one->object->Find("mark/swap");
            return mark && mark->IsActiveInTree();
        });
    };
    hand.Wait("the hint", [] { return GameCore::Instance().HintManager.Hint(); });
    hand.Wait("its mark", isMarked, 6.1f);
}

TEST_CASE("Lessons about tricks are played with a finger: first the highlighted button, then the highlighted cells") {
    static constexpr struct {
        int level;
        TrickId trick;
        ItemId item;
    } lessons[] = {{24, TrickId::pick, ItemId::pick}, {32, TrickId::hammer, ItemId::hammer}, {39, TrickId::hand, ItemId::hand}};
    FreshGame fresh;
    ScriptedPlayer hand(*fresh.game);
    hand.WinFirstLevels(1);
    for (auto& [level, trick, item] : lessons) {
        CAPTURE(level);
        fresh.game->commands.ExecuteOrFail(AddTutorRewardCommand{{ItemReward(item, 3)}});
        hand.Wait("the map", [&] { return fresh.game->fsm.Get<TownState>() && !UiManager::GetUI<CurtainUI>(); });
        fresh.game->PlayLevel(
            StartLevel(fresh.game->levels.GetLevelStructure(level), 0, Match3GameReason::Common, {}, {}, {}, TownInfos::firstBuildingId));
        hand.WaitForLevel();
        hand.Wait("the lesson", CurrentLessonStep);
        auto& ui = *UiManager::GetUI<Match3MainUI>();
        for (auto& slot : ui.tricks) {
            const auto hits = Pointer::HitsAt(slot->transform->Position());
            CHECK((Pointer::HandlerFor<PointerClickHandler>(hits.at(0)->object) == slot->object) == (slot->id == trick));
        }
        hand.DoLesson(*CurrentLessonStep());
        hand.Wait("the second step", [&] { return CurrentLessonStep() && !CurrentLessonStep()->move.starts_with("button"); }, 5);
        CHECK(ui.tricks[static_cast<size_t>(trick)]->button->TargetImage()->sprite.sprite == Sprite::Find("slot-chosen"));
        for (Vec2 window : {Vec2{3840, 1080}, {1080, 1920}}) {
            Screen::SetDeviceSize(window);
            hand.Frames(0.5f);
            CHECK(ui.leftPanel->object->Need<CanvasGroup>().alpha == 0); // hidden while Mila speaks there
        }
        REQUIRE(CurrentLessonStep());
        hand.DoLesson(*CurrentLessonStep());
        Screen::SetDeviceSize({1920, 1080});
        hand.Wait("the end of the lesson", [] { return !World::FindFirst<TutorialMatch3>(); }, 5);
        CHECK(fresh.game->playerProxy.Get().items.GetAmount(item) == 2);
        CHECK(ui.rightPanel->object->IsActive());
        hand.Frames(2);
        fresh.game->GoToTown(nullptr);
    }
}
