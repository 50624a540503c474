#include "level/view/CellBorders.h"
#include "level/view/Match3Utils.h"

// A piece of the board's frame, and the surroundings that an empty position needs to get it. `ring` describes the 8 positions
// around the empty one, clockwise from above left: # board, . empty, ? either. The surroundings may also be rotated.
struct Pattern {
    const char* img;
    std::string_view ring;
    bool isMirroredToo = false;
};
static constexpr Pattern patterns[] = {{"01", "......#."}, {"02", "..?#?..."}, {"03", "?#?#?...", true}, {"04", "..?#?.#.", true},
                                       {"05", "?#?#?.?#"}, {"06", "?.?#?.?#"}, {"07", "?#?#?.#.", true}, {"08", "..#...#."},
                                       {"09", "#.#.#.#."}, {"10", "?#?#?#?#"}, {"11", "#.....#."},       {"12", "?#?.#.#."},
                                       {"13", "..#.#.#."}};
static constexpr std::array<Point, 8> ring{Point{-1, -1}, {0, -1}, {1, -1}, {1, 0}, {1, 1}, {0, 1}, {-1, 1}, {-1, 0}};

std::optional<CellBorderImgInfo> CellBorderManager::FindMatching(const PointGrid<bool>& isBoard, Point empty) {
    auto fits = [&](const Pattern& pattern, size_t quarters, bool mirror) {
        for (size_t i = 0; i < ring.size(); ++i) {
            const char wanted = pattern.ring[((mirror ? 10 - i : i) + 8 - 2 * quarters) % 8];
            if (wanted != '?' && (wanted == '#') != isBoard.Get(empty + ring[i])) return false;
        }
        return true;
    };
    for (auto& pattern : patterns)
        for (int quarters = 0; quarters < 4; ++quarters)
            for (bool mirror : {false, true})
                if ((!mirror || pattern.isMirroredToo) && fits(pattern, static_cast<size_t>(quarters), mirror))
                    return CellBorderImgInfo{pattern.img, quarters * (mirror ? -90 : 90), mirror};
    return {};
}

void CellBorderManager::CreateBorders(const PointGrid<bool>& isBoard) {
    for (int x = -1; x <= isBoard.Width(); ++x)
        for (int y = -1; y <= isBoard.Height(); ++y) {
            const Point pos{x, y};
            if (isBoard.Get(pos)) CreateVisualCellBorder(isBoard, pos, "border");
            else if (auto piece = FindMatching(isBoard, pos)) CreateVisualCellBorder(isBoard, pos, "border_" + piece->img);
        }
}
void CellBorderManager::CreateVisualCellBorder(const PointGrid<bool>& isBoard, Point pos, const std::string& name) {
    SceneObject& piece = resources.InstantiateTemplate("Prefabs/Match3Elements/PREF_CellBorder", &board);
    piece.name = name;
    piece.transform->SetLocalPosition(Match3Utils::GridToWorld(pos, Match3Utils::Depth::border));
    piece.Need<CellBorder>().SetPlace(isBoard, pos);
}

void CellBorder::SetPlace(const PointGrid<bool>& isBoard, Point pos) {
    for (int i = 0; i < 4; ++i) corners[static_cast<size_t>(i)] = TileAt(isBoard, pos + Point{i % 2, i / 2});
}
void CellBorder::Draw(Painter& painter) {
    for (int i = 0; i < 4; ++i) {
        const float right = static_cast<float>(i % 2), below = static_cast<float>(i / 2);
        DrawTile(painter, corners[static_cast<size_t>(i)], {right - 1, 1 - below}, {(1 - right) / 2, (1 - below) / 2, 0.5f, 0.5f});
    }
}
