#pragma once
#include <functional>
#include <memory>
#include <vector>
#include "engine/EngineLog.h"
#include "engine/Ref.h"

// A list of callbacks: the one type for every event that can have several subscribers.
//
//     Listeners<int> onCoins;
//     onCoins.Add(this, [this](int coins) { … });      // removed when its owner is destroyed
//     onCoins(12);
//
// Callbacks run in the order in which they were added. Changes to the list during a call take effect with the next call, but a callback
// whose owner has been destroyed is never called. An exception reaches the caller and skips the remaining callbacks; InvokeAll logs it and
// continues.
struct ListenerId {
    uint64_t number = 0;
    friend bool operator==(ListenerId, ListenerId) = default;
};

template<class... Args> class Listeners {
public:
    using Function = std::function<void(Args...)>;

    Listeners() = default;
    Listeners(const Listeners&) {} // a copied object starts without listeners
    Listeners& operator=(const Listeners&) { return *this; }
    Listeners(Listeners&&) = default;
    Listeners& operator=(Listeners&&) = default;

    ListenerId Add(Function function) { return Add(Ref<const Referable>(), std::move(function), false); }
    ListenerId Add(const Referable* owner, Function function) { return Add(Ref<const Referable>(owner), std::move(function), true); }
    void AddAll(const Listeners& others) {
        for (auto& entry : others.Entries())
            if (!entry.IsGone()) Edit().push_back(entry);
    }
    void Remove(ListenerId id) {
        if (list) std::erase_if(Edit(), [&](auto& entry) { return entry.id == id; });
    }
    void RemoveAll(const Referable* owner) {
        if (list) std::erase_if(Edit(), [&](auto& entry) { return entry.isOwned && entry.owner.get() == owner; });
    }
    void Clear() { list.reset(); }
    size_t Count() const {
        size_t count = 0;
        for (auto& entry : Entries()) count += !entry.IsGone();
        return count;
    }
    explicit operator bool() const { return Count() > 0; }

    void operator()(Args... args) const {
        auto now = list;
        if (!now) return;
        for (auto& entry : *now)
            if (!entry.IsGone()) entry.function(args...);
    }
    void InvokeAll(std::string_view nameInLog, Args... args) const {
        auto now = list;
        if (!now) return;
        for (auto& entry : *now) {
            if (entry.IsGone()) continue;
            try {
                entry.function(args...);
            } catch (...) {
                EngineLog::Error(nameInLog, std::current_exception());
            }
        }
    }

private:
    struct Entry {
        ListenerId id;
        Ref<const Referable> owner;
        bool isOwned;
        Function function;
        bool IsGone() const { return isOwned && !owner; }
    };
    ListenerId Add(Ref<const Referable> owner, Function function, bool isOwned) {
        static uint64_t lastNumber = 0;
        ListenerId id{++lastNumber};
        Edit().push_back({id, std::move(owner), isOwned, std::move(function)});
        return id;
    }
    // Returns the list so that it can be changed, without callbacks whose owner is gone. If the callbacks are being called at the
    // moment, copies the list first, because that call still uses the old one.
    std::vector<Entry>& Edit() {
        if (!list) list = std::make_shared<std::vector<Entry>>();
        else if (list.use_count() > 1) list = std::make_shared<std::vector<Entry>>(*list);
        std::erase_if(*list, [](auto& entry) { return entry.IsGone(); });
        return *list;
    }
    const std::vector<Entry>& Entries() const {
        static const std::vector<Entry> none;
        return list ? *list : none;
    }
    std::shared_ptr<std::vector<Entry>> list;
};
