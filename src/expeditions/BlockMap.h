#pragma once
#include <string>
#include <vector>

// A place on a map of tiles, or of blocks.
struct TilePos {
    int x = 0, y = 0;
    friend auto operator<=>(const TilePos&, const TilePos&) = default;
    std::string ToString() const; // returns a text such as "(3, 4)"
};
struct TileBox {
    TilePos at, size;
    bool Contains(TilePos cell) const { return cell.x >= at.x && cell.y >= at.y && cell.x < at.x + size.x && cell.y < at.y + size.y; }
    template<class Action> void Each(Action&& action) const { // row by row, the lowest first
        for (int y = at.y; y < at.y + size.y; ++y)
            for (int x = at.x; x < at.x + size.x; ++x) action(TilePos{x, y});
    }
};

enum class BlockState { open = 1, unreachable, hidden }; // the lower the value, the more is visible
struct Block {
    bool cluttered = false; // a wall or an obstacle is in it
    BlockState state = BlockState::hidden;
};

// Converts between tiles and blocks of 4 × 4 tiles.
struct BlockmapMath {
    static constexpr int blockSize = 4;
    TilePos tileOrigin, blockMapSize;

    static BlockmapMath Over(const TileBox& tiles); // the last blocks may extend beyond the tiles
    TilePos TileToBlock(TilePos tile) const;        // the tile must be on the map
    TileBox BlockToTileBounds(TilePos block) const;
    TileBox TileSizeToBlockBounds(TilePos tile, TilePos size) const;
    TileBox AllBlockBounds() const { return {{}, blockMapSize}; }
    TileBox AllTileBounds() const { return {tileOrigin, {blockMapSize.x * blockSize, blockMapSize.y * blockSize}}; }
};

// The map of occupied tiles.
class BlockmapBusy {
public:
    explicit BlockmapBusy(const BlockmapMath& math);
    void FillBusyMapTile(TilePos tile, TilePos size, bool isBusy); // throws if a tile is off the map, or would be occupied twice
    bool IsBlockHasBusyTile(TilePos block) const;

private:
    BlockmapMath math;
    std::vector<std::vector<bool>> busyMap; // busyMap[x][y]
};

// All blocks of a map.
class Blockmap {
public:
    explicit Blockmap(TilePos size = {}) : size(size), blocks(static_cast<size_t>(size.x * size.y)) {}
    Block& operator[](TilePos cell) { return blocks[static_cast<size_t>(cell.y * size.x + cell.x)]; }
    const Block& operator[](TilePos cell) const { return const_cast<Blockmap&>(*this)[cell]; }
    TilePos size;

    // Recalculates the state of every block, beginning at `start`; throws if the block there is cluttered. A block is open if a
    // way leads to it over blocks that aren't cluttered. The other neighbours of open blocks are unreachable, and all further
    // blocks are hidden. Returns the blocks that aren't hidden, in the order found.
    std::vector<TilePos> Walk(TilePos start);

private:
    std::vector<Block> blocks;
};
