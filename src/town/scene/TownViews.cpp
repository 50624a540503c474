#include "town/scene/TownViews.h"
#include "engine/draw/SceneDrawing.h"
#include "engine/scene/World.h"
#include "town/scene/TownUnlockEffects.h"

using UIEventUtils::IsSimpleClick;

DragZoom2dCamera& BaseTownEventPropagator::ScrollView() {
    if (!scrollView) scrollView = World::FindFirst<DragZoom2dCamera>();
    return *scrollView;
}

// ---- objects that can be tapped

void TownTapTarget::OnCreated() {
    defaultPos = transform->LocalPosition();
    boxCollider = object->Need<BoxCollider>();
}

// Adds `sortingOrder` to the order of all pictures, or subtracts it. Original orders are never negative, so a picture whose order
// is at least `sortingOrder` has already been changed. A second call therefore changes nothing.
void TownTapTarget::ApplySortingOrder(const SceneObject& root, int sortingOrder, bool add) {
    for (auto* picture : root.GetAllInChildren<SpriteRenderer>(true))
        if (add && picture->sortingOrder < sortingOrder) picture->sortingOrder += sortingOrder;
        else if (!add && picture->sortingOrder >= sortingOrder) picture->sortingOrder -= sortingOrder;
}
void TownTapTarget::Highlight(bool show) {
    ApplySortingOrder(*highlight, sortingOrderHighlightAdd, show);
    ApplySortingOrder(*targetContainer, sortingOrderHighlightAddHouse, show);
    highlight->SetActive(show);
    transform->SetLocalPosition({Vec2(defaultPos), show ? Constants::HighlightedBuildingZ : defaultPos.z});
    if (show) ShowArrowContainer(false);
    // When the highlighting ends, the object stops taking taps, so that a double tap doesn't hit it twice.
    SetInteractable(show);
    ScrollView().SetTakesDrags(!show);
}

Rect TownTapTarget::ScreenRect() const { return SceneDrawing::ScreenRect(*boxCollider); }

void TownTapTarget::OnPointerClick(PointerEvent& event) {
    if (!IsSimpleClick(event)) return;
    if (IsHighlighted()) onHighlightedClick();
    else onClick();
}
void TownTapTarget::OnDrag(PointerEvent& event) {
    if (!IsHighlighted()) BaseTownEventPropagator::OnDrag(event);
}

void TownBuildingObject::SetState(BuildingState state, std::function<void()> onComplete) {
    const int variant = static_cast<int>(state);
    if (EnumName(state).empty() || variant >= static_cast<int>(selector->templates.size()))
        throw InvalidOperationError(fmt::format("Unknown building state: {}", variant));
    const bool wakes = state == BuildingState::broken && selector->CurrentTemplateIdx() == static_cast<int>(BuildingState::locked);
    selector->LoadTemplate(variant, Addrs::Loader(*this), [this, wakes, onComplete = std::move(onComplete)](auto&) {
        if (wakes) ShakeOffDust();
        if (onComplete) onComplete();
    });
}

// Shows dust falling off the house: after each restoration step except the last one, and when the house becomes restorable.
void TownBuildingObject::ShakeOffDust() {
    selector->object->Need<Animator>().Play("better");
    TryToOpen([&] { Templates::Create<TownUnlockEffects>(TownUnlockEffects::better).PlayAndDestroy(GetUnlockAnimPos()); });
}

void TownBuildingObject::Highlight(bool show) {
    TownTapTarget::Highlight(show);
    auto* variant = targetContainer->GetInChildren<TownBuildingAvailable>(true);
    if (variant && variant->external) variant->external->SetActive(!show);
}

// During the animation the house is in front of the town, between the light behind it and the sparks in front of it. The times match the
// animation "house-whole".
void TownBuildingObject::AnimateRestoration(bool isWhole, std::function<void()> onComplete) {
    static constexpr float changes = 0.35f, wholeTime = 1.8f, betterTime = 0.6f; // seconds
    transform->SetLocalPosition({Vec2(defaultPos), Constants::HighlightedBuildingZ});
    if (isWhole) {
        selector->object->Need<Animator>().Play("whole");
        TryToOpen([&] {
            Templates::Create<TownUnlockEffects>().AnimateRestoreBuilding(GetUnlockAnimPos(), -selector->transform->LocalPosition().y);
        });
        Invoke(changes, [this] { SetState(BuildingState::available, {}); });
    } else {
        ShakeOffDust();
    }
    Invoke(isWhole ? wholeTime : betterTime, [this, onComplete = std::move(onComplete)] {
        transform->SetLocalPosition(defaultPos);
        onComplete();
    });
}

// ---- regions

void TownBridge::Restored(bool restored) { selector->LoadTemplate(restored, Addrs::Loader(*this)); }

// Repairs the bridge: the whole bridge replaces the broken one, while the dust of the planks that fly in hides the change.
void TownBridge::Close() {
    Invoke(0.55f, [this] {
        Restored(true);
        selector->transform->SetLocalScale({1, 0.8f, 1});
        Tweens::Scale(selector->transform, 1, 0.4f).SetEase(Ease::OutBack);
    });
}

void TownRegion::BridgeState(bool restored, bool particles) {
    if (!bridge) return;
    bridge->EnableParticles(particles);
    if (particles) bridge->Close();
    else bridge->Restored(restored);
}

void TownRegion::LightLamps(bool on) {
    if (!lamps) return;
    for (auto* lamp : lamps->GetAllInChildren<LampLight>(true)) lamp->Light(on);
}

void LampLight::Light(bool on) {
    isOn = on;
    for (auto& animator : animators) animator->SetBool("Include", on);
}
void LampLight::OnPointerClick(PointerEvent& event) {
    if (IsSimpleClick(event)) Light(!isOn);
}
