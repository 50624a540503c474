#include "engine/overlay/Gui.h"
#include <cmath>
#include "engine/EngineLog.h"
#include "engine/draw/Screen.h"
#include "engine/overlay/DeveloperPage.h"
#include "engine/overlay/GuiInput.h"
#include "engine/overlay/GuiPaint.h"
#include "engine/scene/World.h"

namespace Gui {

using Kind = Control::Kind;

namespace {

constexpr float controlHeight = 21, gap = 4, inset = 6;             // in device pixels at a scale of 1
constexpr Color textColor{0.92f, 0.94f, 0.97f, 1}, buttonColor{0.24f, 0.27f, 0.34f, 1}, overColor{0.33f, 0.38f, 0.47f, 1},
    markedColor{0.16f, 0.46f, 0.85f, 1}, fieldColor{0.07f, 0.08f, 0.11f, 1}, errorColor{1, 0.5f, 0.45f, 1}, barColor{1, 1, 1, 0.35f},
    selectionColor{0.2f, 0.5f, 0.9f, 0.7f}, hoverColor{0.05f, 0.06f, 0.08f, 0.95f};

// A group of controls (a row, column, scroll view or area) while it is drawn. All sizes are in device pixels.
struct Open {
    bool isRow = false;
    Vec2 pen, far;                                                  // pen: place of the next control; far: lower right corner
    Rect clip;
    float breakAt = 0;                                              // texts break at this width; 0: never
    Vec2 least;                                                     // the minimum size of the group
    uint64_t id = 0, view = 0;
    std::array<int, 8> counts{};                                    // number of controls of each kind, for their ids
    bool isEmpty = true;
    Vec2 start;
};
struct Failure {
    std::string text;
    int pass = 0;
    bool byPress = false;                                           // true: caused by a press, so it is shown until the next press
};

std::function<bool()> isDeveloper;
int pass = 0;
std::vector<Open> open;
Vec2 origin;
float scale = 1;
bool isDisabled = false;
std::vector<Control> drawn;
std::map<uint64_t, Vec2> contentSizes, newContentSizes;             // by the id of the scroll view
std::map<uint64_t, Failure> failures;
std::string hoverText, newHoverText;

Rect ToGame(const Rect& r) {
    const float k = Screen::PixelScale();
    return {r.x / k, (Screen::DeviceSize().y - r.Top()) / k, r.width / k, r.height / k};
}
Vec2 ToDevice(Vec2 point) { return {point.x * Screen::PixelScale(), Screen::DeviceSize().y - point.y * Screen::PixelScale()}; }

// A control has the same id in each pass, even if its caption changes, or controls of other kinds appear and disappear beside it. So a
// field keeps the focus when an "apply" button appears next to it.
uint64_t NextId(size_t kind) {
    uint64_t id = open.back().id * 0x9E3779B97F4A7C15 + kind * 0x100000001B3 + static_cast<uint64_t>(++open.back().counts[kind]);
    id = (id ^ id >> 31) * 0xBF58476D1CE4E5B9;
    return id | 1;
}
uint64_t NextGroupId() { return NextId(7); }

Vec2 NextPlace() {
    const Open& in = open.back();
    const float way = in.isEmpty ? 0 : gap * scale;
    return in.isRow ? in.pen + Vec2{way, 0} : in.pen + Vec2{0, way};
}
Rect Put(Vec2 size) {
    const Vec2 at = NextPlace();
    Open& in = open.back();
    in.isEmpty = false;
    in.pen = in.isRow ? Vec2{at.x + size.x, at.y} : Vec2{at.x, at.y + size.y};
    in.far = {std::max(in.far.x, at.x + size.x), std::max(in.far.y, at.y + size.y)};
    return {at.x, at.y, size.x, size.y};
}
Rect Put(const Size& size, Vec2 needed) {
    auto fit = [](float fixed, float most, float needed) {
        return std::round(fixed > 0 ? fixed * scale : most > 0 ? std::min(most * scale, needed) : needed);
    };
    return Put(Vec2{fit(size.width, size.maxWidth, needed.x), fit(size.height, size.maxHeight, needed.y)});
}
void Remember(Kind kind, const std::string& caption, const Rect& place, uint64_t id) {
    const Open& in = open.back();
    drawn.push_back({kind, caption, ToGame(place), ToGame(place.Intersection(in.clip)), !isDisabled, id, in.view});
}
Color Shade(const Color& color) { return isDisabled ? color.WithAlpha(color.a * 0.45f) : color; }
bool CanBeSeen(const Rect& place) {
    const Rect seen = place.Intersection(open.back().clip);
    return seen.width > 0 && seen.height > 0;
}

// Draws a control that can be pressed, and returns whether it was pressed. Its caption is centred, or starts `before` units from
// the left.
bool Pressable(Kind kind, const std::string& caption, const Rect& place, bool isMarked, float before = 0) {
    const uint64_t id = NextId(static_cast<size_t>(kind));
    Remember(kind, caption, place, id);
    if (CanBeSeen(place)) {
        const bool isOver = !isDisabled && GuiInput::IsOver(id), isPressed = !isDisabled && GuiInput::IsPressed(id);
        const Vec2 text = GuiPaint::Measure(caption, scale);
        if (kind == Kind::button)
            GuiPaint::Box(place, Shade(isPressed || isMarked ? markedColor : isOver ? overColor : buttonColor), 3 * scale);
        const float x = before > 0 ? before * scale : std::max((place.width - text.x) / 2, 1.0f);
        GuiPaint::Write({place.x + x, place.y + (place.height - text.y) / 2}, caption, Shade(textColor), scale);
    }
    return !isDisabled && GuiInput::TakeClick(id);
}

}

void SetScale(Vec2 newOrigin, float newScale) {
    origin = newOrigin;
    scale = newScale;
    Open& in = open.back();
    if (in.isEmpty) in.pen = in.far = in.start = origin;
}

// ---- controls

static Rect Write(const std::string& text, const Size& size, const Color& color) {
    const float breakAt = size.width > 0 ? size.width * scale : size.maxWidth > 0 ? size.maxWidth * scale : open.back().breakAt;
    const Vec2 needed = GuiPaint::Measure(text, scale, breakAt);
    const float above = std::round((controlHeight * scale - GuiPaint::letterSize * scale) / 2);
    const Rect place = Put(size, {needed.x, needed.y + 2 * above});
    Remember(Kind::label, text, place, 0);
    if (CanBeSeen(place)) GuiPaint::Write({place.x, place.y + above}, text, Shade(color), scale, breakAt);
    return place;
}
void Label(const std::string& text, Size size, const std::string& hover) {
    const Rect place = Write(text, size, textColor);
    if (!hover.empty() && place.Intersection(open.back().clip).Contains(ToDevice(GuiInput::Mouse()))) newHoverText = hover;
}

static Vec2 ButtonSize(const std::string& caption) {
    return {GuiPaint::Measure(caption, scale).x + 2 * inset * scale, controlHeight * scale};
}

bool Button(const std::string& caption, Size size) { return Pressable(Kind::button, caption, Put(size, ButtonSize(caption)), false); }

bool Toggle(bool& isOn, const std::string& caption, Size size) {
    constexpr float box = 14;
    const Rect place = Put(size, ButtonSize(caption) + Vec2{box * scale, 0});
    const Rect mark{place.x, place.y + std::round((place.height - box * scale) / 2), box * scale, box * scale};
    if (CanBeSeen(place)) {
        GuiPaint::Box(mark, Shade(isOn ? markedColor : overColor), 3 * scale);
        if (!isOn)
            GuiPaint::Box({mark.x + scale, mark.y + scale, mark.width - 2 * scale, mark.height - 2 * scale}, Shade(fieldColor), 2 * scale);
        if (isOn) GuiPaint::Write(mark.Center() - GuiPaint::Measure("✓", scale) / 2, "✓", Shade(textColor), scale);
    }
    if (!Pressable(Kind::toggle, caption, place, false, box + inset)) return false;
    isOn = !isOn;
    return true;
}

bool Toolbar(int& chosen, std::span<const std::string> names, Size size) {
    float widest = 0;
    for (auto& name : names) widest = std::max(widest, ButtonSize(name).x);
    const auto count = static_cast<float>(names.size());
    const Rect all = Put(size, {widest * count, controlHeight * scale});
    const int before = chosen;
    for (size_t i = 0; i < names.size(); ++i) {
        const float left = std::round(all.width * static_cast<float>(i) / count),
                    right = std::round(all.width * static_cast<float>(i + 1) / count);
        if (Pressable(Kind::button, names[i], {all.x + left, all.y, right - left - scale, all.height}, before == static_cast<int>(i)))
            chosen = static_cast<int>(i);
    }
    return chosen != before;
}

void Space(float way) {
    Open& in = open.back();
    (in.isRow ? in.pen.x : in.pen.y) += way * scale;
    in.far = {std::max(in.far.x, in.pen.x), std::max(in.far.y, in.pen.y)};
}
const std::string& HoverText() { return hoverText; }

// ---- text fields

static size_t LetterAt(const std::string& text, float x) {
    for (size_t at = 0;; at = NextLetter(text, at)) {
        const size_t next = NextLetter(text, at);
        const float left = GuiPaint::Measure(text.substr(0, at), scale).x, right = GuiPaint::Measure(text.substr(0, next), scale).x;
        if (at == text.size() || x < (left + right) / 2) return at;
    }
}

// Passes typed input to the text field that has the focus. If the caller has changed `text` since the last frame, as number
// fields do, the field takes over the new text and keeps the focus.
static void Edit(std::string& text, bool& nextHasFocus) {
    TextEdit& edit = GuiInput::Edit();
    if (edit.Text() != text) edit.SetText(text);
    const std::optional<PointerInput> typed = GuiInput::TakeTyped();
    if (!typed || edit.HandleInput(*typed)) return;
    GuiInput::SetFocus(0);
    nextHasFocus = typed->text == "Tab";
}

bool TextField(std::string& text, Size size) {
    static bool nextHasFocus = false;
    const uint64_t id = NextId(static_cast<size_t>(Kind::field));
    const Rect place = Put(size, {100 * scale, controlHeight * scale});
    Remember(Kind::field, text, place, id);
    TextEdit& edit = GuiInput::Edit();
    bool wasTapped = !isDisabled && (GuiInput::TakeClick(id) || std::exchange(nextHasFocus, false));
    if (wasTapped && !GuiInput::HasFocus(id)) {
        wasTapped = false;
        GuiInput::SetFocus(id);
        edit.SetText(text);
        edit.SelectAll();                                           // so that typing replaces the old text
    }
    const std::string before = text;
    const bool hasFocus = GuiInput::HasFocus(id);
    if (hasFocus) {
        Edit(text, nextHasFocus);
        text = edit.Text();
    }
    if (!CanBeSeen(place)) return text != before;

    const Rect inside{place.x + 4 * scale, place.y + 2 * scale, place.width - 8 * scale, place.height - 4 * scale};
    const float y = place.y + (place.height - GuiPaint::letterSize * scale) / 2;
    GuiPaint::Box(place, Shade(hasFocus ? markedColor : buttonColor), 3 * scale);
    GuiPaint::Box({place.x + scale, place.y + scale, place.width - 2 * scale, place.height - 2 * scale}, Shade(fieldColor), 2 * scale);
    GuiPaint::PushClip({place.x + 2 * scale, inside.y, place.width - 4 * scale, inside.height});
    auto widthTo = [&](size_t at) { return GuiPaint::Measure(text.substr(0, at), scale).x; };
    const float caret = hasFocus ? widthTo(edit.Caret()) : 0, start = inside.x - std::max(0.0f, caret - inside.width);
    if (hasFocus) {
        if (wasTapped) edit.PlaceCaret(LetterAt(text, ToDevice(GuiInput::Mouse()).x - start), false);
        if (auto marked = GuiInput::Marking()) edit.PlaceCaret(LetterAt(text, ToDevice(*marked).x - start), true);
        auto [from, to] = edit.Selection();
        GuiPaint::Box({start + widthTo(from), inside.y, widthTo(to) - widthTo(from), inside.height}, selectionColor);
    }
    GuiPaint::Write({start, y}, text, Shade(textColor), scale);
    if (hasFocus) {
        GuiPaint::Write({start + caret, y}, edit.Composed(), markedColor, scale);
        GuiPaint::Box({start + caret, inside.y, std::max(1.0f, scale), inside.height}, textColor);
    }
    GuiPaint::PopClip();
    return text != before;
}

// ---- groups

static void Begin(Open group) {
    const Open& outer = open.back();
    group.far = group.start = group.pen;
    if (!group.id) group.id = NextGroupId();
    if (!group.view) group.view = outer.view;
    open.push_back(group);
}

Group::Group(bool isRow, Size size) {
    const float width = size.width * scale;
    const float room = width > 0 ? width : open.back().breakAt;
    Begin(
        {.isRow = isRow, .pen = NextPlace(), .clip = open.back().clip, .breakAt = isRow ? 0 : room, .least = {width, size.height * scale}});
}
Group::~Group() {
    const Open done = open.back();
    open.pop_back();
    const Vec2 size{std::max(done.far.x - done.start.x, done.least.x), std::max(done.far.y - done.start.y, done.least.y)};
    if (size != Vec2{}) Put(size);
}

Area::Area(const Rect& place, const Color& background) {
    const Rect r{origin.x + place.x * scale, origin.y + place.y * scale, place.width * scale, place.height * scale};
    GuiPaint::Box(r, background);
    GuiPaint::PushClip(r);
    const uint64_t id = NextGroupId();
    Remember(Kind::panel, "", r, id);
    Begin({.pen = {r.x, r.y}, .clip = r, .id = id});
}
Area::~Area() {
    GuiPaint::PopClip();
    Open& done = open.back();
    done.far = done.start;
    done.least = {};                         // 0, because an area doesn't move the controls around it
}

ScrollView::ScrollView(Vec2& position, Size size) : position(position), id(NextGroupId()) {
    const Vec2 content = contentSizes[id];
    seen = Put(size, content);
    Remember(Kind::view, "", seen, id);
    const Vec2 turned = GuiInput::TakeScroll(id) * (Screen::PixelScale() / scale);
    const Vec2 most = (content - seen.Size()) / scale;
    position = {std::clamp(position.x + turned.x, 0.0f, std::max(0.0f, most.x)),
                std::clamp(position.y + turned.y, 0.0f, std::max(0.0f, most.y))};
    const Rect clip = seen.Intersection(open.back().clip);
    GuiPaint::PushClip(clip);
    Begin({.pen = {std::round(seen.x - position.x * scale), std::round(seen.y - position.y * scale)}, .clip = clip, .id = id, .view = id});
}
ScrollView::~ScrollView() {
    Open& done = open.back();
    const Vec2 content = newContentSizes[id] = done.far - done.start;
    if (content.y > seen.height + 1) {
        const float length = std::max(seen.height * seen.height / content.y, 20 * scale);
        const float way = (seen.height - length) * std::min(1.0f, position.y * scale / (content.y - seen.height));
        GuiPaint::Box({seen.Right() - 5 * scale, seen.y + way, 4 * scale, length}, barColor, 2 * scale);
    }
    GuiPaint::PopClip();
    done.far = done.start;
    done.least = {};
}

Disabled::Disabled(bool disables) : before(isDisabled) { isDisabled = before || disables; }
Disabled::~Disabled() { isDisabled = before; }

// ---- passes

// Does the work of Try (see Gui.h), but gets the name from a function, which is called only if there is an error.
template<class Name> static void TryNamed(Name&& name, const std::function<void()>& draw) {
    const uint64_t id = NextGroupId();
    Failure& failure = failures[id];
    try {
        draw();
        if (GuiInput::TookClick()) failure.byPress = false;
    } catch (const std::exception& error) {
        if (failure.pass != pass - 1 || failure.text != error.what()) EngineLog::Error(name(), std::current_exception());
        failure = {error.what(), pass, GuiInput::TookClick()};
    }
    if (failure.pass == pass || failure.byPress) Write(failure.text, {.maxWidth = 400}, errorColor);
    else failures.erase(id);
}
void Try(const std::string& name, const std::function<void()>& draw) {
    TryNamed([&] { return name; }, draw);
}

void SetDeveloper(std::function<bool()> newIsDeveloper) { isDeveloper = std::move(newIsDeveloper); }
bool IsDeveloper() { return isDeveloper && isDeveloper(); }
const std::vector<Control>& Controls() { return GuiInput::Seen(); }

static void DrawHoverText() {
    hoverText = std::exchange(newHoverText, "");
    if (hoverText.empty()) return;
    scale = std::max(1.0f, scale);
    const Vec2 size = GuiPaint::Measure(hoverText, scale, 400 * scale) + Vec2{2 * inset * scale, 2 * gap * scale},
               screen = Screen::DeviceSize();
    const Vec2 mouse = ToDevice(GuiInput::Mouse()) + Vec2{12 * scale, 16 * scale};
    const Vec2 at{std::min(mouse.x, screen.x - size.x), std::min(mouse.y, screen.y - size.y)};
    GuiPaint::Box({at.x, at.y, size.x, size.y}, hoverColor, 3 * scale);
    GuiPaint::Write(at + Vec2{inset * scale, gap * scale}, hoverText, textColor, scale, 400 * scale);
}

void Pass() {
    if (!IsDeveloper()) {
        if (!Controls().empty()) GuiInput::LetGo();
        GuiPaint::FinishPass();
        return;
    }
    ++pass;
    GuiInput::Begin();
    DeveloperPage::BeginPass();
    World::RunGui([](Component& component) {
        const Vec2 screen = Screen::DeviceSize();
        isDisabled = false;
        open = {{.clip = {0, 0, screen.x, screen.y}, .id = reinterpret_cast<uintptr_t>(&component)}};
        SetScale({}, 1);
        TryNamed([&] { return component.Describe(); }, [&] { component.OnGui(); });
    });
    DrawHoverText();
    DeveloperPage::Draw();
    GuiPaint::FinishPass();
    contentSizes = std::exchange(newContentSizes, {});
    GuiInput::End(std::exchange(drawn, {}));
}

}
