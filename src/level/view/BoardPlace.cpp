#include "level/view/BoardPlace.h"
#include "engine/draw/Image.h"
#include "engine/draw/Screen.h"
#include "ui/widgets/SafeArea.h"

BoardPlace BoardPlace::Of(const Grid& board) {
    constexpr float edge = 16, above = 250, clearly = 1.15f, cards = 714; // cards: height of the cards beside the board
    // Room on each side for a card or for the teacher in a tutorial. On a phone the teacher is smaller, so that the board can be larger.
    const float beside = Screen::Millimetre() > 10 ? 350 : 430;
    const auto& cells = board.BoundsWithWater;
    const Vec2 count{static_cast<float>(cells.maxX - cells.minX + 1), static_cast<float>(cells.maxY - cells.minY + 1)};
    const Vec2 half = count * (SpriteRenderer::pixelsPerUnit / 2) + Vec2{rim, rim};
    const Vec2 screen = Screen::Size();
    const Rect safe = SafeAreaProxy::SafeArea();
    const Vec2 higher{half.x, std::max(half.y, cards / 2)}, tall = (half + Vec2{edge, above}) * 2;
    const Vec2 wide = (higher + Vec2{beside + std::max(safe.x, screen.x - safe.Right()), edge}) * 2;
    const bool isTall = tall.y <= screen.y && Screen::ZoomFor(tall) > clearly * Screen::ZoomFor(wide);
    return {isTall, half, isTall ? tall : wide};
}
