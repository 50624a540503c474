#include "ui/rewards/PresentScreen.h"
#include "engine/draw/Screen.h"

size_t PresentScreen::CardsInRow(size_t cards) {
    if (cards <= 3 || Screen::IsLandscape()) return std::max<size_t>(cards, 1);
    return cards == 4 ? 2 : cards <= 9 ? 3 : 4;
}

// Moves the ribbon up and the table down, so that the cards stay in the middle between them.
void PresentScreen::Spread(Transform& place, size_t cards, float width) {
    const size_t inRow = CardsInRow(cards);
    const float more = cards > inRow ? rowHeight * static_cast<float>((cards - 1) / inRow) : 0, change = more - std::exchange(apart, more);
    auto rise = [](Transform& part, float by) {
        auto& rect = part.GetRectTransform();
        rect.SetAnchoredPosition(rect.AnchoredPosition() + Vec2{0, by});
    };
    auto& ribbon = titleTxt->transform->Parent()->GetRectTransform();
    rise(ribbon, change);
    rise(place, change / 2);
    rise(*content, -change / 2);
    Enlarge(more > 0 ? ribbon.Size().x : width, more);
}
