#include "tools/player/Subcommands.h"
#include <cstdio>
#include <fmt/format.h>

static const struct {
    std::string name;
    const char* arguments;
    const char* purpose;
    int (*run)(const Arguments&);
} subcommands[] = {
    {"show", "FILE", "a save as indented JSON", ShowSave},
    {"tables", "FOLDER [--economy]", "checks the game's tables; counts the wins that the towns take", CheckTableFiles},
    {"day", "--dir FOLDER [--server URL] [--commands N] [--seed N] [--trouble]", "plays commands of all kinds", PlayDay},
    {"kill", "N [FOLDER]", "stops `player day` so many times at random moments, with power cuts and full disks; looks what is lost",
     KillDays},
};

int main(int count, char** values) {
    Arguments arguments(values + 1, values + count);
    for (const auto& subcommand : subcommands) {
        if (!arguments.empty() && arguments[0] == subcommand.name) {
            try {
                return subcommand.run({arguments.begin() + 1, arguments.end()});
            } catch (const std::exception& error) {
                fmt::print(stderr, "player: {}\n", error.what());
                return 1;
            }
        }
    }
    for (const auto& subcommand : subcommands)
        fmt::print(stderr, "player {} {}\n    {}\n", subcommand.name, subcommand.arguments, subcommand.purpose);
    return 2;
}
