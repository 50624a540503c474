#pragma once
#include <algorithm>
#include <initializer_list>
#include <numeric>
#include <utility>
#include <vector>
#include "engine/Errors.h"

// A map that keeps the order in which its keys were added. For weights, balances and other data whose order matters, because it is stored
// or random draws depend on it. Only for small maps: it searches linearly.
template<class K, class V> class OrderedMap {
public:
    using key_type = K;
    using mapped_type = V;
    using value_type = std::pair<K, V>;

    OrderedMap() = default;
    OrderedMap(std::initializer_list<value_type> list) {
        for (auto& [key, value] : list) Set(key, value);
    }

    // Makes a map from any number of entries, without searching for each key. A repeated key keeps its first position and gets
    // its last value.
    static OrderedMap FromEntries(std::vector<value_type> list) {
        std::vector<size_t> order(list.size());
        std::iota(order.begin(), order.end(), size_t(0));
        std::ranges::stable_sort(order, {}, [&](size_t i) -> const K& { return list[i].first; });
        std::vector<bool> replaced(list.size());
        for (size_t i = 0, first = 0; i < order.size(); ++i) {
            if (list[order[i]].first != list[order[first]].first) first = i;
            if (i == first) continue;
            list[order[first]].second = std::move(list[order[i]].second);
            replaced[order[i]] = true;
        }
        size_t i = 0;
        std::erase_if(list, [&](const value_type&) { return replaced[i++]; });
        OrderedMap map;
        map.entries = std::move(list);
        return map;
    }

    size_t size() const { return entries.size(); }
    bool empty() const { return entries.empty(); }
    auto begin() { return entries.begin(); }
    auto end() { return entries.end(); }
    auto begin() const { return entries.begin(); }
    auto end() const { return entries.end(); }
    void clear() { entries.clear(); }
    void reserve(size_t count) { entries.reserve(count); }

    V* Find(const K& key) {
        for (auto& entry : entries)
            if (entry.first == key) return &entry.second;
        return nullptr;
    }
    const V* Find(const K& key) const { return const_cast<OrderedMap*>(this)->Find(key); }
    bool Contains(const K& key) const { return Find(key) != nullptr; }
    V& operator[](const K& key) {
        if (V* there = Find(key)) return *there;
        return entries.emplace_back(key, V{}).second;
    }
    const V& At(const K& key) const {
        if (const V* there = Find(key)) return *there;
        throw OutOfRangeError("The given key is not in the map");
    }
    void Set(const K& key, V value) { (*this)[key] = std::move(value); }
    bool Add(const K& key, V value) { // keeps an existing value; returns whether the key was new
        if (Contains(key)) return false;
        entries.emplace_back(key, std::move(value));
        return true;
    }
    bool Remove(const K& key) {
        return std::erase_if(entries, [&](auto& entry) { return entry.first == key; }) > 0;
    }
    friend bool operator==(const OrderedMap&, const OrderedMap&) = default;

private:
    std::vector<value_type> entries;
};

// An OrderedMap that is written to JSON as a list of pairs instead of an object.
template<class K, class V> class PairMap : public OrderedMap<K, V> {
public:
    using OrderedMap<K, V>::OrderedMap;
    PairMap(OrderedMap<K, V> map) : OrderedMap<K, V>(std::move(map)) {}
    static constexpr bool isPairList = true;
};
