#pragma once
#include <vector>
#include "engine/Math.h"
#include "engine/scene/Component.h"

// An object's position in the world and in the scene tree. The world is flat: z only determines the drawing order (smaller is nearer).
// A child's position, angle and scale are relative to its parent.
class Transform : public Component {
public:
    // ---- place
    Vec3 LocalPosition() const { return {LocalOffset(), position.z}; }
    float LocalAngle() const { return angle; } // degrees, counter-clockwise
    Vec3 LocalScale() const { return scale; }  // negative values mirror
    void SetLocalPosition(Vec3 value);
    void SetLocalAngle(float degrees);
    void SetLocalScale(Vec3 value);
    void SetLocalScale(float all) { SetLocalScale({all, all, all}); }
    void Turn(float degrees) { SetLocalAngle(angle + degrees); }

    Vec3 Position() const; // position of the pivot in the world
    void SetPosition(Vec3 value);
    float Angle() const;
    const Matrix& ToWorld() const; // local points → world; cached until this or a parent moves
    Vec2 WorldPoint(Vec2 local) const { return ToWorld() * local; }
    Vec2 LocalPoint(Vec2 world) const { return ToWorld().Inverse() * world; }
    float WorldZ() const;

    // ---- tree
    Transform* Parent() const { return parent; }
    void SetParent(Transform* newParent, bool keepWorldPlace = false); // this becomes the last child; null: this becomes a root
    const std::vector<Transform*>& Children() const { return children; }
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    void SetAsLastSibling() { SetSiblingIndex(1 << 30); }
    void SetAsFirstSibling() { SetSiblingIndex(0); }
    Transform& Root();
    bool IsBelow(const Transform& other) const; // also true if `other` is this object

    void OnFieldsChanged() override { PlaceChanged(); }
    FIELDS(position, angle, scale)

protected:
    friend class SceneObject;
    friend class World;
    friend struct CopyScope;
    void PlaceChanged();                                  // marks the matrices of this object and all below it as outdated
    virtual Vec2 LocalOffset() const { return position; } // the pivot's position in the parent's space
    virtual void SetLocalOffset(Vec2 value) { position = {value, position.z}; }
    std::vector<Transform*>& Siblings() const; // the list of children or roots that contains this object

    Vec3 position, scale = Vec3::One();
    float angle = 0;
    Transform* parent = nullptr;
    std::vector<Transform*> children;

private:
    mutable Matrix world;
    mutable bool worldIsCurrent = false; // if false, it is also false for all objects below
};
