#pragma once
#include "commands/core/Command.h"

// The life of a live event for one player: it is activated, possibly started by hand, shown, and removed long after its end.

struct ActivateBundleEventCommand {
    static constexpr OldCommandName name{"Core.Commands.Commands.ActivateBundleEventCommand"};
    const BundleEventMeta& eventMeta;
    ARGS(("eventMeta", eventMeta.id))
    void Execute(CommandContext& game, Player& player) const;
};

// Records that the player has started an event. Only hour competitions need this; other events start when they are activated.
struct StartBundleEventCommand {
    static constexpr CommandName name{"Core.Commands.Commands.StartBundleEventCommand"};
    const BundleEventMeta& eventMeta;
    DateTime now;
    ARGS(("eventMeta", eventMeta.id))
    bool Validate(const CommandContext& game) const;
    void Execute(CommandContext& game, Player& player) const;
};

struct BundleEventPopupShownCommand {
    static constexpr CommandName name{"Core.Commands.Events.BundleEventPopupShownCommand"};
    int eventId = 0;
    DateTime timeShown;
    ARGS(eventId, timeShown)
    void Execute(CommandContext&, Player& player) const { player.bundleEvents.Get(eventId).SetLastPopupShownDate(timeShown); }
};

// Removes events that were activated more than 60 days ago and are over. Does nothing without an events file, because only that file
// tells which ones are over.
struct CleanEventsCommand {
    static constexpr CommandName name{"Core.Commands.Events.CleanEventsCommand"};
    ARGS()
    void Execute(CommandContext& game, Player& player) const;
};

struct MarkEventAnimationsCommand {
    static constexpr OldCommandName name{"Core.Commands.Commands.MarkEventAnimationsCommand"};
    int eventId = 0;
    ARGS(eventId)
    void Execute(CommandContext&, Player& player) const {
        EventState& state = player.bundleEvents.Get(eventId);
        state.AddAnimationShown(state.maxWinLevelNum);
    }
};
