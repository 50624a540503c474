#pragma once
#include "engine/draw/Drawable.h"
#include "engine/draw/RichText.h"
#include "engine/draw/Style.h"

// A text in its rectangle, centred by default. With `wrap` it breaks between words into lines of similar length. A text
// that doesn't fit shrinks, down to minSize.
class Label : public Drawable {
public:
    const std::string& Text() const { return text; }
    void SetText(std::string value);
    void SetLook(std::string_view name); // the name of a text look in the style sheet
    void SetSize(float value);           // overrides the size of the look
    const std::string& LookName() const { return look; }
    TextLook Look() const; // the look from the style sheet, with the changes of this label

    enum class Across { left, center, right };
    enum class Upright { top, middle, bottom };
    Across align = Across::center;
    Upright valign = Upright::middle;
    bool wrap = false;
    bool rich = false;
    float minSize = 0;   // the smallest size to which the text shrinks; 0: never shrinks
    int maxLetters = -1; // number of letters shown; −1: all

    Vec2 PreferredSize(float room = 1e9f) const;      // size of the unshrunk text, if a line can be `room` wide
    float ShownSize() const { return Layout().size; } // the font size after shrinking
    bool Overflows() const;                           // the text is larger than its rectangle, even after shrinking
    int LineCount() const { return static_cast<int>(Layout().lines.size()); }

    void Draw(Painter& painter) override;
    void OnFieldsChanged() override { Forget(); }
    FIELDS_ON(Drawable, text, ("font", look), size, ("textColor", textColor), align, valign, wrap, rich, minSize, maxLetters)

private:
    struct Line {
        std::vector<TextRun> runs;
        float width = 0;
    };
    struct LaidOut {
        Vec2 room;
        float size = 0;
        std::vector<Line> lines;
    };
    const LaidOut& Layout() const;
    LaidOut Arrange(Vec2 room, float fullSize, float smallest) const;
    static std::vector<Line> Wrap(const std::vector<TextRun>& paragraph, float size, float room);
    void DrawLine(Painter& painter, const Line& line, Vec2 start, float size, const TextLook& look, bool edge, int& lettersLeft) const;

    std::string text, look;
    float size = 0;
    std::optional<Color> textColor;
    void Forget() { laidOut.reset(), preferred.clear(); }

    mutable std::optional<LaidOut> laidOut;
    mutable std::vector<std::pair<float, Vec2>> preferred; // results of PreferredSize for each `room`, cached for layouts
    float rasterScale = 0, lastScale = 0;
};
ENUM_NAMES(Label::Across, left, center, right)
ENUM_NAMES(Label::Upright, top, middle, bottom)
