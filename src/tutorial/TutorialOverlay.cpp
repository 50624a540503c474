#include "tutorial/TutorialOverlay.h"
#include "engine/Clock.h"
#include "engine/ui/Pointer.h"
#include "match3/screens/Match3Utils.h"
#include "ui/events/UIEventManager.h"
#include "ui/events/UIEvents.h"

using HintType = TutorialOverlayOptions::HintType;

Pending<> TutorialOverlay::Show(const Grid& newGrid, TutorialOverlayOptions newOptions) {
    Hide();
    grid = &newGrid, options = std::move(newOptions), hidden = {}, shownAt = Clock::Time();
    PointGrid<bool> lit(grid->Width, grid->Height), open(grid->Width, grid->Height, options->points.empty());
    for (Point cell : options->points) lit[cell] = open[cell] = true;
    picture->Light(lit, open, options->points.empty());
    UIEventManager::OnEvent(Match3TutorLoaded(false));
    Arrange();
    LiftElements();
    picture->Show(options->message);
    return hidden.Get();
}

void TutorialOverlay::Hide() {
    if (!options) return;
    options.reset();
    for (auto& [element, button] : highlights) {
        if (element) element->object->Need<Canvas>().SetEnabled(false);
        button->object->Destroy();
    }
    highlights.clear();
    picture->Hide();
    CompletionSource<>(hidden).Set();                   // the next step may begin in it
}

void TutorialOverlay::Arrange() {
    picture->Arrange(*grid, false);
    static const std::map<HintType, Point> ways = {{HintType::swipeLeft, {-1, 0}}, {HintType::swipeRight, {1, 0}}, {HintType::swipeTop, {0, -1}}, {HintType::swipeDown, {0, 1}}};
    const Vec2 from = Match3Utils::GridToScreen(options->hintHandPos);
    if (auto way = ways.find(options->hintHandType); way != ways.end()) picture->ShowSwipe(from, Match3Utils::GridToScreen(options->hintHandPos + way->second));
    else if (options->hintHandType == HintType::doubleTap) picture->ShowTaps(from, 2);
    else picture->HideHand();
}

// Those that are there. What comes later is lifted as it comes, and its area follows it.
void TutorialOverlay::LiftElements() {
    std::erase_if(highlights, [](Highlight& highlight) {
        const bool isGone = !highlight.element || !highlight.element->IsActiveAndEnabled();
        if (isGone) highlight.area->object->Destroy();
        return isGone;
    });
    for (int id : options->elements) {
        if (std::ranges::find(highlights, id, [](auto& highlight) { return highlight.element->elementId; }) != highlights.end()) continue;
        for (auto* element : World::FindAll<HighlightElementId>()) {
            if (element->elementId != id) continue;
            element->object->Need<Canvas>().SetEnabled(true);
            auto& button = area->object->Copy(area->transform->Parent()).Need<Button>();
            button.object->SetActive(true);
            button.onClick.Add(this, [this, element = Ref(element)] {
                if (EndsWithMove()) return;
                if (element && element->onActivate) element->onActivate();
                Hide();
            });
            highlights.push_back({element, &button});
            break;
        }
    }
    constexpr float padding = 10;
    for (auto& [element, button] : highlights) {
        const Rect place = static_cast<RectTransform&>(*element->transform).WorldRect();
        auto& rect = static_cast<RectTransform&>(*button->transform);
        rect.SetPosition(place.Center());
        rect.SetSizeDelta({place.width + 2 * padding, place.height + 2 * padding});
    }
}

void TutorialOverlay::OnUpdate() {
    if (!options) return;
    if (!picture->IsInPlace()) Arrange();
    LiftElements();
    // Who waits for a tap on something that isn't there must not be locked in.
    const bool anyTapCloses = options->exitRule == TutorialOverlayOptions::ExitRule::tapOnScreen || highlights.size() < options->elements.size();
    if (anyTapCloses && Pointer::WentUp() && Clock::Time() >= shownAt + 0.4) Hide();
}
