#pragma once
#include <map>
#include <string>
#include "engine/draw/Texture.h"
#include "match3/board/LevelStructure.h"

class GameCore;

struct Paint {
    uint8_t r, g, b;
};

// Draws pictures, boards and simple text without a window.
class PaintCanvas {
public:
    PaintCanvas(int width, int height) : pixels(width, height) {}
    void Fill(int x, int y, int width, int height, Paint paint);
    void Write(int x, int y, int scale, std::string text, Paint paint); // `scale` 1 is seven pixels high
    void Draw(const std::string& look, int x, int y, int width, int height);
    // Draws the board as it is before the first move. Throws if the level can't be built.
    void DrawBoard(const LevelStructure& record, int left, int top, int cell);
    Pixels pixels;

private:
    void DrawCell(const GameCore& core, Point p, int left, int top, int size);
    static const Pixels& Scaled(const std::string& look, int width, int height); // scaled once, then cached
};

// A level's picture: the whole board in 520 x 400.
Pixels PaintLevel(const LevelStructure& record);
inline std::string LevelPicture(const LevelStructure& record) { return EncodePng(PaintLevel(record)); }
