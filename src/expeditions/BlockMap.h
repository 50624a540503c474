#pragma once
#include <string>
#include <vector>

// A place on a map of tiles, or of blocks.
struct TilePos {
    int x = 0, y = 0;
    friend auto operator<=>(const TilePos&, const TilePos&) = default;
    std::string ToString() const;                       // "(3, 4)"
};
struct TileBox {
    TilePos at, size;
    bool Contains(TilePos cell) const { return cell.x >= at.x && cell.y >= at.y && cell.x < at.x + size.x && cell.y < at.y + size.y; }
    template<class Action> void Each(Action&& action) const {      // row by row, from below
        for (int y = at.y; y < at.y + size.y; ++y)
            for (int x = at.x; x < at.x + size.x; ++x) action(TilePos{x, y});
    }
};

enum class BlockState { open = 1, unreachable, hidden };            // the lower, the more is seen
struct Block {
    bool cluttered = false;                             // something stands in it
    BlockState state = BlockState::hidden;
};

// From tiles to blocks of 4 × 4 and back.
struct BlockmapMath {
    static constexpr int blockSize = 4;
    TilePos tileOrigin, blockMapSize;

    static BlockmapMath Over(const TileBox& tiles);     // the last blocks may reach beyond them
    TilePos TileToBlock(TilePos tile) const;                  // of a tile on the map
    TileBox BlockToTileBounds(TilePos block) const;
    TileBox TileSizeToBlockBounds(TilePos tile, TilePos size) const;
    TileBox AllBlockBounds() const { return {{}, blockMapSize}; }
    TileBox AllTileBounds() const { return {tileOrigin, {blockMapSize.x * blockSize, blockMapSize.y * blockSize}}; }
};

// Which tiles are occupied.
class BlockmapBusy {
public:
    explicit BlockmapBusy(const BlockmapMath& math);
    void FillBusyMapTile(TilePos tile, TilePos size, bool isBusy);        // throws where it leaves the map or meets another
    bool IsBlockHasBusyTile(TilePos block) const;

private:
    BlockmapMath math;
    std::vector<std::vector<bool>> busyMap;             // by x, then y
};

// All blocks of a map.
class Blockmap {
public:
    explicit Blockmap(TilePos size = {}) : size(size), blocks(static_cast<size_t>(size.x * size.y)) {}
    Block& operator[](TilePos cell) { return blocks[static_cast<size_t>(cell.y * size.x + cell.x)]; }
    const Block& operator[](TilePos cell) const { return const_cast<Blockmap&>(*this)[cell]; }
    TilePos size;

    // Finds anew what is seen: where nothing is in the way the walk goes on; beyond a cluttered block one more is guessed at.
    // Answers what has come to be seen, in the order in which it did.
    std::vector<TilePos> Walk(TilePos start);

private:
    std::vector<Block> blocks;
};
