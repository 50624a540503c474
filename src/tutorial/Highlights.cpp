#include "tutorial/Highlights.h"
#include "engine/scene/World.h"

HighlightElementId* HighlightElementId::GetElementOnScreen(int elementId) {
    if (elementId == 0) return nullptr;
    const auto all = World::FindAll<HighlightElementId>();
    auto found = std::ranges::find(all, elementId, &HighlightElementId::elementId);
    return found == all.end() ? nullptr : *found;
}

void HighlightsOverlay::OnCreated() {
    GameEvents<HighlightElementEnableEvent>::handlers.Add(this, [this](auto& event) {
        if (elementsToShow.contains(event.subject.elementId)) RegisterElement(event.subject);
    });
    GameEvents<HighlightElementDisableEvent>::handlers.Add(this, [this](auto& event) {
        std::erase_if(highlights,
                      [&](const Highlight& highlight) { return highlight.element.get() == &event.subject && Lower(highlight); });
    });
}

void HighlightsOverlay::AddElement(int elementId) {
    elementsToShow.insert(elementId);
    if (auto* element = HighlightElementId::GetElementOnScreen(elementId)) RegisterElement(*element);
}
void HighlightsOverlay::RegisterElement(HighlightElementId& element) {
    for (auto& known : highlights)
        if (known.element->elementId == element.elementId) return;
    element.object->Need<Canvas>().SetEnabled(true);
    Highlight highlight{element, nullptr};
    if (onAreaClick) {
        highlight.area = area->object->Copy(area->transform->Parent()).Need<Button>();
        highlight.area->object->SetActive(true);
        highlight.area->onClick.Add(this, [this, element = highlight.element] { onAreaClick(*element); });
    }
    highlights.push_back(std::move(highlight));
    OnUpdate();
}
bool HighlightsOverlay::Lower(const Highlight& highlight) {
    highlight.element->object->Need<Canvas>().SetEnabled(false);
    if (highlight.area) highlight.area->object->Destroy();
    return true;
}
void HighlightsOverlay::Clear() {
    for (auto& highlight : highlights) Lower(highlight);
    highlights.clear();
    elementsToShow.clear();
}

void HighlightsOverlay::OnUpdate() {
    for (auto& [element, area] : highlights) {
        if (!area) continue;
        const Rect place = static_cast<RectTransform&>(*element->transform).WorldRect();
        auto& rect = static_cast<RectTransform&>(*area->transform);
        rect.SetPosition(place.Center());
        rect.SetSizeDelta({place.width + 2 * padding, place.height + 2 * padding});
    }
}
