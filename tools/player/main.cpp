#include <cstdio>
#include <fmt/format.h>
#include "tools/Help.h"
#include "tools/player/Subcommands.h"

static const struct {
    std::string name;
    const char* arguments;
    const char* purpose;
    int (*run)(const Arguments&);
} subcommands[] = {
    {"show", "FILE", "prints a save as indented JSON", ShowSave},
    {"tables", "FOLDER [--economy]",
     "checks the game's tables; with --economy, also prints how many wins it takes to restore each building", CheckTableFiles},
    {"day", "--dir FOLDER [--server URL] [--commands N] [--seed N] [--trouble]",
     "simulates a player who does everything in random order, and tests the server; --trouble: the test server fails now and then",
     PlayDay},
    {"kill", "N [FOLDER]",
     "kills `player day` N times at random moments, also with power cuts and a full disk, and checks that no progress is lost", KillDays},
};

int main(int count, char** values) {
    std::string usage;
    for (const auto& subcommand : subcommands)
        usage += fmt::format("player {} {}\n    {}\n", subcommand.name, subcommand.arguments, subcommand.purpose);
    if (PrintedHelp(count, values, usage)) return 0;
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
    std::fputs(usage.c_str(), stderr);
    return 2;
}
