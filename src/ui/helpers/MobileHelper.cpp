#include "ui/helpers/MobileHelper.h"

MobileHelper& MobileHelper::Instance() {
    if (!instance) SceneObject::New("MobileHelper").Add<MobileHelper>();
    return *instance;
}
void MobileHelper::OnCreated() {
    if (instance) return object->Destroy();
    instance = this;
    object->KeepAcrossScenes();
}
void MobileHelper::OnUpdate() {
    if (instance.get() != this || current == Device::orientation) return;
    current = Device::orientation;
    onOrientationChanged(current);
}
