#pragma once
#include <map>
#include "engine/Enums.h"
#include "foundation/time/DateTime.h"
#include "player/state/PlayerDto.h"

// The rooms that the player decorates: one at a time, in a fixed order, each for a week.

class Player;

namespace RoomDecors {

inline constexpr int roomIds[] = {1, 2, 3}; // in the order in which they open
inline constexpr int firstRoomId = 1, emilyRoomId = 1, maxRoomId = 3;
extern const std::map<int, std::string> addressById;
extern const std::string miniPictureSuffix, introPopupSuffix; // appended to a room's address
inline constexpr TimeSpan roomLifetime = TimeSpan::FromDays(7);
inline constexpr int firstRoomMinLevel = 10; // how many levels must be won before the first room opens
inline constexpr int firstRoomCouponsGift = 30;

bool IsFirstRoomAvailable(const Player& player);
bool IsNeedToShowTutorialInTown(const Player& player); // the first room is available but was never started

}

enum class RoomDecorState { active, endedTimeout, endedComplete };
ENUM_NAMES(RoomDecorState, active, endedTimeout, endedComplete)

struct PlayerRoomDecor {
    int id = 0;
    DateTime activated;
    RoomDecorState state = RoomDecorState::active;
    std::vector<int> steps; // the variant chosen for each step, from 1; 0: none yet

    PlayerRoomDecor(int id, DateTime activated) : id(id), activated(activated) {}
    explicit PlayerRoomDecor(const RoomDecorDto& dto);
    RoomDecorDto ToDto() const;

    int CompletedStepCount() const;
    int GetStepVariant(int stepIdx) const; // 0 for a step not reached yet
    void SetStepVariant(int stepIdx, int variant);
    DateTime GetEndTime() const;
    void AdmOrMigrateSetActivated(DateTime time) { activated = time; }
};

struct PlayerRoomDecors {
    std::vector<PlayerRoomDecor> rooms; // in the order in which they were started

    PlayerRoomDecors() = default;
    explicit PlayerRoomDecors(const RoomDecorsDto& dto);
    std::optional<RoomDecorsDto> ToDto() const;

    bool HasRoom(int id) const { return GetByIdOrDefault(id) != nullptr; }
    const PlayerRoomDecor* GetActiveRoom() const;
    bool HasAnyActiveRoom() const { return GetActiveRoom() != nullptr; }
    std::optional<int> GetNextNewRoomId() const;
    const PlayerRoomDecor* GetByIdOrDefault(int id) const;
    PlayerRoomDecor* GetByIdOrDefault(int id);
    const PlayerRoomDecor& GetByIdOrFail(int id) const;
    PlayerRoomDecor& GetByIdOrFail(int id);
    PlayerRoomDecor& CreateRoomDecor(int id, DateTime activated);
};
