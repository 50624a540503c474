#include <malloc.h>
#include "engine/files/Content.h"
#include "engine/files/Resources.h"
#include "engine/scene/ComponentFields.h"
#include "engine/ui/Selectable.h"
#include "tests/helpers/ContentFolder.h"
#include "tests/helpers/FakeWeb.h"
#include "tests/helpers/TestWorld.h"

namespace {

// A screen that uses everything that can run on one: listeners, repeated calls, tweens, tasks, requests and downloads.
struct Busy : Component {
    Ref<Button> closeBtn;
    int answers = 0;
    void OnCreated() override {
        closeBtn->onClick.Add(this, [this] { object->Destroy(); });
        InvokeRepeating(0.05f, 0.05f, [this] { ++answers; });
        Tweens::Scale(transform, 2, 5).OnComplete([this] { ++answers; });
        Tweens::NewSequence(this).AppendInterval(3).AppendCallback([this] { ++answers; });
        Start(Wait());
        Start(Web::Instance().Send({.url = "https://shop/offers"}));
        Content::LoadFont("Fonts/Default-Bold").OnComplete(this, [this] { ++answers; });
    }
    Task<> Wait() {
        co_await WhenAny([](this auto) -> Task<> { co_await Seconds(9); }(),
                         [](this auto) -> Task<> { co_await Until([] { return false; }); }());
        ++answers;
    }
    FIELDS(closeBtn)
};

// Causes trouble while it is destroyed: enables itself again and creates a new child.
struct Stubborn : Component {
    static inline int updates = 0;
    void OnUpdate() override { ++updates; }
    void OnDestroyed() override {
        SetEnabled(false);
        SetEnabled(true);
        if (object->name == "First") SceneObject::New("Second", transform).Add<Stubborn>();
    }
};

struct Types {
    Types() { ComponentTypes::Add<Busy, Stubborn>(); }
} types;

}

TEST_CASE("Opening and closing a screen a thousand times leaves nothing behind") {
    TestWorld world;
    ContentFolder content("templates/Busy.json", R"({"size": [200, 100], "Busy": {}, "children": [
        {"use": "Button", "name": "closeBtn", "text": "Close"}, {"use": "BoosterSlot"}, {"use": "Heading", "text": "Hello"}]})");
    FakeWeb web;
    web.On("GET https://shop/offers", {.body = "[]"}, 9);
    SceneObject* original = Resources::LoadTemplate("Busy");
    auto openAndClose = [&](int times) {
        for (int i = 0; i < times; ++i) {
            SceneObject& popup = original->Copy();
            world.Frame();
            if (i % 2) popup.Destroy();
            else popup.Need<Busy>().closeBtn->Press();
            world.Frame();
            web.requests.clear();
        }
        world.Run(0.1f);
    };
    openAndClose(50); // creates everything that the game keeps on purpose
    const int objects = World::ObjectCount();
    const size_t memory = mallinfo2().uordblks;
    openAndClose(1000);
    CHECK(World::ObjectCount() == objects);
    CHECK(Owner::RunningCount() == 0);
    CHECK(Loop::WaitCount() == 0);
    CHECK(Tweens::ActiveCount() == 0);
    CHECK(mallinfo2().uordblks < memory + 20'000); // bytes, for all thousand screens together
}

TEST_CASE("Anything that runs on an object may destroy it") {
    using Way = std::function<void(SceneObject & victim, std::function<void()> destroy)>;
    const std::pair<const char*, Way> ways[] = {
        {"call", [](SceneObject& victim, auto destroy) { victim.transform->Invoke(0.1f, destroy); }},
        {"task",
         [](SceneObject& victim, auto destroy) {
             victim.transform->Start([destroy](this auto) -> Task<> {
                 co_await NextFrame();
                 destroy();
                 co_await NextFrame();
                 FAIL("the task went on");
             }());
         }},
        {"tween's end", [](SceneObject& victim, auto destroy) { Tweens::Scale(victim.transform, 2, 0.1f).OnComplete(destroy); }},
        {"tween's step", [](SceneObject& victim, auto destroy) { Tweens::Scale(victim.transform, 2, 9).OnUpdate(destroy); }},
        {"sequence",
         [](SceneObject& victim, auto destroy) {
             Tweens::NewSequence(victim.transform).AppendInterval(0.1f).AppendCallback(destroy).AppendInterval(1);
         }},
        {"handler",
         [](SceneObject& victim, auto destroy) {
             Button& button = victim.Add<Button>();
             button.onClick.Add(&button, destroy);
             button.Press();
         }},
    };
    for (bool atOnce : {false, true}) // true: the object is destroyed during the call; false: at the end of the frame
        for (auto& [name, way] : ways) {
            CAPTURE(name);
            CAPTURE(atOnce);
            TestWorld world;
            Ref<SceneObject> victim = SceneObject::New("Victim");
            way(*victim, [victim, atOnce] {
                victim->Destroy();
                if (atOnce) World::DestroyMarked();
            });
            world.Run(0.3f);
            CHECK_FALSE(victim);
            CHECK(World::ObjectCount() == 0);
        }
}

TEST_CASE("A component that enables itself while it is destroyed is removed nevertheless") {
    TestWorld world;
    SceneObject& first = SceneObject::New("First");
    first.Add<Stubborn>();
    SceneObject& box = SceneObject::New("Box");
    Component& part = box.Add<Stubborn>();
    world.Frame();
    first.Destroy();
    SceneObject::Destroy(part);
    world.Frame();
    const int updates = Stubborn::updates;
    world.Run(0.1f);
    CHECK(Stubborn::updates == updates);
    CHECK(World::ObjectCount() == 1);
}

TEST_CASE("A task that waits for a destroyed component still finds the object's other components") {
    for (bool isWhole : {false, true}) { // true: the whole object is destroyed, so its tasks end without going on
        CAPTURE(isWhole);
        TestWorld world;
        SceneObject& box = SceneObject::NewRect("Box");
        Component& worker = box.Add<Button>();
        Component& waiter = box.Add<CanvasGroup>();
        box.Add<Image>();
        const Pending<> work = worker.Start([](this auto) -> Task<> { co_await Seconds(9); }());
        int found = 0;
        waiter.Start([&found, &box, work](this auto) -> Task<> {
            try {
                co_await work;
            } catch (const CancelledError&) {}
            found += box.Get<Image>() ? 1 : -1;
        }());
        world.Frame();
        isWhole ? box.Destroy() : SceneObject::Destroy(worker);
        world.Frame();
        CHECK(found == (isWhole ? 0 : 1));
    }
}

TEST_CASE("A quick second tap doesn't leave a button with a different size") {
    TestWorld world;
    SceneObject& object = SceneObject::New("Button");
    Button& button = object.Add<Button>();
    PointerEvent event;
    button.OnPointerEnter(event);
    for (int i = 0; i < 5; ++i) {
        button.OnPointerDown(event);
        world.Frame();
        button.OnPointerUp(event);
        world.Frame();
    }
    world.Run(0.5f);
    CHECK(object.transform->LocalScale().x == 1);
}
