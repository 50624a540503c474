#include "engine/draw/Atlas.h"
#include "engine/draw/Image.h"
#include "tests/TestWorld.h"

static int LoadPages(std::string_view group, bool isDense) {
    int pages = 0;
    while (Atlas::LoadNextPage(group, isDense)) ++pages;
    return pages;
}

TEST_CASE("Pages come one by one, and again after they were given back") {
    TestWorld world;
    Atlas::Forget();
    for (bool isDense : {false, true}) {
        const int pages = LoadPages("board", isDense);
        CHECK(pages > 0);
        CHECK(LoadPages("board", isDense) == 0);
        Atlas::GiveBack("boar");                            // no group of that name
        CHECK(LoadPages("board", isDense) == 0);
        Atlas::GiveBack("board");
        CHECK(LoadPages("board", isDense) == pages);
    }
    Atlas::Forget();
}

TEST_CASE("A sprite in the world stands on its pivot, also mirrored") {
    TestWorld world;
    auto house = Sprite::FromPixels(Pixels(200, 100));
    house->unit = 100;
    house->pivot = {0.25f, 0};
    SpriteRenderer& renderer = SceneObject::New("house").Add<SpriteRenderer>();
    renderer.sprite = house;
    CHECK(renderer.Bounds() == Rect{-0.5f, 0, 2, 1});
    renderer.flipX = true;
    CHECK(renderer.Bounds() == Rect{-1.5f, 0, 2, 1});
}
