#pragma once
#include "foundation/ResourcesHelper.h"

// What a town is made of, waited for until it is there. A damaged file is no trouble with the connection, and the player is told so.
namespace TownContent {

void SetDamagedPopup(std::function<void(std::function<void()> onRetry)> popup);         // the popup belongs to a higher folder
Pending<> TellDamaged();                                // done when the player wants to try again

template<class HandleFn> auto LoadUntilThere(HandleFn handleFn) -> Task<std::invoke_result_t<HandleFn>> {
    for (;;) {
        auto handle = co_await Addrs::LoadUntilThere(handleFn, true);
        if (!handle.IsBroken()) co_return handle;
        co_await TellDamaged();
    }
}
inline auto Loader(Owner& owner) {                      // for those who are handed one
    return [&owner](auto handleFn, auto onCompleteSucceed) {
        auto load = [](auto handleFn, auto onCompleteSucceed) -> Task<> {
            onCompleteSucceed(co_await LoadUntilThere(std::move(handleFn)));
        };
        owner.Start(load(std::move(handleFn), std::move(onCompleteSucceed)));
    };
}

}
