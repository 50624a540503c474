#include <fmt/format.h>
#include "engine/json/JsonValue.h"
#include "player/state/PlayerSave.h"
#include "tools/player/Subcommands.h"

int ShowSave(const Arguments& arguments) {
    if (arguments.size() != 1) throw ArgumentError("show needs the path of a save");
    fmt::print("{}\n", JsonValue::Parse(PlayerSave::ReadText(arguments[0])).ToIndentedText());
    return 0;
}
