#include "tools/shot/TourPictures.h"
#include <filesystem>
#include <unistd.h>
#include "engine/Clock.h"
#include "engine/Content.h"
#include "engine/EngineLog.h"
#include "engine/Files.h"
#include "engine/draw/SceneDrawing.h"
#include "engine/draw/Screen.h"
#include "tests/SameDay.h"
#include "tests/Tour.h"

void DrawTour(const TourOrder& order) {
    namespace fs = std::filesystem;
    const fs::path data = fs::temp_directory_path() / ("cloverbay-tour-" + std::to_string(getpid()));
    fs::remove_all(data);
    Files::SetDataFolder(data.string());
    Clock::Reset();
    BeginSameDay();
    Screen::SetDeviceSize({static_cast<float>(order.width), static_cast<float>(order.height)});

    int errors = 0, number = 0;
    auto listener = EngineLog::SetListener([&](const LogLine& line) {
        if (line.level == LogLevel::error) ++errors, std::fprintf(stderr, "tour: %s\n", line.ToString().c_str());
    });
    {
        Game game;
        game.Start();
        Tour tour(game, [&](const std::string& moment) {
            order.save(fmt::format("tour-{:02}-{}", ++number, moment), SceneDrawing::DrawPicture(order.width, order.height));
        });
        tour.PlayAll();
        std::puts(tour.Summary(errors).c_str());
        Content::Forget();
        World::Clear();
    }
    EngineLog::SetListener(listener);
    fs::remove_all(data);
    if (errors > 0) throw Error("Errors were logged on the way");
}
