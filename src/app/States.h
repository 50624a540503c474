#pragma once
#include "app/Fsm.h"
#include "match3/board/GameCore.h"
#include "player/state/Constants.h"
#include "town/TownScene.h"

// The states of the game, in the order in which a player meets them.

// ---- the start

class PlayerLoadingState : public BaseState {
public:
    using BaseState::BaseState;
    std::string Describe() const override { return "PlayerLoadingState"; }
    void OnEnter() override;

private:
    Task<> Load();
};

// Runs once, right after the player was loaded: sets language and sound, begins the visit, migrates an older save.
class AppInitState : public BaseState {
public:
    using BaseState::BaseState;
    std::string Describe() const override { return "AppInitState"; }
    void OnEnter() override;
};

// Loads the town behind the loading picture, so that it appears immediately after "play".
class InitialTownLoaderState : public BaseState {
public:
    using BaseState::BaseState;
    std::string Describe() const override { return "InitialTownLoaderState"; }
    void OnEnter() override;

private:
    Task<> Load();
};

class StartScreenState : public BaseState {
public:
    static constexpr float backupTime = 3, delayTime = 0.1f; // seconds: longest wait for the advertising id; pause after it
    using BaseState::BaseState;
    std::string Describe() const override { return "StartScreenState"; }
    void OnEnter() override;

private:
    Task<> Open();
    void ReportInstallReferrer();
    void ShowStartScreen();
    void LoadEvents();
    void OnPlayClicked();
    Task<> SkipTutorial();
    bool eventsAreLoading = false;
};

// Loads a scene without a curtain, and then enters the given state.
class SceneLoaderState : public BaseState {
public:
    SceneLoaderState(Game& game, std::string scene, std::unique_ptr<BaseState> next)
        : BaseState(game),
          scene(std::move(scene)),
          next(std::move(next)) {}
    std::string Describe() const override { return "SceneLoaderState"; }
    void OnEnter() override { Start(Load()); }
    void OnExit() override;

private:
    Task<> Load();
    const std::string scene;
    std::unique_ptr<BaseState> next;
};

class ToMatch3StartFirstLevelState : public BaseState {
public:
    using BaseState::BaseState;
    std::string Describe() const override { return "ToMatch3StartFirstLevelState"; }
    void OnEnter() override;
};

// ---- behind the curtain, which starts to close as soon as one of these states is created

class ToMatch3LoaderState : public BaseState {
public:
    ToMatch3LoaderState(Game& game, StartLevel start) : BaseState(game), start(std::move(start)) { Start(Load()); }
    std::string Describe() const override { return "ToMatch3LoaderState"; }

private:
    Task<> Load();
    const StartLevel start;
};

// Loads a town: behind the curtain when the player comes from a level, by train when they come from the other town.
class ToTownLoaderState : public BaseState {
public:
    enum class Transition { curtain, train };
    ToTownLoaderState(Game& game, TownOpenConfig config, Transition transition = Transition::curtain); // throws for an unknown town
    std::string Describe() const override { return "ToTownLoaderState"; }

private:
    Task<> Load();
    const TownOpenConfig config;
    const TownSceneInfo& town;
    const Transition transition;
};

class ToRoomDecorState : public BaseState {
public:
    ToRoomDecorState(Game& game, std::string sceneAddress);
    std::string Describe() const override { return "ToRoomDecorState"; }

private:
    Task<> Load();
    const std::string sceneAddress;
};

// ---- playing

// Plays a level. The level is destroyed together with this state.
class Match3State : public BaseState {
public:
    Match3State(Game& game, std::unique_ptr<GameCore> core) : BaseState(game), core(std::move(core)) {}
    std::string Describe() const override { return "Match3State"; }
    void OnEnter() override;
    void OnUpdate() override;
    void OnFixedUpdate() override { core->FixedUpdate(); }
    void OnExit() override;
    void OnUiEvent(const UIEvent& event) override;
    void OnWinScreenClosed() override { LeaveLevel(); }

private:
    void LeaveLevel();
    void PlayerLose();
    void StoreEnd(bool incrementAttempts = true);
    std::unique_ptr<GameCore> core;
};

class LevelEditorState : public BaseState {
public:
    static constexpr const char* scene = Constants::LevelEditorSceneName;
    using BaseState::BaseState;
    std::string Describe() const override { return "LevelEditorState"; }
    void OnEnter() override;
    void OnUpdate() override;
    void OnExit() override;
};

class TownState : public BaseState {
public:
    using BaseState::BaseState;
    std::string Describe() const override { return "TownState"; }
    void OnEnter() override;
};

// The player decorates a room. The room's own screen decides what follows.
class RoomDecorGameState : public BaseState {
public:
    using BaseState::BaseState;
    std::string Describe() const override { return "RoomDecorGameState"; }
    void OnEnter() override;
};
