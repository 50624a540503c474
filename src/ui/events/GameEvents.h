#pragma once
#include "engine/Listeners.h"
#include "engine/scene/SceneObject.h"

class GameCore;

// Events with a channel for each type: unlike on the event bus (UIEventManager), a handler receives only the type it asked for.
//
//     GameEvents<LessonStarted>::Fire({lesson});
//     GameEventHandler::AddTo<LessonStarted>(object, [](const LessonStarted& event) { … });
struct GameEvent {
    virtual ~GameEvent() = default;
};
struct GameEventWithHandler : GameEvent { // Handle applies the event to the level being played
    virtual void Handle(GameCore& gameCore) const = 0;
};

template<class A> class GameEvents {
public:
    static void Fire(const A& event) { handlers.InvokeAll("GameEvents", event); }
    static inline Listeners<const A&> handlers;
};

class EventHandler {
public:
    virtual ~EventHandler() = default;
    virtual void Subscribe() = 0;
    virtual void UnSubscribe() = 0;
};

// Subscribes a handler for exactly as long as its object is enabled.
class GameEventHandler : public Component {
public:
    template<class A> class HandlerImpl : public EventHandler {
    public:
        explicit HandlerImpl(std::function<void(const A&)> handler) : handler(std::move(handler)) {}
        ~HandlerImpl() override { UnSubscribe(); }
        void Subscribe() override { id = GameEvents<A>::handlers.Add(handler); }
        void UnSubscribe() override { GameEvents<A>::handlers.Remove(id); }

    private:
        std::function<void(const A&)> handler;
        ListenerId id;
    };

    template<class A> static GameEventHandler& AddTo(SceneObject& object, std::function<void(const A&)> handler) {
        auto& component = object.Add<GameEventHandler>();
        component.SetHandler(std::make_unique<HandlerImpl<A>>(std::move(handler)));
        return component;
    }
    void SetHandler(std::unique_ptr<EventHandler> newHandler) {
        handler = std::move(newHandler);
        if (isListening) handler->Subscribe();
    }

    void OnEnabled() override {
        isListening = true;
        if (handler) handler->Subscribe();
    }
    void OnDisabled() override {
        isListening = false;
        if (handler) handler->UnSubscribe();
    }

private:
    std::unique_ptr<EventHandler> handler;
    bool isListening = false;
};
