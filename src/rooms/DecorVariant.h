#pragma once
#include "engine/motion/Animator.h"
#include "ui/screens/Templates.h"
#include "ui/widgets/Btn.h"

// A variant of a decoration, as it is shown in the room. After a tap on it, the player can choose another variant.
class DecorVariant : public Component, public PointerClickHandler {
public:
    static constexpr float selectAnimDuration = 0.2f;
    bool isSurface = false; // a pattern, such as a wall or a floor; the picture of its button fills the frame
    bool hasPanes = false;  // a window: taps on its panes choose it, too, although the sea is visible there
    FIELDS(isSurface, hasPanes)
    Listeners<> onClick;
    void OnPointerClick(PointerEvent& event) override;
    Rect ScreenRect() const; // where the variant's box collider is on the screen now
    bool IsSeenAt(Vec2 screenPoint) const;
    void PlaySelectAnim(bool scaleAnim);
    void PlaySelectScaleAnim();
    void PlaySelectColorAnim();

private:
    Tween select;
};

// The button with which the player chooses a variant.
class DecorVariantIcon : public Component {
public:
    static constexpr UseTemplate useTemplate{"Decor/DecorVariantIcon"};
    Ref<Image> icon;
    Ref<Btn> button;
    Ref<SceneObject> chosen; // marks the variant shown in the room
    FIELDS(icon, button, chosen)
    Listeners<> onClicked;
    static constexpr float surfaceScale = 1.1f; // enlarges the picture of a surface, so that it fills the frame
    void Init(const SpriteRef& iconSprite, bool isSurface);
};

// Plays the animation "run" from its start, in the same frame in which PlayRunAnim is called.
struct DecorAnim {
    Optional<Animator> animator;
    FIELDS(animator)
    void PlayRunAnim();
    void ApplyPendingRun(); // starts what PlayRunAnim has requested; call it late in every frame

private:
    bool runOnUpdate = false;
};
