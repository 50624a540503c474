#pragma once
#include <optional>
#include "engine/Task.h"
#include "engine/ui/Selectable.h"
#include "tutorial/LessonPicture.h"
#include "ui/screens/Templates.h"

// What one step of a lesson shows, and what ends it.
struct TutorialOverlayOptions {
    enum class ExitRule { tapOnScreen, tapOnElement, successInteractWithMatch3 };
    enum class HintType { none, swipeLeft, swipeRight, swipeTop, swipeDown, doubleTap };
    std::string message;                                // a text key
    ExitRule exitRule = ExitRule::tapOnScreen;
    std::vector<Point> points = {};                     // cells that stay bright, and alone take taps; none: the goals beside the board
    HintType hintHandType = HintType::none;
    Point hintHandPos = {};                             // the cell where the hand begins
    std::vector<int> elements = {};                     // things on the screen that stand above the shade, by their id
};

// Something that a lesson can lift above its shade. Beside it sleeps a canvas that overrides its order, as at the goals.
struct HighlightElementId : Component {
    int elementId = 0;
    std::function<void()> onActivate;                   // a tap on it, in a lesson
    FIELDS(elementId)
};

// Shows the steps of a lesson, one at a time.
class TutorialOverlay : public Component {
public:
    static constexpr UseTemplate useTemplate{"Prefabs/Tutor/TutorialOverlay"};
    Ref<LessonPicture> picture;
    Ref<Button> area;                                   // takes the taps on a thing that is lifted; copied for each
    FIELDS(picture, area)

    Pending<> Show(const Grid& newGrid, TutorialOverlayOptions newOptions);    // done once it is hidden
    void Hide();
    bool IsVisible() const { return options.has_value(); }
    bool EndsWithMove() const { return options && options->exitRule == TutorialOverlayOptions::ExitRule::successInteractWithMatch3; }
    void OnUpdate() override;

private:
    struct Highlight {
        Ref<HighlightElementId> element;
        Ref<Button> area;
    };
    void Arrange();
    void LiftElements();
    const Grid* grid = nullptr;
    std::optional<TutorialOverlayOptions> options;
    std::vector<Highlight> highlights;
    CompletionSource<> hidden;
    double shownAt = 0;
};
