#include "town/scene/TownUnlockEffects.h"

float TownUnlockEffects::Duration() const { return std::max({glow->Duration(), particles->Duration(), dust->Duration()}); }

void TownUnlockEffects::PlayAndDestroy(Vec3 position) {
    transform->SetPosition(position);
    for (auto& system : {glow, particles, dust}) system->Play();
    object->Destroy(Duration());
}
void TownUnlockEffects::AnimateDisenchantRegion(Vec2 position) {
    transform->SetLocalScale({2, 2, 1});
    PlayAndDestroy({position, transform->WorldZ()});
}
void TownUnlockEffects::AnimateRestoreBuilding(Vec3 position, float heightAboveGround) {
    dust->transform->SetLocalPosition({0, -heightAboveGround, dust->transform->LocalPosition().z});
    PlayAndDestroy(position);
}
