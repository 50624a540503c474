#pragma once
#include <string>
#include <vector>
#include "match3/board/GameCore.h"

// Plays a level without a screen, for command-line programs, bots and tests. Every offer is declined, the player owns every
// trick, and the "level complete" strip closes immediately.
class HeadlessGame : BoardScreens, BoardReports {
public:
    HeadlessGame(std::shared_ptr<const LevelStructure> level, uint32_t seed, BoardContext context = {});
    ~HeadlessGame() { Match3EventManager::OnEventAction.Remove(listener); }

    GameCore core;

    // An entry of a moves file: "swap 3,4 3,5", "@318 tap 5,5".
    struct Entry {
        std::string text; // the entry as it was written, without the frame
        std::string action;
        std::vector<Point> cells;
        std::optional<int> frame; // play it after this logic frame; if empty, when the board is at rest
        bool isDrag = false;
        BoosterId booster = BoosterId::LINE;
    };
    static std::vector<Entry> ParseMoves(std::string_view text, const std::string& file); // throws "file:line: what is wrong"

    void RunUntilStable(); // runs until the board is at rest or the level ends
    void RunTo(int frame);
    bool IsReady() const; // the board is at rest, and the player may move
    bool IsOver() const { return isOver || core.GameStatistics.gameResultState != Match3GameResult::GameOn; }
    void Play(const Entry& entry);
    bool PlayHint();     // false: there is no hint
    void PlayToTheEnd(); // including the final fireworks of a won level
    // The result of each entry. The result of a swap is final only when the swap has ended.
    const std::vector<std::string>& News() const { return news; }

    Match3GameResult Result() const { return isOver ? Match3GameResult::PlayerLose : core.GameStatistics.gameResultState; }

private:
    void Step();
    BoardContext With(BoardContext context);
    void OfferMoves(DefeatReason) override { isDeclined = true; }
    void OfferRetry(int) override { isOver = true; }
    void OnEvent(Match3Event::Kind kind);
    void TrickSpent(TrickId) override { news.back() = "used"; }

    std::vector<std::string> news;
    std::optional<size_t> swapping; // the entry whose swap is in progress
    bool isDeclined = false, isOver = false;
    ListenerId listener;
};
