#pragma once
#include "commands/core/CommandContext.h"

class TextId0;
struct App;

// Everything that is sold for real money. The columns: the name here; the end of the id in the store; whether the bank sells it;
// whether the goods are kept until the offer that sold them hands them over; the price in US dollars.
// clang-format off
#define IN_APP_PRODUCTS(PRODUCT) \
    PRODUCT(zqTest, "test", true, false, "0") \
    PRODUCT(zqCoinsFor1, "coins_for_1", true, false, "1.19") PRODUCT(zqCoinsFor6, "coins_for_6", true, false, "5.99") \
    PRODUCT(zqCoinsFor12, "coins_for_12", true, false, "11.99") PRODUCT(zqCoinsFor24, "coins_for_24", true, false, "23.99") \
    PRODUCT(zqCoinsFor48, "coins_for_48", true, false, "47.99") PRODUCT(zqCoinsFor90, "coins_for_90", true, false, "89.99") \
    PRODUCT(zqPackFor2_5, "pack_for_2_5", true, false, "2.49") PRODUCT(zqPackFor8, "pack_for_8", true, false, "7.99") \
    PRODUCT(zqPackFor19, "pack_for_19", true, false, "18.99") PRODUCT(zqPackFor38, "pack_for_38", true, false, "37.99") \
    PRODUCT(zqPackFor65, "pack_for_65", true, false, "64.99") PRODUCT(zqPackFor120, "pack_for_120", true, false, "119.99") \
    PRODUCT(zqPiggyFor3, "piggy_for_3", false, false, "3.49") \
    PRODUCT(zqSo1, "so_1", false, true, "1.19") PRODUCT(zqSo2, "so_2", false, true, "2.49") PRODUCT(zqSo3, "so_3", false, true, "3.49") \
    PRODUCT(zqSo4, "so_4", false, true, "4.99") PRODUCT(zqSo5, "so_5", false, true, "5.99") PRODUCT(zqSo6, "so_6", false, true, "6.99") \
    PRODUCT(zqSo7, "so_7", false, true, "8.99") PRODUCT(zqSo8, "so_8", false, true, "9.99") PRODUCT(zqSo9, "so_9", false, true, "10.99") \
    PRODUCT(zqSo10, "so_10", false, true, "11.99") PRODUCT(zqSo12, "so_12", false, true, "14.99") PRODUCT(zqSo16, "so_16", false, true, "18.99") \
    PRODUCT(zqSo18, "so_18", false, true, "21.99") PRODUCT(zqSo19, "so_19", false, true, "22.99") PRODUCT(zqSo20, "so_20", false, true, "23.99") \
    PRODUCT(zqIo1, "io_1", false, true, "0.99") PRODUCT(zqIo1_5, "io_1_5", false, true, "1.49") PRODUCT(zqIo2, "io_2", false, true, "1.99") \
    PRODUCT(zqIo2_5, "io_2_5", false, true, "2.49") PRODUCT(zqIo3, "io_3", false, true, "2.99") PRODUCT(zqIo4, "io_4", false, true, "3.99") \
    PRODUCT(zqIo4_5, "io_4_5", false, true, "4.49") PRODUCT(zqIo5_5, "io_5_5", false, true, "5.49") PRODUCT(zqIo6_5, "io_6_5", false, true, "6.5") \
    PRODUCT(zqIo7_5, "io_7_5", false, true, "7.49") PRODUCT(zqIo8_5, "io_8_5", false, true, "8.49") PRODUCT(zqIo9_5, "io_9_5", false, true, "9.49") \
    PRODUCT(zqIo10_5, "io_10_5", false, true, "10.49") PRODUCT(zqIo11_5, "io_11_5", false, true, "11.49") PRODUCT(zqIo12_5, "io_12_5", false, true, "12.49") \
    PRODUCT(zqIo15_5, "io_15_5", false, true, "15.49") PRODUCT(zqIo18, "io_18", false, true, "17.99") PRODUCT(zqIo19_5, "io_19_5", false, true, "19.49") \
    PRODUCT(zqIo25, "io_25", false, true, "24.99") PRODUCT(zqIo30, "io_30", false, true, "29.99") PRODUCT(zqIo35, "io_35", false, true, "34.99") \
    PRODUCT(zqIo45, "io_45", false, true, "44.99") PRODUCT(zqIo49_5, "io_49_5", false, true, "49.49") PRODUCT(zqIo55, "io_55", false, true, "54.99") \
    PRODUCT(zqIo60, "io_60", false, true, "59.99") PRODUCT(zqIo70, "io_70", false, true, "69.99") PRODUCT(zqIo80, "io_80", false, true, "79.99") \
    PRODUCT(zqIo91, "io_91", false, true, "90.99") PRODUCT(zqIo100, "io_100", false, true, "99.99") PRODUCT(zqIo110, "io_110", false, true, "109.99") \
    PRODUCT(zqIo121, "io_121", false, true, "120.99") PRODUCT(zqIo130, "io_130", false, true, "129.99") \
    PRODUCT(zqGemFevRiv3, "gem_fev_riv_3", false, true, "2.99") PRODUCT(zqGemFevRiv6, "gem_fev_riv_6", false, true, "5.99") \
    PRODUCT(zqGemFevRiv8, "gem_fev_riv_8", false, true, "7.99") PRODUCT(zqGemFevRiv16, "gem_fev_riv_16", false, true, "15.99") \
    PRODUCT(zqGemFevRiv22, "gem_fev_riv_22", false, true, "21.99") PRODUCT(zqGemFevRiv32, "gem_fev_riv_32", false, true, "31.99") \
    PRODUCT(zqGemFevRiv55, "gem_fev_riv_55", false, true, "54.99") PRODUCT(zqGemFevRiv110, "gem_fev_riv_110", false, true, "109.99")
// clang-format on

struct InAppProducts {
#define PRODUCT(name, id, bank, delayed, usd) static const InAppProduct name;
    IN_APP_PRODUCTS(PRODUCT)
#undef PRODUCT
    static constexpr const char* prefix = "zensquarry.";                    // the beginning of each id in the store
    static const std::vector<const InAppProduct*> products, duvadeProducts; // all products; those of personal offers
    // The same products, by their ids.
    static const std::map<std::string, const InAppProduct*> productMap, duvadeProductMap;
};

// The contents of a purchase in the bank.
struct BankIap {
    const InAppProduct* iapProduct;
    std::vector<Reward> rewards;
    std::optional<int> packIcon = {}; // 0 is the picture "pack-1"; none for plain coins
    const TextId0* title = nullptr;
};
struct BankIaps {
    static const std::vector<BankIap> test, packs, coins, all;
    static const BankIap* GetByInAppProductId(const std::string& inAppProductId); // null: the bank doesn't sell it
};

// The shop's data for commands.
class ShopCatalogue : public Catalogue {
public:
    explicit ShopCatalogue(const App& app) : app(app) {}
    const InAppProduct* GetProduct(const std::string& productId) const override;
    const std::vector<Reward>* GetBankPack(const std::string& productId) const override;
    bool IsPiggyBank(const std::string& productId) const override { return productId == InAppProducts::zqPiggyFor3.productId; }
    int PiggyCoinsAtClick(const SimpleProduct& sp) override;
    bool IsPersonalOffer(const std::string& productId) const override { return InAppProducts::duvadeProductMap.contains(productId); }
    const DuvadeBundleIapDto* OnPaySuccess(const SimpleProduct& sp, int purchaseId, const InAppProduct& product) override;

private:
    const App& app;
};
