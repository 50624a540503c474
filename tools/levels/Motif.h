#pragma once
#include <string>
#include <vector>

using Picture = std::vector<std::string>;               // rows

inline bool IsEmpty(char sign) { return sign == '#' || sign == '~'; }

// A motif by its name, turned as the words behind it say: "snail mirrored".
Picture ReadMotif(const std::string& words);
