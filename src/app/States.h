#pragma once
#include "app/Fsm.h"
#include "match3/board/GameCore.h"

// The states of the game, in the order in which a player meets them.

class PlayerLoadingState : public BaseState {
public:
    using BaseState::BaseState;
    std::string Describe() const override { return "PlayerLoadingState"; }
    void OnEnter() override { Start(Load()); }

private:
    Task<> Load();
};

// Everything that needs a player once: language, sound, the visit, an older save.
class AppInitState : public BaseState {
public:
    using BaseState::BaseState;
    std::string Describe() const override { return "AppInitState"; }
    void OnEnter() override;
};

// Behind the loading picture, so that the town is there at once after "play".
class InitialTownLoaderState : public BaseState {
public:
    using BaseState::BaseState;
    std::string Describe() const override { return "InitialTownLoaderState"; }
    void OnEnter() override { Start(Load()); }

private:
    Task<> Load();
};

class StartScreenState : public BaseState {
public:
    using BaseState::BaseState;
    std::string Describe() const override { return "StartScreenState"; }
    void OnEnter() override;

private:
    void ShowStartScreen();
    void OnPlayClicked();
};

class ToMatch3LoaderState : public BaseState {
public:
    ToMatch3LoaderState(Game& game, StartLevel start) : BaseState(game), start(std::move(start)) {}
    std::string Describe() const override { return "ToMatch3LoaderState"; }
    void OnEnter() override { Start(Load()); }

private:
    Task<> Load();
    const StartLevel start;
};

// A level is played. It belongs to this state.
class Match3State : public BaseState {
public:
    Match3State(Game& game, std::unique_ptr<GameCore> core) : BaseState(game), core(std::move(core)) {}
    std::string Describe() const override { return "Match3State"; }
    void OnEnter() override;
    void OnUpdate() override { core->Update(); }
    void OnFixedUpdate() override { core->FixedUpdate(); }
    void OnExit() override;
    void OnUiEvent(const UIEvent& event) override;
    void OnWinScreenClosed() override;
    void StoreWonLevel() override;

private:
    void LeaveLevel();
    void PlayerLose();
    void ExecuteFinishCommand(bool incrementAttempts);
    std::unique_ptr<GameCore> core;
};

class ToTownLoaderState : public BaseState {
public:
    ToTownLoaderState(Game& game, std::shared_ptr<const GameStatistics> lastLevel) : BaseState(game), lastLevel(std::move(lastLevel)) {}
    std::string Describe() const override { return "ToTownLoaderState"; }
    void OnEnter() override { Start(Load()); }

private:
    Task<> Load();
    const std::shared_ptr<const GameStatistics> lastLevel;      // null: from no level
};

class TownState : public BaseState {
public:
    TownState(Game& game, bool offersLevel) : BaseState(game), offersLevel(offersLevel) {}
    std::string Describe() const override { return "TownState"; }
    void OnEnter() override;

private:
    const bool offersLevel;                             // a level was just won: the next one presents itself
};
