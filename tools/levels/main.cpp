// Checks, tunes, drafts, draws and packs the campaign's levels. Run it in the project's folder.
#include <cstdio>
#include "engine/EngineLog.h"
#include "foundation/text/TextParser.h"
#include "tools/Help.h"
#include "tools/levels/Commands.h"

static constexpr const char* usage =
    "levels check [RANGE] [--rules] [--games N]   prints what is wrong; --rules: without letting the bots play\n"
    "levels tune RANGE [--games N]                finds the number of moves that makes each level as hard as it should be\n"
    "levels draft RANGE [--games N]               draws levels from content/levels/plan.csv; replaces only drafts\n"
    "levels sheet RANGE OUT.png                   draws the boards side by side into one picture\n"
    "levels pack FOLDER                           writes the packs that the game ships with\n"
    "levels record N                              prints the level's record, the JSON that the level editor uses\n"
    "levels take N FILE                           copies a record that the level editor has saved into the campaign\n"
    "levels roundtrip                             opens and saves all levels like the editor; reports every change\n"
    "A RANGE is 61 or 61-70.\n";

int main(int argc, char** argv) {
    if (PrintedHelp(argc, argv, usage)) return 0;
    std::vector<std::string> words(argv + 1, argv + argc);
    EngineLog::SetPrinting(false);
    try {
        int games = 400;
        if (auto there = std::ranges::find(words, "--games"); there != words.end()) {
            auto count = there + 1 == words.end() ? std::nullopt : TextParser::Int(*(there + 1));
            if (!count || *count < 1 || *count > 1000) throw Error("--games needs a number from 1 to 1000");
            games = *count;
            words.erase(there, there + 2);
        }
        const bool onlyRules = std::erase(words, "--rules") > 0;
        if (!std::filesystem::exists(Campaign::folder))
            throw Error("There is no " + Campaign::folder + " here. Run this in the project's folder");
        const std::string command = words.empty() ? "" : words[0];
        auto is = [&](const char* name, size_t parameters) { return command == name && words.size() == parameters + 1; };
        auto number = [&] { return Campaign::Range::Parse(words[1]).first; };
        bool isGood = false;
        if (is("check", 0)) isGood = Check({}, false, onlyRules, games);
        else if (is("check", 1))
            isGood = Check(Campaign::Range::Parse(words[1]), words[1].find('-') == std::string::npos, onlyRules, games);
        else if (is("tune", 1)) isGood = Tune(Campaign::Range::Parse(words[1]), games);
        else if (is("draft", 1)) isGood = Draft(Campaign::Range::Parse(words[1]), games);
        else if (is("sheet", 2)) isGood = Sheet(Campaign::Range::Parse(words[1]), words[2]);
        else if (is("pack", 1)) isGood = Pack(words[1]);
        else if (is("record", 1)) isGood = Record(number());
        else if (is("take", 2)) isGood = Take(number(), words[2]);
        else if (is("roundtrip", 0)) isGood = Roundtrip(1000);
        else {
            std::fputs(usage, stderr);
            return 2;
        }
        return std::fflush(stdout) == 0 && isGood ? 0 : 1;
    } catch (const std::exception& e) {
        std::fprintf(stderr, "%s\n", e.what());
        return 1;
    }
}
