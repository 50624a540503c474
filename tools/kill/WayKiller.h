#pragma once
#include "tests/helpers/Killer.h"
#include "tests/helpers/Way.h"

// Plays a scripted playthrough, and kills the game many times within each step that must happen completely or not at all.
class WayKiller {
public:
    WayKiller(const Way& way, std::string folder) : way(way), folder(std::move(folder)), killer(this->folder) {}
    bool HasSteps();      // plays everything once to count the steps
    bool Kill(int times); // returns false if something was lost or repeated
    // Starts the game from a folder, does what the player would do after a kill, and returns the state that it finds.
    static std::string LookInto(const Way& way, const std::string& folder, int64_t utcTicks);

private:
    void Play(WayRun& run) const;
    void KillWithin(const std::string& step, const std::function<void()>& act, int times);
    std::string StartAgain() const;

    const Way& way;
    const std::string folder;
    Killer killer;
    int steps = 0;
    // Whether the game's state is JSON. Only then can Kill notice that the player was given something twice.
    bool countsMore = false;
};
