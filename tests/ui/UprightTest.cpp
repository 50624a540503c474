#include "engine/draw/Canvas.h"
#include "engine/draw/Screen.h"
#include "tests/ui/UiWorld.h"
#include "ui/widgets/WhenUpright.h"

TEST_CASE("A popup that fills the screen is as large as an upright window allows, and as before once that is turned") {
    const UiWorld world;
    SceneObject& popup = SceneObject::NewRect("popup");
    auto& canvas = popup.Add<Canvas>();
    popup.Add<WhenUpright>().size = {960, 1200};
    for (const auto& [window, zoom] : {std::pair(Vec2{1920, 1080}, 1.0f), {{1080, 1920}, 2.0f}, {{1920, 1080}, 1.0f}}) {
        Screen::SetDeviceSize(window);
        WhenUpright::Arrange(popup);
        canvas.FitToScreen();
        CHECK(popup.transform->LocalScale().x == zoom);
    }
}
