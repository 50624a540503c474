#pragma once
#include <functional>
#include "foundation/GameSettings.h"

// Changes the game's settings for as long as this object exists. Further changes are undone at its end, too.
struct WithSettings {
    WithSettings() = default;
    explicit WithSettings(const std::function<void(GameSettings&)>& change) {
        GameSettings settings = before;
        change(settings);
        GameSettings::Set(settings);
    }
    ~WithSettings() { GameSettings::Set(before); }
    WithSettings(const WithSettings&) = delete;

private:
    const GameSettings before = GameSettings::Get();
};
