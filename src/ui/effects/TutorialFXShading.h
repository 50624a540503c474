#pragma once
#include "engine/draw/Camera.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Pointer.h"
#include "ui/screens/Templates.h"
#include "ui/tasks/UITask.h"

// A shade with one bright spot, whose rim is soft.
class TutorialFXShadingOverlay : public Drawable {
public:
    float xPos = 0.5f, yPos = 0.5f;                                // the spot's middle, as a fraction of the shade's width and height
    float xScale = 1, yScale = 1;                                  // 2 makes the spot half as wide, or half as high
    float radius = 0.1f, fading = 0.1f;                            // the spot's radius; the width of the rim around it
    Color baseColor{0, 0, 0, 0.75f}, transparentColor{0, 0, 0, 0}; // the colours of the shade and of the spot
    FIELDS_ON(Drawable, xPos, yPos, xScale, yScale, radius, fading, baseColor, transparentColor)
    void Draw(Painter& painter) override;
};

// Arrows on the four sides of an object. Only one of them is shown at a time.
class TutorialFXPointers : public Component {
public:
    enum class Side { none, left, top, right, bottom };
    Optional<SceneObject> left, top, right, bottom;
    FIELDS(left, top, right, bottom)
    void SetSide(Side side);
};

// Darkens a screen except for one element, which is on the screen or in the world behind it. Can show an arrow beside the
// element. Only a tap on the element counts. The shade is created as a child of the screen or popup that it covers, and is
// destroyed together with its parent.
//
//     auto& shading = Templates::Create<TutorialFXShading>(Templates::Under(*transform));
//     tasks.Enqueue(shading.ShowHighlightTask({.highlighted = *chest->transform, .onClickHandler = [this] { OpenChest(); }}));
class TutorialFXShading : public Component, public PointerClickHandler {
public:
    static constexpr UseTemplate useTemplate{"TutorialFXShading"}; // hidden until something is highlighted
    using Side = TutorialFXPointers::Side;
    struct Highlight {
        Ref<const Transform> highlighted; // something on a canvas, or in the world with a BoxCollider
        bool useAnimation = true;
        Ref<const Transform> clickArea = {}; // takes the tap instead of `highlighted`
        std::function<void()> onClickHandler = {};
        Side tutorialPointerSide = Side::none; // the side of the element on which the arrow is shown
    };
    Optional<TutorialFXPointers> pointers;
    Color baseColor{0, 0, 0, 0.75f}, transparentColor{0, 0, 0, 0};
    FIELDS(pointers, baseColor, transparentColor)

    UITaskRef ShowHighlightTask(Highlight highlight); // runs until the element is tapped or destroyed
    void ShowHighlight(Highlight highlight);          // replaces the current highlight
    void HideHighlight();                             // has the same effect as a tap on the element

    void OnPointerClick(PointerEvent& event) override;
    void OnLateUpdate() override; // the spot follows its element
    void OnDestroyed() override;

private:
    void Fit();
    Tween FadeTo(float newLit);
    void SetLit(float newLit);
    void End();
    std::optional<Highlight> current; // empty while the shade fades out after a tap
    std::function<void()> tellTapped, finishTask;
    float lit = 0; // 0: nothing is dark; 1: everything except the element is dark
};

// The place on the screen of an object that is on a canvas, or in the world with a BoxCollider.
Rect PlaceOnScreen(const Transform& thing);
