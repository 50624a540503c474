#pragma once
#include "match3/board/GameStatistics.h"
#include "tests/commands/EventGame.h"
#include "tests/ui/UiWorld.h"
#include "ui/App.h"
#include "ui/effects/FlyGroup.h"
#include "ui/screens/UiBase.h"
#include "ui/services/Flow.h"

// Records which level, or which part of the game, would be opened next.
struct Roads : GameFlow {
    void PlayLevel(StartLevel start) override { level = start.level->LevelId; }
    void GoToTown(std::shared_ptr<const GameStatistics>) override {}
    void OnWinScreenClosed() override {}
    void GoToTownByTrain() override { ++journeys; }
    int level = 0, journeys = 0;
};

// A player and the services that screens use, without the rest of the game.
struct PlayerWorld : UiWorld {
    explicit PlayerWorld(const std::string& playerFields = "") : player(playerFields) {
        UiManager::Init();
        app.model = &player.tables;
        app.game = &player.game;
        app.flow = &roads;
        app.commands = &player.commands;
        app.commandsOld = &player.commandsOld;
    }

    EventGame player;
    Roads roads;
    FlyHub flyHub;
    App app{player.playerProxy, player.platform, flyHub};
};
