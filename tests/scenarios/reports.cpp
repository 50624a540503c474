#include <filesystem>
#include "engine/json/JsonValue.h"
#include "foundation/GameSettings.h"
#include "shop/BankPopup.h"
#include "tests/helpers/ShopCustomer.h"

// A player whose reports can't be sent yet. Each report is on the disk as soon as the call that makes it returns, so no crash loses it.

namespace {

constexpr int visits = 4;

int CountVisits(const std::string& folder) {
    int count = 0;
    for (const std::string& name : Files::List(folder)) {
        if (name == "current") continue;
        const JsonValue batch = JsonValue::Parse(Files::ReadOrFail(folder + "/" + name), name);
        for (const JsonValue& event : batch["events"].Items())
            count += event["eventData"].Find("actionType") && event["eventData"]["actionType"].Text() == "bankShow";
    }
    return count;
}

// The game stores two reports of each visit to the bank: first one for its own statistics, then one for the service that makes
// offers. So a visit is reported completely as soon as the second report is stored.
std::string Look(ScriptedPlayer&) {
    const int own = CountVisits(Files::DataFolder() + "/stat2"), offers = CountVisits(Files::DataFolder() + "/stat-duvade");
    if (own < offers) throw Error(fmt::format("{} visits were reported to one service, {} to the other", own, offers));
    return fmt::format("{} visits to the bank wait", offers);
}

std::string Play(ScriptedPlayer& player) {
    ShopCustomer customer(player);
    customer.GoToMap();
    for (int i = 0; i < visits; ++i) {
        player.AllOrNothing("a report", [&] {
            player.Tap(*customer.Town().coinsPane->rootClickable);
            player.Wait<BankPopup>();
        });
        player.Tap(*player.Wait<BankPopup>().closeBtn);
        player.WaitUntilGone<BankPopup>();
    }
    return Look(player);
}

void TellNobody(GameSettings& settings) {
    settings.reportsServer = settings.offersServer = "http://127.0.0.1:9";
    settings.offersKey = std::string(64, '0');
}

}

static const Way reports({.begins = ShopCustomer::visit,
                          .store = "scripted",
                          .settings = TellNobody,
                          .ends = "4 visits to the bank wait",
                          .play = Play,
                          .look = Look});
