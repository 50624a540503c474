#pragma once
#include "player/gamedata/BundleEventMeta.h"

class Player;

// An event that runs for the player. Made anew for each question: nobody keeps it.
struct ActiveEventMeta {
    const BundleEventMeta& meta;
    const EventState& state;
};

// The live events that there are. There is one list for the whole game: who reads the events file fills it, a test fills it
// with what it needs, and commands, screens and the board only ask.
struct LiveEvents {
    std::optional<std::vector<BundleEventMeta>> loaded;            // none: no file is read yet

    const BundleEventMeta* GetBundleEventMeta(int eventId) const;
    // Active: the player has its state, and it isn't finished.
    static bool IsActive(const BundleEventMeta& meta, const Player& player, DateTime now);
    std::vector<const BundleEventMeta*> GetActive(const Player& player, DateTime now) const;       // in the file's order
    const BundleEventMeta* GetFirstActive(EvtType type, const Player& player, DateTime now) const;
};
