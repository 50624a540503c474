#pragma once
#include "player/gamedata/BundleEventMeta.h"

class Player;

// An event that is running for the player. It only holds references, so create it where it is needed and don't store it.
struct ActiveEventMeta {
    const BundleEventMeta& meta;
    const EventState& state;
};

// All live events. There is one list for the whole game: the code that reads the events file fills it, tests fill it with what
// they need, and commands, screens and the board only read it.
struct LiveEvents {
    std::optional<std::vector<BundleEventMeta>> loaded; // none until an events file is read

    const BundleEventMeta* GetBundleEventMeta(int eventId) const;
    // An event is active if the player has a state for it, and if it has begun and isn't finished.
    static bool IsActive(const BundleEventMeta& meta, const Player& player, DateTime now);
    std::vector<const BundleEventMeta*> GetActive(const Player& player, DateTime now) const; // in the file's order
    const BundleEventMeta* GetFirstActive(EvtType type, const Player& player, DateTime now) const;
};
