#include "bench/app/Openings.h"
#include <cstdio>
#include <map>
#include "app/Features.h"
#include "bench/OwnWork.h"
#include "engine/EngineLog.h"
#include "foundation/GameSettings.h"
#include "tests/helpers/TempFolder.h"
#include "tests/helpers/Way.h"

static constexpr double limit = 8;        // milliseconds of CPU time that a frame may take
static constexpr int measuredFrames = 30; // after each screen opens: its lists and pictures may appear late

// Prints how long each frame takes, from the first frame of each screen on.
struct Watcher : Hand::Body {
    Watcher() { Hand::body = this; }
    ~Watcher() override { Hand::body = &Hand::ownBody; }
    void Frame() override {
        const double milliseconds = SilentWindow::Frame();
        if (++frame == 1) return; // FirstFrame.cpp measures the program's first frame, in which nothing moves yet
        for (auto* popup : World::FindAll<BasePopup>()) {
            const std::string& name = popup->object->name;
            const int64_t since = frame - begun.try_emplace(name, frame).first->second;
            if (since < measuredFrames) std::printf("%s %d %f\n", name.c_str(), static_cast<int>(since), milliseconds);
        }
    }
    std::map<std::string, int64_t> begun; // the frame in which each screen opened
    int64_t frame = 0;
};

void PlayOpenings() {
    EngineLog::SetPrinting(false);
    Engine::Start();
    Features::AddComponents();
    const SilentWindow window;
    const Watcher watcher;
    const GameSettings before = GameSettings::Get();
    for (const char* way : {"week", "decorating", "shop", "competitions"}) {
        const TempFolder folder;
        WayRun run(*Way::Find(way), folder.Text());
        run.Play();
        if (!run.WentWell()) throw Error(std::string("The scripted playthrough failed: ") + way);
        GameSettings::Set(before);
    }
}

// Each playthrough has exactly the same frames, and other programs disturb only some rounds. So if a frame seems slow, all
// playthroughs are repeated, and the fastest time of each frame counts.
bool ShowOpenings(const std::string& program) {
    constexpr int rounds = 4;
    std::map<std::pair<std::string, int>, double> frames; // the fastest time of each frame
    auto slowest = [&] { return std::ranges::max_element(frames, {}, [](auto& any) { return any.second; }); };
    for (int round = 0; round < rounds && (frames.empty() || slowest()->second >= limit); ++round) {
        FILE* run = popen(("'" + program + "' play-openings").c_str(), "r");
        char name[100];
        int frame = 0;
        double milliseconds = 0;
        while (run && std::fscanf(run, "%99s %d %lf", name, &frame, &milliseconds) == 3) {
            double& quickest = frames.try_emplace({name, frame}, milliseconds).first->second;
            quickest = std::min(quickest, milliseconds);
        }
        if (!run || pclose(run) != 0 || frames.empty()) throw Error("The scripted playthroughs failed, or opened no screen");
    }
    const auto& [screen, milliseconds] = *slowest();
    std::printf("%td screens open: slowest frame %.1f ms of CPU time, in %s (under %.0f)\n",
                std::ranges::count_if(frames, [](auto& any) { return any.first.second == 0; }), milliseconds, screen.first.c_str(), limit);
    return milliseconds < limit;
}
