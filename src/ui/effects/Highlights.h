#pragma once
#include <map>
#include "engine/draw/Canvas.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Selectable.h"
#include "ui/events/GameEvents.h"
#include "ui/screens/Templates.h"

// Something that can be lit, on a screen or in the world. Lessons lift it above their shade where a canvas that overrides its order
// sleeps beside it, as at the goals; for anything else the shade has a hole.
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

// The things that are pointed at: they stand above the shade or are seen through it, and an area over each takes the taps. What comes
// later is lit as it comes.
class HighlightsOverlay : public Component {
public:
    Ref<Button> area;                                   // copied for each
    float padding = 10;                                 // round the thing
    bool lifts = true;                                  // false: all stay where they are
    FIELDS(area, padding, lifts)
    std::function<void(HighlightElementId&)> onAreaClick;       // set it first; none: the things take their taps themselves

    void AddElement(int elementId, bool showPointer = false);   // the area's "pointer"
    void Clear();
    bool HasMissingElements() const;
    bool IsLost() const { return highlights.empty() && !elementsToShow.empty(); }               // nothing of it is there
    std::vector<Rect> Holes() const;                    // on the screen, with the padding: round what isn't lifted
    void OnCreated() override;
    void OnLateUpdate() override;                       // areas follow their things

private:
    struct Highlight {
        Ref<HighlightElementId> element;
        Ref<Canvas> lifted;                             // null: it stays where it is
        Ref<Button> area;
    };
    void RegisterElement(HighlightElementId& element);
    Rect PlaceOf(const Highlight& highlight) const;
    bool Lower(const Highlight& highlight) const;       // true: it is done
    std::map<int, bool> elementsToShow;                 // true: with a pointer
    std::vector<Highlight> highlights;
};

// The holes of a shade, with soft rims, in the shade's own space. Made anew for each frame.
class ShadeHoles {
public:
    ShadeHoles(const Transform& shade, const std::vector<Rect>& places);           // on the screen
    std::vector<Rect> Around(const Rect& field) const { return Beside(holes, field); }          // what they leave of it
    void DrawRims(Painter& painter, const Color& color) const;

private:
    static std::vector<Rect> Beside(std::span<const Rect> holes, const Rect& field);
    float DarknessAt(Vec2 point) const;
    std::vector<Rect> holes;                            // with their rims
};

// Darkens any screen but for some things on it, or in the world behind it, outside of lessons. They can be used meanwhile. While none
// of them is there, nothing is dark. It lies over the screen or the popup that it is made under, and goes with it.
//
//     auto& shade = Templates::Create<SimpleHighlightsOverlay>(Templates::Under(*transform));
//     shade.AddElement(7, true);                       // {"HighlightElementId": {"elementId": 7}} in its template
//     shade.ShowAnim();
class SimpleHighlightsOverlay : public Drawable {
public:
    static constexpr UseTemplate useTemplate{"SimpleHighlightsOverlay"};
    Ref<HighlightsOverlay> highlights;                  // its onAreaClick hears the taps instead of the things
    FIELDS_ON(Drawable, highlights)

    SimpleHighlightsOverlay& Init(int sortingOrder);    // for one that is made under nothing
    void AddElement(int elementId, bool showPointer) { highlights->AddElement(elementId, showPointer); }
    void Clear() { highlights->Clear(); }
    Sequence ShowAnim();
    Sequence HideAnim();                                // it is switched off at the end

    void Draw(Painter& painter) override;
    bool Hits(Vec2 worldPoint) const override;          // not through its holes
};
