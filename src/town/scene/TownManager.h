#pragma once
#include "engine/motion/Tween.h"
#include "town/scene/TownViews.h"
#include "ui/App.h"
#include "ui/tasks/SimpleUITask.h"

// The map of one town: its regions, houses and camera. It shows what the player has restored, reports taps on houses, and provides camera
// movements as tasks for the town's screen.
class TownManager : public Component {
public:
    int townId = TownInfos::firstTownId;
    Ref<SceneObject> sunlight;
    Ref<DragZoom2dCamera> scrollView;
    std::vector<Ref<TownRegion>> regions; // sorted by id; the ids are 0, 1, 2 …
    FIELDS(townId, sunlight, scrollView, regions)

    using ForBuilding = Listeners<const PlayerBuilding&>;
    ForBuilding onLockedBuildingClick, onBrokenBuildingClick, onAvailableBuildingClick;
    Listeners<TownPointOfInterestObject&> onPointOfInterestClick;

    // ---- set-up
    void Init(App& newApp);
    void InitAppAndUpdateBuildingStates(App& newApp, std::function<void()> onComplete);
    void UpdateBuildingStates(std::function<void()> onComplete);
    void InitBuildingsAndRegions(std::function<void()> onComplete);
    void SetInteractable(bool interactable);

    // ---- taps and arrows
    // The house whose level was played last, or to which the arrow pointed since then. NextBuildingId prefers it.
    int lastBuildingId = TownInfos::firstBuildingId;
    void OnBuildingClick(int buildingId);
    void FocusAndClickOnFirstBrokenBuilding();
    void ShowArrowToNextBuilding(bool show);
    void SearchMaterial(ItemId materialId);
    void CameraAndArrowToBuilding(int buildingId);
    void ArrowToBuilding(int buildingId);
    std::optional<PlayerBuilding> GetBuildingToOpenPopupAfterWin(int playedBuildingId) const;

    // ---- tasks
    UITaskRef MaybeOpenRegionTask(); // null: the player's region is already open
    UITaskRef OpenRegionTask(int regionId);
    UITaskRef ShowFullTownTask(int buildingId, bool forComix);
    UITaskRef CameraToBuildingTask(int buildingId, bool instant, bool forComix);
    UITaskRef CameraToPointOfInterestTask(PointOfInterestId id, bool instant, bool forComix);
    UITaskRef AnimateBuildingRestoration(int buildingId, bool isWhole); // isWhole: this was the house's last step
    UITaskRef CameraToPosTask(Vec2 position, bool instant, bool forComix);

    void RenderAdmGui(); // developer controls that hide parts of the map, to find out which are slow

    int GetRegionIdFromBuildings() const;
    TownBuildingObject& GetBuildingOrFail(int id) const;
    TownRegion& GetRegionOrFail(int regionId) const;
    TownPointOfInterestObject* GetPointOfInterestObj(PointOfInterestId id) const;
    const std::map<int, Ref<TownBuildingObject>>& Buildings() const { return buildings; }

    void OnCreated() override;
    void OnUpdate() override;
    void OnLateUpdate() override;
    void OnDisabled() override;

private:
    const Player& player() const { return app->player(); }
    std::optional<int> NextBuildingId() const; // none: the town is finished
    bool Gives(int buildingId, const std::vector<ItemId>& need) const;
    void NumberBuildings();
    bool IsInView(const TownBuildingObject& house) const; // the whole house, with its arrow, above the buttons
    void PanToMarkedHouse();
    Sequence BeginCutscene(bool isLong = true); // takes over the camera until EndCutscene; a tap speeds up a long cutscene
    void EndCutscene();
    Vec2 MiddleOf(const TownRegion& region, float size) const;
    void SendLight(Vec2 to, float seconds); // sends a light to this place from the house that was restored last
    void LookClosely(const TownBuildingObject& building);
    Tween CameraTo(Vec2 place, float size, float seconds);
    Tween SizeTo(float size, float seconds);
    Tween SunlightTo(float scale, float seconds);

    App* app = nullptr;
    bool isLongCutscene = false, isHurried = false;
    Vec2 shownOn;                // the screen's size in the last frame
    Rect view;                   // the part of the map that was visible in the last frame
    std::optional<int> markedId; // the house to which the arrow pointed last
    std::map<int, Ref<TownBuildingObject>> buildings;
    std::vector<Ref<TownPointOfInterestObject>> pointOfInterests;
};
