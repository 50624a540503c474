#include "level/view/BoardView.h"
#include <cmath>
#include "engine/Clock.h"
#include "engine/draw/Camera.h"
#include "engine/motion/Tween.h"
#include "level/view/Match3Utils.h"
#include "match3/mechanics/BoxesStonesChains.h"
#include "match3/pieces/HighestLevels.h"
#include "match3/pieces/Layers.h"

using namespace Match3Utils;

// Durations in seconds. `shrinks` is also the time in which no piece can fall into the cell of a destroyed one.
static constexpr float shrinks = 0.42f, pops = 0.26f, lands = 0.26f;
// A swap is drawn this many seconds earlier, because the player's finger has already moved.
static constexpr float swapAhead = 0.016f;

static float ShrinkOf(float t) { return Along({{0, 1}, {0.2f, 1.14f}, {0.5f, 1}, {0.85f, 0.4f}, {1, 0}}, t / shrinks); }
static float PopOf(float t) { return Along({{0, 0}, {0.6f, 1.18f}, {0.8f, 0.94f}, {1, 1}}, t / pops); }

BoardView::BoardView() = default;
BoardView::~BoardView() = default;

void BoardView::Open(GameCore& newCore) {
    core = &newCore;
    effects = std::make_unique<ResourceManager>(*transform);
    ground = std::make_unique<BoardGround>(*core, *effects, *transform);
    FollowPieces();
    const IntRect& bounds = core->Grid.BoundsWithWater;
    if (Camera* camera = Camera::Main())
        camera->transform->SetPosition(
            {static_cast<float>(bounds.minX + bounds.maxX) / 2, -static_cast<float>(bounds.minY + bounds.maxY) / 2, Depth::camera});
}
void BoardView::Close() {
    DebugCellVisualizer = DebugChipVisualizer = false;
    if (hasDebugTexts) FollowDebugTexts();
    core = nullptr;
    rockets.clear();
}

// ---- pieces

BoardView::PieceView* BoardView::Find(int number) {
    return number > 0 && static_cast<size_t>(number) < pieces.size() ? pieces[static_cast<size_t>(number)].get() : nullptr;
}
BoardView::LayerView* BoardView::LayerOf(const Visual& visual) {
    PieceView* view = Find(visual.chip);
    return view ? view->Find(visual.layer) : nullptr;
}
const Chip* BoardView::ChipAt(Point pos) const {
    const Cell* cell = core->Grid.GetCellSafe(pos);
    return cell ? cell->Chip : nullptr;
}
Vec2 BoardView::MiddleOf(const Visual& visual) { return (Vec2(GridToWorld(visual.from)) + Vec2(GridToWorld(visual.to))) / 2; }
SceneObject* BoardView::ViewOf(const Chip& chip) const {
    auto* view = const_cast<BoardView*>(this)->Find(chip.number);
    return view ? view->object : nullptr;
}

BoardView::PieceView& BoardView::Add(const Chip& chip) {
    const auto number = static_cast<size_t>(chip.number);
    if (pieces.size() <= number) pieces.resize(number + 256);
    auto& view = pieces[number];
    if (view) return *view;
    view = std::make_unique<PieceView>();
    view->number = chip.number;
    view->object = &SceneObject::New("Chip", transform);
    Rest(*view, chip.Pos);
    shown.push_back(chip.number);
    Follow(*view, chip);
    return *view;
}

Point BoardView::PlaceOf(const PieceView& view) { return WorldToGrid(view.object->transform->LocalPosition()); }
void BoardView::Rest(PieceView& view, Point pos) {
    view.rests = GridToWorld(pos);
    view.object->transform->SetLocalPosition({view.rests, Depth::piece});
}

static Looks::State StateOf(const ChipModelBase& layer) {
    Looks::State state{layer.GetLevel(), layer.GetColor()};
    if (const int highest = HighestLevel(layer.Kind()))
        state.level = std::clamp(state.level, 1, highest); // cheats can set a higher level, and new pieces can have none
    if (layer.Kind() == LayerKind::BOX) state.color = static_cast<const ChipModelBox&>(layer).BoxColor;
    if (layer.Kind() == LayerKind::BLOCK) state.isMirrored = static_cast<const ChipModelBlock&>(layer).Mirror;
    return state;
}
void BoardView::Follow(PieceView& view, const Chip& chip) {
    for (int i = 0; i < chip.Models.size(); ++i) {
        const ChipModelBase& layer = *chip.Models[i];
        if (chip.TopIs(LayerKind::SURPRIZE) && &layer != chip.TopModel) continue; // a closed sack hides its content
        LayerView* found = view.Find(layer.number);
        const float z = -0.02f * static_cast<float>(i);
        if (!found) {
            SceneObject& object =
                effects->InstantiateTemplate(fmt::format("Prefabs/Match3Elements/PREF_Chip_{}", layer.row.name), view.object->transform);
            object.transform->SetLocalPosition({0, 0, z});
            object.Need<Looks>().Show(StateOf(layer));
            view.layers.push_back({layer.number, &object.Need<Looks>()});
        } else {
            found->looks->Show(StateOf(layer));
            found->looks->transform->SetLocalPosition({0, 0, z});
        }
    }
    for (auto& layer : view.layers)
        if (layer.leaves < 0 && std::ranges::none_of(chip.Models, [&](auto* model) { return model->number == layer.number; }))
            layer.leaves = clock;
}
void BoardView::FollowPieces() {
    for (int number : shown) Find(number)->isSeen = false;
    for (Cell* cell : core->Grid.GetAllExistingCells()) {
        if (!cell->Chip) continue;
        PieceView& view = Add(*cell->Chip);
        view.isSeen = true;
        Follow(view, *cell->Chip);
        if (view.steps.empty()) Rest(view, cell->Chip->Pos);
    }
    for (int number : shown)
        if (PieceView* view = Find(number); !view->isSeen) Leave(view);
    if (DebugCellVisualizer || DebugChipVisualizer || hasDebugTexts) FollowDebugTexts();
}

void BoardView::Leave(PieceView* view) {
    if (!view || view->leaves >= 0) return;
    view->leaves = clock;
    for (auto& layer : view->layers)
        if (layer.leaves < 0) layer.leaves = clock;
}
void BoardView::Grow(Point pos, float delay) {
    if (const Chip* chip = ChipAt(pos)) Add(*chip).grows = clock + delay;
}
void BoardView::Squash(int number) {
    if (PieceView* view = Find(number)) view->landed = clock;
}
void BoardView::Travel(int number, Step::Motion motion, Point from, Point to, int frames, float ahead) {
    PieceView* view = Find(number);
    if (!view) return;
    const float start = FrameStart() - ahead;
    std::erase_if(view->steps, [&](const Step& step) { return step.start >= start; });
    view->steps.push_back({motion, GridToWorld(from), GridToWorld(to), start, FrameStart() + Seconds(frames)});
    view->landed = -1;
}
// The piece disappears behind the lower edge of the entry's cell. Then it appears from behind the upper edge of the exit's cell, a
// little smaller at first.
void BoardView::Teleport(const Visual& visual) {
    PieceView* view = Find(visual.chip);
    if (!view) return;
    constexpr float sunk = 0.3f; // part of the way and of the time in which the piece sinks
    const Vec2 in = GridToWorld(visual.from), out = GridToWorld(visual.to), down{0, -1};
    const float start = FrameStart(), end = start + Seconds(visual.frames), between = Lerp(start, end, sunk);
    std::erase_if(view->steps, [&](const Step& step) { return step.start >= start; });
    view->steps.push_back({Step::Motion::sinks, in, in + down * sunk, start, between});
    view->steps.push_back({Step::Motion::emerges, out - down * (1 - sunk), out, between, end});
    view->landed = -1;
    ground->OpenTeleport(visual.from, end);
}

// The pose of a piece that is on its way from one cell to another.
BoardView::Pose BoardView::PoseOn(const Step& step) const {
    using Motion = Step::Motion;
    const float t = std::clamp((now - step.start) / std::max(step.end - step.start, 0.001f), 0.0f, 1.0f);
    // arc: 0 at both ends, 1 in the middle.
    const float smooth = t * t * (3 - 2 * t), arc = std::sin(t * std::numbers::pi_v<float>);
    const bool isUpright = step.from.x == step.to.x;
    auto stretched = [&](float speed) { return isUpright ? Vec2{1 - 0.05f * speed, 1 + 0.1f * speed} : Vec2{1, 1}; };
    auto at = [&](float fraction) { return step.from + (step.to - step.from) * fraction; };
    switch (step.motion) {
    case Motion::even: return {at(t), stretched(1), step.isAbove};
    case Motion::faster: return {at(t * t), stretched(t), step.isAbove}; // the faster a piece falls, the longer it gets
    case Motion::enters: return {at(t * t), stretched(t) * Lerp(0.1f, 1, t), step.isAbove};
    case Motion::smooth: return {at(smooth), {1, 1}, step.isAbove};
    case Motion::jumps: return {at(smooth) + Vec2{0, 0.3f * arc}, Vec2{1, 1} * (1 + 0.15f * arc), true};
    case Motion::thereAndBack: { // the piece is squeezed against what is in its way
        const float squeezed = 1 - 0.15f * arc;
        return {at(0.22f * arc), isUpright ? Vec2{1, squeezed} : Vec2{squeezed, 1}, step.isAbove};
    }
    case Motion::sinks: return {at(t), {1, 1}, step.isAbove, true};
    case Motion::emerges: return {at(t), Vec2{1, 1} * Lerp(0.8f, 1, t), step.isAbove, true};
    }
    return {};
}

BoardView::Pose BoardView::FollowSteps(PieceView& view) {
    while (view.steps.size() > 1 && view.steps[1].start <= now) {
        view.steps.erase(view.steps.begin());
        view.isNew = false;
    }
    const Step step = view.steps.front();
    Pose pose = PoseOn(step);
    pose.isBehindEdge |= view.isNew;
    if (now >= step.end && view.steps.size() == 1) {
        view.steps.clear();
        view.isNew = pose.isBehindEdge = pose.isAbove = false;
        view.rests = step.motion == Step::Motion::thereAndBack ? step.from : step.to;
        using enum Step::Motion;
        const bool fell = step.motion == even || step.motion == faster || step.motion == enters || step.motion == emerges;
        if (fell) view.landed = clock;
    }
    return pose;
}

bool BoardView::Place(PieceView& view) {
    if (view.leaves >= 0 && clock >= view.leaves + shrinks) {
        view.object->Destroy();
        return false;
    }
    std::erase_if(view.layers, [&](const LayerView& layer) {
        const bool isOver = layer.leaves >= 0 && clock >= layer.leaves + shrinks;
        if (isOver) layer.looks->object->Destroy();
        else if (layer.leaves >= 0) layer.looks->transform->SetLocalScale(ShrinkOf(std::max(0.0f, clock - layer.leaves)));
        return isOver;
    });
    if (view.steps.empty() && view.grows < 0 && view.landed < 0) return true;

    Pose pose = view.steps.empty() ? Pose{.place = view.rests} : FollowSteps(view);
    if (view.landed >= 0) { // a piece is squashed when it lands, and stretches once
        const float t = (clock - view.landed) / lands;
        const float give = t < 1 ? 0.13f * std::sin(t * 2 * std::numbers::pi_v<float>) * (1 - t) : 0;
        pose.scale = {1 + give * 0.8f, 1 - give};
        pose.place.y -= give / 2;
        if (t >= 1) view.landed = -1;
    }
    if (view.grows >= 0) {
        const float t = clock - view.grows;
        pose.scale = pose.scale * (t < 0 ? 0 : PopOf(t));
        if (t >= pops) view.grows = -1;
    }
    view.object->transform->SetLocalPosition({pose.place, pose.isAbove ? Depth::lifted : Depth::piece});
    view.object->transform->SetLocalScale({pose.scale.x, pose.scale.y, 1});
    for (auto& layer : view.layers)
        if (layer.leaves < 0) layer.looks->SetHiddenByMasks(pose.isBehindEdge);
    return true;
}

bool BoardView::IsMoving() const {
    return std::ranges::any_of(shown, [this](int number) {
        const PieceView& view = *pieces[static_cast<size_t>(number)];
        return !view.steps.empty() || view.leaves >= 0 || view.grows >= 0 || view.landed >= 0;
    });
}

void BoardView::OnLateUpdate() {
    if (!core) return;
    clock += Clock::FrameTime();
    now = std::clamp(now + Clock::FrameTime(), FrameStart(), FrameStart() + 0.03f);
    if (followed != core->Frame()) {
        followed = core->Frame();
        FollowPieces();
        ground->Follow();
    }
    std::erase_if(shown, [this](int number) {
        auto& view = pieces[static_cast<size_t>(number)];
        const bool isOver = !Place(*view);
        if (isOver) view.reset();
        return isOver;
    });
    ground->CloseTeleports(now);
    ground->OpenEntrances(std::ranges::any_of(shown, [this](int number) { return Find(number)->isNew; }));
    FlyRockets();
}

// ---- messages

void BoardView::Show(const Visual& visual) {
    if (!core) return;
    followed = -1;
    using Kind = Visual::Kind;
    switch (visual.kind) {
    case Kind::fall: return ShowFall(visual);
    case Kind::teleport: return Teleport(visual);
    case Kind::born: return ShowBorn(visual);
    case Kind::swap: return ShowSwap(visual);
    case Kind::bounce: return Travel(visual.chip, Step::Motion::thereAndBack, visual.from, visual.to, visual.frames, swapAhead);
    case Kind::jump: return ShowAnimalStep(visual, Step::Motion::jumps);
    case Kind::foxBumps: return ShowAnimalStep(visual, Step::Motion::thereAndBack);
    case Kind::foxEntersDen: return ShowFoxEnterDen(visual);
    case Kind::shuffle: return ShowShuffle(visual);
    case Kind::merge: return ShowMerge(visual);
    case Kind::replace: return ShowReplaced(visual);
    case Kind::removeChip: return Leave(Find(visual.chip));
    case Kind::squash: return Squash(visual.chip);
    case Kind::web: return Grow(visual.to);

    case Kind::destroyLayer: return ShowDestroyed(visual);
    case Kind::weakenLayer: return ShowWeakened(visual);
    case Kind::openSack: return ShowOpenSack(visual);
    case Kind::shake: return ShowShake(visual);

    case Kind::glow: return ground->LightCell(visual.to);
    case Kind::jam: return ShowJam(visual);
    case Kind::tile: return Burst(ground->EffectOf("Tuner_Tile"), visual.to);
    case Kind::wall: return Burst(ground->EffectOf(visual.from.Y == visual.to.Y ? "Wall_Vertical" : "Wall_Horizontal"), MiddleOf(visual));
    case Kind::growIvy: ground->GrowIvy(visual.to, visual.growsFrom); return Burst("piece-in-blast", visual.to, "clover");
    case Kind::removeIvy: return Burst(ground->EffectOf("Tuner_Ivy"), visual.to, "clover");
    case Kind::water: return Burst("splash", visual.to);
    case Kind::flower: return Burst("flower", visual.to);
    case Kind::undertile: return Burst("gold", MiddleOf(visual));

    case Kind::blast: return ShowBlast(visual);
    case Kind::beam: return ShowBeam(visual);
    case Kind::plane: return ShowRocket(visual);
    case Kind::key: return FlyMark(visual, "mark-key", {}, "");
    case Kind::paw: return FlyMark(visual, "mark-paw", Marks, "paw");
    case Kind::feather: return FlyMark(visual, "mark-feather", Marks, "feather");
    case Kind::score: return ShowScore(visual);
    case Kind::select: return ShowSelection(visual.to);
    case Kind::hint: return ShowHint(&visual);
    case Kind::hideHint: return ShowHint(nullptr);

    case Kind::strike: return Strike(visual);
    case Kind::aimHand: return AimHand(visual);
    case Kind::swapByHand: return SwapByHand(visual);
    case Kind::releaseHand: return ReleaseHand(Seconds(visual.frames));

    case Kind::collect:
    case Kind::coins:
    case Kind::addMoves:
    case Kind::spendMove:
        if (onFlight) onFlight(visual);
    }
}

void BoardView::ShowFall(const Visual& visual) {
    Travel(visual.chip, visual.isSlow ? Step::Motion::faster : Step::Motion::even, visual.from, visual.to, visual.frames);
}
void BoardView::ShowBorn(const Visual& visual) {
    const Chip* chip = ChipAt(visual.to);
    if (!chip) return;
    Add(*chip).isNew = true;
    Travel(visual.chip, Step::Motion::enters, visual.to + Point{0, -1}, visual.to, visual.frames);
}
void BoardView::ShowSwap(const Visual& visual) {
    Travel(visual.chip, Step::Motion::smooth, visual.from, visual.to, visual.frames, swapAhead);
    Travel(visual.otherChip, Step::Motion::smooth, visual.to, visual.from, visual.frames, swapAhead);
    if (PieceView* moved = Find(visual.chip)) moved->steps.back().isAbove = true;
}
// A fox or a bird swaps with the piece in its way. Before that, the fox chews: it is squashed repeatedly during `delay`.
void BoardView::ShowAnimalStep(const Visual& visual, Step::Motion motion) {
    for (float t = 0; t < visual.delay; t += 0.38f) Invoke(t, [this, number = visual.chip] { Squash(number); });
    Travel(visual.chip, motion, visual.from, visual.to, visual.frames, -visual.delay);
    Travel(visual.otherChip, Step::Motion::smooth, visual.to, visual.from, visual.frames, -visual.delay);
}
void BoardView::ShowFoxEnterDen(const Visual& visual) {
    Travel(visual.chip, Step::Motion::jumps, visual.from, visual.to, visual.frames);
    PieceView* view = Find(visual.chip);
    if (!view) return;
    Looks* fox = view->layers.back().looks;
    Tweens::Scale(fox->transform, 0, 0.35f).SetDelay(Seconds(visual.frames) - 0.4f).SetEase(Ease::InQuad).OnComplete([fox] {
        fox->SetOpacity(0);
    });
}

// The matched pieces fly into the bonus that they make.
void BoardView::ShowMerge(const Visual& visual) {
    for (int number : visual.pieces) {
        PieceView* view = Find(number);
        if (!view) continue;
        const auto cell = std::ranges::find_if(visual.cells, [&](Point pos) { return ChipAt(pos) && ChipAt(pos)->number == number; });
        const bool stays = cell != visual.cells.end();
        if (!stays) FlyIntoBonus(*view, visual);
        // A sack doesn't fly, it only opens.
        else if (!ChipAt(*cell)->TopIs(LayerKind::SURPRIZE)) FlyCopyIntoBonus(*view, visual);
    }
    Grow(visual.to, Seconds(visual.frames) * 0.6f);
    Burst("rocket-start", visual.to);
}
void BoardView::FlyIntoBonus(PieceView& view, const Visual& merge) {
    Travel(view.number, Step::Motion::smooth, PlaceOf(view), merge.to, merge.frames);
    view.leaves = clock + Seconds(merge.frames) - shrinks;
    for (auto& layer : view.layers) layer.leaves = clock;
}
// Lets a copy of the piece fly into the bonus, because the piece itself stays in its cell, for example under ice.
void BoardView::FlyCopyIntoBonus(const PieceView& view, const Visual& merge) {
    SceneObject& copy = view.layers.front().looks->object->Copy(transform);
    copy.transform->SetLocalPosition(GridToWorld(PlaceOf(view), Depth::lifted));
    Tweens::LocalMove(copy.transform, GridToWorld(merge.to, Depth::lifted), Seconds(merge.frames));
    Tweens::Scale(copy.transform, 0, Seconds(merge.frames)).SetEase(Ease::InQuad);
    copy.Destroy(Seconds(merge.frames));
}
void BoardView::ShowReplaced(const Visual& visual) {
    Leave(Find(visual.otherChip));
    Grow(visual.to);
    Burst("piece-in-blast", visual.to, "star");
}

void BoardView::ShowWeakened(const Visual& visual) {
    if (LayerView* layer = LayerOf(visual)) Burst(layer->looks->effect, visual.to);
    Squash(visual.chip);
}
// The sack shrinks, then its content appears.
void BoardView::ShowOpenSack(const Visual& visual) {
    if (LayerView* sack = visual.isEmpty ? nullptr : LayerOf(visual))
        Tweens::Scale(sack->looks->transform, 0, 0.4f).SetEase(Ease::InBack).OnComplete([this, looks = sack->looks, number = visual.chip] {
            looks->SetOpacity(0);
            if (PieceView* opened = Find(number)) opened->grows = clock;
        });
    Burst("piece-in-blast", visual.to, "tangerine");
}
void BoardView::ShowShake(const Visual& visual) {
    if (LayerView* jar = LayerOf(visual))
        Tweens::Between(jar->looks, 0, 1, 0.4f, [looks = jar->looks](float t) {
            looks->transform->SetLocalAngle(14 * (1 - t) * std::sin(4 * std::numbers::pi_v<float> * t));
        }).SetEase(Ease::Linear);
}

// All shuffled pieces fly to the middle of the board, wait, and fly to their new cells. They are drawn above the pieces that stay.
void BoardView::ShowShuffle(const Visual& visual) {
    const IntRect& bounds = core->Grid.Bounds;
    const Vec2 middle = (Vec2(GridToWorld(bounds.minX, bounds.minY, 0)) + Vec2(GridToWorld(bounds.maxX, bounds.maxY, 0))) / 2;
    std::map<int, Point> places;
    core->Grid.ForeachExistingChip([&](const Chip& chip) { places[chip.number] = chip.Pos; });
    const float start = FrameStart(), third = Seconds(visual.frames) / 3;
    for (size_t i = 0; i < visual.pieces.size(); ++i) {
        PieceView* view = Find(visual.pieces[i]);
        auto place = places.find(visual.pieces[i]);
        if (!view || place == places.end()) continue;
        view->steps = {{Step::Motion::smooth, GridToWorld(visual.cells[i]), middle, start, start + third, true},
                       {Step::Motion::smooth, middle, GridToWorld(place->second), start + 2 * third, start + 3 * third, true}};
        // The pieces spin, each to a different angle, so that they look like a heap in the middle and not like a single piece.
        Tweens::Between(view->object, 0, 3, 3 * third, [object = view->object, turn = static_cast<float>(i * 137 % 360) - 180](float t) {
            object->transform->SetLocalAngle(turn * std::min({t, 1.0f, 3 - t}) + 360 * std::clamp(t - 0.5f, 0.0f, 2.0f));
        }).SetEase(Ease::Linear);
    }
}
