#pragma once
#include <string>
#include <vector>
#include <doctest/doctest.h>
#include "engine/Clock.h"
#include "engine/Engine.h"
#include "engine/EngineLog.h"
#include "engine/Loop.h"
#include "engine/Owner.h"
#include "engine/draw/Screen.h"
#include "engine/files/Content.h"
#include "engine/motion/Tween.h"
#include "engine/scene/World.h"
#include "engine/ui/Pointer.h"

// An empty scene without a window, whose clock moves only when the test runs frames. The test fails if objects, tasks or animations are
// left at the end, or if an error was logged that the test hasn't taken with TakeErrors().
//
//     TestWorld world;
//     world.Run(0.5f);                                // half a second of game time, which takes no real time
//     CHECK(world.TakeErrors() == …);                 // the errors that the test expects
struct TestWorld {
    std::vector<std::string> errors, warnings, lines;

    TestWorld() {
        static bool started = (Engine::Start(), true);
        static_cast<void>(started);
        Clock::Reset();
        Pointer::Forget();
        EngineLog::SetPrinting(false);
        previous = EngineLog::SetListener([this](const LogLine& line) {
            lines.push_back(line.ToString());
            if (line.level == LogLevel::error) errors.push_back(line.ToString());
            if (line.level == LogLevel::warning) warnings.push_back(line.ToString());
        });
    }
    ~TestWorld() {
        Content::Forget();
        World::Clear();
        CHECK(World::ObjectCount() == 0);
        CHECK(Owner::RunningCount() == 0);
        CHECK(Loop::WaitCount() == 0);
        CHECK(Tweens::ActiveCount() == 0);
        for (auto& error : errors) FAIL_CHECK("logged: " << error);
        EngineLog::SetListener(previous);
        EngineLog::SetPrinting(true);
        Screen::SetDeviceSize({1920, 1080}); // a test may have simulated a phone
        Screen::SetDpi(0);
        Screen::SetInsets({});
    }
    TestWorld(const TestWorld&) = delete;

    void Frame(float seconds = 0.03f) { Engine::Frame(seconds); }
    void Run(float seconds) { // in frames of 0.03 s
        for (double end = Clock::Time() + seconds - 1e-6; Clock::Time() < end;) Frame();
    }
    void Tap(Vec2 place, int finger = 0) {
        CHECK_MESSAGE((Rect{0, 0, Screen::Size().x, Screen::Size().y}.Contains(place)), "a tap outside the screen, at ", place);
        Pointer::Down(place, finger);
        Frame();
        Pointer::Up(place, finger);
        Frame();
    }
    void Tap(const Component& target) { Tap(target.GetRectTransform().WorldRect().Center()); }
    std::vector<std::string> TakeErrors() { return std::exchange(errors, {}); }
    std::vector<std::string> TakeWarnings() { return std::exchange(warnings, {}); }

private:
    EngineLog::Listener previous;
};
