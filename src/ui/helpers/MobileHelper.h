#pragma once
#include "engine/Device.h"
#include "engine/Listeners.h"
#include "engine/scene/SceneObject.h"

// Notifies listeners when a phone is turned. It isn't needed to fit a popup into the window: for that, a popup overrides
// ArrangeParts, or its template contains a WhenUpright component.
//
//     MobileHelper::Instance().onOrientationChanged.Add(this, [this](auto held) { … });
class MobileHelper : public Component {
public:
    Listeners<Device::Orientation> onOrientationChanged;
    static MobileHelper& Instance(); // created on first use; not destroyed when scenes change
    Device::Orientation CurrentOrientation() const { return current; }
    void OnCreated() override;
    void OnUpdate() override;

private:
    static inline Ref<MobileHelper> instance;
    Device::Orientation current = Device::Orientation::Undefined;
};
