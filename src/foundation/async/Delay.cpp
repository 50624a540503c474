#include "foundation/async/Delay.h"
#include "engine/scene/SceneObject.h"

static Owner& HostIn(Ref<SceneObject>& held, const char* name) {
    if (!held) {
        held = SceneObject::New(name);
        held->KeepAcrossScenes();
    }
    return *held->transform;
}

Owner& AsyncUtils::GetBehavior() {
    static Ref<SceneObject> host;
    return HostIn(host, "EngineHttpClient");
}

Async<> AsyncUtils::Delay(float seconds) {
    return Async<>(
        [seconds](Async<>::Completion done) { GetBehavior().Invoke(seconds, [done] { done(Async<>::Result::Right(Unit::Default)); }); });
}

static Task<> CallAtEndOfFrame(std::function<void()> callback) {
    co_await EndOfFrame();
    if (callback) callback();
}

void DelayUtils::CallOnNextFrame(std::function<void()> callback) {
    static Ref<SceneObject> host;
    HostIn(host, "DelayUtils").Start(CallAtEndOfFrame(std::move(callback)));
}
