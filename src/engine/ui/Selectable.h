#pragma once
#include "engine/Listeners.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/Image.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Pointer.h"

// Something to press: it shows whether it is at rest, under the pointer, pressed, chosen or switched off.
class Selectable : public Component,
                   public PointerDownHandler,
                   public PointerUpHandler,
                   public PointerEnterHandler,
                   public PointerExitHandler,
                   public SelectHandler {
public:
    enum class State { normal, highlighted, pressed, selected, disabled };
    bool interactable = true;
    Optional<Image> target;                     // what changes its look; else the image on this object
    float pressedScale = 0.94f;                 // gives way under the finger; 1: it stays as it is
    // A look of its own for a state; empty: that of "normal".
    struct Looks {
        SpriteRef highlighted, pressed, selected, disabled;
        FIELDS(highlighted, pressed, selected, disabled)
    } looks;
    bool greyWhenDisabled = true;

    void SetInteractable(bool value);
    bool IsInteractable() const;                // and no canvas group above says no
    State CurrentState() const { return state; }
    Image* TargetImage() const;
    void SetSprite(SpriteRef normal);           // its look at rest

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnPointerEnter(PointerEvent& event) override;
    void OnPointerExit(PointerEvent& event) override;
    void OnSelect(bool isSelected) override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnUpdate() override;                   // groups above may have changed
    FIELDS(interactable, target, pressedScale, looks, greyWhenDisabled)

protected:
    void Show();                                // the look of the state that it is in now

private:
    State state = State::normal;
    bool isOver = false, isPressed = false, isSelected = false;
    SpriteRef normal;
    bool knowsNormal = false;
    float restScale = 1;
    Tween press;
};

// A button: tap it, or press Enter while it is selected.
class Button : public Selectable, public PointerClickHandler, public SubmitHandler {
public:
    Listeners<> onClick, onPointerDown;         // the second as soon as the finger comes down
    void Press();                               // as a tap does, if it is active and interactable
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;
    void OnSubmit() override { Press(); }
};
