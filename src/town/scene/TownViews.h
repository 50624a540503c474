#pragma once
#include "engine/Enums.h"
#include "engine/motion/Animator.h"
#include "player/state/Buildings.h"
#include "player/state/Constants.h"
#include "town/scene/AssetSelector.h"
#include "town/scene/DragZoom2dCamera.h"

struct BuildingMeta;

// Passes pointer events on to the map, so that a finger can drag the map from anywhere, even from a house.
class BaseTownEventPropagator : public EventSystemListener {
public:
    void OnPointerDown(PointerEvent& event) override { ScrollView().OnPointerDown(event); }
    void OnPointerUp(PointerEvent& event) override { ScrollView().OnPointerUp(event); }
    void OnDrag(PointerEvent& event) override { ScrollView().OnDrag(event); }

protected:
    DragZoom2dCamera& ScrollView(); // the open town's camera control

private:
    Ref<DragZoom2dCamera> scrollView;
};

// An object on the map that can be tapped, marked with an arrow, or highlighted. While it is highlighted, it is in front of everything
// else and is the only thing that takes taps.
class TownTapTarget : public BaseTownEventPropagator {
public:
    Ref<SceneObject> highlight, arrowContainer;
    Ref<SceneObject> targetContainer; // parent of the object's pictures
    FIELDS_ON(EventSystemListener, highlight, arrowContainer, targetContainer)
    Listeners<> onClick, onHighlightedClick;

    static constexpr int sortingOrderHighlightAdd = 100, sortingOrderHighlightAddHouse = 101;

    virtual void Highlight(bool show);
    bool IsHighlighted() const { return highlight->IsActive(); }
    void ShowArrowContainer(bool show) { arrowContainer->SetActive(show); }
    void SetInteractable(bool interactable) { boxCollider->SetEnabled(interactable); }
    Rect ScreenRect() const; // where the object's box collider is on the screen now

    void OnCreated() override;
    void OnPointerClick(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;

protected:
    Vec3 defaultPos;

private:
    static void ApplySortingOrder(const SceneObject& root, int sortingOrder, bool add);
    Ref<BoxCollider> boxCollider;
};

// Part of a house's template: the things around the house, which are hidden while the house is highlighted.
struct TownBuildingAvailable : Component {
    Optional<SceneObject> external;
    FIELDS(external)
};

class TownBuildingObject : public TownTapTarget {
public:
    int id = 0;
    Ref<AssetSelectorTemplate> selector; // one template for each of the house's three states
    FIELDS_ON(TownTapTarget, id, selector)
    int regionId = 0; // set by TownManager
    const BuildingMeta* meta = nullptr;

    void SetState(BuildingState state, std::function<void()> onComplete);
    void Highlight(bool show) override;
    Vec3 GetUnlockAnimPos() const { return {Vec2(defaultPos), Constants::HighlightedBuildingAnimZ}; }
    // isWhole: the last step is done, so the restored house appears. After earlier steps the house only shakes off dust.
    void AnimateRestoration(bool isWhole, std::function<void()> onComplete);

private:
    void ShakeOffDust();
};

enum class PointOfInterestId { train = 1 };
ENUM_NAMES(PointOfInterestId, train)

class TownPointOfInterestObject : public TownTapTarget {
public:
    PointOfInterestId id = PointOfInterestId::train;
    FIELDS_ON(TownTapTarget, id)
};

// The bridge into a region, broken until the region opens.
class TownBridge : public Component {
public:
    Ref<AssetSelectorTemplate> selector;
    Ref<SceneObject> particles;
    FIELDS(selector, particles)
    void Restored(bool restored);
    void Close(); // repairs the bridge with an animation
    void EnableParticles(bool enable) { particles->SetActive(enable); }
};

// A part of the town that opens as a whole. The ids of its buildings are consecutive, in the order of the list.
class TownRegion : public Component {
public:
    int id = 0;
    std::vector<Ref<TownBuildingObject>> buildings;
    Optional<TownBridge> bridge;
    Ref<SceneObject> areaCameraAnchor; // where the camera looks when the region opens
    Optional<SceneObject> decorCity, decorNature, lamps;
    FIELDS(id, buildings, bridge, areaCameraAnchor, decorCity, decorNature, lamps)
    void BridgeState(bool restored, bool particles);
    void LightLamps(bool on);
};

// A street lamp, lit where the town is open. A tap switches it off or on.
class LampLight : public BaseTownEventPropagator {
public:
    std::vector<Ref<Animator>> animators;
    FIELDS_ON(EventSystemListener, animators)
    void Light(bool on);
    void OnPointerClick(PointerEvent& event) override;

private:
    bool isOn = false;
};
