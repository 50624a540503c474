#include "engine/Clock.h"
#include "tests/match3/Board.h"

// Simulates a finger on a small board:
//     R Y LINE_H
//     B G R
struct Touch : BoardScreens, BoardPlayer, BoardCommands {
    BoardPointer pointer;
    std::string told;
    int progress = 0, tricks = 1;
    GameCore core{{.player = this, .commands = this, .screens = this}, StartLevel(Level())};

    Touch() {
        core.StartGame();
        Frames(10);
    }
    static std::shared_ptr<const LevelStructure> Level() {
        auto level = LevelText::Parse("moves 9\nflags\ngoal COLOR P 9\nboard\nR Y LINE_H\nB G R", "4.level").record;
        level.BornPoints.reset();
        return std::make_shared<LevelStructure>(level);
    }
    void Frames(int count) {
        for (int i = 0; i < count; ++i) {
            Clock::Step(0.03);
            core.FixedUpdate();
            core.Update();
            pointer.wentDown = pointer.wentUp = false;
        }
    }
    void Down(Point cell) { pointer = {.wentDown = true, .cell = cell}, Frames(1); }
    void Move(Point cell) { pointer.cell = cell, pointer.offBoard = {-1, 0}, Frames(1); }
    void Up() { pointer.wentUp = true, Frames(1), pointer = {}; }
    void Tap(Point cell) { Down(cell), Up(); }
    std::string Row() const { return BoardText::Of(core).substr(0, BoardText::Of(core).find('\n')); }

    BoardPointer Pointer() const override { return pointer; }
    int CampaignProgress() const override { return progress; }
    int TrickCount(TrickId) const override { return tricks; }
    void RestorePledgedLife() override { told += "life "; }
    void AskToExit(std::function<void()>) override { told += "question "; }
    void CloseExitQuestion() override { told += "answered "; }
    void SendEvent(const UIEvent& event) override { told += dynamic_cast<const ExitFromMatch3ConfirmedEvent*>(&event) ? "left " : ""; }
};

TEST_CASE("A finger swaps by dragging or by two taps") {
    Touch touch;
    SUBCASE("a drag, as soon as it enters the next cell") {
        touch.Down({0, 0});
        touch.Move({1, 0});
        CHECK(touch.Row() == "Y R LINE_H");
        touch.Frames(20);
        touch.Move({2, 0}); // has no effect: each drag makes only one swap
        CHECK(touch.Row() == "R Y LINE_H");
    }
    SUBCASE("a quick flick that ends within one slow frame") {
        touch.Down({0, 0});
        SUBCASE("over the next cell") touch.pointer.cell = {1, 0};
        SUBCASE("further on") touch.pointer.cell = {2, 0};
        SUBCASE("in another row") touch.pointer.cell = {2, 1};
        SUBCASE("from the edge of a piece into another row") touch.pointer.cell = {1, 1}, touch.pointer.position = {80, 20};
        SUBCASE("over a lesson's shade") touch.pointer = {.isOverUi = true, .cell = {2, 0}};
        SUBCASE("over a card beside the board") touch.pointer = {.isOverUi = true, .offBoard = {5, 1}};
        SUBCASE("beside the board") touch.pointer.cell = Point::NaN(), touch.pointer.offBoard = {5, 1};
        touch.Up();
        CHECK(touch.Row() == "Y R LINE_H");
    }
    SUBCASE("a drag while the board accepts no input for a moment") { // as when it comes to rest
        auto drag = [&] {
            touch.Down({0, 0});
            touch.core.InputManager.IsActive = false;
            touch.Move({1, 0});
            SUBCASE("and ends before the drag does") {}
            SUBCASE("and ends after it") touch.Up();
            SUBCASE("and ends after it, over a card beside the board") touch.pointer = {.isOverUi = true, .offBoard = {5, 0}}, touch.Up();
            touch.core.InputManager.IsActive = true;
            touch.Frames(1);
            CHECK(touch.Row() == "Y R LINE_H");
        };
        SUBCASE("which began before the drag") {
            touch.core.InputManager.IsActive = false;
            drag();
        }
        SUBCASE("which begins during the drag") { drag(); }
    }
    SUBCASE("two quick drags during such a moment, one after the other") {
        touch.core.InputManager.IsActive = false;
        for (Point from : {Point(0, 0), Point(2, 1)}) {
            touch.Down(from);
            touch.Move({1, from.Y});
            touch.Up();
        }
        touch.core.InputManager.IsActive = true;
        touch.Frames(1);
        CHECK(touch.Row() == "Y R LINE_H");
        touch.Frames(6);
        CHECK(BoardText::Of(touch.core) == EndingWith("B R G\n"));
    }
    SUBCASE("not to a diagonal neighbour") {
        touch.Down({0, 0});
        touch.Move({1, 1});
        CHECK(touch.core.ProcessManager.FieldIsStable() == false); // the process that clears the selection is still running
        touch.Frames(2);
        CHECK(touch.core.ProcessManager.FieldIsStable());
        CHECK(touch.Row() == "R Y LINE_H");
    }
    SUBCASE("not with a piece that was released while the board was busy") {
        touch.Down({0, 0});
        touch.core.InputManager.IsActive = false; // for example because a bird flies
        touch.Up();
        touch.Down({2, 1});
        SUBCASE("for a moment") {}
        SUBCASE("for longer") touch.Frames(20);
        touch.core.InputManager.IsActive = true;
        touch.Frames(1);
        CHECK(touch.Row() == "R Y LINE_H");
    }
    SUBCASE("not with a touch that the system cancels: the selected piece stays selected") {
        touch.Tap({0, 0});
        SUBCASE("at any time") {}
        SUBCASE("not even if the board was busy") touch.core.InputManager.IsActive = false;
        touch.Down({2, 1});
        touch.pointer = {};
        touch.Frames(1);
        touch.core.InputManager.IsActive = true;
        touch.Frames(1);
        CHECK(touch.core.InputManager.SelectedChip() == Point(0, 0));
    }
    SUBCASE("a piece dragged off the board only nudges") {
        touch.Down({0, 0});
        touch.Move(Point::NaN());
        CHECK(touch.core.Grid.GetCell({0, 0}).Chip->Is(ChipState::SWAPING));
    }
    SUBCASE("two taps") {
        touch.Tap({0, 0});
        CHECK(touch.core.InputManager.SelectedChip() == Point(0, 0));
        touch.Tap({2, 1}); // too far away for a swap: this selects another piece
        CHECK(touch.core.InputManager.SelectedChip() == Point(2, 1));
        touch.Tap({1, 1});
        CHECK(touch.core.InputManager.SelectedChip().IsNaN());
        CHECK(BoardText::Of(touch.core) == EndingWith("B R G\n"));
    }
}

TEST_CASE("A trick can't be aimed before the last move has ended") {
    Board board("Y R Y\nR B R");
    board.Begin("swap 1,0 1,1");
    for (bool isAtRest : {false, true}) {
        if (isAtRest) board.game.RunUntilStable();
        board.core.TrickManager.OnTrickClicked(TrickId::hammer);
        CHECK(board.core.TrickManager.IsInTrickMode() == isAtRest);
    }
}

TEST_CASE("No piece stays selected behind an offer, where a double tap that closes it would move the piece") {
    Touch touch;
    touch.tricks = 0;
    touch.Tap({0, 0});
    CHECK(touch.core.InputManager.SelectedChip() == Point(0, 0));
    touch.core.TrickManager.OnTrickClicked(TrickId::hammer);
    CHECK_FALSE(touch.core.TrickManager.IsInTrickMode());
    CHECK(touch.core.InputManager.SelectedChip().IsNaN());
}

TEST_CASE("A piece selected while the last goal is reached is deselected for the fireworks") {
    Touch touch;
    touch.Down({2, 0});
    // The double tap sets off the bonus. Meanwhile, another piece is selected.
    touch.Down({2, 0});
    touch.Tap({0, 1});
    CHECK(touch.core.InputManager.SelectedChip() == Point(0, 1));
    touch.core.Start<CollectLevelTask_LogicProcess>(touch.core.LevelTasksProgress.Tasks[0], -9);
    touch.Frames(100);
    CHECK(touch.core.GameStatistics.gameResultState == Match3GameResult::PlayerWin);
    CHECK(touch.core.InputManager.SelectedChip().IsNaN());
}

TEST_CASE("A quick double tap sets off a bonus") {
    for (bool isBusy : {false, true}) // whether the board accepts no input at the moment of the first tap
        for (auto [frames, moves] : {std::pair(13, 1), std::pair(14, 0)}) { // the limit is 0.4 s, and a frame takes 0.03 s
            Touch touch;
            touch.core.InputManager.IsActive = !isBusy;
            touch.Down({2, 0});
            touch.core.InputManager.IsActive = true;
            touch.Frames(frames - 1);
            touch.Down({2, 0});
            CHECK(touch.core.TurnsManager.movesMade == moves);
        }
}

TEST_CASE("A double tap that a lesson doesn't want is ignored") {
    Touch touch;
    touch.core.SetDoubleClickSuppressed(true);
    bool isHeard = false;
    const ListenerId listener =
        Match3EventManager::OnEventAction.Add([&](const Match3Event& event) { isHeard |= event.kind == Match3Event::TutorDoubleClick; });
    touch.Down({2, 0});
    touch.Down({2, 0});
    Match3EventManager::OnEventAction.Remove(listener);
    CHECK_FALSE(isHeard);
    CHECK(touch.core.TurnsManager.movesMade == 0);
}

TEST_CASE("Leaving before the first move costs no life") {
    Touch touch;
    SUBCASE("the first levels never cost one") {
        touch.core.OnExitClicked({});
        CHECK(touch.told == "left ");
    }
    SUBCASE("in later levels it is given back") {
        touch.progress = 4;
        touch.core.OnExitClicked({});
        CHECK(touch.told == "life left ");
    }
    SUBCASE("after a move the player is asked first") {
        touch.progress = 4;
        touch.Down({2, 0});
        touch.Down({2, 0});
        touch.core.OnExitClicked({});
        CHECK(touch.told == "question ");
    }
    SUBCASE("once the goals are reached the level is won, and can't be left while the last pieces fall") {
        touch.progress = 4;
        touch.core.Start<CollectLevelTask_LogicProcess>(touch.core.LevelTasksProgress.Tasks[0], -9);
        touch.Frames(1);
        touch.core.OnExitClicked({});
        CHECK(touch.told == "answered ");
    }
}
