#pragma once
#include <map>
#include <source_location>
#include "tests/FixedBoards.h"
#include "tests/GameSession.h"
#include "tests/PatientWeb.h"
#include "tests/ScriptedPlayer.h"

struct GameSettings;

// What a player has at the start screen. Nothing given: somebody who sees the game for the first time.
struct Beginning {
    int level = 1;                                      // the next one to be won
    std::string jump;                                   // or a place in the towns' story; see JumpPoints.h
    std::optional<int> coins, lives;
    std::map<ItemId, int> items;
};
void BeginAnew(ScriptedPlayer& player, const Beginning& begins);           // somebody else comes, in the midst of a way

// A scripted way through a feature, in one file of its own: tests/scenarios/shop.cpp is the way "shop". ./test plays it,
// ./run shot shop draws it, ./run kill shop 1000 ends the game in its midst. docs/ways.md shows how to write one.
struct WayPlan {
    Beginning begins;
    std::optional<int> editor;                          // it begins in the level editor, at this level; 0: a new one
    std::string store;                                  // "scripted", "none" or a file; see content/store.json
    std::function<void(GameSettings&)> settings;        // what else is decided outside
    std::string ends;                                   // what `play` must answer: "5 paid, 5 received"; empty: anything
    std::function<std::string(ScriptedPlayer&)> play;

    // ---- for kills only, where the rest won't do
    std::function<void(ScriptedPlayer&)> playForKills;  // a shorter way to the deeds
    std::function<void(ScriptedPlayer&)> comeBack;      // what the player does at the next start; none: goes to the map
    std::function<std::string(ScriptedPlayer&)> look;   // what must be there, as text; none: the player's whole state
};

class Way {
public:
    explicit Way(WayPlan plan, std::source_location where = std::source_location::current());
    static const Way* Find(std::string_view name);      // null: there is none
    static std::string Names();                         // "shop, tour"

    const std::string name;                             // that of its file
    const WayPlan plan;
};

struct WayOptions {
    std::string server;                                 // address of all servers; empty: none
    std::string events;                                 // only the events file comes from there; empty: the calendar's
    std::string store, jump;                            // instead of its own; empty: none given
};
void UseSettings(const Way& way, const WayOptions& options = {});          // before the game starts

// One player on such a way: he stands at the start screen's first frame.
class WayRun {
public:
    WayRun(const Way& way, const std::string& folder, const WayOptions& options = {});
    // To its end. Answers the last line: "shop: 5 paid, 5 received, 0 errors logged".
    std::string Play();
    bool WentWell() const { return session.errors == 0 && (way.plan.ends.empty() || said == way.plan.ends); }

    const Way& way;
    const std::unique_ptr<PatientWeb> server;           // null: there is none
    const std::unique_ptr<FixedBoards> boards;          // the same
    GameSession session;
    ScriptedPlayer player;

private:
    void WaitForLastReport();
    std::string said;
};
