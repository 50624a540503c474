#pragma once

// What the screens tell each other through their event bus. Each kind of event derives from it.
struct UIEvent {
    virtual ~UIEvent() = default;
    template<class Event> const Event* As() const { return dynamic_cast<const Event*>(this); }      // null: another kind
    template<class Event> bool Is() const { return As<Event>() != nullptr; }
};
