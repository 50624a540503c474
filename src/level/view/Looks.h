#pragma once
#include "engine/draw/Image.h"
#include "match3/board/BoardEnums.h"

// The picture of something on the board, which depends on its level and colour, and the effect when it breaks:
//
//     {"Looks": {"look": "box-{color}-{level}", "effect": "crate"}}
//
// A new blocker needs this line in its template, and its pictures in content/art/recipes. {color} is replaced by the name of the
// piece with the blocker's colour, such as "clover", or by "empty" if the blocker has no colour. A mirrored layer uses the
// picture whose name ends in "-mirrored", if there is one.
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
    void SetOpacity(float opacity);       // also of its children
    void SetHiddenByMasks(bool isHidden); // hides the parts that are behind a mask

    std::string look;
    std::string effect; // the name of the effect in content/art/motion/motion.json
    FIELDS(look, effect)

private:
    State shown{-1};
    float opacity = 1;
    bool isHiddenByMasks = false;
};
