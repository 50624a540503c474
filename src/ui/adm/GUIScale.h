#pragma once
#include <limits>

// How large the developers' controls are drawn: the smaller the screen's pixels, the larger.
class GUIScale {
public:
    GUIScale(float min, float max) : min(min), max(max) {}
    static const GUIScale Default;
    static float GetScaleRaw();                         // dots of an inch by 160; 1 where the screen tells none
    float GetScale() const;
    void SetMatrix() const;                             // controls begin in the corner of the safe area

private:
    float min, max;
};
inline const GUIScale GUIScale::Default{1, std::numeric_limits<float>::infinity()};
