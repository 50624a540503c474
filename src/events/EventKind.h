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
    std::function<std::string(const App&)> refusal = {};        // why it isn't activated here, for the log; empty: it is
    bool severalAtOnce = false;
    bool onWinScreen = false;
    std::function<bool(const ActiveEventMeta&)> hasPrize = {};  // a won one waits, after the event's end too
    std::string pictures = {};                                  // the atlas group of its popups: read while only the button is there
};

void SetEventKind(EvtType type, EventKind kind);
const EventKind* FindEventKind(EvtType type);                   // null: nobody has set it
std::vector<EvtType> EventKinds();                              // in the order in which they were set first

// It runs, or its prize waits: a button and a popup are due.
bool IsEventOnShow(const ActiveEventMeta& event);
bool HasEventEnded(const ActiveEventMeta& event);               // by its time: after the prizes that wait there is nothing more in it
