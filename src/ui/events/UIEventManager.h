#pragma once
#include "engine/Listeners.h"
#include "engine/scene/Component.h"
#include "foundation/UIEvent.h"

// The event bus for everything that screens may need to know: an amount has changed, prices have been loaded, a purchase has arrived.
// Every subscriber receives every event and picks those that it needs:
//
//     void OnUiEvent(const UIEvent& event) override {
//         if (event.Is<PricesLoadedEvent>()) ShowPrices();
//         if (auto* changed = event.As<ItemAmountChangedEvent>()) …
//     }
//
// Events are delivered immediately, in the order of subscription. If a handler throws, the error is logged and the others still run.
class UIEventManager {
public:
    static void OnEvent(const UIEvent& event);
    static ListenerId Subscribe(const Referable* owner, std::function<void(const UIEvent&)> handler);
    static void Unsubscribe(ListenerId id);
    static size_t SubscriberCount(); // for tests that look for leaks
};

// The base of subscribers that aren't components. They call Subscribe and Unsubscribe themselves; destroying one also unsubscribes it.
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

// Adds the event bus to a component class: the component receives all events while it is enabled.
template<class Base> class UIEventReceiver : public Base {
public:
    void OnEnabled() override {
        id = UIEventManager::Subscribe(this, [this](const UIEvent& event) { OnUiEvent(event); });
    }
    void OnDisabled() override { UIEventManager::Unsubscribe(id); }
    virtual void OnUiEvent(const UIEvent&) {}

private:
    ListenerId id;
};
using UIEventComponent = UIEventReceiver<Component>;

// Passes events to a function while its object is enabled.
class UIEventProxy : public UIEventComponent {
public:
    std::function<void(const UIEvent&)> onEvent;
    static UIEventProxy& AddTo(SceneObject& object, std::function<void(const UIEvent&)> onEvent);
    void OnUiEvent(const UIEvent& event) override {
        if (onEvent) onEvent(event);
    }
};
