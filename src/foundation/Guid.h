#pragma once
#include <string>

std::string NewGuid(); // "0b0e7a3c-…", always unique, even if a test seeds the game's random numbers
