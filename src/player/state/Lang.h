#pragma once
#include "engine/Enums.h"

// The languages of the game; the names are those of the columns in the texts table.
enum class Lang { en, ru, de, fr, es, lv, it };
ENUM_NAMES(Lang, en, ru, de, fr, es, lv, it)

namespace LangUtils {
Lang LangFromSystemLanguage(std::string_view locale);          // "de_DE.UTF-8", "pt", …; English if the game lacks the language
Lang GetSystemLanguage();
}
