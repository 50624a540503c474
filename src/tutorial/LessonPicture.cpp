#include "tutorial/LessonPicture.h"
#include "engine/draw/Screen.h"
#include "engine/motion/Tween.h"
#include "level/Match3MainUI.h"
#include "level/view/BoardPlace.h"
#include "level/view/Match3Utils.h"
#include "ui/effects/Highlights.h"
#include "ui/widgets/SafeArea.h"

// ---- the shade

void LessonShade::Light(PointGrid<bool> lit, PointGrid<bool> newOpen) {
    cells = std::move(lit);
    open = std::move(newOpen);
}
void LessonShade::Close() { open = {}; }
void LessonShade::Draw(Painter& painter) {
    // The shade is plain around the board. On the board it consists of tiles, one over each point where the corners of cells meet.
    const float cell = SpriteRenderer::pixelsPerUnit, far = 10'000;
    const float right = static_cast<float>(cells.Width()) * cell, bottom = -static_cast<float>(cells.Height()) * cell;
    const Color plain = Color{shade.r, shade.g, shade.b, shade.a * color.a};
    const ShadeHoles around(*transform, holes);
    auto fill = [&](const Rect& field) {
        for (const Rect& part : around.Around(field)) painter.Fill(part, plain);
    };
    fill({-far, 0 + cell, 2 * far, far});
    fill({-far, bottom - far, 2 * far, far});
    fill({-far, bottom, far - cell, cell - bottom});
    fill({right, bottom, far, cell - bottom});
    for (int x = 0; x <= cells.Width(); ++x)
        for (int y = 0; y <= cells.Height(); ++y) {
            const Vec2 place{static_cast<float>(x) - 1, 1 - static_cast<float>(y)};
            const Rect whole{place.x * cell, (place.y - 1) * cell, cell, cell};
            const int tile = TileAt(cells, {x, y});
            if (!tile) fill(whole);
            else
                for (const Rect& part : around.Around(whole))
                    DrawTile(painter, tile, place,
                             {(part.x - whole.x) / cell, (whole.Top() - part.Top()) / cell, part.width / cell, part.height / cell});
        }
    around.DrawRims(painter, plain);
}
bool LessonShade::Hits(Vec2 worldPoint) const {
    const Vec2 at = transform->LocalPoint(worldPoint) / SpriteRenderer::pixelsPerUnit;
    return !open.Get(Match3Utils::WorldToGrid(at)) &&
           std::ranges::none_of(holes, [&](const Rect& hole) { return hole.Contains(worldPoint); });
}

// ---- the highlights

void LessonPicture::Light(PointGrid<bool> lit, PointGrid<bool> open, bool lightsGoals) {
    blackout->Light(std::move(lit), std::move(open));
    LiftGoals(lightsGoals);
}
void LessonPicture::LiftGoals(bool isLifted) {
    if (auto* ui = UiManager::GetUI<Match3MainUI>()) ui->leftPanel->object->Need<Canvas>().SetEnabled(isLifted);
}

void LessonPicture::Show(const std::optional<TextDataBase>& message, bool hasSpeaker) {
    speaker->SetActive(message.has_value());
    mila->object->SetActive(hasSpeaker);
    tail->SetActive(hasSpeaker);
    if (message) LocalizedText::Of(*textMessage).Initialize(std::vector{*message});
    FitBubble();
    Tweens::Kill(&Group());
    Tweens::Fade(&Group(), 1, 0.35f);
    speaker->transform->SetLocalScale(0.9f * size);
    Tweens::Scale(speaker->transform, size, 0.35f).SetEase(Ease::OutBack);
}
void LessonPicture::Hide() {
    blackout->Close();
    Tweens::Kill(&Group());
    Tweens::Fade(&Group(), 0, 0.2f);
}

// ---- arranging the parts

static constexpr float bubbleBottom = 60, highestBubble = 474; // the bubble's lower edge above the screen's middle; its greatest height

bool LessonPicture::IsInPlace() const { return board == Match3Utils::GridToScreen({0, 0}) && safe == SafeAreaProxy::SafeArea(); }

void LessonPicture::Arrange(const Grid& grid, bool isLeft) {
    board = Match3Utils::GridToScreen({0, 0});
    const float zoom = std::round(Match3Utils::GridToScreen({1, 0}).x - board.x) / SpriteRenderer::pixelsPerUnit;
    blackout->transform->SetPosition({std::round(board.x), std::round(board.y)});
    blackout->transform->SetLocalScale(zoom);
    const Vec2 frame = BoardPlace::Of(grid).half * zoom, middle = Screen::Size() / 2;
    safe = SafeAreaProxy::SafeArea();
    constexpr float enough = 250; // the height that the speaker needs if her words are beside her
    isLying = BoardPlace::Of(grid).isTall || middle.y - frame.y > enough;
    if (isLying) { // the speaker is above or below the board
        const float low = isLeft ? middle.y + frame.y : safe.y, high = isLeft ? safe.Top() : middle.y - frame.y;
        size = std::min((safe.width - 60) / 1330, (high - low - 30) / 353);
        speaker->GetRectTransform().SetAnchoredPosition({safe.Center().x, (low + high) / 2 - middle.y});
    } else {
        const float side = isLeft ? -1 : 1, edge = middle.x + side * (frame.x + 30 * zoom);
        const float room = isLeft ? edge - safe.x : safe.Right() - edge;
        size = std::min({zoom, (safe.Top() - middle.y) / (bubbleBottom + highestBubble), // so that the highest bubble fits
                         std::max(room / 400, 1.0f)});
        width = std::min(room / size - 30, 620.0f);
        speaker->GetRectTransform().SetAnchoredPosition({edge + side * width * size / 2, 0});
    }
    Tweens::Kill(speaker->transform); // the speaker may still be appearing, at the size for the old window
    speaker->transform->SetLocalScale(size);
    FitBubble();
    mila->sprite = ResourcesHelper::LoadSprite(isLeft || isLying ? "mila-pointing" : "mila-pointing-left");
}

// The speech bubble grows upwards with its text.
void LessonPicture::FitBubble() {
    constexpr float lowest = 330;
    struct Look {
        Vec2 mila, milaSize, tail, tailAnchor;
        const char* tailLook;
    };
    static const Look upright{{24, -260}, {451, 549}, {-30, -32}, {0.5f, 0}, "bubble-tail-down"};
    static const Look lying{{-520, 0}, {290, 353}, {-42, 0}, {0, 0.5f}, "bubble-tail"};
    const Look& look = isLying ? lying : upright;
    textMessage->SetSize(isLying ? 62 : width < 430 ? 40 : 46);
    const float height = isLying ? 300 : std::clamp(textMessage->PreferredSize(width - 76).y + 64, lowest, highestBubble);
    bubble->SetSizeDelta({isLying ? 984 : width, height});
    bubble->SetAnchoredPosition(isLying ? Vec2{172, 0} : Vec2{0, bubbleBottom + height / 2});
    auto& rect = mila->GetRectTransform();
    rect.SetAnchoredPosition(look.mila);
    rect.SetSizeDelta(look.milaSize);
    auto& end = tail->GetRectTransform();
    end.SetAnchors(look.tailAnchor, look.tailAnchor);
    end.SetAnchoredPosition(look.tail);
    tail->Need<Image>().sprite = ResourcesHelper::LoadSprite(look.tailLook);
}

static constexpr Vec2 finger{86, -86}; // from the fingertip to the middle of the hand
static constexpr float handAngle = 42; // degrees; `finger` is measured at this angle

Sequence LessonPicture::MoveHand(Vec2 from) {
    Tweens::Kill(hand->transform);
    hand->SetActive(true);
    swipe->SetActive(false);
    hand->transform->SetPosition(from + finger);
    hand->transform->SetLocalAngle(handAngle);
    hand->transform->SetLocalScale(1);
    hand->GetOrAdd<CanvasGroup>().alpha = 1;
    return Tweens::NewSequence(hand->transform);
}
void LessonPicture::ShowSwipe(Vec2 from, Vec2 to) {
    Sequence show = MoveHand(from);
    const Vec2 offset = to - from;
    const float behind = offset.x < -1 ? 40 : offset.y > 1 ? -40 : 0; // degrees; keeps the hand off the pieces that will match
    const float turn = behind * std::numbers::pi_v<float> / 180;
    const Vec2 held{finger.x * std::cos(turn) - finger.y * std::sin(turn), finger.x * std::sin(turn) + finger.y * std::cos(turn)};
    hand->transform->SetLocalAngle(handAngle + behind);
    swipe->SetActive(true);
    swipe->transform->SetPosition((from + to) / 2);
    swipe->transform->SetLocalAngle(std::atan2(offset.y, offset.x) * 180 / std::numbers::pi_v<float> + 180);
    auto* opacity = &hand->Need<CanvasGroup>();
    show.AppendCallback([this, from, held, opacity] { hand->transform->SetPosition(from + held), opacity->alpha = 1; })
        .Append(Tweens::Move(hand->transform, to + held, 0.5f).SetEase(Ease::InOutQuad))
        .Append(Tweens::Fade(opacity, 0, 0.2f))
        .AppendInterval(0.6f)
        .SetLoops(-1);
}
void LessonPicture::ShowTaps(Vec2 place, int count) {
    Sequence show = MoveHand(place);
    for (int i = 0; i < count; ++i)
        show.Append(Tweens::Scale(hand->transform, 0.86f, 0.12f)).Append(Tweens::Scale(hand->transform, 1, 0.12f));
    show.AppendInterval(0.6f).SetLoops(-1);
}
