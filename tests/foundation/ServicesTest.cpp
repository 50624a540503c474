#include "foundation/Log.h"
#include "foundation/Requirements.h"
#include "foundation/Singletons.h"
#include "tests/helpers/TestWorld.h"

using Texts = std::vector<std::string>;

TEST_CASE("Log: each line begins with the name of a class, and an error's own message follows") {
    TestWorld world;
    const Log log = Log::create<TestWorld>();
    log.info("x");
    log.warn("Failed", nullptr);
    log.error("Failed", std::make_exception_ptr(JsonError("line 3")));
    CHECK(world.lines == Texts{"TestWorld: x", "TestWorld: Failed ", "TestWorld: Failed JsonError: line 3"});
    CHECK(world.TakeWarnings().size() == 1);
    CHECK(world.TakeErrors().size() == 1);
}

TEST_CASE("Requirements: hard checks throw, soft checks log the place and continue") {
    TestWorld world;
    int asked = 0;
    auto text = [&] { return "asked " + std::to_string(++asked); };
    CHECK_THROWS_WITH_AS(Requirements::FalseOrFail(true, "m"), "m", InvalidOperationError);
    Requirements::TrueOrFail(true, text);
    CHECK_THROWS_WITH_AS(Requirements::Require(false, text), "asked 1", InvalidOperationError);

    SceneObject& root = SceneObject::New("Root");
    SceneObject& leaf = SceneObject::New("Leaf", root.transform);
    Ref<SceneObject> gone = SceneObject::New("Gone"), none;
    gone->Destroy();
    world.Frame();
    CHECK_THROWS_WITH_AS(Requirements::RequireNotNull(gone, text), "asked 2", NullReferenceError);
    CHECK(Requirements::RequireNotNull(Ref(leaf), "missing")->name == "Leaf");

    Requirements::SoftRequireNotNull(none, "No key.", leaf.transform);
    Requirements::SoftRequireNotNull(none, "No key.", nullptr);
    Requirements::SoftRequireNotNulls(std::vector<Ref<SceneObject>>{none, leaf, gone}, "chests", &root);
    CHECK(world.TakeWarnings() == Texts{"No key. Path: Root > Leaf", "No key. Path: <null>", "Element chests[0] is null, path: Root",
                                        "Element chests[2] is null, path: Root"});
}

TEST_CASE("Singletons: each type is created once, and all are destroyed in order") {
    struct Service {
        std::string name;
    };
    struct Other {
        int number = 0;
    };
    struct Missing {};
    Singletons::Reset();
    Texts ended;
    int made = 0;
    Singletons::Factory<Service> factory = [&] { return std::make_shared<Service>("service " + std::to_string(++made)); };
    Singletons::Destructor<Service> end = [&](Service& service) { ended.push_back(service.name); };
    CHECK(Singletons::GetOrCreate<Service>(factory, end)->name == "service 1");
    CHECK(Singletons::GetOrCreate<Service>(factory)->name == "service 1");
    CHECK(Singletons::GetOrCreate<Missing>([] { return nullptr; }) == nullptr);
    std::shared_ptr<Missing> missing;
    CHECK(Singletons::TryGet(missing)); // a service that was created as null also counts as created
    CHECK(Singletons::GetOrCreate<Missing>([] { return std::make_shared<Missing>(); }) == nullptr);
    Singletons::GetOrCreate<Other>([] { return std::make_shared<Other>(); }, [&](Other&) { ended.push_back("other"); });

    CHECK(Singletons::Remove<Service>());
    CHECK_FALSE(Singletons::Remove<Service>());
    Singletons::GetOrCreate<Service>(factory, end);
    Singletons::Reset();
    CHECK(ended == Texts{"service 1", "other", "service 2"});
    CHECK_FALSE(Singletons::TryGet(missing));

    CHECK_THROWS_AS(Singletons::GetOrCreate<Other>([]() -> std::shared_ptr<Other> { throw Error("not now"); }), Error);
    CHECK(Singletons::GetOrCreate<Other>([] { return std::make_shared<Other>(4); })->number == 4);
    bool busy = true;
    Singletons::GetOrCreate<Service>(factory, [&](Service&) {
        if (busy) throw Error("busy");
    });
    CHECK_THROWS_WITH(Singletons::Reset(), "busy");
    std::shared_ptr<Service> service;
    CHECK(Singletons::TryGet(service)); // a service that failed to end isn't forgotten
    CHECK_THROWS_WITH(Singletons::Remove<Service>(), "busy");
    CHECK(Singletons::TryGet(service));
    busy = false;
    Singletons::Reset();
}
