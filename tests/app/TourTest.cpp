#include "app/ShellPopups.h"
#include "commands/families/Bonuses.h"
#include "engine/files/Files.h"
#include "tests/app/FreshGame.h"
#include "tests/helpers/ContentFolder.h"
#include "tests/helpers/RunningEvents.h"
#include "tests/helpers/ScriptedPlayer.h"
#include "tests/helpers/TempFolder.h"
#include "ui/services/People.h"

namespace {

// All of the game's content except for one file.
struct ContentWithout {
    explicit ContentWithout(const std::string& file) {
        std::vector<std::string> copies;
        for (auto& folder : former) {
            const std::filesystem::path copy = copies.emplace_back((place.path / std::to_string(copies.size())).string());
            for (auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
                const auto inside = entry.path().lexically_relative(folder);
                if (!entry.is_regular_file() || inside == file) continue;
                std::filesystem::create_directories((copy / inside).parent_path());
                std::filesystem::create_symlink(entry.path(), copy / inside);
            }
        }
        Resources::SetFolders(copies);
    }
    ~ContentWithout() { Resources::SetFolders(former); }

    const std::vector<std::string> former = Resources::SetFolders({});
    const TempFolder place;
};

}

TEST_CASE("The frame that reads a gesture also shows its effect") {
    FreshGame fresh;
    ScriptedPlayer hand(*fresh.game);
    hand.Start();
    hand.WaitForLevel();
    while (World::FindFirst<TutorialMatch3>() || !GameCore::IsMatch3() || !GameCore::Instance().InputManager.IsInputAllowed() ||
           Pointer::IsOverUi()) {
        if (auto* lesson = World::FindFirst<TutorialMatch3>(); lesson && lesson->CurrentStep()) hand.DoLesson(*lesson->CurrentStep());
        fresh.Frame();
    }
    GameCore& core = GameCore::Instance();
    auto* board = World::FindFirst<BoardView>();
    auto all = core.HintManager.GetAllPossibleMoves(false);
    const Move move = core.HintManager.GetBestMoveForHint(all);
    REQUIRE(!move.IsDoubleClick());

    Pointer::Down(Match3Utils::GridToScreen(move.Pos1));
    fresh.Frame();
    CHECK(board->SelectionMark() == nullptr);
    Pointer::Up(Match3Utils::GridToScreen(move.Pos1));
    fresh.Frame();
    CHECK(board->SelectionMark() != nullptr); // a tap: the marker appears

    fresh.Run(0.6f); // too late for a double tap
    SceneObject* piece = board->ViewOf(*core.Grid.GetCell(move.Pos1).Chip);
    const Vec2 before = piece->transform->Position();
    Pointer::Down(Match3Utils::GridToScreen(move.Pos1));
    fresh.Frame(0.016f);
    Pointer::Move(Match3Utils::GridToScreen(move.Pos2));
    fresh.Frame(0.016f);
    CHECK(Vec2(piece->transform->Position()) != before); // a drag: the piece is moving
}

TEST_CASE("A quick swipe also works in a lesson, but only on the cells that the lesson allows") {
    FreshGame fresh;
    ScriptedPlayer hand(*fresh.game);
    hand.Start();
    hand.WaitForLevel();
    hand.Wait("the lesson", [] { return World::FindFirst<TutorialMatch3>(); });
    hand.Frames(0.7f);
    // The finger goes down on the cell {5, 3}. One frame later, it is already on `seenAt`.
    for (auto [seenAt, isOpen] : {std::pair(Point{5, 6}, false), {Point{2, 3}, true}}) {
        hand.Play({{5, 3}, seenAt});
        CHECK(GameCore::Instance().InputManager.IsInputAllowed() == !isOpen); // no input while the pieces swap
    }
}

// Counts how often the game tries to offer the player a shortcut or messages: once when the win screen opens, and again in the town.
struct CountedOffers : IgSocialModule {
    int count = 0;
    void MaybeCreateShortcutOrSubscribeBot() override { ++count; }
};

TEST_CASE("A win is saved as a whole when its screen opens, and nothing of it earlier") {
    FreshGame fresh;
    ScriptedPlayer hand(*fresh.game);
    hand.WinFirstLevels(2);
    BeginRaceAndPiggy(*fresh.game);
    PlayerDto before; // the save after the last fireworks, as a crash would leave it
    const ListenerId listener = Match3EventManager::OnEventAction.Add([&](const Match3Event& event) {
        if (event.kind == Match3Event::OnWin) before = fresh.Saved();
    });
    hand.OpenNextLevel();
    hand.WaitForLevel();
    const auto offers = std::make_shared<CountedOffers>();
    fresh.game->app.Register<IgSocialModule>(offers);
    REQUIRE(hand.PlayBoard() == ScriptedPlayer::End::won);
    CHECK(offers->count == 1);
    Match3EventManager::OnEventAction.Remove(listener);
    const PlayerDto after = fresh.Saved();
    auto amount = [](const PlayerDto& player, const std::string& id) {
        auto item = std::ranges::find(player.items, id, &ItemDto::id);
        return item == player.items.end() ? 0 : item->count.value_or(0);
    };
    auto wins = [](const PlayerDto& player) { return player.levels ? std::ranges::count(*player.levels, true, &ZqLevelDto::complete) : 0; };
    const int coins = amount(after, "coin") - amount(before, "coin");
    CHECK(wins(before) == 2);
    CHECK(wins(after) == 3);
    CHECK(amount(after, "bomb") == amount(before, "bomb") + 3);
    CHECK(coins >= 50);
    const Player was(fresh.game->platform, before), is(fresh.game->platform, after);
    CHECK(was.bundleEvents.Get(raceId).boatRace.GetScore() == 0);
    CHECK(is.bundleEvents.Get(raceId).boatRace.GetScore() == 1);
    CHECK(was.piggyBank.coins == 0);
    CHECK(is.piggyBank.coins == 3 * coins);

    // The counter on screen only changes when the flying coins have landed.
    auto& counter = *World::FindFirst<WinScreen>()->coinsPane->numberTxt;
    CHECK(counter.Text() == std::to_string(amount(before, "coin")));
    hand.TakeWin();
    for (const char* item : {"coin", "bomb"}) CHECK(amount(fresh.Saved(), item) == amount(after, item));
}

TEST_CASE("A first level whose screens are broken leads to the map, and one log line names the file") {
    FreshGame fresh;
    ContentFolder content("templates/HudTrick.json", "{");
    ScriptedPlayer hand(*fresh.game);
    hand.Start();
    hand.Wait("the map", [&] { return fresh.game->fsm.Get<TownState>(); });
    const auto errors = fresh.TakeErrors();
    REQUIRE(errors.size() == 1);
    CHECK(errors[0] == Containing("templates/HudTrick.json"));
    CHECK_FALSE(UiManager::GetUI<CurtainUI>());
    CHECK(World::FindFirst<TownMain>()->playBtn->object->IsActive());
}

TEST_CASE("A level that has no screen or can't be built leads back to the map: one line in the log names the file, and nothing is lost") {
    struct {
        std::string file;
        std::optional<std::string> text; // none: the file is missing
        std::string named;
    } const cases[] = {{"templates/Prefabs/UI/Match3MainUI.json", {}, "Prefabs/UI/Match3MainUI"},
                       {"templates/Prefabs/Match3Elements/Board.json", "{", "Prefabs/Match3Elements/Board.json"},
                       {"levels/campaign/9.level", "moves 9\n\nboard\n? ? ?\n? ? ?\n", "levels/campaign/9.level"}};
    for (auto& [file, text, named] : cases) {
        CAPTURE(file);
        FreshGame fresh;
        fresh.ToMap(5);
        fresh.game->commands.ExecuteOrFail(AddTutorRewardCommand{{ItemReward(ItemId::bomb, 1)}});
        std::optional<ContentFolder> broken;
        std::optional<ContentWithout> incomplete;
        if (text) broken.emplace(file, *text);
        else incomplete.emplace(file);
        fresh.game->levels.Forget(9);
        const int lives = fresh.game->boardPlayer.LivesLeft();
        fresh.game->PlayLevel(StartLevel(fresh.game->levels.GetLevelStructure(9), 0, Match3GameReason::Common, {{BoosterId::BOMB}}, {}, {},
                                         TownInfos::firstBuildingId));
        fresh.Run(5);
        const auto errors = fresh.TakeErrors();
        REQUIRE(errors.size() == 1);
        INFO(errors[0]);
        CHECK(errors[0] == Containing(named));
        CHECK(fresh.game->fsm.Get<TownState>());
        CHECK_FALSE(UiManager::GetUI<CurtainUI>());
        CHECK(World::FindFirst<TownMain>()->playBtn->object->IsActive());
        CHECK(fresh.game->boardPlayer.LivesLeft() == lives);
        CHECK(fresh.game->boardPlayer.AttemptsAtLevel(9) == 0);
        CHECK(fresh.game->playerProxy.Get().items.GetAmount(ItemId::bomb) == 1);
    }
}

TEST_CASE("A level whose result can't be saved still leads to the map, with one line in the log") {
    FreshGame fresh;
    fresh.ToMap(3);
    ScriptedPlayer hand(*fresh.game);
    for (bool givesUp : {false, true}) {
        CAPTURE(givesUp);
        constexpr int unknownEvent = 77;
        fresh.game->PlayLevel(
            StartLevel(fresh.game->levels.GetLevelStructure(4), 0, Match3GameReason::LevelOfTheDayEvent, {}, {}, unknownEvent));
        hand.WaitForLevel();
        hand.Wait("the first move", [] { return GameCore::Instance().InputManager.IsInputAllowed() && !Pointer::IsOverUi(); });
        if (givesUp) {
            GameCore::Instance().TurnsManager.turns = 1;
            REQUIRE(hand.PlayBoard(true) == ScriptedPlayer::End::outOfMoves);
            hand.GiveUp();
        } else {
            Settings& settings = *UiManager::GetUI<Match3MainUI>()->settingsPanel;
            hand.Tap(*settings.toggle);
            hand.Frames(0.5f);
            hand.Tap(*settings.exit);
        }
        hand.Wait("the map", [&] { return fresh.game->fsm.Get<TownState>(); });
        CHECK(fresh.TakeErrors().size() == givesUp); // leaving before the first move saves nothing, so it logs no error
    }
}

TEST_CASE("A level whose final screens are broken still ends on the map, with one line in the log and nothing lost") {
    struct {
        std::string screen;
        bool wins;
    } const cases[] = {{"Prefabs/UI/PREF_UI_Match3_LevelsCompleteUI", true},
                       {"WinScreen", true},
                       {"NewBoosterPopup", true},
                       {"PreDefeatPopup", false},
                       {"RetryMatch3Popup", false}};
    for (auto& [screen, wins] : cases) {
        CAPTURE(screen);
        FreshGame fresh;
        ScriptedPlayer hand(*fresh.game);
        hand.WinFirstLevels(2);
        hand.OpenNextLevel();
        hand.WaitForLevel();
        ContentFolder content("templates/" + screen + ".json", "{");
        const int bombs = fresh.game->playerProxy.Get().items.GetAmount(ItemId::bomb);
        GameCore& core = GameCore::Instance();
        hand.Wait(
            "the map",
            [&] {
                if (fresh.game->fsm.Get<TownState>()) return true;
                if (!GameCore::IsMatch3()) return false;
                if (auto* lesson = World::FindFirst<TutorialMatch3>()) {
                    if (lesson->CurrentStep()) hand.DoLesson(*lesson->CurrentStep());
                } else if (auto* win = World::FindFirst<WinScreen>()) {
                    if (win->tapToContinueTxt->object->IsActive()) hand.TapAt({960, 200});
                } else if (auto* offer = World::FindFirst<PreDefeatPopup>()) {
                    hand.TapAt(Hand::PlaceOf(*offer->closeBtn));
                } else if (auto* retry = World::FindFirst<RetryMatch3Popup>()) {
                    hand.TapAt(Hand::PlaceOf(*retry->closeBtn));
                } else if (core.InputManager.IsInputAllowed() && core.ProcessManager.FieldIsStable() && !Pointer::IsOverUi()) {
                    if (!wins) core.TurnsManager.turns = 1;
                    if (auto move = ScriptedPlayer::ChooseMove(core, !wins)) hand.Play(*move);
                }
                return false;
            },
            600);
        CHECK(fresh.TakeErrors().size() == 1);
        const Player& player = fresh.game->playerProxy.Get();
        CHECK(player.CampaignProgress() == (wins ? 3 : 2));
        CHECK(player.items.GetAmount(ItemId::bomb) == bombs + (wins ? 3 : 0));
    }
}

TEST_CASE("A trick can be aimed, is explained and used, and costs one item") {
    FreshGame fresh;
    ScriptedPlayer hand(*fresh.game);
    hand.WinFirstLevels(1);
    fresh.game->commands.ExecuteOrFail(AddTutorRewardCommand{{ItemReward(ItemId::hammer, 3), ItemReward(ItemId::hand, 1)}});
    hand.OpenNextLevel();
    hand.WaitForLevel();
    auto isMyTurn = [] {
        return GameCore::Instance().InputManager.IsInputAllowed() && GameCore::Instance().ProcessManager.FieldIsStable() &&
               !Pointer::IsOverUi();
    };
    while (World::FindFirst<TutorialMatch3>() || !isMyTurn()) {
        if (auto* lesson = World::FindFirst<TutorialMatch3>(); lesson && lesson->CurrentStep()) hand.DoLesson(*lesson->CurrentStep());
        fresh.Frame();
    }
    GameCore& core = GameCore::Instance();
    auto* ui = UiManager::GetUI<Match3MainUI>();
    const int moves = core.TurnsManager.turns;
    hand.Tap(*ui->tricks[0]);
    CHECK(UiManager::GetUI<Match3TrickUsageHintUI>());
    hand.Frames(0.5f);
    CHECK(World::FindFirst<Match3Background>()->dark->color.a == doctest::Approx(0.9f));
    hand.TapAt(Match3Utils::GridToScreen({4, 4}));
    hand.Frames(0.5f);
    CHECK_FALSE(UiManager::GetUI<Match3TrickUsageHintUI>());
    hand.Wait("the blow", isMyTurn);
    CHECK(fresh.game->playerProxy.Get().items.GetAmount(ItemId::hammer) == 2);
    CHECK(core.TurnsManager.turns == moves);

    hand.Tap(*ui->tricks[2]); // selects the hand; the second tap deselects it
    hand.Frames(0.4f);
    hand.Tap(*ui->tricks[2]);
    hand.Frames(0.5f);
    CHECK(fresh.game->playerProxy.Get().items.GetAmount(ItemId::hand) == 1);
    CHECK_FALSE(UiManager::GetUI<Match3TrickUsageHintUI>());

    // The hammer stays selected while the phone is turned.
    hand.Tap(*ui->tricks[0]);
    hand.Frames(0.5f);
    Screen::SetDeviceSize({1080, 1920});
    hand.Frames(0.5f);
    hand.TapAt(Match3Utils::GridToScreen({4, 4}));
    hand.Frames(0.5f);
    CHECK(fresh.game->playerProxy.Get().items.GetAmount(ItemId::hammer) == 1);
    CHECK(ui->leftPanel->object->Need<CanvasGroup>().alpha == 1);
    Screen::SetDeviceSize({1920, 1080});
}

TEST_CASE("A level file that can't be read counts as missing, unless the level's pack can replace it") {
    FreshGame fresh;
    ContentFolder content("levels/campaign/1.level", "rubbish");
    for (const char* file : {"pack1.bytes", "made-from"}) content.Write(std::string("Match3Levels/") + file, "");
    ScriptedPlayer hand(*fresh.game);
    hand.Start();
    hand.Wait("the map", [&] { return fresh.game->fsm.Get<TownState>(); });
    CHECK(fresh.TakeErrors().size() == 1);
    CHECK_FALSE(UiManager::GetUI<CurtainUI>());
    hand.OpenNextLevel(); // the town offers another level, which can be played
    CHECK(fresh.game->playerProxy.Get().buildings.GetLevelNum(TownInfos::firstBuildingId) != 1);
}

TEST_CASE("However often \"play\" is tapped, the map opens one popup, and the curtain blocks taps before it is visible") {
    FreshGame fresh;
    ScriptedPlayer hand(*fresh.game);
    hand.WinFirstLevels(1);
    auto* town = World::FindFirst<TownMain>();
    for (int popups = 0; popups < 2; ++popups) { // twice, so that all scenes of the story have been shown
        hand.Wait("the next level's popup", [&] { return hand.DoTown(); }, 100);
        hand.Tap(*hand.Wait<BuildingAvailablePopup>().closeBtn);
        hand.Frames(0.5f);
    }
    REQUIRE_FALSE(town->IsBusy());
    const Vec2 play = Hand::PlaceOf(*town->playBtn);
    for (int taps = 0; taps < 3; ++taps) hand.TapAt(play);
    hand.Frames(0.5f);
    // "Play" opens the popup of the house that has an arrow, because its level gives a missing material.
    CHECK(World::FindAll<BuildingAvailablePopup>(true).size() == 1);
    CHECK_FALSE(World::FindFirst<BuildingBrokenPopup>(true));
    hand.Tap(*hand.Wait<BuildingAvailablePopup>().closeBtn);
    hand.Frames(0.5f);

    town->OpenBuildingAvailablePopup(TownInfos::firstBuildingId);
    hand.Tap(*hand.Wait<BuildingAvailablePopup>().playBtn);
    REQUIRE(UiManager::GetUI<CurtainUI>()); // doesn't wait until the popup has closed
    CHECK(UiManager::GetUI<CurtainUI>()->object->Need<CanvasGroup>().alpha == 0);
    hand.TapAt(play);
    hand.Frames(0.5f);
    CHECK(World::FindAll<BuildingAvailablePopup>(true).empty());
}

TEST_CASE("Without a curtain the player still gets to a level and back, with one line in the log each time") {
    FreshGame fresh;
    ContentFolder content("templates/Prefabs/UI/PREF_UI_CurtainUI.json", "{");
    ScriptedPlayer hand(*fresh.game);
    hand.Start();
    hand.Wait("the level", [&] { return fresh.game->fsm.Get<Match3State>(); });
    CHECK(fresh.TakeErrors().size() == 1);
    fresh.game->GoToTown(nullptr);
    hand.Wait("the map", [&] { return fresh.game->fsm.Get<TownState>(); });
    CHECK(fresh.TakeErrors().size() == 1);
    CHECK_FALSE(World::FindFirst<AppStartScreen>());
}

TEST_CASE("A level of the day never gives a new booster, whatever its number") {
    FreshGame fresh;
    fresh.ToMap(3);
    constexpr int unknownEvent = 77;
    fresh.game->PlayLevel(
        StartLevel(fresh.game->levels.GetLevelStructure(3), 0, Match3GameReason::LevelOfTheDayEvent, {}, {}, unknownEvent));
    fresh.Run(5);
    REQUIRE(fresh.game->fsm.Get<Match3State>());
    fresh.game->boardCommands.StoreWin(GameCore::Instance().GameStatistics, 50, false);
    CHECK(fresh.game->playerProxy.Get().items.GetAmount(ItemId::bomb) == 0);
    CHECK(fresh.TakeErrors().size() == 1); // the error about the event that doesn't exist
}

TEST_CASE("The town opens at each jump point") {
    FreshGame fresh;
    fresh.ToMap("level-2");
    ScriptedPlayer hand(*fresh.game);
    for (const JumpPoint& point : JumpPoints::All()) {
        CAPTURE(point.name);
        JumpPoints::Run(fresh.game->context, fresh.game->commands, fresh.game->changes, point.name);
        fresh.game->GoToTown(nullptr);
        hand.Wait("the map", [&] { return fresh.game->fsm.Get<TownState>() && !UiManager::GetUI<CurtainUI>(); });
        CHECK(World::FindFirst<TownMain>()->Manager().townId == fresh.game->playerProxy.Get().ActiveTownId());
    }
}

TEST_CASE("A broken daily gift is logged once, and the town works without it") {
    FreshGame fresh;
    ContentFolder broken("templates/DailyGiftPopup.json", "{");
    fresh.ToMap("bakery");
    ScriptedPlayer(*fresh.game).Rest();
    const std::vector<std::string> errors = fresh.TakeErrors();
    REQUIRE(errors.size() == 1);
    CHECK(errors[0] == StartingWith("TownAutoTasks: daily gift: "));
    CHECK(errors[0] == Containing("templates/DailyGiftPopup.json"));
}

TEST_CASE("A damaged town shows a message, and opens as soon as its file is repaired") {
    for (std::string file :
         {"scenes/Town.json", "templates/Towns/town-1-hotel-broken.json", "templates/Towns/town-1-bridge-across-restored.json"}) {
        CAPTURE(file);
        FreshGame fresh;
        fresh.ToMap("hotel");
        std::optional<ContentFolder> damaged;
        damaged.emplace(file, "{");
        fresh.game->GoToTown(nullptr);
        fresh.Run(3);
        auto* message = World::FindFirst<MessagePopup>();
        REQUIRE(message);
        CHECK(message->text->Text() == NLS::GetText("connection.damaged"));
        CHECK(fresh.TakeErrors().size() == 1);
        damaged.reset();
        message->button->Press();
        fresh.Run(3);
        CHECK(fresh.game->fsm.Get<TownState>());
        CHECK_FALSE(UiManager::GetUI<CurtainUI>());
    }
}
