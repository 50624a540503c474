// Many boards on one picture, ten in a row, to see whether they look alike.
#include <fmt/format.h>
#include <stb/stb_easy_font.h>
#include "engine/AtomicWrite.h"
#include "engine/Resources.h"
#include "engine/draw/Sprite.h"
#include "match3/board/GameCore.h"
#include "match3/mechanics/BoxesStonesChains.h"
#include "tools/levels/Commands.h"

namespace {

struct Paint {
    uint8_t r, g, b;
};
constexpr int sheetWidth = 2000;

class Canvas {
public:
    Canvas(int width, int height) : pixels(width, height) {}

    void Fill(int x, int y, int width, int height, Paint paint) {
        for (int row = std::max(0, y); row < std::min(pixels.height, y + height); ++row)
            for (int column = std::max(0, x); column < std::min(pixels.width, x + width); ++column) {
                uint8_t* at = pixels.At(column, row);
                at[0] = paint.r, at[1] = paint.g, at[2] = paint.b, at[3] = 255;
            }
    }
    // Plain letters; `scale` 1 is seven pixels high.
    void Write(int x, int y, int scale, std::string text, Paint paint) {
        static char quads[200'000];
        const int count = stb_easy_font_print(0, 0, text.data(), nullptr, quads, sizeof quads);
        for (int i = 0; i < count; ++i) {
            const auto* corner = reinterpret_cast<const float*>(quads + i * 64);        // four corners of 16 bytes
            const int left = static_cast<int>(corner[0]), top = static_cast<int>(corner[1]);
            Fill(x + left * scale, y + top * scale, (static_cast<int>(corner[8]) - left) * scale, (static_cast<int>(corner[9]) - top) * scale, paint);
        }
    }
    void Draw(const std::string& look, int x, int y, int width, int height) {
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
    Pixels pixels;

private:
    const Pixels& Scaled(const std::string& look, int width, int height) {
        Pixels& small = cache[fmt::format("{} {} {}", look, width, height)];
        if (!small.IsEmpty()) return small;
        small = Pixels(width, height);
        const Sprite* sprite = Sprite::Find(look);
        const Pixels large = sprite ? Whole(*sprite) : Pixels();
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x) {
                uint8_t* to = small.At(x, y);
                if (large.IsEmpty()) {                  // a plain mark in place of a missing picture
                    if (x > width / 4 && x < width * 3 / 4 && y > height / 4 && y < height * 3 / 4) to[0] = 200, to[1] = 60, to[2] = 160, to[3] = 255;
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
    // With the empty edges that the atlas cuts away.
    static Pixels Whole(const Sprite& sprite) {
        const Pixels part = sprite.Read();
        if (part.IsEmpty()) return part;
        const Sprite::Drawn& drawn = sprite.drawn[sprite.drawn[0].page < 0];
        const int left = static_cast<int>(drawn.trim.x), top = static_cast<int>(drawn.trim.y);
        Pixels whole(std::max(left + part.width, static_cast<int>(sprite.size.x * drawn.scale)), std::max(top + part.height, static_cast<int>(sprite.size.y * drawn.scale)));
        for (int y = 0; y < part.height; ++y) std::copy_n(part.At(0, y), part.width * 4, whole.At(left, top + y));
        return whole;
    }
    std::map<std::string, Pixels> cache;
};

// What the game's own template of a layer shows: its look, then a mark on it.
std::vector<std::string> LooksOf(const ChipModelBase& layer) {
    static std::map<std::string, std::string> templates;
    const std::string kind(layer.row.name);
    if (!templates.contains(kind)) templates[kind] = Resources::LoadText("templates/Prefabs/Match3Elements/PREF_Chip_" + kind + ".json").value_or("");
    const std::string& text = templates[kind];
    std::vector<std::string> looks;
    for (std::string_view key : {"\"look\": \"", "\"sprite\": \""})
        if (size_t at = text.find(key); at != std::string::npos) {
            at += key.size();
            looks.push_back(text.substr(at, text.find('"', at) - at));
        }
    static constexpr const char* colors[] = {"empty", "strawberry", "clover", "blueberries", "star", "tangerine", "gem", "tulip"};
    auto fill = [](std::string& look, std::string_view gap, const std::string& value) {
        if (size_t at = look.find(gap); at != std::string::npos) look.replace(at, gap.size(), value);
    };
    const ChipColor color = layer.Kind() == LayerKind::BOX ? static_cast<const ChipModelBox&>(layer).BoxColor : layer.rootChip.Color;
    for (auto& look : looks) {
        fill(look, "{color}", colors[static_cast<int>(color) + 1]);
        fill(look, "{level}", std::to_string(std::max(1, layer.GetLevel())));
    }
    return looks;
}

void DrawBoard(Canvas& canvas, const CampaignLevel& level, int left, int top, int size) {
    const LevelStructure& record = level.record;
    const GameCore core({}, StartLevel(std::make_shared<const LevelStructure>(record), 0, Match3GameReason::Common, {}, record.Seed ? record.Seed : 1));
    const int cell = size / std::max(record.GetWidth(), record.GetHeight());
    left += (size - cell * record.GetWidth()) / 2;
    for (int y = 0; y < record.GetHeight(); ++y)
        for (int x = 0; x < record.GetWidth(); ++x) {
            const int px = left + x * cell, py = top + y * cell;
            if (record.GetTunerWater(x, y)) canvas.Fill(px, py, cell, cell, {120, 190, 225});
            const Cell* place = core.Grid.GetCellSafe(x, y);
            if (!place) continue;
            canvas.Fill(px, py, cell, cell, (x + y) % 2 ? Paint{252, 238, 212} : Paint{244, 226, 194});
            auto draw = [&](bool is, const std::string& look) {
                if (is) canvas.Draw(look, px, py, cell, cell);
            };
            if (auto gold = record.GetUndertileObjectData(x, y))
                canvas.Draw(fmt::format("gold-{}x{}", gold->Width, gold->Height), px, py, cell * gold->Width, cell * gold->Height);
            draw(record.GetTunerTile(x, y), fmt::format("turf-{}", record.GetTunerTile(x, y)));
            draw(record.HasJam(x, y), "jam");
            draw(record.GetTunerIvy(x, y), "ivy-patch");
            const FoxDirectionType road = record.GetTunerFoxRoad(x, y);
            draw(road != FoxDirectionType::NONE, road == FoxDirectionType::LEFT || road == FoxDirectionType::RIGHT ? "road-horizontal" : "road-vertical");
            const Teleport *in = core.TeleportManager.GetTeleportByInPoint({x, y}), *out = core.TeleportManager.GetTeleportByOutPoint({x, y});
            draw(in && !in->isFake, "teleport-in");
            draw(out && !out->isFake, "teleport-out");
            if (place->Chip)
                for (const ChipModelBase* layer : place->Chip->Models)
                    for (auto& look : LooksOf(*layer)) draw(true, look);
            draw(core.HourglassManager.IsExit({x, y}), "ladybug-exit");
        }
    for (int y = 0; y < record.GetHeight(); ++y)
        for (int x = 0; x < record.GetWidth(); ++x)
            if (auto wall = record.GetWallInfo(x, y)) {
                const Paint stone{90, 80, 90};
                if (wall->Orientation != WallOrientation::VERTICAL) canvas.Fill(left + x * cell, top + (y + 1) * cell - 2, cell, 4, stone);
                if (wall->Orientation != WallOrientation::HORIZONTAL) canvas.Fill(left + (x + 1) * cell - 2, top + y * cell, 4, cell, stone);
            }
}

}

bool Sheet(Campaign::Range range, const std::string& file) {
    std::vector<int> numbers;
    for (int number = range.first; number <= range.last; ++number)
        if (Campaign::Has(number)) numbers.push_back(number);
    if (numbers.empty()) throw Error("there is no level to draw");
    const int columns = numbers.size() > 20 ? 10 : std::min(5, static_cast<int>(numbers.size())), rows = (static_cast<int>(numbers.size()) + columns - 1) / columns;
    const int width = std::min(660, sheetWidth / columns), scale = width > 300 ? 2 : 1, head = 20 * scale + width / 8, foot = 30 * scale;
    const int height = head + width + foot;
    Canvas canvas(width * columns, height * rows);
    canvas.Fill(0, 0, canvas.pixels.width, canvas.pixels.height, {186, 214, 222});
    for (size_t i = 0; i < numbers.size(); ++i) {
        static constexpr Paint hardness[] = {{70, 150, 90}, {220, 130, 40}, {200, 50, 60}, {70, 120, 200}};
        const CampaignLevel level = Campaign::Read(numbers[i]);
        const int x = static_cast<int>(i) % columns * width, y = static_cast<int>(i) / columns * height;
        canvas.Fill(x + 3, y + 3, width - 6, 12 * scale, hardness[static_cast<size_t>(level.record.HardnessType)]);
        canvas.Write(x + 8, y + 3 + 2 * scale, scale, fmt::format("{}   {} moves{}", numbers[i], level.record.MovesCount, level.isDraft ? "   draft" : ""), {255, 255, 255});
        int at = x + 6;
        for (auto& goal : LevelTasksProgress::GoalsOf(level.record)) {
            const int icon = width / 9;
            canvas.Draw(goal.GetTaskIconPath(), at, y + 17 * scale, icon, icon);
            canvas.Write(at + icon + 2, y + 17 * scale + icon / 2 - 3 * scale, scale, std::to_string(goal.InitialAmount), {60, 50, 60});
            at += icon + 24 * scale;
        }
        DrawBoard(canvas, level, x + 6, y + head + 4, width - 12);
        std::string idea = level.idea;                  // in lines
        const size_t longest = static_cast<size_t>(width / scale / 6);
        for (size_t from = 0; idea.size() - from > longest;) {
            const size_t blank = idea.rfind(' ', from + longest);
            if (blank == std::string::npos || blank <= from) break;
            idea[blank] = '\n';
            from = blank + 1;
        }
        canvas.Write(x + 6, y + head + width - 6, scale, idea, {60, 50, 60});
    }
    AtomicWrite(file, EncodePng(canvas.pixels));
    return true;
}
