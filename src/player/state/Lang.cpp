#include "player/state/Lang.h"
#include "engine/Device.h"

Lang LangUtils::LangFromSystemLanguage(std::string_view locale) {
    std::string_view language = locale.substr(0, locale.find_first_of("_-.@"));
    if (language == "uk" || language == "be") return Lang::ru;
    return EnumValue<Lang>(language).value_or(Lang::en);
}

Lang LangUtils::GetSystemLanguage() { return LangFromSystemLanguage(Device::SystemLanguage()); }
