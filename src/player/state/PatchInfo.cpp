#include "player/state/PatchInfo.h"
#include "foundation/CommonUtils.h"

PlayerPatch::PlayerPatch(const PlayerPatchDto& dto)
    : id(dto.id), snapshotSize(dto.snapshot ? dto.snapshot->size() : 0), json{JsonHelper::SerializeToString(dto)} {}

PlayerPatch::PlayerPatch(JsonRaw saved) : json(std::move(saved)) {
    PlayerPatchDto dto = Read();
    id = dto.id;
    snapshotSize = dto.snapshot ? dto.snapshot->size() : 0;
}

PlayerPatchDto PlayerPatch::Read() const {
    return JsonHelper::Deserialize<PlayerPatchDto>(json.text);
}

void PlayerPatch::DropSnapshot() {
    PlayerPatchDto dto = Read();
    dto.snapshot.reset();
    *this = PlayerPatch(dto);
}

PlayerPatchInfo::PlayerPatchInfo(const PlayerPatchInfoDto& dto)
    : patches(dto.patches.begin(), dto.patches.end()), skippedPatchesCount(dto.skippedPatchesCount.value_or(0)) {}

PlayerPatchInfoDto PlayerPatchInfo::ToDto() const {
    PlayerPatchInfoDto dto{{}, CommonUtils::IntOrNull(skippedPatchesCount)};
    dto.patches.reserve(patches.size());
    for (const PlayerPatch& patch : patches) {
        dto.patches.push_back(patch.Json());
    }
    return dto;
}
