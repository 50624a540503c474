#include "tools/levels/Motif.h"
#include <algorithm>
#include <sstream>
#include <fmt/format.h>
#include "engine/Errors.h"
#include "engine/files/Files.h"
#include "tools/levels/Campaign.h"

static Picture Upturned(Picture rows) { return std::ranges::reverse(rows), rows; }
static Picture Mirrored(Picture rows) {
    for (auto& row : rows) std::ranges::reverse(row);
    return rows;
}
static Picture Lying(const Picture& rows) { // turned anticlockwise: the top becomes the left side
    Picture turned(rows[0].size(), std::string(rows.size(), '#'));
    for (size_t y = 0; y < rows.size(); ++y)
        for (size_t x = 0; x < rows[0].size(); ++x) turned[rows[0].size() - 1 - x][y] = rows[y][x];
    return turned;
}
static Picture Halved(Picture rows) { // inserts a middle column: three open cells, and holes below
    for (size_t y = 0; y < rows.size(); ++y) rows[y].insert(rows[y].size() / 2, 1, y < 3 ? '.' : '#');
    return rows;
}

// Removes empty rows at the top and bottom.
static Picture Trimmed(Picture rows) {
    auto isHole = [](const std::string& row) { return row.find_first_not_of('#') == std::string::npos; };
    while (isHole(rows.front())) rows.erase(rows.begin());
    while (isHole(rows.back())) rows.pop_back();
    return rows;
}

Picture ReadMotif(const std::string& words) {
    std::istringstream parts(words);
    std::string name, way;
    parts >> name;
    const std::string path = Campaign::motifsFolder + name + ".motif";
    Picture rows;
    std::istringstream text(Files::ReadOrFail(path));
    for (std::string line; std::getline(text, line);) {
        if (line.empty() || line.starts_with("//")) continue;
        if (line.find_first_not_of(".#~tgd") != std::string::npos) throw Error(path + ": a motif is drawn with . # ~ t g d");
        if (!rows.empty() && rows[0].size() != line.size()) throw Error(path + ": its rows differ in length");
        rows.push_back(line);
    }
    if (rows.empty()) throw Error(path + ": nothing is drawn");
    while (parts >> way)
        if (way == "mirrored") rows = Mirrored(std::move(rows));
        else if (way == "upturned") rows = Upturned(std::move(rows));
        else if (way == "lying") rows = Trimmed(Lying(rows));
        else if (way == "halved") rows = Halved(std::move(rows));
        else throw Error(fmt::format("{}: a motif may be mirrored, upturned, lying or halved, not \"{}\"", Campaign::planFile, way));
    return rows;
}
