#pragma once
#include "commands/core/CommandsModule.h"

// The last visit had a wrong date, as the one after it shows. What the date alone has changed is taken back, and what the player did
// counts as done now. Where nobody can tell the two apart it errs in favour of the player.
struct UndoWrongDateCommand {
    static constexpr CommandName name{"Core.Commands.Shared.UndoWrongDateCommand"};
    const Player &began, &before;                      // as the visit began, and as it should have begun
    DateTime wrong, now;
    bool isSure = true;                                // else that date may have been right: nothing is taken away
    bool isAgain = false;                              // dates were set back before: no gift comes twice for that
    ARGS(wrong, now)
    void Execute(CommandContext&, Player& player) const { Correct(player); }
    void Correct(Player& player) const;
};

// Nothing tells that a date is wrong but the next one. So this remembers how the last visits have left the player. When another one
// begins, the newest date that has come was right, and all that happened after that visit had wrong dates: they are taken back.
//
//     Monday, two months later, ten minutes after that, Monday      all stands as the first Monday left it
//     Tuesday, Monday, Tuesday                                      that Monday Tuesday looks wrong; an hour later Monday does
//
// In the second row the player has on Monday what they had on Tuesday, moved by a day, and on Tuesday exactly what they had.
class EarlierVisits {
public:
    static constexpr int64_t leap = 60'000;            // milliseconds; less is a clock that is set every day
    static constexpr size_t most = 8;

    EarlierVisits() = default;
    explicit EarlierVisits(std::string_view text);     // throws for what ToText hasn't written
    std::string ToText() const;
    void Begin(CommandsModule& commands, const CommandContext& game, int64_t now);             // Unix milliseconds

private:
    struct Visit {
        PlayerDto left;                                // as it left the player
        std::optional<PlayerDto> corrected;            // how the next one began, where that differs
    };
    int64_t DateOf(size_t visit) const { return visits[visit].left.lastVisitActionDate; }      // 0: the time before the first visit
    size_t FindRight(int64_t now) const;
    bool IsLastWrong(size_t right, int64_t now) const;
    bool WasSetBackTwice() const;
    void ForgetSome(int64_t now);
    int64_t last = 0;                                  // the date of the visit that has not ended yet
    std::vector<Visit> visits;                         // oldest first
};
