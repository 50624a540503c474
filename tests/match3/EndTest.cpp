#include "foundation/EvtType.h"
#include "tests/match3/Board.h"

TEST_CASE("A won level ends in fireworks") {
    struct {
        const char *what, *level;
        int movesLeft, coins;
    } cases[] = {
        {"nothing burns", "board\nR FOX", 0, 50},
        {"each bonus pays", "board\nLINE_H # FOX\n# # #\nLIGHTNING # #\n# # #\nPLANE # #\n# # #\nBIG_BOMB # #", 0, 50 + 2 + 3 + 1 + 3},
        {"harder", "hardness hard\nboard\nBOMB FOX", 0, 100 + 2},
        {"what a lock holds stays", "board\nBOMB+LOCK1 FOX", 0, 50},
        {"a move becomes a bomb, which is new and safe in its first round", "board\nR FOX", 1, 50 + 2 + 2},
        {"no place is left for it", "board\nLINE_H FOX", 1, 50 + 2},
    };
    for (auto& [what, text, movesLeft, coins] : cases) {
        CAPTURE(what);
        auto level =
            std::make_shared<LevelStructure>(LevelText::Parse("moves 9\ncolours R\nflags\ngoal ICE\n" + std::string(text), "level").record);
        level->MovesCount = movesLeft;
        level->BornPoints.reset();
        HeadlessGame game(level, 1);
        game.RunUntilStable();
        CHECK(game.Result() == Match3GameResult::PlayerWin);
        game.PlayToTheEnd();
        CHECK(game.core.EndLevelManager.GetRewardAmount() == coins);
    }
}

struct Events : BoardLiveEvents {
    std::vector<BoardLiveEvent> active;
    std::vector<BoardLiveEvent> Active(DateTime, int) const override { return active; }
};
struct Told : BoardCommands {
    std::string story;
    void StoreWin(GameStatistics& won, int coins, bool) override {
        for (auto& [id, score] : won.eventScores) story += std::to_string(id) + ":" + std::to_string(score) + " ";
        story += std::to_string(coins) + " coins";
    }
    void StoreFirstTryAttempt(int) override { story += "attempt "; }
    void PlayLevel(const LevelDto& level) override { story += std::to_string(level.id); }
};

TEST_CASE("Live events count what happens in a level") {
    Events events;
    events.active = {{.id = 1, .type = EvtType::tournament, .target = TournamentTarget::redGem},
                     {.id = 2, .type = EvtType::tournament, .target = TournamentTarget::allBonuses},
                     {.id = 3, .type = EvtType::bracelet, .gem = BraceletTarget::greenGem},
                     {.id = 4, .type = EvtType::hourCompetition, .competition = HourCompetitionType::rainbowRush},
                     {.id = 5, .type = EvtType::tournament, .target = TournamentTarget::specialGem},
                     {.id = 6, .type = EvtType::firstTry},
                     {.id = 7, .type = EvtType::boatRace, .isOpen = false},
                     {.id = 8, .type = EvtType::tournament, .target = TournamentTarget::redGem, .isOpen = false},
                     {.id = 9, .type = EvtType::piggy},
                     {.id = 10, .type = EvtType::tournament, .target = TournamentTarget::rainbowGem}};
    Told told;
    Board board("moves 2\ngoal COLOR Y 1\nboard\nR R G R R # LINE_H JAR:R G G Y E\nB G R B Y # # # # # # #", 1,
                {.commands = &told, .liveEvents = &events});
    board.Play("swap 2,1 2,0");
    CHECK(board.core.TOM2Manager.GetActiveTOsScores() == std::map<int, int>{{1, 5}, {2, 1}, {3, 0}, {4, 0}, {5, 0}, {10, 1}});
    board.Play("double 6,0"); // destroys a red jar, which doesn't count as a red piece
    const int coins = board.core.EndLevelManager.GetRewardAmount();
    // The scores are written once, when the level ends.
    CHECK(told.story == fmt::format("6:1 1:5 2:1 3:2 4:4 5:1 10:1 9:{} {} coins", 3 * coins, coins));
}

TEST_CASE("Test plays don't count for live events, and cost no first try") {
    Events events;
    events.active = {{.id = 1, .type = EvtType::bracelet, .gem = BraceletTarget::greenGem}, {.id = 2, .type = EvtType::firstTry}};
    const auto level =
        std::make_shared<LevelStructure>(LevelText::Parse("moves 9\ncolours R G\ngoal COLOR R 9\nboard\nR G", "level").record);
    for (bool isWon : {true, false}) {
        Told told;
        GameCore core({.commands = &told, .liveEvents = &events}, StartLevel(level, 0, Match3GameReason::LevelEditor));
        CHECK(core.TOM2Manager.GetActiveTOsScores().empty());
        CHECK((isWon ? core.GameFinishedPlayerWin() : core.GameFinishedPlayerLose()));
        CHECK(core.GameStatistics.eventScores.begin() == core.GameStatistics.eventScores.end());
        CHECK(told.story == "");
    }
}

TEST_CASE("A level that can't be reshuffled costs neither a life nor a try, and offers a retry if there is one") {
    struct Asked : BoardScreens, BoardCommands, BoardPlayer {
        std::string story;
        int progress = 0;
        int CampaignProgress() const override { return progress; }
        void RestorePledgedLife() override { story += "life "; }
        void StoreFirstTryAttempt(int) override { story += "attempt "; }
        void OfferRetry(int) override { story += "retry "; }
        void OfferLevelOfTheDayRetry() override { story += "day "; }
        void SendEvent(const UIEvent& event) override {
            if (event.Is<PredefeatCanceledEvent>()) story += "lost ";
        }
    };
    struct {
        Match3GameReason reason;
        int progress;
        bool hasEnded;
        const char* story;
    } const cases[] = {{Match3GameReason::Common, 3, false, "retry "},
                       {Match3GameReason::Common, 4, false, "life retry "},
                       {Match3GameReason::Common, 4, true, ""},
                       {Match3GameReason::Replay, 4, false, "lost "},
                       {Match3GameReason::LevelOfTheDayEvent, 4, false, "day "}};
    for (auto& [reason, progress, hasEnded, story] : cases) {
        CAPTURE(EnumName(reason));
        Asked asked;
        asked.progress = progress;
        auto level = std::make_shared<LevelStructure>(LevelText::Parse("moves 9\ncolours R G\ngoal COLOR R 9\nboard\nR G", "level").record);
        GameCore core({.player = &asked, .commands = &asked, .screens = &asked}, StartLevel(level, 0, reason));
        if (hasEnded) core.GameFinishedPlayerExited();
        core.OnPreDefeat(DefeatReason::NO_AVAILABLE_MOVES);
        CHECK(asked.story == story);
    }
}

TEST_CASE("Only the first end of a level counts") {
    Told told;
    Board board("moves 5\nboard\nY B", 1, {.commands = &told});
    board.game.RunUntilStable();
    CHECK(board.core.GameFinishedPlayerLose());
    CHECK_FALSE(board.core.GameFinishedPlayerLose());
    CHECK_FALSE(board.core.GameFinishedPlayerWin());
    CHECK_FALSE(board.core.GameFinishedPlayerExited());
    CHECK(told.story == "attempt ");
    CHECK(board.game.Result() == Match3GameResult::PlayerLose);
}

TEST_CASE("Designers can continue a test play with the next or previous level of the level server's list") {
    // The next level is the one with the next higher number in the list. Its newest version is played; if several are the newest, the
    // last of them.
    const LevelsDictionary list = {
        {2, {{.id = 20}}},
        {4, {{.id = 40}}},
        {9, {{.id = 90, .version = 1}, {.id = 91, .version = 3}, {.id = 92, .version = 3}, {.id = 93, .version = 2}}}};
    struct {
        const char *level, *next, *previous;
    } cases[] = {{"2", "40", "92"}, {"4", "92", "20"}, {"5", "92", "40"}, {"9", "20", "40"}};
    auto play = [](const char* number, const LevelsDictionary& levels, void (GameCore::*go)()) {
        Told told;
        const auto level = LevelText::Parse("moves 9\ncolours R\ngoal ICE\nboard\nR G", std::string(number) + ".level").record;
        GameCore core({.commands = &told}, StartLevel(std::make_shared<LevelStructure>(level), 0, Match3GameReason::LevelEditor), levels);
        (core.*go)();
        return told.story;
    };
    for (auto& [level, next, previous] : cases) {
        CHECK(play(level, list, &GameCore::PlayNextLevel) == next);
        CHECK(play(level, list, &GameCore::PlayPreviousLevel) == previous);
    }
    CHECK(play("4", {}, &GameCore::PlayNextLevel) == "");
}
