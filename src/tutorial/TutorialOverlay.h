#pragma once
#include "engine/Task.h"
#include "tutorial/LessonPicture.h"
#include "tutorial/TutorialEvents.h"
#include "ui/effects/Highlights.h"
#include "ui/screens/Templates.h"

// The contents of one step of a lesson, and the rule that ends it.
struct TutorialOverlayOptions {
    enum class ExitRule { tapOnScreen, tapOnElement, successInteractWithMatch3 };
    enum class Avatar { none, emily };
    // clang-format off
    enum class AvatarPlace { UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight, LowerLeft, LowerCenter, LowerRight };
    // clang-format on
    enum class HintType { none, swipeLeft, swipeRight, swipeTop, swipeDown, doubleTap };
    struct Match3TutorialOptions {
        std::vector<Point> points = {}; // cells that stay bright and take taps; if empty, all cells take taps
        Point hintHandPos = {};         // the cell that the hand taps, or from which it swipes
        HintType hintHandType = HintType::none;
        bool useScreenBlocker = false; // only `points` and `elements` take taps
    };

    std::optional<TextDataBase> message = {}; // LocalizedTextData("tutor.…") or ConstTextData("any text"); if empty, nobody speaks
    std::vector<int> elements = {};           // elementId of the things that stay bright, on the screen or in the world
    Avatar avatar = Avatar::emily;
    std::optional<AvatarPlace> place = {}; // the speaker's place on the screen; if empty, it is beside the board
    ExitRule exitRule = ExitRule::tapOnScreen;
    std::string stepSkinId = {}; // name of a child of `stepSkins` that is shown during this step
    bool useScreenShading = true;
    bool showTextBalloon = true; // false: no speaker and no message
    Match3TutorialOptions match3Options = {};
};
ENUM_NAMES(TutorialOverlayOptions::AvatarPlace, UpperLeft, UpperCenter, UpperRight, MiddleLeft, MiddleCenter, MiddleRight, LowerLeft,
           LowerCenter, LowerRight)

// A speaker at a place on the screen, with the message beside her. At the screen's right edge the message is on her left.
class MessageLayer : public Component {
public:
    Ref<Image> avatar;
    Ref<SceneObject> leftBalloon, rightBalloon;
    std::vector<Ref<SceneObject>> corners; // the balloons' corners, which point at the speaker
    std::vector<Ref<Label>> texts;
    FIELDS(avatar, leftBalloon, rightBalloon, ("corner", corners), ("text", texts))

    using Place = TutorialOverlayOptions::AvatarPlace;
    void StandAt(Place place);
    void Init(Place place, TutorialOverlayOptions::Avatar speaker, const TextDataBase& message);

private:
    static int Column(Place place) { return static_cast<int>(place) % 3; }
};

// Shows the steps of a lesson, one at a time.
class TutorialOverlay : public Component {
public:
    static constexpr UseTemplate useTemplate{"Prefabs/Tutor/TutorialOverlay"};
    Ref<LessonPicture> picture;
    Ref<MessageLayer> messageLayer;
    Ref<HighlightsOverlay> highlights;
    Ref<SceneObject> stepSkins;
    FIELDS(picture, messageLayer, highlights, stepSkins)

    Pending<> Show(TutorialOverlayOptions newOptions); // completes when the step has been hidden
    void Hide();
    bool IsVisible() const { return options.has_value(); }
    bool EndsWithMove() const { return options && options->exitRule == TutorialOverlayOptions::ExitRule::successInteractWithMatch3; }
    void OnUpdate() override;

private:
    void Light();
    void Arrange();
    bool SpeaksBesideBoard() const { return options->message && options->showTextBalloon && !options->place; }
    std::optional<TutorialOverlayOptions> options;
    CompletionSource<> hidden;
    double shownAt = 0;
};
