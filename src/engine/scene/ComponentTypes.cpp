#include "engine/scene/ComponentTypes.h"
#include <map>
#include "engine/Errors.h"

static std::map<std::string_view, const ComponentType*>& Known() {
    static std::map<std::string_view, const ComponentType*> known;
    return known;
}

void ComponentTypes::Register(std::string_view name, const ComponentType* type) {
    auto [there, isNew] = Known().emplace(name, type);
    if (!isNew && there->second != type) throw InvalidOperationError("Two component types are called " + std::string(name));
}
const ComponentType* ComponentTypes::Find(std::string_view name) {
    auto found = Known().find(name);
    return found == Known().end() ? nullptr : found->second;
}
std::vector<const ComponentType*> ComponentTypes::All() {
    std::vector<const ComponentType*> all;
    for (auto& [name, type] : Known()) all.push_back(type);
    return all;
}
const ComponentType& ComponentTypes::Missing(std::string_view name) {
    throw InvalidOperationError(std::string(name) + " isn't registered; add it where its folder calls ComponentTypes::Add");
}
