#pragma once
#include <optional>
#include <string>
#include <vector>
#include "player/state/Lang.h"

// What the command line asks for. Throws an ArgumentError that says what is wrong with it.
struct Order {
    std::vector<std::string> names;                             // templates, scenes, lists
    std::vector<std::pair<int, int>> sizes = {{1920, 1080}};    // of the window, in pixels
    std::vector<float> moments = {1};                           // seconds after it appeared, in order
    std::string out = "shots";
    std::string server, store;                                  // for scripted ways; empty: none given
    std::string jump;                                           // where the sample player stands; empty: at the start
    float dpi = 96;                                             // pixels in an inch of the screen
    std::optional<Lang> lang;                                   // the last word, if it names one; else English

    static Order Read(int count, char** words);
};
