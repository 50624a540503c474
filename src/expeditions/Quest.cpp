#include "expeditions/Quest.h"
#include "expeditions/GridCtl.h"
#include "foundation/Requirements.h"

void QuestTask::Validate(const GridCtl& grid) const {
    if (at) {
        const TilePos cell{static_cast<int>(at->x), static_cast<int>(at->y)};
        Requirements::RequireNotNull(grid.ObstacleAt(cell), "No obstacle found at pos " + cell.ToString());
    } else {
        Requirements::RequireNotNull(!tile.empty(), "tile is null");
        Requirements::TrueOrFail(amount > 0, "amount must be positive");
    }
}
