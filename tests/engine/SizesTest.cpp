#include "engine/draw/Canvas.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/TextInput.h"
#include "tests/helpers/TestWorld.h"

TEST_CASE("A canvas that needs little room is enlarged where the window has more, and always fills the window") {
    static constexpr struct {
        const char* what;
        Vec2 window;
        float dpi, zoom;
    } cases[] = {{"as drawn", {1920, 1080}, 96, 1},
                 {"a wide screen", {2560, 1080}, 96, 1},
                 {"a large one", {3840, 2160}, 192, 1},
                 {"a laptop", {1280, 800}, 110, 1.111f},
                 {"half a screen: as large as in a whole one", {960, 1080}, 96, 1.92f},
                 {"upright", {1080, 1920}, 96, 1.92f},
                 {"a phone", {2532, 1170}, 480, 1.35f}};
    const TestWorld world;
    auto& canvas = SceneObject::NewRect("canvas").Add<Canvas>();
    canvas.room = {1000, 800};
    for (auto& [what, window, dpi, zoom] : cases) {
        CAPTURE(what);
        Screen::SetDeviceSize(window);
        Screen::SetDpi(dpi);
        canvas.FitToScreen();
        CHECK(canvas.transform->LocalScale().x == doctest::Approx(zoom).epsilon(0.001));
        const Rect all = canvas.GetRectTransform().WorldRect();
        CHECK((all.Size() - Screen::Size()).Length() < 0.1f);
    }
}

TEST_CASE("A tap beside a small button still presses it, unless the tap is meant for another button") {
    TestWorld world;
    SceneObject& canvas = *SceneObject::NewRect("canvas").Add<Canvas>().object;
    // On this phone, a fingertip (9 mm) covers 157 of the game's pixels. Smaller buttons also react to taps beside them.
    Screen::SetDeviceSize({2532, 1170});
    Screen::SetDpi(480);
    std::string tapped;
    auto button = [&](const char* name, Rect place) {
        SceneObject& own = SceneObject::NewRect(name, canvas.transform);
        own.Add<Image>();
        auto& rect = own.GetRectTransform();
        rect.SetInset(0, place.x, place.width);
        rect.SetInset(1, 1080 - place.Top(), place.height);
        own.Add<Button>().onClick.Add([&tapped, name] { tapped = name; });
    };
    button("veil", {0, 0, 2337, 1080});
    button("close", {1000, 500, 100, 100});
    button("help", {1120, 500, 100, 100});
    struct {
        Vec2 at;
        int pointer;
        const char* hits;
    } cases[] = {{{1050, 550}, 1, "close"}, {{975, 625}, 1, "close"}, {{975, 625}, 0, "veil"}, {{965, 550}, 1, "veil"},
                 {{1108, 550}, 1, "close"}, {{1114, 550}, 1, "help"}, {{1125, 550}, 1, "help"}};
    for (auto& [at, pointer, hits] : cases) {
        CAPTURE(at.x);
        Pointer::Down(at, pointer);
        world.Frame();
        Pointer::Move(at + Vec2{1, 1}, pointer);
        world.Frame();
        Pointer::Up(at, pointer);
        world.Frame();
        CHECK(tapped == hits);
    }

    SceneObject& name = SceneObject::NewRect("name", canvas.transform);
    name.GetRectTransform().SetInset(0, 1230, 400);
    name.GetRectTransform().SetInset(1, 480, 100);
    const auto& field = name.Add<TextInput>();
    Pointer::Down({1235, 550}, 1);
    world.Frame();
    CHECK(field.IsTyping());
}
