#include "level/view/Looks.h"
#include "engine/EngineLog.h"
#include "match3/pieces/PieceName.h"

static void Fill(std::string& text, std::string_view gap, const std::string& value) {
    if (size_t at = text.find(gap); at != std::string::npos) text.replace(at, gap.size(), value);
}

void Looks::Show(const State& state) {
    if (state == shown) return;
    shown = state;
    std::string name = look;
    Fill(name, "{color}", PieceName(state.color));
    Fill(name, "{level}", std::to_string(state.level));
    auto& renderer = object->GetOrAdd<SpriteRenderer>();
    const Sprite* mirrored = state.isMirrored ? Sprite::Find(name + "-mirrored") : nullptr;
    renderer.sprite = mirrored ? mirrored : Sprite::Find(name);
    renderer.flipX = state.isMirrored && !mirrored;
    static std::set<std::string> missing; // a picture that is missing in many cells is logged only once
    if (!renderer.sprite && missing.insert(name).second)
        EngineLog::Write(LogLevel::error, "Looks", fmt::format("{}: there is no picture \"{}\"", object->Path(), name));
}

void Looks::SetOpacity(float value) {
    if (value == opacity) return;
    opacity = value;
    for (auto* renderer : object->GetAllInChildren<SpriteRenderer>()) renderer->color.a = value;
}
void Looks::SetHiddenByMasks(bool isHidden) {
    if (isHidden == isHiddenByMasks) return;
    isHiddenByMasks = isHidden;
    for (auto* renderer : object->GetAllInChildren<SpriteRenderer>())
        renderer->maskInteraction = isHidden ? Drawable::Mask::outside : Drawable::Mask::none;
}
