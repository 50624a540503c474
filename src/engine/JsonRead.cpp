#include "engine/JsonRead.h"

void ReadJson(const JsonValue& json, Vec2& value) {
    if (json.IsNull()) return;
    Vec3 read{value};
    ReadJson(json, read);
    if (json.IsArray() && json.Items().size() != 2) FailJson(json, "[x, y] was expected");
    value = read;
}

void ReadJson(const JsonValue& json, Vec3& value) {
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

void ReadJson(const JsonValue& json, Color& value) {
    if (json.IsNull()) return;
    try {
        value = Color::Parse(json.Text());
    } catch (const ArgumentError& error) {
        FailJson(json, error.what());
    }
}
