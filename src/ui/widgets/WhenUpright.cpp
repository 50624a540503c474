#include "ui/widgets/WhenUpright.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/Image.h"
#include "engine/draw/Screen.h"

void WhenUpright::Arrange(const SceneObject& popup) {
    const bool lies = Screen::IsLandscape();
    for (WhenUpright* part : popup.GetAllInChildren<WhenUpright>(true)) {
        if (auto* canvas = part->object->Get<Canvas>(); canvas && canvas->IsTopmost()) {
            if (!part->lying) part->lying = {.size = canvas->room};
            canvas->room = lies ? part->lying->size : part->size;
            continue;
        }
        auto& rect = part->GetRectTransform();
        auto* picture = part->image ? &part->object->Need<Image>() : nullptr;
        if (!part->lying) part->lying = {rect.AnchoredPosition(), rect.SizeDelta(), picture ? picture->sprite : SpriteRef()};
        rect.SetAnchoredPosition(lies ? part->lying->at : part->at);
        rect.SetSizeDelta(lies || part->size == Vec2() ? part->lying->size : part->size);
        if (picture) picture->sprite = lies ? part->lying->image : part->image;
    }
}
