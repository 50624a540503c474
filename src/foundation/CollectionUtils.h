#pragma once
#include <algorithm>
#include <functional>
#include <vector>
#include "engine/Errors.h"

// Contains(names, "Anna"), or, to compare one member of each element: Contains(people, "Anna", &Person::name).
template<class List, class T, class Projection = std::identity>
bool Contains(const List& list, const T& value, Projection projection = {}) {
    return std::ranges::find(list, value, projection) != std::ranges::end(list);
}

namespace CollectionUtils {

template<class T> void AddDistinct(std::vector<T>& list, const T& item) {
    if (!Contains(list, item)) list.push_back(item);
}

// Extends the list to at least `size` elements; the new ones are copies of `value`.
template<class T> std::vector<T>& EnsureSize(std::vector<T>& list, int size, const T& value) {
    if (size < 0) throw OutOfRangeError("size");
    const auto wanted = static_cast<size_t>(size);
    if (list.capacity() < wanted) list.reserve(std::max(wanted, list.capacity() * 2));
    if (list.size() < wanted) list.resize(wanted, value);
    return list;
}

// The index of the first match; −1 if there is none.
template<class List, class Predicate> int FindIndex(const List& list, Predicate&& predicate) {
    auto found = std::ranges::find_if(list, predicate);
    return found == list.end() ? -1 : static_cast<int>(found - list.begin());
}

}
