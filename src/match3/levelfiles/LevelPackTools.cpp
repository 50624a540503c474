#include "match3/levelfiles/LevelPackTools.h"
#include <fmt/format.h>
#include "engine/files/Resources.h"
#include "engine/json/Json.h"
#include "foundation/encoding/Deflate.h"

std::string LevelPackTools::GetPackFileName(const std::string& baseDir, int packNum, bool withExt) {
    return fmt::format("{}/pack{}{}", baseDir, packNum, withExt ? ".bytes" : "");
}
std::string LevelPackTools::WritePack(const std::vector<LevelStructure>& levels) { return Deflate::Seal(JsonHelper::ToJson(levels)); }

std::vector<LevelStructure> LevelPackTools::ReadPack(const std::string& inResourceDir, int packNum) {
    auto bytes = Resources::LoadText(GetPackFileName(inResourceDir, packNum, true));
    if (!bytes) throw InvalidOperationError(fmt::format("Cannot read level pack from {}, packNum: {}", inResourceDir, packNum));
    return JsonHelper::Deserialize<std::vector<LevelStructure>>(Deflate::Open(*bytes));
}
