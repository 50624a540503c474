#include "match3/moves/MatchManager.h"
#include "foundation/CollectionUtils.h"
#include "match3/board/BoardHash.h"
#include "match3/board/GameCore.h"
#include "match3/moves/BonusCreation.h"

bool MatchInfo::ContainsAny(const std::vector<Point>& points) const {
    return std::ranges::any_of(points, [this](Point p) { return Contains(Points, p); });
}
bool MatchedLine::Intersects(const MatchedLine& other) const {
    if (IsVertical() == other.IsVertical()) return false;
    const MatchedLine &vertical = IsVertical() ? *this : other, &horizontal = IsVertical() ? other : *this;
    return horizontal.Contains({vertical.From.X, horizontal.From.Y}) && vertical.Contains({vertical.From.X, horizontal.From.Y});
}

void ColorMap::Read(const Grid& grid) {
    width = grid.Width;
    height = grid.Height;
    stride = height + 2 * border;
    hasWaiting = false;
    const size_t size = static_cast<size_t>((width + 2 * border) * stride);
    colors.assign(size, none);
    signed char* const begin = colors.data() + Index({0, 0});
    // A local copy, because the compiler must assume that each write through `begin` may change `stride`.
    const int column = stride;
    for (const Cell* cell : grid.GetAllExistingCells()) {
        const Chip* chip = cell->Chip;
        if (!chip || !chip->IsMatchable()) continue;
        const auto color = static_cast<signed char>(chip->Color);
        if (chip->CanBeMatchedNow()) {
            begin[cell->Pos.X * column + cell->Pos.Y] = color;
            continue;
        }
        if (color == none) continue;
        if (!hasWaiting) waiting.assign(size, none);
        hasWaiting = true;
        waiting[static_cast<size_t>(Index(cell->Pos))] = color;
    }
}

void ColorMap::Land(Point p) {
    if (hasWaiting) colors[static_cast<size_t>(Index(p))] = waiting[static_cast<size_t>(Index(p))];
}

bool ColorMap::HasRunOrSquare() const {
    // No branches, so that the compiler vectorises this loop: sixteen cells in each step.
    const signed char *c = colors.data(), *right = c + stride;
    const ptrdiff_t end = static_cast<ptrdiff_t>(colors.size()) - 2 * stride;
    uint8_t found = 0; // 8 bits, like a colour: with an int, a vector would hold only four cells
    for (ptrdiff_t i = 0; i < end; ++i) {
        const uint8_t isBelow = c[i + 1] == c[i], isRight = right[i] == c[i];
        const uint8_t row = isRight & (right[i + stride] == c[i]), column = isBelow & (c[i + 2] == c[i]),
                      square = isRight & isBelow & (right[i + 1] == c[i]);
        found |= (row | column | square) & (c[i] != none);
    }
    return found != 0;
}

// ---- when to check

void MatchManager::Update() {
    if (reasons.empty()) return;
    // Requests that don't apply now are dropped: a piece that is still falling makes a new request when it lands.
    const bool holds =
        std::ranges::any_of(reasons, [](auto& reason) { return !reason.unlessFalling || !reason.unlessFalling->Is(ChipState::FALLING); });
    reasons.clear();
    if (!holds) return;
    ++checksMade;
    map.Read(core.Grid);
    if (!map.HasRunOrSquare()) return;
    for (auto& match : FindMatches(map)) HandleMatch(std::move(match));
}

bool MatchManager::SwapWaits(Point pos1, Point pos2) const {
    ColorMap landed(core.Grid);
    landed.Land(pos1);
    landed.Land(pos2);
    bool waits = false;
    for (auto& line : FindMatchedLines(landed)) {
        if (!line.Contains(pos1) && !line.Contains(pos2)) continue;
        if (line.Length() > 2) return false; // a complete line could break while it waits for another piece
        waits = true;
    }
    return waits;
}
bool MatchManager::FindSwapMatches(Point pos1, Point pos2) {
    swapMatches = GetAllMatchesOnGrid();
    std::erase_if(swapMatches, [&](auto& match) { return !match.ContainsAny({pos1, pos2}); });
    return !swapMatches.empty();
}
void MatchManager::HandleSwapMatches() {
    for (auto& match : swapMatches) HandleMatch(std::move(match));
    swapMatches.clear();
}

void MatchManager::HandleMatch(MatchInfo match) {
    core.PlaySound(BoardSound::clear);
    if (match.Type == MatchType::Match3) core.Start<HandleMatch3_LogicProcess>(match);
    else core.Start<HandleMatchGenerateBonusLogicProcess>(match);
}

void MatchManager::AddTo(BoardHash& hash) const { hash.Add(reasons.size()); }

// ---- lines

std::vector<MatchedLine> MatchManager::FindMatchedLines(const ColorMap& map) {
    std::vector<MatchedLine> lines;
    auto runEnd = [&](Point p, Point step, signed char color) {
        while (map.At(p + step) == color) p = p + step;
        return p;
    };
    for (int y = 0; y < map.Height(); ++y)
        for (int x = 0; x < map.Width() - 2; ++x) {
            const Point p(x, y);
            const signed char color = map.At(p);
            if (color == ColorMap::none) continue;
            const Point end = runEnd(p, {1, 0}, color);
            if (end.X - x < 2) continue;
            lines.push_back({static_cast<ChipColor>(color), p, end});
            x = end.X;
        }
    for (int x = 0; x < map.Width(); ++x)
        for (int y = 0; y < map.Height() - 2; ++y) {
            const Point p(x, y);
            const signed char color = map.At(p);
            if (color == ColorMap::none) continue;
            const Point end = runEnd(p, {0, 1}, color);
            const bool waits = end.Y > y && map.Waits({x, y - 1}, color);
            // Two pieces are enough if the third one, above them, is still moving: the match waits for it.
            if (end.Y - y < (waits ? 1 : 2)) continue;
            lines.push_back({static_cast<ChipColor>(color), p, end, waits});
            y = end.Y;
        }
    return lines;
}

// Lines that cross, directly or through others, are one match.
static void GroupByIntersectedLines(std::vector<MatchedLine>& lines) {
    for (size_t first = 0; first < lines.size(); ++first) {
        if (lines[first].GroupId >= 0) continue;
        std::vector<size_t> open{first};
        lines[first].GroupId = static_cast<int>(first);
        while (!open.empty()) {
            const size_t from = open.back();
            open.pop_back();
            for (size_t i = 0; i < lines.size(); ++i)
                if (lines[i].GroupId < 0 && lines[i].Intersects(lines[from])) {
                    lines[i].GroupId = static_cast<int>(first);
                    open.push_back(i);
                }
        }
    }
}

static MatchType TypeOf(size_t lines, int cells) {
    if (cells >= 6) return MatchType::Match6;
    if (lines == 1)
        return cells == 5 ? MatchType::Match5line : cells == 4 ? MatchType::Match4 : cells == 3 ? MatchType::Match3 : MatchType::None;
    return lines == 2 && cells == 5 ? MatchType::Match5Cross : MatchType::None;
}

void MatchManager::AddLineMatches(std::vector<MatchedLine> lines, std::vector<MatchInfo>& matches) const {
    GroupByIntersectedLines(lines);
    for (size_t first = 0; first < lines.size(); ++first) {
        if (lines[first].GroupId != static_cast<int>(first)) continue;
        MatchInfo match{MatchType::None, lines[first].Color, {}, Point::NaN()};
        size_t count = 0;
        int length = 0;
        bool waits = false;
        for (auto& line : lines) {
            if (line.GroupId != static_cast<int>(first)) continue;
            ++count;
            length += line.Length();
            waits |= line.ContainsWaitingChip;
            for (int x = line.From.X; x <= line.To.X; ++x)
                for (int y = line.From.Y; y <= line.To.Y; ++y)
                    if (!Contains(match.Points, Point(x, y))) match.Points.emplace_back(x, y);
                    else match.MainPoint = {x, y}; // two lines cross here; the last crossing counts
        }
        match.Type = TypeOf(count, length - static_cast<int>(count) + 1);
        if (waits || match.Type == MatchType::None) continue;
        if (count == 1) match.MainPoint = GetLastMovedPoint(match.Points);
        matches.push_back(std::move(match));
    }
}

Point MatchManager::GetLastMovedPoint(const std::vector<Point>& points) const {
    const Chip* last = nullptr;
    for (Point p : points) {
        const Chip* chip = core.Grid.GetCell(p).Chip;
        if (chip && (!last || chip->LastTimeChangePos > last->LastTimeChangePos)) last = chip;
    }
    return last ? last->Pos : Point::NaN();
}

// ---- squares

std::vector<Quad> MatchManager::FindQuads(const ColorMap& map) {
    std::vector<Quad> quads;
    for (int y = 0; y < map.Height() - 1; ++y)
        for (int x = 0; x < map.Width() - 1; ++x) {
            const signed char color = map.At({x, y});
            if (color == ColorMap::none || map.At({x + 1, y}) != color || map.At({x, y + 1}) != color || map.At({x + 1, y + 1}) != color)
                continue;
            Quad quad{static_cast<ChipColor>(color), {{x, y}, {x + 1, y}, {x, y + 1}, {x + 1, y + 1}}};
            for (Point beside :
                 {Point(-1, 0), Point(0, -1), Point(1, -1), Point(2, 0), Point(2, 1), Point(1, 2), Point(0, 2), Point(-1, 1)})
                if (map.At(Point(x, y) + beside) == color) {
                    quad.Points.push_back(Point(x, y) + beside);
                    break;
                }
            quads.push_back(std::move(quad));
        }
    return quads;
}

std::vector<MatchInfo> MatchManager::GetAllMatchesOnGrid() const {
    ColorMap now(core.Grid);
    now.IgnoreMoving();
    return FindMatches(now);
}

std::vector<MatchInfo> MatchManager::FindMatches(const ColorMap& map) const {
    std::vector<MatchInfo> matches;
    if (auto lines = FindMatchedLines(map); !lines.empty()) AddLineMatches(std::move(lines), matches);
    // A square replaces the matches of three that it touches. Any other match that it touches prevents it.
    for (auto& quad : FindQuads(map)) {
        auto touches = [&](const MatchInfo& match) { return match.ContainsAny(quad.Points); };
        if (std::ranges::any_of(matches, [&](auto& match) { return match.Type != MatchType::Match3 && touches(match); })) continue;
        std::erase_if(matches, touches);
        const Point main = GetLastMovedPoint(quad.Points);
        matches.push_back({MatchType::Match2x2, quad.Color, std::move(quad.Points), main});
    }
    return matches;
}

std::vector<MatchedLine> MatchManager::FindMatchedLines() const { return FindMatchedLines(ColorMap(core.Grid)); }
