#pragma once
#include <algorithm>
#include <string_view>
#include <vector>
#include "match3/board/Point.h"
#include "tools/levels/Motif.h"

// Finds cells of a motif. A motif is a picture of a level's board, in text: each character is the zone to which a cell belongs,
// such as `t` for the treasure.
struct Zones {
    explicit Zones(const std::string& name)
        : motif(ReadMotif(name)),
          width(static_cast<int>(motif[0].size())),
          height(static_cast<int>(motif.size())),
          isSymmetric(std::ranges::all_of(motif, [](auto& row) { return std::equal(row.begin(), row.end(), row.rbegin()); })) {}

    char Zone(Point p) const {
        return p.X < 0 || p.Y < 0 || p.X >= width || p.Y >= height ? '#' : motif[static_cast<size_t>(p.Y)][static_cast<size_t>(p.X)];
    }
    Point Mirror(Point p) const { return {width - 1 - p.X, p.Y}; }
    int FromEdge(Point p) const { return isSymmetric ? std::min(p.X, width - 1 - p.X) : p.X; }
    template<class F> void ForEachCell(F visit) const {
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x)
                if (!IsEmpty(Zone({x, y}))) visit(Point(x, y));
    }

    std::vector<Point> Cells(std::string_view zones) const {
        std::vector<Point> cells;
        ForEachCell([&](Point p) {
            if (zones.find(Zone(p)) != std::string_view::npos) cells.push_back(p);
        });
        return cells;
    }
    int CountOf(std::string_view zones) const {
        int count = 0;
        ForEachCell([&](Point p) { count += zones.find(Zone(p)) != std::string_view::npos; });
        return count;
    }
    // Chooses about `wanted` of these cells, evenly spread: every fourth, every second or all of them.
    std::vector<Point> Spread(const std::vector<Point>& all, int wanted) const {
        std::vector<Point> classes[3], cells;
        for (Point p : all) classes[(FromEdge(p) + p.Y) % 2 ? 2 : p.Y % 2].push_back(p);
        for (auto& some : classes) {
            const int count = static_cast<int>(cells.size()), more = static_cast<int>(some.size());
            if (count > 0 && more > 0 && std::abs(count + more - wanted) >= std::abs(count - wanted)) break;
            cells.insert(cells.end(), some.begin(), some.end());
        }
        return cells;
    }

    int Top(int x) const {
        int y = 0;
        while (y < height && IsEmpty(Zone({x, y}))) ++y;
        return y;
    }
    int Bottom(int x) const {
        int y = height - 1;
        while (y >= 0 && IsEmpty(Zone({x, y}))) --y;
        return y;
    }
    // Up to `count` of the columns that `isGood` accepts, evenly spread.
    template<class F> std::vector<int> Columns(int count, F isGood) const {
        std::vector<int> good, chosen;
        for (int x = 0; x < width; ++x)
            if (isGood(x)) good.push_back(x);
        const int size = static_cast<int>(good.size());
        count = std::min(count, size);
        for (int i = 0; i < count; ++i) {
            const int mirrored = count - 1 - i,
                      at = i <= mirrored ? (2 * i + 1) * size / (2 * count) : size - 1 - (2 * mirrored + 1) * size / (2 * count);
            chosen.push_back(good[static_cast<size_t>(at)]);
        }
        return chosen;
    }

    const Picture motif;
    const int width, height;
    const bool isSymmetric;
};
