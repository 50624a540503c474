#pragma once
#include "engine/Enums.h"

// The languages of the game; the names are those of the columns in the texts table.
enum class Lang { en, ru, de, fr, es, lv, it };
ENUM_NAMES(Lang, en, ru, de, fr, es, lv, it)

namespace LangUtils {
// Returns the game's language for a locale such as "de_DE.UTF-8" or "pt": Russian for Ukrainian and Belarusian, and English for
// all other languages that the game lacks.
Lang LangFromSystemLanguage(std::string_view locale);
Lang GetSystemLanguage();
}
