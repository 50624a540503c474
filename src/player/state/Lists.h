#pragma once
#include <algorithm>
#include <optional>
#include <vector>
#include "engine/Fields.h"

// Helpers for the states' lists of records.

// Returns the first entry whose `field` equals `key`, or null.
template<class List, class Field, class Key> auto* FindBy(List& list, Field field, const Key& key) {
    auto found = std::ranges::find(list, key, field);
    return found == list.end() ? nullptr : &*found;
}

template<class State, class Dto> std::vector<State> FromDtos(const std::optional<std::vector<Dto>>& dtos) {
    return dtos ? std::vector<State>(dtos->begin(), dtos->end()) : std::vector<State>();
}

template<class State> auto ToDtos(const std::vector<State>& states) {
    std::vector<decltype(states.front().ToDto())> dtos;
    dtos.reserve(states.size());
    for (const State& state : states) dtos.push_back(state.ToDto());
    return dtos;
}

// Returns none for an empty list or map, so that it is left out of the save.
template<class Items> std::optional<Items> NullIfEmpty(Items items) {
    return items.empty() ? std::nullopt : std::optional(std::move(items));
}
// The same for a record: returns none if all its fields are empty or 0.
template<HasFields Record> std::optional<Record> NullIfEmpty(Record record) {
    bool isEmpty = true;
    Record::EachField(record, [&](FieldKey, const auto& member) {
        if constexpr (requires { member.empty(); }) isEmpty &= member.empty();
        else isEmpty &= !member;
    });
    return isEmpty ? std::nullopt : std::optional(std::move(record));
}
