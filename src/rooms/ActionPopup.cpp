#include "rooms/ActionPopup.h"
#include "engine/draw/Screen.h"
#include "rooms/RoomDecorScene.h"
#include "ui/App.h"
#include "ui/nls/LocalizedText.h"
#include "ui/nls/TextId.h"
#include "ui/widgets/WhenUpright.h"

// ---- the icon

void ActionPopupIcon::Init(const SpriteRef& icon) {
    object->Need<Image>().sprite = icon;
    anchorStartPos = GetRectTransform().AnchoredPosition();
}
void ActionPopupIcon::ResetPosition() {
    cancelDrag.Complete();
    scaling.Complete();
    dragDelta.reset();
    GetRectTransform().SetAnchoredPosition(anchorStartPos);
    transform->SetLocalScale(1);
    if (animation) animation->SetEnabled(true);
}
void ActionPopupIcon::AllowDragToCircle(Vec2 circlePos, float circleRadius) { dragTargetCircle = {circlePos, circleRadius}; }
void ActionPopupIcon::DisableDrag() {
    dragTargetCircle.reset();
    cancelDrag.Complete();
}

void ActionPopupIcon::ScaleTo(float scale, Ease ease) {
    if (!dragTargetCircle) return;
    scaling.Complete();
    scaling = Tweens::Scale(transform, scale, scaleOnDragTime).SetEase(ease);
}
void ActionPopupIcon::OnPointerDown(PointerEvent&) { ScaleTo(scaleOnDrag, Ease::OutCubic); }
void ActionPopupIcon::OnPointerUp(PointerEvent&) { ScaleTo(1, Ease::InCubic); }

void ActionPopupIcon::OnBeginDrag(PointerEvent& event) {
    if (!dragTargetCircle) return;
    onDragStart();
    cancelDrag.Complete();
    dragDelta = Vec2(transform->Position()) - event.pressPosition; // a quick finger may already be far away
    if (animation) animation->SetEnabled(false);
    transform->SetLocalAngle(0);
}
void ActionPopupIcon::OnDrag(PointerEvent& event) {
    if (dragTargetCircle && dragDelta) transform->SetPosition(event.position + *dragDelta);
}
void ActionPopupIcon::OnEndDrag(PointerEvent& event) {
    if (!dragTargetCircle || !dragDelta) return;
    const Vec2 icon = event.position + *dragDelta;
    dragDelta.reset();
    // Either may be inside the ring: the icon, or the finger, which may hold the icon at its edge.
    auto isInside = [&](Vec2 place) { return (place - dragTargetCircle->centre).Length() <= dragTargetCircle->radius; };
    const bool success = !event.isCancelled && (isInside(icon) || isInside(event.position));
    if (!success)
        cancelDrag =
            Tweens::AnchorMove(&GetRectTransform(), anchorStartPos, cancelDragReturnTime).SetEase(Ease::OutBack).OnComplete([this] {
                if (animation) animation->SetEnabled(true);
            });
    onDragEnd(success);
}

// ---- the popup

static Vec2 CanvasPoint(const Ref<Transform>& point) { return RoomDecorScene::WorldToCanvasPoint(point->Position()); }

// Returns where the card with text and price opens. Usually this is the card's own place in the room. If it would leave the window there,
// it opens on the other side of the ring, or as close to the ring as possible without covering it. It never covers the upper and lower
// bars.
Vec2 ActionPopup::CardPlace() const {
    constexpr Vec2 edge{10, 170};
    constexpr float gap = 20;
    const float scale = transform->LocalScale().x;
    const Vec2 ring = CanvasPoint(actionPoint), own = CanvasPoint(popupArrowPoint), screen = Screen::Size();
    const Vec2 card = popupBody->GetRectTransform().Size(), half = (card / 2 + edge) * scale;
    const float close = ((card.x + targetRing->Size().x) / 2 + gap) * scale;
    auto isInside = [&](float x) { return x >= half.x && x <= screen.x - half.x; };
    const std::array places{own.x, 2 * ring.x - own.x, ring.x - close, ring.x + close};
    const auto fitting = std::ranges::find_if(places, isInside);
    const float x = fitting != places.end() ? *fitting : own.x;
    return {std::clamp(x, half.x, screen.x - half.x), std::clamp(own.y, half.y, screen.y - half.y)};
}

void ActionPopup::Init(Transform& actionPos, Transform& popupArrowPos, const SpriteRef& actionIconSprite, const TextId0& actionTextId,
                       int cost, App& newApp) {
    app = &newApp;
    actionPoint = actionPos;
    popupArrowPoint = popupArrowPos;
    placedFor = CanvasPoint(actionPoint);
    targetRing->SetPosition(CanvasPoint(actionPoint));
    root->SetPosition(CanvasPoint(actionPoint));
    actionIcon->Init(actionIconSprite);
    actionIcon->onClick.Add(this, [this] { OnIconClick(); });
    actionIcon->onDragStart.Add(this, [this] { OnIconDragStart(); });
    actionIcon->onDragEnd.Add(this, [this](bool success) { OnIconDragEnd(success); });
    screenBtn->onClick.Add(this, [this] { OnCancel(); });
    TakeScreenTaps(false);
    InitTexts(actionTextId, cost);
}
void ActionPopup::InitTexts(const TextId0& key, int cost) {
    LocalizedText::Of(*actionText).Initialize(key);
    freeText->object->SetActive(cost == 0);
    couponPane->SetActive(cost != 0);
    if (cost == 0) LocalizedText::Of(*freeText).Initialize(TextId::universal_freePrice);
    else costText->SetText(std::to_string(cost));
}
void ActionPopup::TakeScreenTaps(bool takes) { screenBtn->object->Need<Image>().raycastTarget = takes; }

void ActionPopup::CheckMode(bool isOk, const char* action) const {
    if (!isOk) throw InvalidOperationError(fmt::format("Invalid mode {} to {}", EnumName(mode), action));
}

void ActionPopup::ShowCircle() {
    if (mode == ActionPopupMode::Circle) return;
    CheckMode(mode == ActionPopupMode::None || mode == ActionPopupMode::Popup, "ShowCircle");
    mode = ActionPopupMode::Circle;
    Show();
    root->SetPosition(CanvasPoint(actionPoint));
    actionIcon->DisableDrag();
    actionIcon->ResetPosition();
    actionIcon->SetEnabled(true);
    circle->alpha = 1;
    circle->object->SetActive(true);
    popupBody->object->SetActive(false);
    TakeScreenTaps(false);
}
void ActionPopup::Show() {
    hiding.Kill();
    object->SetActive(true);
    root->SetLocalScale(0);
    Tweens::Scale(root.get(), 1, showHideDuration).SetEase(Ease::OutBack);
    targetRing->object->SetActive(false);
    arrow->object->SetActive(false);
    StopArrowAnim();
}

void ActionPopup::HideIfNotHidden() {
    if (mode != ActionPopupMode::None) Hide();
}
// Also stops an opening or a drag in progress.
void ActionPopup::Hide() {
    CheckMode(mode != ActionPopupMode::None, "hide");
    mode = ActionPopupMode::None;
    circleFade.Kill();
    rootMove.Kill();
    actionIcon->DisableDrag();
    actionIcon->ResetPosition();
    TakeScreenTaps(false);
    StopArrowAnim();
    Tweens::Kill(root.get());
    hiding = Tweens::Scale(root.get(), 0, showHideDuration).OnComplete([this] { object->SetActive(false); });
    if (targetRing->object->IsActive()) Tweens::Scale(targetRing.get(), 0, showHideDuration);
    if (arrow->object->IsActive()) Tweens::Fade(arrow.get(), 0, showHideDuration);
}

void ActionPopup::OnIconClick() {
    if (mode != ActionPopupMode::Circle) return;
    mode = ActionPopupMode::PopupOpening;
    TransformCircleToPopup();
    onSelected();
}
void ActionPopup::TransformCircleToPopup() {
    WhenUpright::Arrange(*popupBody->object);
    arrow->object->SetActive(false);
    StopArrowAnim();
    rootMove.Kill();
    circleFade.Kill();
    actionIcon->SetEnabled(false); // the icon takes no taps while it moves
    rootMove = Tweens::Move(root.get(), CardPlace(), popupMoveDuration);
    circleFade = Tweens::Fade(circle.get(), 0, popupMoveDuration).OnComplete([this] { FinishOpening(); });
    popupBody->object->SetActive(true);
    popupBody->alpha = 0;
    Tweens::Fade(popupBody.get(), 1, popupMoveDuration);
    targetRing->object->SetActive(true);
    targetRing->SetPosition(CanvasPoint(actionPoint));
    targetRing->SetLocalScale(0);
    Tweens::Scale(targetRing.get(), 1, popupMoveDuration);
    TakeScreenTaps(true);
}
void ActionPopup::FinishOpening() {
    circle->object->SetActive(false);
    AllowDrag();
    CheckMode(mode == ActionPopupMode::PopupOpening, "finish popup opening");
    mode = ActionPopupMode::Popup;
    AnimateArrow();
    actionIcon->SetEnabled(true);
}
void ActionPopup::AllowDrag() {
    actionIcon->AllowDragToCircle(CanvasPoint(actionPoint), dragTargetCircleRadius * transform->LocalScale().x);
}

// The arrow glides from the popup to the ring, and fades on the way.
void ActionPopup::AnimateArrow() {
    StopArrowAnim();
    const Vec2 from = CardPlace(), to = CanvasPoint(actionPoint), offset = to - from;
    arrow->object->SetActive(true);
    arrow->transform->SetLocalAngle(std::atan2(offset.y, offset.x) * 180 / std::numbers::pi_v<float> - 90);
    arrow->transform->SetPosition(from);
    arrow->color = {1, 1, 1, 0};
    arrowAnimSequence = Tweens::NewSequence(arrow.get());
    arrowAnimSequence.AppendInterval(0.1f);
    arrowAnimSequence.Append(Tweens::Fade(arrow.get(), 1, 0.5f).SetEase(Ease::Linear));
    arrowAnimSequence.Append(Tweens::Fade(arrow.get(), 0, 0.5f).SetEase(Ease::InCubic));
    arrowAnimSequence.Insert(0, Tweens::Move(arrow->transform, to, 3).SetEase(Ease::OutCubic));
    arrowAnimSequence.SetLoops(-1);
}

void ActionPopup::OnIconDragStart() {
    CheckMode(mode == ActionPopupMode::Popup, "start drag");
    mode = ActionPopupMode::DraggingIcon;
}
void ActionPopup::OnIconDragEnd(bool success) {
    CheckMode(mode == ActionPopupMode::DraggingIcon, "end drag");
    if (!success) {
        mode = ActionPopupMode::Popup;
        return;
    }
    Hide();
    actionIcon->transform->SetLocalScale(0); // the icon disappears where it was dropped
    onActionSuccess();
}
void ActionPopup::OnCancel() {
    if (mode != ActionPopupMode::Popup) return;
    actionIcon->DisableDrag();
    onCancel();
}

void ActionPopup::OnUpdate() {
    if (!app || placedFor == CanvasPoint(actionPoint)) return;
    placedFor = CanvasPoint(actionPoint);
    OnViewChanged();
}
void ActionPopup::OnViewChanged() {
    targetRing->SetPosition(CanvasPoint(actionPoint));
    if (mode == ActionPopupMode::Circle) {
        root->SetPosition(CanvasPoint(actionPoint));
    } else if (mode == ActionPopupMode::Popup || mode == ActionPopupMode::PopupOpening) {
        mode = ActionPopupMode::Circle;
        actionIcon->DisableDrag();
        actionIcon->ResetPosition();
        circle->object->SetActive(true);
        OnIconClick();
    } else if (mode == ActionPopupMode::DraggingIcon) {
        AllowDrag();
    }
}
