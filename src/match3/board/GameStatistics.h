#pragma once
#include <map>
#include <string>
#include "engine/json/OrderedMap.h"
#include "foundation/CollectionUtils.h"
#include "foundation/GameEnums.h"
#include "foundation/time/DateTime.h"
#include "match3/board/LevelStructure.h"
#include "match3/board/Match3Events.h"

// The boosters chosen before a level, each once, in the order of choice.
class SelectedBoosters {
public:
    std::vector<BoosterId> Boosters;
    void SelectBooster(BoosterId id);
    void DeselectBooster(BoosterId id);
    bool AnyBoosterSelected() const { return !Boosters.empty(); }
    bool IsBoosterSelected(BoosterId id) const { return Contains(Boosters, id); }
};

// Everything that is needed to start a level.
struct StartLevel {
    explicit StartLevel(std::shared_ptr<const LevelStructure> level, int sagaLoop = 0, Match3GameReason reason = Match3GameReason::Common,
                        SelectedBoosters boosters = {}, std::optional<uint32_t> seed = {}, std::optional<int> eventId = {},
                        std::optional<int> buildingId = {})
        : level(std::move(level)),
          sagaLoop(sagaLoop),
          reason(reason),
          boosters(std::move(boosters)),
          seed(seed.value_or(this->level->Seed)),
          eventId(eventId),
          buildingId(buildingId) {}

    std::shared_ptr<const LevelStructure> level;
    int sagaLoop;
    Match3GameReason reason;
    SelectedBoosters boosters;
    uint32_t seed;                          // 0: taken from the clock
    std::optional<int> eventId, buildingId; // the live event and the building for which the level is played
};

// Counts what was created and destroyed, for the live events.
class GameElementStatistics {
public:
    int GetBonusCreatedCount(BonusType type) const { return bonusCreated.contains(type) ? bonusCreated.at(type) : 0; }
    int GetAllBonusCreatedCount() const;
    int GetColorDestroyedCount(ChipColor color) const { return colorDestroyed.contains(color) ? colorDestroyed.at(color) : 0; }
    int ColorChipsDestroyedByBonusInGame = 0, BonusesCreatedAfterWin = 0;

    void OnEvent(const Match3Event& event, Match3GameResult result);

private:
    std::map<ChipColor, int> colorDestroyed;
    std::map<BonusType, int> bonusCreated;
};

// Statistics of one game, from its start to its end. They outlive the level: commands, the win screen, the town and analytics read them.
struct GameStatistics {
    explicit GameStatistics(StartLevel start);

    StartLevel start;
    int gameId;
    Match3GameResult gameResultState = Match3GameResult::GameOn;
    GameElementStatistics gameElementStatistics;
    OrderedMap<int, int> eventScores; // scores in live events, by the event's id
    int turnsMade = 0, turnsLeft = 0, turnsContinued = 0;
    DateTime started, finished; // by the device's clock, UTC; `finished` is set only after a win

    void OnEvent(const Match3Event& event);

    const LevelStructure& Level() const { return *start.level; }
    int EventId() const { return start.eventId.value_or(0); }
};
