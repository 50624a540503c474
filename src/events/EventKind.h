#pragma once
#include <functional>
#include <string>
#include <vector>

class BundleEventCtl;
enum class EvtType;
struct ActiveEventMeta;
struct App;

// A kind of live event: how it comes onto a screen. The folder that owns it says so once, in its door:
//
//     SetEventKind(EvtType::bracelet, {.begin = [](BundleEventCtl& hub, const ActiveEventMeta& active) {
//         hub.left().CreateAndAddButton<BraceletEventBtn>().Init(hub.app(), active.meta);
//         return true;
//     }});
//
// An event whose type has no kind is never activated.
struct EventKind {
    // Puts a running event on a screen: its button, its popup. False: not now, ask again at the next announcement.
    std::function<bool(BundleEventCtl&, const ActiveEventMeta&)> begin;
    std::function<std::string(const App&)> refusal = {};        // why this player can't have the event, for the log; empty: they can
    bool severalAtOnce = false;
    bool onWinScreen = false;
    std::function<bool(const ActiveEventMeta&)> hasPrize = {};  // the player has won a prize; it can be taken after the event's end too
    std::string pictures = {};                                // the atlas group of its popups, read in advance once the button is there
};

void SetEventKind(EvtType type, EventKind kind);
const EventKind* FindEventKind(EvtType type);                   // null: nobody has set it
std::vector<EvtType> EventKinds();                              // in the order in which they were set first

// The event runs, or its prize waits: it needs its button and popup.
bool IsEventOnShow(const ActiveEventMeta& event);
bool HasEventEnded(const ActiveEventMeta& event);               // by its time; prizes may still wait
