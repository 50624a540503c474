#pragma once
#include <map>
#include <set>
#include <string>

struct CampaignLevel;

// Data about the campaign's levels for the check of live events.
class LevelsForEvents {
public:
    static const LevelsForEvents& Get();
    double ShareWithout(int color) const;      // share of the levels without this colour, a BraceletTarget
    std::string WhyNotForAll(int level) const; // why this can't be a level of the day; empty: all players can play it

private:
    LevelsForEvents();
    struct Level {
        bool hasLesson = false;
        std::set<std::string> things; // names of its goals, and of everything that is on the board or falls onto it
        std::set<int> colors;
    };
    static Level Look(const CampaignLevel& level);
    static constexpr int lastLesson = 30; // all players know what appears up to this level
    std::map<int, Level> levels;
    std::set<std::string> taught;
};
