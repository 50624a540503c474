#pragma once
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "match3/board/Visuals.h"

// A "+1" over a cell where a live event has counted something. Two events that count the same number there share one mark.
class TournamentItemCollectedFxView : public Component {
public:
    Ref<Label> countText;
    Ref<SpriteRenderer> mainImage, additionalImage;
    FIELDS(countText, mainImage, additionalImage)

    void Initialize(const Visual& newItem);
    // Adds another event's picture to this "+1". Returns false if `other` has another cell or another number.
    bool Joins(const Visual& other);

private:
    Visual item;
};
