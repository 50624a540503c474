#pragma once

// What the screens tell each other through their event bus. Each kind of event derives from it.
struct UIEvent {
    virtual ~UIEvent() = default;
};
