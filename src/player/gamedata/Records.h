#pragma once
#include <optional>
#include "engine/Decimal.h"
#include "engine/Fields.h"

// Records that the shop and the competitions pass to commands.

// A product of the platform's store.
struct InAppProduct {
    std::string productId;
    bool bank = false;    // whether the bank (BankPopup, the shop for coins) sells the product
    bool delayed = false; // whether its goods are credited later, by the offer that sold it
    Decimal revenueInUsd;
};

// One player in the table of a competition.
struct CompetitionTableRow {
    std::string userId;
    std::optional<std::string> fbUserId;
    std::string nick;
    std::optional<int> avatarEmbedded;
    bool cheater = false;
    int score = 0;
    FIELDS(userId, fbUserId, nick, avatarEmbedded, cheater, score)
};
