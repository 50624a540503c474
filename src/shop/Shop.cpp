#include "commands/core/CommandsModule.h"
#include "commands/families/Adm.h"
#include "engine/files/Files.h"
#include "engine/files/Resources.h"
#include "engine/scene/ComponentFields.h"
#include "foundation/GameSettings.h"
#include "player/gamedata/GiftLinks.h"
#include "shop/AdsService.h"
#include "shop/BankPopup.h"
#include "shop/BuyBoostersPopup.h"
#include "shop/LivesPopups.h"
#include "shop/PayController.h"
#include "shop/PayTracking.h"
#include "shop/ScriptedStore.h"
#include "ui/App.h"
#include "ui/Feature.h"
#include "ui/rewards/PrizeBoxes.h"
#include "ui/services/LiveEventsInfo.h"

// GameSettings::store is "none", "scripted" (which uses our own store.json), or the path of another such file.
static std::unique_ptr<PayService> MakePayService() {
    const std::string& store = GameSettings::Get().store;
    if (store.empty() || store == "none") return std::make_unique<StubPayService>();
    const bool isOurs = store == "scripted";
    const auto text = isOurs ? Resources::LoadText("store.json") : Files::ReadOrFail(store);
    if (!text) throw IoError("store.json is missing among the game's content");
    return std::make_unique<EnginePayService>(std::make_unique<ScriptedStore>(StoreScript::Read(*text, isOurs ? "store.json" : store)));
}

struct ShopService : Shop, LivesPopups {
    explicit ShopService(App& app) : app(app) {}
    bool HasBank() const override { return BankPopup::CanOpen(app); }
    CommonPopup* MaybeOpenBank(App& app, const Component* from) override { return BankPopup::MaybeOpen(app, from); }
    CommonPopup* CreateBuyBoosters(App& app, ItemId itemId, const std::string& offerId, const std::string& descriptionTextId) override {
        return &Templates::Create<BuyBoostersPopup>().Init(app, itemId, offerId, descriptionTextId);
    }
    CommonPopup* CreateMaxLives(App& app) override { return Create<MaxLivesPopup>(app); }
    CommonPopup* CreateNoLives(App& app) override { return Create<NoLivesPopup>(app); }
    CommonPopup* CreateCommonLives(App& app) override { return Create<CommonLivesPopup>(app); }

private:
    template<class Popup> static Popup* Create(App& app) {
        return &Templates::Create<Popup>().Init(app, app.Get<WoodenLivesModule>().SidePanel());
    }
    App& app;
};

// For screenshots: the longest price in any store.
struct SamplePrices : PayController {
    bool HasStore() const override { return true; }
    std::optional<StorePrice> GetPrice(const std::string&) const override { return PriceUtils::Price("IDR", Decimal(1'990'000)); }
};
static void FillBank(SceneObject& copy, App& app) {
    if (!app.Get<PayController>().HasStore()) app.Register<PayController>(std::make_shared<SamplePrices>());
    copy.Need<BankPopup>().Init(app, nullptr);
}

template<class Popup> static void FillLives(SceneObject& copy, App& app, int lives) {
    app.commands->ExecuteOrFail(AdmSetLivesCommand{lives - app.game->Lives().GetCurrentLivesNoInf()});
    copy.Need<Popup>().Init(app, nullptr);
}

struct ShopAdmService : AdmShop {
    bool IsAvailable() const override { return true; }
    UITaskRef CreateGiftLink(App& app) override { return ChestRewardsPopup::ForGiftLink(app, GiftLinks::Gifts().front()); }
    const InAppProduct* GetSmallestCoinsProduct() override { return &InAppProducts::zqCoinsFor1; }
};

static void RegisterShop(App& app) {
    app.Register<PayController>(std::make_shared<PayControllerImpl>(app, MakePayService()));
    app.Register(std::make_shared<PayTrackingService>(app));
    auto shop = std::make_shared<ShopService>(app);
    app.Register<Shop>(shop);
    app.Register<LivesPopups>(shop);
    app.Register<AdmShop>(std::make_shared<ShopAdmService>());
    FakeAdsProvider::fakeAdsEnabled = app.platform.isDev;
    auto ads = std::make_shared<AdsService>(app, std::make_unique<FakeAdsProvider>());
    app.Register<Ads>(ads);
    app.Register<AdmAds>(ads);
}

Feature ShopFeature() {
    return {
        .addComponents = ComponentTypes::Add<BankPopup, BankIapSlot, BankRewardItem, BankButtonNextSlot, BankUserCoinsIcon,
                                             BuyBoostersPopup, CommonLivesPopup, MaxLivesPopup, NoLivesPopup>,
        .samples =
            {
                {"BuyBoostersPopup",
                 [](SceneObject& copy, App& app) {
                     copy.Need<BuyBoostersPopup>().Init(app, ItemId::bomb, "bombShopOffer", "popup.addbooster.bomb.description");
                 }},
                {"CommonLivesPopup", [](SceneObject& copy, App& app) { FillLives<CommonLivesPopup>(copy, app, 3); }},
                {"MaxLivesPopup", [](SceneObject& copy, App& app) { FillLives<MaxLivesPopup>(copy, app, 5); }},
                {"NoLivesPopup", [](SceneObject& copy, App& app) { FillLives<NoLivesPopup>(copy, app, 0); }},
                {"BankPopup", FillBank},
            },
        .registerServices = RegisterShop,
    };
}
