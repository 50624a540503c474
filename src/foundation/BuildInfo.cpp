#include "foundation/BuildInfo.h"
#include "engine/JsonRead.h"
#include "engine/Resources.h"

std::optional<BuildInfo> BuildInfo::Read() {
    const std::optional<std::string> text = Resources::LoadText("BuildInfo.txt");
    if (!text) return std::nullopt;
    BuildInfo info;
    ReadJson(JsonValue::Parse(*text, "BuildInfo.txt"), info);
    return info;
}
