#pragma once
#include "engine/Listeners.h"
#include "engine/scene/RectTransform.h"

// The part of the screen that isn't covered by a notch or round corners. SetOverridePads and SetMode try other margins, or those of
// another platform; no developer tool calls them yet.
class SafeAreaProxy {
public:
    enum class Mode { automatic, forceIos, forceAndroid };
    struct Pads { // fractions of the screen
        float leftPercent, topPercent, rightPercent, bottomPercent;
    };
    static Rect SafeArea();
    static void SetMode(Mode newMode);
    static void SetOverridePads(std::optional<Pads> newPads);
    static inline Listeners<> onChanged;

private:
    static inline Mode mode = Mode::automatic;
    static inline std::optional<Pads> overridePads;
};

// Keeps its object at a fixed distance from the upper left corner of the screen, even inside a popup, so that a popup's counter exactly
// covers the one on the map.
class ScreenCorner : public Component {
public:
    static constexpr Vec2 mapRoom{1020, 830}; // the same as Canvas::room of the map's counters and buttons
    Vec2 at;
    FIELDS(at)
    void OnLateUpdate() override;

private:
    float fittedScale = 1;
};

// Fits its rectangle into the safe area. A template may give a fixed area instead.
class SafeAreaContainer : public Component {
public:
    std::array<float, 4> safeArea{}; // x, y, width, height; all 0 for the device's safe area
    FIELDS(safeArea)
    void OnCreated() override;
    void OnLateUpdate() override;

private:
    Rect fittedTo;
};
