#pragma once
#include "engine/ForEach.h"

// Lists the derived types that a pointer in a record may point to. JSON then contains the actual type's name as "$type"; types that
// aren't listed can't be created from JSON.
//
//     struct Shape { virtual ~Shape() = default; FIELDS(name) };
//     struct Circle : Shape { FIELDS_ON(Shape, radius) };
//     JSON_TYPES(Shape, Circle, Square)            // after the types, in the same namespace
#define JSON_TYPES(Base, ...)                                                                                             \
    template<class Visitor> void EachJsonType(const Base*, Visitor&& visit) { FOR_EACH(JSON_TYPE_VISIT, ~, __VA_ARGS__) }
#define JSON_TYPE_VISIT(unused, Type) visit(static_cast<Type*>(nullptr), #Type);

template<class T> concept HasJsonTypes = requires { EachJsonType(static_cast<const T*>(nullptr), [](auto*, const char*) {}); };
