#include "player/state/PatchInfo.h"
#include "engine/json/JsonText.h"
#include "foundation/CommonUtils.h"

PlayerPatch::PlayerPatch(const PlayerPatchDto& dto) : id(dto.id) {
    PlayerPatchDto plain = dto;
    plain.snapshot.reset();
    json.text = JsonHelper::SerializeToString(plain);
    plainSize = json.text.size();
    if (dto.snapshot) SetSnapshot(*dto.snapshot);
}

PlayerPatch::PlayerPatch(JsonRaw saved) : PlayerPatch(JsonHelper::Deserialize<PlayerPatchDto>(saved.text)) {}

PlayerPatchDto PlayerPatch::Read() const { return JsonHelper::Deserialize<PlayerPatchDto>(json.text); }

void PlayerPatch::SetSnapshot(std::string_view snapshot) {
    DropSnapshot();
    json.text.pop_back();
    json.text += ",\"snapshot\":";
    JsonText::AppendText(json.text, snapshot);
    json.text += '}';
}

void PlayerPatch::DropSnapshot() {
    json.text.resize(plainSize);
    json.text.back() = '}';
    json.text.shrink_to_fit();
}

PlayerPatchInfo::PlayerPatchInfo(const PlayerPatchInfoDto& dto)
    : patches(dto.patches.begin(), dto.patches.end()),
      skippedPatchesCount(dto.skippedPatchesCount.value_or(0)) {}

PlayerPatchInfoDto PlayerPatchInfo::ToDto() const {
    PlayerPatchInfoDto dto{{}, CommonUtils::IntOrNull(skippedPatchesCount)};
    dto.patches.reserve(patches.size());
    for (const PlayerPatch& patch : patches) dto.patches.push_back(patch.Json());
    return dto;
}
