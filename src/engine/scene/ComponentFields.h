#pragma once
#include "engine/Fields.h"
#include "engine/Math.h"
#include "engine/json/JsonRead.h"
#include "engine/scene/SceneObject.h"

// Fills a component's FIELDS from a template, copies them, and gives access to them by name. Include it only where a folder lists its
// component types: it costs compile time for each of them.

// Finds the objects that a template's references point to. All that are missing are reported in one message. See TemplateReader.cpp.
class FieldBinder {
public:
    virtual ~FieldBinder() = default;
    virtual const JsonValue* Value(std::string_view field) = 0; // the field's value in the template; null if it has none
    using Accepts = std::function<bool(SceneObject&)>;
    virtual SceneObject* FindOne(std::string_view field, std::string_view typeName, bool mayMiss, const Accepts& accepts) = 0;
    virtual std::vector<SceneObject*> FindAll(std::string_view field, std::string_view typeName, bool mayMiss, const Accepts& accepts) = 0;
    virtual std::unique_ptr<FieldBinder> Inside(std::string_view record) = 0; // returns the binder of a nested record's fields
};

struct FieldAccess {
    std::string_view name;
    enum class Kind { boolean, integer, number, vec2, vec3, color, text, other } kind;
    void* address;
    std::function<void(const JsonValue&)> set;
    std::function<JsonValue()> get; // empty for types that can't be converted to JsonValue
};

namespace ComponentFields {

// clang-format off
template<class T> struct RefTarget { static constexpr bool isRef = false; };
template<class T> struct RefTarget<Ref<T>> { static constexpr bool isRef = true, mayMiss = false; using Type = T; };
template<class T> struct RefTarget<Optional<T>> { static constexpr bool isRef = true, mayMiss = true; using Type = T; };
template<class T> struct RefList { static constexpr bool isList = false; };
template<class T> struct RefList<std::vector<Ref<T>>> { static constexpr bool isList = true, mayMiss = false; using Type = T; };
template<class T> struct RefList<std::vector<Optional<T>>> { static constexpr bool isList = true, mayMiss = true; using Type = T; };
// clang-format on

// Returns the target of a Ref<T> to this object: the object itself, or its component of type T.
template<class T> T* Take(SceneObject* object) {
    if (!object) return nullptr;
    if constexpr (std::is_same_v<T, SceneObject>) return object;
    else return object->Get<T>();
}
template<class T> constexpr bool isInScene = std::is_same_v<T, SceneObject> || std::is_base_of_v<Component, T>;

template<class T> void Read(T& record, FieldBinder& binder) {
    T::EachField(record, [&](FieldKey key, auto& member) {
        using M = std::remove_cvref_t<decltype(member)>;
        auto accepts = []<class Target>(std::type_identity<Target>) {
            return [](SceneObject& object) { return Take<Target>(&object) != nullptr; };
        };
        if constexpr (RefTarget<M>::isRef) {
            using Target = typename RefTarget<M>::Type;
            if constexpr (isInScene<Target>)
                member = M(Take<Target>(
                    binder.FindOne(key.name, TypeName<Target>(), RefTarget<M>::mayMiss, accepts(std::type_identity<Target>()))));
        } else if constexpr (RefList<M>::isList) {
            using Target = typename RefList<M>::Type;
            member.clear();
            for (SceneObject* found :
                 binder.FindAll(key.name, TypeName<Target>(), RefList<M>::mayMiss, accepts(std::type_identity<Target>())))
                member.push_back(Take<Target>(found));
        } else if constexpr (HasFields<M>) {
            Read(member, *binder.Inside(key.name));
        } else if (const JsonValue* value = binder.Value(key.name)) {
            ReadJson(*value, member);
        }
    });
}

template<class T> T* TwinOf(T* target); // the target's copy if it is being copied, too; otherwise the target

template<class M> void CopyMember(const M& from, M& to) {
    if constexpr (RefTarget<M>::isRef) {
        if constexpr (isInScene<typename RefTarget<M>::Type>) to = M(TwinOf(from.get()));
        else to = from;
    } else if constexpr (RefList<M>::isList) {
        to.clear();
        for (auto& one : from) to.push_back(TwinOf(one.get()));
    } else if constexpr (HasFields<M>) {
        M::EachField(from, [&](FieldKey, auto& member) {
            // The same member of the copy has the same offset.
            using Inner = std::remove_cvref_t<decltype(member)>;
            auto offset = reinterpret_cast<const char*>(&member) - reinterpret_cast<const char*>(&from);
            CopyMember<Inner>(member, *reinterpret_cast<Inner*>(reinterpret_cast<char*>(&to) + offset));
        });
    } else if constexpr (std::is_copy_assignable_v<M>) {
        to = from;
    }
}

template<class M> FieldAccess Access(std::string_view name, M& member) {
    using Kind = FieldAccess::Kind;
    constexpr Kind kind = std::is_same_v<M, bool>          ? Kind::boolean
                          : std::is_same_v<M, int>         ? Kind::integer
                          : std::is_same_v<M, float>       ? Kind::number
                          : std::is_same_v<M, Vec2>        ? Kind::vec2
                          : std::is_same_v<M, Vec3>        ? Kind::vec3
                          : std::is_same_v<M, Color>       ? Kind::color
                          : std::is_same_v<M, std::string> ? Kind::text
                                                           : Kind::other;
    FieldAccess access{name, kind, &member, {}, {}};
    if constexpr (!RefTarget<M>::isRef && !RefList<M>::isList && !HasFields<M>)
        access.set = [&member](const JsonValue& value) { ReadJson(value, member); };
    if constexpr (std::is_constructible_v<JsonValue, M>) access.get = [&member] { return JsonValue(member); };
    return access;
}

}

template<class T> const ComponentType& DescribeComponent() {
    static const ComponentType type{TypeName<T>(), [] { return std::unique_ptr<Component>(std::make_unique<T>()); },
                                    [](Component& component, FieldBinder& binder) {
                                        if constexpr (HasFields<T>) ComponentFields::Read(static_cast<T&>(component), binder);
                                    },
                                    [](const Component& from, Component& to) {
                                        if constexpr (HasFields<T>)
                                            ComponentFields::CopyMember(static_cast<const T&>(from), static_cast<T&>(to));
                                    },
                                    [](Component& component, const std::function<void(const FieldAccess&)>& visit) {
                                        if constexpr (HasFields<T>)
                                            T::EachField(static_cast<T&>(component), [&](FieldKey key, auto& member) {
                                                visit(ComponentFields::Access(key.name, member));
                                            });
                                    }};
    return type;
}

// Return the copy if the object is being copied right now, otherwise the object itself. Defined in World.cpp.
SceneObject* TwinOfObject(SceneObject* object);
Component* TwinOfComponent(Component* component);

template<class T> T* ComponentFields::TwinOf(T* target) {
    if (!target) return nullptr;
    if constexpr (std::is_same_v<T, SceneObject>) return TwinOfObject(target);
    else return static_cast<T*>(TwinOfComponent(target));
}
