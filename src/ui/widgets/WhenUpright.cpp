#include "ui/widgets/WhenUpright.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/Image.h"
#include "engine/draw/Screen.h"

void WhenUpright::Arrange(const SceneObject& screen) {
    for (WhenUpright* part : screen.GetAllInChildren<WhenUpright>(true)) part->Arrange();
}

void WhenUpright::OnUpdate() {
    if (Screen::IsLandscape() == lying.has_value()) Arrange(); // the window was turned
}

void WhenUpright::Arrange() {
    const bool isLandscape = Screen::IsLandscape();
    if (isLandscape && !lying) return; // the part never left its place
    auto* canvas = object->Get<Canvas>();
    if (canvas && canvas->IsTopmost()) {
        if (!lying) lying = {.size = canvas->room};
        canvas->room = isLandscape ? lying->size : size;
        canvas->FitToScreen();
    } else {
        auto& rect = GetRectTransform();
        auto* picture = image ? &object->Need<Image>() : nullptr;
        if (!lying) lying = {rect.AnchoredPosition(), rect.SizeDelta(), rect.LocalScale().x, picture ? picture->sprite : SpriteRef()};
        const Place now = isLandscape ? *lying : Place{at, size == Vec2() ? lying->size : size, scale, image};
        rect.SetAnchoredPosition(now.at);
        rect.SetSizeDelta(now.size);
        if (scale != 0) rect.SetLocalScale(now.scale);
        if (picture) picture->sprite = now.image;
    }
    if (isLandscape) lying.reset();
}
