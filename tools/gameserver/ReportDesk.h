#pragma once
#include <fstream>
#include <map>
#include <set>
#include "engine/json/JsonValue.h"

// Receives the reports that players send to one service: writes a line for each event to FOLDER/NAME.jsonl and counts them. An event that
// arrives twice counts once.
class ReportDesk {
public:
    ReportDesk(const std::string& folder, std::string name);
    // Stores the events, and prints for each player how many are new and how many are missing. If a player asks for an offer,
    // `marker` contains the player's id and the moment in the game, such as "endGame"; otherwise it is null.
    void Take(const std::vector<JsonValue>& events, const JsonValue& marker);

private:
    struct Reporter { // one player
        std::set<int64_t> eventIds;
        int added = 0;
    };
    void Count(const JsonValue& event);
    const std::string name, file;
    std::set<std::string> uuids;
    std::map<std::string, Reporter> players;
    std::map<std::string, std::string> launches; // launch id → player id; the first reports lack the player id
    std::map<std::string, std::set<int64_t>> early;
};
