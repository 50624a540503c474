#include "ui/effects/Highlights.h"
#include <set>
#include "engine/scene/World.h"
#include "ui/effects/TutorialFXShading.h"

void HighlightElementId::OnEnabled() { GameEvents<HighlightElementEnableEvent>::Fire(HighlightElementEnableEvent(*this)); }
void HighlightElementId::OnDisabled() { GameEvents<HighlightElementDisableEvent>::Fire(HighlightElementDisableEvent(*this)); }
HighlightElementId* HighlightElementId::GetElementOnScreen(int elementId) {
    if (elementId == 0) return nullptr;
    const auto all = World::FindAll<HighlightElementId>();
    auto found = std::ranges::find(all, elementId, &HighlightElementId::elementId);
    return found == all.end() ? nullptr : *found;
}

void HighlightsOverlay::OnCreated() {
    GameEvents<HighlightElementEnableEvent>::handlers.Add(this, [this](auto& event) {
        if (elementsToShow.contains(event.subject.elementId)) RegisterElement(event.subject);
    });
    GameEvents<HighlightElementDisableEvent>::handlers.Add(this, [this](auto& event) {
        std::erase_if(highlights,
                      [&](const Highlight& highlight) { return highlight.element.get() == &event.subject && Lower(highlight); });
    });
}

void HighlightsOverlay::AddElement(int elementId, bool showPointer) {
    elementsToShow[elementId] = showPointer;
    if (auto* element = HighlightElementId::GetElementOnScreen(elementId)) RegisterElement(*element);
}
void HighlightsOverlay::RegisterElement(HighlightElementId& element) {
    for (auto& known : highlights)
        if (known.element->elementId == element.elementId) return;
    static_cast<void>(PlaceOnScreen(*element.transform));           // what has no place fails here
    Canvas* canvas = lifts ? element.object->Get<Canvas>() : nullptr;
    Highlight highlight{element, canvas && !canvas->IsEnabled() ? canvas : nullptr, nullptr};
    if (highlight.lifted) highlight.lifted->SetEnabled(true);
    const bool showPointer = elementsToShow[element.elementId];
    if (onAreaClick || showPointer) {
        highlight.area = area->object->Copy(area->transform->Parent()).Need<Button>();
        highlight.area->object->SetActive(true);
        highlight.area->TargetImage()->raycastTarget = static_cast<bool>(onAreaClick);
        highlight.area->onClick.Add(this, [this, element = highlight.element] { onAreaClick(*element); });
        if (showPointer) highlight.area->object->Find("pointer")->SetActive(true);
    }
    highlights.push_back(std::move(highlight));
    OnUpdate();
}
bool HighlightsOverlay::Lower(const Highlight& highlight) const {
    if (highlight.lifted) highlight.lifted->SetEnabled(false);
    if (highlight.area) highlight.area->object->Destroy();
    return true;
}
void HighlightsOverlay::Clear() {
    for (auto& highlight : highlights) Lower(highlight);
    highlights.clear();
    elementsToShow.clear();
}

Rect HighlightsOverlay::PlaceOf(const Highlight& highlight) const {
    const Rect place = PlaceOnScreen(*highlight.element->transform);
    return {place.x - padding, place.y - padding, place.width + 2 * padding, place.height + 2 * padding};
}
std::vector<Rect> HighlightsOverlay::Holes() const {
    std::vector<Rect> holes;
    for (auto& highlight : highlights)
        if (!highlight.lifted) holes.push_back(PlaceOf(highlight));
    return holes;
}
void HighlightsOverlay::OnUpdate() {
    for (auto& highlight : highlights) {
        if (!highlight.area) continue;
        const Rect place = PlaceOf(highlight);
        auto& rect = static_cast<RectTransform&>(*highlight.area->transform);
        rect.SetPosition(place.Center());
        rect.SetSizeDelta(place.Size());
    }
}

// ---- holes in a shade

static constexpr float rim = 16;

ShadeHoles::ShadeHoles(const Transform& shade, const std::vector<Rect>& places) {
    for (const Rect& place : places) {
        const Vec2 low = shade.LocalPoint({place.x, place.y}), high = shade.LocalPoint({place.Right(), place.Top()});
        holes.push_back({low.x - rim, low.y - rim, high.x - low.x + 2 * rim, high.y - low.y + 2 * rim});
    }
}
std::vector<Rect> ShadeHoles::Around(const Rect& field) const {
    std::set<float> columns{field.x, field.Right()}, rows{field.y, field.Top()};
    for (const Rect& hole : holes) {
        const Rect inside = hole.Intersection(field);
        if (inside.IsEmpty()) continue;
        columns.insert({inside.x, inside.Right()});
        rows.insert({inside.y, inside.Top()});
    }
    std::vector<Rect> parts;
    for (auto x = columns.begin(); std::next(x) != columns.end(); ++x)
        for (auto y = rows.begin(); std::next(y) != rows.end(); ++y) {
            const Rect part{*x, *y, *std::next(x) - *x, *std::next(y) - *y};
            if (std::ranges::none_of(holes, [&](const Rect& hole) { return hole.Contains(part.Center()); })) parts.push_back(part);
        }
    return parts;
}

// A rectangle from its upper right corner on, with eight points for each corner.
static std::array<Vec2, 32> Outline(const Rect& place, float rounding) {
    std::array<Vec2, 32> points;
    const Vec2 half = place.Size() / 2 - Vec2{rounding, rounding};
    for (size_t i = 0; i < points.size(); ++i) {
        const size_t quarter = i / 8;
        const float angle = (static_cast<float>(quarter) + static_cast<float>(i % 8) / 7) * std::numbers::pi_v<float> / 2;
        const Vec2 side{quarter == 0 || quarter == 3 ? 1.0f : -1.0f, quarter < 2 ? 1.0f : -1.0f};
        points[i] = place.Center() + half * side + Vec2{std::cos(angle), std::sin(angle)} * rounding;
    }
    return points;
}

void ShadeHoles::DrawRims(Painter& painter, const Color& color) const {
    for (const Rect& hole : holes) {
        const Rect bright{hole.x + rim, hole.y + rim, hole.width - 2 * rim, hole.height - 2 * rim};
        const float rounding = std::min({28.0f, bright.width / 2, bright.height / 2});
        const auto edge = Outline(hole, rounding + rim);
        FillBetween(painter, Outline(bright, rounding), edge, color.WithAlpha(0), color);
        FillBetween(painter, edge, Outline(hole, 0), color, color);
    }
}

// ---- outside of lessons

SimpleHighlightsOverlay& SimpleHighlightsOverlay::Init(int order) {
    object->Need<Canvas>().sortingOrder = order;
    return *this;
}
Sequence SimpleHighlightsOverlay::ShowAnim() {
    auto* group = &object->Need<CanvasGroup>();
    Tweens::Kill(group);
    group->alpha = 0;
    object->SetActive(true);
    return Tweens::NewSequence(group).Append(Tweens::Fade(group, 1, 0.4f));
}
Sequence SimpleHighlightsOverlay::HideAnim() {
    auto* group = &object->Need<CanvasGroup>();
    Tweens::Kill(group);
    return Tweens::NewSequence(group).Append(Tweens::Fade(group, 0, 0.4f)).AppendCallback([this] { object->SetActive(false); });
}

void SimpleHighlightsOverlay::Draw(Painter& painter) {
    const ShadeHoles holes(*transform, highlights->Holes());
    for (const Rect& field : holes.Around(static_cast<RectTransform*>(transform)->LocalRect())) painter.Fill(field, color);
    holes.DrawRims(painter, color);
}
bool SimpleHighlightsOverlay::Hits(Vec2 worldPoint) const {
    return std::ranges::none_of(highlights->Holes(), [&](const Rect& hole) { return hole.Contains(worldPoint); });
}
