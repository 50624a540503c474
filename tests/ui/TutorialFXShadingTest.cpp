#include "ui/effects/TutorialFXShading.h"
#include "tests/ui/UiWorld.h"
#include "ui/effects/Highlights.h"

namespace {

struct ShadedScreen : UiWorld {
    ContentFolder content{"templates/Shaded.json", R"({"fill": 0, "canvas": 1, "children": [
        {"name": "chest", "anchor": "bottomLeft", "at": [480, 270], "size": [200, 100], "image": "coin"}]})"};
    SceneObject& screen = Templates::Load("Shaded").Copy();
    SceneObject& chest = *screen.Find("chest");
    TutorialFXShading& shading = Templates::Create<TutorialFXShading>(Templates::Under(*screen.transform));
    UITaskManager tasks{*screen.transform};
    std::string log;

    bool HasArrow() const { return shading.pointers->left->IsActive(); }
};

}

TEST_CASE("The shade over a screen leaves one object bright, and disappears after a tap on this object") {
    ShadedScreen world;
    world.tasks.Enqueue(world.shading.ShowHighlightTask({.highlighted = *world.chest.transform,
                                                         .onClickHandler = [&] { world.log += "opened "; },
                                                         .tutorialPointerSide = TutorialFXPointers::Side::left}));
    world.tasks.Enqueue(SimpleUITask::New([&] { world.log += "next"; }));
    const auto& light = world.shading.object->Need<TutorialFXShadingOverlay>();
    CHECK(light.baseColor.a == 0); // the screen gets dark gradually
    world.Run(0.7f);
    CHECK_FALSE(world.HasArrow()); // the light is still narrowing
    world.Run(0.2f);
    CHECK(world.HasArrow());
    CHECK(world.shading.pointers->transform->Position() == Vec3{380, 270});
    CHECK(light.radius == 1);
    CHECK(light.xPos == doctest::Approx(0.25).epsilon(0.01));
    CHECK(light.xScale * 100 == doctest::Approx(1920).epsilon(0.01));

    world.Tap({900, 270});
    world.Run(1);
    CHECK(world.log.empty());
    world.chest.transform->SetPosition({900, 270}); // the chest moves, and the light follows
    world.Tap({900, 270});
    CHECK_FALSE(world.HasArrow());
    world.Run(0.9f);
    CHECK(world.log == "opened next");
    CHECK_FALSE(world.shading.object->IsActive());
}

TEST_CASE("A shade never locks the player in, even if the highlighted object disappears or another one is highlighted") {
    ShadedScreen world;
    world.tasks.Enqueue(
        world.shading.ShowHighlightTask({.highlighted = *world.chest.transform, .onClickHandler = [&] { world.log += "tapped "; }}));
    world.tasks.Enqueue(SimpleUITask::New([&] { world.log += "next "; }));
    std::string expected = "next ";
    SUBCASE("the object is destroyed") {
        world.chest.Destroy();
        world.Run(0.1f);
        CHECK_FALSE(world.shading.object->IsActive());
    }
    SUBCASE("the object is hidden: a tap anywhere closes the shade") {
        world.chest.SetActive(false);
        world.Tap({900, 900});
        world.Run(1);
        expected = "tapped next ";
    }
    SUBCASE("closed with its screen, while another screen waits") {
        world.shading.object->Destroy();
        world.Frame();
    }
    SUBCASE("another object is highlighted") {
        world.shading.ShowHighlight({.highlighted = *world.screen.transform, .useAnimation = false});
        CHECK(world.shading.object->IsActive());
    }
    SUBCASE("another object is highlighted while the light fades after a tap") {
        world.Tap({480, 270});
        world.shading.ShowHighlight({.highlighted = *world.screen.transform, .useAnimation = false});
        CHECK(world.shading.object->IsActive());
        expected = "tapped next ";
    }
    CHECK(world.log == expected);
}

TEST_CASE("No shade appears if the object to highlight disappears while the shade is waiting") {
    ShadedScreen world;
    world.tasks.Enqueue(SimpleUITask::WaitForSeconds(1));
    world.tasks.Enqueue(world.shading.ShowHighlightTask({.highlighted = *world.chest.transform}));
    world.tasks.Enqueue(SimpleUITask::New([&] { world.log += "next"; }));
    world.chest.Destroy();
    world.Run(1.1f);
    CHECK(world.log == "next");
}

TEST_CASE("A finger may miss a highlighted object by a little, the mouse may not") {
    ShadedScreen world;
    world.chest.GetRectTransform().SetSizeDelta({20, 20});
    const Vec2 beside = Vec2(world.chest.transform->Position()) + Vec2{Screen::Fingertip() / 2 - 2, 0};
    for (int pointer : {0, 1}) {
        world.shading.ShowHighlight({.highlighted = *world.chest.transform, .useAnimation = false});
        world.Tap(beside, pointer);
        CHECK(world.shading.object->IsActive() == (pointer == 0));
    }
}

TEST_CASE("A house behind the screen can be highlighted, too, and takes the tap where it is visible") {
    ShadedScreen world;
    SceneObject::New("Camera").Add<Camera>();
    SceneObject& house = SceneObject::New("house");
    house.transform->SetPosition({4, 2, 0});
    house.Add<BoxCollider>().size = {2, 1};
    world.shading.ShowHighlight({.highlighted = *house.transform, .useAnimation = false, .onClickHandler = [&] { world.log += "house"; }});
    const Vec2 seen = Camera::Main()->WorldToScreen({4, 2, 0});
    CHECK(world.shading.pointers->transform->Position() == Vec3(seen));
    world.Tap({seen.x, 1080 - seen.y});
    CHECK(world.log.empty());
    world.Tap(seen);
    CHECK(world.log == "house");
}

TEST_CASE("The screen doesn't get dark for an object that has no place on the screen") {
    ShadedScreen world;
    CHECK_THROWS(world.shading.ShowHighlight({.highlighted = *SceneObject::New("nowhere").transform}));
    CHECK_FALSE(world.shading.object->IsActive());
}

TEST_CASE("On a dark screen only the highlighted objects can be used") {
    ShadedScreen world;
    ContentFolder things("templates/Things.json", R"({"fill": 0, "canvas": 1, "children": [
        {"name": "lit", "anchor": "bottomLeft", "at": [300, 300], "image": "coin", "button": true, "HighlightElementId": {"elementId": 7}},
        {"name": "late", "anchor": "bottomLeft", "at": [700, 300], "image": "coin", "button": true, "active": false, "HighlightElementId": {"elementId": 8}},
        {"name": "dark", "anchor": "bottomLeft", "at": [1100, 300], "image": "coin", "button": true}]})");
    SceneObject& screen = Templates::Load("Things").Copy();
    for (const char* name : {"lit", "late", "dark"})
        screen.Find(name)->Need<Button>().onClick.Add(&world.shading, [&world, name] { world.log += std::string(name) + " "; });
    auto tapAll = [&] {
        world.log.clear();
        for (float x : {300.0f, 700.0f, 1100.0f}) world.Tap({x, 300});
        return world.log;
    };
    auto& shade = Templates::Create<SimpleHighlightsOverlay>().Init(5);
    shade.AddElement(7, false);
    shade.AddElement(8, true);
    shade.ShowAnim();
    CHECK(tapAll() == "lit ");
    screen.Find("late")->SetActive(true);
    CHECK(tapAll() == "lit late ");
    shade.Clear();
    CHECK(tapAll() == "");
    shade.highlights->onAreaClick = [&](HighlightElementId& element) { world.log += std::to_string(element.elementId) + " "; };
    shade.AddElement(7, true);
    CHECK(tapAll() == "7 ");
    shade.HideAnim();
    world.Run(0.5f);
    CHECK(tapAll() == "lit late dark ");
}

TEST_CASE("Highlighted objects may be created again, and without any of them there is no shade") {
    ShadedScreen world;
    world.chest.Add<HighlightElementId>().elementId = 7;
    auto& shade = Templates::Create<SimpleHighlightsOverlay>();
    shade.AddElement(7, false);
    auto isOpen = [](Vec2 place) {
        return std::ranges::none_of(Pointer::HitsAt(place), [](Drawable* hit) { return CastTo<SimpleHighlightsOverlay>(*hit); });
    };
    SceneObject& next = world.chest.Copy(world.screen.transform); // a refilled list replaces its rows in the same way
    world.chest.Destroy();
    world.Frame();
    CHECK(isOpen({480, 270}));
    CHECK_FALSE(isOpen({900, 900}));
    next.Destroy();
    world.Frame();
    CHECK(isOpen({900, 900}));
}

TEST_CASE("Pointers appear above the highlighted object, or below it at the top of the screen, in a window of any shape") {
    for (Vec2 window : {Vec2{1920, 1080}, {1080, 1920}}) {
        ShadedScreen world;
        Screen::SetDeviceSize(window);
        world.Frame();
        world.chest.Add<HighlightElementId>().elementId = 7;
        auto& shade = Templates::Create<SimpleHighlightsOverlay>();
        shade.AddElement(7, true);
        auto pointer = [&] {
            return shade.object->GetInChildren<Animator>()->transform->Position().y - world.chest.transform->Position().y;
        };
        world.Frame();
        const float above = pointer();
        CHECK(above > 50 + 66); // half the height of the chest and of the pointer
        world.chest.transform->SetPosition({480, Screen::Size().y - 60});
        world.Frame();
        CHECK(pointer() == doctest::Approx(-above));
    }
}
