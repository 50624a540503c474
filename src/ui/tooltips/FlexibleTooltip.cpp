#include "ui/tooltips/FlexibleTooltip.h"
#include "engine/Clock.h"
#include "engine/draw/Screen.h"
#include "ui/helpers/SceneHelpers.h"
#include "ui/nls/TextId.h"
#include "ui/rewards/RewardItems.h"

using ArrowSide = TooltipArrowDirection;

// ---- the wrapper

void FlexibleTooltipWrapper::OnCreated() {
    object->Need<TooltipBehaviour>().onClick.Add(this, [this] {
        if (!tooltip) return;
        closedSource = sourceRectTransform;
        closedInFrame = Clock::Frame();
        tooltip->HideAndClose();
    });
}
void FlexibleTooltipWrapper::OnUpdate() {
    const bool hasGone = !sourceRectTransform || (host && (host->IsFinishingOrFinished() || host->State() == UITaskState::shaded));
    if (tooltip && hasGone) tooltip->AutoHide();
}
bool FlexibleTooltipWrapper::WasClosedByThisTap(const RectTransform& source) {
    return closedInFrame == Clock::Frame() && closedSource.get() == &source;
}
Templates::Instantiate FlexibleTooltipWrapper::AnchoredTo(const RectTransform& source, FlexibleTooltipData data) {
    return [&source, data](SceneObject& original) -> SceneObject& {
        FlexibleTooltipWrapper& wrapper = Templates::Create<FlexibleTooltipWrapper>();
        SceneObject& copy = original.Copy(wrapper.popupContainer.get());
        wrapper.object->name = copy.name + " (Wrapped)";
        wrapper.tooltip = copy.Need<WrappedFlexibleTooltip>();
        wrapper.sourceRectTransform = &source;
        wrapper.host = source.object->GetInParents<BasePopup>();
        wrapper.data = data;
        wrapper.tooltip->SetWrapper(wrapper);
        wrapper.tooltip->rect->SetSize({0, 0});
        wrapper.tooltip->arrow->object->SetActive(data.showArrow);
        return copy;
    };
}

// ---- the bubble

void WrappedFlexibleTooltip::SetWrapper(FlexibleTooltipWrapper& newWrapper) {
    wrapper = newWrapper;
    canvasGroup = newWrapper.selfGroup;
}
void WrappedFlexibleTooltip::ShowTooltip() {
    Place();
    StartTask();
}
void WrappedFlexibleTooltip::OnLateUpdate() {
    if (wrapper && Source() && placedOn != Screen::Size()) Place();
}
void WrappedFlexibleTooltip::Place() {
    placedOn = Screen::Size();
    wrapper->object->Need<Canvas>().DrawAsLargeAs(*Source());
    UpdateTooltipPosition();
    CalculateArrowPosition();
}

static bool IsOnTop(ArrowSide d) { return d == ArrowSide::TopLeft || d == ArrowSide::TopRight; }
static bool IsAtSide(ArrowSide d) { return d == ArrowSide::Left || d == ArrowSide::Right; }

// Keeps the bubble on the screen; only its arrow stays at the source.
static float OnScreen(float middle, float half, float screen) {
    static constexpr float edge = 10; // pixels
    const float least = half + edge, most = screen - least;
    return least < most ? std::clamp(middle, least, most) : middle;
}

// If there is no room beside the source, the bubble is placed below or above the source.
static ArrowSide WhereThereIsRoom(ArrowSide wished, Vec2 source, Vec2 bubble) {
    const float room = wished == ArrowSide::Left ? Screen::Size().x - source.x : source.x;
    if (!IsAtSide(wished) || bubble.x < room) return wished;
    return source.y > bubble.y ? ArrowSide::TopLeft : ArrowSide::BottomLeft;
}

void WrappedFlexibleTooltip::UpdateTooltipPosition() {
    Layout::RebuildNow(*body);
    const Vec2 half = body->WorldRect().Size() / 2;
    const ArrowSide direction = currentDirection = WhereThereIsRoom(Wrapper().data.arrowDirection, Source()->Position(), half * 2);
    const Vec2 away = direction == ArrowSide::Left    ? Vec2{half.x, 0}
                      : direction == ArrowSide::Right ? Vec2{-half.x, 0}
                                                      : Vec2{0, IsOnTop(direction) ? -half.y : half.y};
    Vec2 middle = Vec2(Source()->Position()) + away;
    if (IsAtSide(direction)) middle.y = OnScreen(middle.y, half.y, Screen::Size().y);
    else middle.x = OnScreen(middle.x, half.x, Screen::Size().x);
    body->SetPosition(middle);
}

void WrappedFlexibleTooltip::CalculateArrowPosition() {
    const Rect place = body->WorldRect();
    const ArrowSide direction = currentDirection;
    Vec2 at = Source()->Position(), out;
    if (IsAtSide(direction)) {
        at.x = direction == ArrowSide::Left ? place.x : place.Right();
        out.x = direction == ArrowSide::Left ? -sideArrowOffset : sideArrowOffset;
    } else {
        at.y = IsOnTop(direction) ? place.Top() : place.y;
        out.y = IsOnTop(direction) ? topArrowOffset : 0;
    }
    arrow->SetPosition(at);
    arrow->SetAnchoredPosition(arrow->AnchoredPosition() + out);
    SetArrowRotation(direction);
}

// The arrow's picture points up; for other directions it is turned or mirrored. Mirroring also puts its shadow on the other side.
void WrappedFlexibleTooltip::SetArrowRotation(ArrowSide direction) {
    static constexpr float beside = 0.72f; // scale of an arrow at the side: shorter, so that it ends in the bubble's frame
    static constexpr struct {
        float angle;
        Vec3 mirror;
    } arrowRotation[] = {{0, {1, 1, 1}}, {0, {-1, 1, 1}}, {90, {1, beside, 1}}, {-90, {-1, beside, 1}}, {180, {1, 1, 1}}, {0, {1, -1, 1}}};
    const auto& turned = arrowRotation[static_cast<size_t>(direction)];
    arrow->SetLocalAngle(turned.angle);
    arrow->SetLocalScale(turned.mirror);
}

// ---- contents

SimpleFlexibleRewardsTooltip& SimpleFlexibleRewardsTooltip::Init(App& app, const std::vector<Reward>& rewards, const std::string& title,
                                                                 float autoHideSeconds) {
    for (auto& reward : rewards)
        Templates::Create<SimpleRewardItem>("SimpleRewardItemForTooltips", Templates::Under(*itemContainer)).Init(app, reward);
    titleTxt->SetText(title);
    titleTxt->object->SetActive(!title.empty());
    LayoutUtils::ForceRebuildLayoutImmediateReverse(*titleTxt->transform);
    CloseAfter(autoHideSeconds);
    Initialized();
    return *this;
}
SimpleFlexibleRewardsTooltip& SimpleFlexibleRewardsTooltip::SetLayout(Constraint constraint, int constraintCount) {
    auto& layout = itemContainer->object->Need<GridLayoutGroupTailCentering>();
    layout.constraint = constraint;
    if (constraintCount > 0) layout.SetConstraintCount(constraintCount);
    return *this;
}

SimpleFlexibleTextTooltip& SimpleFlexibleTextTooltip::Init(const std::string& mainText, float autoHideSeconds) {
    mainTxt->SetText(mainText);
    CloseAfter(autoHideSeconds);
    Initialized();
    return *this;
}
SimpleFlexibleTextTooltip& SimpleFlexibleTextTooltip::Init(const Observable<std::string>& mainText, float autoHideSeconds) {
    mainText.Subscribe(this, [this](const std::string& now) { mainTxt->SetText(now); });
    return Init(mainText.Get(), autoHideSeconds);
}

void ShowBubble(const RectTransform& source, TooltipArrowDirection arrow, const TextId0& text, float seconds) {
    if (auto* bubble = FlexibleTooltipWrapper::CreateIfNotShownAndCloseOthers<SimpleFlexibleTextTooltip>(source, {arrow}))
        bubble->Init(text.GetText(), seconds).ShowTooltip();
}

RectTransform& TooltipPositioner::GetAnchor(ArrowSide direction) const {
    const Ref<RectTransform>* anchors[] = {&downLeft, &downPos, &leftPos, &rightPos, &upLeft, &upPos};
    const auto number = static_cast<size_t>(direction);
    if (number >= std::size(anchors)) throw OutOfRangeError(fmt::format("TooltipPositioner has no anchor for direction {}", number));
    return **anchors[number];
}
