#include "events/core/EventKind.h"
#include "foundation/time/ServerTime.h"
#include "player/gamedata/LiveEvents.h"
#include "player/state/EventStates.h"

static std::vector<std::pair<EvtType, EventKind>> kinds;

void SetEventKind(EvtType type, EventKind kind) {
    const auto there = std::ranges::find(kinds, type, &std::pair<EvtType, EventKind>::first);
    if (there == kinds.end()) kinds.emplace_back(type, std::move(kind));
    else there->second = std::move(kind);
}
const EventKind* FindEventKind(EvtType type) {
    const auto there = std::ranges::find(kinds, type, &std::pair<EvtType, EventKind>::first);
    return there == kinds.end() ? nullptr : &there->second;
}
std::vector<EvtType> EventKinds() {
    std::vector<EvtType> types;
    for (auto& [type, kind] : kinds) types.push_back(type);
    return types;
}

bool IsEventOnShow(const ActiveEventMeta& event) {
    const DateTime now = ServerTime::GetUtcNow();
    if (event.meta.HasBegun(event.state, now) && !event.meta.IsFinished(event.state, now)) return true;
    const EventKind* kind = FindEventKind(event.meta.tpe);
    return !event.state.finished && kind && kind->hasPrize && kind->hasPrize(event);
}
bool HasEventEnded(const ActiveEventMeta& event) { return ServerTime::GetUtcNow() > event.meta.GetFinishTime(event.state); }
