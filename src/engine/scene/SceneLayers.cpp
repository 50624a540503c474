#include "engine/scene/SceneLayers.h"
#include <string>
#include <vector>
#include "engine/Errors.h"

int Layers::Number(std::string_view name) {
    static std::vector<std::string> names = {"Default"};
    if (name.empty()) return 0;
    for (size_t i = 0; i < names.size(); ++i)
        if (names[i] == name) return static_cast<int>(i);
    if (names.size() == 32) throw InvalidOperationError("More than 32 layers: " + std::string(name));
    names.emplace_back(name);
    return static_cast<int>(names.size()) - 1;
}
