#include "foundation/Singletons.h"

std::vector<Singletons::Entry>& Singletons::Entries() {
    static std::vector<Entry> entries;
    return entries;
}
Singletons::Entry* Singletons::Find(std::type_index type) {
    auto found = std::ranges::find(Entries(), type, &Entry::type);
    return found == Entries().end() ? nullptr : &*found;
}
bool Singletons::Remove(std::type_index type) {
    Entry* entry = Find(type);
    if (!entry) return false;
    if (auto destructor = entry->destructor) destructor(); // if this throws, the entry stays in the list
    std::erase_if(Entries(), [&](auto& held) { return held.type == type; });
    return true;
}
void Singletons::Reset() {
    for (auto& entry : std::vector(Entries()))
        if (entry.destructor) entry.destructor();
    std::exchange(Entries(), {}).clear(); // empties the list first, because a service's destructor may use it
}
