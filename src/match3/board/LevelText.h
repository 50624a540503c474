#pragma once
#include <map>
#include "match3/board/LevelStructure.h"

// Levels as their designers write them: a few lines, then the board and its maps as pictures (docs/levels.md).
struct LessonStep {
    std::string move;                       // in the words of a moves file; "read": any tap goes on; "button pick": a trick's button
    std::vector<Point> lit;
    bool lightsGoals = false;               // the cards beside the board
    int line = 0;                           // where it stands in the file
};
struct CampaignLevel {
    LevelStructure record;
    std::string idea, motif;
    bool isDraft = false;                   // nobody has judged it yet
    std::vector<LessonStep> lesson;
    std::vector<std::string> lessonTexts;   // text keys
};

namespace LevelText {

// The file's name is in the errors ("16.level:33:3: …"); the number in it is the level's.
CampaignLevel Parse(std::string_view text, const std::string& file);

// The text that reads as this level. Signs: short names for cell texts.
std::string Write(const CampaignLevel& level, const std::map<std::string, std::string>& signs = {});

// The text with what differs between two records, and nothing else touched: comments, signs, lessons and whatever else somebody
// has changed there meanwhile stay. Signs are added for long cells. `moved`: where the corner of `before` lies in `after`, which
// may be larger. An empty text becomes a new one. Throws what a text can't hold.
std::string Change(const std::string& text, const std::string& file, const LevelStructure& before, const LevelStructure& after,
                   Point moved);

// A cell of the board: "Y+ICE1", "?", "FOXMOVE:R". What stands there, as the record has it.
struct CellText {
    bool isCell = true, isWater = false;
    std::optional<ChipTypeStruct> type;
    std::vector<ModifierTypeStruct> layers;
};
CellText ParseCell(std::string_view text);              // throws Error with what would be right
std::optional<ChipColor> ColorOf(char letter);          // one of colorLetters
inline constexpr const char* colorNames = "colours are R G B Y O E P";

constexpr std::string_view colorLetters = "RGBYOEP";

}

// A level's file in either form: JSON begins with a brace. Throws one line that names file, place and reason.
namespace LevelFile {
LevelStructure Read(const std::string& path);
}
