#pragma once
#include <map>
#include "match3/board/LevelStructure.h"

// The text files in which designers write levels: some settings, then the board and its maps, drawn with characters (docs/levels.md).

struct LessonStep { // a step of the level's tutorial
    // The move that the player has to make, written as in a moves file (docs/board.md). "button pick" asks for a tap on the
    // button of the trick "pick". "read" means that any tap continues.
    std::string move;
    std::vector<Point> lit;
    bool lightsGoals = false; // also highlights the goals beside the board
    int line = 0;             // the step's line in the file
};
struct CampaignLevel {
    LevelStructure record;
    std::string idea, motif;
    bool isDraft = false; // not reviewed yet
    std::vector<LessonStep> lesson;
    std::vector<std::string> lessonTexts; // text keys of the steps
};

namespace LevelText {

// `file` appears in error messages ("16.level:33:3: …"), and the number in its name is the level's number.
CampaignLevel Parse(std::string_view text, const std::string& file);

// Writes a level as text, which Parse turns back into the same level. `signs` are short names for cells, such as {"a", "Y+ICE1"};
// the text uses them on the board.
std::string Write(const CampaignLevel& level, const std::map<std::string, std::string>& signs = {});

// Returns `text` with the changes that lead from the level `before` to the level `after`. The rest of the text stays as it is:
// comments, signs, lessons, and changes that were made in the file meanwhile. Only the line `draft` is removed. Long cells get a sign.
//
// The board of `after` may be larger; `moved` is the position in it at which the upper left corner of `before` is now. If the board
// is smaller or the text is empty, a new text is written. Throws if the text can't express a change.
std::string Change(const std::string& text, const std::string& file, const LevelStructure& before, const LevelStructure& after,
                   Point moved);

// The content of a cell as the record stores it. Its text is, for example, "Y+ICE1", "?" or "FOXMOVE:R".
struct CellText {
    bool isCell = true, isWater = false;
    std::optional<ChipTypeStruct> type;
    std::vector<ModifierTypeStruct> layers;
};
CellText ParseCell(std::string_view text);     // throws an Error that says what is allowed
std::optional<ChipColor> ColorOf(char letter); // nullopt unless the letter is one of colorLetters
std::string NameOf(Point cell);                // "row 3, cell 4": people count from 1
inline constexpr const char* colorNames = "colours are R G B Y O E P";

constexpr std::string_view colorLetters = "RGBYOEP";
constexpr int mostMoves = 999, mostToCollect = 9999; // the highest numbers of moves and of a goal

}

// Reads a level file in either format; JSON begins with a brace. Errors are one line with file, position and reason.
namespace LevelFile {
LevelStructure Read(const std::string& path);
}
