#pragma once
#include <memory>
#include <string>
#include <vector>
#include "engine/TypeName.h"
#include "engine/scene/Component.h"
#include "engine/scene/ComponentTypes.h"
#include "engine/scene/Transform.h"

// A named node of the scene tree: a position (its Transform) and the components that define its behaviour.
//
//     SceneObject& popup = Resources::LoadTemplate("BankPopup")->Copy(parent);
//     popup.Need<BankPopup>().Init(app, this);
//     popup.Destroy();                            // takes effect at the end of the frame
//
// The scene owns all objects; keep references to them and to their components as Ref.
class SceneObject final : public Referable {
public:
    static SceneObject& New(std::string name, Transform* parent = nullptr);     // creates an empty object with a plain Transform
    static SceneObject& NewRect(std::string name, Transform* parent = nullptr); // creates an empty object with a RectTransform
    ~SceneObject() override;

    std::string name;
    std::string tag;
    int layer = 0;                           // see SceneLayers.h
    Transform* transform = nullptr;          // never null; a RectTransform for everything on a canvas
    RectTransform& GetRectTransform() const; // `transform` of an object on a canvas; throws for other objects
    std::string Path() const;                // "Town/Popups/BankPopup"

    // ---- active or hidden
    bool IsActive() const { return active; } // the object's own setting, even if a parent is hidden
    bool IsActiveInTree() const;             // true only if all its parents are active, too
    void SetActive(bool value);

    // ---- components
    template<class T> T* Get() const;  // the first T (or derived), null when there is none
    template<class T> T& Need() const; // the first T (or derived); throws when there is none
    template<class T> T& GetOrAdd() {
        T* there = Get<T>();
        return there ? *there : Add<T>();
    }
    template<class T> std::vector<T*> GetAll() const;
    template<class T> T& Add() { return static_cast<T&>(Add(ComponentTypes::Of<T>())); }
    Component& Add(const ComponentType& type); // if the object is active, calls OnCreated and OnEnabled immediately
    const std::vector<std::unique_ptr<Component>>& Components() const { return components; }

    // ---- searching: this object first, then in tree order; hidden objects only with hiddenToo
    template<class T> T* GetInChildren(bool hiddenToo = false) const;
    template<class T> std::vector<T*> GetAllInChildren(bool hiddenToo = false) const;
    template<class T> T* GetInParents(bool hiddenToo = false) const;
    SceneObject* Find(std::string_view path) const; // "gem/lock": below this object, hidden ones too; null when missing

    // ---- copying and destroying
    SceneObject& Copy(Transform* parent = nullptr) const; // copies the subtree; references within it point to the copies
    // Destroys the object and its children after `delay` seconds, at the end of the frame. Their components' OnDisabled and
    // OnDestroyed are called, and every Ref to them becomes empty.
    void Destroy(float delay = 0);
    static void Destroy(Component& component); // destroys only this component
    bool IsBeingDestroyed() const;             // also true if one of its parents is being destroyed

    void KeepAcrossScenes();                       // a new scene doesn't destroy the tree that contains this object
    bool IsTemplate() const { return isTemplate; } // whether it is an original for copies, not part of any scene

private:
    friend class Component;
    friend class Transform;
    friend class World;
    friend struct CopyScope;
    friend class TemplateReader;
    SceneObject() = default;
    static SceneObject& New(std::string name, const ComponentType& transformType, Transform* parent, bool isTemplate);
    Component& Attach(const ComponentType& type);
    std::vector<std::unique_ptr<Component>> components;
    mutable SceneObject* twin = nullptr;
    size_t place = 0; // index of this object in the world's list
    bool active = true, dying = false, isTemplate = false, kept = false;
};

void ExtendOffsets(std::vector<ptrdiff_t>& offsets, ptrdiff_t unknown); // extends `offsets` to one entry for each component type

// A faster dynamic_cast. All components of one type have the same layout, so dynamic_cast runs only once for each type, and the offset
// from the component to the T in it is stored.
template<class T> T* CastTo(Component& component) {
    constexpr ptrdiff_t unknown = PTRDIFF_MIN, isNone = PTRDIFF_MAX;
    static std::vector<ptrdiff_t> offsets; // by the number of the component type
    const size_t type = component.Type().number;
    if (type >= offsets.size()) ExtendOffsets(offsets, unknown);
    ptrdiff_t& offset = offsets[type];
    if (offset == unknown) {
        T* found = dynamic_cast<T*>(&component);
        offset = found ? reinterpret_cast<char*>(found) - reinterpret_cast<char*>(&component) : isNone;
    }
    return offset == isNone ? nullptr : reinterpret_cast<T*>(reinterpret_cast<char*>(&component) + offset);
}

template<class T> T* SceneObject::Get() const {
    for (auto& component : components)
        if (T* found = CastTo<T>(*component)) return found;
    return nullptr;
}
template<class T> T& SceneObject::Need() const {
    if (T* found = Get<T>()) return *found;
    throw InvalidOperationError(Path() + " has no " + std::string(TypeName<T>()));
}
template<class T> std::vector<T*> SceneObject::GetAll() const {
    std::vector<T*> all;
    for (auto& component : components)
        if (T* found = CastTo<T>(*component)) all.push_back(found);
    return all;
}
template<class T> T* SceneObject::GetInChildren(bool hiddenToo) const {
    if (!active && !hiddenToo) return nullptr;
    if (T* found = Get<T>()) return found;
    for (Transform* child : transform->Children())
        if (T* found = child->object->GetInChildren<T>(hiddenToo)) return found;
    return nullptr;
}
template<class T> std::vector<T*> SceneObject::GetAllInChildren(bool hiddenToo) const {
    if (!active && !hiddenToo) return {};
    std::vector<T*> all = GetAll<T>();
    for (Transform* child : transform->Children()) {
        auto below = child->object->GetAllInChildren<T>(hiddenToo);
        all.insert(all.end(), below.begin(), below.end());
    }
    return all;
}
template<class T> T* SceneObject::GetInParents(bool hiddenToo) const {
    if (active || hiddenToo)
        if (T* found = Get<T>()) return found;
    return transform->Parent() ? transform->Parent()->object->GetInParents<T>(hiddenToo) : nullptr;
}
