#pragma once
#include "engine/draw/Image.h"
#include "match3/board/BoardEnums.h"

// What a thing on the board looks like by its level and colour, and what bursts when it breaks:
//
//     {"Looks": {"look": "box-{color}-{level}", "effect": "crate"}}
//
// A new blocker needs a recipe for its pictures and this one line. {color} is the piece's name, "empty" without one. Who is
// mirrored takes the picture with "-mirrored" at its end, if there is one.
class Looks : public Component {
public:
    struct State {
        int level = 0;
        ChipColor color = ChipColor::NONE;
        bool isMirrored = false;
        friend bool operator==(const State&, const State&) = default;
    };
    void Show(const State& state);
    const State& Shown() const { return shown; }
    void SetOpacity(float opacity);                     // of all that belongs to it
    void SetHiddenByMasks(bool isHidden);               // where the thing passes a mask

    std::string look;
    std::string effect;                                 // of content/art/motion/motion.json; "blast": the thing goes in the blast's own
    FIELDS(look, effect)

private:
    State shown{-1};
    float opacity = 1;
    bool isHiddenByMasks = false;
};
