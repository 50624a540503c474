#pragma once
#include <cstdio>
#include <string>
#include <string_view>

// Prints a program's usage if it was called with --help or -h. Returns whether it did; then the program ends with exit code 0.
inline bool PrintedHelp(int count, char** words, const std::string& usage) {
    if (count != 2 || (words[1] != std::string_view("--help") && words[1] != std::string_view("-h"))) return false;
    std::fputs(usage.c_str(), stdout);
    return true;
}
