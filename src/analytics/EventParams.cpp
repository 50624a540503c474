#include "analytics/EventParams.h"
#include "commands/core/CommandContext.h"
#include "engine/Device.h"
#include "engine/Machine.h"
#include "engine/draw/Screen.h"
#include "foundation/EvtType.h"
#include "match3/board/GameCore.h"
#include "player/state/Player.h"
#include "ui/App.h"

bool EventParams::HasPlayer() const { return app && app->playerProxy.HasPlayer(); }

EventParams& EventParams::Set(const char* key, JsonValue value) {
    data[key] = std::move(value);
    return *this;
}
EventParams& EventParams::Set(const char* key, const OrderedMap<std::string, int>& counts) {
    JsonValue map = JsonValue::Object();
    for (auto& [name, count] : counts) map[name] = count;
    return Set(key, std::move(map));
}

EventParams& EventParams::FillLevelParams(const StartLevel& start) {
    const LevelStructure& level = *start.level;
    return Set("levelGroupId", level.GroupId)
        .Set("levelGroupName", level.GroupName ? JsonValue(*level.GroupName) : JsonValue())
        .Set("levelId", level.LevelId)
        .Set("levelNum", level.LevelId)
        .Set("levelVersion", level.Version)
        .Set("loopId", start.sagaLoop)
        .FillGameIdParam();
}
EventParams& EventParams::FillGameIdParam() {
    return Set("gameId", GameCore::IsMatch3() ? JsonValue(GameCore::Instance().GameStatistics.gameId) : JsonValue());
}
EventParams& EventParams::FillLevelAndGameParams() {
    return GameCore::IsMatch3() ? FillLevelParams(GameCore::Instance().Started()) : FillGameIdParam();
}
EventParams& EventParams::FillTownParams() { return Set("townId", HasPlayer() ? JsonValue(app->player().ActiveTownId()) : JsonValue()); }

EventParams& EventParams::FillContextAndGameParams() {
    if (GameCore::IsMatch3()) Set("contextType", "match3").Set("contextId", GameCore::Instance().LevelStructure.GroupId);
    else Set("contextType", "town").Set("contextId", "campaign");
    return FillTownParams().FillGameIdParam();
}

EventParams& EventParams::FillActiveLiveOpsParams() {
    JsonValue ids = JsonValue::Array(), types = JsonValue::Array();
    if (HasPlayer() && app->game) {
        const DateTime now = app->game->clock.UtcNow();
        for (const BundleEventMeta* meta : app->game->events.GetActive(app->player(), now)) {
            const EventState& state = app->player().bundleEvents.Get(meta->id);
            if (!state.GetStarted(*meta) || meta->IsCollectRewardState(state, now)) continue;
            ids.Items().emplace_back(std::to_string(meta->id));
            types.Items().emplace_back(EnumName(meta->tpe));
        }
    }
    return Set("liveOpsIds", std::move(ids)).Set("liveOpsTypes", std::move(types));
}

EventParams& EventParams::FillInventory() {
    JsonValue items = JsonValue::Object();
    for (const char* name : {"coin", "bomb", "rocket", "rainbow", "hammer", "pick", "hand"})
        items[name] = HasPlayer() ? app->player().items.GetItemCount(name) : 0;
    return Set("inventory", std::move(items));
}

EventParams& EventParams::FillObjectivesLeft() {
    OrderedMap<std::string, int> left;
    if (GameCore::IsMatch3())
        for (const LevelGoal& goal : GameCore::Instance().LevelTasksProgress.Tasks)
            if (!goal.IsComplete()) left[EnumName(goal.Type)] += goal.CurrentAmount;
    return Set("objectivesLeft", left);
}
EventParams& EventParams::FillHelp() {
    const int paid = GameCore::IsMatch3() ? GameCore::Instance().TurnsManager.paidContinuations : 0;
    Set("helpUsed", paid > 0);
    return paid > 0 ? Set("payedMovements", paid) : *this;
}

// The device's name is sent as "", because it often contains its owner's name. The GPU's ids and memory size are sent as 0,
// because the game doesn't know them.
EventParams& EventParams::FillSysInfo(const Machine& machine) {
    const bool isHeld = Device::orientation != Device::Orientation::Undefined;
    const Vec2 size = Screen::DeviceSize();
    const auto width = static_cast<int>(size.x), height = static_cast<int>(size.y);
    // clang-format off
    return Set("deviceModel", machine.model).Set("deviceName", "").Set("deviceType", isHeld ? "Handheld" : "Desktop")
        .Set("deviceUniqueIdentifier", Device::UniqueId())
        .Set("graphicsDeviceID", 0).Set("graphicsDeviceName", machine.card).Set("graphicsDeviceType", machine.cardLibrary)
        .Set("graphicsDeviceVendor", machine.cardVendor).Set("graphicsDeviceVendorID", 0).Set("graphicsDeviceVersion", machine.cardVersion)
        .Set("graphicsMemorySize", 0).Set("operatingSystem", machine.system).Set("operatingSystemFamily", machine.systemFamily)
        .Set("processorCount", machine.processors).Set("processorFrequency", machine.megahertz)
        .Set("processorType", machine.processor).Set("systemMemorySize", machine.megabytes)
        .Set("currentResolution", fmt::format("{} x {} @ {}Hz", width, height, Screen::RefreshRate())).Set("dpi", Screen::Dpi())
        .Set("height", height).Set("orientation", Screen::IsLandscape() ? "LandscapeLeft" : "Portrait").Set("width", width);
    // clang-format on
}
