#pragma once
#include <map>
#include "player/state/PlayerDto.h"
#include "player/state/Towns.h"

// The towns that the player has reached, each with the part of its map that is open.

struct PlayerTown {
    int id = TownInfos::firstTownId;
    int regionId = 0; // the last region of the map that is open
    // In a finished town, the "play" button opens this building. It is chosen at random, and again after each won level.
    std::optional<int> randomBuildingIdAtTheEnd;

    explicit PlayerTown(int id) : id(id) {}
    // Older clients saved a list of open regions. A town without `regionId` continues after the last of them.
    explicit PlayerTown(const TownDto& dto, const std::vector<int>& oldRegionIds = {});
    TownDto ToDto() const { return {id, regionId, randomBuildingIdAtTheEnd}; }
    const TownInfo& Info() const { return TownInfos::GetOrFail(id); }
};

class PlayerTowns {
public:
    PlayerTowns() : PlayerTowns(TownsDto(), std::nullopt) {}
    PlayerTowns(const TownsDto& dto, const std::optional<PlayerTown>& oldFirstTown);
    TownsDto ToDto() const;

    const std::map<int, PlayerTown>& All() const { return townsById; }
    const PlayerTown& FirstTown() const { return townsById.at(TownInfos::firstTownId); }
    const PlayerTown& ActiveTown() const { return townsById.at(activeTownId); }
    PlayerTown& ActiveTown() { return townsById.at(activeTownId); }
    const TownInfo* GetNextTownInfo() const; // the next town that the player hasn't reached; null if all are reached

    void AddTown(PlayerTown town);
    void AddTownIfNeed(int townId);
    void RemoveTownIfNeed(int townId);
    void SetActiveTown(int townId);
    void SwitchToTown(int townId); // switches to the first town if the player hasn't reached `townId`

private:
    std::map<int, PlayerTown> townsById;
    int activeTownId = TownInfos::firstTownId;
};
