#include "engine/ui/TextInput.h"
#include <cmath>
#include "engine/Clock.h"
#include "engine/draw/Font.h"
#include "engine/draw/Window.h"
#include "engine/ui/ScrollView.h"

static constexpr float caretWidth = 4;
static constexpr std::string_view dot = "\u2022";

static int CountLetters(const std::string& text, size_t end) {
    int count = 0;
    for (size_t at = 0; at < end; at = NextLetter(text, at)) ++count;
    return count;
}
static char32_t LetterAt(const std::string& text, size_t at) {
    const size_t end = NextLetter(text, at);
    auto letter = static_cast<unsigned char>(text[at]);
    if (end - at > 1) letter &= 0xFF >> (end - at + 1);
    char32_t code = letter;
    for (size_t i = at + 1; i < end; ++i) code = code << 6 | (static_cast<unsigned char>(text[i]) & 0x3F);
    return code;
}

bool TextInput::Accepts(const std::string& whole) const {
    if (most > 0 && CountLetters(whole, whole.size()) > most) return false;
    if (IsNumber()) {
        const size_t begin = whole.starts_with('-');
        const bool isPlain = whole.find_first_not_of(kind == Kind::whole ? "0123456789" : "0123456789.", begin) == std::string::npos;
        return isPlain && std::ranges::count(whole, '.') <= 1;
    }
    for (size_t at = 0; at < whole.size(); at = NextLetter(whole, at))
        if (!Font::HasLetter(LetterAt(whole, at))) return false; // the letter would be shown as a box
    return true;
}

void TextInput::OnCreated() {
    edit.accepts = [this](const std::string& whole) { return Accepts(whole); };
    edit.isSecret = kind == Kind::masked;
    SetValue(Text());
}
void TextInput::OnDisabled() {
    if (isTyping) Pointer::Select(nullptr);
    if (isTyping) OnSelect(false); // Pointer doesn't notify inactive objects
}
void TextInput::SetValue(std::string value) {
    edit.SetText(std::move(value));
    Refresh();
}

std::string TextInput::Shown() const {
    std::string shown = Value();
    if (kind == Kind::masked) {
        const int letters = CountLetters(shown, shown.size());
        shown.clear();
        for (int i = 0; i < letters; ++i) shown += dot;
    }
    return shown.insert(ToShown(edit.Caret()), edit.Composed());
}
size_t TextInput::ToShown(size_t at) const { return kind == Kind::masked ? CountLetters(Value(), at) * dot.size() : at; }

void TextInput::Refresh() {
    SetText(Shown());
    if (hint) hint->object->SetActive(Text().empty());
    caretSince = Clock::Time();
}
void TextInput::Notify(Listeners<const std::string&>& listeners) {
    const std::string value = Value(); // a copy, because a listener may change it
    listeners.InvokeAll(Describe(), value);
}

// ---- drawing

float TextInput::XOf(size_t shownPlace) const {
    const Font::Shape& shape = Font::ShapeOf(Text());
    auto letter = std::ranges::find_if(shape.letters, [&](auto& letter) { return letter.at >= shownPlace; });
    return (letter == shape.letters.end() ? shape.width : letter->x) * Look().size;
}
float TextInput::StartX() const {
    const Rect area = Bounds();
    const float free = area.width - XOf(Text().size());
    if (free < 0) return area.x - scrolled;
    return area.x + (align == Across::left ? 0 : align == Across::right ? free : free / 2);
}

void TextInput::Draw(Painter& painter) {
    const Rect area = Bounds();
    const TextLook look = Look();
    const float width = XOf(Text().size());
    const size_t end = ToShown(edit.Caret()) + edit.Composed().size();
    const float caret = XOf(end);
    scrolled = isTyping ? std::clamp(scrolled, caret - area.width + caretWidth, caret) : 0;
    scrolled = std::clamp(scrolled, 0.0f, std::max(0.0f, width - area.width + caretWidth));

    const Matrix space = painter.Space();
    const float start = StartX(), height = look.size * 1.15f, low = area.Center().y - height / 2;
    painter.PushClip(Painter::Clip::Box(space, {area.x - caretWidth, area.y, area.width + 2 * caretWidth, area.height}));
    if (isTyping) {
        auto [from, to] = edit.Selection();
        if (!edit.Composed().empty())
            painter.Fill({start + XOf(ToShown(edit.Caret())), low, caret - XOf(ToShown(edit.Caret())), 3}, look.color);
        else if (from != to)
            painter.Fill({start + XOf(ToShown(from)), low, XOf(ToShown(to)) - XOf(ToShown(from)), height}, Color{0.35f, 0.65f, 1, 0.45f});
    }
    const Across own = align;
    if (width > area.width) { // a centred text would be cut off on both sides
        align = Across::left;
        painter.SetSpace(space * Matrix{1, 0, 0, 1, start - area.x, 0});
    }
    Label::Draw(painter);
    align = own;
    painter.SetSpace(space);
    if (isTyping && std::fmod(Clock::Time() - caretSince, 1.0) < 0.6)
        painter.Fill({start + caret - caretWidth / 2, low, caretWidth, height}, look.color);
    painter.PopClip();
}

// ---- input

size_t TextInput::PlaceAt(Vec2 screenPoint) const {
    const float x = transform->LocalPoint(screenPoint).x - StartX();
    size_t best = 0;
    float shortest = 1e9f;
    for (size_t at = 0;; at = NextLetter(Value(), at)) {
        const float distance = std::abs(XOf(ToShown(at)) - x);
        if (distance < shortest) {
            shortest = distance;
            best = at;
        }
        if (at == Value().size()) return best;
    }
}
void TextInput::OnPointerDown(PointerEvent& event) {
    if (IsNumber() && !std::exchange(isPressed, true)) edit.SelectAll();
    else edit.PlaceCaret(PlaceAt(event.position), false);
    caretSince = Clock::Time();
}
void TextInput::OnBeginDrag(PointerEvent& event) { edit.PlaceCaret(PlaceAt(event.pressPosition), false); }
void TextInput::OnDrag(PointerEvent& event) { edit.PlaceCaret(PlaceAt(event.position), true); }

void TextInput::StartTyping() { Pointer::Select(object); }
void TextInput::Commit() {
    Notify(onLeave);
    before = Value();
}
void TextInput::OnSelect(bool isSelected) {
    isTyping = isSelected;
    isPressed = false;
    before = Value();
    caretSince = Clock::Time();
    if (isSelected) return Window::StartTyping(GetRectTransform().WorldRect());
    Window::StopTyping();
    Notify(onLeave);
}

void TextInput::GoToNext(bool backwards) {
    const Transform* screen = transform;
    while (screen->Parent()) screen = screen->Parent();
    auto fields = screen->object->GetAllInChildren<TextInput>();
    if (backwards) std::ranges::reverse(fields);
    std::ranges::rotate(fields, std::ranges::find(fields, this) + 1);
    for (TextInput* next : fields) {
        auto* view = next->object->GetInParents<ScrollView>();
        const RectTransform& place = view ? *view->viewport : next->GetRectTransform();
        const auto hits = Pointer::HitsAt(place.WorldRect().Center());
        if (hits.empty() || !hits[0]->transform->IsBelow(place)) continue; // something covers this field
        if (view) view->ScrollTo(next->GetRectTransform());
        next->StartTyping();
        next->edit.SelectAll();
        next->isPressed = true;
        return;
    }
}

bool TextInput::OnKey(const PointerInput& input) {
    if (input.kind == PointerInput::press && input.text == "Escape") {
        if (IsNumber() && Value() != before) {
            SetValue(before);
            Notify(onChanged);
        }
        Pointer::Select(nullptr);
    } else if (input.kind == PointerInput::press && input.text == "Tab") {
        GoToNext(input.shift);
    } else if (input.kind == PointerInput::press && (input.text == "Return" || input.text == "Keypad Enter")) {
        const Ref<TextInput> self = this;
        Notify(onSubmit);
        if (self && isTyping) Pointer::Select(nullptr);
    } else {
        const std::string old = Value();
        PointerInput read = input;
        if (kind == Kind::decimal) std::ranges::replace(read.text, ',', '.'); // many keyboards have a comma on the number pad
        if (!edit.HandleInput(read)) return !input.control;
        Refresh();
        if (Value() != old) Notify(onChanged);
    }
    return true;
}
