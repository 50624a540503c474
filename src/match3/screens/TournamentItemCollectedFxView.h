#pragma once
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "match3/board/Visuals.h"

// "+1" over a cell, where a live event has collected something. Two events that collect the same share it.
class TournamentItemCollectedFxView : public Component {
public:
    Ref<Label> countText;
    Ref<SpriteRenderer> mainImage, additionalImage;
    FIELDS(countText, mainImage, additionalImage)

    void Initialize(const Visual& newItem);
    bool Joins(const Visual& other);                    // false: that one needs a mark of its own

private:
    Visual item;
};
