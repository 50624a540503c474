#pragma once
#include "engine/draw/Canvas.h"
#include "engine/motion/Animator.h"
#include "engine/motion/Tween.h"
#include "ui/screens/Templates.h"
#include "ui/widgets/Btn.h"

class TextId0;
struct App;

// The icon that the player drags onto the target ring.
class ActionPopupIcon : public Component,
                        public PointerClickHandler,
                        public PointerDownHandler,
                        public PointerUpHandler,
                        public BeginDragHandler,
                        public DragHandler,
                        public EndDragHandler {
public:
    static constexpr float cancelDragReturnTime = 0.5f, scaleOnDrag = 2, scaleOnDragTime = 0.1f; // times in seconds
    Optional<Animator> animation;                                                                // plays unless the icon is being dragged
    FIELDS(animation)
    Listeners<> onClick, onDragStart;
    Listeners<bool> onDragEnd; // true: it was dropped onto the ring

    void Init(const SpriteRef& icon);
    void ResetPosition();
    void AllowDragToCircle(Vec2 circlePos, float circleRadius);
    void DisableDrag();

    void OnPointerClick(PointerEvent&) override { onClick(); }
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;

private:
    struct Circle {
        Vec2 centre;
        float radius;
    };
    void ScaleTo(float scale, Ease ease);
    Vec2 anchorStartPos;                    // anchored position at rest
    std::optional<Circle> dragTargetCircle; // set while the icon can be dragged
    std::optional<Vec2> dragDelta;          // from the pointer to the icon; set during a drag
    Tween cancelDrag, scaling;
};

enum class ActionPopupMode { None, Circle, PopupOpening, Popup, DraggingIcon };
ENUM_NAMES(ActionPopupMode, None, Circle, PopupOpening, Popup, DraggingIcon)

// Offers an available step at its place in the room: a circle that opens into a card with text and price. Dragging the icon onto the ring
// carries out the step.
class ActionPopup : public Component {
public:
    static constexpr UseTemplate useTemplate{"Decor/ActionPopup"};
    Ref<Btn> screenBtn; // takes taps outside the open card
    Ref<RectTransform> root;
    Ref<CanvasGroup> circle, popupBody;
    Ref<ActionPopupIcon> actionIcon;
    Ref<RectTransform> targetRing;
    Ref<Image> arrow;
    Ref<SceneObject> couponPane;
    Ref<Label> actionText, costText, freeText;
    float showHideDuration = 0.2f, popupMoveDuration = 0.5f; // seconds
    float dragTargetCircleRadius = 100;                      // pixels
    FIELDS(screenBtn, root, circle, popupBody, actionIcon, targetRing, arrow, couponPane, actionText, costText, freeText, showHideDuration,
           popupMoveDuration, dragTargetCircleRadius)
    Listeners<> onSelected, onActionSuccess, onCancel;

    void Init(Transform& actionPos, Transform& popupArrowPos, const SpriteRef& actionIconSprite, const TextId0& actionTextId, int cost,
              App& app);
    void ShowCircle();
    void Hide();
    void HideIfNotHidden();
    void StopArrowAnim() { arrowAnimSequence.Kill(); }
    ActionPopupMode Mode() const { return mode; }
    void OnUpdate() override;

private:
    void InitTexts(const TextId0& key, int cost);
    void Show();
    void CheckMode(bool isOk, const char* action) const;
    void OnIconClick();
    void TransformCircleToPopup();
    void FinishOpening();
    void AllowDrag();
    void AnimateArrow();
    void OnIconDragStart();
    void OnIconDragEnd(bool success);
    void OnCancel();
    void OnViewChanged();
    Vec2 CardPlace() const;
    void TakeScreenTaps(bool takes);

    App* app = nullptr;
    Ref<Transform> actionPoint, popupArrowPoint; // positions in the room
    ActionPopupMode mode = ActionPopupMode::None;
    Vec2 placedFor; // the ring's screen position when everything was last placed
    Sequence arrowAnimSequence;
    Tween hiding, circleFade, rootMove;
};
