#include "engine/draw/Label.h"
#include <cmath>
#include "engine/EngineLog.h"
#include "engine/draw/Font.h"
#include "engine/draw/Screen.h"

static constexpr float lineHeight = 1.26f;              // in units of the font size
static constexpr float halfCapital = 0.345f;            // the same units: from the baseline to the middle of a capital letter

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
    if (size > 0) result.size = size;                   // outline and drop don't change: one thickness everywhere looks calmer
    if (textColor) result.color = *textColor;
    return result;
}

// ---- lines

static float WidthOfRun(const TextRun& run, float size) {
    float own = run.size.value_or(size);
    if (run.sprite) return run.sprite->size.x / run.sprite->size.y * own * 1.15f;
    return Font::ShapeOf(run.text).width * own;
}
float Label::WidthOf(const std::vector<TextRun>& runs, float size) {
    float width = 0;
    for (auto& run : runs) width += WidthOfRun(run, size);
    return width;
}

// Splits runs at each of these characters. `add` gets each part and the character that ended it, which is removed from the
// text unless it is an underscore.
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

struct Piece {
    std::vector<TextRun> runs;
    float width;
    int stop;                                           // how good a place this is to end a line
    float gap;                                          // to the next word on the same line
};

// Distributes the words over `lines` lines, or more if they need them. Lines are of similar length and, if possible,
// end after a sentence or a comma. Fills `ends` with the index after the last word of each line except the last one.
// Returns false if a word is wider than the room.
bool BreakEvenly(const std::vector<Piece>& words, size_t lines, float room, std::vector<size_t>& ends) {
    const size_t count = words.size();
    std::vector<float> upTo(count + 1);
    for (size_t i = 0; i < count; ++i) upTo[i + 1] = upTo[i] + words[i].width + words[i].gap;
    auto width = [&](size_t from, size_t to) { return upTo[to] - upTo[from] - words[to - 1].gap; };
    // For the first i words: the index of the first word that can be on their last line, and the least number of lines they need.
    std::vector<size_t> first(count + 1), least(count + 1);
    for (size_t i = 1; i <= count; ++i) {
        for (first[i] = first[i - 1]; width(first[i], i) > room;)
            if (++first[i] == i) return false;
        least[i] = least[first[i]] + 1;
    }
    lines = std::max(lines, least[count]);
    const float ideal = width(0, count) / static_cast<float>(lines);
    constexpr float never = 1e30f;
    // cost[n][i]: the lowest cost of putting the first i words on n lines
    std::vector cost(lines + 1, std::vector<float>(count + 1, never));
    std::vector from(lines + 1, std::vector<size_t>(count + 1));
    cost[0][0] = 0;
    for (size_t n = 1; n <= lines; ++n)
        for (size_t i = n; i <= count; ++i)
            for (size_t k = std::max(n - 1, first[i]); k < i; ++k) {
                if (cost[n - 1][k] >= never) continue;
                float uneven = (width(k, i) - ideal) / room;
                float total = cost[n - 1][k] + uneven * uneven - (i < count ? static_cast<float>(words[i - 1].stop) * 0.01f : 0);
                if (total < cost[n][i]) {
                    cost[n][i] = total;
                    from[n][i] = k;
                }
            }
    ends.clear();
    size_t i = count;
    for (size_t n = lines; n > 1; --n) {
        i = from[n][i];
        ends.insert(ends.begin(), i);
    }
    return true;
}

}

Label::LaidOut Label::Arrange(Vec2 room, float fullSize, float smallest) const {
    std::vector<TextRun> runs = rich ? ParseRichText(text) : std::vector<TextRun>{TextRun{text, {}, {}, {}}};
    std::vector<std::vector<TextRun>> paragraphs;
    SplitRuns(runs, "\n", [&](std::vector<TextRun> paragraph, char) { paragraphs.push_back(std::move(paragraph)); });

    for (float now = fullSize;; now = std::max(smallest, now - 1)) {
        LaidOut result{room, now, {}};
        float widest = 0;
        for (auto& paragraph : paragraphs) {
            float whole = WidthOf(paragraph, now);
            if (!wrap || whole <= room.x) {
                result.lines.push_back({paragraph, whole});
                widest = std::max(widest, whole);
                continue;
            }
            std::vector<Piece> words;
            const float blank = Font::ShapeOf(" ").width * now;
            SplitRuns(paragraph, " _", [&](std::vector<TextRun> word, char sign) {       // a line may also end after an underscore
                char last = word.empty() || word.back().text.empty() ? ' ' : word.back().text.back();
                int stop = last == '.' || last == '!' || last == '?' ? 3 : last == ',' || last == ':' ? 2 : 0;
                const float width = WidthOf(word, now);
                words.push_back({std::move(word), width, stop, sign == '_' ? 0 : blank});
            });
            for (auto& word : words) widest = std::max(widest, word.width);
            std::vector<size_t> ends;
            const auto lines = static_cast<size_t>(std::ceil(whole / std::max(1.0f, room.x)));          // the room may have no width yet
            if (!BreakEvenly(words, std::min(lines, words.size()), room.x, ends))
                for (size_t i = 1; i < words.size(); ++i) ends.push_back(i);        // one word on each line
            ends.push_back(words.size());
            size_t from = 0;
            for (size_t end : ends) {
                Line line;
                for (size_t i = from; i < end; ++i) {
                    if (i > from && words[i - 1].gap > 0) line.runs.push_back({" ", {}, {}, {}});
                    for (auto& run : words[i].runs) line.runs.push_back(run);
                }
                line.width = WidthOf(line.runs, now);
                result.lines.push_back(std::move(line));
                from = end;
            }
        }
        bool fits = widest <= room.x + 0.5f && (!wrap || static_cast<float>(result.lines.size()) * now * lineHeight <= room.y + 0.5f);
        if (smallest <= 0 || fits || now <= smallest) return result;
        if (!wrap) now = std::max(smallest + 1, std::floor(now * room.x / widest) + 1);      // skips sizes that are still too wide
    }
}

// The least size at which a text is readable on a phone. Popups that already fill the screen's height can't grow, but their texts can.
static float ReadableSize(Transform& text) {
    constexpr float readable = 2;                       // millimetres
    return readable * Screen::Millimetre() / std::max(text.Root().LocalScale().x, 1.0f);       // a popup may still be growing as it opens
}

const Label::LaidOut& Label::Layout() const {
    auto* rect = CastTo<RectTransform>(*transform);
    Vec2 room = rect ? rect->Size() : Vec2{1e9f, 1e9f};
    if (laidOut && laidOut->room == room) return *laidOut;
    const float full = Look().size, larger = rect ? std::min(ReadableSize(*transform), wrap ? room.y / lineHeight : room.y) : 0;
    laidOut.reset();
    if (larger > full) laidOut = Arrange(room, larger, full);
    if (!laidOut || laidOut->size <= full) laidOut = Arrange(room, full, minSize);         // there is no room for a larger size
    return *laidOut;
}

Vec2 Label::PreferredSize(float room) const {
    auto known = std::ranges::find(preferred, room, &std::pair<float, Vec2>::first);
    if (known != preferred.end()) return known->second;
    LaidOut free = Arrange({room, 1e9f}, Look().size, 0);
    float widest = 0;
    for (auto& line : free.lines) widest = std::max(widest, line.width);
    if (preferred.size() > 3) preferred.clear();
    return preferred.emplace_back(room, Vec2{std::ceil(widest), std::ceil(static_cast<float>(free.lines.size()) * free.size * lineHeight)})
        .second;
}

bool Label::Overflows() const {
    const LaidOut& now = Layout();
    float widest = 0;
    for (auto& line : now.lines) widest = std::max(widest, line.width);
    return widest > now.room.x + 1 || static_cast<float>(now.lines.size() - 1) * now.size * lineHeight + now.size * 0.72f > now.room.y + 1;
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
            if (isUpright) {                            // aligned to whole pixels, or the edges would blur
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
