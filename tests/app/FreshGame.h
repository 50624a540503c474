#pragma once
#include "app/Game.h"
#include "engine/Content.h"
#include "engine/Device.h"
#include "engine/GlobalRandom.h"
#include "tests/app/GameWorld.h"

// A game with a data folder of its own, from the first start on.
struct FreshGame : GameWorld {
    FreshGame() {
        Device::SetUtcTicks(638'000'000'000'000'000);
        SeedGlobalRandom(1);
        game = std::make_unique<Game>();
        game->Start();
    }
    ~FreshGame() {
        Content::Forget();
        World::Clear();
        game.reset();
    }
    // The player as a new start would find him.
    PlayerDto Saved() const { return DeserializeToDto(PlayerSave::ReadText(Files::DataFolder() + "/PlayerProgress")); }

    std::unique_ptr<Game> game;
};
