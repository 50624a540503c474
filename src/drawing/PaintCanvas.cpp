#include "drawing/PaintCanvas.h"
#include <fmt/format.h>
#include <stb/stb_easy_font.h>
#include "drawing/CellLooks.h"
#include "engine/draw/Sprite.h"
#include "match3/board/GameCore.h"
#include "match3/board/HighestLevels.h"
#include "match3/mechanics/BornManager.h"
#include "match3/mechanics/BoxesStonesChains.h"
#include "match3/mechanics/Hourglasses.h"

void PaintCanvas::Fill(int x, int y, int width, int height, Paint paint) {
    for (int row = std::max(0, y); row < std::min(pixels.height, y + height); ++row)
        for (int column = std::max(0, x); column < std::min(pixels.width, x + width); ++column) {
            uint8_t* at = pixels.At(column, row);
            at[0] = paint.r;
            at[1] = paint.g;
            at[2] = paint.b;
            at[3] = 255;
        }
}
void PaintCanvas::Write(int x, int y, int scale, std::string text, Paint paint) {
    static char quads[200'000];
    const int count = stb_easy_font_print(0, 0, text.data(), nullptr, quads, sizeof quads);
    for (int i = 0; i < count; ++i) {
        const auto* corner = reinterpret_cast<const float*>(quads + i * 64);        // four corners of 16 bytes
        const int left = static_cast<int>(corner[0]), top = static_cast<int>(corner[1]);
        Fill(x + left * scale, y + top * scale, (static_cast<int>(corner[8]) - left) * scale, (static_cast<int>(corner[9]) - top) * scale,
             paint);
    }
}

// ---- looks

static Pixels Whole(const Sprite& sprite) {
    const Pixels part = sprite.Read();
    if (part.IsEmpty()) return part;
    const Sprite::Drawn& drawn = sprite.drawn[sprite.drawn[0].page < 0];
    const int left = static_cast<int>(drawn.trim.x), top = static_cast<int>(drawn.trim.y);
    Pixels whole(std::max(left + part.width, static_cast<int>(sprite.size.x * drawn.scale)),
                 std::max(top + part.height, static_cast<int>(sprite.size.y * drawn.scale)));
    for (int y = 0; y < part.height; ++y) std::copy_n(part.At(0, y), part.width * 4, whole.At(left, top + y));
    return whole;
}
const Pixels& PaintCanvas::Scaled(const std::string& look, int width, int height) {
    static std::map<std::string, Pixels> cache;
    Pixels& small = cache[fmt::format("{} {} {}", look, width, height)];
    if (!small.IsEmpty()) return small;
    small = Pixels(width, height);
    const Sprite* sprite = Sprite::Find(look);
    const Pixels large = sprite ? Whole(*sprite) : Pixels();
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            uint8_t* to = small.At(x, y);
            if (large.IsEmpty()) {                  // a plain mark instead of a missing picture
                if (x > width / 4 && x < width * 3 / 4 && y > height / 4 && y < height * 3 / 4) {
                    to[0] = 200;
                    to[1] = 60;
                    to[2] = 160;
                    to[3] = 255;
                }
                continue;
            }
            const int fromX = x * large.width / width, toX = std::max(fromX + 1, (x + 1) * large.width / width);
            const int fromY = y * large.height / height, toY = std::max(fromY + 1, (y + 1) * large.height / height);
            for (int i = 0; i < 4; ++i) {
                int sum = 0;
                for (int row = fromY; row < toY; ++row)
                    for (int column = fromX; column < toX; ++column) sum += large.At(column, row)[i];
                to[i] = static_cast<uint8_t>(sum / ((toX - fromX) * (toY - fromY)));
            }
        }
    return small;
}
void PaintCanvas::Draw(const std::string& look, int x, int y, int width, int height) {
    const Pixels& picture = Scaled(look, width, height);
    for (int row = 0; row < picture.height; ++row)
        for (int column = 0; column < picture.width; ++column) {
            if (x + column >= pixels.width || y + row >= pixels.height) continue;
            const uint8_t* from = picture.At(column, row);
            uint8_t* to = pixels.At(x + column, y + row);
            for (int i = 0; i < 3; ++i) to[i] = static_cast<uint8_t>(std::min(255, from[i] + to[i] * (255 - from[3]) / 255));
            to[3] = 255;
        }
}

// ---- boards

void PaintCanvas::DrawBoard(const LevelStructure& record, int left, int top, int cell) {
    const GameCore core(
        {}, StartLevel(std::make_shared<const LevelStructure>(record), 0, Match3GameReason::Common, {}, record.Seed ? record.Seed : 1));
    for (int y = 0; y < record.GetHeight(); ++y)
        for (int x = 0; x < record.GetWidth(); ++x) {
            const int px = left + x * cell, py = top + y * cell;
            if (record.GetTunerWater(x, y)) Fill(px, py, cell, cell, {120, 190, 225});
            const Cell* place = core.Grid.GetCellSafe(x, y);
            if (!place) continue;
            Fill(px, py, cell, cell, (x + y) % 2 ? Paint{252, 238, 212} : Paint{244, 226, 194});
            auto draw = [&](bool is, const std::string& look) {
                if (is) Draw(look, px, py, cell, cell);
            };
            if (auto gold = record.GetUndertileObjectData(x, y))
                Draw(fmt::format("gold-{}x{}", gold->Width, gold->Height), px, py, cell * gold->Width, cell * gold->Height);
            draw(record.GetTunerTile(x, y), fmt::format("turf-{}", std::min(record.GetTunerTile(x, y), highestTurf)));
            draw(record.HasJam(x, y), "jam");
            draw(record.GetTunerIvy(x, y), "ivy-patch");
            if (record.GetTunerFoxRoad(x, y) != FoxDirectionType::NONE)
                draw(true, RoadLook({x, y}, [&](Point at) { return record.GetTunerFoxRoad(at.X, at.Y); }));
            const Teleport *in = core.TeleportManager.GetTeleportByInPoint({x, y}),
                           *out = core.TeleportManager.GetTeleportByOutPoint({x, y});
            draw(in && !in->isFake, "teleport-in");
            draw(out && !out->isFake, "teleport-out");
            if (place->Chip)
                for (const ChipModelBase* layer : place->Chip->Models) {
                    const LayerLook& look = LookOf(layer->row);
                    ChipColor color = layer->rootChip.Color;
                    if (layer->Kind() == LayerKind::BOX) color = static_cast<const ChipModelBox&>(*layer).BoxColor;
                    draw(true, look.For(color, layer->GetLevel()));
                    draw(!look.mark.empty(), look.mark);
                }
            draw(core.HourglassManager.IsExit({x, y}), "ladybug-exit");
        }
    for (int y = 0; y < record.GetHeight(); ++y)
        for (int x = 0; x < record.GetWidth(); ++x)
            if (auto wall = record.GetWallInfo(x, y)) {
                const Paint stone{90, 80, 90};
                if (wall->Orientation != WallOrientation::VERTICAL) Fill(left + x * cell, top + (y + 1) * cell - 2, cell, 4, stone);
                if (wall->Orientation != WallOrientation::HORIZONTAL) Fill(left + (x + 1) * cell - 2, top + y * cell, 4, cell, stone);
            }
}

Pixels PaintLevel(const LevelStructure& record) {
    PaintCanvas canvas(520, 400);
    canvas.Fill(0, 0, 520, 400, {186, 214, 222});
    const int cell = std::min(512 / record.GetWidth(), 392 / record.GetHeight());
    canvas.DrawBoard(record, (520 - cell * record.GetWidth()) / 2, (400 - cell * record.GetHeight()) / 2, cell);
    return std::move(canvas.pixels);
}
