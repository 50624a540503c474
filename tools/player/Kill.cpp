#include <filesystem>
#include <sstream>
#include "foundation/CollectionUtils.h"
#include "foundation/CommonUtils.h"
#include "tests/helpers/Killer.h"
#include "tests/helpers/TempFolder.h"
#include "tools/player/Subcommands.h"
#include "tools/player/TestDisk.h"

// Starts `player day` again and again and kills it (SIGKILL), about half of the time together with a power cut. In some runs,
// the disk is full at times, or the game server can't be reached. `player day` prints each state of the player before saving it,
// and then whether the disk accepted it. From that output, the code below finds out which states the next start may load.

// The states that the next start may find.
class States {
public:
    // Reads the output of `player day`. Returns false if that program started with an unexpected state. `isOnline`: it could
    // reach the server.
    bool Read(const std::string& said, bool isOnline) {
        bool isExpected = true;
        std::istringstream words(said);
        for (std::string word, state; words >> word;) {
            if (word == "loaded" && words >> state) {
                const std::vector<std::string> allowed = Allowed(isOnline);
                isExpected = Contains(allowed, state);
                here = {state};
                if (isOnline) there.clear(); // disk and server have the same state now
            } else if (word == "next" && words >> state) {
                here = {here.front(), state};
            } else if (word == "kept") {
                if (here.front() != here.back()) there.clear(); // this saved state will replace the server's
                here = {here.back()};
            } else if (word == "refused") {
                if (isOnline) there.push_back(here.back());
                here.resize(1);
            }
        }
        return isExpected;
    }
    std::vector<std::string> Allowed(bool isOnline) const {
        std::vector<std::string> all = here;
        if (isOnline) all.insert(all.end(), there.begin(), there.end());
        return all;
    }

private:
    std::vector<std::string> here;  // the disk has one of these states
    std::vector<std::string> there; // only the server has received these states, because the disk was full
};

static std::string Loaded(const std::string& said) {
    const size_t start = said.find("loaded ");
    return start == said.npos ? said : said.substr(start + 7, 32);
}

int KillDays(const Arguments& arguments) {
    if (arguments.empty() || arguments.size() > 2) throw ArgumentError("kill needs the number of kills");
    const int kills = CommonUtils::GetInt(arguments[0]);
    const TempFolder place;
    const std::string folder = arguments.size() > 1 ? arguments[1] : place / "player";
    const std::string server = folder + "-server";
    Killer killer(folder);
    SplitMix random(static_cast<uint32_t>(getpid()));
    States states;
    bool isOnline = false;
    auto day = [&](std::vector<std::string> more) {
        for (const char* word : {"--dir", folder.c_str(), "--own-server", server.c_str(), "--announce", "--seed"}) more.push_back(word);
        more.push_back(std::to_string(killer.kills));
        if (!isOnline) more.push_back("--server-is-away");
        PlayDay(more);
    };
    auto startAgain = [&] {
        const std::string said = killer.Run([&] { day({"--commands", "1"}); }, {.writes = INT_MAX}).said;
        states.Read(said, isOnline);
        return Loaded(said);
    };
    startAgain();
    int cuts = 0;
    Killer::Life life;
    life.prepare = [&] {
        std::filesystem::remove_all(folder + "-disk");
        isOnline = random.NextInt(0, 2) == 0;
    };
    life.play = [&] {
        TestDisk::Watch(folder);
        day({"--commands", "1000000", killer.kills % 2 == 0 ? "--disk-trouble" : "--announce"});
    };
    // Every eighth copy is killed while it starts, the others after they have begun to write.
    life.dies = [&](SplitMix& luck) { return Killer::Moment{killer.kills % 8 != 0, luck.NextInt(0, 20'000)}; };
    life.startAgain = startAgain;
    life.allows = [&](const Killer::Copy& copy) {
        const bool isExpected = states.Read(copy.said, isOnline);
        if (random.NextInt(0, 2) == 0) {
            TestDisk::CutPower(folder, random);
            ++cuts;
        }
        isOnline = random.NextInt(0, 2) == 0;
        return isExpected ? states.Allowed(isOnline) : std::vector<std::string>();
    };
    killer.Kill(kills, life);
    fmt::print("{} kills came during a save, {} with a power cut\n{} kills, {} lost\n", killer.undecided, cuts, killer.kills, killer.lost);
    return killer.lost == 0 ? 0 : 1;
}
