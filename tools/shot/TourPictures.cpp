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
#include "tests/ConsoleWalk.h"

using Moment = std::function<void(const std::string&)>;
using Way = std::string (*)(Game& game, const Moment& onMoment, const int& errors);       // answers what there is to say at its end

static const std::map<std::string, Way> ways = {
    {"tour", [](Game& game, const Moment& onMoment, const int& errors) {
         Tour tour(game, onMoment);
         tour.PlayAll();
         return tour.Summary(errors);
     }},
    {"console", [](Game& game, const Moment& onMoment, const int& errors) {
         DeveloperHand hand;
         ConsoleWalk walk(game, hand, onMoment);
         walk.PlayAll();
         return walk.Summary(errors);
     }}};

bool IsTour(const std::string& name) { return ways.contains(name); }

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
        if (line.level == LogLevel::error) ++errors, std::fprintf(stderr, "%s: %s\n", order.name.c_str(), line.ToString().c_str());
    });
    {
        Game game;
        game.Start();
        auto draw = [&](const std::string& moment) {
            order.save(fmt::format("{}-{:02}-{}", order.name, ++number, moment), SceneDrawing::DrawPicture(order.width, order.height));
        };
        std::puts(ways.at(order.name)(game, draw, errors).c_str());
        Content::Forget();
        World::Clear();
    }
    EngineLog::SetListener(listener);
    fs::remove_all(data);
    if (errors > 0) throw Error("Errors were logged on the way");
}
