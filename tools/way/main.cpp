// Plays scripted playthroughs without pictures, as fast as the machine can. ./test plays all of them like this.
#include <cstdio>
#include "app/Features.h"
#include "engine/draw/Screen.h"
#include "tests/helpers/TempFolder.h"
#include "tests/helpers/Way.h"
#include "tools/Help.h"

// Resizes the window whenever the playthrough would save a picture.
static void ChangeWindow(ScriptedPlayer& player) {
    player.onShow = [&player, next = 0](const std::string&) mutable {
        static constexpr Vec2 sizes[] = {{960, 1080}, {1920, 1080}, {1080, 1920}, {2560, 1080}, {1024, 768}, {1280, 800}};
        Screen::SetDeviceSize(sizes[next++ % std::size(sizes)]);
        player.Frames(0.7f);
    };
}

static bool Play(const std::string& name, const std::string& folder, const WayOptions& options, bool changesWindow) {
    const Way* way = Way::Find(name);
    if (!way) throw ArgumentError("There is no playthrough \"" + name + "\". Choose one of: " + Way::Names());
    WayRun run(*way, folder, options);
    if (changesWindow) ChangeWindow(run.player);
    std::puts(run.Play().c_str());
    const std::string wanted = way->plan.ends.empty() ? "end" : "be \"" + way->plan.ends + "\"";
    if (!run.WentWell()) std::fprintf(stderr, "way: it should %s without errors\n", wanted.c_str());
    return run.WentWell();
}

int main(int count, char** values) {
    const std::string usage =
        fmt::format("way NAME [--server URL | --events URL | --size 960x1080 | --size changing]     plays one of these playthroughs: {}\n",
                    Way::Names());
    if (PrintedHelp(count, values, usage)) return 0;
    WayOptions options;
    Vec2 window{1920, 1080};
    const std::string_view option = count == 4 ? values[2] : "";
    const bool changesWindow = option == "--size" && values[3] == std::string_view("changing");
    if (option == "--server") options.server = values[3];
    else if (option == "--events") options.events = values[3];
    else if (count != 2 && !changesWindow && (option != "--size" || std::sscanf(values[3], "%fx%f", &window.x, &window.y) != 2)) {
        std::fputs(usage.c_str(), stderr);
        return 2;
    }
    const TempFolder folder;
    int result = 1;
    try {
        EngineLog::SetPrinting(false);
        Engine::Start();
        Features::AddComponents();
        Screen::SetDeviceSize(window);
        result = Play(values[1], folder.Text(), options, changesWindow) ? 0 : 1;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "way: %s\n", error.what());
    }
    return result;
}
