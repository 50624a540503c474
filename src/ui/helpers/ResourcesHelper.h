#pragma once
#include "engine/files/Content.h"
#include "engine/scene/World.h"

// Creates copies of content that ships with the game, by resource path. If something is missing, it throws or logs an error.
namespace ResourcesHelper {

SceneObject& InstantiateTemplate(const std::string& templatePath); // throws if there is no such template
SceneObject& InstantiateUITemplate(const std::string& ui);         // ui: path below "Prefabs/Ui/"

// Both add a copy as a root of the scene. The first places the copy where the original is in the world. The second keeps the
// original's local position, which then counts from the world's origin.
SceneObject& CloneChildSceneObject(const SceneObject& original);
inline SceneObject& CloneSceneObject(const SceneObject& original) { return original.Copy(); }

SpriteRef LoadIcon(const std::string& iconId); // below "Sprites/Icons/"; empty and logged when missing
SpriteRef LoadSprite(const std::string& path);

// Both find the only component of type T, even if it is hidden. The first searches the scene, the second the loaded templates.
template<class T> T* FindFirstComponentBehaviourOnScene() { return World::FindFirst<T>(true); }
template<class T> T* FindFirstComponentBehaviourNullScene() { return World::FindInTemplates<T>(); }

}

// Calls a function when remote content has loaded successfully (engine/files/Content.h), unless the owner is destroyed first.
namespace RemoteContentUtils {

template<class Handle, class F> Task<> CallOnSuccess(Handle handle, F onCompleteSucceed) {
    co_await handle.Done();
    if (handle.Status() == LoadStatus::succeeded) onCompleteSucceed(handle);
}
template<class Handle, class F> void OnCompleteSucceed(Owner& owner, Handle asyncOpHandle, F onCompleteSucceed) {
    owner.Start(CallOnSuccess(std::move(asyncOpHandle), std::move(onCompleteSucceed)));
}

}

// For content that the game can't continue without: a popup asks the player to try again until it is loaded. Damaged files have
// a popup of their own, because the connection isn't the problem.
//
//     Addrs::MustLoad(*this, [] { return Content::LoadTemplate("House"); }, [this](auto& house) { Show(*house.Result()); });
namespace Addrs {

using ConnectionErrorPopup = std::function<void(std::function<void()> onRetry)>;
void SetConnectionErrorPopup(ConnectionErrorPopup popup); // set by a higher layer, which contains the popup
void SetDamagedPopup(ConnectionErrorPopup popup);
Pending<> AskToRetry(bool isDamaged = false); // completes when the player chooses to try again

template<class HandleFn> auto LoadWithRetries(HandleFn handleFn, bool orBroken = false) -> Task<std::invoke_result_t<HandleFn>> {
    for (;;) {
        auto handle = handleFn();
        co_await handle.Done();
        if (handle.Status() == LoadStatus::succeeded || (orBroken && handle.IsBroken())) co_return handle;
        co_await AskToRetry(handle.IsBroken());
    }
}
template<class HandleFn, class F> void MustLoad(Owner& owner, HandleFn handleFn, F onCompleteSucceed) {
    auto load = [](HandleFn handleFn, F onCompleteSucceed) -> Task<> {
        auto handle = co_await LoadWithRetries(std::move(handleFn));
        onCompleteSucceed(handle);
    };
    owner.Start(load(std::move(handleFn), std::move(onCompleteSucceed)));
}
inline auto Loader(Owner& owner) { // MustLoad for this owner, to pass as a parameter
    return [&owner](auto handleFn, auto onCompleteSucceed) { MustLoad(owner, std::move(handleFn), std::move(onCompleteSucceed)); };
}
inline Task<> LoadScene(std::string path) {
    co_await LoadWithRetries([path] { return Content::LoadScene(path); });
}
inline Task<bool> LoadSceneUnlessBroken(std::string path) { // false if the scene's file exists, but can't be read
    const auto scene = co_await LoadWithRetries([path] { return Content::LoadScene(path); }, true);
    co_return !scene.IsBroken();
}

}
