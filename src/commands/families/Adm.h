#pragma once
#include "commands/core/Command.h"

// Commands with which developers change the player's state. Players can't reach them.
//
//     commands.ExecuteOrFail(AdmUpdateStateCommand{[=](Player& player) { player.piggyBank.coins = 300; }});
//     commands.ExecuteOrFail(AdmEventStateCommand{eventId, [](Player&, EventState& state) { state.finished = true; }});
//
// Such a function can change the objects that it receives. The developer tools have no other way to change the player.

// ---- an action on the whole player

template<FixedName fullName> struct AdmPlayerCommand {
    static constexpr CommandName name{fullName};
    std::function<void(Player&)> action;
    ARGS()
    void Execute(CommandContext&, Player& player) const { action(player); }
};
using AdmAnyActionCommand = AdmPlayerCommand<"Core.Commands.Adm.AdmAnyActionCommand">;
using AdmItemsCommand = AdmPlayerCommand<"Core.Commands.Adm.AdmItemsCommand">;
using AdmRoomDecorsCommand = AdmPlayerCommand<"Core.Commands.Adm.AdmRoomDecorsCommand">;
using AdmTutorialChangePlayerCommand = AdmPlayerCommand<"Core.Commands.Adm.AdmTutorialChangePlayerCommand">;
using AdmUpdateStateCommand = AdmPlayerCommand<"Core.Commands.Adm.AdmUpdateStateCommand">;

// ---- an action on one part, which must exist

struct AdmTutorialCommand {
    static constexpr CommandName name{"Core.Commands.Adm.AdmTutorialCommand"};
    std::function<void(Player&, PlayerTutorial&)> action;
    ARGS()
    void Execute(CommandContext&, Player& player) const { action(player, player.tutorial); }
};

struct AdmFakeTournamentCommand {
    static constexpr CommandName name{"Core.Commands.Adm.AdmFakeTournamentCommand"};
    std::function<void(Player&, PlayerTournaments&)> action;
    ARGS()
    void Execute(CommandContext&, Player& player) const { action(player, player.tournaments); }
};

struct AdmEventStateCommand {
    static constexpr CommandName name{"Core.Commands.Adm.AdmEventStateCommand"};
    int eventId = 0;
    std::function<void(Player&, EventState&)> action;
    ARGS(eventId)
    void Execute(CommandContext&, Player& player) const { action(player, player.bundleEvents.Get(eventId)); }
};

struct AdmRoomDecorCommand {
    static constexpr CommandName name{"Core.Commands.Adm.AdmRoomDecorCommand"};
    int roomDecorId = 0;
    std::function<void(Player&, PlayerRoomDecor&)> action;
    ARGS()
    void Execute(CommandContext&, Player& player) const { action(player, player.roomDecors.GetByIdOrFail(roomDecorId)); }
};

// ---- campaign, items, lives

// Replaces all levels by levels 1 to `progress`, each won at the first attempt.
struct AdmSetCampaignProgressCommand {
    static constexpr CommandName name{"Core.Commands.Adm.AdmSetCampaignProgressCommand"};
    int progress = 0;
    ARGS(progress)
    void Execute(CommandContext&, Player& player) const {
        std::vector<PlayerZqLevel> levels;
        for (int number = 1; number <= progress; ++number) {
            PlayerZqLevel level;
            level.levelNum = number;
            level.complete = true;
            level.attempts = 1;
            levels.push_back(level);
        }
        player.levels.AdmSetAll(std::move(levels));
    }
};

struct AdmSetItemsCommand {
    static constexpr CommandName name{"Core.Commands.Adm.AdmSetItemsCommand"};
    ItemId itemId{};
    int value = 0;
    bool add = false; // true: adds `value` to the present amount; false: replaces it
    ARGS(itemId, value, add)
    void Execute(CommandContext&, Player& player) const {
        add ? player.items.AddAmount(itemId, value) : player.items.SetAmount(itemId, value);
    }
};

// Extends the time in which an item is unlimited, or ends it.
struct AdmSetInfiniteItem {
    static constexpr CommandName name{"Core.Commands.Adm.AdmSetInfiniteItem"};
    ItemId itemId{};
    bool isAdd = false;
    int seconds = 0;
    ARGS(itemId, seconds, ("add", isAdd))
    void Execute(CommandContext&, Player& player) const {
        const std::string id = ItemIdTools::Name(itemId);
        if (isAdd) player.items.AddInfinite(id, seconds);
        else if (player.items.IsInfinite(id)) player.items.AddInfinite(id, -player.items.GetSecondsOfRemainUnlimited(id));
    }
};

// Changes the lives of the active town.
struct AdmSetLivesCommand {
    static constexpr CommandName name{"Core.Commands.Adm.AdmSetLivesCommand"};
    int addLives = 0;            // negative: removes lives
    int addUnlimited = 0;        // seconds
    bool clearUnlimited = false; // ends unlimited lives; `addUnlimited` is then ignored
    ARGS(addLives, addUnlimited, clearUnlimited)
    void Execute(CommandContext&, Player& player) const {
        auto lives = player.lives.ContextNow(player.ActiveTownId(), player.woodenLives.active);
        if (addLives != 0) lives.AddLives(addLives);
        if (clearUnlimited) lives.ClearUnlimitedLives();
        else if (addUnlimited != 0) lives.AddUnlimitedLives(addUnlimited);
    }
};

// ---- live events

// Removes the player's state of the event, including the group of a tournament.
struct AdmRemoveBundleEventCommand {
    static constexpr CommandName name{"Core.Commands.Adm.AdmRemoveBundleEventCommand"};
    int bundleEventId = 0;
    ARGS(bundleEventId)
    void Execute(CommandContext&, Player& player) const {
        player.bundleEvents.Remove(bundleEventId);
        player.tournaments.AdmRemoveActive(bundleEventId);
    }
};

struct AdmSetTntScoreCommand {
    static constexpr CommandName name{"Core.Commands.Adm.AdmSetTntScoreCommand"};
    int tntId = 0;
    int score = 0;
    ARGS(tntId, score)
    void Execute(CommandContext&, Player& player) const { player.tournaments.GetOrAddActive(tntId).score = score; }
};

struct AdmSetHCScoreCommand {
    static constexpr CommandName name{"Core.Commands.Adm.AdmSetHCScoreCommand"};
    int hcId = 0;
    int score = 0;
    ARGS(hcId, score)
    void Execute(CommandContext&, Player& player) const { player.bundleEvents.Get(hcId).hourCompetition.score = score; }
};

struct AdmSetBRScoreCommand { // throws if no race is open
    static constexpr CommandName name{"Core.Commands.Adm.AdmSetBRScoreCommand"};
    int brId = 0;
    int score = 0;
    ARGS(brId, score)
    void Execute(CommandContext&, Player& player) const { player.bundleEvents.Get(brId).boatRace.AdmSetScore(score); }
};

// ---- the rest

struct AdmSetDailyGiftCommand {
    static constexpr CommandName name{"Core.Commands.Adm.AdmSetDailyGiftCommand"};
    std::optional<DateTime> value; // when the gift was opened last; none: never
    ARGS(value)
    void Execute(CommandContext&, Player& player) const { player.dailyGift.openedTime = value; }
};

struct AdmClearSocialCommand {
    static constexpr CommandName name{"Core.Commands.Adm.AdmClearSocialCommand"};
    ARGS()
    void Execute(CommandContext&, Player& player) const { player.social.Clear(); }
};
