#include "engine/Task.h"
#include "engine/Observable.h"
#include "tests/helpers/TestWorld.h"

using Steps = std::vector<std::string>;

namespace {

// A screen that is destroyed immediately when it closes, like any plain object.
struct OneScreen : Owner {
    std::string Describe() const override { return "Screen"; }
};

Task<> Note(Steps& steps, std::string step, float after) {
    co_await Seconds(after);
    steps.push_back(std::move(step));
}
Task<> Failing(float after) {
    co_await Seconds(after);
    throw Error("broken");
}
Task<int> Answer(Pending<int> later) { co_return co_await later + 1; }

}

TEST_CASE("Tasks: they run immediately up to their first wait, and then continue at a fixed point of the frame") {
    TestWorld world;
    OneScreen screen;
    Steps steps;
    screen.Start([](Steps& steps) -> Task<> {
        steps.push_back("start");
        co_await NextFrame();
        steps.push_back("next");
        co_await EndOfFrame();
        steps.push_back("drawn");
        co_await Note(steps, "inner", 0.05f);
        steps.push_back("end");
    }(steps));
    CHECK(steps == Steps{"start"});
    world.Frame();
    CHECK(steps == Steps{"start", "next", "drawn"});
    world.Frame();
    CHECK(steps.size() == 3);
    world.Frame();
    CHECK(steps == Steps{"start", "next", "drawn", "inner", "end"});
    CHECK(Owner::RunningCount() == 0);
}

TEST_CASE("Tasks: code that awaits one gets its result, its error or its cancellation") {
    TestWorld world;
    OneScreen screen, other;
    CompletionSource<int> five, broken, never;
    Steps steps;
    auto wait = [&](Pending<int> later) {
        other.Start([](Pending<int> later, Steps& steps) -> Task<> {
            try {
                steps.push_back(std::to_string(co_await later));
            } catch (const std::exception& error) {
                steps.push_back(error.what());
            }
        }(std::move(later), steps));
    };
    Pending<int> asked = screen.Start(Answer(five.Get()));
    wait(asked);
    wait(asked); // any number of callers may wait, even when the result is there
    five.Set(5);
    five.Set(7);
    wait(asked);
    wait(screen.Start(Answer(broken.Get())));
    broken.Fail(std::make_exception_ptr(Error("no answer")));
    wait(screen.Start(Answer(never.Get())));
    screen.StopAll();
    wait(screen.Start(Answer(never.Get()))); // after StopAll, the screen can still start tasks
    never.Cancel();
    CHECK(steps == Steps{"6", "6", "6", "no answer", "A task was canceled.", "A task was canceled."});
}

TEST_CASE("Tasks: an error that nothing awaits is logged with the owner's name, a cancellation isn't") {
    TestWorld world;
    OneScreen screen;
    screen.Start(Failing(0));
    screen.Invoke(0, [] { throw Error("in a call"); });
    screen.Start([](this auto) -> Task<> {
        throw CancelledError();
        co_return;
    }());
    const Pending<> kept = screen.Start(Failing(0)); // keeping a handle to stop the task doesn't hide its error
    world.Frame();
    CHECK(world.TakeErrors() == Steps{"Screen: broken", "Screen: in a call", "Screen: broken"});

    // An error in a condition ends the wait.
    screen.Start([](this auto) -> Task<> { co_await Until([]() -> bool { throw Error("in a condition"); }); }());
    world.Run(0.1f);
    CHECK(world.TakeErrors() == Steps{"Screen: in a condition"});
}

TEST_CASE("Tasks: they never continue once their owner is gone") {
    struct {
        const char* name;
        std::function<Task<>(std::unique_ptr<OneScreen>& screen)> close;
    } ways[] = {
        {"at once",
         [](auto& screen) -> Task<> {
             screen.reset();
             co_return;
         }},
        {"after a wait",
         [](auto& screen) -> Task<> {
             co_await NextFrame();
             screen.reset();
         }},
        {"then waits for what is done",
         [](auto& screen) -> Task<> {
             screen.reset();
             co_await Pending<>::Done();
             FAIL("it went on");
         }},
        {"then waits for another",
         [](auto& screen) -> Task<> {
             screen.reset();
             co_await Failing(0);
             FAIL("it went on");
         }},
        {"in a condition",
         [](auto& screen) -> Task<> {
             co_await Until([&] {
                 screen.reset();
                 return true;
             });
             FAIL("it went on");
         }},
    };
    for (auto& way : ways) {
        CAPTURE(way.name);
        TestWorld world;
        auto screen = std::make_unique<OneScreen>();
        screen->Start([](auto& way, std::unique_ptr<OneScreen>& screen) -> Task<> {
            co_await way.close(screen);
            FAIL("its caller went on"); // the caller must not resume, because its `this` is dangling
        }(way, screen));
        world.Run(0.1f);
        CHECK_FALSE(screen);
        CHECK(Owner::RunningCount() == 0);
    }
}

TEST_CASE("Tasks: the result or error of a task that destroys its own owner isn't lost") {
    TestWorld world;
    auto screen = std::make_unique<OneScreen>();
    OneScreen other;
    int chosen = 0;
    other.Start([](std::unique_ptr<OneScreen>& screen, int& chosen) -> Task<> {
        chosen = co_await screen->Start([](std::unique_ptr<OneScreen>& screen) -> Task<int> {
            co_await NextFrame();
            screen.reset();
            co_return 3;
        }(screen));
    }(screen, chosen));
    world.Frame();
    CHECK(chosen == 3);

    screen = std::make_unique<OneScreen>();
    screen->Start([](std::unique_ptr<OneScreen>& screen) -> Task<> {
        co_await [](std::unique_ptr<OneScreen>& screen) -> Task<> {
            screen.reset();
            throw Error("while closing");
            co_return;
        }(screen);
    }(screen));
    CHECK(world.TakeErrors() == Steps{"Task: while closing"});
}

TEST_CASE("Tasks: several can be awaited together, or with a time limit") {
    TestWorld world;
    OneScreen screen;
    Steps steps;
    auto run = [&](Task<> task) {
        screen.Start([](Task<> task, Steps& steps) -> Task<> {
            try {
                co_await task;
            } catch (const std::exception& error) {
                steps.push_back(error.what());
            }
        }(std::move(task), steps));
        world.Run(0.5f);
        CHECK(Owner::RunningCount() == 0);
        return std::exchange(steps, {});
    };
    auto first = [](Task<> a, Task<> b, Steps& steps) -> Task<> {
        steps.push_back(std::to_string(co_await WhenAny(std::move(a), std::move(b))));
    };
    auto limited = [](Task<> task, float seconds, Steps& steps) -> Task<> {
        steps.push_back(co_await WithTimeout(std::move(task), seconds) ? "in time" : "too late");
    };
    CHECK(run(first(Note(steps, "a", 0.3f), Note(steps, "b", 0.1f), steps)) == Steps{"b", "1"});
    CHECK(run(first(Note(steps, "a", 0.3f), Failing(0.1f), steps)) == Steps{"broken"});
    CHECK(run(WhenAll(Note(steps, "a", 0.3f), Note(steps, "b", 0.1f))) == Steps{"b", "a"});
    CHECK(run(WhenAll(Note(steps, "a", 0.3f), Failing(0.1f))) == Steps{"broken"});
    CHECK(run(WhenAll({})).empty());
    CHECK(run(limited(Note(steps, "a", 0.1f), 0.2f, steps)) == Steps{"a", "in time"});
    CHECK(run(limited(Note(steps, "a", 0.2f), 0.1f, steps)) == Steps{"too late"});
}

TEST_CASE("Calls: repeated ones keep their schedule, and an error stops only one of them") {
    TestWorld world;
    OneScreen screen;
    int seconds = 0, always = 0;
    screen.InvokeRepeating(0, 1, [&] {
        if (++seconds == 2) throw Error("once");
    });
    Pending<> ticking = screen.InvokeRepeating(0, 0.001f, [&] { ++always; });
    world.Run(59.7f); // 1990 frames, few of which end on a full second
    CHECK(seconds == 60);
    CHECK(always == 1990); // called at most once a frame
    CHECK(world.TakeErrors() == Steps{"Screen: once"});
    ticking.Stop();
    world.Run(1);
    CHECK(always == 1990);
    const OneScreen copy = screen; // a copy starts without tasks
    screen.StopAll();
    CHECK(Owner::RunningCount() == 0);
}

TEST_CASE("Clock: long frames are cut short, and fixed steps are counted exactly") {
    Clock::Reset();
    struct {
        double real;
        float scale, frame;
        int steps;
    } cases[] = {
        {0.03, 1, 0.03f, 1}, {5, 1, 0.03f, 1}, {0.01, 1, 0.01f, 0}, {0.01, 1, 0.01f, 0}, {0.01, 1, 0.01f, 1}, {-1, 1, 0, 0}, {1, 0, 0, 0},
    };
    for (auto& row : cases) {
        Clock::SetTimeScale(row.scale);
        Clock::Step(row.real);
        CHECK(Clock::FrameTime() == row.frame);
        CHECK(Clock::FixedSteps() == row.steps);
    }
    CHECK(Clock::RealTime() == doctest::Approx(6.06));
    CHECK(Clock::Time() == doctest::Approx(0.09));
    Clock::SetTimeScale(5);
    for (int i = 0; i < 1000; ++i) {
        Clock::Step(0.03);
        REQUIRE(Clock::FixedSteps() == 5);
    }
    Clock::Reset();
}

TEST_CASE("Listeners: all that were in the list are called in order, except those whose owner is gone") {
    TestWorld world;
    Listeners<int> onCoins;
    auto popup = std::make_unique<OneScreen>();
    Steps steps;
    auto note = [&](const char* who) { return [&steps, who](int coins) { steps.push_back(who + std::to_string(coins)); }; };
    onCoins.Add([&](int) {
        if (!popup) return;
        popup.reset();
        onCoins.Add(note("new"));
    });
    onCoins.Add(popup.get(), note("popup"));
    const ListenerId last = onCoins.Add(note("last"));
    onCoins(1);
    CHECK(steps == Steps{"last1"});
    onCoins.Remove(last);
    onCoins(2);
    CHECK(steps == Steps{"last1", "new2"});
    CHECK(onCoins.Count() == 2);

    // An error stops the remaining listeners, unless all of them must be called.
    Listeners<int> bus;
    bus.Add([](int) { throw Error("deaf"); });
    bus.Add(note("bus"));
    CHECK_THROWS_WITH(bus(3), "deaf");
    bus.InvokeAll("Bus", 4);
    CHECK(steps.back() == "bus4");
    CHECK(world.TakeErrors() == Steps{"Bus: deaf"});

    // The list itself may be destroyed while it is being called.
    auto own = std::make_unique<Listeners<>>();
    own->Add([&] { own.reset(); });
    own->Add([&] { steps.push_back("after"); });
    (*own)();
    CHECK(steps.back() == "after");
}

TEST_CASE("Observable: subscribers get the value immediately, and then every change, until they are gone") {
    Observable<int> coins = 5, other = 9;
    std::vector<int> seen;
    {
        OneScreen screen;
        coins.Subscribe(&screen, [&](int value) { seen.push_back(value); });
        coins = 5; // the value stays the same, so no subscriber is notified
        coins = 7;
        coins = other;
    }
    coins = 1;
    CHECK(seen == std::vector{5, 7, 9});
    CHECK(coins.ListenerCount() == 0);
}

TEST_CASE("Log: a crash report gets the last fifty lines and the breadcrumbs among them") {
    TestWorld world;
    for (int i = 0; i < 60; ++i) EngineLog::Write(LogLevel::info, "Town", std::to_string(i));
    EngineLog::Breadcrumb("screen", "BankPopup");
    CHECK(EngineLog::Last().size() == 50);
    CHECK(EngineLog::Last().front().ToString() == "Town: 11");
    CHECK(EngineLog::Last().back().ToString() == "screen: BankPopup");
    CHECK(world.lines.size() == 60); // the breadcrumb isn't logged, only kept for crash reports
}
