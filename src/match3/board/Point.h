#pragma once
#include <cmath>
#include <string>
#include "engine/Fields.h"
#include "engine/Math.h"
#include "match3/board/BoardEnums.h"

// A position on the board: column X from the left, row Y from the top. (−1, −1) means no position.
struct Point {
    int X = 0, Y = 0;

    constexpr Point() = default;
    constexpr Point(int x, int y) : X(x), Y(y) {}
    friend constexpr bool operator==(Point, Point) = default;
    constexpr Point operator+(Point b) const { return {X + b.X, Y + b.Y}; }
    constexpr Point operator-(Point b) const { return {X - b.X, Y - b.Y}; }
    static constexpr Point NaN() { return {-1, -1}; }
    constexpr bool IsNaN() const { return *this == NaN(); }
    std::string ToString() const { return " [" + std::to_string(X) + ":" + std::to_string(Y) + "] "; }

    static float Distance(Point a, Point b) {
        int dx = a.X - b.X, dy = a.Y - b.Y;
        return static_cast<float>(std::sqrt(static_cast<double>(dx * dx + dy * dy)));
    }
    FIELDS(X, Y)
};

constexpr Point Offset(Direction direction) {
    constexpr Point offsets[] = {{0, 1}, {-1, 0}, {0, -1}, {1, 0}, {-1, -1}, {1, -1}, {-1, 1}, {1, 1}};
    return offsets[static_cast<int>(direction)];
}

inline Point ToIPoint(Vec3 vec) { return {static_cast<int>(vec.x), static_cast<int>(vec.y)}; } // truncated toward zero

struct IntRect {
    int minX = 0, maxX = 0, minY = 0, maxY = 0;
    bool Contains(Point p) const { return p.X >= minX && p.X <= maxX && p.Y >= minY && p.Y <= maxY; }
};

// A value for each position, column by column.
template<class T> class PointGrid {
public:
    PointGrid() = default;
    PointGrid(int width, int height, T value = T()) : width(width), height(height), values(static_cast<size_t>(width) * height, value) {}
    int Width() const { return width; }
    int Height() const { return height; }
    bool Contains(Point p) const { return p.X >= 0 && p.X < width && p.Y >= 0 && p.Y < height; }
    auto& operator[](Point p) { return values[static_cast<size_t>(p.X * height + p.Y)]; }
    const auto& operator[](Point p) const { return values[static_cast<size_t>(p.X * height + p.Y)]; }
    T Get(Point p, T otherwise = T()) const { return Contains(p) ? T((*this)[p]) : otherwise; }
    void Fill(T value) { values.assign(values.size(), value); }

private:
    int width = 0, height = 0;
    std::vector<std::conditional_t<std::is_same_v<T, bool>, char, T>> values;
};
