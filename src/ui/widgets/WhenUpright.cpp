#include "ui/widgets/WhenUpright.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/Image.h"
#include "engine/draw/Screen.h"

void WhenUpright::Arrange(const SceneObject& popup) {
    for (WhenUpright* part : popup.GetAllInChildren<WhenUpright>(true)) {
        auto* canvas = part->object->Get<Canvas>();
        if (canvas && canvas->IsTopmost()) part->ChangeRoom(*canvas);
        else part->ChangePlace();
    }
}

void WhenUpright::ChangeRoom(Canvas& canvas) {
    if (!lying) lying = {.size = canvas.room};
    canvas.room = Screen::IsLandscape() ? lying->size : size;
}

void WhenUpright::ChangePlace() {
    auto& rect = GetRectTransform();
    auto* picture = image ? &object->Need<Image>() : nullptr;
    if (!lying) lying = {rect.AnchoredPosition(), rect.SizeDelta(), rect.LocalScale().x, picture ? picture->sprite : SpriteRef()};
    const Place now = Screen::IsLandscape() ? *lying : Place{at, size == Vec2() ? lying->size : size, scale, image};
    rect.SetAnchoredPosition(now.at);
    rect.SetSizeDelta(now.size);
    if (scale != 0) rect.SetLocalScale(now.scale);
    if (picture) picture->sprite = now.image;
}
