#pragma once
#include <set>
#include "engine/ui/Selectable.h"
#include "tutorial/TutorialEvents.h"

// Something on the screen that a lesson can lift above its shade. Beside it sleeps a canvas that overrides its order, as at the goals.
class HighlightElementId : public Component {
public:
    int elementId = 0;                                  // 0: nobody asks for it
    std::function<void()> onActivate;                   // a tap on it, in a lesson
    FIELDS(elementId)

    void OnEnabled() override { GameEvents<HighlightElementEnableEvent>::Fire(HighlightElementEnableEvent(*this)); }
    void OnDisabled() override { GameEvents<HighlightElementDisableEvent>::Fire(HighlightElementDisableEvent(*this)); }
    static HighlightElementId* GetElementOnScreen(int elementId);           // null: it isn't there
};

// The things that a step points at: they stand above the shade, and an area over each takes the taps. What comes later is
// lifted as it comes.
class HighlightsOverlay : public Component {
public:
    Ref<Button> area;                                   // copied for each
    float padding = 10;                                 // round the thing
    FIELDS(area, padding)
    std::function<void(HighlightElementId&)> onAreaClick;       // none: the things take their taps themselves

    void AddElement(int elementId);
    void Clear();
    bool HasMissingElements() const { return highlights.size() < elementsToShow.size(); }
    void OnCreated() override;
    void OnUpdate() override;                           // areas follow their things

private:
    struct Highlight {
        Ref<HighlightElementId> element;
        Ref<Button> area;
    };
    void RegisterElement(HighlightElementId& element);
    static bool Lower(const Highlight& highlight);      // true: it is done
    std::set<int> elementsToShow;
    std::vector<Highlight> highlights;
};
