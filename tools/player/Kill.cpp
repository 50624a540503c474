#include <csignal>
#include <fcntl.h>
#include <filesystem>
#include <poll.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>
#include <fmt/format.h>
#include "engine/SplitMix.h"
#include "foundation/CommonUtils.h"
#include "foundation/Md5.h"
#include "player/state/PlayerSave.h"
#include "tools/player/Subcommands.h"

// Ends `player day` by SIGKILL again and again. Before each save it tells the state that it is about to write, afterwards that
// the command is done. So after a kill the save must hold the state of the last command done or, when the next save was under
// way, either of the two.

static std::string HashOfSave(const std::string& folder) {
    std::string path = folder + "/PlayerProgress";
    return std::filesystem::exists(path) ? Md5(PlayerSave::ReadText(path)) : "";
}

// Runs a day for so long and answers all that it said. The time counts from its first save, or from its start: that is a
// moment to die, too. The day runs in a copy of this process: ten thousand times, loading the program would take far longer
// than playing.
static std::string RunAndKill(const std::string& folder, int seed, bool fromFirstSave, int microseconds) {
    int pipeEnds[2];
    if (pipe2(pipeEnds, O_CLOEXEC) != 0) {
        throw IoError("No pipe", errno);
    }
    std::fflush(stdout);                               // or the copy would say it again
    pid_t child = fork();
    if (child == 0) {
        dup2(pipeEnds[1], STDOUT_FILENO);
        try {
            PlayDay({"--dir", folder, "--commands", "1000000", "--announce", "--seed", std::to_string(seed)});
        } catch (const std::exception& error) {
            fmt::print("{}\n", error.what());
            std::fflush(stdout);
        }
        _exit(1);
    }
    close(pipeEnds[1]);
    if (fromFirstSave) {
        pollfd speaks{pipeEnds[0], POLLIN, 0};
        poll(&speaks, 1, 10'000);
    }
    std::this_thread::sleep_for(std::chrono::microseconds(microseconds));
    kill(child, SIGKILL);
    std::string said;
    char buffer[65536];
    for (ssize_t count; (count = read(pipeEnds[0], buffer, sizeof buffer)) > 0;) {
        said.append(buffer, (size_t)count);
    }
    close(pipeEnds[0]);
    int status = 0;
    waitpid(child, &status, 0);
    if (!WIFSIGNALED(status)) {
        throw Error("player day ended by itself: " + said);
    }
    return said;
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
    int kills = CommonUtils::GetInt(arguments[0]);
    std::filesystem::path folder = std::filesystem::temp_directory_path() / fmt::format("player-kill-{}", getpid());
    if (arguments.size() > 1) {
        folder = arguments[1];
    }
    SplitMix random((uint32_t)getpid());
    int lost = 0;
    int duringSave = 0;
    std::string last = HashOfSave(folder);
    for (int i = 0; i < kills; ++i) {
        std::string said = RunAndKill(folder, i, i % 8 != 0, random.NextInt(0, 20'000));
        std::vector<std::string> states = PossibleStates(last, said);
        duringSave += states.size() > 1;
        try {
            last = HashOfSave(folder);
        } catch (const std::exception& error) {
            last = error.what();
        }
        if (std::ranges::find(states, last) == states.end()) {
            ++lost;
            fmt::print("kill {}: the save holds neither the last state nor the next\n", i + 1);
        }
    }
    if (arguments.size() == 1) {
        std::filesystem::remove_all(folder);
    }
    fmt::print("{} kills came during a save\n{} kills, {} lost\n", duringSave, kills, lost);
    return lost == 0 ? 0 : 1;
}
