#pragma once
#include <ranges>
#include "player/state/PlayerDto.h"

// How far the player has come in the campaign of numbered levels.

struct PlayerZqLevel {
    int levelNum = 0;
    bool complete = false; // whether the level was won since it was last assigned to a building
    int attempts = 0;      // attempts since the level was last assigned to a building
    int sagaLoop = 0;      // the pass through the campaign in which the level was won last

    PlayerZqLevel() = default;
    explicit PlayerZqLevel(const ZqLevelDto& dto);
    ZqLevelDto ToDto() const;
};

// Levels in the order in which they were first assigned or played. This order decides which level comes next.
class PlayerZqLevels {
public:
    PlayerZqLevels() = default;
    PlayerZqLevels(const std::vector<ZqLevelDto>& levels, int sagaLoop);
    std::vector<ZqLevelDto> ToDtoList() const;

    int NextLevelNumber() const;
    int CampaignProgress() const; // how many levels are complete
    const PlayerZqLevel* Get(int levelNum) const;
    PlayerZqLevel* Get(int levelNum);
    bool IsExists(int levelNum) const { return Get(levelNum) != nullptr; }
    bool IsComplete(int levelNum) const;
    const std::vector<PlayerZqLevel>& GetAll() const { return levels; }
    int GetLevelCount() const { return static_cast<int>(levels.size()); }
    int GetSagaLoop() const { return sagaLoop; }
    auto GetCompletedLevelIds() const {
        return levels | std::views::filter(&PlayerZqLevel::complete) | std::views::transform(&PlayerZqLevel::levelNum);
    }

    PlayerZqLevel& AddAsNew(int levelNum); // the level must not be in the list yet
    void IncrementAttempts(int levelNum);
    void MarkAsWon(int levelNum);
    // Sets the level's `sagaLoop` to the highest one of all levels, but at least to `min`.
    void SetSagaLoop(int levelNum, int min);
    void AdmSetAll(std::vector<PlayerZqLevel> all) { levels = std::move(all); }

private:
    int sagaLoop = 0;
    std::vector<PlayerZqLevel> levels;
};

// Identifies a played level and the pass through the campaign in which it was played.
struct ZqLevelLink {
    int eventId = 1; // 1: the campaign
    int num = 0;
    int16_t version = 0;
    int loop = 0;

    ZqLevelLink() = default;
    ZqLevelLink(int eventId, int num, int16_t version, int loop) : eventId(eventId), num(num), version(version), loop(loop) {}
    explicit ZqLevelLink(const ZqLevelLinkDto& dto);
    ZqLevelLinkDto ToDto() const;
    friend bool operator==(const ZqLevelLink&, const ZqLevelLink&) = default;
};

struct PlayerZqLevelStats {
    ZqLevelLink lastPlayed; // the level started last

    PlayerZqLevelStats() = default;
    explicit PlayerZqLevelStats(const ZqLevelStatsDto& dto) : lastPlayed(dto.lastPlayed) {}
    ZqLevelStatsDto ToDto() const { return {lastPlayed.ToDto()}; }
};
