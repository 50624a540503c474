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
    if (auto destructor = entry->destructor) destructor();      // if it throws, the entry stays
    std::erase_if(Entries(), [&](auto& held) { return held.type == type; });
    return true;
}
void Singletons::Reset() {
    for (auto& entry : std::vector(Entries()))
        if (entry.destructor) entry.destructor();
    std::exchange(Entries(), {}).clear();               // a service may ask for another one in its destructor
}
