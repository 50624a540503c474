#include "engine/scene/World.h"
#include "engine/EngineLog.h"
#include "engine/scene/ComponentFields.h"
#include "engine/scene/CopyScope.h"
#include "engine/scene/RectTransform.h"

// An exception ends only the call that threw it, and is logged.
template<class Call> static void Guarded(Component& component, Call&& call) {
    try {
        call();
    } catch (...) {
        EngineLog::Error(component.Describe(), std::current_exception());
    }
}

// All components that are on, in the order in which they were turned on. World::Round calls the same function on each of them.
// When a component is turned off, null replaces it until the next round.
static std::vector<Component*> turnedOn;
static bool hasGaps = false;
static int roundsUnderWay = 0;
static std::vector<Ref<SceneObject>> markedObjects;
static std::vector<Ref<Component>> markedComponents;

template<class Wants, class Call> void World::Round(Wants&& wants, Call&& call) {
    if (hasGaps && roundsUnderWay == 0) {
        std::erase(turnedOn, nullptr);
        for (size_t i = 0; i < turnedOn.size(); ++i) turnedOn[i]->turn = i;
        hasGaps = false;
    }
    ++roundsUnderWay;
    for (size_t i = 0, end = turnedOn.size(); i < end; ++i) // components turned on meanwhile wait for the next round
        if (Component* component = turnedOn[i]; component && wants(*component)) Guarded(*component, [&] { call(*component); });
    --roundsUnderWay;
}

std::vector<Transform*>& World::Roots() {
    static std::vector<Transform*> roots;
    return roots;
}
std::vector<std::unique_ptr<SceneObject>>& World::Objects() {
    static std::vector<std::unique_ptr<SceneObject>> objects;
    return objects;
}
int World::ObjectCount() { return static_cast<int>(Objects().size()); }

SceneObject* World::Find(std::string_view path, bool hiddenToo) {
    size_t slash = path.find('/');
    for (Transform* root : Roots()) {
        SceneObject* object = root->object;
        if (object->name != path.substr(0, slash)) continue;
        if (slash != std::string_view::npos) object = object->Find(path.substr(slash + 1));
        if (object && (hiddenToo || object->IsActiveInTree())) return object;
    }
    return nullptr;
}

// ---- on and off

static void CollectActive(SceneObject& object, std::vector<Ref<Component>>& found) {
    if (!object.IsActive()) return;
    for (auto& component : object.Components()) found.push_back(component.get());
    for (Transform* child : object.transform->Children()) CollectActive(*child->object, found);
}

void World::Activate(const std::vector<SceneObject*>& tops) {
    // Collects the components first. So each one that is active now is created, even if a hook of another component hides its
    // object.
    std::vector<Ref<Component>> all;
    for (SceneObject* top : tops)
        if (!top->isTemplate && top->IsActiveInTree()) CollectActive(*top, all);
    for (auto& component : all) {
        if (!component || component->wasCreated) continue;
        component->wasCreated = true;
        Guarded(*component, [&] { component->OnCreated(); });
    }
    for (auto& component : all)
        if (component) TurnOn(*component);
}

void World::TurnOn(Component& component) {
    if (component.isOn || !component.wasCreated || !component.IsActiveAndEnabled()) return;
    component.isOn = true;
    component.turn = turnedOn.size();
    turnedOn.push_back(&component);
    Guarded(component, [&] { component.OnEnabled(); });
}

void World::LeaveRounds(Component& component) {
    component.isOn = false;
    turnedOn[component.turn] = nullptr;
    hasGaps = true;
}

void World::TurnOff(Component& component) {
    if (!component.isOn) return;
    LeaveRounds(component);
    Guarded(component, [&] { component.OnDisabled(); });
}

void World::Deactivate(SceneObject& top) {
    for (size_t i = 0; i < top.components.size(); ++i) TurnOff(*top.components[i]);
    auto children = top.transform->children;
    for (Transform* child : children)
        if (child->object->active) Deactivate(*child->object);
}

// ---- the frame

void World::RunFixedUpdate() {
    Round([](Component& c) { return c.wants.fixedUpdate; }, [](Component& c) { c.OnFixedUpdate(); });
}
void World::RunStarted() {
    Round([](Component& c) { return !c.wasStarted; }, [](Component& c) { c.wasStarted = true, c.OnStarted(); });
}
void World::RunUpdate() {
    Round([](Component& c) { return c.wants.update && c.wasStarted; }, [](Component& c) { c.OnUpdate(); });
}
void World::RunLateUpdate() {
    Round([](Component& c) { return c.wants.lateUpdate && c.wasStarted; }, [](Component& c) { c.OnLateUpdate(); });
}

void World::RunGui(const std::function<void(Component&)>& draw) {
    Round([](Component& c) { return c.wants.gui && c.wasStarted; }, draw);
}

// ---- destroying

void World::DestroyMarked() {
    while (!markedObjects.empty() || !markedComponents.empty()) { // hooks may mark more objects
        for (auto& component : std::exchange(markedComponents, {})) {
            if (!component) continue;
            TurnOff(*component);
            if (component->wasCreated) Guarded(*component, [&] { component->OnDestroyed(); });
            auto& components = component->object->components;
            const auto place = std::ranges::find(components, component.get(), &std::unique_ptr<Component>::get);
            // Deleted at the end of this block, when the list is valid again. This ends the component's tasks, and tasks that
            // wait for them may use the object.
            const std::unique_ptr<Component> gone = std::move(*place);
            components.erase(place);
        }
        for (auto& object : std::exchange(markedObjects, {})) {
            if (!object) continue;
            if (!object->isTemplate) Deactivate(*object);
            Free(*object);
        }
    }
}

static void CollectAll(SceneObject& object, std::vector<SceneObject*>& found) {
    found.push_back(&object);
    for (Transform* child : object.transform->Children()) CollectAll(*child->object, found);
}

// Calls the hook "destroyed" on the whole tree before any part of it is deleted.
void World::Free(SceneObject& top) {
    std::vector<SceneObject*> all;
    CollectAll(top, all);
    for (SceneObject* object : all) {
        object->dying = true;
        for (size_t i = 0; i < object->components.size(); ++i) {
            Component& component = *object->components[i];
            if (std::exchange(component.wasCreated, false)) Guarded(component, [&] { component.OnDestroyed(); });
        }
    }
    std::erase(top.transform->Siblings(), top.transform);
    top.transform->parent = nullptr;
    all.clear();
    CollectAll(top, all); // again, because a hook may have added children
    auto& objects = Objects();
    for (SceneObject* object : all) {
        object->EndLife();
        for (auto& component : object->components) component->EndLife();
    }
    for (auto it = all.rbegin(); it != all.rend(); ++it) {
        size_t place = (*it)->place;
        // `gone` deletes the object at the end of this block, when the list is valid again. This ends the object's tasks, which
        // may still use the world.
        std::unique_ptr<SceneObject> gone = std::move(objects[place]);
        if (place + 1 != objects.size()) {
            objects[place] = std::move(objects.back());
            objects[place]->place = place;
        }
        objects.pop_back();
    }
}

void World::DestroyScene() {
    for (Transform* root : std::vector(Roots()))
        if (!root->object->kept) root->object->Destroy();
}

void World::Clear() {
    // Marks all objects before the first one is deleted, so that code that reacts to the end of one object can see that the
    // others are being destroyed, too.
    for (auto& object : Objects())
        if (!object->transform->Parent()) object->Destroy();
    DestroyMarked();
}

// ---- components

// A hook may have turned the component on again during its destruction. Then it must be removed from the list that World::Round
// calls.
Component::~Component() {
    if (isOn) World::LeaveRounds(*this);
}

void Component::SetEnabled(bool value) {
    if (enabled == value) return;
    enabled = value;
    if (!object || object->IsTemplate()) return;
    if (value) World::TurnOn(*this);
    else World::TurnOff(*this);
}
bool Component::IsActiveAndEnabled() const { return enabled && object && !object->IsTemplate() && object->IsActiveInTree(); }
const std::string& Component::Name() const { return object->name; }
RectTransform& Component::GetRectTransform() const { return object->GetRectTransform(); }
std::string Component::Describe() const {
    if (!object) return "a component without an object";
    return std::string(type->name) + " in " + object->Path();
}

// ---- objects

SceneObject& SceneObject::New(std::string name, const ComponentType& transformType, Transform* parent, bool isTemplate) {
    auto& objects = World::Objects();
    SceneObject& object = *objects.emplace_back(new SceneObject());
    object.place = objects.size() - 1;
    object.name = std::move(name);
    object.isTemplate = isTemplate;
    object.transform = static_cast<Transform*>(&object.Attach(transformType));
    object.transform->transform = object.transform;
    object.transform->parent = parent;
    if (parent) parent->children.push_back(object.transform);
    else if (!isTemplate) World::Roots().push_back(object.transform);
    return object;
}
SceneObject& SceneObject::New(std::string name, Transform* parent) {
    SceneObject& object = New(std::move(name), DescribeComponent<Transform>(), parent, parent && parent->object->isTemplate);
    World::Activate({&object});
    return object;
}
RectTransform& SceneObject::GetRectTransform() const {
    if (auto* rect = CastTo<RectTransform>(*transform)) return *rect;
    throw InvalidOperationError(Path() + " isn't on a canvas");
}
SceneObject& SceneObject::NewRect(std::string name, Transform* parent) {
    SceneObject& object = New(std::move(name), DescribeComponent<RectTransform>(), parent, parent && parent->object->isTemplate);
    World::Activate({&object});
    return object;
}
SceneObject::~SceneObject() = default;

Component& SceneObject::Attach(const ComponentType& type) {
    Component& component = *components.emplace_back(type.create());
    component.type = &type;
    component.object = this;
    component.transform = transform;
    return component;
}

Component& SceneObject::Add(const ComponentType& type) {
    Component& component = Attach(type);
    if (isTemplate || !IsActiveInTree()) return component;
    component.wasCreated = true;
    Guarded(component, [&] { component.OnCreated(); });
    World::TurnOn(component);
    return component;
}

void ExtendOffsets(std::vector<ptrdiff_t>& offsets, ptrdiff_t unknown) { offsets.resize(ComponentType::nextNumber, unknown); }

std::string SceneObject::Path() const { return transform->Parent() ? transform->Parent()->object->Path() + "/" + name : name; }

bool SceneObject::IsActiveInTree() const {
    for (const Transform* t = transform; t; t = t->Parent())
        if (!t->object->active) return false;
    return true;
}

void SceneObject::SetActive(bool value) {
    if (active == value) return;
    bool wasShown = IsActiveInTree();
    active = value;
    if (isTemplate) return;
    if (value) World::Activate({this});
    else if (wasShown) World::Deactivate(*this);
}

SceneObject* SceneObject::Find(std::string_view path) const {
    size_t slash = path.find('/');
    std::string_view first = path.substr(0, slash);
    for (Transform* child : transform->Children()) {
        if (child->object->name != first) continue;
        SceneObject* found = slash == std::string_view::npos ? child->object : child->object->Find(path.substr(slash + 1));
        if (found) return found;
    }
    return nullptr;
}

void SceneObject::Destroy(float delay) {
    if (delay > 0) {
        transform->Invoke(delay, [this] { Destroy(); });
        return;
    }
    if (std::exchange(dying, true)) return;
    markedObjects.push_back(this);
}
void SceneObject::Destroy(Component& component) {
    if (&component == component.transform)
        throw InvalidOperationError(component.object->Path() + " can't lose its Transform; destroy the object instead");
    markedComponents.push_back(&component);
}

bool SceneObject::IsBeingDestroyed() const { return dying || (transform->Parent() && transform->Parent()->object->IsBeingDestroyed()); }

void SceneObject::KeepAcrossScenes() { transform->Root().object->kept = true; }

// ---- copies

SceneObject* TwinOfObject(SceneObject* object) {
    SceneObject* twin = object ? CopyScope::TwinOf(*object) : nullptr;
    return twin ? twin : object;
}
Component* TwinOfComponent(Component* component) {
    Component* twin = component ? CopyScope::TwinOf(*component) : nullptr;
    return twin ? twin : component;
}

SceneObject& SceneObject::Copy(Transform* parent) const {
    CopyScope scope;
    SceneObject& copy = scope.CopyTree(*this, parent, parent && parent->object->isTemplate);
    scope.CopyFields();
    scope.End();
    World::Activate({&copy});
    return copy;
}

void World::AddCopiesOfChildren(const SceneObject& original) {
    CopyScope scope;
    std::vector<SceneObject*> copies;
    for (Transform* child : original.transform->Children()) copies.push_back(&scope.CopyTree(*child->object, nullptr, false));
    scope.CopyFields();
    scope.End();
    Activate(copies);
}
