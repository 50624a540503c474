#pragma once
#include "engine/motion/Animator.h"
#include "engine/motion/Tween.h"
#include "ui/nls/LocalizedText.h"
#include "ui/screens/UiBase.h"
#include "ui/widgets/Btn.h"

// Covers the screen while scenes change. Before a level, it shows how to make one of the bonus pieces and what the piece does.
class CurtainUI : public UiBase {
public:
    static constexpr UseTemplate useTemplate{"Prefabs/UI/PREF_UI_CurtainUI"};
    Ref<Animator> screenLoadingAnimator;
    Ref<Label> loadingText;
    Ref<Transform> bottomTextLocator;      // the text's place while a card of `bonuses` is shown
    std::vector<Ref<SceneObject>> bonuses; // cards that explain the bonus pieces; only one is shown
    Ref<CanvasGroup> verticalGroup;
    Ref<SceneObject> boat; // sails past if no card is shown
    FIELDS(screenLoadingAnimator, loadingText, bottomTextLocator, bonuses, verticalGroup, boat)

    void Initialize(std::optional<int> withHintsForLevel);
    void SetBonusSprite(int levelNum);
    void FadeOut(); // the caller must close the curtain afterwards
};

// Fades the whole screen to black between the start screen and the town, and back when the caller asks for that.
class BlackScreen : public UiBase {
public:
    float inDuration = 0.5f, outDuration = 0.5f; // seconds
    FIELDS(inDuration, outDuration)

    using Action = std::function<void()>;
    // Calls startFadeOutFn as soon as the screen is black, with a function that makes the black disappear.
    void FadeOut(std::function<void(Action fadeOut)> startFadeOutFn);
    void CloseUI() override; // completes fades that are still running first

protected:
    void OnShow() override;

private:
    Tween FadeTo(float opacity, float duration, const char* logged);
    Tween fadeInTween, fadeOutTween;
};

// Stops the game's time until the player taps.
class GamePauseScreen : public Component {
public:
    static constexpr UseTemplate useTemplate{"GamePauseScreen"};
    Ref<Label> pauseTxt, continueTxt;
    Ref<Btn> selfBtn;
    FIELDS(pauseTxt, continueTxt, selfBtn)

    static void CreateAndShow(); // does nothing if a pause screen is open already
    void Init();
    void OnDestroyed() override;
};
