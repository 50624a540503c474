#pragma once
#include "engine/Listeners.h"
#include "engine/draw/Label.h"
#include "engine/motion/Animator.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Selectable.h"
#include "foundation/GameEnums.h"

class TextId0;

// Small components for templates. Most of them need no code.

// Enlarges an image that was fitted into a rectangle until it covers the rectangle.
class ImageStretcher : public Component {
public:
    void OnStarted() override { Resize(); }
    void OnUpdate() override;

private:
    void Resize();
    Ref<Transform> parent;
};

// Moves its object by a fixed offset, once, when the object starts.
class UiPositionAnimator : public Component {
public:
    Ease EaseType = Ease::OutQuad;
    float XOffset = 0, YOffset = 0, Duration = 0.3f, Delay = 0;
    FIELDS(EaseType, XOffset, YOffset, Duration, Delay)
    void OnStarted() override;
};

// Passes to an animator what the pointer does to a button: "Enabled", "Pressed", "Highlighted", and a trigger for each event.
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

// Shows that a level is hard or very hard: every sprite, text style and colour below the object that has a variant for such levels is
// replaced with it ("panel-hard", "very hard heading", "hard veil" …), and an object called "tag" is shown. Levels of the type TUTOR look
// like normal ones.
void ShowHardness(SceneObject& screen, LevelHardnessType hardness);

// ---- panes

class PaneText : public Component {
public:
    Ref<Label> paneText;
    FIELDS(paneText)
    const std::string& Text() const { return paneText->Text(); }
    void SetText(std::string text) { paneText->SetText(std::move(text)); }
};
using PaneTextLegacy = PaneText; // needs no type of its own, because all text panes use Label

// A character who says something: the picture appears first, then the text.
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

// ---- elements that slide off the screen and back

class MoveOffScreenBase : public Component {
public:
    using Callback = std::function<void()>;
    virtual void SetupAnimParams(float animDuration, Ease easeShow, Ease easeHide) = 0;
    virtual void Show(bool show, bool anim, Callback onComplete = {}) = 0;
    virtual void ShowAnimated(bool show) = 0; // starts from the opposite state, whatever is shown now
};

// Moves an element off the screen by changing its pivot. If the pivot is lowered by 1, the element moves up, or to the right, by
// its own size.
class MoveOffScreenByPivot : public MoveOffScreenBase {
public:
    Vec2 offPivotByNegated;
    bool shown = true;
    float animDuration = 0.25f; // seconds
    Ease easeShow = Ease::OutCubic, easeHide = Ease::OutCubic;
    FIELDS(offPivotByNegated, shown, animDuration, easeShow, easeHide)

    void SetupAnimParams(float duration, Ease show, Ease hide) override { animDuration = duration, easeShow = show, easeHide = hide; }
    void Show(bool show, bool anim, Callback onComplete = {}) override;
    void ShowAnimated(bool show) override;
    void OnCreated() override;
    void OnLateUpdate() override;

private:
    Vec2 WayOut() const;
    Rect awayFrom; // the safe area at the last call of Show
    // startAnimated: ShowAnimated was called before OnCreated, which then starts the move.
    bool initialized = false, startAnimated = false;
    Vec2 initPivot;
    Tween move;
    Listeners<> atRest; // callbacks of the current move, and of moves that it has replaced
    void NotifyAtRest();
};

class MoveOffScreenGroup : public Component {
public:
    std::vector<Ref<MoveOffScreenByPivot>> elements;
    float animDuration = 0.25f; // seconds; the same for all elements
    Ease easeShow = Ease::OutCubic, easeHide = Ease::OutCubic;
    FIELDS(elements, animDuration, easeShow, easeHide)
    void Show(bool show, bool anim, MoveOffScreenBase::Callback onComplete = {}); // onComplete is called when the move has ended
    void ShowAnimated(bool show);
    void OnCreated() override;
};
