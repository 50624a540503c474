#pragma once
#include <optional>
#include <string>
#include "engine/Task.h"

struct Platform;

struct FirstNameAndPicResult {
    std::string firstName;
    std::optional<std::string> pictureUrl; // empty if the network only has a placeholder
};

// Requests to the social network OK.
namespace OkApi {
// Returns the player's name and picture. Returns nullopt if they aren't available, for example because the game wasn't started
// from OK. Throws if the request fails.
Task<std::optional<FirstNameAndPicResult>> GetFirstNameAndPicUrl(const Platform& platform);
}
