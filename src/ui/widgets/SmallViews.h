#pragma once
#include "engine/Listeners.h"
#include "engine/draw/Label.h"
#include "engine/motion/Animator.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Selectable.h"
#include "foundation/GameEnums.h"

class TextId0;

// Small parts that templates put together into screens. Each works from its template alone, unless an operation is listed.

// Lets a picture that was fitted into a rectangle grow until it covers it.
class ImageStretcher : public Component {
public:
    void OnStarted() override { Resize(); }
    void OnUpdate() override;

private:
    void Resize();
    Ref<Transform> parent;
};

// Slides in, once, by this way.
class UiPositionAnimator : public Component {
public:
    Ease EaseType = Ease::OutQuad;
    float XOffset = 0, YOffset = 0, Duration = 0.3f, Delay = 0;
    FIELDS(EaseType, XOffset, YOffset, Duration, Delay)
    void OnStarted() override;
};

// Tells an animator what the pointer does to a button: "Enabled", "Pressed", "Highlighted", and a trigger for each event.
class AnimationUIElement : public Component,
                           public PointerDownHandler,
                           public PointerExitHandler,
                           public PointerEnterHandler,
                           public PointerUpHandler {
public:
    Ref<Animator> animator;
    Ref<Selectable> selectable;
    FIELDS(animator, selectable)
    void OnUpdate() override { animator->SetBool("Enabled", selectable->interactable); }
    void OnPointerDown(PointerEvent&) override { Tell("PointerDown", "Pressed", true); }
    void OnPointerUp(PointerEvent&) override { Tell("PointerUp", "Pressed", false); }
    void OnPointerEnter(PointerEvent&) override { Tell("PointerEnter", "Highlighted", true); }
    void OnPointerExit(PointerEvent&) override { Tell("PointerExit", "Highlighted", false); }

private:
    void Tell(const char* trigger, const char* state, bool value);
};

// Hard levels have looks of their own: "panel-hard", "very hard heading", "hard veil" … Everything below the object takes
// them where they exist; an object called "tag" is shown for hard levels only. A lesson's level looks like a normal one.
void ShowHardness(SceneObject& screen, LevelHardnessType hardness);

// ---- panes

class PaneText : public Component {
public:
    Ref<Label> paneText;
    FIELDS(paneText)
    const std::string& Text() const { return paneText->Text(); }
    void SetText(std::string text) { paneText->SetText(std::move(text)); }
};
using PaneTextLegacy = PaneText;                        // plain and rich labels are one kind here

// Somebody says something: the picture pops in, then the text.
class ComixPane : public Component {
public:
    Ref<SceneObject> charIcon, textPane;
    Ref<Label> text;
    FIELDS(charIcon, textPane, text)
    void Init(const TextId0& textId);
    void AnimateText(std::function<void()> onComplete) { PopIn(*textPane, 0.3f, std::move(onComplete)); }
    void AnimateCharThenText(std::function<void()> onComplete);

private:
    static void PopIn(SceneObject& part, float delay, std::function<void()> onComplete);
};

// ---- what slides off the screen and back

class MoveOffScreenBase : public Component {
public:
    using Callback = std::function<void()>;
    virtual void SetupAnimParams(float animDuration, Ease easeShow, Ease easeHide) = 0;
    virtual void Show(bool show, bool anim, Callback onComplete = {}) = 0;
    virtual void ShowAnimated(bool show) = 0;           // from the opposite end, whatever is shown now
};

// Moves an element out by its pivot: one lowered by 1 moves it by its own size towards the upper or right side.
class MoveOffScreenByPivot : public MoveOffScreenBase {
public:
    Vec2 offPivotByNegated;
    bool shown = true;
    float animDuration = 0.25f;                         // seconds
    Ease easeShow = Ease::OutCubic, easeHide = Ease::OutCubic;
    FIELDS(offPivotByNegated, shown, animDuration, easeShow, easeHide)

    void SetupAnimParams(float duration, Ease show, Ease hide) override { animDuration = duration, easeShow = show, easeHide = hide; }
    void Show(bool show, bool anim, Callback onComplete = {}) override;
    void ShowAnimated(bool show) override;
    void OnCreated() override;
    void OnLateUpdate() override;

private:
    RectTransform& Rect() const { return static_cast<RectTransform&>(*transform); }
    Vec2 WayOut() const;
    ::Rect awayFrom;                                    // the safe area that it has left
    bool initialized = false, startAnimated = false;    // until it wakes, wishes are only remembered
    Vec2 initPivot;
    Tween move;
    Listeners<> atRest;                                 // of this move, and of older ones that it has taken over
    void TellAtRest();
};

class MoveOffScreenGroup : public Component {
public:
    std::vector<Ref<MoveOffScreenByPivot>> elements;
    float animDuration = 0.25f;                         // seconds; for all of them
    Ease easeShow = Ease::OutCubic, easeHide = Ease::OutCubic;
    FIELDS(elements, animDuration, easeShow, easeHide)
    void Show(bool show, bool anim, MoveOffScreenBase::Callback onComplete = {});  // told of the first element's end
    void ShowAnimated(bool show);
    void OnCreated() override;
};
