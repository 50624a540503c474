#include "engine/ui/ScrollView.h"
#include "engine/Clock.h"

static constexpr float slowing = 0.135f;  // part of the speed that is left after a second
static constexpr float springTime = 0.1f; // seconds in which content that was pulled too far springs back two thirds of the way

Vec2 ScrollView::Hidden() const {
    Vec2 more = content->Size() - viewport->Size();
    return {std::max(more.x, 0.0f), std::max(more.y, 0.0f)};
}

bool ScrollView::CanScroll() const { return (horizontal && Hidden().x > 0) || (vertical && Hidden().y > 0); }

// How far the content would be pulled beyond its ends after a movement by `moved`, in the viewport's space.
Vec2 ScrollView::Overscroll(Vec2 moved) const {
    Rect window = viewport->LocalRect();
    Vec2 size = content->Size(), low = Vec2(content->LocalPosition()) + moved - content->Pivot() * size;
    Vec2 beyond;
    if (horizontal)
        beyond.x = size.x <= window.width || low.x > window.x ? low.x - window.x : std::min(low.x + size.x - window.Right(), 0.0f);
    if (vertical) {
        float top = low.y + size.y - window.Top();
        beyond.y = size.y <= window.height || top < 0 ? top : std::max(low.y - window.y, 0.0f);
    }
    return beyond;
}

void ScrollView::MoveBy(Vec2 offset) {
    content->SetLocalPosition(
        {Vec2(content->LocalPosition()) + Vec2{horizontal ? offset.x : 0, vertical ? offset.y : 0}, content->LocalPosition().z});
}

Vec2 ScrollView::Position() const {
    Rect window = viewport->LocalRect();
    Vec2 hidden = Hidden(), low = Vec2(content->LocalPosition()) - content->Pivot() * content->Size();
    auto part = [](float before, float hidden) { return hidden > 0 ? before / hidden : 0; };
    return {part(window.x - low.x, hidden.x), hidden.y > 0 ? part(window.y - low.y, hidden.y) : 1};
}
void ScrollView::SetPosition(Vec2 value) {
    Vec2 hidden = Hidden(), now = Position();
    MoveBy({(now.x - value.x) * hidden.x, (now.y - value.y) * hidden.y});
    speed = {};
}

void ScrollView::ScrollTo(const RectTransform& item) {
    const Rect window = viewport->WorldRect(), place = item.WorldRect();
    auto needed = [](float low, float high, float least, float most) { return high > most ? most - high : std::max(least - low, 0.0f); };
    const Vec2 scale = viewport->ToWorld().Direction({1, 1});
    MoveBy({needed(place.x, place.Right(), window.x, window.Right()) / scale.x,
            needed(place.y, place.Top(), window.y, window.Top()) / scale.y});
    speed = {};
}

void ScrollView::OnBeginDrag(PointerEvent&) {
    isDragged = true;
    speed = {};
}
void ScrollView::OnDrag(PointerEvent& event) {
    Vec2 scale = viewport->ToWorld().Direction({1, 1}), offset{event.delta.x / scale.x, event.delta.y / scale.y};
    const Vec2 hidden = Hidden();
    offset = {hidden.x > 0 ? offset.x : 0, hidden.y > 0 ? offset.y : 0}; // content that fits doesn't move
    Vec2 before = Overscroll(), after = Overscroll(offset);
    // Beyond its end the content follows the finger only half as far.
    auto slower = [](float offset, float before, float after) {
        return std::abs(after) > std::abs(before) ? offset - (after - before) * 0.5f : offset;
    };
    MoveBy({slower(offset.x, before.x, after.x), slower(offset.y, before.y, after.y)});
}
void ScrollView::OnEndDrag(PointerEvent&) { isDragged = false; }
void ScrollView::OnScroll(PointerEvent& event) {
    Vec2 offset = {-event.scroll.x * 80, -event.scroll.y * 80};
    if (!vertical && offset.x == 0) offset.x = -offset.y; // most mice have only one wheel
    MoveBy(offset - Overscroll(offset));
    speed = {};
}

void ScrollView::OnLateUpdate() {
    if (!content || !viewport) return;
    const float time = Clock::PacedFrameTime(); // because a list takes no taps while it glides
    if (time <= 0) return;
    if (isDragged) {
        speed = Lerp(speed, (Vec2(content->LocalPosition()) - lastPlace) / time, std::min(1.0f, time * 10));
    } else {
        Vec2 beyond = Overscroll();
        if (beyond.x != 0 || beyond.y != 0) {
            float back = 1 - std::exp(-time / springTime);
            MoveBy({std::abs(beyond.x) < 0.5f ? -beyond.x : -beyond.x * back, std::abs(beyond.y) < 0.5f ? -beyond.y : -beyond.y * back});
            speed = speed * 0.5f;
        }
        speed = speed * std::pow(slowing, time);
        if (speed.Length() < 5) speed = {};
        if (speed != Vec2{}) MoveBy(speed * time);
    }
    Vec2 place = content->LocalPosition();
    pace = (place - lastPlace).Length() / time;
    if (place != lastPlace) onValueChanged(Position());
    lastPlace = place;
}
