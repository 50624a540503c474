#include "player/state/Levels.h"
#include "foundation/CommonUtils.h"
#include "player/state/Lists.h"

using CommonUtils::IntOrNull;

PlayerZqLevel::PlayerZqLevel(const ZqLevelDto& dto)
    : levelNum(dto.id),
      complete(dto.complete),
      attempts(dto.attempts),
      sagaLoop(dto.sagaLoop.value_or(0)) {}

ZqLevelDto PlayerZqLevel::ToDto() const { return {levelNum, complete, attempts, IntOrNull(sagaLoop)}; }

PlayerZqLevels::PlayerZqLevels(const std::vector<ZqLevelDto>& levels, int sagaLoop)
    : sagaLoop(sagaLoop),
      levels(levels.begin(), levels.end()) {}

std::vector<ZqLevelDto> PlayerZqLevels::ToDtoList() const { return ToDtos(levels); }

int PlayerZqLevels::NextLevelNumber() const {
    for (const PlayerZqLevel& level : levels)
        if (!level.complete) return level.levelNum;
    return levels.empty() ? 1 : levels.back().levelNum + 1;
}

int PlayerZqLevels::CampaignProgress() const { return static_cast<int>(std::ranges::count_if(levels, &PlayerZqLevel::complete)); }

const PlayerZqLevel* PlayerZqLevels::Get(int levelNum) const { return FindBy(levels, &PlayerZqLevel::levelNum, levelNum); }

PlayerZqLevel* PlayerZqLevels::Get(int levelNum) { return FindBy(levels, &PlayerZqLevel::levelNum, levelNum); }

bool PlayerZqLevels::IsComplete(int levelNum) const {
    const PlayerZqLevel* level = Get(levelNum);
    return level && level->complete;
}

PlayerZqLevel& PlayerZqLevels::AddAsNew(int levelNum) {
    PlayerZqLevel& level = levels.emplace_back();
    level.levelNum = levelNum;
    return level;
}

void PlayerZqLevels::IncrementAttempts(int levelNum) {
    if (PlayerZqLevel* level = Get(levelNum)) ++level->attempts;
}

void PlayerZqLevels::MarkAsWon(int levelNum) {
    if (PlayerZqLevel* level = Get(levelNum)) level->complete = true;
}

void PlayerZqLevels::SetSagaLoop(int levelNum, int min) {
    if (PlayerZqLevel* level = Get(levelNum)) {
        int highest = std::ranges::max_element(levels, {}, &PlayerZqLevel::sagaLoop)->sagaLoop;
        level->sagaLoop = std::max(highest, min);
    }
}

ZqLevelLink::ZqLevelLink(const ZqLevelLinkDto& dto)
    : eventId(dto.eventId.value_or(1)),
      num(dto.num),
      version(dto.version),
      loop(dto.loop.value_or(0)) {}

ZqLevelLinkDto ZqLevelLink::ToDto() const { return {IntOrNull(eventId, 1), num, version, IntOrNull(loop)}; }
