#pragma once
#include <vector>
#include "engine/scene/SceneObject.h"

// Copies a subtree: first all objects and components, then their fields, so that references within the subtree point to the copies.
// Until End is called, each original refers to its copy, its "twin".
struct CopyScope {
    SceneObject& CopyTree(const SceneObject& original, Transform* parent, bool isTemplate);
    void CopyFields();
    void End(); // removes the references from the originals to their copies
    ~CopyScope() { End(); }

    static SceneObject* TwinOf(SceneObject& object) { return object.twin; }
    static Component* TwinOf(Component& component) { return component.twin; }

private:
    std::vector<const SceneObject*> originals;
};
