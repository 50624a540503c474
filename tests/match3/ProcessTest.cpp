#include "match3/board/BoardProcesses.h"
#include "tests/match3/Board.h"

TEST_CASE("Seconds are converted to whole frames") {
    constexpr std::pair<float, int> cases[] = {{0.f, 0},    {0.013f, 1}, {0.0301f, 1}, {0.0302f, 2}, {0.065f, 3},
                                               {0.1f, 4},   {0.169f, 6}, {0.18f, 6},   {0.33f, 11},  {0.45f, 15},
                                               {0.67f, 23}, {1.f, 34},   {1.34f, 45},  {1.99f, 67},  {2.f, 67}};
    for (auto [seconds, frames] : cases) CHECK(FrameManager::TimeToFrames(seconds) == frames);
}

// A process that records when it begins and ends.
struct Noted : LogicProcessTimedBase {
    Noted(GameCore& core, std::string& story, char name, int frames, bool allowed = true)
        : LogicProcessTimedBase(core),
          story(story),
          name(name),
          allowed(allowed) {
        SetTimerFrames(frames);
    }
    bool CheckPreconditions() override { return allowed; }
    void DoOnEnter() override { story += std::string(" ") + name + std::to_string(core.Frame()); }
    void DoOnExit() override { story += std::string(" /") + name + std::to_string(core.Frame()); }
    std::string& story;
    const char name;
    const bool allowed;
};

TEST_CASE("Processes follow each other") {
    Board board("Y");
    board.Step(10);
    std::string story;
    auto make = [&](char name, int frames, bool allowed = true) -> Noted& { return board.core.Make<Noted>(story, name, frames, allowed); };
    auto run = [&](LogicProcessBase& first) {
        board.core.ProcessManager.StartLogicProcess(first);
        board.Step(20);
        return std::exchange(story, {});
    };
    SUBCASE("children run in parallel, then the successor") {
        Noted& parent = make('a', 2);
        parent.AddChildProcess(make('b', 0));
        parent.AddChildProcess(make('c', 0));
        parent.NextProcess = &make('d', 3);
        CHECK(run(parent) == " a10 /a12 b12 c12 /c13 /b13 d13 /d16");
    }
    SUBCASE("a process that isn't allowed to begin is skipped, and nothing waits for it") {
        Noted& parent = make('a', 0);
        parent.AddChildProcess(make('b', 5, false));
        parent.NextProcess = &make('c', 5, false);
        parent.NextProcess->NextProcess = &make('d', 0);
        CHECK(run(parent) == " a10 /a11 d11 /d12");
    }
    SUBCASE("a new successor runs before the old one") {
        Noted &a = make('a', 0), &b = make('b', 0);
        a.NextProcess = &make('s', 0);
        b.NextProcess = &make('c', 0);
        a.EnqueueAsNextSerialAfterThis(b);
        CHECK(run(a) == " a10 /a11 b11 /b12 c12 /c13 s13 /s14");
    }
    SUBCASE("processes that are due in the same frame begin in reverse order") {
        board.core.StartAfter<Noted>(0.f, story, 'a', 0);
        board.core.StartAfter<Noted>(0.03f, story, 'b', 0);
        CHECK(run(make('c', 0)) == " c10 b11 a11 /a11 /b11 /c11");
    }
}

TEST_CASE("Errors in listeners can't stop the board") {
    const ListenerId listener = Match3EventManager::OnEventAction.Add([](const Match3Event&) { throw Error("a faulty lesson"); });
    struct FaultyViews : BoardViews {
        void Show(const Visual&) override { throw Error("a faulty picture"); }
    } views;
    auto play = [](BoardContext context) {
        Board board("R G R\nB R B", 1, context);
        board.Play("swap 1,0 1,1");
        CHECK_FALSE(board.errors.empty());
        board.errors.clear();
        return board.core.Hash();
    };
    CHECK(play({.views = &views}) == play({}));
    Match3EventManager::OnEventAction.Remove(listener);
}

TEST_CASE("Only one level can exist at a time") {
    CHECK_THROWS_WITH(GameCore::Instance(), "Using Match3Core instance not from Match3 State");
    Board board("Y");
    CHECK_THROWS_WITH(Board("B"), "Match3 core double creation");
    CHECK(&GameCore::Instance() == &board.core);
}
