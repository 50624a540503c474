#include "engine/files/Content.h"
#include "engine/scene/ComponentFields.h"
#include "tests/helpers/ContentFolder.h"
#include "tests/helpers/TestWorld.h"

namespace {

// Records which other objects exist when this component is created, and then hides `other`.
struct Witness : Component {
    Ref<SceneObject> other;
    bool sawOld = false, sawOther = false;
    void OnCreated() override {
        sawOld = World::Find("Old") != nullptr;
        sawOther = other && other->Path() == "Other";
        if (other) other->SetActive(false);
    }
    FIELDS(other)
};

struct Counter : Component {
    int created = 0, enabled = 0;
    void OnCreated() override { ++created; }
    void OnEnabled() override { ++enabled; }
};

struct Types {
    Types() { ComponentTypes::Add<Witness, Counter>(); }
} types;

}

TEST_CASE("Content arrives in a later frame, or reports that it can't be loaded") {
    TestWorld world;
    ContentFolder content("templates/Towns/Town2.json", "{}");
    Content::SetScript([](const std::string& address) { return Content::Answer{address == "Towns/Town2" ? 1.0f : 0, address == "coin"}; });
    std::vector<std::string> told;
    auto town = Content::LoadTemplate("Towns/Town2");
    auto coin = Content::LoadSprite("coin"), none = Content::LoadSprite("../../unicorn.png");
    for (auto [name, loading] : {std::pair<std::string, AnyLoading>{"town", town}, {"coin", coin}, {"none", none}})
        loading.OnComplete([&told, name] { told.push_back(name); });
    CHECK_FALSE(town.IsDone());
    world.Run(0.5f);
    CHECK(told == std::vector<std::string>{"coin", "none"});
    CHECK(coin.Status() == LoadStatus::failed);
    CHECK(town.Progress() == doctest::Approx(0.5).epsilon(0.1));
    CHECK(world.TakeErrors() ==
          std::vector<std::string>{"Content: coin did not arrive", "Content: There is no picture at \"../../unicorn.png\""});
    world.Run(0.6f);
    REQUIRE(town.Status() == LoadStatus::succeeded);
    CHECK(town.Result()->name == "Town2");
    bool atOnce = false;
    town.OnComplete([&] { atOnce = true; });
    CHECK(atOnce);
    town.Release();
    CHECK_FALSE(town.Result());
}

TEST_CASE("No callback runs for content whose screen has closed") {
    TestWorld world;
    Content::SetScript([](const std::string&) { return Content::Answer{0.1f}; });
    Ref<SceneObject> screen = SceneObject::New("Screen");
    bool told = false;
    Content::LoadFont("Fonts/Default-Bold").OnComplete(screen->transform, [&] { told = true; });
    screen->Destroy();
    world.Run(0.2f);
    CHECK_FALSE(told);
}

TEST_CASE("A new scene replaces the old one, and all of its objects exist before the first of them runs") {
    TestWorld world;
    ContentFolder content("scenes/Town.json", R"({"pages": ["start"], "children": [
        {"name": "First", "Witness": {"other": "../Other"}}, {"name": "Other", "Counter": {}}]})");
    SceneObject::New("Old");
    SceneObject::New("Music").KeepAcrossScenes();
    auto town = Content::LoadScene("town");
    world.Frame();
    CHECK(World::Find("Old"));
    world.Run(0.3f);
    REQUIRE(town.Status() == LoadStatus::succeeded);
    CHECK(Content::CurrentScene() == "town");
    CHECK_FALSE(World::Find("Old"));
    CHECK(World::Find("Music"));
    Witness& witness = World::Find("First")->Need<Witness>();
    CHECK_FALSE(witness.sawOld);
    CHECK(witness.sawOther);
    // The first object had already hidden the other one. But the other one was active when the scene began, so it was still
    // created.
    Counter& counter = World::Find("Other", true)->Need<Counter>();
    CHECK(counter.created == 1);
    CHECK(counter.enabled == 0);
}

TEST_CASE("A scene opens even if its file changes while it loads") {
    TestWorld world;
    ContentFolder content("scenes/Town.json", R"({"children": [{"name": "Hall"}]})");
    const auto town = Content::LoadScene("Town");
    while (!town.IsDone()) {
        world.Frame();
        Resources::Reload("scenes/Town.json");
    }
    CHECK(World::Find("Hall"));
}
