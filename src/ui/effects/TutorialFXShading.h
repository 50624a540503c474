#pragma once
#include "engine/draw/Camera.h"
#include "engine/motion/Tween.h"
#include "ui/screens/Templates.h"
#include "ui/tasks/UITask.h"

// A shade with one light in it, whose rim is soft.
class TutorialFXShadingOverlay : public Drawable {
public:
    float xPos = 0.5f, yPos = 0.5f;                     // the light's middle, in parts of the shade's width and height
    float xScale = 1, yScale = 1;                       // 2: half as wide, or high
    float radius = 0.1f, fading = 0.1f;                 // of the light, and of its rim around it
    Color baseColor{0, 0, 0, 0.75f}, transparentColor{0, 0, 0, 0};          // of the shade; in the light
    FIELDS_ON(Drawable, xPos, yPos, xScale, yScale, radius, fading, baseColor, transparentColor)
    void Draw(Painter& painter) override;
};

// Arrows for the four sides of something; one is shown at a time.
class TutorialFXPointers : public Component {
public:
    enum class Side { none, left, top, right, bottom };
    Optional<SceneObject> left, top, right, bottom;
    FIELDS(left, top, right, bottom)
    void SetSide(Side side);
};

// Darkens any screen but for one thing on it, or in the world behind it, with an arrow. A tap there is the only one that counts.
// It lies over the screen or the popup that it is made under, and goes with it.
//
//     auto& shading = Templates::Create<TutorialFXShading>(Templates::Under(*transform));
//     tasks.Enqueue(shading.ShowHighlightTask({.highlighted = *chest->transform, .onClickHandler = [this] { OpenChest(); }}));
class TutorialFXShading : public Component, public PointerClickHandler {
public:
    static constexpr UseTemplate useTemplate{"TutorialFXShading"};         // hidden until something is lit
    using Side = TutorialFXPointers::Side;
    struct Highlight {
        Ref<const Transform> highlighted;               // something on a canvas, or in the world with a BoxCollider
        bool useAnimation = true;
        Ref<const Transform> clickArea = {};            // takes the tap instead of it
        std::function<void()> onClickHandler = {};
        Side tutorialPointerSide = Side::none;          // where the arrow stands
    };
    Optional<TutorialFXPointers> pointers;
    Color baseColor{0, 0, 0, 0.75f}, transparentColor{0, 0, 0, 0};
    FIELDS(pointers, baseColor, transparentColor)

    UITaskRef ShowHighlightTask(Highlight highlight);   // runs until it has been tapped, or is gone
    void ShowHighlight(Highlight highlight);            // in place of the one that is shown
    void HideHighlight();                               // as a tap does

    void OnPointerClick(PointerEvent& event) override;
    void OnLateUpdate() override;                       // the light follows its thing
    void OnDestroyed() override;

private:
    void Fit();
    Tween FadeTo(float newLit);
    void SetLit(float newLit);
    void End();
    std::optional<Highlight> current;                   // none any more while the light goes out after a tap
    std::function<void()> tellTapped, finishTask;
    float lit = 0;                                      // 0: the light is as wide as the screen, 1: as wide as what it is for
};

// Where something is seen: it stands on a canvas, or in the world with a BoxCollider.
Rect PlaceOnScreen(const Transform& thing);
