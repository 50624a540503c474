#pragma once
#include <array>
#include <vector>
#include "match3/board/Grid.h"

class BoardHash;

enum class MatchType { None, Match3, Match4, Match2x2, Match5Cross, Match5line, Match6 }; // from the worst to the best

struct MatchInfo {
    MatchType Type;
    ChipColor Color;
    std::vector<Point> Points; // each cell once
    Point MainPoint;           // where a bonus appears
    bool ContainsAny(const std::vector<Point>& points) const;
};

// A run of pieces of one colour, in a row or a column.
struct MatchedLine {
    ChipColor Color;
    Point From, To;                   // the first and the last cell
    bool ContainsWaitingChip = false; // a piece of the same colour above the line still moves; the match waits for it
    int GroupId = -1;
    bool IsVertical() const { return From.X == To.X; }
    int Length() const { return To.X - From.X + To.Y - From.Y + 1; }
    bool Contains(Point p) const { return p.X >= From.X && p.X <= To.X && p.Y >= From.Y && p.Y <= To.Y; }
    bool Intersects(const MatchedLine& other) const;
};

struct Quad {
    ChipColor Color;
    std::vector<Point> Points; // four cells, and perhaps a fifth beside them
};

// A copy of the board for finding matches: the colour of each piece that can be matched now. An empty border around it makes
// checks for the edge unnecessary. Trial swaps are made here, never on the board.
class ColorMap {
public:
    ColorMap() = default;
    explicit ColorMap(const Grid& grid) { Read(grid); }
    void Read(const Grid& grid);
    static constexpr int border = 3;
    static constexpr signed char none = -1;
    int Width() const { return width; }
    int Height() const { return height; }
    int Step(Point offset) const { return offset.X * stride + offset.Y; }
    int Index(Point p) const { return (p.X + border) * stride + p.Y + border; }
    signed char operator[](int index) const { return colors[static_cast<size_t>(index)]; }
    bool HasRunOrSquare() const; // a fast test before the full search: most checks find nothing
    signed char At(Point p) const { return colors[static_cast<size_t>(Index(p))]; }
    bool Waits(Point p, signed char color) const { return hasWaiting && waiting[static_cast<size_t>(Index(p))] == color; }
    void Land(Point p);                         // treats the piece in this cell as if it didn't move
    void IgnoreMoving() { hasWaiting = false; } // so that no match waits for a moving piece
    void Swap(int a, int b) { std::swap(colors[static_cast<size_t>(a)], colors[static_cast<size_t>(b)]); }

private:
    int width = 0, height = 0, stride = 0;
    bool hasWaiting = false;
    std::vector<signed char> colors, waiting; // waiting: colours of pieces that could be matched, but still move
};

// A request to look for matches in this frame. It is dropped if the piece `unlessFalling` is still falling.
struct MatchReason {
    const Chip* unlessFalling = nullptr;
};

// Decides when to look for matches, finds them and starts their processes. Bonuses, hints, reshuffles and ivy also use the types
// and functions of this file, so that all agree on what a match is.
class MatchManager {
public:
    explicit MatchManager(GameCore& core) : core(core) { RequestCheck(); }

    void RequestCheck() { reasons.push_back({}); } // look for matches in this frame
    void RequestCheckWhenLanded(const Chip& chip) { reasons.push_back({&chip}); }
    bool IsCheckRequested() const { return !reasons.empty(); }
    int ChecksMade() const { return checksMade; }
    void Update();

    std::vector<MatchInfo> GetAllMatchesOnGrid() const; // also those that Update() delays until a piece above them has landed
    std::vector<MatchedLine> FindMatchedLines() const;

    // Whether one of two pieces that are being swapped is in a column that waits for a moving piece, and neither is in a complete line.
    bool SwapWaits(Point pos1, Point pos2) const;
    // Whether one of two swapped pieces is in a match. If so, HandleSwapMatches starts this match later in the frame.
    bool FindSwapMatches(Point pos1, Point pos2);
    void HandleSwapMatches();

    static std::vector<MatchedLine> FindMatchedLines(const ColorMap& map);
    static std::vector<Quad> FindQuads(const ColorMap& map);
    void AddTo(BoardHash& hash) const;

private:
    std::vector<MatchInfo> FindMatches(const ColorMap& map) const;
    void AddLineMatches(std::vector<MatchedLine> lines, std::vector<MatchInfo>& matches) const;
    Point GetLastMovedPoint(const std::vector<Point>& points) const;
    void HandleMatch(MatchInfo match);

    GameCore& core;
    ColorMap map; // the board at the time of the last check
    std::vector<MatchReason> reasons;
    std::vector<MatchInfo> swapMatches;
    int checksMade = 0;
};
