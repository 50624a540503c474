#include "engine/Engine.h"
#include <chrono>
#include "engine/Clock.h"
#include "engine/Loop.h"
#include "engine/draw/DrawComponents.h"
#include "engine/draw/SceneDrawing.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Style.h"
#include "engine/draw/Window.h"
#include "engine/motion/Animator.h"
#include "engine/motion/Particles.h"
#include "engine/motion/Tween.h"
#include "engine/overlay/Gui.h"
#include "engine/scene/ComponentFields.h"
#include "engine/scene/CoverParent.h"
#include "engine/scene/TemplateReader.h"
#include "engine/scene/World.h"
#include "engine/sound/AudioSource.h"
#include "engine/ui/ControlComponents.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/WindowInput.h"

void Engine::Start() {
    ComponentTypes::Add<Transform, RectTransform, CoverParent, AudioSource, Animator, Particles>();
    TemplateReader::AddShortForm("cover", "CoverParent");
    AddDrawComponentTypes();
    AddControlComponentTypes();
    Style::Load();
}

// Runs before anything else in a frame, so that code that places objects on a canvas finds it at the window's current size.
static void FitCanvases() {
    static Vec2 fittedTo;
    if (std::exchange(fittedTo, Screen::Size()) == Screen::Size()) return;
    for (Canvas* canvas : World::FindAll<Canvas>()) canvas->FitToScreen();
}

static bool isNewPicture = false; // whether the last frame has drawn something that the window doesn't show yet

void Engine::Frame(double realSeconds, bool draws) {
    FitCanvases();
    Clock::Step(realSeconds);
    Pointer::Process();
    for (int i = Clock::FixedSteps(); i > 0; --i) World::RunFixedUpdate();
    World::RunStarted();
    World::RunUpdate();
    Loop::RunWaits();
    Animator::UpdateAll(Clock::FrameTime());
    Tweens::Update(Clock::FrameTime());
    World::RunLateUpdate();
    Animator::UpdateAll(0, true); // otherwise, what a tween has just shown would be drawn once without its animation
    Mixer::Update(Clock::FrameTime());
    Layout::RebuildChanged();
    Gui::Pass();
    // Some browsers and graphics drivers lose the window's picture without reporting it. So at least one of 60 frames is drawn.
    if (Clock::Frame() % 60 == 0) Window::isOutdated = true;
    isNewPicture = draws && SceneDrawing::Draw();
    World::DestroyMarked();
    Loop::RunEndOfFrame();
}

static std::function<bool()> isQuietNow;
void Engine::HalveFrameRateWhile(std::function<bool()> isQuiet) { isQuietNow = std::move(isQuiet); }

bool Engine::RunIteration() {
    using Time = std::chrono::steady_clock;
    static Time::time_point last = Time::now(), busy = last; // `busy`: when the game was last touched, or not quiet
    bool hasInput = false;
    const bool wantsToLeave = Window::PollEvents([&](const SDL_Event& event) { hasInput = true, HandleWindowEvent(event); });
    const Time::time_point now = Time::now();
    if (hasInput || !isQuietNow || !isQuietNow()) busy = now;
    const bool isSeen = Window::IsSeen();
    Frame(std::chrono::duration<double>(now - std::exchange(last, now)).count(), isSeen);
    if (isNewPicture) Window::Present();
    // Finding the button below the mouse takes as long as everything else in a frame of the town, so a resting mouse is checked less often.
    if (hasInput || Clock::Frame() % 10 == 0) ShowCursor();
    // As long as new pictures are presented, the display's refresh rate limits the frame rate. This wait only saves battery: it skips
    // every second frame when the game has been quiet for a while, without any input. A hidden window still runs ten frames a second,
    // so that downloads and clocks continue.
    const bool rests = now - busy > std::chrono::seconds(15);
    const double seconds = !isSeen ? 0.1 : (rests ? 1.8 : isNewPicture ? 0.8 : 1) / Screen::RefreshRate();
    DelayUntil(now + std::chrono::duration_cast<Time::duration>(std::chrono::duration<double>(seconds)));
    return !wantsToLeave;
}
