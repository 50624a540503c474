#pragma once
#include "engine/Device.h"
#include "engine/Listeners.h"
#include "engine/scene/SceneObject.h"

// Tells when a phone is turned. What only has to fit the window needn't ask: popups have ArrangeParts, templates WhenUpright.
//
//     MobileHelper::Instance().onOrientationChanged.Add(this, [this](auto held) { … });
class MobileHelper : public Component {
public:
    Listeners<Device::Orientation> onOrientationChanged;
    static MobileHelper& Instance();                    // the only one; it stays when scenes change
    Device::Orientation CurrentOrientation() const { return current; }
    void OnCreated() override;
    void OnUpdate() override;

private:
    static inline Ref<MobileHelper> instance;
    Device::Orientation current = Device::Orientation::Undefined;
};
