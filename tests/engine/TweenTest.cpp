#include "engine/motion/Tween.h"
#include "tests/helpers/TestWorld.h"

TEST_CASE("Easing curves go through known points") {
    CHECK(Eased(Ease::OutBack, 0.5f) == doctest::Approx(1.0876975));
    CHECK(Eased(Ease::OutQuad, 0.5f) == doctest::Approx(0.75));
    for (Ease ease : EnumValues<Ease>()) {
        CAPTURE(EnumName(ease));
        CHECK(Eased(ease, 0) == doctest::Approx(0).epsilon(0.002));
        CHECK(Eased(ease, 1) == doctest::Approx(1));
    }
}

TEST_CASE("A tween starts from where its target is when it begins to play") {
    TestWorld world;
    Transform* gem = SceneObject::New("Gem").transform;
    bool complete = false;
    Tweens::LocalMove(gem, {10, 0}, 0.3f).SetEase(Ease::Linear).SetDelay(0.3f).OnComplete([&] { complete = true; });
    world.Run(0.15f);
    gem->SetLocalPosition({4, 0});
    world.Run(0.33f);
    CHECK(gem->LocalPosition().x == doctest::Approx(7.6));
    CHECK_FALSE(complete);
    world.Run(0.3f);
    CHECK(gem->LocalPosition() == Vec3{10, 0});
    CHECK(complete);
}

TEST_CASE("Killing a tween leaves its target where it is, or at the tween's end") {
    TestWorld world;
    Transform* gem = SceneObject::New("Gem").transform;
    int completed = 0;
    Tween half = Tweens::Scale(gem, 3, 1).SetEase(Ease::Linear).OnComplete([&] { ++completed; });
    world.Run(0.54f);
    half.Kill();
    world.Run(1);
    CHECK(gem->LocalScale().x == doctest::Approx(2).epsilon(0.1));
    CHECK(completed == 0);
    Tweens::Scale(gem, 5, 1).OnComplete([&] { ++completed; });
    Tweens::Kill(gem, true);
    CHECK(gem->LocalScale().x == 5);
    CHECK(completed == 1);
}

TEST_CASE("A tween ends with its target, and code that awaits it is notified") {
    TestWorld world;
    SceneObject& gem = SceneObject::New("Gem");
    SceneObject& waiter = SceneObject::New("Waiter");
    bool cancelled = false;
    Pending<> done = Tweens::Scale(gem.transform, 2, 1).Done();
    waiter.transform->Start([](Pending<> done, bool& cancelled) -> Task<> {
        try {
            co_await done;
        } catch (const CancelledError&) {
            cancelled = true;
        }
    }(done, cancelled));
    world.Run(0.3f);
    gem.Destroy();
    world.Run(0.3f);
    CHECK(cancelled);
}

TEST_CASE("A sequence plays in order, and continues when something is appended after its end") {
    TestWorld world;
    Transform* gem = SceneObject::New("Gem").transform;
    std::string story;
    Sequence sequence = Tweens::NewSequence(gem);
    sequence.Append(Tweens::LocalMoveX(gem, 10, 0.3f)).AppendCallback([&] { story += "a"; }).AppendInterval(0.3f).AppendCallback([&] {
        story += "b";
    });
    sequence.Insert(0.3f, Tweens::LocalMoveX(gem, 0, 0.3f));
    sequence.OnComplete([&] { story += "!"; });
    world.Run(0.45f);
    CHECK(story == "a");
    world.Run(0.3f);
    CHECK(story == "ab!");
    CHECK(gem->LocalPosition().x == 0);
    world.Run(1);
    sequence.InsertCallback(0.1f, [&] { story += "c"; });
    world.Run(0.1f);
    CHECK(story == "ab!c!");
}

TEST_CASE("Loops go back and forth") {
    TestWorld world;
    Transform* gem = SceneObject::New("Gem").transform;
    Tweens::LocalMoveX(gem, 10, 0.3f).SetEase(Ease::Linear).SetLoops(2, true);
    world.Run(0.3f);
    CHECK(gem->LocalPosition().x == doctest::Approx(10));
    world.Run(0.3f);
    CHECK(gem->LocalPosition().x == doctest::Approx(0));
}

TEST_CASE("Each round of a sequence starts from the same values") {
    TestWorld world;
    Transform* gem = SceneObject::New("Gem").transform;
    int rounds = 0, done = 0;
    Sequence inner =
        Tweens::NewSequence(gem).Append(Tweens::LocalMoveX(gem, 30, 0.3f).SetEase(Ease::Linear)).AppendCallback([&] { ++rounds; });
    inner.SetLoops(2);
    Tweens::NewSequence(gem).AppendInterval(0.3f).Append(inner).AppendCallback([&] { ++done; });
    world.Run(0.3f + 0.3f + 0.15f + 0.03f);
    CHECK(gem->LocalPosition().x == doctest::Approx(15).epsilon(0.25));
    CHECK(rounds == 1);
    world.Run(0.3f);
    CHECK(gem->LocalPosition().x == 30);
    CHECK(rounds == 2);
    CHECK(done == 1);
}

TEST_CASE("Code that awaits a part of a sequence is notified when that part ends, is killed or loses its target") {
    TestWorld world;
    SceneObject &gem = SceneObject::New("Gem"), &cup = SceneObject::New("Cup");
    Tween first = Tweens::Scale(gem.transform, 2, 0.1f), lost = Tweens::Scale(cup.transform, 2, 1),
          killed = Tweens::Scale(gem.transform, 3, 1);
    Pending<> ends[] = {first.Done(), lost.Done(), killed.Done()};
    Sequence sequence = Tweens::NewSequence(gem.transform);
    sequence.Append(first).Append(lost).Append(killed);
    world.Run(0.2f);
    CHECK(ends[0].IsDone());
    CHECK_FALSE(ends[0].IsCancelled());
    cup.Destroy();
    world.Run(0.1f);
    CHECK(ends[1].IsCancelled());
    sequence.Kill();
    CHECK(ends[2].IsCancelled());
    CHECK(killed.Done().IsCancelled());
    Tween late = Tweens::Scale(gem.transform, 9, 0.1f);
    sequence.Append(late); // a killed sequence plays nothing more
    world.Run(0.3f);
    CHECK_FALSE(late.IsActive());
    CHECK(gem.transform->LocalScale().x < 3);
}

TEST_CASE("An error in a sequence stops a single call, and names the target") {
    TestWorld world;
    Transform* gem = SceneObject::New("Gem").transform;
    std::string story;
    Sequence sequence = Tweens::NewSequence(gem);
    sequence.AppendCallback([] { throw InvalidOperationError("Oh"); });
    sequence.Join(Tweens::Between(gem, 0, 1, 0.1f, [](float) { throw InvalidOperationError("No"); }));
    sequence.AppendCallback([&] { story += "on"; });
    world.Run(0.3f);
    CHECK(story == "on");
    auto errors = world.TakeErrors();
    REQUIRE(errors.size() == 2);
    CHECK(errors[0] == Containing("Gem"));
}

TEST_CASE("A path goes through all of its points at constant speed") {
    TestWorld world;
    Transform* gem = SceneObject::New("Gem").transform;
    Tweens::Path(gem, {{10, 10}, {40, 0}}, 1.2f).SetEase(Ease::Linear);
    world.Frame();
    float longest = 0, shortest = 100, nearest = 100; // nearest: the distance from the point in the middle
    for (int i = 0; i < 38; ++i) {
        const Vec3 before = gem->Position();
        world.Frame();
        const float step = (gem->Position() - before).Length();
        longest = std::max(longest, step);
        shortest = std::min(shortest, step);
        nearest = std::min(nearest, (gem->Position() - Vec3{10, 10}).Length());
    }
    CHECK(longest < 1.3f * shortest);
    CHECK(nearest <= longest / 2);
    world.Frame();
    CHECK(gem->Position() == Vec3{40, 0});
}
