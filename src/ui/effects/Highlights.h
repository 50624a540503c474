#pragma once
#include <map>
#include "engine/draw/Canvas.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Selectable.h"
#include "ui/events/GameEvents.h"
#include "ui/screens/Templates.h"

// Something on the screen that can be lit. Lessons lift it above their shade: beside it sleeps a canvas that overrides its order, as
// at the goals.
class HighlightElementId : public Component {
public:
    int elementId = 0;                                  // 0: nobody asks for it
    std::function<void()> onActivate;                   // a tap on it, in a lesson
    FIELDS(elementId)

    void OnEnabled() override;
    void OnDisabled() override;
    static HighlightElementId* GetElementOnScreen(int elementId);           // null: it isn't there
};

struct HighlightElementEvent : GameEvent {
    explicit HighlightElementEvent(HighlightElementId& subject) : subject(subject) {}
    HighlightElementId& subject;
};
// clang-format off
struct HighlightElementEnableEvent : HighlightElementEvent { using HighlightElementEvent::HighlightElementEvent; };
struct HighlightElementDisableEvent : HighlightElementEvent { using HighlightElementEvent::HighlightElementEvent; };
// clang-format on

// The things that are pointed at: they stand above the shade, and an area over each takes the taps. What comes later is
// lifted as it comes.
class HighlightsOverlay : public Component {
public:
    Ref<Button> area;                                   // copied for each
    float padding = 10;                                 // round the thing
    bool lifts = true;                                  // false: they stay where they are, and the shade has holes
    FIELDS(area, padding, lifts)
    std::function<void(HighlightElementId&)> onAreaClick;       // none: the things take their taps themselves

    void AddElement(int elementId, bool showPointer = false);   // the area's "pointer"
    void Clear();
    bool HasMissingElements() const { return highlights.size() < elementsToShow.size(); }
    std::vector<Rect> Places() const;                   // on the screen, with the padding
    void OnCreated() override;
    void OnUpdate() override;                           // areas follow their things

private:
    struct Highlight {
        Ref<HighlightElementId> element;
        Ref<Button> area;
    };
    void RegisterElement(HighlightElementId& element);
    Rect PlaceOf(const Highlight& highlight) const;
    bool Lower(const Highlight& highlight) const;       // true: it is done
    std::map<int, bool> elementsToShow;                 // true: with a pointer
    std::vector<Highlight> highlights;
};

// Darkens any screen but for some things on it, or in the world behind it, outside of lessons. They can be used meanwhile.
//
//     auto& shade = Templates::Create<SimpleHighlightsOverlay>().Init(CanvasSortOrder::popup + 1);
//     shade.AddElement(7, true);                       // {"HighlightElementId": {"elementId": 7}} in its template
//     shade.ShowAnim();
class SimpleHighlightsOverlay : public Drawable {
public:
    static constexpr UseTemplate useTemplate{"SimpleHighlightsOverlay"};
    Ref<HighlightsOverlay> highlights;                  // its onAreaClick hears the taps instead of the things
    FIELDS_ON(Drawable, highlights)

    SimpleHighlightsOverlay& Init(int sortingOrder);
    void AddElement(int elementId, bool showPointer) { highlights->AddElement(elementId, showPointer); }
    void Clear() { highlights->Clear(); }
    Sequence ShowAnim();
    Sequence HideAnim();                                // it is switched off at the end

    void Draw(Painter& painter) override;
    bool Hits(Vec2 worldPoint) const override;          // not through its holes
};
