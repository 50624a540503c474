#include "engine/overlay/Gui.h"
#include <imgui_internal.h>
#include "engine/EngineLog.h"
#include "engine/draw/Screen.h"
#include "engine/overlay/DeveloperPage.h"
#include "engine/overlay/GuiInput.h"
#include "engine/overlay/GuiPaint.h"
#include "engine/scene/World.h"

namespace Gui {

using Kind = Control::Kind;

namespace {

// A group of controls (a row, column, scroll view or area) while it is drawn. All sizes are in device pixels.
struct Open {
    bool isRow = false;
    float breakAt = 0; // texts break at this width; 0: never
    uint64_t view = 0;
    bool isEmpty = true;
    float space = 0;             // extra space before the next control
    std::array<int, 6> counts{}; // number of controls of each kind, for their ids
};
struct Failure {
    std::string text;
    int pass = 0;
    bool byPress = false; // true: caused by a press, so it is shown until the next press
};

std::function<bool()> isDeveloper;
int pass = 0;
std::vector<Open> open;
Vec2 origin;
float scale = 1;
bool wasPressed = false; // whether a control was pressed in this pass
std::vector<Control> drawn;
const Component *owner = nullptr, *topmost = nullptr; // owner: whose controls are drawn; topmost: whose are under the mouse
std::map<uint64_t, Failure> failures;
std::string hoverText, newHoverText;
uint64_t field = 0, newField = 0; // the text field that has the focus; 0: none
std::string fieldText;            // its text after the last pass

// A control has the same id in each pass, even if its caption changes, or controls of other kinds appear and disappear beside it. So
// a field keeps the focus when an "apply" button appears next to it. "###" after a caption keeps the caption out of the id.
uint64_t Id() { return ImGui::GetID("###"); }

// Goes to the place of the next control.
void Begin(Kind kind) {
    Open& in = open.back();
    const float space = std::exchange(in.space, 0.0f);
    if (!in.isRow) ImGui::SetCursorPosY(ImGui::GetCursorPosY() + space);
    else if (in.isEmpty) ImGui::SetCursorPosX(ImGui::GetCursorPosX() + space);
    else ImGui::SameLine(0, ImGui::GetStyle().ItemSpacing.x + space);
    in.isEmpty = false;
    const auto index = static_cast<size_t>(kind);
    ImGui::PushID(static_cast<int>(index) + 10 * ++in.counts[index]);
}
Rect ToGame(const ImVec2& from, const ImVec2& to) {
    const float k = Screen::PixelScale();
    return {from.x / k, (Screen::DeviceSize().y - to.y) / k, (to.x - from.x) / k, (to.y - from.y) / k};
}
void Remember(Kind kind, const std::string& caption, uint64_t id, const ImVec2& from, const ImVec2& to) {
    const ImDrawList& list = *ImGui::GetWindowDrawList();
    const Rect place = ToGame(from, to), seen = place.Intersection(ToGame(list.GetClipRectMin(), list.GetClipRectMax()));
    const bool isEnabled = !(ImGui::GetCurrentContext()->CurrentItemFlags & ImGuiItemFlags_Disabled);
    drawn.push_back({kind, caption, place, seen, isEnabled, id, open.back().view, owner});
}
// Ends a control. If it is narrower than it should be, keeps the place beside it free.
bool End(Kind kind, const std::string& caption, const Size& size, bool isPressed = false) {
    Remember(kind, caption, Id(), ImGui::GetItemRectMin(), ImGui::GetItemRectMax());
    if (open.back().isRow) open.back().space = std::max(0.0f, size.width * scale - ImGui::GetItemRectSize().x);
    ImGui::PopID();
    wasPressed |= isPressed;
    return isPressed;
}

}

void SetScale(Vec2 newOrigin, float newScale) {
    origin = newOrigin;
    scale = newScale;
    ImGui::PopFont();
    GuiPaint::PushScale(scale);
    ImGui::EndGroup();
    ImGui::SetCursorPos({origin.x, origin.y});
    ImGui::BeginGroup();
}

// ---- controls

void Label(const std::string& text, Size size, const std::string& hover) {
    Begin(Kind::label);
    const float width = size.width > 0 ? size.width * scale : size.maxWidth > 0 ? size.maxWidth * scale : open.back().breakAt;
    ImGui::AlignTextToFramePadding();
    ImGui::PushTextWrapPos(width > 0 ? ImGui::GetCursorPosX() + width : -1);
    ImGui::TextUnformatted(text.data(), text.data() + text.size());
    ImGui::PopTextWrapPos();
    if (!hover.empty() && ImGui::IsItemHovered()) {
        ImGui::SetTooltip("%s", hover.c_str());
        newHoverText = hover;
    }
    End(Kind::label, text, size);
}

bool Button(const std::string& caption, Size size) {
    Begin(Kind::button);
    const float needed = ImGui::CalcTextSize(caption.c_str()).x + 2 * ImGui::GetStyle().FramePadding.x,
                width = size.maxWidth > 0 ? std::min(size.maxWidth * scale, needed) : size.width * scale;
    return End(Kind::button, caption, size, ImGui::Button((caption + "###").c_str(), {width, 0}));
}

bool Toggle(bool& isOn, const std::string& caption, Size size) {
    Begin(Kind::toggle);
    return End(Kind::toggle, caption, size, ImGui::Checkbox((caption + "###").c_str(), &isOn));
}

bool Toolbar(int& chosen, std::span<const std::string> names, Size size) {
    Row row;
    const int before = chosen;
    for (int i = 0; auto& name : names) {
        const bool isMarked = i == before;
        ImGui::PushStyleColor(ImGuiCol_Button, ImGui::GetColorU32(isMarked ? ImGuiCol_ButtonActive : ImGuiCol_Button));
        ImGui::PushStyleColor(ImGuiCol_ButtonHovered, ImGui::GetColorU32(isMarked ? ImGuiCol_ButtonActive : ImGuiCol_ButtonHovered));
        if (Button(name, {.width = std::max(0.0f, size.width / static_cast<float>(names.size()) - 1)})) chosen = i;
        ImGui::PopStyleColor(2);
        open.back().space = scale - ImGui::GetStyle().ItemSpacing.x;
        ++i;
    }
    return chosen != before;
}

void Space(float length) { open.back().space += length * scale; }
const std::string& HoverText() { return hoverText; }

// ImGui calls this when the text becomes longer than the string has room for, and when the caller has changed the text.
static int Exchange(ImGuiInputTextCallbackData* data) {
    auto& text = *static_cast<std::string*>(data->UserData);
    if (data->EventFlag == ImGuiInputTextFlags_CallbackResize) {
        text.resize(static_cast<size_t>(data->BufTextLen));
        data->Buf = text.data();
    } else {
        data->DeleteChars(0, data->BufTextLen);
        data->InsertChars(0, text.c_str());
    }
    return 0;
}
bool TextField(std::string& text, Size size) {
    Begin(Kind::field);
    ImGuiInputTextFlags flags = ImGuiInputTextFlags_AutoSelectAll | ImGuiInputTextFlags_CallbackResize;
    // ImGui edits a copy of the text. The caller may have changed the text since the last pass, as number fields do.
    if (field == Id() && text != fieldText) flags |= ImGuiInputTextFlags_CallbackAlways;
    const std::string before = text;
    ImGui::SetNextItemWidth((size.width > 0 ? size.width : 100) * scale);
    ImGui::InputText("###", text.data(), text.capacity() + 1, flags, Exchange, &text);
    if (ImGui::IsItemActive()) {
        newField = Id();
        fieldText = text;
    }
    End(Kind::field, text, size);
    return text != before;
}

// ---- groups

static void BeginGroup(bool isRow, float breakAt, uint64_t view) {
    open.push_back({.isRow = isRow, .breakAt = breakAt, .view = view});
    ImGui::BeginGroup();
}
static void EndGroup() {
    ImGui::EndGroup();
    open.pop_back();
}

Group::Group(bool isRow, Size size) {
    Begin(Kind::panel);
    BeginGroup(isRow, isRow ? 0 : size.width > 0 ? size.width * scale : open.back().breakAt, open.back().view);
}
Group::~Group() {
    EndGroup();
    ImGui::PopID();
}

// A part of the screen that clips its controls.
static void BeginPart(Kind kind, const ImVec2& size, ImGuiWindowFlags flags) {
    const uint64_t id = Id();
    ImGui::BeginChild("part", size, false, flags);
    const ImVec2 from = ImGui::GetWindowPos(), to{from.x + ImGui::GetWindowWidth(), from.y + ImGui::GetWindowHeight()};
    Remember(kind, "", id, from, to);
    BeginGroup(false, 0, kind == Kind::view ? id : open.back().view);
}
static void EndPart() {
    EndGroup();
    ImGui::EndChild();
    ImGui::PopID();
}

Area::Area(const Rect& place, const Color& background) {
    Begin(Kind::panel);
    ImGui::SetCursorPos({origin.x + place.x * scale, origin.y + place.y * scale});
    ImGui::PushStyleColor(ImGuiCol_ChildBg, {background.r, background.g, background.b, background.a});
    BeginPart(Kind::panel, {place.width * scale, place.height * scale}, ImGuiWindowFlags_NoScrollbar);
    ImGui::PopStyleColor();
}
Area::~Area() { EndPart(); }

ScrollView::ScrollView(Vec2& position, Size size) {
    constexpr float stillness = 12; // how far a finger may move in a tap, in the game's pixels
    static struct {
        const Vec2* view;
        Vec2 start;
        uint64_t field; // the field that had the focus before
    } press;
    Begin(Kind::view);
    ImGui::PushID(&position); // ImGui remembers how far each list is scrolled
    BeginPart(Kind::view, {size.width * scale, size.height * scale}, ImGuiWindowFlags_HorizontalScrollbar);
    if (ImGui::IsMouseClicked(0) && ImGui::IsWindowHovered()) press = {&position, position, field};
    else if (ImGui::IsMouseClicked(0) && press.view == &position) press = {};
    const ImVec2 dragged = ImGui::GetMouseDragDelta(0, stillness * Screen::PixelScale());
    const bool selectsText = field && field == press.field;
    if (press.view == &position && !selectsText && (dragged.x != 0 || dragged.y != 0)) {
        ImGui::ClearActiveID(); // a finger that scrolls presses nothing
        position = press.start - Vec2{dragged.x, dragged.y} / scale;
    } else if (!ImGui::IsWindowAppearing()) {
        position = Vec2{ImGui::GetScrollX(), ImGui::GetScrollY()} / scale;
        return;
    }
    ImGui::SetScrollX(position.x * scale);
    ImGui::SetScrollY(position.y * scale);
}
ScrollView::~ScrollView() {
    EndPart();
    ImGui::PopID();
}

Disabled::Disabled(bool isDisabled) { ImGui::BeginDisabled(isDisabled); }
Disabled::~Disabled() { ImGui::EndDisabled(); }

// ---- passes

// Does the work of Try (see Gui.h), but gets the name from a function, which is called only if there is an error.
template<class Name> static void TryNamed(Name&& name, const std::function<void()>& draw) {
    const Column part;
    Failure& failure = failures[Id()];
    try {
        draw();
        if (wasPressed) failure.byPress = false;
    } catch (const std::exception& error) {
        if (failure.pass != pass - 1 || failure.text != error.what()) EngineLog::Error(name(), std::current_exception());
        failure = {error.what(), pass, wasPressed};
    }
    if (failure.pass != pass && !failure.byPress) return static_cast<void>(failures.erase(Id()));
    ImGui::PushStyleColor(ImGuiCol_Text, {1, 0.5f, 0.45f, 1});
    Label(failure.text, {.maxWidth = 400});
    ImGui::PopStyleColor();
}
void Try(const std::string& name, const std::function<void()>& draw) {
    TryNamed([&] { return name; }, draw);
}

void SetDeveloper(std::function<bool()> newIsDeveloper) { isDeveloper = std::move(newIsDeveloper); }
bool IsDeveloper() { return isDeveloper && isDeveloper(); }
const std::vector<Control>& Controls() { return GuiInput::Seen(); }

// Where controls of several components overlap, the mouse is only over those that are drawn last. A component that was pressed keeps the
// mouse until it is released, so that a list follows the finger that scrolls it, also beyond its edge.
static void FindTopmost() {
    if (!ImGui::IsMouseClicked(0) && (ImGui::IsMouseDown(0) || ImGui::IsMouseReleased(0))) return;
    topmost = nullptr;
    for (const Vec2 mouse = ToGame(ImGui::GetIO().MousePos, ImGui::GetIO().MousePos).Center(); auto& control : Controls())
        if (control.kind != Kind::label && control.seen.Contains(mouse)) topmost = control.owner;
}
static void DrawControls(Component& component) {
    owner = &component;
    open = {{}};
    const ImVec2 mouse = ImGui::GetIO().MousePos;
    if (topmost && topmost != owner) ImGui::GetIO().MousePos = {-1, -1};
    ImGui::PushID(&component);
    ImGui::BeginGroup();
    GuiPaint::PushScale(1);
    SetScale({}, 1);
    TryNamed([&] { return component.Describe(); }, [&] { component.OnGui(); });
    ImGui::PopFont();
    ImGui::EndGroup();
    ImGui::PopID();
    ImGui::GetIO().MousePos = mouse;
}

void Pass() {
    if (!IsDeveloper()) {
        GuiInput::LetGo();
        return GuiPaint::Forget();
    }
    ++pass;
    wasPressed = false;
    GuiInput::Begin();
    GuiPaint::StartPass();
    FindTopmost();
    ImGui::SetNextWindowPos({});
    ImGui::SetNextWindowSize(ImGui::GetIO().DisplaySize); // all controls are in one window as large as the screen
    ImGui::PushStyleVar(ImGuiStyleVar_WindowPadding, ImVec2{0, 0});
    ImGui::Begin("controls", nullptr,
                 ImGuiWindowFlags_NoDecoration | ImGuiWindowFlags_NoBackground | ImGuiWindowFlags_NoMove |
                     ImGuiWindowFlags_NoScrollWithMouse | ImGuiWindowFlags_NoBringToFrontOnFocus);
    ImGui::PopStyleVar();
    World::RunGui(DrawControls);
    ImGui::End();
    hoverText = std::exchange(newHoverText, "");
    DeveloperPage::Draw();
    GuiPaint::FinishPass();
    field = std::exchange(newField, 0);
    GuiInput::End(std::exchange(drawn, {}), field);
}

}
