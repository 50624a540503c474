#pragma once
#include <map>
#include "engine/draw/Canvas.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Selectable.h"
#include "ui/events/GameEvents.h"
#include "ui/screens/Templates.h"

// An object that can be highlighted, on a screen or in the world. A shade darkens everything else. Some objects, such as the
// goals, have a disabled Canvas with a sorting order of its own. Lessons enable this Canvas to draw the object above the shade.
// For any other object, the shade has a hole.
class HighlightElementId : public Component {
public:
    int elementId = 0;                // 0: never highlighted
    std::function<void()> onActivate; // called when the player taps the object during a lesson
    FIELDS(elementId)

    void OnEnabled() override;
    void OnDisabled() override;
    static HighlightElementId* GetElementOnScreen(int elementId); // null if the element isn't on the screen
};

struct HighlightElementEvent : GameEvent {
    explicit HighlightElementEvent(HighlightElementId& subject) : subject(subject) {}
    HighlightElementId& subject;
};
// clang-format off
struct HighlightElementEnableEvent : HighlightElementEvent { using HighlightElementEvent::HighlightElementEvent; };
struct HighlightElementDisableEvent : HighlightElementEvent { using HighlightElementEvent::HighlightElementEvent; };
// clang-format on

// Highlights elements: it lifts them (draws them above a shade), or returns the places where the shade needs holes. A button over
// each element, called its area, can receive the taps instead of the element. Elements that appear later are highlighted as soon
// as they do.
class HighlightsOverlay : public Component {
public:
    Ref<Button> area;   // a hidden button, copied over each element that needs one
    float padding = 10; // space around the element
    bool lifts = true;  // false: the shade gets a hole for every element
    FIELDS(area, padding, lifts)
    std::function<void(HighlightElementId&)> onAreaClick; // set it before AddElement; if it is empty, elements take their own taps

    void AddElement(int elementId, bool showPointer = false); // showPointer: also shows an arrow that points at the element
    void Clear();
    bool HasMissingElements() const;
    bool IsLost() const { return highlights.empty() && !elementsToShow.empty(); } // none of the elements exists now
    std::vector<Rect> Holes() const; // places on the screen, with padding, of the elements that aren't lifted
    void OnCreated() override;
    void OnLateUpdate() override; // the areas follow their elements

private:
    struct Highlight {
        Ref<HighlightElementId> element;
        Ref<Canvas> lifted; // null if the element isn't lifted
        Ref<Button> area;
    };
    void RegisterElement(HighlightElementId& element);
    Rect PlaceOf(const Highlight& highlight) const;
    bool Lower(const Highlight& highlight) const; // ends the highlight; always returns true, for use in a condition
    std::map<int, bool> elementsToShow;           // by elementId; true if a pointer is shown
    std::vector<Highlight> highlights;
};

// The holes in a shade, with soft rims, in the shade's own coordinates. Created again for each frame.
class ShadeHoles {
public:
    ShadeHoles(const Transform& shade, const std::vector<Rect>& places);               // `places` are in screen coordinates
    std::vector<Rect> Around(const Rect& field) const { return Beside(holes, field); } // the parts of `field` outside the holes
    void DrawRims(Painter& painter, const Color& color) const;

private:
    static std::vector<Rect> Beside(std::span<const Rect> holes, const Rect& field);
    float DarknessAt(Vec2 point) const;
    std::vector<Rect> holes; // including their rims
};

// Darkens a screen except for some elements, which are on the screen or in the world behind it. For use outside lessons. The
// elements can still be used. If none of them exists, nothing is darkened. The shade covers the screen or popup under which it is
// created, and is destroyed with it.
//
//     auto& shade = Templates::Create<SimpleHighlightsOverlay>(Templates::Under(*transform));
//     shade.AddElement(7, true);                       // the element's template has {"HighlightElementId": {"elementId": 7}}
//     shade.ShowAnim();
class SimpleHighlightsOverlay : public Drawable {
public:
    static constexpr UseTemplate useTemplate{"SimpleHighlightsOverlay"};
    Ref<HighlightsOverlay> highlights; // its onAreaClick, if set, receives taps on the elements
    FIELDS_ON(Drawable, highlights)

    SimpleHighlightsOverlay& Init(int sortingOrder); // only needed if the shade has no parent
    void AddElement(int elementId, bool showPointer) { highlights->AddElement(elementId, showPointer); }
    void Clear() { highlights->Clear(); }
    Sequence ShowAnim();
    Sequence HideAnim(); // fades the shade out, and then deactivates it

    void Draw(Painter& painter) override;
    bool Hits(Vec2 worldPoint) const override; // false inside the shade's holes
};
