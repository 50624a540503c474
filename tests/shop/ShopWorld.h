#pragma once
#include "engine/files/Files.h"
#include "shop/PayController.h"
#include "shop/Products.h"
#include "shop/ScriptedStore.h"
#include "tests/level/ScreensWorld.h"
#include "ui/events/UIEvents.h"
#include "ui/services/Offers.h"

Feature ShopFeature();

using Lines = std::vector<std::string>;

// A test game that takes its products from the shop's real catalogue, and passes events on to the screens.
struct ShopGame : TestGame {
    explicit ShopGame(const std::string& json) : TestGame(json) {}
    const InAppProduct* GetProduct(const std::string& id) const override { return catalogue->GetProduct(id); }
    const std::vector<Reward>* GetBankPack(const std::string& id) const override { return catalogue->GetBankPack(id); }
    bool IsPiggyBank(const std::string& id) const override { return catalogue->IsPiggyBank(id); }
    int PiggyCoinsAtClick(const SimpleProduct& paid) override { return catalogue->PiggyCoinsAtClick(paid); }
    bool IsPersonalOffer(const std::string& id) const override { return catalogue->IsPersonalOffer(id); }
    const DuvadeBundleIapDto* OnPaySuccess(const SimpleProduct& paid, int purchaseId, const InAppProduct& product) override {
        return catalogue->OnPaySuccess(paid, purchaseId, product);
    }
    void OnEvent(const UIEvent& event) override { UIEventManager::OnEvent(event); }
    Catalogue* catalogue = nullptr;
};

// A player, a scripted store and the shop's services. As in the game, the payment log is in the player's folder.
struct ShopWorld : TemplatesWorld {
    explicit ShopWorld(const std::string& script = R"({"purchases": ["1 deliver"]})", const std::string& playerFields = "")
        : player(R"({"userId":"u1","language":"en")" + playerFields + "}") {
        ShopFeature().addComponents();
        Files::SetDataFolder(player.folder.Text());
        UiManager::Init();
        player.catalogue = &catalogue;
        app.model = &player.tables;
        app.game = &player.game;
        app.changes = &player.changes;
        app.commands = &player.commands;
        ShopFeature().registerServices(app);
        app.Register<DuvadeModule>(offers);
        OpenStore(script);
    }
    // Opens the store as the game does when it starts.
    void OpenStore(const std::string& script) {
        pay.reset();
        pay = std::make_unique<PayControllerImpl>(
            app, std::make_unique<EnginePayService>(std::make_unique<ScriptedStore>(StoreScript::Read(script, "test.json"))));
        pay->onPayWindowClosed.Add([this] { heard.push_back("closed"); });
        app.Register<PayController>(*pay);
        pay->TryInitialize();
    }
    int Coins() const { return player.player().items.GetCoins(); }
    Lines TakeEvents() { return std::exchange(heard, {}); }

    struct Offers : DuvadeModule {
        explicit Offers(Lines& heard) : heard(heard) {}
        void OnPayFailure(const std::string& id, const std::string& reason) override {
            heard.push_back(id.substr(id.find('.') + 1) + " " + reason);
        }
        Lines& heard;
    };
    Lines heard;
    Offers offers{heard};
    ShopGame player;
    FlyHub flyHub;
    App app{player.playerProxy, player.platform, flyHub};
    ShopCatalogue catalogue{app};
    std::unique_ptr<PayControllerImpl> pay;
};
