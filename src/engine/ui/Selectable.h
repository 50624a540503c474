#pragma once
#include "engine/Listeners.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/Image.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Pointer.h"

// A control that can be pressed. It shows its state: normal, under the pointer, pressed, selected or disabled.
class Selectable : public Component,
                   public PointerDownHandler,
                   public PointerUpHandler,
                   public PointerEnterHandler,
                   public PointerExitHandler,
                   public SelectHandler {
public:
    enum class State { normal, highlighted, pressed, selected, disabled };
    bool interactable = true;
    Optional<Image> target;     // the image that shows the state; default: the one on this object
    float pressedScale = 0.94f; // scale while it is pressed; 1: it doesn't change
    // Sprites for the other states; empty: the normal one.
    struct Looks {
        SpriteRef highlighted, pressed, selected, disabled;
        FIELDS(highlighted, pressed, selected, disabled)
    } looks;
    bool greyWhenDisabled = true;

    void SetInteractable(bool value);
    bool IsInteractable() const; // also false when a CanvasGroup above disables it
    State CurrentState() const { return state; }
    Image* TargetImage() const;
    void SetSprite(SpriteRef normal); // the sprite of the normal state

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnPointerEnter(PointerEvent& event) override;
    void OnPointerExit(PointerEvent& event) override;
    void OnSelect(bool isSelected) override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnUpdate() override; // checks whether a CanvasGroup above has disabled or enabled this control
    FIELDS(interactable, target, pressedScale, looks, greyWhenDisabled)

protected:
    void Show(); // updates the state and shows it

private:
    State FindState() const;
    void AnimatePress();
    State state = State::normal;
    bool isOver = false, isPressed = false, isSelected = false;
    SpriteRef normal;
    bool knowsNormal = false;
    float restScale = 1, lastScale = 1; // its scale when it isn't pressed, and in the previous frame
    bool isShrunk = false;              // whether the last press has changed its scale
    Tween press;
};

// A button: tap it, or press Enter while it is selected.
class Button : public Selectable, public PointerClickHandler, public SubmitHandler {
public:
    // Set it if the button costs coins or money, plays an ad, or gives up progress. Then it ignores swipes, the second tap of a double
    // tap, and taps that were probably meant for what it has just covered: those in the first 0.4 s, and for two seconds those that
    // follow another touch quickly.
    bool isCostly = false;
    Listeners<> onClick, onPointerDown; // onPointerDown: as soon as the finger touches it
    void Press();                       // does the same as a tap, if the button is active and interactable
    bool IsTooEarly() const;            // whether a costly button would ignore a tap now
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;
    void OnSubmit() override { Press(); }
    void OnEnabled() override;
    void OnUpdate() override;

private:
    bool IsByMistake(float quietBefore) const; // quietBefore: seconds since the last touch
    float shownFor = 0, pressedAt = -1;        // of a costly button: seconds since it has appeared, and their number at its last tap
};
