#pragma once
#include <functional>
#include <string>
#include <vector>

class BundleEventCtl;
enum class EvtType;
struct ActiveEventMeta;
struct App;

// A kind of live event: defines how such an event appears on a screen. The folder that owns the kind registers it once, in its Feature:
//
//     SetEventKind(EvtType::bracelet, {.begin = [](BundleEventCtl& hub, const ActiveEventMeta& active) {
//         hub.left().CreateAndAddButton<BraceletEventBtn>().Init(hub.app(), active.meta);
//         return true;
//     }});
//
// An event whose type has no kind is never activated.
struct EventKind {
    // Adds a running event to a screen: its button, its popup. Returns false if that isn't possible yet; then the call is
    // repeated a few seconds later.
    std::function<bool(BundleEventCtl&, const ActiveEventMeta&)> begin;
    std::function<std::string(const App&)> refusal = {}; // returns why this player can't get the event, for the log; empty if they can
    bool severalAtOnce = false;
    bool onWinScreen = false;
    std::function<bool(const ActiveEventMeta&)> hasPrize = {}; // whether a prize is waiting, even after the end
    std::string pictures = {};                                 // atlas group of the popups, loaded in advance once there is a button
};

void SetEventKind(EvtType type, EventKind kind);
const EventKind* FindEventKind(EvtType type); // null: this type has no kind
// Returns all types that have a kind, in the order in which they were set.
std::vector<EvtType> EventKinds();

// Whether the event needs its button and popup: it is running, or its prize is waiting.
bool IsEventOnShow(const ActiveEventMeta& event);
bool HasEventEnded(const ActiveEventMeta& event); // true after its end, even if a prize is still waiting
