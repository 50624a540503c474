#pragma once
#include <functional>
#include <memory>
#include "engine/Listeners.h"
#include "engine/Task.h"
#include "foundation/UIEvent.h"

class Game;

// One state of the game, such as loading the player, showing the start screen or playing a level. There is one current state, and
// its tasks, timers and subscriptions end with it.
class BaseState : public Owner {
public:
    explicit BaseState(Game& game) : game(game) {}
    virtual void OnEnter() {}
    virtual void OnUpdate() {}
    virtual void OnFixedUpdate() {}
    virtual void OnExit() {}
    virtual void OnUiEvent(const UIEvent&) {}
    virtual void OnWinScreenClosed() {}

protected:
    Game& game;
};

// Changes from one state to the next. A change that isn't in the table in Fsm.cpp is logged as an error, but still happens.
class FSM {
public:
    template<class T> T* Get() const { return dynamic_cast<T*>(state.get()); }
    BaseState& State() const { return *state; }
    void NextState(std::unique_ptr<BaseState> next);
    // Changes the state if `isExpected` accepts the current one. Otherwise returns false.
    bool NextStateIf(const std::function<bool(const BaseState&)>& isExpected, const std::function<std::unique_ptr<BaseState>()>& makeNext);
    template<class T, class... Args> void Go(Args&&... args) { NextState(std::make_unique<T>(std::forward<Args>(args)...)); }
    void Update();
    void FixedUpdate();
    void Stop();

private:
    std::unique_ptr<BaseState> state;
    std::vector<std::unique_ptr<BaseState>> left; // freed in the next frame, because their code may still be running
    ListenerId listening;
};
