#pragma once
#include <string_view>
#include <type_traits>
#include "engine/ForEach.h"

// A type lists its fields once; JSON, CSV, templates, copies, animations and the developer's overlay all use the list.
//
//     struct BoosterRow {
//         std::string boosterId;
//         int requiresLevel = 0;
//         FIELDS(boosterId, requiresLevel)
//     };
//
// To store a field under another name, put that name and the member in brackets: FIELDS(a, ("_Major", major)).
// If the base class has fields too, use FIELDS_ON(Base, more, fields); plain FIELDS doesn't compile there.
// Private members can be listed, too. Members that aren't listed aren't stored.
//
// T::EachField(object, [](FieldKey key, auto& member) { … }) visits all fields in order, those of the base class first.
struct FieldKey {
    std::string_view name;
    std::string_view json; // "name": with quotes and colon, ready to be appended to JSON text
};

// T, or const T if Self is const.
template<class Self, class T> using LikeConst = std::conditional_t<std::is_const_v<Self>, const T, T>;

struct FieldMark {}; // makes a second FIELDS in a derived class an error: the conversion to FieldMark is then ambiguous

#define FIELDS(...)                                                                                                           \
    struct FieldsHere : FieldMark {};                                                                                         \
    operator FieldsHere() const;                                                                                              \
    template<class Self, class Visitor> static constexpr void EachField(Self& self, Visitor&& visit) {                        \
        static_assert(std::is_convertible_v<const Self&, const FieldMark&>, "the base has fields: use FIELDS_ON(Base, ...)"); \
        FOR_EACH(FIELD_VISIT, ~, __VA_ARGS__)                                                                                 \
    }
#define FIELDS_ON(Base, ...)                                                                           \
    struct FieldsHere : FieldMark {};                                                                  \
    operator FieldsHere() const;                                                                       \
    template<class Self, class Visitor> static constexpr void EachField(Self& self, Visitor&& visit) { \
        Base::EachField(static_cast<LikeConst<Self, Base>&>(self), visit);                             \
        FOR_EACH(FIELD_VISIT, ~, __VA_ARGS__)                                                          \
    }

#define FIELD_VISIT(unused, item) IF_PAIR(item, FIELD_RENAMED, FIELD_PLAIN)(item)
#define FIELD_PLAIN(member) FIELD_NAMED(#member, member)
#define FIELD_RENAMED(pair) FIELD_NAMED pair
#define FIELD_NAMED(key, member) visit(FieldKey{key, "\"" key "\":"}, self.member);

template<class T> concept HasFields = requires(T& t) { T::EachField(t, [](FieldKey, auto&) {}); };
