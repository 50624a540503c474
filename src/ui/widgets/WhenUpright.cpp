#include "ui/widgets/WhenUpright.h"
#include "engine/draw/Screen.h"
#include "engine/scene/SceneObject.h"

void WhenUpright::Arrange(const SceneObject& popup) {
    for (WhenUpright* part : popup.GetAllInChildren<WhenUpright>(true)) {
        auto& rect = static_cast<RectTransform&>(*part->transform);
        if (!part->lying) part->lying = {rect.AnchoredPosition(), rect.SizeDelta()};
        const bool lies = Screen::IsLandscape();
        rect.SetAnchoredPosition(lies ? part->lying->at : part->at);
        rect.SetSizeDelta(lies || part->size == Vec2() ? part->lying->size : part->size);
    }
}
