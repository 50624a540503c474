#pragma once
#include <limits>

// The scale at which developer controls are drawn. It is larger on screens with smaller pixels.
class GUIScale {
public:
    GUIScale(float min, float max) : min(min), max(max) {}
    static const GUIScale Default;
    static float GetScaleRaw(); // dots per inch / 160; 1 if the screen reports none
    float GetScale() const;
    void SetMatrix() const; // scales the controls and moves them into the corner of the safe area

private:
    float min, max;
};
inline const GUIScale GUIScale::Default{1, std::numeric_limits<float>::infinity()};
