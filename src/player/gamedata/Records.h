#pragma once
#include "foundation/Decimal.h"

// Records that the shop and the competitions hand to commands.

// A product of the platform's store.
struct InAppProduct {
    std::string productId;
    bool bank = false;                                 // pays out a pack of the bank
    bool delayed = false;                              // waits until the offer that sold it pays it out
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
