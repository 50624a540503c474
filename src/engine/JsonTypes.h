#pragma once
#include <string_view>
#include <type_traits>
#include "engine/ForEach.h"

// Lists the derived types that a pointer in a record may point to. JSON then contains the actual type's name as "$type"; types that
// aren't listed can't be created from JSON.
//
//     struct Shape { virtual ~Shape() = default; FIELDS(name) };
//     struct Circle : Shape { FIELDS_ON(Shape, radius) };
//     JSON_TYPES(Shape, Circle, Square)            // after them, in the same namespace
#define JSON_TYPES(Base, ...)                                                                                             \
    template<class Visitor> void EachJsonType(const Base*, Visitor&& visit) { FOR_EACH(JSON_TYPE_VISIT, ~, __VA_ARGS__) }
#define JSON_TYPE_VISIT(unused, Type) visit(static_cast<Type*>(nullptr), #Type);

template<class T> concept HasJsonTypes = requires { EachJsonType(static_cast<const T*>(nullptr), [](auto*, const char*) {}); };

// Creates an object of the named type and fills it with `fill`; an empty name means the declared type.
template<class Pointer, class Fill> Pointer MakeJsonType(std::string_view name, Fill&& fill) {
    using Base = typename Pointer::element_type;
    Pointer made;
    auto make = [&]<class T>(T*) {
        auto* value = new T();
        made.reset(value);
        fill(*value);
    };
    if constexpr (HasJsonTypes<Base>)
        if (!name.empty())
            EachJsonType(static_cast<const Base*>(nullptr), [&](auto* type, const char* typeName) {
                if (!made && name == typeName) make(type);
            });
    if constexpr (!std::is_abstract_v<Base>)
        if (!made && (name.empty() || !HasJsonTypes<Base>)) make(static_cast<Base*>(nullptr));
    if (!made) throw "$type names no type that may stand here";
    return made;
}
