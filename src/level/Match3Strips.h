#pragma once
#include "level/Match3MainUI.h"

// Strips that slide over the board when a level begins or ends, and while a trick is being aimed.

// Shows the goals of the level for a moment; then they fly to their places in the cards beside the board.
class Match3_StripUI : public UiBase {
public:
    static constexpr UseTemplate useTemplate{"Prefabs/UI/PREF_UI_Match3_StripUI"};
    Ref<Btn> background; // a tap closes the strip earlier
    Ref<Image> veil;
    Ref<TasksPanel> tasksPanel;
    Ref<RectTransform> popup;
    float delayHide = 0.5f, delayHideStripe = 0.2f, durationShow = 1, durationHide = 0.7f; // seconds
    float taskFlyDuration = 0.75f, taskFlyScaleFactor = 1.15f, durationBetweenTasks = 0.15f;
    FIELDS(background, veil, tasksPanel, popup, delayHide, delayHideStripe, durationShow, durationHide, taskFlyDuration, taskFlyScaleFactor,
           durationBetweenTasks)

    void Initialize(const GameCore& core, Match3MainUI& mainUi);
    void TweenShow(std::function<void()> onClosed);

private:
    void Pause();
    void HideStrip();
    Ref<Match3MainUI> mainUi;
    std::function<void()> whenClosed;
    bool isPaused = false, isHurried = false;
};

// Shows "Level complete" after a win.
class Match3_LevelsCompleteUI : public UiBase {
public:
    static constexpr UseTemplate useTemplate{"Prefabs/UI/PREF_UI_Match3_LevelsCompleteUI"};
    Ref<Btn> background; // a tap closes the strip earlier
    Ref<Image> veil;
    Ref<RectTransform> popup;
    float delayHide = 2, durationShow = 1, durationHide = 0.65f; // seconds
    FIELDS(background, veil, popup, delayHide, durationShow, durationHide)

    void Initialize(LevelHardnessType hardness, std::function<void()> onClosed);

private:
    void HideBanner(float seconds);
    std::function<void()> whenClosed;
    bool isHiding = false;
};

// Explains how to use the chosen trick. It slides in beside the board, or above it in a tall window.
class Match3TrickUsageHintUI : public UiBase {
public:
    static constexpr UseTemplate useTemplate{"Prefabs/UI/PREF_UI_Match3TrickUsageHintUI"};
    Ref<RectTransform> beside, above; // only one of them is shown
    std::vector<Ref<Image>> images;   // one in `beside` and one in `above`
    std::vector<Ref<Label>> titles, descriptions;
    FIELDS(beside, above, ("image", images), ("title", titles), ("description", descriptions))

    void ShowTrickHint(TrickId id, Match3MainUI& newMainUi);
    void HideHint();
    RectTransform& Panel() const { return above->object->IsActive() ? *above : *beside; }

private:
    void Arrange(float seconds);
    Vec2 Place() const;
    Vec2 Outside() const;
    Ref<Match3MainUI> mainUi; // null when the hint is closed
};
