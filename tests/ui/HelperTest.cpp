#include "engine/draw/Screen.h"
#include "tests/ui/UiWorld.h"
#include "ui/helpers/MobileHelper.h"
#include "ui/helpers/SceneHelpers.h"

TEST_CASE("The error about a broken template says what is missing, and where") {
    UiWorld world;
    SceneObject& town = SceneObject::New("Town");
    Transform& lock = *SceneObject::New("lock", SceneObject::New("gem", town.transform).transform).transform;
    using namespace TransformExtensions;
    CHECK(&GetTransform(town.transform, "gem/lock") == &lock);
    CHECK(GetSceneObjectPathNavStyle(lock) == "Town > gem > lock");
    CHECK(GetSceneObjectPathNavStyle(*town.transform) == "Town");
    CHECK_THROWS_WITH(GetTransform(town.transform, ""), "GetTransform has empty path.");
    CHECK_THROWS_WITH(GetTransform(town.transform, "key"), "Wrong hierarchy of Transform \"Town\". Can't get child: \"key\"");
    CHECK_THROWS_WITH(GetComponentInChild<Label>(*town.transform, "gem"), "Child \"gem\" of transform \"Town\" has no component of Label.");
    CHECK_THROWS_WITH(SceneObjectExtensions::ReturnToCache(town), "Trying to return to cache NOT reusable object: Town");

    SceneObject::New("other", town.transform);
    RemoveChildren(*town.transform, {lock.Parent()->object});
    world.Frame();
    CHECK(GetChildrenFirstLevel(*town.transform) == std::vector{lock.Parent()});
}

TEST_CASE("Places in the world can be converted to places on the screen") {
    UiWorld world;
    SceneObject& eye = SceneObject::New("eye");
    Camera& camera = eye.Add<Camera>();
    camera.orthographicSize = 5;
    eye.transform->SetPosition({20, 3, -10});
    const Vec2 screen = Screen::Size();
    CHECK(UIUtils::WorldToUIPosition({20, 3, 0}) == Vec3{screen.x / 2, screen.y / 2, 1});
    CHECK(UIUtils::WorldToUIPosition({20, 8, 4}) == UIUtils::GetUIPositionPercent(0.5f, 1));
    CHECK(CameraExtensions::CalculateOrtographicSize(10) == doctest::Approx(screen.y / screen.x * 5));
    CHECK(CameraExtensions::OrthographicBounds(camera).Center() == Vec2{20, 3});
    CHECK(ImageUtils::JpgToBase64("abc") == "data:image/jpeg;base64,YWJj");
    CHECK(ImageUtils::JpgToBase64("a") == "data:image/jpeg;base64,YQ==");
}

TEST_CASE("A template that can't be loaded is requested again until it is there") {
    UiWorld world;
    ContentFolder content("templates/House.json", R"({"label": "x"})");
    int tries = 0, retries = 0;
    Content::SetScript([&](const std::string&) { return Content::Answer{0.1f, ++tries < 3}; });
    Addrs::SetConnectionErrorPopup([&](std::function<void()> onRetry) { ++retries, onRetry(); });
    SceneObject& screen = SceneObject::New("screen");
    std::string made;
    TemplatesAddr::Create<Label>(*screen.transform, "House", [&](Label& label) { made += label.Name(); });
    world.Run(1);
    CHECK(made == "House");
    CHECK(retries == 2);
    CHECK(world.TakeErrors().size() == 2);
    Addrs::SetConnectionErrorPopup({});
}

TEST_CASE("Listeners are notified when a phone is turned") {
    UiWorld world;
    using enum Device::Orientation;
    auto& helper = MobileHelper::Instance();
    SceneObject::New("one more").Add<MobileHelper>();
    std::vector<Device::Orientation> heard;
    const Referable owner;
    helper.onOrientationChanged.Add(&owner, [&](Device::Orientation) { heard.push_back(helper.CurrentOrientation()); });
    for (auto held : {Undefined, Portrait, Portrait, Landscape, Undefined}) {
        Device::orientation = held;
        world.Frame();
    }
    CHECK(heard == std::vector{Portrait, Landscape, Undefined});
    CHECK(&MobileHelper::Instance() == &helper);
    CHECK(World::FindAll<MobileHelper>().size() == 1);
}
