#include <cmath>
#include "engine/GlobalRandom.h"
#include "engine/motion/Tween.h"
#include "level/view/BoardView.h"
#include "level/view/Match3Utils.h"
#include "match3/pieces/PieceName.h"
#include "ui/helpers/ResourcesHelper.h"

// Effects over the board: bursts, flights and marks.

using namespace Match3Utils;

static const std::string fx = "Prefabs/Match3Fx/";

ReusableFx& BoardView::Effect(const std::string& path, Vec3 place, const std::string& piece) {
    ReusableFx& effect = effects->GetInstanceFromCache(path);
    effect.transform->SetLocalPosition(place);
    effect.Play(piece);
    return effect;
}
void BoardView::Burst(const std::string& effect, Point pos, const std::string& piece) { Burst(effect, Vec2(GridToWorld(pos)), piece); }
void BoardView::Burst(const std::string& effect, Vec2 place, const std::string& piece) {
    if (effect.empty()) return;
    ReusableFx& burst = effects->GetInstanceFromCache(fx + "PREF_FX_Burst");
    burst.transform->SetLocalPosition({place, Depth::effect});
    burst.Play(effect, piece);
}

void BoardView::ShowDestroyed(const Visual& visual) {
    LayerView* layer = LayerOf(visual);
    if (!layer) return;
    if (visual.delay > 0) { // the layer is a lock: a key turns in it before it bursts
        layer->leaves = clock + visual.delay;
        SceneObject &key = SceneObject::New("key", layer->looks->transform), &picture = SceneObject::New("picture", key.transform);
        key.transform->SetLocalPosition({Marks, -0.01f});
        picture.transform->SetLocalPosition({Marks * -1, 0});
        picture.Add<SpriteRenderer>().sprite = ResourcesHelper::LoadSprite("mark-key");
        Tweens::Between(layer->looks, 0, 1, visual.delay, [looks = layer->looks, &key](float t) {
            looks->transform->SetLocalAngle((4 + 8 * t) * std::sin(t * 60));
            key.transform->SetLocalAngle(-360 * t);
        }).SetEase(Ease::Linear);
        Invoke(visual.delay, [this, breaks = visual]() mutable {
            breaks.delay = 0;
            ShowDestroyed(breaks);
        });
        return;
    }
    if (visual.destroyType == DestroyVisualType::IMMIDIATE) layer->looks->SetOpacity(0);
    if (layer->leaves < 0) layer->leaves = clock;
    if (visual.effect.empty()) return Burst(layer->looks->effect, visual.to);
    ReusableFx& burst = effects->GetInstanceFromCache(visual.effect);
    burst.transform->SetLocalPosition(GridToWorld(visual.to, Depth::effect));
    burst.Play(clock < blastEnds && !burst.piece.empty() ? "piece-in-blast" : burst.effect, burst.piece);
}

void BoardView::ShowBlast(const Visual& visual) {
    blastEnds = clock + 0.7f;
    Effect(visual.effect, GridToWorld(visual.to, Depth::effect)).transform->SetLocalAngle(visual.isUpright ? 90 : 0);
}
void BoardView::ShowJam(const Visual& visual) {
    Looks& jam = ground->ShowJam(visual.to);
    if (visual.delay <= 0) return;
    jam.object->SetActive(false);
    Invoke(visual.delay, [view = Ref(jam)] {
        if (view) view->object->SetActive(true);
    });
}

void BoardView::FlyMark(const Visual& visual, const char* picture, Vec2 mouth, const std::string& effect) {
    if (PieceView* piece = Find(visual.chip)) // the mark leaves its piece
        for (auto& layer : piece->layers)
            for (Transform* there : layer.looks->transform->Children()) there->object->SetActive(false);
    SceneObject& mark = SceneObject::New("mark", transform);
    mark.Add<SpriteRenderer>().sprite = ResourcesHelper::LoadSprite(picture);
    mark.transform->SetLocalPosition(GridToWorld(visual.from, Depth::effect));
    Tweens::LocalMove(mark.transform, {Vec2(GridToWorld(visual.to)) - mouth, Depth::effect}, Seconds(visual.frames))
        .SetEase(Ease::InOutQuad);
    mark.Destroy(Seconds(visual.frames));
    Invoke(Seconds(visual.frames), [this, effect, to = visual.to] { Burst(effect, to); });
}

void BoardView::ShowScore(const Visual& visual) {
    std::erase_if(scores, [](auto& score) { return !score || !score->object->IsActive(); });
    for (auto& score : scores)
        if (score->Joins(visual)) return;
    ReusableFx& effect = Effect(fx + "PREF_M2TO_doubleIcons", GridToWorld(visual.to, Depth::effect));
    scores.emplace_back(effect.object->Need<TournamentItemCollectedFxView>())->Initialize(visual);
}

// Draws a beam that runs from a rainbow bonus to a piece, back, and to the piece again. When the beam first reaches the piece, an
// effect marks this piece until all pieces are hit.
void BoardView::ShowBeam(const Visual& visual) {
    const Vec2 from = GridToWorld(visual.from), offset = Vec2(GridToWorld(visual.to)) - from;
    constexpr float once = 1 / 6.0f, lasts = 3.9f;
    const float waits = visual.makesBonus ? 0.7f * static_cast<float>(GlobalRandom().NextDouble()) : visual.delay;
    const float length = std::hypot(offset.x, offset.y), angle = std::atan2(offset.y, offset.x) * 180 / std::numbers::pi_v<float>;
    ReusableFx& thread = effects->GetInstanceFromCache(fx + "Rainbow/RainbowBeam");
    thread.transform->SetLocalPosition({from, Depth::effect});
    thread.transform->SetLocalAngle(angle);
    auto& renderer = thread.object->Need<SpriteRenderer>();
    renderer.color.a = 0;
    auto draw = [&renderer, &thread, from, offset, length](float s) {
        const float far = std::max(0.15f, s < 1 ? s : s < 2 ? 2 - s : std::min(1.0f, s - 2));
        thread.transform->SetLocalPosition({from + offset * (far / 2), Depth::effect});
        renderer.stretched = {length * far + 0.2f, 0.24f};
        renderer.color.a = s < 3 ? 1 : 1 - (s - 3) / 0.9f;
    };
    Tweens::Between(&thread, 0, lasts, lasts * once, draw).SetEase(Ease::Linear).SetDelay(waits);
    thread.ReturnToCacheWithDelay(waits + lasts * once);
    const Chip* target = ChipAt(visual.to);
    const float arrives = waits + once, holds = Seconds(visual.frames) - arrives;
    Invoke(arrives, [this, holds, pos = visual.to, piece = std::string(PieceName(target ? target->Color : ChipColor::YELLOW))] {
        if (core) Effect(fx + "Rainbow/RainbowDestroyTarget", GridToWorld(pos, Depth::effect), piece).ReturnToCacheWithDelay(holds);
    });
}

void BoardView::ShowRocket(const Visual& visual) {
    const Vec2 from = GridToWorld(visual.from), to = GridToWorld(visual.to), offset = to - from, side = Vec2{offset.y, -offset.x} * 0.15f;
    Effect(fx + "PREF_FX_PlaneStart", {from, Depth::effect});
    ReusableFx& rocket = Effect(fx + "PREF_FX_PlaneFly", {from, Depth::effect - 0.1f});
    SceneObject* load = rocket.object->Find("luggage");
    load->SetActive(visual.luggage != BonusType::NONE);
    if (visual.luggage != BonusType::NONE) {
        static constexpr const char* names[] = {"line-horizontal", "line-vertical", "bomb", "rainbow", "rocket", "big-bomb"};
        load->Need<SpriteRenderer>().sprite =
            ResourcesHelper::LoadSprite(names[static_cast<int>(visual.luggage) - static_cast<int>(BonusType::LINE_H)]);
    }
    rockets.push_back({rocket,
                       Effect(fx + "PREF_FX_PlaneFlyFuze", {from, Depth::effect}),
                       {from, from + offset * 0.33f + side, from + offset * 0.66f + side, to},
                       FrameStart(),
                       FrameStart() + Seconds(visual.frames)});
}
void BoardView::FlyRockets() {
    std::erase_if(rockets, [this](Flight& flight) {
        if (!flight.rocket || !flight.fuze) return true;
        const float t = std::clamp((now - flight.start) / (flight.end - flight.start), 0.0f, 1.0f);
        auto at = [&](float s) { // a smooth curve through all four points
            const auto& p = flight.through;
            const std::array<Vec2, 6> all{p[0] * 2 - p[1], p[0], p[1], p[2], p[3], p[3] * 2 - p[2]};
            const int i = std::min(static_cast<int>(s * 3), 2);
            const float u = s * 3 - static_cast<float>(i);
            const Vec2 a = all[i], b = all[i + 1], c = all[i + 2], d = all[i + 3];
            return (b * 2 + (c - a) * u + (a * 2 - b * 5 + c * 4 - d) * (u * u) + (b * 3 - a - c * 3 + d) * (u * u * u)) * 0.5f;
        };
        const float s = Along({{0, 0}, {0.2f, 0.08f}, {0.4f, 0.27f}, {0.6f, 0.52f}, {0.8f, 0.79f}, {1, 1}}, t);
        const Vec2 place = at(s), ahead = at(std::min(1.0f, s + 0.01f)) - at(std::max(0.0f, s - 0.01f));
        for (ReusableFx* part : {flight.rocket.get(), flight.fuze.get()}) {
            part->transform->SetLocalPosition({place, part->transform->LocalPosition().z});
            part->transform->SetLocalAngle(std::atan2(ahead.y, ahead.x) * 180 / std::numbers::pi_v<float>);
        }
        flight.rocket->transform->SetLocalScale(1 + 0.25f * std::sin(std::numbers::pi_v<float> * s));
        if (t < 1) return false;
        flight.rocket->ReturnToCache();
        for (auto* trail : flight.fuze->object->GetAllInChildren<Particles>()) trail->Stop(); // the trail fades out
        flight.fuze->ReturnToCacheWithDelay(0.6f);
        Effect(fx + "PREF_FX_PlaneEnd", {place, Depth::effect});
        return true;
    });
}

static void Return(Ref<ReusableFx>& effect) {
    if (effect) effect->ReturnToCache();
    effect = nullptr;
}
void BoardView::HideHandArrows() { Return(handArrows); }
void BoardView::HideHand() {
    HideHandArrows();
    if (hand) hand->SetActive(false);
}
SceneObject* BoardView::SelectionMark() const { return selection ? selection->object : nullptr; }

void BoardView::ShowSelection(Point pos) {
    Return(selection);
    if (!pos.IsNaN()) selection = &Effect(fx + "PREF_FX_SelectedChip", GridToWorld(pos, Depth::under));
}
void BoardView::ShowHint(const Visual* visual) {
    Return(hint);
    if (!visual) return;
    const bool isTap = visual->from == visual->to, isUpright = visual->from.Y != visual->to.Y;
    hint = &Effect(fx + "PREF_FX_Hint", {MiddleOf(*visual), Depth::hint});
    hint->transform->SetLocalAngle(isTap || isUpright ? 0 : 90);
    hint->object->Find("mark/tap")->SetActive(isTap);
    hint->object->Find("mark/swap")->SetActive(!isTap);
}

// ---- tricks

SceneObject& BoardView::ShowTool(TrickId trick, Point pos) {
    SceneObject& tool = effects->InstantiateTemplate(Match3Prefs::TrickTool(trick), transform);
    tool.transform->SetLocalPosition(GridToWorld(pos, Depth::hint));
    return tool;
}
// Draws the tool on the side of the cell that is nearer to the middle of the board. On the other side it would cover the cards
// beside the board.
void BoardView::Strike(const Visual& visual) {
    SceneObject& tool = ShowTool(visual.tool, visual.to);
    if (visual.to.X * 2 > core->Grid.Bounds.minX + core->Grid.Bounds.maxX) tool.transform->SetLocalScale({-1, 1, 1});
    tool.Destroy(Seconds(visual.frames));
}
void BoardView::AimHand(const Visual& visual) {
    HideHandArrows();
    hand = ShowTool(TrickId::hand, visual.to);
    handArrows = &Effect(fx + "PREF_FX_TrickHandHint", GridToWorld(visual.to, Depth::hint));
    const auto [left, top, right, bottom] = visual.arrows;
    for (auto [arrow, isShown] : {std::pair("left", left), {"top", top}, {"right", right}, {"bottom", bottom}})
        handArrows->object->Find(arrow)->SetActive(isShown);
}
void BoardView::SwapByHand(const Visual& visual) {
    HideHandArrows();
    const float holds = visual.isDragged ? 0.8f * Seconds(visual.frames) : 0; // seconds before a dragged piece moves
    for (auto [start, end] : {std::pair(visual.from, visual.to), std::pair(visual.to, visual.from)})
        if (const Cell* cell = core->Grid.GetCellSafe(end); cell && cell->Chip)
            Travel(cell->Chip->number, Step::Motion::smooth, start, end, visual.frames, holds > 0 ? -holds : 0.016f);
    if (!hand) hand = ShowTool(TrickId::hand, visual.from);
    hand->SetActive(true);
    Tweens::LocalMove(hand->transform, GridToWorld(visual.to, Depth::hint), Seconds(visual.frames) - holds)
        .SetDelay(holds)
        .SetEase(Ease::InOutQuad);
}
void BoardView::ReleaseHand(float seconds) {
    HideHandArrows();
    if (hand) {
        hand->Need<Animator>().SetTrigger("release");
        hand->Destroy(seconds);
    }
    hand = nullptr;
}
