#include "player/gamedata/LiveEvents.h"
#include "player/state/Lists.h"
#include "player/state/Player.h"

const BundleEventMeta* LiveEvents::GetBundleEventMeta(int eventId) const {
    return loaded ? FindBy(*loaded, &BundleEventMeta::id, eventId) : nullptr;
}

bool LiveEvents::IsActive(const BundleEventMeta& meta, const Player& player, DateTime now) {
    const EventState* state = player.bundleEvents.GetOrNull(meta.id);
    return state && meta.HasBegun(*state, now) && !meta.IsFinished(*state, now);
}

std::vector<const BundleEventMeta*> LiveEvents::GetActive(const Player& player, DateTime now) const {
    std::vector<const BundleEventMeta*> active;
    if (loaded) {
        for (const BundleEventMeta& meta : *loaded)
            if (IsActive(meta, player, now)) active.push_back(&meta);
    }
    return active;
}

const BundleEventMeta* LiveEvents::GetFirstActive(EvtType type, const Player& player, DateTime now) const {
    const std::vector<const BundleEventMeta*> active = GetActive(player, now);
    auto first = std::ranges::find(active, type, &BundleEventMeta::tpe);
    return first == active.end() ? nullptr : *first;
}
