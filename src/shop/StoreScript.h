#pragma once
#include "engine/JsonValue.h"
#include "shop/Store.h"

// What a store shall do that plays its part from a file; content/store.json says how one is written.
struct StoreScript {
    struct Answer {
        float after = 0;                               // seconds
        bool atRestart = false;
        std::optional<StoreFailure> failure;           // none: the goods
    };
    using Purchase = std::vector<Answer>;              // empty: never an answer

    float ready = 0.5f;                                // seconds until it opens
    std::optional<StoreFailure> fails;                 // the store never opens
    std::string currency = "USD";
    std::map<std::string, Decimal> prices;             // by the products' own part of their id
    std::vector<Purchase> purchases;

    static bool IsPaid(const Purchase& purchase);
    static StoreScript Read(const std::string& text, const std::string& file);          // throws "file:line:column: what is wrong"
};
