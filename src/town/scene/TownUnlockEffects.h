#pragma once
#include "engine/motion/Particles.h"
#include "ui/screens/Templates.h"

// The effects for a house that is completed or a region that opens: light, sparks, dust and confetti, played once.
// The template `better` is a smaller version, for example for a single restoration step.
class TownUnlockEffects : public Component {
public:
    static constexpr UseTemplate useTemplate{"TownUnlockEffects", {"TownUnlockEffects_Better"}};
    static constexpr auto better = useTemplate.optionalPaths[0];
    Ref<Particles> glow, particles, dust; // behind the house, in front of it, and at its base
    FIELDS(glow, particles, dust)

    float Duration() const;
    void PlayAndDestroy(Vec3 position);
    void AnimateDisenchantRegion(Vec2 position);
    void AnimateRestoreBuilding(Vec3 position, float heightAboveGround);
};
