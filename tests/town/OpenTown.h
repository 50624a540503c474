#pragma once
#include "commands/JumpPoints.h"
#include "engine/draw/SceneDrawing.h"
#include "engine/files/Content.h"
#include "tests/town/TownWorld.h"
#include "town/TownScene.h"
#include "ui/helpers/SceneHelpers.h"

// A town's map as the game opens it, without the buttons and popups of the town's screen (TownMain).
struct OpenTown : TownWorld {
    explicit OpenTown(const std::string& playerFields = "", Vec2 window = {1920, 1080}, const char* jumpPoint = nullptr)
        : TownWorld(playerFields) {
        if (jumpPoint) JumpPoints::Run(player.game, player.commands, player.changes, jumpPoint);
        Screen::SetDeviceSize(window);
        auto scene = Content::LoadScene(TownSceneLoader::GetTownSceneInfo(app.player().ActiveTownId()).path);
        Wait([&] { return scene.IsDone(); });
        manager = World::FindFirst<TownManager>();
        manager->Init(app);
        bool isThere = false;
        manager->InitBuildingsAndRegions([&] { isThere = true; });
        Wait([&] { return isThere; });
        Frame();
    }
    template<class Condition> void Wait(Condition&& isThere, float atMost = 30) {
        for (double end = Clock::Time() + atMost; !isThere();) {
            REQUIRE(Clock::Time() < end);
            Frame(1.0f / 60);
            if (afterFrame) afterFrame();
        }
    }
    void RunTask(const UITaskRef& task) {
        bool isOver = false;
        task->onEndQueue.Add([&] { isOver = true; });
        task->StartTask();
        Wait([&] { return isOver; });
    }
    Rect View() const { return CameraExtensions::OrthographicBounds(*manager->scrollView->camera); }
    Vec2 PlaceUnder(Vec2 onScreen) const { return manager->scrollView->camera->ScreenToWorld(onScreen); }

    Ref<TownManager> manager;
    std::function<void()> afterFrame;
};
