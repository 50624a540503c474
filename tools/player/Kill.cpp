#include <filesystem>
#include <sstream>
#include "foundation/CommonUtils.h"
#include "foundation/Md5.h"
#include "player/state/PlayerSave.h"
#include "tests/Killer.h"
#include "tools/player/Subcommands.h"

// Ends `player day` by SIGKILL again and again. Before each save it tells the state that it is about to write, afterwards that
// the command is done. So after a kill the save must hold the state of the last command done or, when the next save was under
// way, either of the two.

static std::string HashOfSave(const std::string& folder) {
    std::string path = folder + "/PlayerProgress";
    return std::filesystem::exists(path) ? Md5(PlayerSave::ReadText(path)) : "";
}

// The states of which the save may hold either.
static std::vector<std::string> PossibleStates(const std::string& before, const std::string& said) {
    std::vector<std::string> states = {before};
    std::istringstream words(said);
    for (std::string word; words >> word;) {
        if (word == "next" && words >> word) {
            states = {states.back(), word};
        } else if (word == "done") {
            states = {states.back()};
        }
    }
    return states;
}

int KillDays(const Arguments& arguments) {
    if (arguments.empty() || arguments.size() > 2) {
        throw ArgumentError("kill needs a number");
    }
    const int kills = CommonUtils::GetInt(arguments[0]);
    std::filesystem::path folder = std::filesystem::temp_directory_path() / fmt::format("player-kill-{}", getpid());
    if (arguments.size() > 1) {
        folder = arguments[1];
    }
    Killer killer(folder);
    std::string last = HashOfSave(folder);
    killer.Kill(kills, {
        .play = [&] { PlayDay({"--dir", folder, "--commands", "1000000", "--announce", "--seed", std::to_string(killer.kills)}); },
        .dies = [&](SplitMix& random) { return Killer::Moment{killer.kills % 8 != 0, random.NextInt(0, 20'000)}; },      // the start is a moment to die, too
        .startAgain = [&] { return last = HashOfSave(folder); },
        .allows = [&](const Killer::Copy& day) { return PossibleStates(last, day.said); }});
    if (arguments.size() == 1) {
        std::filesystem::remove_all(folder);
    }
    fmt::print("{} kills came during a save\n{} kills, {} lost\n", killer.undecided, killer.kills, killer.lost);
    return killer.lost == 0 ? 0 : 1;
}
