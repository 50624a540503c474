#include "commands/core/CommandsModule.h"
#include "commands/families/Adm.h"
#include "foundation/EvtType.h"
#include "offers/DuvadeOfferPopup.h"
#include "offers/Piggy.h"
#include "offers/SegmentOfferPopup.h"
#include "offers/StepPopups.h"
#include "shop/Products.h"
#include "ui/Feature.h"
#include "ui/services/Shop.h"

std::vector<DuvadeOfferDto> FakeOfferPack();

// A store with very long prices, so that screenshots of the offers show whether the prices fit.
struct LongPrices : PayController {
    bool HasStore() const override { return true; }
    std::optional<StorePrice> GetPrice(const std::string&) const override { return StorePrice{"IDR", "1990000", "IDR 1,990,000"}; }
};

template<class Play> static const BundleEventMeta& Begin(App& app, EvtType type, Play play) {
    app.Register<PayController>(std::make_shared<LongPrices>());
    const DateTime now = ServerTime::GetUtcNow();
    constexpr int id = 77;
    auto& events = app.game->events.loaded.emplace();
    events.push_back({.id = id,
                      .tpe = type,
                      .name = EnumName(type),
                      .start = now - TimeSpan::FromDays(1),
                      .pass = now + TimeSpan::FromHours(29),
                      .end = now + TimeSpan::FromHours(29),
                      .durationMinutes = 24 * 60});
    app.commands->ExecuteOrFail(AdmAnyActionCommand{[&](Player& player) {
        player.bundleEvents.Remove(id);
        player.bundleEvents.Add(EventState(id, now - TimeSpan::FromHours(3)));
        play(player, player.bundleEvents.Get(id));
    }});
    return events[0];
}

static void ShowPiggy(SceneObject& copy, App& app, int coins) {
    copy.Need<PiggyPopup>().Init(app, Begin(app, EvtType::piggy, [=](Player& player, EventState&) { player.piggyBank.coins = coins; }));
}

static void ShowHouse(SceneObject& copy, App& app) {
    const BundleEventMeta& meta =
        Begin(app, EvtType::segmentOffer, [](Player&, EventState& state) { state.segmentOffer.boughtProducts = {0}; });
    const std::vector<Reward> small{ItemReward::Coins(1500), ItemReward(ItemId::bomb, 2), ItemReward(ItemId::hammer, 1)};
    const std::vector<Reward> large{ItemReward::Coins(3500), ItemReward(ItemId::rainbow, 4), ItemReward(ItemId::hammer, 5),
                                    ItemReward(ItemId::bomb, 9)};
    copy.Need<SegmentOfferPopup>().Init(
        app, meta,
        {.products = {
             {nullptr, {}, {UnlimitedLivesReward(1800)}}, {&InAppProducts::zqSo1, 50, small}, {&InAppProducts::zqSo2, 60, large}}});
}

Samples OfferSamples() {
    return {
        {"PiggyPopup", [](SceneObject& copy, App& app) { ShowPiggy(copy, app, 4400); }},
        {"PiggyTutorial", [](SceneObject& copy, App&) { copy.Need<PiggyTutorial>().Init(); }},
        {"PiggyEventBtn",
         [](SceneObject& copy, App& app) {
             copy.Need<PiggyEventBtn>().Init(
                 app, Begin(app, EvtType::piggy, [](Player& player, EventState&) { player.piggyBank.coins = 2400; }));
         }},
        {"GemFeverScreen",
         [](SceneObject& copy, App& app) {
             copy.Need<GemFeverPopup>().Init(
                 app, Begin(app, EvtType::gemFever, [](Player&, EventState& state) { state.gemFever.currentLevel = 3; }));
         }},
        {"GemRiverScreen",
         [](SceneObject& copy, App& app) {
             copy.Need<GemRiverPopup>().Init(
                 app, Begin(app, EvtType::gemRiver, [](Player&, EventState& state) { state.gemRiver.currentLevel = 3; }));
         }},
        {"SegmentOfferPopup", ShowHouse},
        {"DuvadeOfferPopup",
         [](SceneObject& copy, App& app) {
             app.Register<PayController>(std::make_shared<LongPrices>());
             copy.Need<DuvadeOfferPopup>().Init(app, FakeOfferPack()[2]);
         }},
    };
}
