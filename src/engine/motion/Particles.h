#pragma once
#include "engine/SplitMix.h"
#include "engine/draw/Image.h"

struct ParticleEffect;

// A burst of small sprites, as content/art/motion/motion.json describes it: splinters, rings, sparks, confetti. Its numbers
// count in cells, which are 1 in the world and 110 pixels on a canvas.
//
//     boom->effect = "bomb", boom->Play();
//
// Each sprite's way is a formula of its age, so nothing is simulated and a picture of any moment is always the same.
class Particles : public Drawable {
public:
    std::string effect;
    std::string piece;                          // whose colour the effect takes: "strawberry"
    enum class Part { all, under, over } part = Part::all;      // what lies under the thing that bursts, or over it
    bool playOnEnable = true;

    void Play();                                // from the beginning
    void Stop() { emitting = false; }           // what is in the air ends by itself
    bool IsPlaying() const { return emitting || !flying.empty(); }
    float Duration() const;                     // until the last sprite is gone; of a trail: of one of its sprites

    void Draw(Painter& painter) override;
    Rect Bounds() const override { return {}; } // the pointer goes through
    void OnEnabled() override;
    void OnDisabled() override;
    void OnUpdate() override;
    FIELDS_ON(Drawable, effect, piece, part, playOnEnable)

private:
    struct Emitter;
    struct Sprite {                             // one in the air
        const Emitter* emitter;
        const ::Sprite* look;
        Vec2 from;                              // in the world; a trail stays behind its source
        float start, life, size, angle, speed, away, turn, spin;
        bool isPaint;                           // drawn upright, not lying
    };
    friend struct ParticleEffect;
    void Emit(const Emitter& emitter, int number, int count, float shift, float start, Vec2 from);
    float Unit() const;                         // one cell in its own space

    std::shared_ptr<const ParticleEffect> playing;
    std::vector<Sprite> flying;
    struct Trail {                              // of an emitter whose source moves
        float next = 0;                         // when its next sprite leaves
        int count = 0;                          // so many have left
    };
    std::vector<Trail> trails;                  // by the number of the emitter
    Vec2 lastPlace;
    SplitMix random{0};
    float time = 0;
    bool emitting = false;
};
ENUM_NAMES(Particles::Part, all, under, over)
