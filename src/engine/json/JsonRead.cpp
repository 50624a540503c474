#include "engine/json/JsonRead.h"

void ReadOwnJson(const JsonValue& json, Vec2& value) {
    if (json.IsNull()) return;
    Vec3 read{value};
    ReadOwnJson(json, read);
    if (json.IsArray() && json.Items().size() != 2) FailJson(json, "[x, y] was expected");
    value = read;
}

void ReadOwnJson(const JsonValue& json, Vec3& value) {
    if (json.IsNull()) return;
    if (json.IsNumber()) {
        auto all = static_cast<float>(json.Number());
        value = {all, all, all};
        return;
    }
    auto& items = json.Items();
    if (items.size() != 2 && items.size() != 3) FailJson(json, "[x, y] or [x, y, z] was expected");
    value.x = static_cast<float>(items[0].Number());
    value.y = static_cast<float>(items[1].Number());
    if (items.size() == 3) value.z = static_cast<float>(items[2].Number());
}

void ReadOwnJson(const JsonValue& json, Color& value) {
    if (json.IsNull()) return;
    try {
        value = Color::Parse(json.Text());
    } catch (const ArgumentError& error) {
        FailJson(json, error.what());
    }
}

bool JsonTreeSource::Next(Entries& entries) {
    at = entries.parent;
    const size_t i = entries.next++;
    if (at->IsArray()) {
        if (i == at->Items().size()) return false;
        at = &at->Items()[i];
    } else {
        if (i == at->Members().size()) return false;
        entries.name = at->Members()[i].first;
        at = &at->Members()[i].second;
    }
    return true;
}
