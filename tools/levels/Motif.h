#pragma once
#include <string>
#include <vector>

using Picture = std::vector<std::string>; // rows

inline bool IsEmpty(char sign) { return sign == '#' || sign == '~'; }

// Reads a motif by its name. Words after the name change the motif: "snail mirrored".
Picture ReadMotif(const std::string& words);
