#include "engine/motion/Animator.h"
#include "engine/motion/Particles.h"
#include "engine/scene/ComponentFields.h"
#include "tests/helpers/ContentFolder.h"
#include "tests/helpers/TestWorld.h"

struct CallRecorder : Component, AnimationCallHandler {
    std::vector<std::string> calls;
    int coins = 0;
    Color glow;
    FIELDS(coins, glow)
    void OnAnimationCall(const std::string& operation) override { calls.push_back(operation); }
};

TEST_CASE("An animator follows its conditions, changes fields and reports events") {
    TestWorld world;
    ContentFolder folder("animations/door.json", R"({
        "start": "closed",
        "states": {
            "closed": {"to": {"open": "opening"}},
            "opening": {
                "clip": {"leaf": {"scale": [[0, 0], [0.3, 1]], "active": [[0, true]]},
                         ".": {"CallRecorder.coins": [[0, 0], [0.3, 10]], "CallRecorder.glow": [[0, "#000000"], [0.3, "#ffffff"]]}},
                "calls": [[0.3, "OnOpened"]], "then": "open", "finishTrigger": "isOpen"
            },
            "open": {"to": {"!lit step 2": "closed"}, "exitTrigger": "leftOpen"}
        }
    })");
    SceneObject& door = SceneObject::New("Door");
    SceneObject& leaf = SceneObject::New("leaf", door.transform);
    leaf.SetActive(false);
    ComponentTypes::Add<CallRecorder>();
    auto& recorder = door.Add<CallRecorder>();
    auto& animator = door.Add<Animator>();
    animator.animation = "door";
    std::vector<std::string> reports;
    animator.onReport.Add([&](const std::string& tag) { reports.push_back(tag); });
    CHECK(animator.Has("step"));
    CHECK_FALSE(animator.Has("close"));

    world.Frame();
    CHECK(animator.State() == "closed");
    animator.SetTrigger("open");
    world.Frame();
    world.Run(0.15f);
    CHECK(leaf.IsActive());
    CHECK(leaf.transform->LocalScale().x == doctest::Approx(0.5));
    CHECK(recorder.coins == 5);
    CHECK(recorder.glow.g == doctest::Approx(0.5));
    world.Run(0.2f);
    CHECK(leaf.transform->LocalScale().x == 1);
    CHECK(recorder.calls == std::vector<std::string>{"OnOpened"});
    CHECK(reports == std::vector<std::string>{"isOpen"});
    CHECK(animator.State() == "open");

    animator.SetBool("lit", true);
    animator.SetInt("step", 2);
    world.Frame();
    CHECK(animator.State() == "open");
    animator.SetBool("lit", false);
    world.Frame();
    CHECK(animator.State() == "closed");
    CHECK(reports.back() == "leftOpen");
    world.Frame(); // the trigger has caused one transition and is used up
    CHECK(animator.State() == "closed");

    animator.Play("open");
    door.SetActive(false);
    door.SetActive(true);
    world.Frame();
    CHECK(animator.State() == "closed"); // an object that is shown again begins in its first state
}

TEST_CASE("An object that a tween shows is drawn as its animation begins, even in its first frame") {
    TestWorld world;
    ContentFolder folder("animations/hand.json", R"({"states": {"hidden": {"clip": {".": {"scale": [[0, 0]]}}}}})");
    SceneObject& hand = SceneObject::New("Hand");
    hand.SetActive(false);
    hand.Add<Animator>().animation = "hand";
    Tweens::Scale(SceneObject::New("Card").transform, 2, 0.01f).OnComplete([&] { hand.SetActive(true); });
    world.Frame();
    CHECK(hand.IsActive());
    CHECK(hand.transform->LocalScale().x == 0);
}

TEST_CASE("An animation logs a missing target and animates the rest") {
    TestWorld world;
    ContentFolder folder(
        "animations/lamp.json",
        R"({"states": {"on": {"clip": {"bulb": {"scale": [[0, 2]]}, ".": {"angle": [[0, 90]], "Image.colour": [[0, 1]]}}}}})");
    SceneObject& lamp = SceneObject::New("Lamp");
    lamp.Add<Animator>().animation = "lamp";
    world.Frame();
    CHECK(lamp.transform->LocalAngle() == 90);
    auto errors = world.TakeErrors();
    REQUIRE(errors.size() == 2);
    CHECK(errors[0] == Containing("changes bulb, but there is no such object"));
    CHECK(errors[1] == Containing("has no field Image.colour"));
}

TEST_CASE("A particle effect ends by itself, a trail only when it is stopped") {
    TestWorld world;
    auto& burst = SceneObject::New("Burst").Add<Particles>();
    for (const char* effect : {"crate", "rocket-trail"}) {
        CAPTURE(effect);
        burst.effect = effect;
        burst.Play();
        world.Run(0.1f);
        CHECK(burst.IsPlaying());
        if (burst.effect == "rocket-trail") {
            world.Run(3);
            CHECK(burst.IsPlaying());
            burst.Stop();
        }
        world.Run(burst.Duration() + 0.1f);
        CHECK_FALSE(burst.IsPlaying());
    }
}

struct Changer : Component, AnimationCallHandler {
    void OnAnimationCall(const std::string& operation) override {
        auto& animator = object->Need<Animator>();
        animator.animation = operation;
        animator.Play("on");
    }
};

TEST_CASE("A call in an animation can replace that animation by another one") {
    TestWorld world;
    ContentFolder folder("animations/spark.json",
                         R"({"states": {"on": {"calls": [[0, "flame"], [0, "nothing"]], "finishTrigger": "never"}}})");
    folder.Write("animations/flame.json", R"({"states": {"on": {"clip": {".": {"angle": [[0, 90]]}}}}})");
    ComponentTypes::Add<Changer>();
    SceneObject& lamp = SceneObject::New("Lamp");
    lamp.Add<Changer>();
    lamp.Add<Animator>().animation = "spark";
    lamp.Need<Animator>().onReport.Add([](const std::string& tag) { CHECK(tag != "never"); });
    world.Run(0.1f);
    CHECK(lamp.transform->LocalAngle() == 90);
}
