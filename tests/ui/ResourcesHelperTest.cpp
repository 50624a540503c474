#include "ui/helpers/ResourcesHelper.h"
#include "tests/helpers/ContentFolder.h"
#include "tests/helpers/TestWorld.h"
#include "ui/helpers/RequiredContent.h"

using Texts = std::vector<std::string>;

TEST_CASE("Resources: copies keep their name and place, and missing ones are reported") {
    TestWorld world;
    ContentFolder content("templates/Prefabs/Ui/Curtain.json", R"({"at": [3, 4], "children": [{"name": "lock", "at": [10, 0]}]})");
    SceneObject& curtain = ResourcesHelper::InstantiateUITemplate("Curtain");
    CHECK(curtain.name == "Curtain");
    SceneObject& lock = *curtain.Find("lock");
    const Vec3 place = lock.transform->Position();
    SceneObject& clone = ResourcesHelper::CloneChildSceneObject(lock);
    CHECK(clone.transform->Parent() == nullptr);
    CHECK(clone.transform->Position().x == doctest::Approx(place.x));
    CHECK(clone.transform->Position().y == doctest::Approx(place.y));

    CHECK_THROWS_AS(ResourcesHelper::InstantiateTemplate(""), ArgumentError);
    CHECK_THROWS_WITH(ResourcesHelper::InstantiateTemplate("Nowhere"), "There is no template at \"Nowhere\" ");
    CHECK_FALSE(ResourcesHelper::LoadIcon("nothing-like-it"));
    const Texts errors = world.TakeErrors();
    REQUIRE(!errors.empty());
    CHECK(errors.back() == "Can't find icon: Sprites/Icons/nothing-like-it");
}

TEST_CASE("Required content: the player is asked to retry until it is loaded, unless its screen is gone") {
    TestWorld world;
    ContentFolder content("templates/House.json", "{}");
    int failures = 2, shown = 0, loaded = 0;
    std::function<void()> retry;
    Content::SetScript([&](const std::string&) { return Content::Answer{0, failures-- > 0}; });
    Content::SetErrorHandler([](const std::string&) {});
    Addrs::SetConnectionErrorPopup([&](std::function<void()> onRetry) { ++shown, retry = std::move(onRetry); });

    auto load = [] { return Content::LoadTemplate("House"); };
    auto screen = std::make_unique<Owner>();
    RemoteContentUtils::OnCompleteSucceed(*screen, Content::LoadTemplate("House"), [&](auto&) { FAIL("it did not arrive"); });
    Addrs::MustLoad(*screen, load, [&](auto& house) { loaded += house.Result()->name == "House"; });
    world.Frame();
    CHECK(shown == 1);
    failures = 1;
    retry();
    world.Frame();
    CHECK(shown == 2);
    retry();
    world.Frame();
    CHECK(loaded == 1);

    failures = 2; // two loads that fail together show only one popup
    for (int i = 0; i < 2; ++i) Addrs::MustLoad(*screen, load, [&](auto&) { ++loaded; });
    world.Frame();
    CHECK(shown == 3);
    retry();
    world.Frame();
    CHECK(loaded == 3);

    failures = 1;
    Addrs::MustLoad(*screen, load, [&](auto&) { FAIL("its screen is gone"); });
    world.Frame();
    CHECK(shown == 4);
    screen.reset();
    retry();
    world.Frame();
    Addrs::SetConnectionErrorPopup({});
}
