#pragma once
#include <filesystem>
#include <map>
#include "match3/levelfiles/LevelPackTools.h"
#include "match3/levelfiles/LevelText.h"

// The campaign's files: which levels exist, how hard they should be, and where in a file a cell is.
namespace Campaign {

inline const std::string folder = "content/levels/campaign/", bandsFile = "content/levels/bands.csv", planFile = "content/levels/plan.csv",
                         motifsFolder = "content/levels/motifs/";

struct Range {
    int first = 1, last = AppLevelsMeta::levelNum;
    static Range Parse(const std::string& words); // "61" or "61-70"
};

std::string PathOf(int number);
bool Has(int number);
CampaignLevel Read(int number); // throws a one-line error with file and place

// "12.level:19:9" for a cell of the board; the path alone if the file has no such cell.
std::string PlaceOf(int number, Point cell);

// How often the casual bot should win, in per cent.
struct Band {
    std::string kind;
    int least = 0, most = 100;
    double Middle() const { return (least + most) / 2.0; }
    bool Contains(double rate) const { return rate >= least && rate <= most; }
};
Band BandOf(int number, LevelHardnessType hardness);

// Returns how hard a level should be, according to the pattern of hard levels in its chapter. If a lesson would be hard, the
// level before it is hard instead.
LevelHardnessType HardnessOf(int number);
std::string NameOf(LevelHardnessType hardness); // as in the level file: "very_hard"

}
