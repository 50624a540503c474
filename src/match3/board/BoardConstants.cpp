#include "match3/board/BoardConstants.h"
#include "engine/EngineLog.h"
#include "engine/Errors.h"

static constexpr const char* colorNames[colorCount] = {"Red", "Green", "Blue", "Yellow", "Orange", "Emerald", "Pink"};
static bool IsColor(ChipColor color) { return color >= ChipColor::RED && color <= ChipColor::PINK; }

namespace PrefsFn {

static const std::string fly = "Prefabs/UI/Match3MainElements/TaskFly/";
static std::string Invalid(const std::string& message, const char* name) {
    EngineLog::Write(LogLevel::error, "PrefsFn", message);
    return name;
}
std::string GetChipCollectedFlyTemplateName(ChipColor color) {
    if (!IsColor(color)) return Invalid("Invalid color: " + EnumName(color), "INVALID_ChipCollected");
    return fly + "Chips/ChipCollected_" + std::to_string(static_cast<int>(color));
}
std::string GetTaskFlyJarCollected(ChipColor color) {
    if (!IsColor(color)) return Invalid("Invalid color: " + EnumName(color), "INVALID_JarCollected");
    return fly + "Jar" + colorNames[static_cast<int>(color)];
}
std::string GetTaskFlyAddMovesCollected(int level) {
    if (level < 1 || level > 5) return Invalid("Invalid level: " + std::to_string(level), "INVALID_AddMovesCollected");
    return fly + "AddMovesCollected_" + std::to_string(level);
}
std::string GetTaskFlyUndertileObject(int width, int height) {
    const std::string size = std::to_string(width) + "x" + std::to_string(height);
    for (std::string_view there : {"1x2", "2x1", "2x4", "4x2", "3x6", "6x3", "4x8", "8x4"})
        if (there == size) return fly + "UndertileObjectCollected_" + size;
    return Invalid("Invalid UndertileObject size: " + size, "INVALID_UndertileObject");
}

}

namespace TextureIdFn {

std::string TaskColor(ChipColor color) {
    if (!IsColor(color)) throw OutOfRangeError("Invalid color: " + EnumName(color));
    std::string name = colorNames[static_cast<int>(color)];
    name[0] = static_cast<char>(name[0] | 32);
    return "Sprites/Icons/task/color_" + name;
}
std::string GetBraceletIconById(int gemId) { return TaskColor(static_cast<ChipColor>(gemId - 1)); }

}

const char* Match3Prefs::RemoveChipFx(ChipColor color) {
    static constexpr const char* paths[colorCount] = {"Prefabs/Match3Fx/PREF_FX_RemoveChip_0", "Prefabs/Match3Fx/PREF_FX_RemoveChip_1",
                                                      "Prefabs/Match3Fx/PREF_FX_RemoveChip_2", "Prefabs/Match3Fx/PREF_FX_RemoveChip_3",
                                                      "Prefabs/Match3Fx/PREF_FX_RemoveChip_4", "Prefabs/Match3Fx/PREF_FX_RemoveChip_5",
                                                      "Prefabs/Match3Fx/PREF_FX_RemoveChip_6"};
    if (!IsColor(color)) throw InvalidOperationError("Invalid chipColor: " + EnumName(color));
    return paths[static_cast<int>(color)];
}
const char* Match3Prefs::TrickTool(TrickId id) {
    static constexpr const char* paths[] = {"Prefabs/Match3Elements/PREF_Trick_Hammer", "Prefabs/Match3Elements/PREF_Trick_Pickaxe",
                                            "Prefabs/Match3Elements/PREF_Trick_Hand"};
    return paths[static_cast<int>(id)];
}
