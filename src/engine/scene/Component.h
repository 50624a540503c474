#pragma once
#include "engine/Fields.h"
#include "engine/Ref.h"
#include "engine/Task.h"

class RectTransform;
class SceneObject;
class Transform;
struct ComponentType;

// A behaviour of a scene object. To add a type of component, write a class with the hooks that it needs:
//
//     struct Spinner : Component {
//         float speed = 90;                       // degrees a second; templates may set it
//         Ref<Image> star;                        // the Image of the object "star" below this one, found when the template is read
//         FIELDS(speed, star)
//         void OnUpdate() override { transform->Turn(speed * Clock::FrameTime()); }
//     };
//
// and add it to its folder's list of component types (see ComponentTypes.h).
//
// Hooks run in this order: created → enabled → started → update, late update, gui in each frame → disabled → destroyed.
// "Created" runs once: in the call that copies or adds the component, or, if its object is hidden then, when it is first shown.
// An exception in a hook ends only that call: it is logged with the object's path, and the frame continues.
// Tasks, timers, tweens and subscriptions are started on a component (it is an Owner) and end with it.
class Component : public Owner {
public:
    ~Component() override;
    virtual void OnCreated() {}
    virtual void OnEnabled() {}
    virtual void OnStarted() {}                                 // called once, before the component's first update
    virtual void OnFixedUpdate() { wants.fixedUpdate = false; } // called every 0.03 s of game time, perhaps before OnStarted
    virtual void OnUpdate() { wants.update = false; }
    virtual void OnLateUpdate() { wants.lateUpdate = false; }
    virtual void OnGui() { wants.gui = false; } // draws developers' controls over the game (overlay/Gui.h)
    virtual void OnDisabled() {}
    virtual void OnDestroyed() {}
    virtual void OnFieldsChanged() {} // called after a template, an animation or the overlay has set the fields

    SceneObject* object = nullptr; // the object that contains this component; null only before it is added
    Transform* transform = nullptr;
    RectTransform& GetRectTransform() const; // `transform` of an object on a canvas; throws for other objects

    bool IsEnabled() const { return enabled; } // the component's own setting, even if its object is hidden
    void SetEnabled(bool value);
    bool IsActiveAndEnabled() const;       // true if it is enabled, and its object and all parents are active
    const std::string& Name() const;       // name of the component's object
    std::string Describe() const override; // "BankPopup in Town/Popups/BankPopup", for logs and messages
    const ComponentType& Type() const { return *type; }

private:
    friend class SceneObject;
    friend class World;
    friend struct CopyScope;
    const ComponentType* type = nullptr;
    Component* twin = nullptr; // the copy of this component, while a subtree is being copied
    bool enabled = true;
    bool wasCreated = false, isOn = false, wasStarted = false; // isOn: OnEnabled was called, and OnDisabled wasn't yet
    size_t turn = 0;                                           // index in the world's list of all components that are on
    struct {
        bool fixedUpdate = true, update = true, lateUpdate = true, gui = true;
    } wants; // each default hook above clears its flag and is then never called again
};
