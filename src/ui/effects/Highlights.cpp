#include "ui/effects/Highlights.h"
#include <set>
#include "engine/draw/Screen.h"
#include "engine/scene/World.h"
#include "ui/effects/TutorialFXShading.h"

void HighlightElementId::OnEnabled() { GameEvents<HighlightElementEnableEvent>::Fire(HighlightElementEnableEvent(*this)); }
void HighlightElementId::OnDisabled() { GameEvents<HighlightElementDisableEvent>::Fire(HighlightElementDisableEvent(*this)); }
HighlightElementId* HighlightElementId::GetElementOnScreen(int elementId) {
    if (elementId == 0) return nullptr;
    for (auto* element : World::FindAll<HighlightElementId>())
        if (element->elementId == elementId && !element->object->IsBeingDestroyed()) return element;
    return nullptr;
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
    if (std::ranges::any_of(highlights, [&](auto& known) { return known.element.get() == &element; })) return;
    static_cast<void>(PlaceOnScreen(*element.transform)); // throws if the element is on no canvas and has no BoxCollider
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
    OnLateUpdate();
}
bool HighlightsOverlay::Lower(const Highlight& highlight) const {
    if (highlight.lifted) highlight.lifted->SetEnabled(false);
    if (highlight.area) highlight.area->object->Destroy();
    return true;
}
bool HighlightsOverlay::HasMissingElements() const {
    return std::ranges::any_of(elementsToShow, [&](auto& asked) {
        return std::ranges::none_of(highlights, [&](auto& highlight) { return highlight.element->elementId == asked.first; });
    });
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
void HighlightsOverlay::OnLateUpdate() {
    constexpr float pointerHeight = 160;
    const float zoom = transform->ToWorld().a;
    for (auto& highlight : highlights) {
        if (!highlight.area) continue;
        const Rect place = PlaceOf(highlight);
        auto& rect = highlight.area->GetRectTransform();
        rect.SetPosition(place.Center());
        rect.SetSizeDelta(place.Size() / zoom);
        // If there is no room above the element, the pointer is shown below it.
        rect.SetLocalAngle(place.Top() + pointerHeight * zoom > Screen::Size().y ? 180 : 0);
    }
}

// ---- holes in a shade

static constexpr float rim = 16, mostRounding = 28;

ShadeHoles::ShadeHoles(const Transform& shade, const std::vector<Rect>& places) {
    for (const Rect& place : places) {
        const Vec2 low = shade.LocalPoint({place.x, place.y}), high = shade.LocalPoint({place.Right(), place.Top()});
        holes.push_back({low.x - rim, low.y - rim, high.x - low.x + 2 * rim, high.y - low.y + 2 * rim});
    }
}
std::vector<Rect> ShadeHoles::Beside(std::span<const Rect> holes, const Rect& field) {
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

// Returns 0 inside a hole, which has round corners, and 1 outside its rim. In the rim it rises from 0 to 1.
float ShadeHoles::DarknessAt(Vec2 point) const {
    float darkness = 1;
    for (const Rect& hole : holes) {
        const Vec2 half = hole.Size() / 2 - Vec2{rim, rim}, away = point - hole.Center();
        const float rounding = std::min({mostRounding, half.x, half.y});
        const Vec2 beyond{std::max(std::abs(away.x) - half.x + rounding, 0.0f), std::max(std::abs(away.y) - half.y + rounding, 0.0f)};
        darkness = std::min(darkness, std::max(beyond.Length() - rounding, 0.0f) / rim);
    }
    return darkness;
}

// Draws the rims as small squares whose corners are shaded by DarknessAt, so that overlapping rims of two holes look right. Skips
// the bright middle of each hole, and whatever was drawn for earlier holes.
void ShadeHoles::DrawRims(Painter& painter, const Color& color) const {
    constexpr float square = 8;
    constexpr float edge = rim + mostRounding;
    std::vector<Rect> done;
    for (const Rect& hole : holes) {
        done.push_back({hole.x + edge, hole.y + edge, hole.width - 2 * edge, hole.height - 2 * edge});
        for (const Rect& part : Beside(done, hole)) {
            const float columns = std::ceil(part.width / square), rows = std::ceil(part.height / square);
            auto at = [&](float x, float y) { return Vec2{part.x + part.width * x / columns, part.y + part.height * y / rows}; };
            for (float x = 0; x < columns; ++x)
                for (float y = 0; y < rows; ++y) {
                    const std::array places{at(x, y), at(x + 1, y), at(x + 1, y + 1), at(x, y + 1)};
                    std::array<Color, 4> colors;
                    std::ranges::transform(places, colors.begin(),
                                           [&](Vec2 place) { return color.WithAlpha(color.a * DarknessAt(place)); });
                    if (std::ranges::any_of(colors, [](auto& corner) { return corner.a > 0; })) painter.Fill(places, colors);
                }
        }
        done.back() = hole;
    }
}

// ---- the shade for use outside lessons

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
    if (highlights->IsLost()) return;
    const ShadeHoles holes(*transform, highlights->Holes());
    for (const Rect& field : holes.Around(GetRectTransform().LocalRect())) painter.Fill(field, color);
    holes.DrawRims(painter, color);
}
bool SimpleHighlightsOverlay::Hits(Vec2 worldPoint) const {
    return !highlights->IsLost() && std::ranges::none_of(highlights->Holes(), [&](const Rect& hole) { return hole.Contains(worldPoint); });
}
