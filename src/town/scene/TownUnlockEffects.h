#pragma once
#include "engine/motion/Particles.h"
#include "ui/screens/Templates.h"

// The great moment of a house that becomes whole, or of a region that opens: light, sparks, dust and confetti, once. A step of many
// has a small one.
class TownUnlockEffects : public Component {
public:
    static constexpr UseTemplate useTemplate{"TownUnlockEffects", {"TownUnlockEffects_Better"}};
    static constexpr auto better = useTemplate.optionalPaths[0];
    Ref<Particles> glow, particles, dust;               // behind the house, before it, and at its foot
    FIELDS(glow, particles, dust)

    float Duration() const;
    void PlayAndDestroy(Vec3 position);
    void AnimateDisenchantRegion(Vec2 position);
    void AnimateRestoreBuilding(Vec3 position, float heightAboveGround);
};
