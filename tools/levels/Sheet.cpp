// Draws many boards into one picture, up to ten in a row, to see whether they look alike.
#include <fmt/format.h>
#include "engine/files/AtomicWrite.h"
#include "leveldrawing/PaintCanvas.h"
#include "match3/board/GameCore.h"
#include "tools/levels/Commands.h"

bool Sheet(Campaign::Range range, const std::string& file) {
    std::vector<int> numbers;
    for (int number = range.first; number <= range.last; ++number)
        if (Campaign::Has(number)) numbers.push_back(number);
    if (numbers.empty()) throw Error("there is no level to draw");
    const int columns = numbers.size() > 20 ? 10 : std::min(5, static_cast<int>(numbers.size())),
              rows = (static_cast<int>(numbers.size()) + columns - 1) / columns;
    const int width = std::min(660, 2000 / columns), scale = width > 300 ? 2 : 1, head = 20 * scale + width / 8,
              foot = 60 * scale; // room for five lines
    const int height = head + width + foot;
    PaintCanvas canvas(width * columns, height * rows);
    canvas.Fill(0, 0, canvas.pixels.width, canvas.pixels.height, {186, 214, 222});
    for (size_t i = 0; i < numbers.size(); ++i) {
        static constexpr Paint hardness[] = {{70, 150, 90}, {220, 130, 40}, {200, 50, 60}, {70, 120, 200}};
        const CampaignLevel level = Campaign::Read(numbers[i]);
        const int x = static_cast<int>(i) % columns * width, y = static_cast<int>(i) / columns * height;
        canvas.Fill(x + 3, y + 3, width - 6, 12 * scale, hardness[static_cast<size_t>(level.record.HardnessType)]);
        canvas.Write(x + 8, y + 3 + 2 * scale, scale,
                     fmt::format("{}   {} moves{}", numbers[i], level.record.MovesCount, level.isDraft ? "   draft" : ""), {255, 255, 255});
        int at = x + 6;
        for (auto& goal : LevelTasksProgress::GoalsOf(level.record)) {
            const int icon = width / 9;
            canvas.Draw(goal.GetTaskIconPath(), at, y + 17 * scale, icon, icon);
            canvas.Write(at + icon + 2, y + 17 * scale + icon / 2 - 3 * scale, scale, std::to_string(goal.InitialAmount), {60, 50, 60});
            at += icon + 24 * scale;
        }
        const int cell = (width - 12) / std::max(level.record.GetWidth(), level.record.GetHeight());
        canvas.DrawBoard(level.record, x + 6 + (width - 12 - cell * level.record.GetWidth()) / 2, y + head + 4, cell);
        std::string idea = level.idea; // the loop below wraps it into lines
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
