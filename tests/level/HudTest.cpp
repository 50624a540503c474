#include "commands/families/Bonuses.h"
#include "engine/sound/Mixer.h"
#include "level/Match3Screens.h"
#include "level/WinScreen.h"
#include "level/view/BoardPlace.h"
#include "level/view/BoardView.h"
#include "level/view/Match3Utils.h"
#include "match3/levelfiles/LevelText.h"
#include "tests/level/ScreensWorld.h"
#include "ui/tasks/SimpleUITask.h"

namespace {

// A level on the screen: the board, the cards beside it and the strips that slide over it, but without the rest of the game.
struct LevelOnScreen : ScreensWorld {
    explicit LevelOnScreen(const std::string& levels = "", int columns = 6, int rows = 5,
                           Match3GameReason reason = Match3GameReason::Replay, const std::string& moreGoals = "",
                           const std::string& lastRow = "")
        : ScreensWorld(levels) {
        std::string text = "hardness hard\nmoves 12\ncolours R G B Y O\ngoal COLOR R 1\n" + moreGoals + "\nboard\n";
        for (int y = 0; y < rows; ++y) {
            for (int x = 0; x < columns; ++x) text += "? ";
            text += "\n";
        }
        text += lastRow;
        auto record = std::make_shared<LevelStructure>(LevelText::Parse(text, "hud").record);
        record->GroupId = 1;
        board = SceneObject::New("Board").Add<BoardView>();
        core = std::make_unique<GameCore>(BoardContext{.screens = &screens, .views = board.get()}, StartLevel(record, 0, reason, {}, 5));
        hud = UiManager::GetUI<Match3MainUI>();
    }
    ~LevelOnScreen() { core.reset(); }
    void Step() { core->FixedUpdate(), Frame(); }
    template<class Condition> void StepUntil(Condition&& isThere) {
        for (int i = 0; !isThere(); ++i) {
            REQUIRE(i < 5000);
            Step();
        }
    }

    Match3Screens screens{app};
    Ref<BoardView> board;
    std::unique_ptr<GameCore> core;
    Ref<Match3MainUI> hud;
};

}

TEST_CASE("A finger that slides by a millimetre from one piece onto the next is still on the first one, so that a double tap is no swap") {
    LevelOnScreen level;
    Screen::SetDpi(480);
    const Vec2 border = (Match3Utils::GridToScreen({2, 2}) + Match3Utils::GridToScreen({3, 2})) / 2 - Vec2{3, 0};
    Pointer::Down(border, 1);
    level.Step();
    for (auto [slide, cell] : {std::pair(1.0f, Point(2, 2)), {2.0f, Point(3, 2)}}) { // millimetres
        Pointer::Move(border + Vec2{slide * Screen::Millimetre(), 0}, 1);
        level.Step();
        CHECK(level.screens.Pointer().cell == cell);
    }
}

TEST_CASE("The number of moves pulsates when three or fewer are left, but not while a trick is aimed") {
    LevelOnScreen level;
    struct {
        int turns;
        bool isAimed, beats;
    } const cases[] = {{4, false, false}, {3, false, true}, {1, true, false}, {1, false, true}};
    for (auto& [turns, isAimed, beats] : cases) {
        CAPTURE(turns);
        level.core->TurnsManager.turns = turns;
        level.hud->Shade(isAimed);
        level.Run(0.1f);
        CHECK((level.hud->movesAnimator->State() == "beating") == beats);
    }
}

TEST_CASE("However many tricks the player has, the number fits on its badge") {
    LevelOnScreen level;
    const TrickSlot& slot = *level.hud->tricks[0];
    const float badge = slot.countRoot->GetRectTransform().Size().x, full = slot.countTxt->ShownSize();
    for (const int count : {99, 128, 1250}) {
        CAPTURE(count);
        slot.countTxt->SetText(std::to_string(count));
        CHECK(slot.countTxt->PreferredSize().x * slot.countTxt->ShownSize() / full < badge - 10); // 10: the badge's rim
    }
}

TEST_CASE("The buttons beside the board click") {
    LevelOnScreen level;
    for (Btn* button : {level.hud->settingsPanel->toggle.get(), level.hud->tricks[0]->button.get()}) {
        const int before = Mixer::VoiceCount();
        button->Press();
        CHECK(Mixer::VoiceCount() == before + 1);
    }
}

TEST_CASE("A broken jar stays on its cell for a second before it flies to the goals") {
    LevelOnScreen level;
    level.core->Start<CollectLevelTask_LogicProcess>(level.core->LevelTasksProgress.Tasks[0], -1,
                                                     CollectLevelTask_LogicProcess::Flight::jar, Point(2, 3));
    const SceneObject* jar = level.hud->object->Find("flying");
    REQUIRE(jar);
    level.Run(0.9f);
    CHECK((Vec2(jar->transform->Position()) - Match3Utils::GridToScreen({2, 3})).Length() < 1);
    level.Run(0.4f);
    CHECK((Vec2(jar->transform->Position()) - Match3Utils::GridToScreen({2, 3})).Length() > 50);
    level.Run(0.6f);
    CHECK_FALSE(level.hud->object->Find("flying"));
}

TEST_CASE("Gold flies to the goals from where it was") {
    LevelOnScreen level;
    level.hud->Fly(
        {.kind = Visual::Kind::collect, .frames = 67, .from = {1, 2}, .to = {4, 3}, .effect = PrefsFn::GetTaskFlyUndertileObject(4, 2)});
    const Vec2 middle = (Match3Utils::GridToScreen({2, 2}) + Match3Utils::GridToScreen({3, 3})) / 2;
    CHECK((Vec2(level.hud->object->Find("flying")->transform->Position()) - middle).Length() < 1);
}

TEST_CASE("The explanation of a trick is fully visible, and covers no cell of the board") {
    for (int columns : {6, 12}) {
        CAPTURE(columns);
        LevelOnScreen level("", columns);
        level.screens.ShowTrickHint(TrickId::hammer);
        for (Vec2 window : {Vec2{1920, 1080}, {1080, 1920}}) {
            CAPTURE(window.x);
            Screen::SetDeviceSize(window);
            level.Run(0.5f);
            const Rect hint = UiManager::GetUI<Match3TrickUsageHintUI>()->Panel().WorldRect();
            const Vec2 half = BoardPlace::Of(level.core->Grid).half * level.hud->transform->LocalScale().x,
                       from = Screen::Size() / 2 - half;
            CHECK(hint.x > 8);
            CHECK(hint.Right() < Screen::Size().x - 8);
            CHECK(hint.Intersection({from.x, from.y, 2 * half.x, 2 * half.y}).IsEmpty());
        }
    }
}

TEST_CASE("Water at the edge of the board is as far from the screen's edge as cells are") {
    LevelOnScreen level("", 6, 5, Match3GameReason::Replay, "", "~ ~ ~ ~ ~ ~\n");
    auto distance = [](Point pos) { return std::abs(Match3Utils::GridToScreen(pos).y - Screen::Size().y / 2); };
    CHECK(distance({0, 5}) == doctest::Approx(distance({0, 0})));
    CHECK(BoardPlace::Of(level.core->Grid).half.y == SpriteRenderer::pixelsPerUnit * 3 + BoardPlace::rim);
}

TEST_CASE("While a trick is aimed, the goals fade if they have room beside its explanation, else they are hidden") {
    struct {
        Vec2 window;
        Screen::Insets notch;
        float goals; // expected opacity of the goals
    } const cases[] = {{{3440, 1440}, {}, 0.35f},
                       {{1024, 768}, {}, 0},
                       {{1080, 2640}, {.top = 130}, 0.35f},
                       {{1080, 1920}, {}, 0},
                       {{2532, 1170}, {.left = 141}, 0},
                       {{2532, 1170}, {.right = 141}, 0},
                       {{2560, 1080}, {}, 0.35f}};
    LevelOnScreen level("", 9, 9);
    level.screens.ShowTrickHint(TrickId::hammer);
    level.Run(0.1f); // the explanation is still sliding in
    for (auto& [window, notch, goals] : cases) {
        CAPTURE(window.x);
        CAPTURE(notch.left);
        Screen::SetDeviceSize(window);
        Screen::SetInsets(notch);
        for (float seconds : {0.03f, 0.5f}) {
            level.Run(seconds);
            const Rect hint = UiManager::GetUI<Match3TrickUsageHintUI>()->Panel().WorldRect();
            const Vec2 half = BoardPlace::Of(level.core->Grid).half * level.hud->transform->LocalScale().x,
                       from = Screen::Size() / 2 - half;
            CHECK(hint.Intersection(Screen::SafeArea()) == hint);
            CHECK(hint.Intersection({from.x, from.y, 2 * half.x, 2 * half.y}).IsEmpty());
            CHECK(hint.Intersection(level.hud->leftPanel->WorldRect()).IsEmpty() == (goals > 0));
            CHECK(level.hud->leftPanel->object->Need<CanvasGroup>().alpha == goals);
        }
    }
}

TEST_CASE("When the level ends, the board keeps its size: it is visible until the curtain has closed") {
    LevelOnScreen level;
    Screen::SetDeviceSize({1080, 1920});
    SceneObject& camera = SceneObject::New("Camera");
    camera.Add<Camera>();
    camera.Add<Match3Camera>();
    level.Frame();
    const float size = camera.Need<Camera>().orthographicSize;
    level.core.reset();
    level.Frame();
    CHECK(camera.Need<Camera>().orthographicSize == size);
}

TEST_CASE("Two quick taps beside the open settings close them like a single one") {
    LevelOnScreen level;
    const Settings& settings = *level.hud->settingsPanel;
    settings.toggle->Press();
    level.Run(0.5f);
    for (int taps = 0; taps < 2; ++taps) {
        settings.shadowBtn->Press();
        level.Run(0.1f);
    }
    level.Run(0.5f);
    CHECK_FALSE(settings.panelOpen->object->IsActive());
}

TEST_CASE("The settings close when the player switches to full screen, and when a popup opens") {
    LevelOnScreen level;
    const Settings& settings = *level.hud->settingsPanel;
    settings.toggle->Press();
    level.Run(0.5f);
    SUBCASE("full screen") { settings.fullScreenBtn->btn->onPointerDown(); }
    SUBCASE("a popup") { level.hud->taskManager.Enqueue(SimpleUITask::WaitForSeconds(0.4f)); }
    level.Run(0.5f);
    CHECK_FALSE(settings.panelOpen->object->IsActive());
}

TEST_CASE("The open settings darken the whole window, even with a wide board on a tall phone") {
    LevelOnScreen level("", 12);
    const Settings& settings = *level.hud->settingsPanel;
    settings.toggle->Press();
    for (Vec2 window : {Vec2{1920, 1080}, {3440, 1440}, {1080, 2520}}) {
        CAPTURE(window.x);
        Screen::SetDeviceSize(window);
        level.Run(0.5f);
        const Rect screen{0, 0, Screen::Size().x, Screen::Size().y};
        CHECK(settings.shadowBtn->GetRectTransform().WorldRect().Intersection(screen) == screen);
    }
}

TEST_CASE("On a phone held sideways all cards are fully visible, even with a low board") {
    LevelOnScreen level("", 6, 5, Match3GameReason::Replay,
                        "goal COLOR G 1\ngoal COLOR B 1\ngoal COLOR Y 1\ngoal COLOR O 1\ngoal BONUS_ANY 1\n");
    Screen::SetDeviceSize({2532, 1170});
    Screen::SetDpi(480);
    level.Run(0.1f);
    auto& moves = level.hud->movesCount->transform->Parent()->GetRectTransform();
    for (const RectTransform* card : {level.hud->rightPanel.get(), level.hud->goalsCard.get(), &moves}) {
        CAPTURE(card->Name());
        const Rect place = card->WorldRect();
        CHECK(place.y >= 0);
        CHECK(place.Top() <= Screen::Size().y);
    }
}

TEST_CASE("In an upright window, the captions of the moves and the goals are at the same height") {
    LevelOnScreen level;
    Screen::SetDeviceSize({1080, 1920});
    level.Run(0.1f);
    auto caption = [](const Transform& card) { return card.Children().front()->GetRectTransform().WorldRect().y; };
    CHECK(std::abs(caption(*level.hud->movesCount->transform->Parent()) - caption(*level.hud->tasksPanel->transform)) < 1);
}

TEST_CASE("A new player can't leave the first two levels") {
    for (int won = 0; won < 4; ++won) {
        CAPTURE(won);
        std::string levels;
        for (int id = 1; id <= won; ++id) levels += fmt::format(R"({}{{"id":{},"complete":true}})", id > 1 ? "," : "", id);
        LevelOnScreen level(fmt::format(R"("levels":[{}])", levels));
        CHECK(level.hud->settingsPanel->exit->object->IsActive() == (won >= 2));
    }
}

TEST_CASE("A level can be left while its cards are still hidden by something else") {
    LevelOnScreen level;
    level.hud->taskManager.Enqueue(SimpleUITask::WaitForSeconds(0.1f));
    bool isTold = false;
    level.screens.ShowLevelsComplete([&] { isTold = true; });
    level.screens.Freeze();
    level.Run(0.2f);
    CHECK(level.hud->object->IsActive());
    level.Run(5);
    CHECK_FALSE(isTold); // the level was left, so the callback must not be called any more
}

TEST_CASE("Goals hidden by an offer return with everything collected meanwhile, and fit the window's new shape") {
    LevelOnScreen level;
    level.hud->taskManager.Enqueue(SimpleUITask::WaitForSeconds(0.3f));
    Screen::SetDeviceSize({1080, 1920});
    level.core->Start<CollectLevelTask_LogicProcess>(level.core->LevelTasksProgress.Tasks[0], -1);
    level.StepUntil([&] { return level.hud->object->IsActive(); });
    CHECK(level.hud->tasksPanel->Slot(0).checkMark->IsActive());
    CHECK(level.hud->IsTall());
}

TEST_CASE("The last fireworks get faster and faster, and the coins counted beside the board are those of the win") {
    LevelOnScreen level;
    level.core->StartGame();
    level.Run(3);
    level.core->LevelTasksProgress.Tasks[0].CurrentAmount = 0;
    level.core->GameFinishedPlayerWin();
    level.Run(4);
    std::string counted, moves;
    float fastest = 0;
    bool glints = false;
    level.StepUntil([&] {
        if (level.hud) {
            counted = level.hud->coinsCounter->Text();
            moves = level.hud->movesCount->Text();
            if (moves == "6") level.core->TurnsManager.OnMoveAdded(2); // as if a piece with extra moves were hit
            glints |= level.hud->coinsIcon->object->GetInChildren<Particles>()->IsPlaying();
        }
        fastest = std::max(fastest, Clock::TimeScale());
        return level.core->EndLevelManager.IsFinished();
    });
    CHECK(glints);
    CHECK(moves == "0"); // the fireworks have used all remaining moves
    CHECK(fastest > 2);  // the longer the fireworks take, the faster they get
    CHECK(Clock::TimeScale() == 1);
    CHECK(counted == std::to_string(level.core->EndLevelManager.GetRewardAmount()));
    CHECK(level.core->EndLevelManager.GetRewardAmount() > 100);
}

TEST_CASE("A phone can be turned during the last fireworks") {
    LevelOnScreen level;
    level.hud->SetEndLevelMode();
    level.Run(0.1f);
    Screen::SetDeviceSize({1080, 1920});
    level.Run(0.1f);
    CHECK(level.hud->IsTall());
    CHECK(level.hud->coinsPanel->IsActiveInTree());
}

TEST_CASE("The goals are shown for a moment before the level, and a tap shortens that") {
    struct {
        float tappedAt, goneAt; // seconds
    } const cases[] = {{9, 2.4f}, {0.3f, 1.9f}, {1.2f, 2.1f}};
    for (auto& [tappedAt, goneAt] : cases) {
        CAPTURE(tappedAt);
        LevelOnScreen level;
        auto& strip = *UiManager::GetUI<Match3_StripUI>();
        CHECK_FALSE(strip.IsShowed());
        level.core->StartGame();
        CHECK(strip.tasksPanel->Count() == level.core->LevelTasksProgress.Tasks.size());
        float seconds = 0;
        for (bool isTapped = false; strip.IsShowed() && seconds < 5; seconds += 0.03f) {
            if (seconds > tappedAt && !std::exchange(isTapped, true)) strip.background->Press();
            level.Frame();
        }
        CHECK(seconds == doctest::Approx(goneAt).epsilon(0.05));
    }
}

TEST_CASE("On a phone held sideways Mila's hat stays visible, even when she jumps for joy") {
    constexpr float airAboveHat = 36; // empty space above the hat in Mila's picture
    Screen::SetDeviceSize({2532, 1170});
    Screen::SetDpi(480);
    LevelOnScreen level;
    level.screens.ShowLevelsComplete([] {});
    const Ref<SceneObject> mila = UiManager::GetUI<Match3_LevelsCompleteUI>()->object->Find("popup/mila");
    level.Run(1); // the strip comes down, and Mila looks out above it
    float highest = 0;
    for (; mila; level.Frame()) highest = std::max(highest, mila->GetRectTransform().WorldRect().Top() - airAboveHat);
    CHECK(highest > 0.9f * Screen::Size().y);
    CHECK(highest <= Screen::Size().y);
}

TEST_CASE("A tap closes \"level complete\" immediately, and everything else goes on") {
    LevelOnScreen level;
    auto& cloud = SceneObject::New("cloud");
    Tweens::MoveX(cloud.transform, 100, 1);
    Tweens::MoveY(cloud.transform, 100, 1);
    int closed = 0;
    level.screens.ShowLevelsComplete([&] { ++closed; });
    level.Run(0.5f);
    UiManager::GetUI<Match3_LevelsCompleteUI>()->background->Press();
    level.Run(0.4f);
    CHECK(closed == 1);
    level.Run(3);
    CHECK(closed == 1);
    CHECK(Vec2(cloud.transform->Position()) == Vec2(100, 100));
}

TEST_CASE("A win is shown as it was saved, and its coins are counted when they land") {
    LevelOnScreen level(R"("items":[{"id":"coin","count":170}])");
    level.screens.wonRewards = [] {
        return std::vector<Reward>{ItemReward::Coins(70), ItemReward(ItemId::material1, 1), ItemReward(ItemId::decorCoupon, 52)};
    };
    level.screens.ShowWin();
    auto* win = World::FindFirst<WinScreen>();
    REQUIRE(win);
    std::string items;
    for (auto* item : win->object->GetAllInChildren<WinScreenItem>()) items += item->valueTxt->Text() + " ";
    CHECK(items == "52 70 1 ");
    const std::string& shown = win->coinsPane->numberTxt->Text();
    CHECK(shown == "100");
    level.player.commands.CheckAndExecute(TransferRewardsCommand({ItemReward::Coins(5)}, StatRewardType::serverReward));
    CHECK(shown == "105");
    level.Run(2.5f);
    win->blackVeilBtn->Press();
    level.Run(1);
    CHECK(shown == "105");
    level.Run(1.5f);
    CHECK(shown == "175");
}

TEST_CASE("Won coupons fly to the button of the rooms, which is shown only for them") {
    for (int coupons : {0, 52}) {
        CAPTURE(coupons);
        LevelOnScreen level;
        level.screens.wonRewards = [coupons] {
            std::vector<Reward> rewards{ItemReward::Coins(70), ItemReward(ItemId::material1, 1)};
            if (coupons > 0) rewards.push_back(ItemReward(ItemId::decorCoupon, coupons));
            return rewards;
        };
        level.screens.ShowWin();
        level.Run(2.5f);
        auto* win = World::FindFirst<WinScreen>();
        CHECK(win->roomDecorBtn->object->IsActiveInTree() == (coupons > 0));
        win->blackVeilBtn->Press();
        level.Run(2);
        CHECK(win->bag->number.Get() == 1);
        CHECK(win->roomDecorBtn->number.Get() == (coupons > 0 ? 6 : 0));
    }
}

TEST_CASE("More moves are given only if the coins are really paid; otherwise the offer stays or appears again") {
    struct {
        int coins, spentMeanwhile, moves, coinsLeft;
    } const cases[] = {{250, 0, 5, 50}, {250, 100, 0, 150}, {150, 0, 0, 150}};
    for (auto& [coins, spentMeanwhile, moves, coinsLeft] : cases) {
        CAPTURE(coins);
        CAPTURE(spentMeanwhile);
        LevelOnScreen level(fmt::format(R"("items":[{{"id":"coin","count":{}}}])", coins));
        level.core->TurnsManager.turns = 0;
        level.core->OnPreDefeat(DefeatReason::NO_TURNS);
        level.Run(0.5f);
        World::FindFirst<PreDefeatPopup>()->buyBtn->Press();
        level.player.commands.ExecuteOrFail(AddTutorRewardCommand{{ItemReward::Coins(-spentMeanwhile)}});
        level.Run(1);
        CHECK(level.core->TurnsManager.turns == moves);
        CHECK(level.app.player().items.GetCoins() == coinsLeft);
        auto* offer = World::FindFirst<PreDefeatPopup>();
        REQUIRE((offer == nullptr) == (moves > 0));
        if (!offer) continue;
        CHECK(offer->coinsPane->object->IsActive());
        CHECK(offer->coinsPane->transform->LocalScale() == Vec3(1, 1, 1));
        CHECK(offer->coinsPane->numberTxt->Text() == std::to_string(coinsLeft));
    }
}

TEST_CASE("A developer who leaves the level right after buying moves doesn't pay for them") {
    LevelOnScreen level(R"("items":[{"id":"coin","count":250}])");
    level.core->OnPreDefeat(DefeatReason::NO_TURNS);
    level.Run(0.5f);
    World::FindFirst<PreDefeatPopup>()->buyBtn->Press();
    const StartLevel start = level.core->Started();
    level.core.reset();
    SUBCASE("for the town") {}
    SUBCASE("for the next one, which may use the same memory") {
        level.core = std::make_unique<GameCore>(BoardContext{.screens = &level.screens}, start);
    }
    level.Run(1);
    CHECK(level.app.player().items.GetCoins() == 250);
}

TEST_CASE("The second offer of moves includes the bomb that it shows, also in a test play") {
    LevelOnScreen level("", 6, 5, Match3GameReason::LevelEditor);
    level.core->TurnsManager.paidContinuations = 1;
    level.core->OnPreDefeat(DefeatReason::NO_TURNS);
    level.Run(0.5f);
    auto& offer = *World::FindFirst<PreDefeatPopup>();
    REQUIRE(offer.extras[0]->object->IsActive());
    offer.buyBtn->Press();
    level.Run(1);
    CHECK(level.core->Grid.CountLayers(LayerKind::BOMB) == 1);
}
