#pragma once
#include "engine/Content.h"
#include "engine/scene/World.h"

// Copies of what ships with the game, by resource path. What is missing is never passed over in silence.
namespace ResourcesHelper {

SceneObject& InstantiateTemplate(const std::string& templatePath);          // throws when there is none
SceneObject& InstantiateUITemplate(const std::string& ui);                  // below "Prefabs/Ui/"

// Copies at the top of the scene: where the original is seen, or with its place in its parent taken as one in the world.
SceneObject& CloneChildSceneObject(const SceneObject& original);
inline SceneObject& CloneSceneObject(const SceneObject& original) { return original.Copy(); }

SpriteRef LoadIcon(const std::string& iconId);                              // below "Sprites/Icons/"; empty and logged when missing
SpriteRef LoadSprite(const std::string& path);

// For what there is one of: hidden ones too. The second looks only into templates that are loaded.
template<class T> T* FindFirstComponentBehaviourOnScene() { return World::FindFirst<T>(true); }
template<class T> T* FindFirstComponentBehaviourNullScene() { return World::FindInTemplates<T>(); }

}

// What to do when content has come from far away (engine/Content.h). It ends with its owner.
namespace RemoteContentUtils {

template<class Handle, class F> Task<> CallOnSuccess(Handle handle, F onCompleteSucceed) {
    co_await handle.Done();
    if (handle.Status() == LoadStatus::succeeded) onCompleteSucceed(handle);
}
template<class Handle, class F> void OnCompleteSucceed(Owner& owner, Handle asyncOpHandle, F onCompleteSucceed) {
    owner.Start(CallOnSuccess(std::move(asyncOpHandle), std::move(onCompleteSucceed)));
}

}

// For content without which the game can't go on: the player is asked to try again until it is there. A damaged file is no
// trouble with the connection, and he is told so.
//
//     Addrs::MustLoad(*this, [] { return Content::LoadTemplate("House"); }, [this](auto& house) { Show(*house.Result()); });
namespace Addrs {

using ConnectionErrorPopup = std::function<void(std::function<void()> onRetry)>;
void SetConnectionErrorPopup(ConnectionErrorPopup popup);                   // the popup belongs to a higher folder
void SetDamagedPopup(ConnectionErrorPopup popup);
Pending<> AskToRetry(bool isDamaged = false); // done when the player wants to

template<class HandleFn> auto LoadUntilThere(HandleFn handleFn, bool orBroken = false) -> Task<std::invoke_result_t<HandleFn>> {
    for (;;) {
        auto handle = handleFn();
        co_await handle.Done();
        if (handle.Status() == LoadStatus::succeeded || (orBroken && handle.IsBroken())) co_return handle;
        co_await AskToRetry(handle.IsBroken());
    }
}
template<class HandleFn, class F> void MustLoad(Owner& owner, HandleFn handleFn, F onCompleteSucceed) {
    auto load = [](HandleFn handleFn, F onCompleteSucceed) -> Task<> {
        auto handle = co_await LoadUntilThere(std::move(handleFn));
        onCompleteSucceed(handle);
    };
    owner.Start(load(std::move(handleFn), std::move(onCompleteSucceed)));
}
inline auto Loader(Owner& owner) {                                          // the same, for those who are handed a loader
    return [&owner](auto handleFn, auto onCompleteSucceed) { MustLoad(owner, std::move(handleFn), std::move(onCompleteSucceed)); };
}
inline Task<> LoadScene(std::string path) {
    co_await LoadUntilThere([path] { return Content::LoadScene(path); });
}
inline Task<bool> LoadSceneUnlessBroken(std::string path) {                 // false: it is there, but can't be read
    const auto scene = co_await LoadUntilThere([path] { return Content::LoadScene(path); }, true);
    co_return !scene.IsBroken();
}

}
