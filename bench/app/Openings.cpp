#include "bench/app/Openings.h"
#include <cstdio>
#include <map>
#include "app/Features.h"
#include "bench/OwnWork.h"
#include "engine/EngineLog.h"
#include "foundation/GameSettings.h"
#include "tests/TempFolder.h"
#include "tests/Way.h"

static constexpr double limit = 8;                      // milliseconds
static constexpr int opening = 30;                      // frames: lists and pictures may come a little later

// A player who looks at how long each frame takes from a screen's first one on.
struct Watcher : Hand::Body {
    Watcher() { Hand::body = this; }
    ~Watcher() override { Hand::body = &Hand::ownBody; }
    void Frame() override {
        const double milliseconds = SilentWindow::Frame();
        ++frame;
        for (auto* popup : World::FindAll<BasePopup>()) {
            auto& screen = screens.try_emplace(popup->object->name, Screen{frame}).first->second;
            if (frame < screen.begun + opening) screen.slowest = std::max(screen.slowest, milliseconds);
        }
    }
    struct Screen {
        int64_t begun;
        double slowest = 0;
    };
    std::map<std::string, Screen> screens;
    int64_t frame = 0;
};

bool ShowOpenings() {
    EngineLog::SetPrinting(false);
    Engine::Start();
    Features::AddComponents();
    const SilentWindow window;
    Watcher watcher;
    const GameSettings before = GameSettings::Get();
    for (const char* way : {"week", "decorating", "shop", "competitions"}) {
        const TempFolder folder;
        WayRun run(*Way::Find(way), folder.Text());
        run.Play();
        if (!run.WentWell()) throw Error(std::string("The way went wrong: ") + way);
        GameSettings::Set(before);
    }
    const auto& [name, screen] = *std::ranges::max_element(watcher.screens, {}, [](auto& any) { return any.second.slowest; });
    std::printf("%zu screens open: %.1f ms of our own in the slowest frame, that of %s (under %.0f)\n", watcher.screens.size(),
                screen.slowest, name.c_str(), limit);
    return screen.slowest < limit;
}
