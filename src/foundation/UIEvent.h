#pragma once

// The base of all events that screens send to each other through the event bus.
struct UIEvent {
    virtual ~UIEvent() = default;
    template<class Event> const Event* As() const { return dynamic_cast<const Event*>(this); } // null if it is of another type
    template<class Event> bool Is() const { return As<Event>() != nullptr; }
};
