#include <set>
#include <fmt/format.h>
#include "engine/files/Files.h"
#include "leveldrawing/LevelRules.h"
#include "tools/levels/Campaign.h"
#include "tools/levels/Rules.h"

// Finds levels that are too similar to an earlier one, and levels with a goal or obstacle that only a later lesson explains.

namespace {

// The level's goals and obstacles.
std::set<std::string> KindsOf(const LevelStructure& record) {
    std::set<std::string> kinds;
    for (auto& goal : record.LevelTasksData) kinds.insert("goal " + GoalName(goal));
    for (int x = 0; x < record.GetWidth(); ++x)
        for (int y = 0; y < record.GetHeight(); ++y) {
            if (auto* piece = record.GetChipType(x, y); piece && !EnumValue<ChipColor>(piece->Type))
                // Arrows in both directions count as the same kind.
                kinds.insert(piece->Type == "LINE_V" ? "LINE_H" : piece->Type);
            for (auto& layer : record.GetModifiers(x, y)) kinds.insert(EnumName(layer.Type));
            if (record.GetTunerTile(x, y)) kinds.insert("turf");
            if (record.HasJam(x, y)) kinds.insert("jam");
        }
    return kinds;
}

// The features by which players recognise a level.
struct Face {
    std::string motif;
    std::set<std::string> kinds;
    std::vector<std::vector<bool>> outline;
    std::set<std::string> goals;
};
Face FaceOf(const CampaignLevel& level) {
    const LevelStructure& record = level.record;
    Face face{level.motif, KindsOf(record)};
    for (int x = 0; x < record.GetWidth(); ++x) {
        auto& column = face.outline.emplace_back();
        for (int y = 0; y < record.GetHeight(); ++y) column.push_back(record.GetFieldValue(x, y));
    }
    for (auto& goal : record.LevelTasksData) face.goals.insert(EnumName(goal.Type));
    return face;
}
// Each level is compared with up to 39 earlier ones, so every file is read only once.
const Face& FaceBefore(int number) {
    static std::map<int, Face> known;
    auto face = known.find(number);
    return face != known.end() ? face->second : known[number] = FaceOf(Campaign::Read(number));
}

// For every goal and obstacle in a lesson: the first level whose lesson has it.
const std::map<std::string, int>& FirstLessons() {
    static const auto all = [] {
        std::map<std::string, int> first;
        for (int number = 1; number <= AppLevelsMeta::levelNum; ++number)
            if (Campaign::Has(number) && Files::ReadOrFail(Campaign::PathOf(number)).contains("\nlesson "))
                for (auto& kind : KindsOf(Campaign::Read(number).record)) first.try_emplace(kind, number);
        return first;
    }();
    return all;
}

}

std::vector<std::string> UntaughtIn(int number, const CampaignLevel& level) {
    std::vector<std::string> faults;
    for (auto& kind : KindsOf(level.record))
        if (auto lesson = FirstLessons().find(kind); lesson != FirstLessons().end() && lesson->second > number)
            faults.push_back(
                fmt::format("{}: {} comes before its lesson, which is level {}", Campaign::PathOf(number), kind, lesson->second));
    return faults;
}

std::vector<std::string> SamenessOf(int number, const CampaignLevel& level) {
    std::vector<std::string> faults;
    if (number < 8) return faults;
    const Face face = FaceOf(level);
    for (int before = std::max(8, number - 39); before < number; ++before) {
        if (!Campaign::Has(before)) continue;
        const Face& there = FaceBefore(before);
        if (!level.motif.empty() && there.motif == level.motif)
            faults.push_back(fmt::format("{}: its motif {} is also that of level {}; wait 40 levels before using it again",
                                         Campaign::PathOf(number), level.motif, before));
        if (number - before <= 3 && there.kinds == face.kinds)
            faults.push_back(
                fmt::format("{}: goals and blockers are the same as in level {}; change one of them", Campaign::PathOf(number), before));
        if (there.outline == face.outline && there.goals == face.goals)
            faults.push_back(
                fmt::format("{}: outline and goals are the same as in level {}; change one of them", Campaign::PathOf(number), before));
    }
    return faults;
}
