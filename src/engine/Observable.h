#pragma once
#include "engine/Listeners.h"

// A value that notifies its listeners when it changes.
//
//     Observable<int> coins = 5;
//     coins.Subscribe(this, [this](int value) { label->SetText(value); });     // called immediately, then at every change
template<class T> class Observable {
public:
    Observable() = default;
    Observable(T value) : value(std::move(value)) {}
    Observable(const Observable&) = default; // copies the value, not the listeners
    Observable& operator=(const Observable& other) { return *this = other.value; }

    const T& Get() const { return value; }
    operator const T&() const { return value; }
    void Set(T next) {
        if (value == next) return;
        value = std::move(next);
        onChange(value);
    }
    Observable& operator=(T next) {
        Set(std::move(next));
        return *this;
    }

    // Subscribing is const, because code that may read the value may also subscribe to its changes.
    ListenerId Subscribe(const Referable* owner, std::function<void(const T&)> function) const {
        function(value);
        return onChange.Add(owner, std::move(function));
    }
    ListenerId Subscribe(std::function<void(const T&)> function) const {
        function(value);
        return onChange.Add(std::move(function));
    }
    void Unsubscribe(ListenerId id) const { onChange.Remove(id); }
    size_t ListenerCount() const { return onChange.Count(); }

private:
    T value{};
    mutable Listeners<const T&> onChange;
};
