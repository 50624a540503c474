#include "engine/Engine.h"
#include "engine/Clock.h"
#include "engine/Loop.h"
#include "engine/draw/DrawComponents.h"
#include "engine/draw/Style.h"
#include "engine/motion/Tween.h"
#include "engine/scene/ComponentFields.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"
#include "engine/sound/AudioSource.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/UiComponents.h"

void Engine::Start() {
    ComponentTypes::Add<Transform, RectTransform, AudioSource>();
    AddDrawComponentTypes();
    AddControlComponentTypes();
    Style::Load();
}

void Engine::Frame(double realSeconds) {
    Clock::Step(realSeconds);
    Pointer::Process();
    for (int i = Clock::FixedSteps(); i > 0; --i) World::RunFixedUpdate();
    World::RunStarted();
    World::RunUpdate();
    Loop::RunWaits();
    Tweens::Update(Clock::FrameTime());
    World::RunLateUpdate();
    Mixer::Update(Clock::FrameTime());
    Layout::RebuildChanged();
    World::DestroyMarked();
    Loop::RunEndOfFrame();
}
