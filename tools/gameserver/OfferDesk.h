#pragma once
#include <filesystem>
#include <map>
#include "engine/files/Files.h"
#include "engine/json/JsonRead.h"

// Replaces the outside service that makes offers at certain moments of the game. Sends the offers in offers.json. For the next
// request, a test can set a different offer.
class OfferDesk {
public:
    void Set(const std::string& marker, const JsonValue& offer) { next[marker] = offer; }

    // `marker` is the name of the moment. Returns the offer that a test has set for it. Otherwise returns the one in
    // offers.json, or null if there is none or the player's last one is still running. Its duration starts at `now`.
    JsonValue Answer(const std::string& playerId, const std::string& marker, int64_t now) {
        if (const auto own = next.find(marker); own != next.end()) return Stamped(next.extract(own).mapped(), now);
        int64_t& runsUntil = given[{playerId, marker}];
        if (now < runsUntil) return {};
        const JsonValue offer = Stamped(Find(marker), now);
        if (!offer.IsNull()) runsUntil = offer["expires"].Integer();
        return offer;
    }

    static JsonValue Find(const std::string& marker) {
        const std::string path = std::filesystem::path(__FILE__).replace_filename("offers.json");
        for (auto& one : JsonValue::Parse(Files::ReadOrFail(path), path)["offers"].Items())
            if (one["marker"].Text() == marker) return one["offer"];
        return {};
    }

private:
    static JsonValue Stamped(JsonValue offer, int64_t now) {
        if (offer.IsNull()) return offer;
        offer["created"] = now;
        if (const JsonValue* lasts = offer.Find("expires"); lasts && lasts->Integer() != 0) offer["expires"] = lasts->Integer() + now;
        else offer["expires"] = 0;
        return offer;
    }
    std::map<std::string, JsonValue> next;
    std::map<std::pair<std::string, std::string>, int64_t> given;
};
