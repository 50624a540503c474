#include "engine/draw/Canvas.h"
#include "engine/draw/Image.h"
#include "engine/draw/Screen.h"
#include "tests/ui/UiWorld.h"
#include "ui/widgets/WhenUpright.h"

TEST_CASE("A popup that fills the screen is as large as an upright window allows, and as before once the window is turned") {
    UiWorld world;
    SceneObject& popup = SceneObject::NewRect("popup");
    auto& canvas = popup.Add<Canvas>();
    canvas.room = {1920, 1350};
    popup.Add<WhenUpright>().size = {960, 1200};
    for (const auto& [window, zoom] : {std::pair(Vec2{1080, 1920}, 2.0f), {{1920, 1080}, 0.8f}}) {
        Screen::SetDeviceSize(window);
        world.Frame();
        CHECK(popup.transform->LocalScale().x == zoom);
    }
}

TEST_CASE("An object with another picture and scale for upright windows gets its own back afterwards") {
    UiWorld world;
    SceneObject& house = SceneObject::NewRect("house");
    auto& image = house.Add<Image>();
    const SpriteRef wide(Sprite::FromPixels(Pixels(2, 1))), tall(Sprite::FromPixels(Pixels(1, 2)));
    image.sprite = wide;
    auto& other = house.Add<WhenUpright>();
    other.image = tall;
    other.scale = 1.5f;
    for (const auto& [window, sprite, scale] : {std::tuple(Vec2{1080, 1920}, tall, 1.5f), {{1920, 1080}, wide, 1.0f}}) {
        Screen::SetDeviceSize(window);
        world.Frame();
        CHECK(image.sprite == sprite);
        CHECK(house.transform->LocalScale().x == scale);
    }
}
