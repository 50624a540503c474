// Plays the whole game with random input, for a limited number of actions. The same seed repeats the same actions.
#include "app/Features.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Window.h"
#include "foundation/CommonUtils.h"
#include "tests/helpers/CampaignCopy.h"
#include "tests/helpers/TempFolder.h"
#include "tests/helpers/Way.h"
#include "tools/Help.h"
#include "tools/finger/Finger.h"

static constexpr const char* usage =
    "finger SEED [ACTIONS] [--level N | --jump PLACE | --editor N] [--developer] [--draw]\n"
    "does 5000 random actions. It begins as a new player, at level N, at a place in the towns' story, or in the level editor\n";

struct Wish {
    uint32_t seed = 1;
    int actions = 5000;
    Beginning begins;
    std::optional<int> editor;
    bool isDeveloper = false, draws = false;
};

static std::optional<Wish> Read(std::vector<std::string> words) {
    Wish wish;
    auto take = [&] {
        if (words.empty()) throw ArgumentError("the last option needs a value");
        std::string word = std::move(words.front());
        words.erase(words.begin());
        return word;
    };
    if (words.empty() || !std::isdigit(static_cast<unsigned char>(words[0][0]))) return {};
    wish.seed = static_cast<uint32_t>(CommonUtils::GetInt(take()));
    if (!words.empty() && !words[0].starts_with("--")) wish.actions = CommonUtils::GetInt(take());
    while (!words.empty()) {
        const std::string word = take();
        if (word == "--level") wish.begins = {.level = CommonUtils::GetInt(take()), .coins = 500, .lives = 5};
        else if (word == "--jump") wish.begins = {.jump = take(), .coins = 500, .lives = 5};
        else if (word == "--editor") wish.editor = CommonUtils::GetInt(take());
        else if (word == "--developer") wish.isDeveloper = true;
        else if (word == "--draw") wish.draws = true;
        else return {};
    }
    return wish;
}

static bool Play(const Wish& wish, const std::string& folder) {
    AdmModule::isDeveloperRun = wish.isDeveloper;
    const Way way({.begins = wish.begins, .editor = wish.editor, .store = "scripted"});
    WayRun run(way, folder);
    const CampaignCopy campaign(folder); // what is saved in the level editor goes into this copy
    SeedGlobalRandom(wish.seed);
    Finger finger(run.session, wish.seed);
    const bool wentWell = finger.Run(wish.actions);
    std::printf("finger: seed %u, %s, %d errors logged\n", wish.seed, finger.Result().c_str(), run.session.errors);
    return wentWell && run.session.errors == 0;
}

int main(int count, char** values) {
    if (PrintedHelp(count, values, usage)) return 0;
    const TempFolder folder;
    int result = 1;
    try {
        const auto wish = Read(std::vector<std::string>(values + 1, values + count));
        if (!wish) {
            std::fputs(usage, stderr);
            return 2;
        }
        EngineLog::SetPrinting(false);
        Engine::Start();
        Features::AddComponents();
        if (wish->draws) Window::Open({"finger", 64, 64});
        Screen::SetDeviceSize({1920, 1080});
        result = Play(*wish, folder.Text()) ? 0 : 1;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "finger: %s\n", error.what());
    }
    return result;
}
