#pragma once
#include "engine/Device.h"
#include "engine/Listeners.h"
#include "engine/scene/SceneObject.h"

// Notifies listeners when a phone is turned. Code that only has to fit the window doesn't need this: popups have ArrangeParts,
// templates WhenUpright.
//
//     MobileHelper::Instance().onOrientationChanged.Add(this, [this](auto held) { … });
class MobileHelper : public Component {
public:
    Listeners<Device::Orientation> onOrientationChanged;
    static MobileHelper& Instance();                    // created on first use; not destroyed when scenes change
    Device::Orientation CurrentOrientation() const { return current; }
    void OnCreated() override;
    void OnUpdate() override;

private:
    static inline Ref<MobileHelper> instance;
    Device::Orientation current = Device::Orientation::Undefined;
};
