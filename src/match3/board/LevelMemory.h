#pragma once
#include <cstddef>
#include <cstring>
#include <memory>
#include <new>
#include <span>
#include <utility>
#include <vector>

// Owns everything that a level creates (pieces, layers, processes, hit reasons, the managers of blockers) and frees it all when the
// level ends. So objects can refer to each other in cycles, and pointers stay valid: a flying key, for example, is still read
// long after its piece has left the board.
class LevelMemory {
public:
    LevelMemory() = default;
    LevelMemory(const LevelMemory&) = delete;
    ~LevelMemory() {
        for (auto it = destructors.rbegin(); it != destructors.rend(); ++it) it->destroy(it->object);
        for (auto& block : blocks)
            if (block.size == blockSize && Spare().size() < 64) Spare().push_back(std::move(block.bytes));
    }

    template<class T, class... Args> T& Make(Args&&... args) {
        T* made = new (Take(sizeof(T), alignof(T))) T(std::forward<Args>(args)...);
        if constexpr (!std::is_trivially_destructible_v<T>)
            destructors.push_back({made, [](void* object) { static_cast<T*>(object)->T::~T(); }});
        return *made;
    }
    template<class T> std::span<const T> Keep(const std::vector<T>& list) { // a copy that lives as long as the level
        static_assert(std::is_trivially_copyable_v<T>);
        if (list.empty()) return {};
        T* place = static_cast<T*>(Take(sizeof(T) * list.size(), alignof(T)));
        std::memcpy(place, list.data(), sizeof(T) * list.size());
        return {place, list.size()};
    }

private:
    static constexpr size_t blockSize = 64 * 1024;
    void* Take(size_t size, size_t alignment) {
        used = (used + alignment - 1) / alignment * alignment;
        if (blocks.empty() || used + size > blocks.back().size) {
            AddBlock(std::max(size, blockSize));
            used = 0;
        }
        void* place = blocks.back().bytes.get() + used;
        used += size;
        return place;
    }
    void AddBlock(size_t size) {
        if (size == blockSize && !Spare().empty()) {
            blocks.push_back({std::move(Spare().back()), size});
            Spare().pop_back();
        } else {
            blocks.push_back({std::make_unique_for_overwrite<std::byte[]>(size), size});
        }
    }
    // Memory blocks of finished levels. The next levels use them again, because allocating memory is slow.
    using Bytes = std::unique_ptr<std::byte[]>;
    static std::vector<Bytes>& Spare() {
        static std::vector<Bytes> spare;
        return spare;
    }
    struct Block {
        Bytes bytes;
        size_t size;
    };
    struct Destructor {
        void* object;
        void (*destroy)(void*);
    };
    std::vector<Block> blocks;
    size_t used = 0;
    std::vector<Destructor> destructors;
};
