#pragma once
#include <functional>
#include "foundation/GameSettings.h"

// Changes the settings for as long as this object exists.
struct WithSettings {
    explicit WithSettings(const std::function<void(GameSettings&)>& change) {
        GameSettings settings = before;
        change(settings);
        GameSettings::Set(settings);
    }
    ~WithSettings() { GameSettings::Set(before); }
    const GameSettings before = GameSettings::Get();
};
