#pragma once
#include <optional>
#include <string>
#include "engine/Task.h"

struct Platform;

struct FirstNameAndPicResult {
    std::string firstName;
    std::optional<std::string> pictureUrl;              // empty if the network only has a placeholder
};

// Asks the network OK who is playing, with the session in which its page has started the game.
namespace OkApi {
Task<std::optional<FirstNameAndPicResult>> GetFirstNameAndPicUrl(const Platform& platform);       // throws if the network refuses
}
