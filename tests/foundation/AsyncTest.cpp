#include <fmt/ranges.h>
#include "foundation/async/AsyncJoiner.h"
#include "foundation/async/Delay.h"
#include "foundation/async/TaskTrigger.h"
#include "tests/helpers/TestWorld.h"

using Steps = std::vector<std::string>;

static std::exception_ptr Failure(const char* text) { return std::make_exception_ptr(Error(text)); }

// The result of a run as a text: "3", or "failed: why".
template<class A> static std::string Outcome(const Async<A>& work) {
    std::string outcome = "nothing";
    work.Start([&](const auto& result) {
        if (result.IsLeft()) outcome = "failed: " + MessageOf(result.GetLeft());
        else if constexpr (std::is_same_v<A, Unit>) outcome = "done";
        else outcome = fmt::format("{}", result.GetRight());
    });
    return outcome;
}

TEST_CASE("Async: each kind of step handles successes and failures in its own way") {
    const auto three = Async<int>::FromResult(3), broken = Async<int>::FromException(Failure("broken"));
    auto twice = [](int value) { return value * 2; };
    auto throws = [](int) -> int { throw Error("thrown"); };
    auto other = [](std::exception_ptr) { return Async<int>::Result::Left(Failure("other")); };
    auto five = [](std::exception_ptr) { return 5; };
    struct {
        const char* step;
        std::string ofThree, ofBroken, threeEnds, brokenEnds;
    } cases[] = {
        {"value", Outcome(three.AndThen(twice)), Outcome(broken.AndThen(twice)), "6", "failed: broken"},
        {"nothing wanted", Outcome(three.AndThen([] { return 1; })), Outcome(broken.AndThen([] { return 1; })), "1", "failed: broken"},
        {"nothing answered", Outcome(three.AndThen([](int) {})), Outcome(broken.AndThen([] {})), "done", "failed: broken"},
        {"throws", Outcome(three.AndThen(throws)), Outcome(broken.AndThen(throws)), "failed: thrown", "failed: broken"},
        {"followed", Outcome(three.FollowedBy(Async<>::Ready())), Outcome(broken.FollowedBy(Async<>::Ready())), "done", "failed: broken"},
        {"followed by a failure", Outcome(three.FollowedBy([&](int) { return broken; })), Outcome(broken.FollowedBy([&] { return three; })),
         "failed: broken", "failed: broken"},
        {"recovered", Outcome(three.Recover(five)), Outcome(broken.Recover(five)), "3", "5"},
        {"recovered with nothing", Outcome(three.Recover([](auto) {})), Outcome(broken.Recover([](auto) {})), "done", "done"},
        {"another failure", Outcome(three.Recover(other)), Outcome(broken.Recover(other)), "3", "failed: other"},
        {"recovered with work", Outcome(three.RecoverWith([&](auto) { return broken; })),
         Outcome(broken.RecoverWith([&](auto) { return three; })), "3", "3"},
    };
    for (auto& row : cases) {
        CAPTURE(row.step);
        CHECK(row.ofThree == row.threeEnds);
        CHECK(row.ofBroken == row.brokenEnds);
    }
}

TEST_CASE("Async: nothing runs before Run, each Run repeats everything, and errors appear at the right step") {
    int runs = 0;
    auto work = Async<>::Ready().AndThen([&] { ++runs; });
    CHECK(runs == 0);
    work.Run();
    work.Run();
    CHECK(runs == 2);

    CHECK_THROWS_WITH(Async<>::FromException(Failure("unseen")).Run(), "unseen");
    // An exception in FollowedBy's function is thrown to the caller of Run, not passed to Recover. If AndThen
    // caught it as a failure of its own, the steps after AndThen would run twice.
    int recovered = 0;
    auto leaks =
        Async<>::Ready().AndThen([] {}).FollowedBy([]() -> Async<> { throw Error("in between"); }).Recover([&](auto) { ++recovered; });
    CHECK_THROWS_WITH(leaks.Run(), "in between");
    CHECK(recovered == 0);
}

TEST_CASE("Async: several can run in parallel, and all of their errors are collected") {
    TestWorld world;
    std::vector<Async<int>::Completion> open;
    const Async<int> later([&](Async<int>::Completion done) { open.push_back(std::move(done)); });
    Steps steps;
    auto progress = [&](int finished, int all) { steps.push_back(fmt::format("{}/{}", finished, all)); };
    auto failed = [&](std::exception_ptr error) {
        try {
            std::rethrow_exception(error);
        } catch (const AggregateError& several) {
            for (auto& one : several.errors) steps.push_back(MessageOf(one));
        }
    };
    const auto sum = [&](const std::vector<int>& all) { steps.push_back(fmt::format("{}", fmt::join(all, ","))); };

    Async<int>::WhenAll({later, later}, progress).AndThen(sum).Recover(failed).Run();
    open[1](Async<int>::Result::Right(2));
    open[0](Async<int>::Result::Right(1));
    CHECK(steps == Steps{"1/2", "2/2", "1,2"});

    steps.clear();
    open.clear();
    Async<int>::WhenAll({later, later}, progress).AndThen(sum).Recover(failed).Run();
    open[1](Async<int>::Result::Right(2));
    open[0](Async<int>::Result::Left(Failure("first")));
    CHECK(steps == Steps{"1/2", "2/2", "first"});

    steps.clear();
    Async<int>::WhenAll({}, sum, failed, progress);
    CHECK(steps == Steps{""});

    steps.clear();
    Async<int>::WhenAll({Async<int>::FromResult(1)}, [](auto&) { throw Error("in onSuccess"); }, failed, progress);
    CHECK(steps == Steps{"1/1", "2/1"});
    CHECK(world.TakeErrors() == Steps{"WhenAll: in onSuccess"});
}

TEST_CASE("Joiner: its callbacks run each time the last pending operation is done, until it is destroyed") {
    Steps steps;
    std::function<void()> late;
    {
        AsyncJoiner joiner;
        joiner.OnComplete(nullptr);
        joiner.OnComplete([&] { steps.push_back("at once"); });
        auto first = joiner.Add(), second = joiner.Add();
        joiner.OnComplete([&] { steps.push_back("a"); });
        joiner.OnComplete([&] { steps.push_back("b"); });
        second();
        CHECK(steps == Steps{"at once"});
        first();
        CHECK(steps == Steps{"at once", "a", "b"});
        joiner.Add()();
        CHECK(steps.size() == 5);
        late = joiner.Add();
    }
    late();
    CHECK(steps.size() == 5);
}

TEST_CASE("Joiner: content counts as finished even if it can't be loaded") {
    TestWorld world;
    Content::SetErrorHandler([](const std::string&) {});
    AsyncJoiner joiner;
    bool isComplete = false;
    joiner.Add(Content::LoadTemplate("Nowhere"));
    joiner.OnComplete([&] { isComplete = true; });
    CHECK_FALSE(isComplete);
    world.Frame();
    CHECK(isComplete);
}

TEST_CASE("Delays: they always end in a later frame, even if the scene changes") {
    TestWorld world;
    Steps steps;
    AsyncUtils::Delay(0.1f).AndThen([&] { steps.push_back("delay"); }).Run();
    AsyncUtils::Delay(0).AndThen([&] { steps.push_back("none"); }).Run();
    DelayUtils::CallOnNextFrame([&] { steps.push_back("frame"); });
    CHECK(steps.empty());
    world.Frame();
    CHECK(steps == Steps{"none", "frame"});
    World::DestroyScene();
    world.Run(0.12f);
    CHECK(steps == Steps{"none", "frame", "delay"});
}

TEST_CASE("Trigger: one signal ends all waits, and an old time-out may end a later wait") {
    TestWorld world;
    SceneObject& clip = SceneObject::New("clip");
    const TaskTrigger trigger(clip);
    Owner waiting;
    Steps steps;
    auto wait = [&](std::string name) {
        waiting.Start([](const TaskTrigger& trigger, Steps& steps, std::string name) -> Task<> {
            try {
                co_await trigger.Task();
                steps.push_back(name);
            } catch (const CancelledError&) {
                steps.push_back(name + " cancelled");
            }
        }(trigger, steps, std::move(name)));
    };
    trigger.SetResult(); // nothing is waiting, so the signal is lost
    wait("a");
    wait("b");
    CHECK(steps.empty());
    trigger.SetResult();
    CHECK(steps == Steps{"a", "b"});

    waiting.Start(trigger.TaskOrTimeout(2));
    world.Run(1);
    trigger.SetResult();
    steps.clear();
    wait("c");
    world.Run(0.9f);
    CHECK(steps.empty());
    world.Run(0.15f);
    CHECK(steps == Steps{"c"});

    steps.clear();
    wait("d");
    clip.Destroy();
    world.Frame();
    wait("e"); // is cancelled, too: the trigger stays cancelled until the next signal
    CHECK(steps == Steps{"d cancelled", "e cancelled"});
}
