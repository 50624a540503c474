#include "town/scene/TownManager.h"
#include "commands/core/CommandsModule.h"
#include "commands/families/TownCommands.h"
#include "engine/Clock.h"
#include "engine/draw/Atlas.h"
#include "engine/draw/Screen.h"
#include "engine/motion/Particles.h"
#include "engine/scene/World.h"
#include "engine/ui/Pointer.h"
#include "foundation/CollectionUtils.h"
#include "player/rewards/MaterialRewards.h"
#include "player/state/Player.h"
#include "town/scene/TownUnlockEffects.h"
#include "ui/helpers/SceneHelpers.h"
#include "ui/screens/TweenKeeper.h"
#include "ui/sound/Sounds.h"

static constexpr Vec2 housePosShiftForComix{0, -2};    // leaves room for the speaker below the house
static constexpr float regionSize = 10, townSize = 18; // camera sizes that show a region, and the whole town
static constexpr float houseSize = 5.5f;               // camera size for a close-up of a house that has just been completed
static constexpr float halfHouse = 3;

// ---- set-up

void TownManager::OnCreated() {
    for (auto& town : TownInfos::All()) // only one town's textures stay on the GPU
        if (town.id != townId) Atlas::Unload(fmt::format("town-{}", town.id));
    NumberBuildings();
    for (auto* point : World::FindAll<TownPointOfInterestObject>()) {
        pointOfInterests.push_back(point);
        point->onClick.Add(this, [this, point] { onPointOfInterestClick(*point); });
    }
}

void TownManager::NumberBuildings() {
    int next = TownInfos::GetOrFail(townId).firstBuildingId, regionId = 0;
    for (auto& region : regions) {
        if (region->id != regionId++) throw InvalidOperationError("Inconsistent region order");
        if (region->buildings.empty()) throw InvalidOperationError("No buildings");
        for (auto& building : region->buildings) {
            if (building->id != next)
                throw InvalidOperationError(fmt::format("Buildings not in order. {} must have id {}", building->object->Path(), next));
            building->regionId = region->id;
            building->onClick.Add(this, [this, next] { OnBuildingClick(next); });
            buildings[next++] = building;
        }
    }
}

void TownManager::Init(App& newApp) {
    app = &newApp;
    markedId.reset();
    scrollView->Initialize();
    for (auto& [id, building] : buildings) {
        building->meta = app->model->buildings.GetMetaById(id);
        if (!building->meta) throw NullReferenceError(fmt::format("No building meta for {}", id));
    }
}
void TownManager::InitAppAndUpdateBuildingStates(App& newApp, std::function<void()> onComplete) {
    app = &newApp;
    UpdateBuildingStates(std::move(onComplete));
}
void TownManager::UpdateBuildingStates(std::function<void()> onComplete) {
    auto open = std::make_shared<size_t>(buildings.size());
    for (auto& [id, building] : buildings)
        building->SetState(player().buildings.GetState(id), [open, onComplete] {
            if (--*open == 0 && onComplete) onComplete();
        });
}
void TownManager::InitBuildingsAndRegions(std::function<void()> onComplete) {
    UpdateBuildingStates(std::move(onComplete));
    for (auto& region : regions) {
        const bool isOpen = player().towns.ActiveTown().regionId >= region->id;
        if (region->id != 0) region->BridgeState(isOpen, false);
        region->LightLamps(isOpen);
    }
}
void TownManager::SetInteractable(bool interactable) {
    for (auto& [id, building] : buildings) building->SetInteractable(interactable);
    for (auto& point : pointOfInterests) point->SetInteractable(interactable);
}

// Keeps the sun in the window's corner. When the window's shape has changed, a highlighted or marked house is moved back into view.
void TownManager::OnLateUpdate() {
    if (std::exchange(shownOn, Screen::Size()) != Screen::Size()) PanToMarkedHouse();
    view = CameraExtensions::OrthographicBounds(*scrollView->camera);
    sunlight->transform->SetLocalPosition({view.Size() / 2, sunlight->transform->LocalPosition().z});
}

bool TownManager::IsInView(const TownBuildingObject& house) const {
    const Rect visible = CameraExtensions::OrthographicBounds(*scrollView->camera);
    const Vec2 place = house.transform->Position() - visible.Center();
    constexpr float arrowOrButtons = 2.5f; // the height of the arrow above the house, and of the buttons at the lower edge
    return std::abs(place.x) < visible.width / 2 - halfHouse && std::abs(place.y) < visible.height / 2 - halfHouse - arrowOrButtons;
}
void TownManager::PanToMarkedHouse() {
    auto show = [this](const TownTapTarget& target) {
        const Vec2 house = target.transform->Position(), place = house + (target.IsHighlighted() ? housePosShiftForComix : Vec2());
        // A house with an arrow is moved back into view only if it was visible before the window changed. Otherwise the player
        // had moved the map away from it.
        const bool isPointedAt = target.arrowContainer->IsActive() && view.Contains(house);
        if (target.IsHighlighted() || isPointedAt) scrollView->PanTo(place.x, place.y, {}, true);
    };
    for (auto& [id, building] : buildings) show(*building);
    for (auto& point : pointOfInterests) show(*point);
}

TownBuildingObject& TownManager::GetBuildingOrFail(int id) const {
    const auto found = buildings.find(id);
    if (found == buildings.end()) throw OutOfRangeError(fmt::format("Town {} has no building {}", townId, id));
    return *found->second;
}
TownRegion& TownManager::GetRegionOrFail(int regionId) const {
    if (regionId < 0 || regionId >= static_cast<int>(regions.size()))
        throw OutOfRangeError(fmt::format("Town {} has no region {}", townId, regionId));
    return *regions[static_cast<size_t>(regionId)];
}
TownPointOfInterestObject* TownManager::GetPointOfInterestObj(PointOfInterestId id) const {
    for (auto& point : pointOfInterests)
        if (point->id == id) return point.get();
    return nullptr;
}

// ---- taps and arrows

void TownManager::OnBuildingClick(int buildingId) {
    const PlayerBuilding building = player().buildings.GetById(buildingId);
    switch (building.state) {
    case BuildingState::locked: return onLockedBuildingClick(building);
    case BuildingState::broken: return onBrokenBuildingClick(building);
    case BuildingState::available: return onAvailableBuildingClick(building);
    }
}

// Returns the house where the player continues: the broken one or, while materials for it are missing, one whose levels give them.
std::optional<int> TownManager::NextBuildingId() const {
    const PlayerBuilding* broken = player().buildings.GetFirstBroken(player().ActiveTownId());
    if (!broken) return std::nullopt;
    return GetBuildingToOpenPopupAfterWin(lastBuildingId).value_or(*broken).id;
}
void TownManager::ShowArrowToNextBuilding(bool show) {
    const std::optional<int> next = show ? NextBuildingId() : std::nullopt;
    for (auto& [id, building] : buildings) {
        building->ShowArrowContainer(id == next);
        // The camera follows the arrow to another house, but leaves the map where the player has dragged it if the arrow only returns.
        if (id == next && std::exchange(markedId, id) != id && !IsInView(*building)) CameraToBuildingTask(id, false, false)->StartTask();
    }
}

// The "Play" button opens the house marked by the arrow, no matter why the arrow is there. In a finished town, the button
// opens a random house, the same one until the next level is won.
void TownManager::FocusAndClickOnFirstBrokenBuilding() {
    const PlayerTown& town = player().towns.ActiveTown();
    const auto pointedAt = std::ranges::find_if(buildings, [](auto& one) { return one.second->arrowContainer->IsActive(); });
    std::optional<int> id = pointedAt != buildings.end() ? std::optional(pointedAt->first) : NextBuildingId();
    if (!id) id = town.randomBuildingIdAtTheEnd;
    if (!id) {
        const PlayerBuilding* randomBuilding = player().buildings.SelectRandomBuilding(town.id);
        if (!randomBuilding) throw NullReferenceError("randomBuilding != null");
        id = randomBuilding->id;
        app->commands->ExecuteOrFail(SetRandomBuildingCommand{id});
    }
    CameraToBuildingTask(*id, false, false)->StartTask();
    OnBuildingClick(*id);
}

void TownManager::SearchMaterial(ItemId materialId) {
    for (auto& meta : app->model->buildings.GetAllMetas())
        if (buildings.contains(meta.id) && Contains(meta.givesMaterials, materialId)) return CameraAndArrowToBuilding(meta.id);
}
void TownManager::CameraAndArrowToBuilding(int buildingId) {
    CameraToBuildingTask(buildingId, false, false)->StartTask();
    ArrowToBuilding(buildingId);
}
void TownManager::ArrowToBuilding(int buildingId) {
    markedId = lastBuildingId = buildingId;
    for (auto& [id, building] : buildings) building->ShowArrowContainer(id == buildingId);
}

// Returns the house where the player continues: the broken one if it can be restored now. While materials are missing, it is a
// house whose levels give one of them, preferably the house just played.
std::optional<PlayerBuilding> TownManager::GetBuildingToOpenPopupAfterWin(int playedBuildingId) const {
    const int town = player().towns.ActiveTown().id;
    const PlayerBuilding* broken = player().buildings.GetFirstBroken(town);
    if (!broken) return player().buildings.GetById(playedBuildingId);
    const std::vector<ItemId> need = MaterialRewards::Missing(app->model->buildings, player(), town);
    if (need.empty()) return *broken;
    auto isNeeded = [&](ItemId item) { return Contains(need, item); };
    if (Gives(playedBuildingId, need)) return player().buildings.GetById(playedBuildingId);
    const PlayerBuilding* gives = player().buildings.GetFirstAvailableGivesMaterial(app->model->buildings, town, isNeeded);
    return gives ? std::optional(*gives) : std::nullopt;
}

bool TownManager::Gives(int buildingId, const std::vector<ItemId>& need) const {
    const BuildingMeta* building = app->model->buildings.GetMetaById(buildingId);
    return building && std::ranges::any_of(building->givesMaterials, [&](ItemId item) { return Contains(need, item); });
}

// ---- regions

int TownManager::GetRegionIdFromBuildings() const {
    const int town = player().towns.ActiveTown().id;
    const PlayerBuilding* last = player().buildings.GetFirstBroken(town);
    if (!last) last = player().buildings.GetMaxAvailable(town);
    return last ? GetBuildingOrFail(last->id).regionId : 0;
}
UITaskRef TownManager::MaybeOpenRegionTask() {
    const int regionId = GetRegionIdFromBuildings();
    return regionId == player().towns.ActiveTown().regionId ? nullptr : OpenRegionTask(regionId);
}

// Returns where the light goes and the camera looks while a region opens: the region's middle. But a narrow window can't show a whole
// region, so there this place is close enough to the house that is repaired next.
Vec2 TownManager::MiddleOf(const TownRegion& region, float size) const {
    const Vec2 middle = region.areaCameraAnchor->transform->Position();
    const PlayerBuilding* next = player().buildings.GetFirstBroken(townId);
    const TownBuildingObject* house = next ? &GetBuildingOrFail(next->id) : nullptr;
    if (!house || house->regionId != region.id) return middle;
    const float x = house->transform->Position().x, room = std::max(0.0f, size * Screen::Size().x / Screen::Size().y - halfHouse);
    return {std::clamp(middle.x, x - room, x + room), middle.y};
}

// The camera follows a light to the new region, and the bridge is repaired. The region counts as open only when the camera is back.
UITaskRef TownManager::OpenRegionTask(int regionId) {
    return SimpleUITask::New([this, regionId](SimpleUITask::Finished finished) {
        TownRegion& region = GetRegionOrFail(regionId);
        const float scale = sunlight->transform->LocalScale().x, size = std::max(regionSize, scrollView->RestSize());
        const Vec2 middle = MiddleOf(region, size);
        Sequence show = BeginCutscene();
        show.Append(CameraTo(middle, scrollView->RestSize(), 2));
        show.Append(SizeTo(size, 2)).Join(SunlightTo(2 * scale, 2)).AppendCallback([&region] {
            region.BridgeState(true, true);
            region.LightLamps(true);
        });
        TryToOpen([&] { SendLight(middle, 3); });
        show.InsertCallback(3, [middle] {
            TryToOpen([&] { Templates::Create<TownUnlockEffects>().AnimateDisenchantRegion(middle); });
            Sounds::PlayZqDisenchantHouse();
        });
        show.AppendInterval(2);
        show.Append(SizeTo(scrollView->RestSize(), 2)).Join(SunlightTo(scale, 2));
        show.AppendCallback([this, &region, finished] {
            EndCutscene();
            if (region.id != 0) region.BridgeState(true, false);
            app->commands->ExecuteOrFail(DisenchantRegionCommand{region.id});
            finished();
        });
    });
}

UITaskRef TownManager::ShowFullTownTask(int buildingId, bool forComix) {
    return SimpleUITask::New([this, buildingId, forComix](SimpleUITask::Finished finished) {
        const Vec2 target = Vec2(GetBuildingOrFail(buildingId).transform->Position()) + (forComix ? housePosShiftForComix : Vec2());
        const float scale = sunlight->transform->LocalScale().x;
        Sequence show = BeginCutscene();
        show.Append(CameraTo(scrollView->transform->Position(), townSize, 2)).Join(SizeTo(townSize, 2)).Join(SunlightTo(2 * scale, 2));
        show.AppendInterval(1);
        show.Append(CameraTo(target, scrollView->RestSize(), 1)).Join(SizeTo(scrollView->RestSize(), 1)).Join(SunlightTo(scale, 1));
        show.AppendCallback([this, finished] {
            EndCutscene();
            finished();
        });
    });
}

void TownManager::SendLight(Vec2 to, float seconds) {
    const PlayerBuilding* last = player().buildings.GetMaxAvailable(townId);
    const Vec2 from = last ? Vec2(GetBuildingOrFail(last->id).transform->Position()) : to - Vec2{6, 0};
    SceneObject& light = SceneObject::New("light", transform);
    auto above = [](Vec2 place) { return Vec3{place, Constants::HighlightedBuildingAnimZ}; };
    light.transform->SetPosition(above(from));
    light.Add<Particles>().effect = "town-light";
    light.Get<Particles>()->Play();
    // The light flies ahead of the camera, and then once around the place.
    Tweens::Path(light.transform, {above(to + Vec2{-2.5f, 2}), above(to + Vec2{0.5f, 3.2f}), above(to + Vec2{2.6f, 1.4f}), above(to)},
                 seconds)
        .SetEase(Ease::InOutSine)
        .OnComplete([light = Ref(light)] {
            light->Get<Particles>()->Stop();
            light->Destroy(1);
        });
}

Sequence TownManager::BeginCutscene(bool isLong) {
    isLongCutscene = isLong;
    scrollView->SetTakesDrags(false);
    return TweenKeeper::Sequence(*object);
}
void TownManager::EndCutscene() {
    isLongCutscene = false;
    scrollView->SetTakesDrags(true);
    if (std::exchange(isHurried, false)) Clock::SetTimeScale(1);
}
void TownManager::OnDisabled() {
    if (isHurried) EndCutscene();
}
void TownManager::OnUpdate() {
    if (!isLongCutscene || isHurried || !Pointer::WentDown() || Clock::TimeScale() != 1) return;
    isHurried = true;
    Clock::SetTimeScale(4);
}

// Moves the camera towards this place, as near as its limits allow. The target is limited here, so that the animation doesn't stop early
// at the map's edge.
Tween TownManager::CameraTo(Vec2 place, float size, float seconds) {
    Transform* camera = scrollView->camera->transform;
    return Tweens::Move(
        camera, {scrollView->Restricted(place, scrollView->softBorderWidth, std::min(size, scrollView->LargestSize())), camera->WorldZ()},
        seconds);
}
// Changes the camera's size. Limits it to the size of the map, but never below the size at rest. In a window that is too wide for
// that size, DragZoom2dCamera reduces the size itself, and restores it when the window is narrower again.
Tween TownManager::SizeTo(float size, float seconds) {
    return Tweens::Float(
        scrollView->camera.get(), [camera = scrollView->camera] { return camera->orthographicSize; },
        [camera = scrollView->camera](float value) { camera->orthographicSize = value; },
        std::min(size, std::max(scrollView->RestSize(), scrollView->LargestSize())), seconds);
}
Tween TownManager::SunlightTo(float scale, float seconds) { return Tweens::Scale(sunlight->transform, scale, seconds); }

UITaskRef TownManager::AnimateBuildingRestoration(int buildingId, bool isWhole) {
    return SimpleUITask::New([this, buildingId, isWhole](SimpleUITask::Finished finished) {
        TownBuildingObject& building = GetBuildingOrFail(buildingId);
        building.AnimateRestoration(isWhole, std::move(finished));
        if (isWhole) LookClosely(building);
        Sounds::PlayZqDisenchantHouse();
    });
}

// Zooms in on a completed house, jolts the camera, and zooms out again before a comic talks about the house.
void TownManager::LookClosely(const TownBuildingObject& building) {
    Transform* camera = scrollView->camera->transform;
    const Vec2 place = building.transform->Position(), from = camera->Position();
    const float scale = sunlight->transform->LocalScale().x, jolt = 0.12f;
    Sequence show = BeginCutscene(false);
    show.Append(CameraTo(place, houseSize, 0.45f))
        .Join(SizeTo(houseSize, 0.45f))
        .Join(SunlightTo(scale * houseSize / scrollView->RestSize(), 0.45f));
    show.AppendInterval(0.15f);
    show.Append(Tweens::Float(
                    camera, [] { return 0.0f; },
                    [camera, at = 0.0f](float down) mutable {
                        camera->SetPosition(camera->Position() + Vec3{0, at - down, 0});
                        at = down;
                    },
                    jolt, 0.05f)
                    .SetLoops(2, true));
    show.AppendInterval(0.35f);
    show.Append(CameraTo(from, scrollView->RestSize(), 0.6f)).Join(SizeTo(scrollView->RestSize(), 0.6f)).Join(SunlightTo(scale, 0.6f));
    show.AppendCallback([this] { EndCutscene(); });
}

// ---- the camera

UITaskRef TownManager::CameraToPosTask(Vec2 position, bool instant, bool forComix) {
    return SimpleUITask::New([this, position, instant, forComix](SimpleUITask::Finished finished) {
        const Vec2 target = position + (forComix ? housePosShiftForComix : Vec2());
        scrollView->PanTo(target.x, target.y, std::move(finished), instant);
    });
}
UITaskRef TownManager::CameraToBuildingTask(int buildingId, bool instant, bool forComix) {
    return CameraToPosTask(GetBuildingOrFail(buildingId).transform->Position(), instant, forComix);
}
UITaskRef TownManager::CameraToPointOfInterestTask(PointOfInterestId id, bool instant, bool forComix) {
    const TownPointOfInterestObject* point = GetPointOfInterestObj(id);
    return point ? CameraToPosTask(point->transform->Position(), instant, forComix) : nullptr;
}
