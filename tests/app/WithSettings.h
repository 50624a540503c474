#pragma once
#include <functional>
#include "foundation/GameSettings.h"

// Other settings for the length of a test.
struct WithSettings {
    explicit WithSettings(const std::function<void(GameSettings&)>& change) {
        GameSettings settings = before;
        change(settings);
        GameSettings::Set(settings);
    }
    ~WithSettings() { GameSettings::Set(before); }
    const GameSettings before = GameSettings::Get();
};
