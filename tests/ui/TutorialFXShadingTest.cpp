#include "tests/ui/UiWorld.h"
#include "ui/effects/Highlights.h"
#include "ui/effects/TutorialFXShading.h"

namespace {

struct ShadedScreen : UiWorld {
    ContentFolder content{"templates/Shaded.json", R"({"fill": 0, "canvas": 1, "children": [
        {"name": "chest", "anchor": "bottomLeft", "at": [480, 270], "size": [200, 100], "image": "coin"},
        {"use": "TutorialFXShading", "name": "shading", "active": false}]})"};
    SceneObject& screen = Templates::Load("Shaded").Copy();
    SceneObject& chest = *screen.Find("chest");
    TutorialFXShading& shading = screen.Find("shading")->Need<TutorialFXShading>();
    UITaskManager tasks{*screen.transform};
    std::string log;

    void Tap(Vec2 place) {
        Frame();
        Pointer::Down(place);
        Frame();
        Pointer::Up(place);
        Frame();
    }
    bool HasArrow() const { return shading.pointers->left->IsActive(); }
};

}

TEST_CASE("The shade over a screen leaves one thing lit, and goes with a tap on that") {
    ShadedScreen world;
    world.tasks.Enqueue(world.shading.ShowHighlightTask({.highlighted = *world.chest.transform,
                                                         .onClickHandler = [&] { world.log += "opened "; },
                                                         .tutorialPointerSide = TutorialFXPointers::Side::left}));
    world.tasks.Enqueue(SimpleUITask::New([&] { world.log += "next"; }));
    world.Run(0.7f);
    CHECK_FALSE(world.HasArrow());                      // the light still narrows
    world.Run(0.2f);
    CHECK(world.HasArrow());
    CHECK(world.shading.pointers->transform->Position() == Vec3{380, 270});
    const auto& light = world.shading.object->Need<TutorialFXShadingOverlay>();
    CHECK(light.radius == 1);
    CHECK(light.xPos == doctest::Approx(0.25).epsilon(0.01));
    CHECK(light.xScale * 100 == doctest::Approx(1920).epsilon(0.01));

    world.Tap({900, 270});
    world.Run(1);
    CHECK(world.log.empty());
    world.chest.transform->SetPosition({900, 270});     // it slides along, and the light with it
    world.Tap({900, 270});
    CHECK_FALSE(world.HasArrow());
    world.Run(0.9f);
    CHECK(world.log == "opened next");
    CHECK_FALSE(world.shading.object->IsActive());
}

TEST_CASE("Nobody is locked in behind a shade whose thing has gone, or which has passed on to another") {
    ShadedScreen world;
    world.tasks.Enqueue(
        world.shading.ShowHighlightTask({.highlighted = *world.chest.transform, .onClickHandler = [&] { world.log += "tapped "; }}));
    world.tasks.Enqueue(SimpleUITask::New([&] { world.log += "next "; }));
    std::string expected = "next ";
    SUBCASE("gone") {
        world.chest.Destroy();
        world.Run(0.1f);
        CHECK_FALSE(world.shading.object->IsActive());
    }
    SUBCASE("passed on") {
        world.shading.ShowHighlight({.highlighted = *world.screen.transform, .useAnimation = false});
        CHECK(world.shading.object->IsActive());
    }
    SUBCASE("passed on while the light goes out after a tap") {
        world.Tap({480, 270});
        world.shading.ShowHighlight({.highlighted = *world.screen.transform, .useAnimation = false});
        CHECK(world.shading.object->IsActive());
        expected = "tapped next ";
    }
    CHECK(world.log == expected);
}

TEST_CASE("A house behind the screen can be lit, too, and takes the tap where it is seen") {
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

TEST_CASE("What has no place on the screen darkens nothing") {
    ShadedScreen world;
    CHECK_THROWS(world.shading.ShowHighlight({.highlighted = *SceneObject::New("nowhere").transform}));
    CHECK_FALSE(world.shading.object->IsActive());
}

TEST_CASE("What is lit on a dark screen can be used, and nothing else") {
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
