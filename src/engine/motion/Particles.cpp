#include "engine/motion/Particles.h"
#include <algorithm>
#include "engine/Clock.h"
#include "engine/EngineLog.h"
#include "engine/GlobalRandom.h"
#include "engine/files/Resources.h"
#include "engine/json/JsonRead.h"

// A fixed number, or two limits between which a random number is drawn.
struct Range {
    float low = 0, high = 0;
    float Draw(SplitMix& random) const { return low + (high - low) * static_cast<float>(random.NextDouble()); }
};
static void ReadOwnJson(const JsonValue& json, Range& value) {
    if (json.IsNumber()) value.low = value.high = static_cast<float>(json.Number());
    else value = {static_cast<float>(json.Items().at(0).Number()), static_cast<float>(json.Items().at(1).Number())};
}

using Curve = std::vector<std::array<float, 2>>;
static float At(const Curve& curve, float t) {
    if (curve.empty()) return 1;
    size_t next = 0;
    while (next < curve.size() && curve[next][0] <= t) ++next;
    if (next == 0 || next == curve.size()) return curve[next == 0 ? 0 : next - 1][1];
    auto [t0, v0] = curve[next - 1];
    auto [t1, v1] = curve[next];
    return Lerp(v0, v1, (t - t0) / (t1 - t0));
}

// Sprites that start from one place. Each of them gets its own random value from a Range.
struct Particles::Emitter {
    std::vector<std::string> sprites; // the file's "sprite", used in turn; in a name, "*" stands for `piece`
    std::string tint;                 // a colour; "*": the colour of `piece`
    int count = 1;
    float at = 0, over = 0;            // seconds: start of the first sprite, and time until all have started
    float each = 0;                    // for trails, instead of a count: seconds between two sprites
    float drag = 0, gravity = 0;       // drag slows the sprites down, gravity pulls them down
    float reach = 0, high = 1;         // for beams: growth to each side, in cells per second; factor of the height
    Range from, speed;                 // distance from the middle at the start, in cells; cells per second
    Range life, size{1, 1};            // how long each sprite lives, in seconds; factor of its size
    Range turn, spin;                  // degrees at the start; degrees per second
    std::optional<Range> angle;        // direction in degrees; without it the sprites fly in all directions
    bool along = false, under = false; // along: turned in the direction of flight; under: drawn below `piece`
    Curve scale, fade;                 // size and opacity over the life of a sprite, from 0 to 1
    FIELDS(tint, count, at, over, each, drag, gravity, reach, high, from, speed, life, size, turn, spin, angle, along, under)
};

struct ParticleEffect {
    std::vector<Particles::Emitter> emitters;

    static std::shared_ptr<const ParticleEffect> Find(const std::string& name);
};

std::shared_ptr<const ParticleEffect> ParticleEffect::Find(const std::string& name) {
    static std::map<std::string, std::shared_ptr<const ParticleEffect>> all = [] {
        std::map<std::string, std::shared_ptr<const ParticleEffect>> read;
        const char* file = "art/motion/motion.json";
        auto text = Resources::LoadText(file);
        if (!text) return read;
        JsonValue json = JsonValue::Parse(*text, file, JsonValue::Dialect::relaxed);
        auto curve = [&](const JsonValue* value, Curve& into) {
            if (value) ReadJson(value->IsText() ? json["curves"][value->Text()] : *value, into);
        };
        for (auto& [effectName, emitters] : json["effects"].Members()) {
            auto effect = std::make_shared<ParticleEffect>();
            for (auto& item : emitters.Items()) {
                auto& emitter = effect->emitters.emplace_back();
                ReadJson(item, emitter);
                if (item["sprite"].IsText()) emitter.sprites = {item["sprite"].Text()};
                else ReadJson(item["sprite"], emitter.sprites);
                curve(item.Find("scale"), emitter.scale);
                curve(item.Find("fade"), emitter.fade);
            }
            read[effectName] = effect;
        }
        return read;
    }();
    auto found = all.find(name);
    return found == all.end() ? nullptr : found->second;
}

float Particles::Unit() const { return dynamic_cast<RectTransform*>(transform) ? SpriteRenderer::pixelsPerUnit : 1; }

void Particles::Play() {
    playing = ParticleEffect::Find(effect);
    if (!playing) {
        EngineLog::Write(LogLevel::error, "Particles", fmt::format("{}: there is no effect \"{}\"", Describe(), effect));
        return;
    }
    random = SplitMix(static_cast<uint32_t>(GlobalRandom().NextDouble() * 4'294'967'295.0));
    flying.clear();
    time = 0;
    emitting = false;
    trails.assign(playing->emitters.size(), {});
    lastPlace = transform->Position();
    for (auto& emitter : playing->emitters) {
        if (part != Part::all && emitter.under != (part == Part::under)) continue;
        if (emitter.each > 0) emitting = true;
        const auto shift = static_cast<float>(random.NextDouble());
        for (int i = 0; emitter.each <= 0 && i < emitter.count; ++i) Emit(emitter, i, emitter.count, shift, 0, lastPlace);
    }
}

void Particles::Emit(const Emitter& emitter, int number, int count, float shift, float start, Vec2 from) {
    std::string name = emitter.sprites[static_cast<size_t>(number) % emitter.sprites.size()];
    const bool isPaint = name.starts_with("paint");
    if (size_t star = name.find('*'); star != std::string::npos) name.replace(star, 1, piece);
    const ::Sprite* look = ::Sprite::Find(name);
    if (!look) return;
    const auto part = static_cast<float>(number % count), all = static_cast<float>(count);
    auto wobble = [&] { return static_cast<float>(random.NextDouble()) * 0.6f - 0.3f; };
    // Distributes the sprites evenly over the range of `angle`, or over all directions, with small random deviations. Two
    // sprites with an `angle` take exactly its two ends.
    float angle;
    if (emitter.angle && count == 2) angle = number == 0 ? emitter.angle->low : emitter.angle->high;
    else if (emitter.angle) angle = Lerp(emitter.angle->low, emitter.angle->high, (part + 0.5f + wobble()) / all);
    else angle = 360 * (part + shift + wobble()) / all;
    if (emitter.each == 0) start = emitter.at + emitter.over * (part + static_cast<float>(random.NextDouble())) / all;
    flying.push_back({&emitter, look, from, start, emitter.life.Draw(random), emitter.size.Draw(random), angle, emitter.speed.Draw(random),
                      emitter.from.Draw(random), emitter.turn.Draw(random), emitter.spin.Draw(random), isPaint});
}

float Particles::Duration() const {
    auto all = ParticleEffect::Find(effect);
    float longest = 0;
    if (all)
        for (auto& emitter : all->emitters) longest = std::max(longest, emitter.at + emitter.over + emitter.life.high);
    return longest;
}

void Particles::OnEnabled() {
    if (playOnEnable && !effect.empty()) Play();
}
void Particles::OnDisabled() {
    flying.clear();
    emitting = false;
}

void Particles::OnUpdate() {
    if (!IsPlaying()) return;
    const float frame = Clock::FrameTime();
    time += frame;
    std::erase_if(flying, [&](const Sprite& sprite) { return time >= sprite.start + sprite.life; });
    if (!emitting) return;
    const Vec2 place = transform->Position();
    for (size_t i = 0; i < playing->emitters.size(); ++i) {
        const Emitter& emitter = playing->emitters[i];
        if (emitter.each <= 0 || (part != Part::all && emitter.under != (part == Part::under))) continue;
        // Each sprite starts where the source was at that moment, so that a fast source draws a line instead of dots.
        for (Trail& trail = trails[i]; trail.next <= time; trail.next += emitter.each) {
            const float part = frame > 0 ? 1 - (time - trail.next) / frame : 1;
            Emit(emitter, trail.count++, 1, static_cast<float>(random.NextDouble()), trail.next,
                 Lerp(lastPlace, place, std::clamp(part, 0.0f, 1.0f)));
        }
    }
    lastPlace = place;
}

void Particles::Draw(Painter& painter) {
    const Matrix space = painter.Space();
    const float unit = Unit();
    for (auto& sprite : flying) {
        const Emitter& emitter = *sprite.emitter;
        const float age = time - sprite.start;
        if (age < 0 || age >= sprite.life) continue;
        const float part = age / sprite.life;
        const float slowing = std::exp(-emitter.drag * age);
        const float distance = sprite.away + sprite.speed * (emitter.drag > 0 ? (1 - slowing) / emitter.drag : age);
        const float radians = sprite.angle * std::numbers::pi_v<float> / 180;
        const Vec2 direction{std::cos(radians), std::sin(radians)};
        const float falling = emitter.gravity * age;
        float turn = sprite.turn;
        if (emitter.along) {
            const Vec2 speed = direction * (sprite.speed * slowing) - Vec2{0, falling};
            turn = std::atan2(speed.y, speed.x) * 180 / std::numbers::pi_v<float> - (sprite.isPaint ? 90 : 0);
        }
        const Vec2 start = emitter.each > 0 ? transform->LocalPoint(sprite.from) : Vec2{};
        const Vec2 at = start + (direction * distance - Vec2{0, falling * age / 2}) * unit;
        const float scale = sprite.size * At(emitter.scale, part) * unit / SpriteRenderer::pixelsPerUnit;
        Color shade = color;
        shade.a *= At(emitter.fade, part);
        if (emitter.tint == "*") shade = shade * Color::Parse(piece);
        else if (!emitter.tint.empty()) shade = shade * Color::Parse(emitter.tint);
        if (scale <= 0 || shade.a <= 0.01f) continue;
        painter.SetSpace(space * Matrix::Of(at, turn + sprite.spin * age, {scale, scale}));
        Vec2 size = sprite.look->size;
        if (emitter.reach > 0) { // a beam grows from the middle to both sides
            size.x = (std::min(emitter.reach * age * 2, 24.0f) + 0.3f) * SpriteRenderer::pixelsPerUnit;
            size.y *= emitter.high;
        }
        DrawSprite(painter, *sprite.look, {-size.x / 2, -size.y / 2, size.x, size.y}, 1, false, shade, false, false);
    }
    painter.SetSpace(space);
}
