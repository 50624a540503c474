#include "engine/overlay/GuiInput.h"
#include <deque>
#include <imgui.h>
#include "engine/draw/Screen.h"
#include "engine/draw/Window.h"
#include "engine/overlay/DeveloperPage.h"
#include "engine/ui/Pointer.h"

namespace GuiInput {

using Kind = Gui::Control::Kind;

static std::vector<Gui::Control> seen;
static uint64_t field = 0;
static std::optional<int> held;          // the pointer that holds a control or the developer page
static std::deque<PointerInput> waiting; // input that ImGui hasn't got yet

static bool IsHere(Vec2 point) {
    return DeveloperPage::Contains(point) ||
           std::ranges::any_of(seen, [&](auto& control) { return control.kind != Kind::label && control.seen.Contains(point); });
}
static bool IsTyping() { return field || (ImGui::GetCurrentContext() && ImGui::GetIO().WantTextInput); }

// ---- input

// Only one finger at a time can press a control. A second finger on a control presses nothing, and doesn't reach the game either.
static bool HandleDown(const PointerInput& input) {
    const bool isHere = IsHere(input.position);
    if (isHere && (held || input.button != 0)) return true;
    if (isHere) held = input.pointer;
    if (isHere || IsTyping()) waiting.push_back(input); // a tap beside the field takes the focus from it
    if (!isHere && IsTyping()) waiting.push_back({.kind = PointerInput::up, .position = input.position});
    return isHere;
}
static bool HandleMove(const PointerInput& input) {
    if (held.value_or(0) == input.pointer) waiting.push_back(input);
    return held == input.pointer || IsHere(input.position);
}
static bool HandleUp(const PointerInput& input) {
    if (held != input.pointer || input.button != 0) return false;
    held.reset();
    waiting.push_back(input);
    return true;
}

// clang-format off
static constexpr std::pair<const char*, ImGuiKey> keys[] = {
    {"Left", ImGuiKey_LeftArrow}, {"Right", ImGuiKey_RightArrow}, {"Home", ImGuiKey_Home}, {"End", ImGuiKey_End}, {"Tab", ImGuiKey_Tab},
    {"Delete", ImGuiKey_Delete}, {"Backspace", ImGuiKey_Backspace}, {"Return", ImGuiKey_Enter}, {"Keypad Enter", ImGuiKey_Enter},
    {"Escape", ImGuiKey_Escape}, {"a", ImGuiKey_A}, {"c", ImGuiKey_C}, {"v", ImGuiKey_V}, {"x", ImGuiKey_X}, {"y", ImGuiKey_Y},
    {"z", ImGuiKey_Z}};
// clang-format on
static std::optional<ImGuiKey> KeyOf(const PointerInput& input) {
    const bool comesAsText = input.kind == PointerInput::press && input.text.size() == 1 && !input.control;
    for (auto& [name, key] : keys)
        if (input.text == name && !comesAsText) return key;
    return {};
}
static bool HandleKey(const PointerInput& input) {
    const bool isRelease = input.kind == PointerInput::release, isTyping = IsTyping();
    if ((isTyping || isRelease) && !input.repeats && (KeyOf(input) || input.kind == PointerInput::type)) waiting.push_back(input);
    return isTyping && !isRelease;
}

struct Cover final : PointerCover {
    bool HandleInput(const PointerInput& input) override {
        if (!Gui::IsDeveloper()) return false;
        switch (input.kind) {
        case PointerInput::down: return HandleDown(input);
        case PointerInput::move: return HandleMove(input);
        case PointerInput::up: return HandleUp(input);
        case PointerInput::scroll:
            if (!Contains(input.position)) return false;
            waiting.push_back(input);
            return true;
        default: return DeveloperPage::HandleKey(input) || HandleKey(input);
        }
    }
    bool Contains(Vec2 point) const override { return Gui::IsDeveloper() && (held || IsHere(point)); }
};

// ---- what ImGui gets

static void Give(const PointerInput& input) {
    ImGuiIO& io = ImGui::GetIO();
    const bool isPress = input.kind == PointerInput::press || input.kind == PointerInput::down;
    const std::optional<ImGuiKey> key = KeyOf(input);
#if IMGUI_VERSION_NUM < 18700 // this version reads the keys from tables
    io.KeyCtrl = input.control;
    io.KeyShift = input.shift;
    if (key) io.KeyMap[*key] = *key, io.KeysDown[*key] = isPress;
#else
    io.AddKeyEvent(ImGuiMod_Ctrl, input.control);
    io.AddKeyEvent(ImGuiMod_Shift, input.shift);
    if (key) io.AddKeyEvent(*key, isPress);
#endif
    if (input.kind == PointerInput::type) io.AddInputCharactersUTF8(input.text.c_str());
    if (input.kind > PointerInput::scroll) return;
    const Vec2 at = input.position * Screen::PixelScale();
    io.MousePos = input.isCancelled ? ImVec2{-1, -1} : ImVec2{at.x, Screen::DeviceSize().y - at.y};
    io.MouseWheel += input.amount.y;
    io.MouseWheelH -= input.amount.x;
    if (input.kind == PointerInput::down || input.kind == PointerInput::up) io.MouseDown[0] = isPress;
}

void Begin() {
    static Cover cover;
    Pointer::SetCover(&cover);
    if (!ImGui::GetCurrentContext()) return; // in the first pass
    // Each pass gets at most one press, release or letter, because ImGui would miss others. The pass after a letter gets nothing, so
    // that a number field can correct its text first.
    static bool hasTyped = false;
    if (std::exchange(hasTyped, false)) return;
    for (bool isDone = false; !isDone && !waiting.empty(); waiting.pop_front()) {
        const PointerInput& input = waiting.front();
        Give(input);
        hasTyped = input.kind == PointerInput::type;
        isDone = input.kind != PointerInput::move && input.kind != PointerInput::scroll;
    }
}
void End(std::vector<Gui::Control> nowSeen, uint64_t nowField) {
    seen = std::move(nowSeen);
    if (std::exchange(field, nowField) == nowField) return;
    const auto focused = std::ranges::find(seen, field, &Gui::Control::id);
    if (field && focused != seen.end()) Window::StartTyping(focused->seen);
    else Window::StopTyping();
}
void LetGo() {
    waiting.clear();
    held.reset();
    End({}, 0);
}
const std::vector<Gui::Control>& Seen() { return seen; }

}
