#pragma once
#include <string>

std::string NewGuid();                                  // "0b0e7a3c-…", never the same, whatever the game's own dice say
