#pragma once
#include <optional>
#include <string>
#include "engine/Fields.h"

// Identifies this build in logs and reports. Only builds made by a build server have this information.
struct BuildInfo {
    std::string branchName, buildNum;
    FIELDS(branchName, buildNum)
    static std::optional<BuildInfo> Read();
};
