#pragma once
#include "engine/motion/Animator.h"
#include "ui/widgets/Btn.h"

// Something chosen for the room, as it stands there. A tap on it means: let me choose again.
class DecorVariant : public Component, public PointerClickHandler {
public:
    static constexpr float selectAnimDuration = 0.2f;
    bool isSurface = false;                             // a wall, a floor: one large box, however often its picture stands there
    FIELDS(isSurface)
    Listeners<> onClick;
    void OnPointerClick(PointerEvent& event) override;
    Rect ScreenRect() const;                            // where it is seen now
    bool IsSeenAt(Vec2 screenPoint) const;
    void PlaySelectAnim(bool scaleAnim);
    void PlaySelectScaleAnim();
    void PlaySelectColorAnim();

private:
    Tween select;
};

// A variant's button in the chooser.
class DecorVariantIcon : public Component {
public:
    static constexpr UseTemplate useTemplate{"Decor/DecorVariantIcon"};
    Ref<Image> icon;
    Ref<Btn> button;
    Ref<SceneObject> chosen;                            // marks the one that stands in the room
    FIELDS(icon, button, chosen)
    Listeners<> onClicked;
    static constexpr float surfaceScale = 1.1f;        // so large it fills its frame
    void Init(const SpriteRef& iconSprite, bool isSurface);
};

// Plays "run" anew, in the frame in which it was asked for.
struct DecorAnim {
    Optional<Animator> animator;
    FIELDS(animator)
    void PlayRunAnim();
    void ApplyPendingRun();                             // late in every frame

private:
    bool runOnUpdate = false;
};
