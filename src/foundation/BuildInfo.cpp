#include "foundation/BuildInfo.h"
#include "engine/files/Resources.h"
#include "engine/json/JsonRead.h"

std::optional<BuildInfo> BuildInfo::Read() {
    const std::optional<std::string> text = Resources::LoadText("BuildInfo.txt");
    if (!text) return std::nullopt;
    BuildInfo info;
    ReadJson(JsonValue::Parse(*text, "BuildInfo.txt"), info);
    return info;
}
