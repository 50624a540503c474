#include "bench/app/LongPlay.h"
#include <cstdio>
#include <malloc.h>
#include "app/Features.h"
#include "engine/EngineLog.h"
#include "engine/draw/Atlas.h"
#include "foundation/GameSettings.h"
#include "tests/helpers/Decorator.h"
#include "tests/helpers/SameDay.h"
#include "tests/helpers/TempFolder.h"
#include "tests/helpers/Way.h"

static constexpr int quarter = 15 * 60 * 60, quarters = 4; // frames in a quarter of an hour; number of quarters
// After the first quarter of an hour, memory may still grow by this many megabytes, because the town grows and some screens
// are only opened later.
static constexpr double heapMayGrow = 5, picturesMayGrow = 30;

struct Memory {
    double heap, pictures; // megabytes
    static Memory Now() {
        const auto all = mallinfo2();
        return {static_cast<double>(all.uordblks + all.hblkhd) / 1e6, static_cast<double>(Atlas::GpuBytes("")) / 1e6};
    }
};

// Draws everything, but without a window, because a graphics driver's own memory would distort the measurement.
struct Clockwork : Hand::Body {
    Clockwork() { Hand::body = this; }
    ~Clockwork() override { Hand::body = &Hand::ownBody; }
    void Frame() override { Engine::Frame(1.0 / 60, true), ++frames; }
    int frames = 0;
};

// Wins a level, then opens and closes everything that has a button on the map.
struct Regular : Decorator {
    using Decorator::Decorator;
    void OpenEverything() {
        Rest();
        auto& town = *World::FindFirst<TownMain>();
        std::vector<Ref<Btn>> buttons{town.coinsPane->rootClickable, town.livesPane->rootClickable};
        for (auto& pane : {town.eventLeftButtonsPane, town.eventRightButtonsPane})
            for (TownBtn* button : pane->Buttons()) buttons.push_back(button->rootClickable);
        for (auto& button : buttons) {
            if (!button || !button->object->IsActiveInTree() || !button->IsInteractable()) continue;
            Tap(*button);
            Frames(1.5f);
            Rest();
        }
    }
    void VisitRoom() {
        EnterRoom(RoomDecors::firstRoomId);
        if (!std::exchange(knowsRoom, true)) WatchIntro();
        WaitForScreen();
        LeaveRoom();
        Rest();
    }
    bool knowsRoom = false;
};

bool ShowLongPlay() {
    EngineLog::SetPrinting(false);
    Engine::Start();
    Features::AddComponents();
    Clockwork clockwork;
    std::vector<Memory> then;
    const GameSettings before = GameSettings::Get();
    GameSettings::UseStore("scripted");
    {
        const TempFolder folder;
        GameSession session(folder.Text(), sameDayTicks);
        ScriptedPlayer player(session);
        BeginAnew(player, {.level = 41, .coins = 5000, .lives = 5});
        player.ToMap();
        Regular regular(player);
        for (clockwork.frames = 0; clockwork.frames < quarters * quarter;) {
            regular.WinLevel();
            regular.OpenEverything();
            regular.VisitRoom();
            if (clockwork.frames >= quarter * std::ssize(then)) then.push_back(Memory::Now());
        }
    }
    GameSettings::Set(before);
    const Memory &first = then[1], last = then.back();
    const double heapLimit = first.heap + heapMayGrow, picturesLimit = first.pictures + picturesMayGrow;
    std::printf(
        "an hour of play: heap %.1f MB after the first quarter, %.1f at the end (under %.1f); pictures %.0f and %.0f MB (under %.0f)\n",
        first.heap, last.heap, heapLimit, first.pictures, last.pictures, picturesLimit);
    return last.heap < heapLimit && last.pictures < picturesLimit;
}
