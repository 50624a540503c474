#pragma once
#include <string>

std::string NewGuid();                                 // "0b0e7a3c-…", never the same, also when a test seeds the game's random numbers
