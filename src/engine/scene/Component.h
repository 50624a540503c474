#pragma once
#include "engine/Fields.h"
#include "engine/Ref.h"
#include "engine/Task.h"

class SceneObject;
class Transform;
struct ComponentType;

// What a scene object can do. A new kind is a class with the hooks that it needs:
//
//     struct Spinner : Component {
//         float speed = 90;                       // degrees a second; templates may set it
//         Ref<Image> star;                        // the "star" below this object, found when the template is read
//         FIELDS(speed, star)
//         void OnUpdate() override { transform->Turn(speed * Clock::FrameTime()); }
//     };
//
// and one word in its folder's list of component types (see ComponentTypes.h).
//
// Hooks run in this order: created → enabled → started → update, late update, gui in each frame → disabled → destroyed.
// "Created" runs once, inside the call that copied or added it, or when a hidden object is shown for the first time.
// An error in a hook ends that call, is logged with the object's path, and the frame goes on.
// Tasks, timers, tweens and subscriptions are started on a component (it is an Owner) and end with it.
class Component : public Owner {
public:
    ~Component() override;
    virtual void OnCreated() {}
    virtual void OnEnabled() {}
    virtual void OnStarted() {}                     // before the first update after it was created
    virtual void OnFixedUpdate() { wants.fixedUpdate = false; }     // every 0.03 s of game time
    virtual void OnUpdate() { wants.update = false; }
    virtual void OnLateUpdate() { wants.lateUpdate = false; }
    virtual void OnGui() { wants.gui = false; }     // for developers: controls over the game (overlay/Gui.h)
    virtual void OnDisabled() {}
    virtual void OnDestroyed() {}
    virtual void OnFieldsChanged() {}               // a template, a clip or the overlay wrote its fields directly

    SceneObject* object = nullptr;                  // never null once it was added to an object
    Transform* transform = nullptr;

    bool IsEnabled() const { return enabled; }      // its own switch
    void SetEnabled(bool value);
    bool IsActiveAndEnabled() const;                // its own switch and that of all objects above
    const std::string& Name() const;                // the object's name
    std::string Describe() const override;          // "BankPopup in Town/Popups/BankPopup", for logs and messages
    const ComponentType& Type() const { return *type; }

private:
    friend class SceneObject;
    friend class World;
    friend struct CopyScope;
    const ComponentType* type = nullptr;
    Component* twin = nullptr;                      // what it becomes, while a subtree is copied
    bool enabled = true;
    bool wasCreated = false, isOn = false, wasStarted = false;      // isOn: between "enabled" and "disabled"
    size_t turn = 0;                                // its place among all that are on
    struct {
        bool fixedUpdate = true, update = true, lateUpdate = true, gui = true;
    } wants;    // what it never overrode costs nothing
};
