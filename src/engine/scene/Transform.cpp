#include "engine/scene/Transform.h"
#include "engine/scene/World.h"

void Transform::SetLocalPosition(Vec3 value) {
    position.z = value.z;
    SetLocalOffset(value);
    PlaceChanged();
}
void Transform::SetLocalAngle(float degrees) {
    angle = degrees;
    PlaceChanged();
}
void Transform::SetLocalScale(Vec3 value) {
    scale = value;
    PlaceChanged();
}

Vec3 Transform::Position() const { return {Vec2{ToWorld().x, ToWorld().y}, WorldZ()}; }
void Transform::SetPosition(Vec3 value) {
    if (!parent) return SetLocalPosition(value);
    SetLocalPosition({parent->LocalPoint(value), value.z - parent->WorldZ()});
}
float Transform::Angle() const { return parent ? parent->Angle() + angle : angle; }
float Transform::WorldZ() const { return parent ? parent->WorldZ() + position.z : position.z; }

const Matrix& Transform::ToWorld() const {
    if (!worldIsCurrent) {
        world = Matrix::Of(LocalOffset(), angle, scale);
        if (parent) world = parent->ToWorld() * world;
        worldIsCurrent = true;
    }
    return world;
}

void Transform::PlaceChanged() {
    if (!worldIsCurrent) return;
    worldIsCurrent = false;
    for (Transform* child : children) child->PlaceChanged();
}

std::vector<Transform*>& Transform::Siblings() const { return parent ? parent->children : World::Roots(); }

void Transform::SetParent(Transform* newParent, bool keepWorldPlace) {
    if (newParent && newParent->IsBelow(*this)) throw InvalidOperationError(object->Path() + " can't be moved below itself");
    Vec3 worldPosition = Position();
    float worldAngle = Angle();
    Vec2 worldScale = {ToWorld().Direction({1, 0}).Length(), ToWorld().Direction({0, 1}).Length()};
    bool wasShown = object->IsActiveInTree();
    std::erase(Siblings(), this);
    parent = newParent;
    Siblings().push_back(this);
    PlaceChanged();
    if (keepWorldPlace) {
        angle = parent ? worldAngle - parent->Angle() : worldAngle;
        Vec2 above = parent ? Vec2{parent->ToWorld().Direction({1, 0}).Length(), parent->ToWorld().Direction({0, 1}).Length()} : Vec2{1, 1};
        auto rescaled = [](float old, float wanted, float above) { return above == 0 ? old : std::copysign(wanted / above, old); };
        scale = {rescaled(scale.x, worldScale.x, above.x), rescaled(scale.y, worldScale.y, above.y), scale.z};
        SetPosition(worldPosition);
    }
    bool isShown = object->IsActiveInTree();
    if (wasShown && !isShown) World::Deactivate(*object);
    if (!wasShown && isShown) World::Activate({object});
}

int Transform::SiblingIndex() const {
    auto& siblings = Siblings();
    return static_cast<int>(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}
void Transform::SetSiblingIndex(int index) {
    auto& siblings = Siblings();
    std::erase(siblings, this);
    siblings.insert(siblings.begin() + std::clamp<int>(index, 0, static_cast<int>(siblings.size())), this);
}

Transform& Transform::Root() {
    Transform* top = this;
    while (top->parent) top = top->parent;
    return *top;
}
bool Transform::IsBelow(const Transform& other) const {
    for (const Transform* t = this; t; t = t->parent)
        if (t == &other) return true;
    return false;
}
