#pragma once
#include "engine/Observable.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "player/rewards/Rewards.h"
#include "ui/tooltips/WrappedTooltip.h"
#include "ui/widgets/Layouts.h"

struct App;
class TextId0;

// The side of the bubble that carries the arrow.
enum class TooltipArrowDirection { TopLeft, TopRight, Left, Right, BottomLeft, BottomRight };
ENUM_NAMES(TooltipArrowDirection, TopLeft, TopRight, Left, Right, BottomLeft, BottomRight)

struct FlexibleTooltipData {
    TooltipArrowDirection arrowDirection{};
    bool showArrow = true;
};

class WrappedFlexibleTooltip;

// Covers the screen behind a speech bubble, and closes the bubble at the next tap or when the popup that it belongs to disappears.
//
//     using Box = SimpleFlexibleRewardsTooltip;
//     if (auto* tooltip = FlexibleTooltipWrapper::CreateIfNotShownAndCloseOthers<Box>(*chest, {TooltipArrowDirection::Right}))
//         tooltip->Init(app, rewards, "", 150).SetLayout(Box::Constraint::FixedColumnCount, 4).ShowTooltip();
class FlexibleTooltipWrapper : public Component {
public:
    static constexpr UseTemplate useTemplate{"FlexibleTooltipWrapper"};
    Ref<RectTransform> popupContainer;
    Ref<CanvasGroup> selfGroup;
    FIELDS(popupContainer, selfGroup)
    Ref<WrappedFlexibleTooltip> tooltip;
    Ref<const RectTransform> sourceRectTransform; // the object that the bubble points at
    Ref<const BasePopup> host;                    // the popup that contains the source; null if the source is on the screen itself
    FlexibleTooltipData data;
    void OnCreated() override;
    void OnUpdate() override;

    template<class T> static T& Create(const RectTransform& tooltipSource, FlexibleTooltipData data) {
        return Templates::Create<T>(AnchoredTo(tooltipSource, data));
    }
    // Closes all tooltips of this type. Returns null if one of them was shown for this source, because then the tap was meant to
    // close it.
    template<class T> static T* CreateIfNotShownAndCloseOthers(const RectTransform& tooltipSource, FlexibleTooltipData data) {
        bool wasHere = WasClosedByThisTap(tooltipSource);
        for (T* closed : CloseAllTooltips<T>()) wasHere |= closed->Source() == &tooltipSource;
        return wasHere ? nullptr : &Create<T>(tooltipSource, data);
    }
    template<class T> static std::vector<T*> CloseAllTooltips() {
        auto shown = World::FindAll<T>();
        for (T* tooltip : shown) tooltip->HideAndClose();
        return shown;
    }
    template<class T> static void CloseAll() { CloseAllTooltips<T>(); }

private:
    static Templates::Instantiate AnchoredTo(const RectTransform& source, FlexibleTooltipData data);
    // The tap that closes a bubble is passed on to its source, which must not open the bubble again.
    static bool WasClosedByThisTap(const RectTransform& source);
    static inline Ref<const RectTransform> closedSource;
    static inline int64_t closedInFrame = -1;
};

// A speech bubble that points at an object, its source. It appears and disappears without an animation, but with a sound.
class WrappedFlexibleTooltip : public TooltipInWrapper {
public:
    static constexpr float sideArrowOffset = 3, topArrowOffset = 7; // how far the arrow sticks out
    Ref<RectTransform> rect, arrow, body; // the whole tooltip; its arrow, pointing up; the bubble, as large as its content
    FIELDS(rect, arrow, body)

    void ShowTooltip(); // places the bubble now; it only moves if the window changes, not with its source
    void OnLateUpdate() override;
    const RectTransform* Source() const { return wrapper ? Wrapper().sourceRectTransform.get() : nullptr; }
    TooltipArrowDirection CurrentDirection() const { return currentDirection; }

    void SetWrapper(FlexibleTooltipWrapper& newWrapper);

protected:
    void CloseAfter(float seconds) {
        Invoke(seconds, [this] { AutoHide(); });
    }

private:
    FlexibleTooltipWrapper& Wrapper() const { return static_cast<FlexibleTooltipWrapper&>(*wrapper); }
    void Place();
    void UpdateTooltipPosition();
    void CalculateArrowPosition();
    void SetArrowRotation(TooltipArrowDirection direction);
    TooltipArrowDirection currentDirection{};
    Vec2 placedOn; // the screen's size when the bubble was placed
};

class SimpleFlexibleRewardsTooltip : public WrappedFlexibleTooltip {
public:
    static constexpr UseTemplate useTemplate{"SimpleFlexibleTextRewardTooltip"};
    using Constraint = GridLayoutGroupTailCentering::Constraint;
    Ref<RectTransform> itemContainer;
    Ref<Label> titleTxt;
    FIELDS_ON(WrappedFlexibleTooltip, itemContainer, titleTxt)
    SimpleFlexibleRewardsTooltip& Init(App& app, const std::vector<Reward>& rewards, const std::string& title, float autoHideSeconds);
    SimpleFlexibleRewardsTooltip& SetLayout(Constraint constraint, int constraintCount);
};

class SimpleFlexibleTextTooltip : public WrappedFlexibleTooltip {
public:
    static constexpr UseTemplate useTemplate{"SimpleFlexibleTextTooltip"};
    Ref<Label> mainTxt;
    FIELDS_ON(WrappedFlexibleTooltip, mainTxt)
    SimpleFlexibleTextTooltip& Init(const std::string& mainText, float autoHideSeconds);
    SimpleFlexibleTextTooltip& Init(const Observable<std::string>& mainText, float autoHideSeconds);
};

// Shows a text in a bubble. The bubble closes after `seconds`, or at the next tap.
void ShowBubble(const RectTransform& source, TooltipArrowDirection arrow, const TextId0& text, float seconds = 10);

// Points around an object, one for each direction that a bubble's arrow can have.
class TooltipPositioner : public Component {
public:
    Ref<RectTransform> upPos, downPos, rightPos, leftPos, downLeft, upLeft;
    FIELDS(upPos, downPos, rightPos, leftPos, downLeft, upLeft)
    RectTransform& GetAnchor(TooltipArrowDirection direction) const;
};
