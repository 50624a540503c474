#pragma once
#include "commands/core/CommandsModule.h"

// Corrects the player's state after a visit during which the device had a wrong date. Only the date of the next visit reveals that.
// Changes that only the date caused are undone, and what the player did counts as done now. If a change could be either, the
// player gets the better result.
struct UndoWrongDateCommand {
    static constexpr CommandName name{"Core.Commands.Shared.UndoWrongDateCommand"};
    const Player &initial, &right;                     // the player's state at the start of the visit, and the state it should have had
    DateTime wrong, now;
    bool isSure = true;                                // false: the date may have been right, so nothing is taken away
    bool isAgain = false;                              // the date was set back at least twice, so no gift is given a second time
    ARGS(wrong, now)
    void Execute(CommandContext&, Player& player) const { Correct(player); }
    void Correct(Player& player) const;
};

// Only the date of a later visit shows that a date was wrong. So this class stores the player's state at the end of each of the
// last visits. When another visit begins, it looks for the visit with the newest date that isn't in the future. The dates of all
// visits after that one count as wrong, and their effects are undone. Two examples, each with the device's dates at successive
// visits:
//
//     Monday, two months later, ten minutes after that, Monday      at the last visit, the second and third date look wrong
//     Tuesday, Monday, Tuesday                                      at the second visit, Tuesday looks wrong; at the third, Monday does
class EarlierVisits {
public:
    static constexpr int64_t leap = 60'000;            // milliseconds; a smaller jump is an everyday correction of the clock
    static constexpr size_t most = 8;

    EarlierVisits() = default;
    explicit EarlierVisits(std::string_view text);     // throws if the text wasn't written by ToText
    std::string ToText() const;
    void Begin(CommandsModule& commands, const CommandContext& game, int64_t now);             // now: in Unix milliseconds

private:
    struct Visit {
        PlayerDto left;                                // the state at the end of the visit
        std::optional<PlayerDto> corrected;            // the state with which the next visit began, if it differs from `left`
    };
    int64_t DateOf(size_t visit) const { return visits[visit].left.lastVisitActionDate; }      // 0 for a new player
    void RepeatAfter(size_t lastRight, CommandsModule& commands, const CommandContext& game, int64_t now);
    size_t FindRight(int64_t now) const;
    bool IsLastWrong(size_t right, int64_t now) const;
    bool WasSetBackTwice() const;
    void ForgetRefuted(int64_t now);
    void ForgetSurplus(int64_t now);
    int64_t last = 0;                                  // the date of the current visit
    std::vector<Visit> visits;                         // oldest first
};
