#include "leveleditor/LocalLevels.h"
#include "engine/files/AtomicWrite.h"
#include "engine/files/Files.h"
#include "foundation/Log.h"
#include "foundation/encoding/EncryptHelper.h"
#include "leveldrawing/PaintCanvas.h"

static const Log logger = Log::create<LevelStructure>();

static std::string FileOf(int number) { return Files::DataFolder() + "/Match3Levels/" + std::to_string(number); }

void LocalLevels::Save(const LevelDrawing& drawing) {
    const LevelStructure level = drawing.Result();
    const std::string file = FileOf(level.LevelId), text = JsonHelper::SerializeToString(level);
    AtomicWrite(file + ".txt", text);
    AtomicWrite(file + ".png", LevelPicture(level));
    AtomicWrite(file + ".bytes", text);
}
std::optional<LevelStructure> LocalLevels::Find(int number) {
    const std::string file = FileOf(number) + ".bytes";
    try {
        return Read(file);
    } catch (const std::exception&) {
        return std::nullopt;
    }
}
LevelStructure LocalLevels::Read(const std::string& file) {
    auto level = JsonHelper::Deserialize<LevelStructure>(EncryptHelper::DecryptJson(Files::ReadOrFail(file)));
    logger.info("Parsed level " + std::to_string(level.LevelId));
    level.Check();
    return level;
}
