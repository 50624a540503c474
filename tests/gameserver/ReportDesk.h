#pragma once
#include <fstream>
#include <map>
#include <set>
#include "engine/JsonValue.h"

// What players report to one service: a line for each event in FOLDER/NAME.jsonl, and how many have come. What comes twice is
// counted once.
class ReportDesk {
public:
    ReportDesk(const std::string& folder, std::string name);
    // Tells what is new and what is missing. `marker`: the moment at which somebody asks for an offer, or null.
    void Take(const std::vector<JsonValue>& events, const JsonValue& marker);

private:
    struct Reporter {                                   // one player
        std::set<int64_t> eventIds;
        int added = 0;
    };
    void Count(const JsonValue& event);
    const std::string name, file;
    std::set<std::string> uuids;
    std::map<std::string, Reporter> players;
    std::map<std::string, std::string> launches;        // who plays in which; the first reports come before that is known
    std::map<std::string, std::set<int64_t>> early;
};
