#pragma once
#include "commands/core/Command.h"

// Races of five players: each won level moves a boat by one step, and `levelsToWin` steps finish the race.

enum class BoatRaceStartContext { autoStart, manual, panel }; // how the race was started, for analytics
ENUM_NAMES(BoatRaceStartContext, ("auto", autoStart), manual, panel)

struct BRCreateSessionCommand {
    static constexpr CommandName name{"Core.Commands.Commands.BoatRace.BRCreateSessionCommand"};
    int bundleId = 0;
    std::string groupId; // see BoatRaceSession
    DateTime now;
    BoatRaceStartContext startContext{};
    ARGS(groupId, now, bundleId)
    bool Validate(const CommandContext& game) const { return game.player().bundleEvents.Contains(bundleId); }
    void Execute(CommandContext& game, Player& player) const;
};

struct BRAddScoreCommand {
    static constexpr CommandName name{"Core.Commands.Commands.BoatRace.BRAddScoreCommand"};
    int bundleId = 0;
    int scoreToAdd = 0;
    DateTime now;
    ARGS(bundleId, scoreToAdd)
    bool Validate(const CommandContext& game) const;
    void Execute(CommandContext& game, Player& player) const;
};

// Stores the group's latest table. The scores in this table determine when the race is over.
struct BRUpdateScoresCommand {
    static constexpr CommandName name{"Core.Commands.Commands.BoatRace.BRUpdateScoresCommand"};
    int bundleId = 0;
    std::vector<CompetitionTableRow> competitors; // including the player
    DateTime now;
    ARGS(bundleId, ("competitors", DescribeCompetitors()), now)
    bool Validate(const CommandContext& game) const;
    void Execute(CommandContext& game, Player& player) const;
    std::string DescribeCompetitors() const;
};

// Records that the server has closed the group.
struct BRSetFinishedCommand {
    static constexpr CommandName name{"Core.Commands.Commands.BoatRace.BRSetFinishedCommand"};
    int bundleId = 0;
    ARGS(bundleId)
    bool Validate(const CommandContext& game) const;
    void Execute(CommandContext&, Player& player) const { player.bundleEvents.Get(bundleId).boatRace.SetFinished(true); }
};

// Ends the race when the player takes the prize.
struct BRFinishSessionCommand {
    static constexpr CommandName name{"Core.Commands.Commands.BoatRace.BRFinishSessionCommand"};
    int bundleId = 0;
    int playerPlace = 0;
    ARGS(bundleId, playerPlace)
    bool Validate(const CommandContext& game) const { return game.player().bundleEvents.Contains(bundleId); }
    void Execute(CommandContext&, Player& player) const {
        BoatRaceEventState& race = player.bundleEvents.Get(bundleId).boatRace;
        race.FinishSession();
        race.SetLastSessionPlace(playerPlace <= BoatRaceEventState::prizes ? std::optional(playerPlace) : std::nullopt);
    }
};
