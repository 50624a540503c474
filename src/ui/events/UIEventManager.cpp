#include "ui/events/UIEventManager.h"
#include "engine/scene/SceneObject.h"

UIEventProxy& UIEventProxy::AddTo(SceneObject& object, std::function<void(const UIEvent&)> onEvent) {
    auto& proxy = object.Add<UIEventProxy>();
    proxy.onEvent = std::move(onEvent);
    return proxy;
}
