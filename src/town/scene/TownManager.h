#pragma once
#include "engine/motion/Tween.h"
#include "town/scene/TownViews.h"
#include "ui/App.h"
#include "ui/tasks/SimpleUITask.h"

// One town's map: its regions, houses and camera. Shows what the player has restored, tells which house was tapped, and moves
// the camera as tasks of the town's screen.
class TownManager : public Component {
public:
    int townId = TownInfos::firstTownId;
    Ref<SceneObject> sunlight;
    Ref<DragZoom2dCamera> scrollView;
    std::vector<Ref<TownRegion>> regions;               // their ids count from 0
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

    // ---- taps and pointing
    int lastBuildingId = TownInfos::firstBuildingId;    // played or pointed at: the player rather goes on there than elsewhere
    void OnBuildingClick(int buildingId);
    void FocusAndClickOnFirstBrokenBuilding();
    void ArrowToWhereToGoOn(bool show);
    void SearchMaterial(ItemId materialId);
    void CameraAndArrowToBuilding(int buildingId);
    void ArrowToBuilding(int buildingId);
    std::optional<PlayerBuilding> GetBuildingToOpenPopupAfterWin(int playedBuildingId) const;

    // ---- tasks
    UITaskRef MaybeOpenRegionTask();                    // none: the player is where the map is open
    UITaskRef OpenRegionTask(int regionId);
    UITaskRef ShowFullTownTask(int buildingId, bool forComix);
    UITaskRef CameraToBuildingTask(int buildingId, bool instant, bool forComix);
    UITaskRef CameraToPointOfInterestTask(PointOfInterestId id, bool instant, bool forComix);
    UITaskRef AnimateBuildingRestoration(int buildingId, bool isWhole);             // whole: its last step is paid
    UITaskRef CameraToPosTask(Vec2 position, bool instant, bool forComix);

    void RenderAdmGui();                                // for developers: what of the map can be left out, to find what is slow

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
    std::optional<int> WhereToGoOn() const;             // nowhere: the town is finished
    bool Gives(int buildingId, const std::vector<ItemId>& need) const;
    void NumberBuildings();
    void ShowWhatWaits();
    Sequence BeginShow(bool isLong = true);             // the camera belongs to it until EndShow; a tap hurries a long one
    void EndShow();
    void SendLight(Vec2 to, float seconds);             // from where the player worked last
    void LookClosely(const TownBuildingObject& building);
    Tween CameraTo(Vec2 place, float size, float seconds);
    Tween SizeTo(float size, float seconds);
    Tween SunlightTo(float scale, float seconds);

    App* app = nullptr;
    bool isLongShow = false, isHurried = false;
    Vec2 shownOn;                                       // the screen's size
    Rect view;                                          // of the map, in the last frame
    std::map<int, Ref<TownBuildingObject>> buildings;
    std::vector<Ref<TownPointOfInterestObject>> pointOfInterests;
};
