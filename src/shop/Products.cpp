#include "shop/Products.h"
#include "ui/App.h"
#include "ui/nls/TextId.h"
#include "ui/services/Offers.h"

// The order of the constants in this file matters: each list is built from products and lists that are defined above it.

#define PRODUCT(name, id, bank, delayed, usd)                                                                            \
    const InAppProduct InAppProducts::name{std::string(InAppProducts::prefix) + id, bank, delayed, Decimal::Parse(usd)};
IN_APP_PRODUCTS(PRODUCT)
#undef PRODUCT

#define PRODUCT(name, id, bank, delayed, usd) &InAppProducts::name,
const std::vector<const InAppProduct*> InAppProducts::products{IN_APP_PRODUCTS(PRODUCT)};
#undef PRODUCT
const std::vector<const InAppProduct*> InAppProducts::duvadeProducts = [] {
    std::vector<const InAppProduct*> offers;
    for (auto* product : products)
        if (product->productId.starts_with(std::string(prefix) + "io_")) offers.push_back(product);
    return offers;
}();

static std::map<std::string, const InAppProduct*> ById(const std::vector<const InAppProduct*>& products) {
    std::map<std::string, const InAppProduct*> map;
    for (auto* product : products) map[product->productId] = product;
    return map;
}
const std::map<std::string, const InAppProduct*> InAppProducts::productMap = ById(products),
                                                 InAppProducts::duvadeProductMap = ById(duvadeProducts);

// ---- the bank

static std::vector<Reward> Pack(int coins, int boosters, int picks) {
    std::vector<Reward> rewards{ItemReward::Coins(coins)};
    for (ItemId booster : {ItemId::rainbow, ItemId::bomb, ItemId::rocket}) rewards.push_back(ItemReward(booster, boosters));
    if (picks > 0) rewards.push_back(ItemReward(ItemId::pick, picks));
    return rewards;
}

const std::vector<BankIap> BankIaps::test{{&InAppProducts::zqTest, {ItemReward::Coins(1)}}};
const std::vector<BankIap> BankIaps::packs{
    {&InAppProducts::zqPackFor2_5, Pack(1'500, 1, 0), 0, &TextId::bank_pack_1},
    {&InAppProducts::zqPackFor8, Pack(5'500, 2, 0), 1, &TextId::bank_pack_2},
    {&InAppProducts::zqPackFor19, Pack(12'000, 4, 4), 2, &TextId::bank_pack_3},
    {&InAppProducts::zqPackFor38, Pack(25'000, 8, 8), 3, &TextId::bank_pack_4},
    {&InAppProducts::zqPackFor65, Pack(53'000, 10, 10), 4, &TextId::bank_pack_5},
    {&InAppProducts::zqPackFor120, Pack(110'000, 18, 18), 5, &TextId::bank_pack_6},
};
const std::vector<BankIap> BankIaps::coins{
    {&InAppProducts::zqCoinsFor1, {ItemReward::Coins(1'000)}},   {&InAppProducts::zqCoinsFor6, {ItemReward::Coins(5'500)}},
    {&InAppProducts::zqCoinsFor12, {ItemReward::Coins(12'000)}}, {&InAppProducts::zqCoinsFor24, {ItemReward::Coins(25'000)}},
    {&InAppProducts::zqCoinsFor48, {ItemReward::Coins(53'000)}}, {&InAppProducts::zqCoinsFor90, {ItemReward::Coins(110'000)}},
};
const std::vector<BankIap> BankIaps::all = [] {
    std::vector<BankIap> together;
    for (auto* list : {&test, &packs, &coins}) together.insert(together.end(), list->begin(), list->end());
    return together;
}();
const BankIap* BankIaps::GetByInAppProductId(const std::string& inAppProductId) {
    auto found = std::ranges::find_if(all, [&](auto& iap) { return iap.iapProduct->productId == inAppProductId; });
    return found == all.end() ? nullptr : &*found;
}

// ---- for commands

const InAppProduct* ShopCatalogue::GetProduct(const std::string& productId) const {
    auto found = InAppProducts::productMap.find(productId);
    return found == InAppProducts::productMap.end() ? nullptr : found->second;
}
const std::vector<Reward>* ShopCatalogue::GetBankPack(const std::string& productId) const {
    const BankIap* iap = BankIaps::GetByInAppProductId(productId);
    return iap ? &iap->rewards : nullptr;
}
int ShopCatalogue::PiggyCoinsAtClick(const SimpleProduct& sp) { return app.Get<PaidOffers>().PiggyCoinsAtClick(app, sp); }
const DuvadeBundleIapDto* ShopCatalogue::OnPaySuccess(const SimpleProduct& sp, int purchaseId, const InAppProduct& product) {
    return app.Get<DuvadeModule>().OnPaySuccess(sp, purchaseId, product);
}
