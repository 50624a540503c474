#include <SDL2/SDL.h>
#include "engine/draw/Camera.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/draw/SceneDrawing.h"
#include "engine/draw/Window.h"
#include "engine/scene/ComponentFields.h"
#include "engine/scene/RectTransform.h"
#include "tests/helpers/TestWorld.h"

namespace {

std::vector<std::string> told;

struct Teller : Component {
    std::string called = "teller";
    void Tell(const char* hook) { told.push_back(called + " " + hook); }
    void OnCreated() override { Tell("created"); }
    void OnEnabled() override { Tell("enabled"); }
    void OnStarted() override { Tell("started"); }
    void OnUpdate() override { Tell("update"); }
    void OnLateUpdate() override { Tell("late"); }
    void OnDisabled() override { Tell("disabled"); }
    void OnDestroyed() override { Tell("destroyed"); }
    FIELDS(called)
};

struct Linked : Component {
    Ref<SceneObject> gem;
    std::vector<Ref<Teller>> tellers;
    int count = 3;
    int notListed = 1;
    struct Inner {
        Ref<Transform> lock;
        FIELDS(lock)
    } box;
    FIELDS(gem, tellers, count, box)
};

struct Destroyer : Component {
    std::string in;
    void If(const char* hook) {
        if (in == hook) object->Destroy();
    }
    void OnCreated() override { If("created"); }
    void OnEnabled() override { If("enabled"); }
    void OnStarted() override { If("started"); }
    void OnFixedUpdate() override { If("fixed update"); }
    void OnUpdate() override { If("update"); }
    void OnLateUpdate() override { If("late update"); }
    void OnDisabled() override { If("disabled"); }
    void OnDestroyed() override { If("destroyed"); }
};

struct Thrower : Component {
    void OnUpdate() override { throw Error("no gems"); }
};

std::vector<std::string> TakeLog() { return std::exchange(told, {}); }
using Lines = std::vector<std::string>;

struct Types {
    Types() { ComponentTypes::Add<Teller, Linked, Destroyer, Thrower>(); }
} types;

}

TEST_CASE("Hooks run in one fixed order") {
    TestWorld world;
    TakeLog();
    SceneObject& object = SceneObject::New("Gem");
    object.Add<Teller>();
    CHECK(TakeLog() == Lines{"teller created", "teller enabled"});
    world.Frame();
    CHECK(TakeLog() == Lines{"teller started", "teller update", "teller late"});
    object.SetActive(false);
    world.Frame();
    CHECK(TakeLog() == Lines{"teller disabled"});
    object.SetActive(true);
    world.Frame();
    CHECK(TakeLog() == Lines{"teller enabled", "teller update", "teller late"});
    object.Destroy();
    Ref<SceneObject> ref = object;
    CHECK(ref);
    world.Frame();
    CHECK(TakeLog() == Lines{"teller update", "teller late", "teller disabled", "teller destroyed"});
    CHECK_FALSE(ref);
    CHECK_THROWS_WITH_AS(ref->SetActive(true), "SceneObject has been destroyed", NullReferenceError);
}

TEST_CASE("A hidden object is created when it is first shown") {
    TestWorld world;
    SceneObject& box = SceneObject::New("Box");
    box.SetActive(false);
    SceneObject& inner = SceneObject::New("Inner", box.transform);
    TakeLog();
    inner.Add<Teller>();
    world.Frame();
    CHECK(TakeLog().empty());
    box.SetActive(true);
    CHECK(TakeLog() == Lines{"teller created", "teller enabled"});
}

TEST_CASE("In a copy, references to copied objects point to the copies, and all others stay as they are") {
    TestWorld world;
    SceneObject& popup = SceneObject::New("Popup");
    SceneObject& gem = SceneObject::New("gem", popup.transform);
    SceneObject& outside = SceneObject::New("outside");
    Linked& linked = popup.Add<Linked>();
    linked.gem = gem;
    linked.box.lock = gem.transform;
    linked.tellers = {&gem.Add<Teller>(), &outside.Add<Teller>()};
    linked.count = 7;
    linked.notListed = 8;
    Linked& copy = popup.Copy().Need<Linked>();
    CHECK(copy.gem->Path() == "Popup/gem");
    CHECK(copy.gem != linked.gem);
    CHECK(copy.box.lock == copy.gem->transform);
    CHECK(copy.tellers[0]->object == copy.gem.get());
    CHECK(copy.tellers[1]->object == &outside);
    CHECK(copy.count == 7);
    CHECK(copy.notListed == 1);
}

TEST_CASE("An object can destroy itself in any hook") {
    for (const char* hook : {"created", "enabled", "started", "fixed update", "update", "late update", "disabled", "destroyed"}) {
        CAPTURE(hook);
        TestWorld world;
        SceneObject& object = SceneObject::New("Victim");
        object.SetActive(false);
        object.Add<Destroyer>().in = hook;
        SceneObject::New("Below", object.transform).Add<Teller>();
        object.SetActive(true);
        if (std::string_view(hook).starts_with("d")) object.Destroy();
        world.Run(0.06f);
        CHECK(World::ObjectCount() == 0);
    }
}

TEST_CASE("An error stops a single call, and names the object") {
    TestWorld world;
    SceneObject& town = SceneObject::New("Town");
    SceneObject::New("Shop", town.transform).Add<Thrower>();
    TakeLog();
    town.Add<Teller>();
    world.Frame();
    CHECK(world.TakeErrors() == Lines{"Thrower in Town/Shop: no gems"});
    CHECK(TakeLog().size() == 5);
}

TEST_CASE("A repeated call ends with its component, even if the call itself destroys it") {
    TestWorld world;
    SceneObject& object = SceneObject::New("Popup");
    Teller& teller = object.Add<Teller>();
    int calls = 0;
    teller.InvokeRepeating(0.1f, 0.1f, [&] {
        if (++calls == 3) teller.object->Destroy();
    });
    world.Run(1);
    CHECK(calls == 3);
}

TEST_CASE("A rectangle follows its anchors") {
    TestWorld world;
    auto rectOf = [](SceneObject& object) { return &object.GetRectTransform(); };
    SceneObject& screen = SceneObject::NewRect("Screen");
    rectOf(screen)->SetPivot({0, 0});
    rectOf(screen)->SetSizeDelta({1920, 1080});
    rectOf(screen)->SetAnchoredPosition({0, 0});
    RectTransform* bar = rectOf(SceneObject::NewRect("Bar", screen.transform));
    bar->SetAnchors({0, 1}, {1, 1});
    bar->SetPivot({0.5f, 1});
    bar->SetSizeDelta({-100, 80});
    CHECK(bar->WorldRect() == Rect{50, 1000, 1820, 80});
    rectOf(screen)->SetSizeDelta({1000, 500});
    CHECK(bar->WorldRect() == Rect{50, 420, 900, 80});
    bar->SetPosition({500, 250});
    CHECK(bar->Position() == Vec3{500, 250});
    CHECK(bar->ContainsWorldPoint({60, 240}));
    CHECK_FALSE(bar->ContainsWorldPoint({60, 260}));
}

TEST_CASE("An object that gets a new parent can keep its place in the world") {
    TestWorld world;
    SceneObject& turned = SceneObject::New("Turned");
    turned.transform->SetLocalPosition({10, 5});
    turned.transform->SetLocalAngle(90);
    turned.transform->SetLocalScale(2);
    SceneObject& gem = SceneObject::New("Gem");
    gem.transform->SetLocalPosition({3, 4});
    gem.transform->SetParent(turned.transform, true);
    CHECK(gem.transform->Position().x == doctest::Approx(3));
    CHECK(gem.transform->Position().y == doctest::Approx(4));
    CHECK(gem.transform->Angle() == doctest::Approx(0));
    CHECK(gem.transform->LocalScale().x == doctest::Approx(0.5));
    CHECK_THROWS_AS(turned.transform->SetParent(gem.transform), InvalidOperationError);
}

TEST_CASE("A frame is drawn only if something has moved, or if a texture or the window has changed") {
    TestWorld world;
    Window::Open({"", 640, 360});
    SceneObject& popup = SceneObject::NewRect("popup");
    popup.Add<Canvas>();
    auto& text = SceneObject::NewRect("text", popup.transform).Add<Label>();
    text.SetText("Play");
    while (SceneDrawing::Draw()); // renders the letters
    text.transform->SetLocalPosition({10, 0});
    CHECK(SceneDrawing::Draw());
    CHECK(!SceneDrawing::Draw());
    const Texture texture(Pixels(4, 4));
    CHECK(SceneDrawing::Draw());
    CHECK(!SceneDrawing::Draw());
    SDL_Event uncovered{.type = SDL_WINDOWEVENT};
    SDL_PushEvent(&uncovered);
    Window::PollEvents([](const SDL_Event&) {});
    CHECK(SceneDrawing::Draw());
    Window::RenewRenderer();
    CHECK(SceneDrawing::Draw());
    Window::Close();
}

TEST_CASE("If the window loses its picture without reporting it, the picture is soon drawn again, although nothing moves") {
    TestWorld world;
    Window::Open({"", 64, 64});
    SceneObject::New("Camera").Add<Camera>().background = Color{1, 1, 1, 1};
    auto colour = [] {
        uint32_t pixel = 0;
        const SDL_Rect corner{0, 0, 1, 1};
        SDL_RenderReadPixels(Window::Renderer(), &corner, SDL_PIXELFORMAT_ABGR8888, &pixel, sizeof pixel);
        return pixel;
    };
    Engine::Frame(0.03, true);
    CHECK(colour() == 0xFFFFFFFF);
    SDL_RenderClear(Window::Renderer());
    for (int i = 0; i < 60; ++i) Engine::Frame(0.03, true);
    CHECK(colour() == 0xFFFFFFFF);
    Window::Close();
}

TEST_CASE("Pictures that were loaded before there was a window are drawn as soon as there is one") {
    TestWorld world;
    SceneObject& screen = SceneObject::NewRect("Screen");
    screen.Add<Canvas>();
    screen.Add<Image>().sprite = Sprite::Find("place-harbour");
    SceneDrawing::Draw();
    Window::Open({"", 64, 36});
    CHECK(*SceneDrawing::DrawPicture(64, 36).At(0, 0) < 200); // the sky has little red, but a texture that is lost is white
    Window::Close();
}
