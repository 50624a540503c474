#include "commands/core/CommandContext.h"
#include "player/state/Lists.h"

const BundleEventMeta* LiveEvents::GetBundleEventMeta(int eventId) const {
    const std::vector<BundleEventMeta>* all = GetLoaded();
    return all ? FindBy(*all, &BundleEventMeta::id, eventId) : nullptr;
}

bool LiveEvents::IsActive(const BundleEventMeta& meta, const Player& player, DateTime now) {
    const EventState* state = player.bundleEvents.GetOrNull(meta.id);
    return state && !meta.IsFinished(*state, now);
}

const BundleEventMeta* LiveEvents::GetFirstActive(EvtType type, const Player& player, DateTime now) const {
    if (const std::vector<BundleEventMeta>* all = GetLoaded()) {
        for (const BundleEventMeta& meta : *all) {
            if (meta.tpe == type && IsActive(meta, player, now)) {
                return &meta;
            }
        }
    }
    return nullptr;
}
