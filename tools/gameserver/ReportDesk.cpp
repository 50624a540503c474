#include "tools/gameserver/ReportDesk.h"
#include <cstdio>
#include <fmt/format.h>

ReportDesk::ReportDesk(const std::string& folder, std::string deskName) : name(std::move(deskName)), file(folder + "/" + name + ".jsonl") {
    std::ifstream known(file);
    for (std::string line; std::getline(known, line);) Count(JsonValue::Parse(line));
}

void ReportDesk::Count(const JsonValue& event) {
    if (!uuids.insert(event["uuid"].Text()).second) return;
    const std::string launch = event["launchId"].Text();
    const int64_t id = event["eventId"].Integer();
    if (event.Find("playerId")) launches[launch] = event["playerId"].Text();
    if (!launches.contains(launch)) {
        early[launch].insert(id);
        return;
    }
    Reporter& player = players[launches[launch]];
    player.eventIds.merge(early[launch]);
    player.eventIds.insert(id);
    ++player.added;
}

void ReportDesk::Take(const std::vector<JsonValue>& events, const JsonValue& marker) {
    const std::string asks = marker.IsNull() ? "" : marker["playerId"].Text();
    for (auto& [id, player] : players) player.added = 0;
    if (!asks.empty()) players.try_emplace(asks);
    std::ofstream lines(file, std::ios::app);
    for (const JsonValue& event : events) {
        if (!uuids.contains(event["uuid"].Text())) lines << event.ToText() << '\n';
        Count(event);
    }
    for (auto& [id, player] : players) {
        if (player.added == 0 && id != asks) continue;
        const int64_t span = player.eventIds.empty() ? 0 : *player.eventIds.rbegin() - *player.eventIds.begin() + 1;
        fmt::print("{} {}: {} new, {} in all, {} missing{}\n", name, id, player.added, player.eventIds.size(),
                   span - static_cast<int64_t>(player.eventIds.size()), id == asks ? ", asked at " + marker["marker"].Text() : "");
    }
    std::fflush(stdout);
}
