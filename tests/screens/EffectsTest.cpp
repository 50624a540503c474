#include "match3/screens/Match3Components.h"
#include "match3/screens/Match3Utils.h"
#include "match3/screens/ResourceManager.h"
#include "tests/TestWorld.h"
#include "ui/UiComponents.h"

namespace {

struct ScreensWorld : TestWorld {
    ScreensWorld() {
        static const bool started = (AddUiComponentTypes(), AddMatch3ComponentTypes(), true);
        static_cast<void>(started);
    }
};

}

TEST_CASE("An effect is lent to one at a time, however often and early it is handed back") {
    ScreensWorld world;
    ResourceManager effects(*SceneObject::New("Board").transform);
    const std::string mark = "Prefabs/Match3Fx/PREF_FX_SelectedChip";          // there is one of it
    ReusableFx& first = effects.GetInstanceFromCache(mark);
    first.ReturnToCacheWithDelay(0.5f);
    first.ReturnToCache();
    first.ReturnToCache();
    CHECK(world.TakeWarnings().size() == 1);

    ReusableFx& again = effects.GetInstanceFromCache(mark);
    CHECK(&again == &first);
    CHECK(&effects.GetInstanceFromCache(mark) != &again);                        // two more were made
    world.Run(0.7f);
    CHECK(again.object->IsActive());                                             // the old timer takes nothing away

    const int made = effects.Made();
    effects.GetInstanceFromCache("Prefabs/Match3Fx/PREF_FX_PlaneEnd").Play();
    world.Run(1.5f);                                                             // it comes back by itself
    for (int i = 0; i < 5; ++i) effects.GetInstanceFromCache("Prefabs/Match3Fx/PREF_FX_PlaneEnd");
    CHECK(effects.Made() == made);
}

TEST_CASE("Cells and the world") {
    CHECK(Match3Utils::WorldToGrid({2.5f, -4.5f}) == Point(3, 5));
    CHECK(Match3Utils::WorldToGrid({2.5f, 4.5f}) == Point(3, -5));
    CHECK(Match3Utils::GridToWorld(3, 5, 10) == Vec3(3, -5, 10));
}
