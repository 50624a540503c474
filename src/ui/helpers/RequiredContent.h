#pragma once
#include "engine/files/Content.h"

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
