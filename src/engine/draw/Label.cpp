#include "engine/draw/Label.h"
#include <cmath>
#include <numeric>
#include "engine/EngineLog.h"
#include "engine/draw/Font.h"
#include "engine/draw/Screen.h"

static constexpr float lineHeight = 1.26f;   // in units of the font size
static constexpr float halfCapital = 0.345f; // in the same units: from the baseline to the middle of a capital letter

void Label::SetText(std::string value) {
    if (text == value) return;
    text = std::move(value);
    Forget();
}
void Label::SetLook(std::string_view name) {
    look = name;
    Forget();
}
void Label::SetSize(float value) {
    size = value;
    Forget();
}

TextLook Label::Look() const {
    TextLook result;
    if (!look.empty()) {
        if (const TextLook* named = Style::FindText(look)) result = *named;
        else EngineLog::Write(LogLevel::error, Describe(), "There is no text look \"" + look + "\" in style.json");
    }
    if (size > 0) result.size = size; // `outline` and `drop` aren't scaled: edges of equal width look calmer
    if (textColor) result.color = *textColor;
    return result;
}

// ---- lines

static float WidthOfRun(const TextRun& run, float size) {
    float own = run.size.value_or(size);
    if (run.sprite) return run.sprite->size.x / run.sprite->size.y * own * 1.15f;
    return Font::ShapeOf(run.text).width * own;
}
static float WidthOf(const std::vector<TextRun>& runs, float size) {
    float width = 0;
    for (auto& run : runs) width += WidthOfRun(run, size);
    return width;
}
static float Widest(const auto& lines) {
    float widest = 0;
    for (auto& line : lines) widest = std::max(widest, line.width);
    return widest;
}

// Splits the runs at each character of `signs`. `add` gets each part and the character that ended it. Unless this character is an
// underscore, it is removed from the text.
template<class Add> static void SplitRuns(const std::vector<TextRun>& runs, std::string_view signs, Add&& add) {
    std::vector<TextRun> current;
    for (auto& run : runs) {
        if (run.sprite) {
            current.push_back(run);
            continue;
        }
        size_t from = 0;
        for (size_t at; (at = run.text.find_first_of(signs, from)) != std::string::npos; from = at + 1) {
            const char sign = run.text[at];
            TextRun part = run;
            part.text = run.text.substr(from, at - from + (sign == '_'));
            if (!part.text.empty()) current.push_back(std::move(part));
            add(std::exchange(current, {}), sign);
        }
        TextRun rest = run;
        rest.text = run.text.substr(from);
        if (!rest.text.empty()) current.push_back(std::move(rest));
    }
    add(std::move(current), signs[0]);
}

namespace {

struct Word {
    std::vector<TextRun> runs;
    float width;
    int stop;  // how well a line can end after this word; higher is better
    float gap; // distance to the next word on the same line
};

std::vector<Word> SplitWords(const std::vector<TextRun>& paragraph, float size) {
    std::vector<Word> words;
    const float blank = Font::ShapeOf(" ").width * size;
    SplitRuns(paragraph, " _", [&](std::vector<TextRun> runs, char sign) { // a line may also end after an underscore
        const char last = runs.empty() || runs.back().text.empty() ? ' ' : runs.back().text.back();
        const int stop = last == '.' || last == '!' || last == '?' ? 3 : last == ',' || last == ':' ? 2 : 0;
        const float width = WidthOf(runs, size);
        words.push_back({std::move(runs), width, stop, sign == '_' ? 0 : blank});
    });
    return words;
}

// Distributes the words over `lines` lines, or more if they need them. Lines are of similar length and, if possible, end after a sentence
// or a comma. If any word is wider than `room`, every word gets its own line. Returns the index after the last word of each line.
std::vector<size_t> BreakEvenly(const std::vector<Word>& words, size_t lines, float room) {
    const size_t count = words.size();
    std::vector<float> upTo(count + 1);
    for (size_t i = 0; i < count; ++i) upTo[i + 1] = upTo[i] + words[i].width + words[i].gap;
    auto width = [&](size_t from, size_t to) { return upTo[to] - upTo[from] - words[to - 1].gap; };

    size_t needed = 1, start = 0;
    for (size_t i = 0; i < count; ++i) {
        if (width(i, i + 1) > room) {
            std::vector<size_t> ends(count);
            std::iota(ends.begin(), ends.end(), 1);
            return ends;
        }
        if (width(start, i + 1) <= room) continue;
        start = i;
        ++needed;
    }
    lines = std::max(lines, needed);

    // best[n][end]: the lowest cost of putting the words up to `end` on n lines, and the index of the first word on the last of them
    using Best = std::pair<float, size_t>;
    std::vector best(lines + 1, std::vector<Best>(count + 1, {std::numeric_limits<float>::infinity(), 0}));
    best[0][0].first = 0;
    const float ideal = width(0, count) / static_cast<float>(lines);
    for (size_t n = 1; n <= lines; ++n)
        for (size_t end = n; end <= count; ++end) {
            const float gain = end < count ? static_cast<float>(words[end - 1].stop) * 0.01f : 0;
            for (size_t from = end; from-- >= n && width(from, end) <= room;) {
                const float uneven = (width(from, end) - ideal) / room;
                best[n][end] = std::min(best[n][end], {best[n - 1][from].first + uneven * uneven - gain, from});
            }
        }
    std::vector<size_t> ends(lines, count);
    for (size_t n = lines; n > 1; --n) ends[n - 2] = best[n][ends[n - 1]].second;
    return ends;
}

}

std::vector<Label::Line> Label::Wrap(const std::vector<TextRun>& paragraph, float size, float room) {
    const std::vector<Word> words = SplitWords(paragraph, size);
    const auto wanted = static_cast<size_t>(std::ceil(WidthOf(paragraph, size) / std::max(1.0f, room))); // `room` may be 0
    std::vector<Line> lines;
    size_t i = 0;
    for (size_t end : BreakEvenly(words, std::min(wanted, words.size()), room)) {
        Line& line = lines.emplace_back();
        for (; i < end; ++i) {
            std::ranges::copy(words[i].runs, std::back_inserter(line.runs));
            if (i + 1 < end && words[i].gap > 0) line.runs.push_back({" ", {}, {}, {}});
        }
        line.width = WidthOf(line.runs, size);
    }
    return lines;
}

// Shrinks the text until it fits, but not below `smallest`; 0: it never shrinks.
Label::LaidOut Label::Arrange(Vec2 room, float fullSize, float smallest) const {
    std::vector<TextRun> runs = rich ? ParseRichText(text) : std::vector<TextRun>{TextRun{text, {}, {}, {}}};
    std::vector<std::vector<TextRun>> paragraphs;
    SplitRuns(runs, "\n", [&](std::vector<TextRun> paragraph, char) { paragraphs.push_back(std::move(paragraph)); });

    for (float now = fullSize;; now = std::max(smallest, now - 1)) {
        LaidOut result{room, now, {}};
        for (auto& paragraph : paragraphs) {
            const float width = WidthOf(paragraph, now);
            if (!wrap || width <= room.x) result.lines.push_back({paragraph, width});
            else std::ranges::move(Wrap(paragraph, now, room.x), std::back_inserter(result.lines));
        }
        const float widest = Widest(result.lines), height = static_cast<float>(result.lines.size()) * now * lineHeight;
        const bool fits = widest <= room.x + 0.5f && (!wrap || height <= room.y + 0.5f);
        if (smallest <= 0 || fits || now <= smallest) return result;
        if (!wrap) now = std::max(smallest + 1, std::floor(now * room.x / widest) + 1); // skips sizes that are still too wide
    }
}

// Returns the smallest font size that is readable on a phone. Labels use it to enlarge texts in popups that can't be enlarged
// themselves, because they already fill the screen's height.
static float ReadableSize(Transform& text) {
    constexpr float readable = 2; // millimetres
    // A popup grows from a very small scale while it opens. Without the limit of 1, its text would become too large.
    return readable * Screen::Millimetre() / std::max(text.Root().LocalScale().x, 1.0f);
}

const Label::LaidOut& Label::Layout() const {
    auto* rect = CastTo<RectTransform>(*transform);
    Vec2 room = rect ? rect->Size() : Vec2{1e9f, 1e9f};
    if (laidOut && laidOut->room == room) return *laidOut;
    const float full = Look().size, larger = rect ? std::min(ReadableSize(*transform), wrap ? room.y / lineHeight : room.y) : 0;
    laidOut.reset();
    if (larger > full) laidOut = Arrange(room, larger, full);
    if (!laidOut || laidOut->size <= full) laidOut = Arrange(room, full, minSize); // a larger text doesn't fit
    return *laidOut;
}

Vec2 Label::PreferredSize(float room) const {
    auto known = std::ranges::find(preferred, room, &std::pair<float, Vec2>::first);
    if (known != preferred.end()) return known->second;
    LaidOut free = Arrange({room, 1e9f}, Look().size, 0);
    if (preferred.size() > 3) preferred.clear();
    const float height = static_cast<float>(free.lines.size()) * free.size * lineHeight;
    return preferred.emplace_back(room, Vec2{std::ceil(Widest(free.lines)), std::ceil(height)}).second;
}

bool Label::Overflows() const {
    const LaidOut& now = Layout();
    const float height = static_cast<float>(now.lines.size() - 1) * now.size * lineHeight + now.size * 0.72f;
    return Widest(now.lines) > now.room.x + 1 || height > now.room.y + 1;
}

// ---- drawing

void Label::Draw(Painter& painter) {
    if (text.empty()) return;
    const Matrix& space = painter.Space();
    float scale = std::sqrt(std::abs(space.a * space.d - space.b * space.c));
    if (scale < 0.02f) return;
    // A popup grows as it opens. Rendering all its new letters for the first frame would delay it, and nobody could read them yet.
    if (lastScale == 0 && scale < Screen::PixelScale() / 2 && Font::IsBusy()) return;
    // Letters are rendered for the size that the label has at rest. While it grows or shrinks, they are only scaled.
    if (rasterScale == 0) rasterScale = std::max(scale, Screen::PixelScale());
    if (std::abs(scale - lastScale) < 0.001f && std::abs(scale - rasterScale) > 0.01f * scale) rasterScale = scale;
    lastScale = scale;

    const LaidOut& now = Layout();
    const TextLook look = Look();
    auto* rect = CastTo<RectTransform>(*transform);
    Rect area = rect ? rect->LocalRect() : Rect{0, 0, 0, 0};
    const float step = now.size * lineHeight, block = step * static_cast<float>(now.lines.size() - 1);
    float baseline = valign == Upright::top      ? area.Top() - now.size * 0.9f
                     : valign == Upright::bottom ? area.y + now.size * 0.3f + block
                                                 : area.Center().y - now.size * halfCapital + block / 2;
    auto startOf = [&](const Line& line, size_t number) {
        float x = align == Across::left ? area.x : align == Across::right ? area.Right() - line.width : area.Center().x - line.width / 2;
        return Vec2{x, baseline - static_cast<float>(number) * step};
    };
    // Draws the edges of all letters first, so that none covers its neighbour.
    for (bool edge : {true, false}) {
        if (edge && look.outline <= 0 && look.drop <= 0) continue;
        int lettersLeft = maxLetters < 0 ? 1 << 30 : maxLetters;
        for (size_t i = 0; i < now.lines.size(); ++i)
            DrawLine(painter, now.lines[i], startOf(now.lines[i], i), now.size, look, edge, lettersLeft);
    }
}

void Label::DrawLine(Painter& painter, const Line& line, Vec2 start, float size, const TextLook& look, bool edge, int& lettersLeft) const {
    const Matrix& space = painter.Space();
    const bool isUpright = space.b == 0 && space.c == 0 && space.a > 0;
    const float toLocal = 1 / rasterScale;
    for (auto& run : line.runs) {
        float own = run.size.value_or(size);
        if (run.sprite) {
            float height = own * 1.15f, width = height * run.sprite->size.x / run.sprite->size.y;
            if (!edge && lettersLeft-- > 0) {
                auto [texture, drawn] = run.sprite->For();
                float k = height / run.sprite->size.y / drawn->scale;
                Rect place{start.x + drawn->trim.x * k,
                           start.y + own * halfCapital + height / 2 - (drawn->trim.y + drawn->place.height) * k, drawn->place.width * k,
                           drawn->place.height * k};
                Rect uv{drawn->place.x / texture->width, drawn->place.y / texture->height, drawn->place.width / texture->width,
                        drawn->place.height / texture->height};
                painter.Quad(*texture, place, uv, color);
            }
            start.x += width;
            continue;
        }
        const Font::Shape& shape = Font::ShapeOf(run.text);
        Color ink = (edge ? look.edge : run.color.value_or(look.color)) * color;
        for (auto& letter : shape.letters) {
            if (lettersLeft-- <= 0) return;
            Font::Image image = edge ? Font::Draw(letter.glyph, own * rasterScale, look.outline * rasterScale, look.drop * rasterScale)
                                     : Font::Draw(letter.glyph, own * rasterScale);
            if (!image.page) continue;
            Vec2 pen = {start.x + letter.x * own, start.y};
            if (isUpright) { // aligns the letter to whole pixels: otherwise its edges would blur
                Vec2 device = space * pen, whole = {std::round(device.x), std::round(device.y)};
                pen = pen + Vec2{(whole.x - device.x) / space.a, (whole.y - device.y) / space.d};
            }
            Rect place{pen.x + image.offset.x * toLocal, pen.y - (image.offset.y + image.place.height) * toLocal,
                       image.place.width * toLocal, image.place.height * toLocal};
            float w = static_cast<float>(image.page->width), h = static_cast<float>(image.page->height);
            painter.Quad(*image.page, place, {image.place.x / w, image.place.y / h, image.place.width / w, image.place.height / h}, ink);
        }
        start.x += shape.width * own;
    }
}
