#pragma once
#include <filesystem>
#include <fstream>
#include "app/Game.h"
#include "engine/Device.h"
#include "engine/Engine.h"
#include "engine/EngineLog.h"
#include "engine/GlobalRandom.h"
#include "engine/files/Content.h"
#include "engine/files/Files.h"
#include "engine/scene/World.h"
#include "tests/helpers/Hand.h"

// Runs the whole game with the saves in a folder, from a given time on and with the same random numbers each time. Logged errors are
// counted and printed to stderr.
class GameSession {
public:
    GameSession(const std::string& folder, int64_t utcTicks) {
        former = EngineLog::SetListener([this](const LogLine& line) {
            if (line.level == LogLevel::error) {
                ++errors;
                std::fprintf(stderr, "%s\n", line.ToString().c_str());
            }
        });
        Files::SetDataFolder(folder);
        Clock::Reset();
        Pointer::Forget();
        Device::SetUtcTicks(utcTicks);
        SeedGlobalRandom(1);
        Start();
    }
    ~GameSession() {
        End();
        EngineLog::SetListener(former);
    }
    GameSession(const GameSession&) = delete;

    Game& StartAgain(float hoursLater = 0) { // with the same player
        End();
        Device::SetUtcTicks(Device::UtcTicks() + static_cast<int64_t>(hoursLater * 3600) * Device::ticksPerSecond);
        Start();
        return *game;
    }
    Game& StartAnew() { // with a new player and a new device id, unknown to any server
        const std::string folder = Files::DataFolder();
        End();
        std::filesystem::remove_all(folder);
        Files::SetDataFolder(folder);
        std::ofstream(folder + "/DeviceId") << std::filesystem::path(folder).filename().string() << ++newcomers;
        Start();
        return *game;
    }
    std::unique_ptr<Game> game;
    int errors = 0;

private:
    void Start() {
        game = std::make_unique<Game>();
        game->Start();
        // Waits until the game server has sent the player's progress. Without a server, the progress is available immediately.
        for (int i = 0; i < 10 * 60 && !game->playerProxy.HasPlayer(); ++i) Hand::body->Frame();
    }
    void End() {
        Content::Forget();
        World::Clear();
        game.reset();
    }
    EngineLog::Listener former;
    int newcomers = 0;
};
