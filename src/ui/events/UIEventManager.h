#pragma once
#include "engine/Listeners.h"
#include "engine/scene/Component.h"
#include "foundation/UIEvent.h"

// One bus for everything that the screens may want to know: an amount has changed, prices are there, a purchase has come in.
// Everybody hears every event and picks its own:
//
//     void OnUiEvent(const UIEvent& event) override {
//         if (event.Is<PricesLoadedEvent>()) ShowPrices();
//         if (auto* changed = event.As<ItemAmountChangedEvent>()) …
//     }
//
// Events are told at once and in the order of subscription. A handler that fails is logged and stops nobody.
class UIEventManager {
public:
    static void OnEvent(const UIEvent& event);
    static ListenerId Subscribe(const Referable* owner, std::function<void(const UIEvent&)> handler);
    static void Unsubscribe(ListenerId id);
    static size_t SubscriberCount();                                       // for leak tests
};

// A plain object that listens when it chooses to, and no longer than it lives.
class UIEventSubscriber : public Referable {
public:
    void Subscribe() {
        id = UIEventManager::Subscribe(this, [this](const UIEvent& event) { OnUiEvent(event); });
    }
    void Unsubscribe() { UIEventManager::Unsubscribe(id); }
    virtual void OnUiEvent(const UIEvent& event) = 0;

private:
    ListenerId id;
};

// A component, of whatever kind, that listens while it is enabled.
template<class Base> class HearsUiEvents : public Base {
public:
    void OnEnabled() override {
        id = UIEventManager::Subscribe(this, [this](const UIEvent& event) { OnUiEvent(event); });
    }
    void OnDisabled() override { UIEventManager::Unsubscribe(id); }
    virtual void OnUiEvent(const UIEvent&) {}

private:
    ListenerId id;
};
using UIEventComponent = HearsUiEvents<Component>;

// Hands events to a function while its object is enabled.
class UIEventProxy : public UIEventComponent {
public:
    std::function<void(const UIEvent&)> onEvent;
    static UIEventProxy& AddTo(SceneObject& object, std::function<void(const UIEvent&)> onEvent);
    void OnUiEvent(const UIEvent& event) override {
        if (onEvent) onEvent(event);
    }
};
