#pragma once
#include <optional>
#include <string>
#include <vector>
#include "player/state/Lang.h"

// The options of the command line. Read() throws an ArgumentError that says what is wrong with them.
struct Order {
    std::vector<std::string> names;                          // names of what to draw, such as a template or a playthrough
    std::vector<std::pair<int, int>> sizes = {{1920, 1080}}; // sizes of the window, in pixels
    std::vector<float> moments = {1};                        // seconds after the screen has appeared, in ascending order
    std::string out = "shots";
    // Only for playthroughs: the game server's address, and the store in which the player can buy ("scripted", "none" or a file).
    std::string server, store;
    std::string jump;         // the player's place in the towns' story; empty: the usual one
    float dpi = 96;           // pixels per inch of the screen
    std::optional<Lang> lang; // may be the last word of the command line; empty: English

    static Order Read(int count, char** words);
};
