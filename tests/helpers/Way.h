#pragma once
#include <map>
#include <source_location>
#include "tests/helpers/FixedBoards.h"
#include "tests/helpers/GameSession.h"
#include "tests/helpers/PatientWeb.h"
#include "tests/helpers/ScriptedPlayer.h"

struct GameSettings;

// The player's state at the start screen. By default, a player who opens the game for the first time.
struct Beginning {
    int level = 1;    // the next level to win
    std::string jump; // a place in the towns' story, used instead of `level`; see JumpPoints.h
    std::optional<int> coins, lives;
    std::map<ItemId, int> items;
};
void BeginAnew(ScriptedPlayer& player, const Beginning& begins); // starts the game again, with a new player

// A scripted playthrough of a feature. Each is in a file of its own: "shop" is in tests/scenarios/shop.cpp. ./test plays it, "./run shot
// shop" draws it, and "./run kill shop 1000" kills the game a thousand times while it is played. docs/ways.md shows how to write one.
struct WayPlan {
    Beginning begins;
    std::optional<int> editor;                   // starts in the level editor, with this level; 0: a new level
    std::string store;                           // "scripted", "none" or a file; see content/store.json
    std::function<void(GameSettings&)> settings; // changes other settings
    std::string ends;                            // what `play` must return: "5 paid, 5 received"; empty: anything
    std::function<std::string(ScriptedPlayer&)> play;

    // ---- only for ./run kill, where the defaults don't fit
    std::function<void(ScriptedPlayer&)> playForKills; // a shorter way to the steps in which the game is killed
    std::function<void(ScriptedPlayer&)> comeBack;     // what the player does after a kill; by default: goes to the map
    std::function<std::string(ScriptedPlayer&)> look;  // the state to compare, as text; by default: the player's whole state
};

class Way {
public:
    explicit Way(WayPlan plan, std::source_location where = std::source_location::current());
    static const Way* Find(std::string_view name); // null: no playthrough has this name
    static std::string Names();                    // such as "shop, tour"

    const std::string name; // the name of its file
    const WayPlan plan;
};

struct WayOptions {
    std::string server;      // address of all servers; empty: none
    std::string events;      // address of the events file alone; empty: events come from the calendar
    std::string store, jump; // replace the playthrough's `store` and `begins.jump`, unless they are empty
};
void UseSettings(const Way& way, const WayOptions& options = {}); // to be called before the game starts

// One run of a playthrough. It begins at the first frame of the start screen.
class WayRun {
public:
    WayRun(const Way& way, const std::string& folder, const WayOptions& options = {});
    // Plays to the end. Returns the last line to print: "shop: 5 paid, 5 received, 0 errors logged".
    std::string Play();
    bool WentWell() const { return session.errors == 0 && (way.plan.ends.empty() || said == way.plan.ends); }

    const Way& way;
    const std::unique_ptr<PatientWeb> server;  // null: the game uses no server
    const std::unique_ptr<FixedBoards> boards; // null: the game uses no server
    GameSession session;
    ScriptedPlayer player;

private:
    void WaitForLastReport();
    std::string said;
};
