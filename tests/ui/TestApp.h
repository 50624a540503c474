#pragma once
#include "commands/core/CommandContext.h"
#include "foundation/Platform.h"
#include "foundation/time/ServerTime.h"
#include "player/PlayerProxy.h"
#include "player/state/PlayerDto.h"
#include "tests/ui/UiWorld.h"
#include "ui/App.h"
#include "ui/effects/FlyGroup.h"
#include "ui/events/UIEventManager.h"

struct TestPlayerListener : PlayerListener {
    void OnEvent(const UIEvent& event) override { UIEventManager::OnEvent(event); }
    void OnSaveError(SaveError, const std::string& reason) override { FAIL_CHECK(reason); }
};
// An App with a new player on a desktop. Changes of the player are sent to the event bus.
struct TestApp {
    TestPlayerListener playerListener;
    PlatformImpl platform = PlatformImpl::DefaultInit();
    PlayerProxy playerProxy{playerListener};
    FlyHub flyHub;
    GameDataModel model;
    LiveEvents events;
    Catalogue catalogue;
    Language language;
    Reports reports;
    CommandContext game{playerProxy, model, events, catalogue, language, reports, playerListener, platform};
    App app{.playerProxy = playerProxy, .platform = platform, .flyHub = flyHub, .model = &model, .game = &game};
    Player* player; // the same object that commands change

    TestApp() {
        auto made = std::make_unique<Player>(platform, "test");
        player = made.get();
        playerProxy.SetPlayer(std::move(made));
    }
    operator App&() { return app; }
};
