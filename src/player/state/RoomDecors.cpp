#include "player/state/RoomDecors.h"
#include "foundation/CollectionUtils.h"
#include "foundation/CommonUtils.h"
#include "foundation/Requirements.h"
#include "player/state/Lists.h"
#include "player/state/Player.h"

const std::map<int, std::string> RoomDecors::addressById = {{1, "RoomDecor/Emily"}, {2, "RoomDecor/Cafe"}, {3, "RoomDecor/Bakery"}};
const std::string RoomDecors::miniPictureSuffix = "/MiniPicture", RoomDecors::introPopupSuffix = "/IntroPopup";

bool RoomDecors::IsFirstRoomAvailable(const Player& player) { return player.CampaignProgress() >= firstRoomMinLevel; }

bool RoomDecors::IsNeedToShowTutorialInTown(const Player& player) {
    return IsFirstRoomAvailable(player) && !player.roomDecors.HasRoom(firstRoomId);
}

PlayerRoomDecor::PlayerRoomDecor(const RoomDecorDto& dto)
    : id(dto.id),
      activated(DateTime::FromUnixMillis(dto.activated)),
      state(static_cast<RoomDecorState>(dto.state.value_or(0))),
      steps(dto.steps.value_or(std::vector<int>())) {}

RoomDecorDto PlayerRoomDecor::ToDto() const {
    return {id, activated.ToUnixMillis(), CommonUtils::IntOrNull(static_cast<int>(state)), NullIfEmpty(steps)};
}

int PlayerRoomDecor::CompletedStepCount() const {
    return static_cast<int>(std::ranges::count_if(steps, [](int variant) { return variant != 0; }));
}

int PlayerRoomDecor::GetStepVariant(int stepIdx) const { return stepIdx < static_cast<int>(steps.size()) ? steps[stepIdx] : 0; }

void PlayerRoomDecor::SetStepVariant(int stepIdx, int variant) { CollectionUtils::EnsureSize(steps, stepIdx + 1, 0)[stepIdx] = variant; }

DateTime PlayerRoomDecor::GetEndTime() const { return activated + RoomDecors::roomLifetime; }

PlayerRoomDecors::PlayerRoomDecors(const RoomDecorsDto& dto) : rooms(dto.rooms.begin(), dto.rooms.end()) {}

std::optional<RoomDecorsDto> PlayerRoomDecors::ToDto() const { return NullIfEmpty(RoomDecorsDto{ToDtos(rooms)}); }

const PlayerRoomDecor* PlayerRoomDecors::GetActiveRoom() const { return FindBy(rooms, &PlayerRoomDecor::state, RoomDecorState::active); }

std::optional<int> PlayerRoomDecors::GetNextNewRoomId() const {
    if (HasAnyActiveRoom()) return std::nullopt;
    for (int id : RoomDecors::roomIds)
        if (!HasRoom(id)) return id;
    return std::nullopt;
}

const PlayerRoomDecor* PlayerRoomDecors::GetByIdOrDefault(int id) const { return FindBy(rooms, &PlayerRoomDecor::id, id); }

PlayerRoomDecor* PlayerRoomDecors::GetByIdOrDefault(int id) { return FindBy(rooms, &PlayerRoomDecor::id, id); }

const PlayerRoomDecor& PlayerRoomDecors::GetByIdOrFail(int id) const {
    const PlayerRoomDecor* room = GetByIdOrDefault(id);
    Requirements::TrueOrFail(room, fmt::format("Room {} not found", id));
    return *room;
}

PlayerRoomDecor& PlayerRoomDecors::GetByIdOrFail(int id) { return const_cast<PlayerRoomDecor&>(std::as_const(*this).GetByIdOrFail(id)); }

PlayerRoomDecor& PlayerRoomDecors::CreateRoomDecor(int id, DateTime activated) {
    Requirements::FalseOrFail(HasRoom(id), fmt::format("Room {} already exists", id));
    return rooms.emplace_back(id, activated);
}
