#pragma once
#include <string>
#include <vector>
#include "engine/draw/Texture.h"

// Many pictures on one sheet, each with its name.
class Sheet {
public:
    void Add(const std::string& name, const Pixels& picture, const Rect& subject); // shows the area around the subject
    size_t Count() const { return tiles.size(); }
    Pixels Draw() const;

private:
    struct Tile {
        std::string name;
        Pixels picture;
    };
    std::vector<Tile> tiles;
};
