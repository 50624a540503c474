#pragma once
#include <map>
#include "engine/json/JsonValue.h"
#include "shop/Store.h"

// The script that a ScriptedStore follows; docs/shop.md says how to write one.
struct StoreScript {
    struct Answer {
        float after = 0; // seconds from the start of the purchase
        bool atRestart = false;
        std::optional<StoreFailure> failure; // none: the goods are delivered
    };
    using Purchase = std::vector<Answer>; // empty: the store never answers

    float ready = 0.5f;                // seconds until the store opens
    std::optional<StoreFailure> fails; // if set, the store never opens, for this reason
    std::string currency = "USD";
    std::map<std::string, Decimal> prices; // prices by the end of the product's id, such as "coins_for_1"
    std::vector<Purchase> purchases;

    static bool IsPaid(const Purchase& purchase);
    static StoreScript Read(const std::string& text, const std::string& file); // throws "file:line:column: what is wrong"
};
