#include "tools/calendar/LevelsForEvents.h"
#include "engine/files/Resources.h"
#include "match3/levelfiles/AppLevels.h"
#include "match3/levelfiles/LevelText.h"

const LevelsForEvents& LevelsForEvents::Get() {
    static const LevelsForEvents campaign;
    return campaign;
}
LevelsForEvents::LevelsForEvents() {
    for (int number = 1;; ++number) {
        const std::string file = AppLevels::TextFile(number);
        const auto text = Resources::LoadText(file);
        if (!text) break;
        Level& level = levels[number] = Look(LevelText::Parse(*text, file));
        if (number <= lastLesson) taught.merge(std::set(level.things));
    }
}

static std::set<std::string> ThingsAt(const LevelStructure& record, int x, int y) {
    std::set<std::string> things;
    if (auto* piece = record.GetChipType(x, y); piece && !EnumValue<ChipColor>(piece->Type)) things.insert(piece->Type);
    for (auto& layer : record.GetModifiers(x, y)) things.insert(EnumName(layer.Type));
    const std::pair<bool, const char*> grounds[] = {
        {record.GetTunerTile(x, y) > 0, "turf"},
        {record.GetTunerWater(x, y), "water"},
        {record.GetTunerIvy(x, y) > 0, "ivy"},
        {record.HasJam(x, y), "jam"},
        {record.HasBonusPlus(x, y), "a plus cell"},
        {record.HasBonusMinus(x, y), "a minus cell"},
        {record.GetWallInfo(x, y).has_value(), "a wall"},
        {record.GetUndertileObjectData(x, y).has_value(), "gold"},
        {record.GetTunerFoxRoad(x, y) != FoxDirectionType::NONE, "a fox road"},
    };
    for (auto& [isThere, name] : grounds)
        if (isThere) things.insert(name);
    return things;
}

LevelsForEvents::Level LevelsForEvents::Look(const CampaignLevel& level) {
    const LevelStructure& record = level.record;
    Level look{.hasLesson = !level.lesson.empty()};
    auto addPiece = [&](const std::string& type) {
        if (auto color = EnumValue<ChipColor>(type)) look.colors.insert(static_cast<int>(*color) + 1);
        else look.things.insert(type);
    };
    for (auto& balance : record.ChipTypeSpawnBalance) addPiece(balance.Id);
    for (auto& balance : record.ChipModifierSpawnBalance) look.things.insert(EnumName(balance.Id));
    for (auto& goal : record.LevelTasksData) look.things.insert("goal " + EnumName(goal.Type));
    if (record.Teleports && !record.Teleports->empty()) look.things.insert("a teleport");
    if (record.IsChargingMechanismExists()) look.things.insert("a charging mechanism");
    for (int x = 0; x < record.GetWidth(); ++x)
        for (int y = 0; y < record.GetHeight(); ++y) look.things.merge(ThingsAt(record, x, y));
    return look;
}

double LevelsForEvents::ShareWithout(int color) const {
    const auto without = std::ranges::count_if(levels, [=](auto& level) { return !level.second.colors.contains(color); });
    return levels.empty() ? 0 : static_cast<double>(without) / static_cast<double>(levels.size());
}
std::string LevelsForEvents::WhyNotForAll(int number) const {
    const auto level = levels.find(number);
    if (level == levels.end()) return "doesn't exist";
    if (level->second.hasLesson) return "has a tutorial lesson";
    for (auto& thing : level->second.things)
        if (!taught.contains(thing)) return "has something that not every player has learnt: " + thing;
    return {};
}
