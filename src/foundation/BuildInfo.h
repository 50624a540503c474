#pragma once
#include <optional>
#include <string>
#include "engine/Fields.h"

// Which build this is, for logs and reports. Only a build server gives it a name.
struct BuildInfo {
    std::string branchName, buildNum;
    FIELDS(branchName, buildNum)
    static std::optional<BuildInfo> Read();
};
