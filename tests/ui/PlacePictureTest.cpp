#include "ui/screens/PlacePicture.h"
#include "engine/draw/Atlas.h"
#include "engine/draw/Image.h"
#include "player/state/Buildings.h"
#include "player/state/Towns.h"
#include "tests/ui/UiWorld.h"
#include "ui/screens/Templates.h"

TEST_CASE("The levels of each house have a picture of its place for loading, playing and winning") {
    UiWorld world;
    std::set<std::string> places;
    size_t ruins = 0;
    for (int house = TownInfos::firstBuildingId; house <= TownInfos::lastBuildingId; ++house) {
        CAPTURE(house);
        PlacePicture::GoTo(house, {}); // no house is restored yet
        auto& picture = Templates::Create<PlacePicture>("Place");
        const SpriteRef& shown = picture.object->Need<Image>().sprite;
        for (const char* moment : {"win", "board", "loading"}) {
            picture.Show(moment);
            REQUIRE(shown);
            CHECK(shown->drawn[0].isSolid); // nothing may shine through it
            for (auto* ruin : picture.object->GetAllInChildren<Image>()) CHECK(ruin->sprite);
            ruins += picture.object->GetAllInChildren<Image>().size() - 1;
        }
        places.insert(shown->name);
        picture.object->Destroy();
    }
    CHECK(places.size() == 13); // one for each region
    CHECK(ruins > 100);
    PlacePicture::GoTo(TownInfos::firstBuildingId, {});
}

TEST_CASE("The picture of a place is in GPU memory only as long as it is visible") {
    UiWorld world;
    auto& picture = Templates::Create<PlacePicture>("Place");
    for (const char* moment : {"board", "win"})
        while (Atlas::LoadNextPage(std::string("place-harbour/") + moment, false)) {}
    picture.Show("win");
    CHECK(Atlas::GpuBytes("place-harbour/board") == 0);
    CHECK(Atlas::GpuBytes("place-harbour") > 0);
    auto& same = Templates::Create<PlacePicture>("Place");
    same.Show("win");
    same.object->Destroy();
    world.Frame();
    CHECK(Atlas::GpuBytes("place-harbour/win") > 0); // `picture` still shows it
    picture.object->Destroy();
    world.Frame();
    CHECK(Atlas::GpuBytes("place-harbour") == 0);
}
