#pragma once
#include "tests/Killer.h"
#include "tests/Way.h"

// Plays a way up to each deed that must happen whole or not at all, and ends the game there again and again.
class WayKiller {
public:
    WayKiller(const Way& way, std::string folder) : way(way), folder(std::move(folder)), killer(this->folder) {}
    bool HasDeeds();                                    // goes the whole way once
    bool Kill(int times);                               // false: something was lost or repeated
    // Starts the game from a folder, as the player does after a kill, and answers what is there.
    static std::string LookInto(const Way& way, const std::string& folder, int64_t utcTicks);

private:
    void Play(WayRun& run) const;
    void KillWithin(const std::string& deed, const std::function<void()>& act, int times);
    std::string StartAgain() const;

    const Way& way;
    const std::string folder;
    Killer killer;
    int deeds = 0;
    bool countsMore = false;                            // what must be there is JSON: some number can be too high
};
