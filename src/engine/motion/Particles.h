#pragma once
#include "engine/SplitMix.h"
#include "engine/draw/Image.h"

struct ParticleEffect;

// A burst of small sprites, such as splinters, rings, sparks or confetti, as described in content/art/motion/motion.json. Distances there
// are in cells: 1 in the world, 110 pixels on a canvas.
//
//     boom->effect = "bomb", boom->Play();
//
// The position of each sprite is calculated from its age. Nothing is simulated step by step, so
// a picture of any moment is always the same.
class Particles : public Drawable {
public:
    std::string effect;
    std::string piece; // what bursts, such as "strawberry"; an effect can use its colour and its sprites
    enum class Part { all, under, over } part = Part::all; // under: only sprites drawn below `piece`; over: above it
    bool playOnEnable = true;

    void Play();                      // starts from the beginning
    void Stop() { emitting = false; } // sprites that are already flying finish by themselves
    bool IsPlaying() const { return emitting || !flying.empty(); }
    // Returns the seconds until the last sprite has disappeared; for a trail, how long one sprite lives.
    float Duration() const;

    void Draw(Painter& painter) override;
    Rect Bounds() const override { return {}; } // empty, so that the pointer reaches objects behind
    void OnEnabled() override;
    void OnDisabled() override;
    void OnUpdate() override;
    FIELDS_ON(Drawable, effect, piece, part, playOnEnable)

private:
    struct Emitter;
    struct Sprite { // a sprite that is flying
        const Emitter* emitter;
        const ::Sprite* look;
        // Only for trails: the start in world coordinates, so that the sprite doesn't follow the moving source.
        Vec2 from;
        float start, life, size, angle, speed, away, turn, spin;
        bool isPaint; // its image is "paint-…", which points up; all other images point to the right
    };
    friend struct ParticleEffect;
    void Emit(const Emitter& emitter, int number, int count, float shift, float start, Vec2 from);
    float Unit() const; // length of a cell in this object's local space

    std::shared_ptr<const ParticleEffect> playing;
    std::vector<Sprite> flying;
    struct Trail {      // progress of an emitter that makes a trail
        float next = 0; // time at which the next sprite starts
        int count = 0;  // number of sprites that have started
    };
    std::vector<Trail> trails; // one for each emitter, by its number
    Vec2 lastPlace;
    SplitMix random{0};
    float time = 0;
    bool emitting = false;
};
ENUM_NAMES(Particles::Part, all, under, over)
