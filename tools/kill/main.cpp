// Kills the game (SIGKILL) in the middle of a scripted playthrough, starts it again, and checks that each of the player's steps was saved
// completely or not at all.
#include "app/Features.h"
#include "engine/draw/Screen.h"
#include "foundation/CommonUtils.h"
#include "tests/helpers/TempFolder.h"
#include "tools/Help.h"
#include "tools/kill/WayKiller.h"

static const Way& FindWay(const std::string& name) {
    if (const Way* way = Way::Find(name)) return *way;
    throw ArgumentError("There is no playthrough \"" + name + "\". Choose one of: " + Way::Names());
}

static int Run(const std::vector<std::string>& words, const std::string& folder) {
    EngineLog::SetPrinting(false);
    Engine::Start();
    Features::AddComponents();
    Screen::SetDeviceSize({1920, 1080});
    if (words[0] == "look") {
        std::fputs(WayKiller::LookInto(FindWay(words.at(1)), words.at(2), std::stoll(words.at(3))).c_str(), stdout);
        return 0;
    }
    const Way& way = FindWay(words.size() == 1 ? "tour" : words[0]);
    WayKiller killer(way, folder);
    if (!killer.HasSteps()) throw ArgumentError("The playthrough \"" + way.name + "\" has no step marked by AllOrNothing");
    return killer.Kill(CommonUtils::GetInt(words.back())) ? 0 : 1;
}

int main(int count, char** values) {
    const std::string usage = fmt::format(
        "kill [NAME] N     kills the game N times in a playthrough (by default \"tour\") and checks what was saved\nPlaythroughs: {}\n",
        Way::Names());
    if (PrintedHelp(count, values, usage)) return 0;
    const std::vector<std::string> words(values + 1, values + count);
    if (words.empty() || (words.size() > 2 && words[0] != "look")) {
        std::fputs(usage.c_str(), stderr);
        return 2;
    }
    const TempFolder place;
    int result = 1;
    try {
        result = Run(words, place / "player");
    } catch (const std::exception& error) {
        std::fprintf(stderr, "kill: %s\n", error.what());
    }
    return result;
}
