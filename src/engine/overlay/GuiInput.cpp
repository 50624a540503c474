#include "engine/overlay/GuiInput.h"
#include <deque>
#include "engine/draw/Window.h"
#include "engine/overlay/DeveloperPage.h"

namespace GuiInput {

using Kind = Gui::Control::Kind;

static constexpr float stillness = 12;                  // how far a finger may move in a tap, in the game's pixels
static constexpr float wheelStep = 60;

static std::vector<Gui::Control> seen;
static Vec2 mouse{-1, -1};

struct Press {
    int pointer;
    uint64_t id, view;
    Vec2 start, at, scrolled;
    bool isDrag = false;
};
static std::optional<Press> press;
struct Click {
    uint64_t id;
    Vec2 at;
};
static std::deque<Click> clicks;
static uint64_t clicked = 0;
static bool tookClick = false;

static uint64_t turnedView = 0;
static Vec2 turned;

static uint64_t field = 0;
static bool leavesField = false;                        // the field loses the focus as soon as all typed letters are in it
static std::optional<PointerInput> typedNow;
static std::deque<PointerInput> typed;
static TextEdit edit;

static const Gui::Control* At(Vec2 point) {
    for (size_t i = seen.size(); i-- > 0;)
        if (seen[i].kind != Kind::label && seen[i].seen.Contains(point)) return &seen[i];
    return nullptr;
}

static uint64_t ViewOf(const Gui::Control& control) { return control.kind == Kind::view ? control.id : control.view; }

// ---- input

// Only one finger at a time can press a control. A second finger on a control presses nothing, and doesn't reach the game either.
static bool HandleDown(const PointerInput& input) {
    const Gui::Control* control = At(input.position);
    if (!control || control->id != field) leavesField = true;
    if (!control) return false;
    if (!press && input.button == 0)
        press = {input.pointer, control->isEnabled ? control->id : 0, ViewOf(*control), input.position, input.position, input.position};
    return true;
}
static bool HandleMove(const PointerInput& input) {
    if (input.pointer == 0 || (press && press->pointer == input.pointer)) mouse = input.position;
    if (!press || press->pointer != input.pointer) return At(input.position);
    press->at = input.position;
    if ((press->at - press->start).Length() > stillness) press->isDrag = true;
    return true;
}
static bool HandleUp(const PointerInput& input) {
    if (!press || press->pointer != input.pointer || input.button != 0) return false;
    if (!press->isDrag && press->id && !input.isCancelled) clicks.push_back({press->id, press->start});
    press.reset();
    return true;
}
static bool HandleWheel(const PointerInput& input) {
    const Gui::Control* control = At(input.position);
    if (!control) return false;
    turnedView = ViewOf(*control);
    turned = turned + input.amount;
    return true;
}
static bool HandleKeyInput(const PointerInput& input) {
    if (!field || leavesField) return false;
    const bool comesAsText = input.kind == PointerInput::press && input.text.size() == 1 && !input.control;
    if (!comesAsText) typed.push_back(input);
    return true;
}

struct Cover final : PointerCover {
    bool HandleInput(const PointerInput& input) override {
        if (!Gui::IsDeveloper()) return false;
        if (DeveloperPage::HandleInput(input)) return true;
        switch (input.kind) {
        case PointerInput::down: return HandleDown(input);
        case PointerInput::move: return HandleMove(input);
        case PointerInput::up: return HandleUp(input);
        case PointerInput::scroll: return HandleWheel(input);
        case PointerInput::release: return false;
        default: return HandleKeyInput(input);
        }
    }
    bool Contains(Vec2 point) const override { return Gui::IsDeveloper() && (press || At(point) || DeveloperPage::Contains(point)); }
};

// ---- called by a pass

void Begin() {
    static Cover cover;
    Pointer::SetCover(&cover);
    clicked = 0;
    tookClick = false;
    typedNow.reset();
    if (!typed.empty()) {
        typedNow = typed.front();
        typed.pop_front();
        return;
    }
    if (leavesField) SetFocus(0);
    if (!clicks.empty()) {
        const Click click = clicks.front();
        clicks.pop_front();
        const Gui::Control* control = At(click.at);
        if (control && control->id == click.id) clicked = click.id;        // an earlier tap may have removed this control
    }
}
void End(std::vector<Gui::Control> nowSeen) {
    seen = std::move(nowSeen);
    turned = {};
    if (field && std::ranges::none_of(seen, [](auto& control) { return control.id == field; })) SetFocus(0);
}
void LetGo() {
    seen.clear();
    clicks.clear();
    press.reset();
    SetFocus(0);
}
const std::vector<Gui::Control>& Seen() { return seen; }

Vec2 Mouse() { return mouse; }
bool IsOver(uint64_t id) {
    const Gui::Control* control = press ? nullptr : At(mouse);
    return control && control->id == id;
}
bool IsPressed(uint64_t id) { return press && press->id == id && !press->isDrag; }
bool TakeClick(uint64_t id) {
    if (clicked != id) return false;
    clicked = 0;
    return tookClick = true;
}
bool TookClick() { return tookClick; }

Vec2 TakeScroll(uint64_t view) {
    if (view == turnedView && turned != Vec2{}) {
        const Vec2 notches = std::exchange(turned, {});
        return {notches.x * wheelStep, -notches.y * wheelStep};
    }
    if (!press || !press->isDrag || press->view != view || press->id == field) return {};
    const Vec2 way = press->at - std::exchange(press->scrolled, press->at);
    return {-way.x, way.y};
}

bool HasFocus(uint64_t id) { return id && field == id; }
void SetFocus(uint64_t id) {
    leavesField = false;
    if (field == id) return;
    field = id;
    typed.clear();
    typedNow.reset();
    if (!id) return Window::StopTyping();
    const Gui::Control* control = nullptr;
    for (auto& one : seen)
        if (one.id == id) control = &one;
    Window::StartTyping(control ? control->seen : Rect{});
}
TextEdit& Edit() { return edit; }
std::optional<PointerInput> TakeTyped() { return std::exchange(typedNow, std::nullopt); }
std::optional<Vec2> Marking() {
    if (press && press->id == field && press->isDrag) return press->at;
    return std::nullopt;
}

}
