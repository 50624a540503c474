#include "leveldrawing/PaintCanvas.h"
#include <fmt/format.h>
#include <stb/stb_easy_font.h>
#include "engine/draw/Sprite.h"
#include "leveldrawing/CellLooks.h"
#include "match3/board/GameCore.h"
#include "match3/mechanics/BornManager.h"
#include "match3/mechanics/BoxesStonesChains.h"
#include "match3/mechanics/Hourglasses.h"
#include "match3/pieces/HighestLevels.h"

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
        const auto* corner = reinterpret_cast<const float*>(quads + i * 64); // four corners of 16 bytes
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
            if (large.IsEmpty()) { // a plain mark instead of a missing picture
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
    auto eachCell = [&](auto draw) {
        for (int y = 0; y < record.GetHeight(); ++y)
            for (int x = 0; x < record.GetWidth(); ++x) draw(Point(x, y), left + x * cell, top + y * cell);
    };
    eachCell([&](Point p, int x, int y) {
        if (record.GetTunerWater(p.X, p.Y)) Fill(x, y, cell, cell, {120, 190, 225});
        if (core.Grid.GetCellSafe(p)) DrawCell(core, p, x, y, cell);
    });
    eachCell([&](Point p, int x, int y) {
        const auto wall = record.GetWallInfo(p.X, p.Y);
        if (!wall) return;
        const Paint stone{90, 80, 90};
        if (wall->Orientation != WallOrientation::VERTICAL) Fill(x, y + cell - 2, cell, 4, stone);
        if (wall->Orientation != WallOrientation::HORIZONTAL) Fill(x + cell - 2, y, 4, cell, stone);
    });
}
void PaintCanvas::DrawCell(const GameCore& core, Point p, int left, int top, int size) {
    const LevelStructure& record = core.LevelStructure;
    auto draw = [&](bool is, const std::string& look) {
        if (is) Draw(look, left, top, size, size);
    };
    Fill(left, top, size, size, (p.X + p.Y) % 2 ? Paint{252, 238, 212} : Paint{244, 226, 194});
    if (auto gold = record.GetUndertileObjectData(p.X, p.Y))
        Draw(fmt::format("gold-{}x{}", gold->Width, gold->Height), left, top, size * gold->Width, size * gold->Height);
    const int turf = record.GetTunerTile(p.X, p.Y);
    draw(turf, fmt::format("turf-{}", std::min(turf, highestTurf)));
    draw(record.HasJam(p.X, p.Y), "jam");
    draw(record.GetTunerIvy(p.X, p.Y), "ivy-patch");
    if (record.GetTunerFoxRoad(p.X, p.Y) != FoxDirectionType::NONE)
        draw(true, RoadLook(p, [&](Point at) { return record.GetTunerFoxRoad(at.X, at.Y); }));
    const Teleport *in = core.TeleportManager.GetTeleportByInPoint(p), *out = core.TeleportManager.GetTeleportByOutPoint(p);
    draw(in && !in->isFake, "teleport-in");
    draw(out && !out->isFake, "teleport-out");
    if (const Chip* piece = core.Grid.GetCell(p).Chip)
        for (const ChipModelBase* layer : piece->Models) {
            const LayerLook& look = LookOf(layer->row);
            const bool isBox = layer->Kind() == LayerKind::BOX;
            draw(true, look.For(isBox ? static_cast<const ChipModelBox&>(*layer).BoxColor : piece->Color, layer->GetLevel()));
            draw(!look.mark.empty(), look.mark);
        }
    draw(core.HourglassManager.IsExit(p), "ladybug-exit");
}

Pixels PaintLevel(const LevelStructure& record) {
    PaintCanvas canvas(520, 400);
    canvas.Fill(0, 0, 520, 400, {186, 214, 222});
    const int cell = std::min(512 / record.GetWidth(), 392 / record.GetHeight());
    canvas.DrawBoard(record, (520 - cell * record.GetWidth()) / 2, (400 - cell * record.GetHeight()) / 2, cell);
    return std::move(canvas.pixels);
}
