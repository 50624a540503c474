#include "foundation/encoding/IntArrayAsString.h"
#include <fmt/format.h>
#include "engine/Errors.h"

static constexpr std::string_view characters = "0123456789abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ";

void IntArrayAsString::Builder::Add(int value) {
    if (value < 0 || value > maxValue) throw OutOfRangeError(fmt::format("Value is out of range. Must be in [0, {}]", maxValue));
    sb += characters[static_cast<size_t>(value)];
}

int IntArrayAsString::ValueOf(char character) {
    const size_t value = characters.find(character);
    if (value == std::string_view::npos) throw Error(fmt::format("Unable to read char `{}`: not in range", character));
    return static_cast<int>(value);
}
