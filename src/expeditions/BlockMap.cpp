#include "expeditions/BlockMap.h"
#include <deque>
#include <fmt/format.h>
#include "engine/Errors.h"

std::string TilePos::ToString() const { return fmt::format("({}, {})", x, y); }

BlockmapMath BlockmapMath::Over(const TileBox& tiles) {
    auto ceil = [](int value) { return (value + blockSize - 1) / blockSize; };
    return {tiles.at, {ceil(tiles.size.x), ceil(tiles.size.y)}};
}
TilePos BlockmapMath::TileToBlock(TilePos tile) const { return {(tile.x - tileOrigin.x) / blockSize, (tile.y - tileOrigin.y) / blockSize}; }
TileBox BlockmapMath::BlockToTileBounds(TilePos block) const {
    return {{tileOrigin.x + block.x * blockSize, tileOrigin.y + block.y * blockSize}, {blockSize, blockSize}};
}
TileBox BlockmapMath::TileSizeToBlockBounds(TilePos tile, TilePos size) const {
    const TilePos first = TileToBlock(tile), last = TileToBlock({tile.x + size.x - 1, tile.y + size.y - 1});
    return {first, {last.x - first.x + 1, last.y - first.y + 1}};
}

BlockmapBusy::BlockmapBusy(const BlockmapMath& math)
    : math(math),
      busyMap(static_cast<size_t>(math.AllTileBounds().size.x), std::vector<bool>(static_cast<size_t>(math.AllTileBounds().size.y))) {}

void BlockmapBusy::FillBusyMapTile(TilePos tile, TilePos size, bool isBusy) {
    const TileBox all = math.AllTileBounds();
    const TilePos pos{tile.x - all.at.x, tile.y - all.at.y};
    if (pos.x < 0 || pos.y < 0)
        throw InvalidOperationError(fmt::format("FillBusyMapTile negative pos: {}, {}", tile.ToString(), pos.ToString()));
    if (pos.x + size.x > all.size.x || pos.y + size.y > all.size.y)
        throw InvalidOperationError(
            fmt::format("FillBusyMapTile size overflow pos: {}, {}, {}", tile.ToString(), pos.ToString(), size.ToString()));
    TileBox{pos, size}.Each([&](TilePos cell) {
        auto isFilled = busyMap[static_cast<size_t>(cell.x)][static_cast<size_t>(cell.y)];
        if (isBusy && isFilled)
            throw InvalidOperationError(fmt::format("Tile overlap at position {}, {} (started from tile at {}, {})", all.at.x + cell.x,
                                                    all.at.y + cell.y, tile.x, tile.y));
        isFilled = isBusy;
    });
}
bool BlockmapBusy::IsBlockHasBusyTile(TilePos block) const {
    bool isBusy = false;
    TileBox{{block.x * BlockmapMath::blockSize, block.y * BlockmapMath::blockSize}, {BlockmapMath::blockSize, BlockmapMath::blockSize}}
        .Each([&](TilePos cell) { isBusy |= busyMap[static_cast<size_t>(cell.x)][static_cast<size_t>(cell.y)]; });
    return isBusy;
}

std::vector<TilePos> Blockmap::Walk(TilePos start) {
    struct Step {
        TilePos to;
        BlockState state; // the state that the block would get
    };
    if ((*this)[start].cluttered) throw InvalidOperationError("Starting block cannot be cluttered");
    for (Block& block : blocks) block.state = BlockState::hidden;
    std::vector<TilePos> changed;
    std::deque<Step> steps{{start, BlockState::open}};
    for (; !steps.empty(); steps.pop_front()) {
        const auto [at, state] = steps.front();
        Block& block = (*this)[at];
        if (state >= block.state) continue;
        block.state = state;
        changed.push_back(at);
        if (state != BlockState::open) continue;
        const BlockState beyond = block.cluttered ? BlockState::unreachable : BlockState::open;
        for (TilePos next : {TilePos{at.x + 1, at.y}, {at.x, at.y + 1}, {at.x - 1, at.y}, {at.x, at.y - 1}})
            if (TileBox{{}, size}.Contains(next) && beyond < (*this)[next].state) steps.push_back({next, beyond});
    }
    return changed;
}
