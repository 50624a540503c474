#include "engine/Device.h"
#include "engine/Files.h"
#include "engine/GlobalRandom.h"
#include "tests/ContentFolder.h"
#include "tests/Tour.h"
#include "tests/app/GameWorld.h"

TEST_CASE("A stranger with nothing but a finger wins seven levels, loses one and quits one") {
    GameWorld world;
    const auto data = std::filesystem::temp_directory_path() / ("cloverbay-tour-test-" + std::to_string(getpid()));
    Files::SetDataFolder(data.string());
    Device::SetUtcTicks(638'000'000'000'000'000);
    SeedGlobalRandom(1);
    {
        Game game;
        game.Start();
        Tour tour(game);
        tour.Play(7);
        CHECK(tour.won == 7);
        CHECK(tour.quit == 1);
        Content::Forget();
        World::Clear();
    }
    std::filesystem::remove_all(data);
}
