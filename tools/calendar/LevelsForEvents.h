#pragma once
#include <map>
#include <set>
#include <string>

struct CampaignLevel;

// What a planner must know of the levels.
class LevelsForEvents {
public:
    static const LevelsForEvents& Get();
    double ShareWithout(int color) const;               // a BraceletTarget: how many of the levels lack it
    std::string WhyNotForAll(int level) const;          // as a level of the day; empty: everybody can play it

private:
    LevelsForEvents();
    struct Level {
        bool hasLesson = false;
        std::set<std::string> things;                   // what stands on the board, or falls in
        std::set<int> colors;
    };
    static Level Look(const CampaignLevel& level);
    static constexpr int lastLesson = 30;               // all that levels show up to this one is known to everybody
    std::map<int, Level> levels;
    std::set<std::string> taught;
};
