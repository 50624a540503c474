#include "tests/helpers/Killer.h"
#include <chrono>
#include <thread>
#include <doctest/doctest.h>
#include "engine/files/AtomicWrite.h"
#include "engine/files/Files.h"
#include "tests/helpers/TempFolder.h"

TEST_CASE("Random kills reveal data that is saved in two steps, and report no fault if it is saved in one") {
    const TempFolder place;
    const std::string folder = place.Text();
    const std::string price = folder + "/price", goods = folder + "/goods";
    for (bool inHalves : {true, false}) {
        CAPTURE(inHalves);
        Killer killer(folder);
        Killer::Life life;
        life.prepare = [&] { std::filesystem::remove_all(folder); };
        life.play = [&] {
            AtomicWrite(price, inHalves ? "paid" : "paid, received");
            if (!inHalves) return;
            std::this_thread::sleep_for(std::chrono::milliseconds(1)); // long enough for a kill between the two writes
            AtomicWrite(goods, ", received");
        };
        life.dies = [](SplitMix& random) { return Killer::Moment{random.NextInt(0, 4), random.NextInt(0, 500)}; };
        life.startAgain = [&] { return Files::Read(price).value_or("") + Files::Read(goods).value_or(""); };
        life.allows = [](const Killer::Copy& copy) {
            return copy.isOver ? std::vector<std::string>{"paid, received"} : std::vector<std::string>{"", "paid, received"};
        };
        killer.Kill(30, life);
        CHECK(killer.kills == 30);
        CHECK((killer.lost > 0) == inHalves);
    }
}
