#include "leveleditor/LocalLevels.h"
#include "drawing/PaintCanvas.h"
#include "engine/AtomicWrite.h"
#include "engine/Files.h"
#include "foundation/EncryptHelper.h"

void LocalLevels::Save(const LevelDrawing& drawing) {
    const LevelStructure level = drawing.Result();
    const std::string file = Files::DataFolder() + "/Match3Levels/" + std::to_string(level.LevelId), text = JsonHelper::SerializeToString(level);
    AtomicWrite(file + ".txt", text);
    AtomicWrite(file + ".png", LevelPicture(level));
    AtomicWrite(file + ".bytes", text);
}
LevelStructure LocalLevels::Read(const std::string& file) {
    auto level = JsonHelper::Deserialize<LevelStructure>(EncryptHelper::DecryptJson(Files::ReadOrFail(file)));
    level.Check();
    return level;
}
