#pragma once
#include "app/Game.h"
#include "app/StartScreens.h"
#include "commands/JumpPoints.h"
#include "commands/families/Adm.h"
#include "engine/files/Content.h"
#include "tests/app/GameWorld.h"
#include "tests/helpers/SameDay.h"

// A game that starts for the first time, with an empty data folder.
struct FreshGame : GameWorld {
    explicit FreshGame(StatsModule* stats = nullptr) {
        BeginSameDay();
        game = std::make_unique<Game>(stats);
        game->Start();
    }
    ~FreshGame() { End(); }
    void StartAgain() { // with the same player
        End();
        game = std::make_unique<Game>();
        game->Start();
    }
    // Runs the game from its first frame to the start screen.
    AppStartScreen& ToStartScreen() {
        Run(1);
        World::FindFirst<AppStartGDPRScreen>()->acceptBtn->Press();
        Run(0.6f);
        return *World::FindFirst<AppStartScreen>();
    }
    // Goes to the map as a player who has won that many levels, or who has come to a certain point in the story (JumpPoints.h).
    void ToMap(int levelsWon) {
        ToMap([&] { game->commands.ExecuteOrFail(AdmSetCampaignProgressCommand{levelsWon}); });
    }
    void ToMap(const char* jumpPoint) {
        ToMap([&] { JumpPoints::Run(game->context, game->commands, game->changes, jumpPoint); });
    }
    void ToMap(const std::function<void()>& makeProgress) {
        AppStartScreen& start = ToStartScreen();
        makeProgress();
        game->townScenes.LoadSceneIfNotLoaded();
        Run(1);
        start.playBtn->Press();
        Run(1.5f);
    }
    // The player as the next start would load it.
    PlayerDto Saved() const { return DeserializeToDto(PlayerSave::ReadText(Files::DataFolder() + "/PlayerProgress")); }

    std::unique_ptr<Game> game;

private:
    void End() {
        Content::Forget();
        World::Clear();
        game.reset();
    }
};
