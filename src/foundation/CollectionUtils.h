#pragma once
#include <algorithm>
#include <vector>
#include "engine/Errors.h"

namespace CollectionUtils {

template<class T> void AddDistinct(std::vector<T>& list, const T& item) {
    if (std::ranges::find(list, item) == list.end()) list.push_back(item);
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
