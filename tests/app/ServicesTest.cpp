#include <filesystem>
#include <fstream>
#include <regex>
#include "tests/app/FreshGame.h"
#include "ui/App.h"

// An interface of src/ui/services does nothing until an implementation is registered. This test fails if somebody has forgotten
// to register an implementation, because the game would never call it.
TEST_CASE("Every service is plugged into the game, except for those that are left out on purpose") {
    const std::map<std::string, std::string> silent = {
        {"LevelSource", "it is App::levels"},
        {"GameFlow", "it is App::flow"},
        {"EventHub", "LiveEventsInfo makes one for each town"},
        {"GamesServiceSdk", "phones have one, this build hasn't"},
        {"OnlineServicesSdk", "this build contains no such SDK"},
        {"CrashReportsSdk", "the same"},
        {"AttributionSdk", "the same"},
        {"AdvertisingIdSdk", "the same"},
        {"PushSdk", "the same"},
        {"FirebaseSdk", "the same"},
        {"FacebookSdk", "the same"},
        {"VkSdk", "the same"},
        {"IgSdk", "the same"},
    };
    FreshGame fresh;
    fresh.ToMap(14);
    std::set<std::string> registered;
    for (auto& [type, service] : fresh.game->app.services) registered.insert(std::regex_replace(type.name(), std::regex("^[0-9]+"), ""));
    const std::regex interface(R"(\n(?:struct|class) (\w+)[^;{]*\{([^}]*?virtual[\s\S]*?)\n\};)");
    int found = 0;
    for (auto& header : std::filesystem::directory_iterator(SOURCE_DIR "/src/ui/services")) {
        std::ifstream file(header.path());
        const std::string text(std::istreambuf_iterator<char>(file), {});
        for (std::sregex_iterator it(text.begin(), text.end(), interface), end; it != end; ++it, ++found) {
            const std::string name = (*it)[1];
            CAPTURE(name);
            CHECK(registered.contains(name) != silent.contains(name));
        }
    }
    CHECK(found > 20);
}
