#include "engine/draw/Style.h"
#include <map>
#include "engine/files/Resources.h"
#include "engine/json/JsonRead.h"

namespace Style {

struct Sheet {
    std::map<std::string, Color, std::less<>> colors;
    std::map<std::string, TextLook, std::less<>> texts;
};
static Sheet sheet;

template<class Map> static auto* Look(const Map& map, std::string_view name) {
    auto found = map.find(name);
    return found == map.end() ? nullptr : &found->second;
}
const Color* FindColor(std::string_view name) { return Look(sheet.colors, name); }
const TextLook* FindText(std::string_view name) { return Look(sheet.texts, name); }

void Load() {
    Color::SetNames(FindColor);
    auto text = Resources::LoadText("style.json");
    if (!text) return;
    JsonValue json = JsonValue::Parse(*text, "style.json", JsonValue::Dialect::relaxed);
    for (auto& [name, color] : json["colors"].Members()) ReadJson(color, sheet.colors[name]);
    for (auto& [name, look] : json["texts"].Members()) {
        TextLook& read = sheet.texts[name] = TextLook();
        if (const JsonValue* like = look.Find("like"))
            if (const TextLook* base = FindText(like->Text())) read = *base;
        ReadJson(look, read);
    }
}

}
