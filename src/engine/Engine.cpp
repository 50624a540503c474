#include "engine/Engine.h"
#include "engine/Clock.h"
#include "engine/Loop.h"
#include "engine/draw/DrawComponents.h"
#include "engine/draw/Style.h"
#include "engine/motion/Tween.h"
#include "engine/scene/ComponentFields.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"

void Engine::Start() {
    ComponentTypes::Add<Transform, RectTransform>();
    AddDrawComponentTypes();
    Style::Load();
}

void Engine::Frame(double realSeconds) {
    Clock::Step(realSeconds);
    for (int i = Clock::FixedSteps(); i > 0; --i) World::RunFixedUpdate();
    World::RunStarted();
    World::RunUpdate();
    Loop::RunWaits();
    Tweens::Update(Clock::FrameTime());
    World::RunLateUpdate();
    World::DestroyMarked();
    Loop::RunEndOfFrame();
}
