#include "match3/screens/Match3Components.h"
#include "engine/scene/ComponentFields.h"
#include "match3/screens/BoardView.h"
#include "match3/screens/Match3Utils.h"

void AddMatch3ComponentTypes() {
    ComponentTypes::Add<BoardView, Looks, CornerTiles, ReusableFx, Match3Camera>();
}
