#include "match3/screens/CornerTiles.h"

void CornerTiles::Draw(Painter& painter) {
    if (!tiles) return;
    const float cell = dynamic_cast<RectTransform*>(transform) ? SpriteRenderer::pixelsPerUnit : 1, tile = SpriteRenderer::pixelsPerUnit;
    for (int x = 0; x <= cells.Width(); ++x)
        for (int y = 0; y <= cells.Height(); ++y) {
            const int m = cells.Get({x - 1, y - 1}) | cells.Get({x, y - 1}) << 1 | cells.Get({x - 1, y}) << 2 | cells.Get({x, y}) << 3;
            if (m == 0) continue;
            const Rect place{(static_cast<float>(x) - 1) * cell, -static_cast<float>(y) * cell, cell, cell};
            DrawSpritePart(painter, *tiles.sprite, place, {static_cast<float>(m % 4) * step + rim, static_cast<float>(m / 4) * step + rim, tile, tile}, color);
        }
}
