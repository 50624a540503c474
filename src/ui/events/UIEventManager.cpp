#include "ui/events/UIEventManager.h"
#include "engine/scene/SceneObject.h"

static Listeners<const UIEvent&> uiEventHandlers;

void UIEventManager::OnEvent(const UIEvent& event) { uiEventHandlers.InvokeAll("UIEventManager", event); }
ListenerId UIEventManager::Subscribe(const Referable* owner, std::function<void(const UIEvent&)> handler) {
    return uiEventHandlers.Add(owner, std::move(handler));
}
void UIEventManager::Unsubscribe(ListenerId id) { uiEventHandlers.Remove(id); }
size_t UIEventManager::SubscriberCount() { return uiEventHandlers.Count(); }

UIEventProxy& UIEventProxy::AddTo(SceneObject& object, std::function<void(const UIEvent&)> onEvent) {
    auto& proxy = object.Add<UIEventProxy>();
    proxy.onEvent = std::move(onEvent);
    return proxy;
}
