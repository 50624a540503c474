#include "engine/scene/ComponentFields.h"
#include "foundation/Singletons.h"
#include "tests/helpers/TestWorld.h"

struct TouchWatcher : SingletonComponent<TouchWatcher> {};

TEST_CASE("A singleton component that was destroyed is created again, and its old object stays") {
    TestWorld world;
    ComponentTypes::Add<TouchWatcher>();
    const Ref<TouchWatcher> first = TouchWatcher::Instance();
    CHECK(first == &TouchWatcher::Instance());
    CHECK(first->Name() == "TouchWatcher");
    TouchWatcher::Destroy();
    world.Frame();
    CHECK_FALSE(first);
    CHECK(World::ObjectCount() == 1);
    TouchWatcher::Instance();
    CHECK(World::ObjectCount() == 2);
}
