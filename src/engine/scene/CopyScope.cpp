#include "engine/scene/CopyScope.h"

SceneObject& CopyScope::CopyTree(const SceneObject& original, Transform* parent, bool isTemplate) {
    SceneObject& copy = SceneObject::New(original.name, original.transform->Type(), parent, isTemplate);
    copy.tag = original.tag;
    copy.layer = original.layer;
    copy.active = original.active;
    originals.push_back(&original);
    original.twin = &copy;
    for (auto& component : original.components) {
        Component& twin = component.get() == original.transform ? *copy.transform : copy.Attach(component->Type());
        twin.enabled = component->enabled;
        component->twin = &twin;
    }
    for (Transform* child : original.transform->Children()) CopyTree(*child->object, copy.transform, isTemplate);
    return copy;
}

void CopyScope::CopyFields() {
    for (const SceneObject* original : originals)
        for (auto& component : original->components) component->Type().copy(*component, *component->twin);
}

void CopyScope::End() {
    for (const SceneObject* original : originals) {
        original->twin = nullptr;
        for (auto& component : original->components) component->twin = nullptr;
    }
    originals.clear();
}
