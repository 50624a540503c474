#include "level/view/CornerTiles.h"

int CornerTiles::TileAt(const PointGrid<bool>& cells, Point corner) {
    return cells.Get(corner + Point{-1, -1}) | cells.Get(corner + Point{0, -1}) << 1 | cells.Get(corner + Point{-1, 0}) << 2 |
           cells.Get(corner) << 3;
}
void CornerTiles::DrawTile(Painter& painter, int tile, Vec2 place, const Rect& part) const {
    if (!tiles || tile == 0) return;
    const float unit = dynamic_cast<RectTransform*>(transform) ? SpriteRenderer::pixelsPerUnit : 1, size = SpriteRenderer::pixelsPerUnit;
    const Vec2 onLook{static_cast<float>(tile % 4) * step + rim, static_cast<float>(tile / 4) * step + rim};
    DrawSpritePart(painter, *tiles.sprite,
                   {(place.x + part.x) * unit, (place.y - part.y - part.height) * unit, part.width * unit, part.height * unit},
                   {onLook.x + part.x * size, onLook.y + part.y * size, part.width * size, part.height * size}, color);
}
