#pragma once
#include <functional>
#include <memory>
#include "engine/Listeners.h"
#include "engine/Task.h"
#include "foundation/UIEvent.h"

class Game;

// What the game is doing: loading the player, showing the start screen, playing a level … There is one current state. Its
// tasks, timers and subscriptions end with it.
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

// Moves from state to state. A move that the table doesn't know is logged and happens all the same.
class FSM {
public:
    template<class T> T* Get() const { return dynamic_cast<T*>(state.get()); }
    BaseState& State() const { return *state; }
    void NextState(std::unique_ptr<BaseState> next);
    // For screens that may only lead away from a state they know; false: the game is elsewhere by now.
    bool NextStateIf(const std::function<bool(const BaseState&)>& isExpected, const std::function<std::unique_ptr<BaseState>()>& makeNext);
    template<class T, class... Args> void Go(Args&&... args) { NextState(std::make_unique<T>(std::forward<Args>(args)...)); }
    void Update();
    void FixedUpdate();
    void Stop();

private:
    std::unique_ptr<BaseState> state;
    std::vector<std::unique_ptr<BaseState>> left;       // freed in the next frame: they may still be at work
    ListenerId listening;
};
