#include "engine/draw/Atlas.h"
#include "engine/draw/Image.h"
#include "engine/draw/Screen.h"
#include "tests/helpers/TestWorld.h"

static int LoadPages(std::string_view group, bool isDense) {
    int pages = 0;
    while (Atlas::LoadNextPage(group, isDense)) ++pages;
    return pages;
}

TEST_CASE("Atlas pages load one by one, and load again after they were released") {
    TestWorld world;
    Atlas::Forget();
    for (bool isDense : {false, true}) {
        const int pages = LoadPages("board", isDense);
        CHECK(pages > 0);
        CHECK(LoadPages("board", isDense) == 0);
        Atlas::Unload("boar"); // has no effect, because no group has this name
        CHECK(LoadPages("board", isDense) == 0);
        Atlas::Unload("board");
        CHECK(LoadPages("board", isDense) == pages);
    }
    Atlas::Forget();
}

TEST_CASE("A phone that is turned upright during the game doesn't download its pictures again") {
    Screen::SetDeviceSize({2532, 1170});
    Screen::ChooseCovers();
    Screen::SetDeviceSize({1170, 2532});
    CHECK(!Screen::IsDense(true));
    Screen::SetDeviceSize({1920, 1080});
}

TEST_CASE("An upright phone shows rooms, but not buttons, in twice the size, and its GPU has only the furniture that was drawn") {
    TestWorld world;
    Atlas::Forget();
    auto isLarge = [](const char* name) {
        const Sprite& look = *Sprite::Find(name);
        return look.For().drawn == &look.drawn[1];
    };
    struct {
        Vec2 window;
        bool isRoomLarge, isButtonLarge;
    } cases[] = {{{1920, 1080}, false, false}, {{2532, 1170}, false, false}, {{1170, 2532}, true, false}, {{3840, 2160}, true, true}};
    for (auto& [window, isRoomLarge, isButtonLarge] : cases) {
        CAPTURE(window.x);
        Screen::SetDeviceSize(window);
        Screen::ChooseCovers();
        LoadPages("room-1", Screen::IsDense());
        CHECK(isLarge("room-1-sofa-1") == isRoomLarge);
        CHECK(isLarge("button-leaf") == isButtonLarge);
        CHECK(Atlas::GpuBytes("room-1") < (isRoomLarge ? 32'000'000 : 8'000'000)); // the whole room takes 181 MB or 46 MB
        Atlas::Forget();
    }
    Screen::SetDeviceSize({1920, 1080});
    Screen::ChooseCovers();
}

TEST_CASE("Only PNG and JPG files are read as pictures") {
    CHECK_FALSE(DecodePicture(EncodePng(Pixels(1, 1))).IsEmpty());
    CHECK_FALSE(DecodePicture(EncodeJpg(Pixels(1, 1))).IsEmpty());
    CHECK(DecodePicture("P6 1 1 255 abc").IsEmpty());
}

TEST_CASE("A tap hits exactly the drawn parts of a picture, wherever they are on the atlas page") {
    const Sprite& look = *Sprite::Find("mila-bust-friendly");
    const Pixels pixels = look.Read();
    const Sprite::Drawn& drawn = look.drawn[0];
    REQUIRE(pixels.height > 4 * 64);
    const int left = static_cast<int>(drawn.place.x), top = static_cast<int>(drawn.place.y);
    auto kept = [](int onPage) { return onPage / 4 * 4 + 2; }; // only every fourth pixel is stored
    int solid = 0, empty = 0, wrong = 0;
    for (int y = 4; y < pixels.height - 4; ++y)
        for (int x = 4; x < pixels.width - 4; x += 16) {
            const Vec2 pixel = Vec2{static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f} + drawn.trim;
            const float felt = look.OpacityAt(pixel / drawn.scale);
            wrong += std::abs(felt * 255 - pixels.At(kept(left + x) - left, kept(top + y) - top)[3]) > 1;
            solid += felt == 1;
            empty += felt == 0;
        }
    CHECK(wrong == 0);
    CHECK(std::min(solid, empty) > 100);
}

TEST_CASE("What a background hides isn't drawn, but whatever can be seen through it or beside it is") {
    TestWorld world;
    const Vec2 size = Screen::Size();
    const Rect screen{0, 0, size.x, size.y};
    struct {
        const char* sprite;
        Rect place;
        float alpha = 1;
        float missing = 0; // pixels that the sprite is narrower than its size
        bool hidesAll = false;
    } cases[] = {
        {.sprite = "place-harbour", .place = screen, .hidesAll = true},
        {.sprite = "place-harbour", .place = screen, .alpha = 0.99f},
        {.sprite = "place-harbour", .place = screen, .missing = 1},
        {.sprite = "place-harbour", .place = {0, 0, size.x - 1, size.y}},
        {.sprite = "room-1-shade", .place = screen}, // transparent
    };
    for (auto& [name, place, alpha, missing, hidesAll] : cases) {
        CAPTURE(name);
        CAPTURE(alpha);
        CAPTURE(missing);
        Sprite sprite = *Sprite::Find(name);
        sprite.size.x += missing;
        Painter painter;
        painter.Fill(Rect{0, 0, 9, 9}, {});
        DrawSprite(painter, sprite, place, 1, false, {1, 1, 1, alpha}, false, false);
        painter.Flush();
        CHECK(painter.triangles == (hidesAll ? 2 : 4));
    }
}

TEST_CASE("A sprite in the world is placed by its pivot, also when mirrored") {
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
