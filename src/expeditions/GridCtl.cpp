#include "expeditions/GridCtl.h"
#include "engine/draw/Camera.h"
#include "engine/motion/Particles.h"
#include "engine/overlay/Gui.h"
#include "expeditions/Quest.h"

static char LetterAt(const std::vector<std::string>& rows, TilePos cell) {
    const int row = static_cast<int>(rows.size()) - 1 - cell.y;
    if (row < 0 || cell.y < 0 || cell.x < 0 || cell.x >= static_cast<int>(rows[static_cast<size_t>(row)].size())) return ' ';
    return rows[static_cast<size_t>(row)][static_cast<size_t>(cell.x)];
}
template<class Action> static void EachLetter(const std::vector<std::string>& rows, Action&& action) {
    size_t width = 0;
    for (auto& row : rows) width = std::max(width, row.size());
    TileBox{{}, {static_cast<int>(width), static_cast<int>(rows.size())}}.Each([&](TilePos cell) {
        if (const char letter = LetterAt(rows, cell); letter != ' ') action(cell, letter);
    });
}
const ExpeditionTile& GridCtl::TileOf(char letter) const {
    auto found = std::ranges::find(tiles, std::string(1, letter), &ExpeditionTile::letter);
    if (found == tiles.end()) throw ArgumentError(fmt::format("{}: \"tiles\" has no entry for the letter \"{}\"", object->Path(), letter));
    return *found;
}
static Vec2 FootOf(TilePos cell, Vec2 size) { return {static_cast<float>(cell.x) + size.x / 2, static_cast<float>(cell.y) + 0.15f}; }

// ---- set-up. The blocks are created before the obstacles, because an obstacle depends on the state of its block.

void GridCtl::OnCreated() {
    MeasureGround();
    SpreadMist();
    ReadThings();
    UpdateBlocks();
    SetShowDebugTiles(showDebugTiles);
}
void GridCtl::OnStarted() {
    for (Quest* quest : World::FindAll<Quest>()) quest->Validate(*this);
}

void GridCtl::MeasureGround() {
    std::optional<TilePos> low, high;
    EachLetter(ground, [&](TilePos cell, char) {
        low = low ? TilePos{std::min(low->x, cell.x), std::min(low->y, cell.y)} : cell;
        high = high ? TilePos{std::max(high->x, cell.x), std::max(high->y, cell.y)} : cell;
    });
    if (!low) throw InvalidOperationError(object->Path() + ": \"ground\" has no tiles");
    math = BlockmapMath::Over({*low, {high->x - low->x + 1, high->y - low->y + 1}});
    busy.emplace(math);
    blocks = Blockmap(math.blockMapSize);
}

void GridCtl::ReadThings() {
    std::optional<TilePos> start; // if there are several, the last one counts
    EachLetter(things, [&](TilePos cell, char letter) {
        const ExpeditionTile& tile = TileOf(letter);
        if (LetterAt(ground, cell) == ' ')
            throw InvalidOperationError(
                fmt::format("{}: tile \"{}\" at {} is outside the ground", object->Path(), letter, cell.ToString()));
        if (tile.kind == TileKind::player) start = cell;
        else if (tile.kind != TileKind::building) busy->FillBusyMapTile(cell, tile.Size(), true);
    });
    math.AllBlockBounds().Each([&](TilePos block) { blocks[block].cluttered = busy->IsBlockHasBusyTile(block); });
    if (start) {
        playerStartBP = math.TileToBlock(*start);
        if (player) player->StandAt(transform->WorldPoint(FootOf(*start, {1, 1})));
    }
    EachLetter(things, [&](TilePos cell, char letter) {
        if (const ExpeditionTile& tile = TileOf(letter); tile.kind != TileKind::player) Place(cell, tile);
    });
    math.AllBlockBounds().Each([&](TilePos block) { SetBlockState(block, BlockState::hidden); });
}
void GridCtl::Place(TilePos cell, const ExpeditionTile& tile) {
    SceneObject& made = SceneObject::New(tile.letter, transform);
    made.transform->SetLocalPosition(Vec3(FootOf(cell, tile.size)));
    auto& picture = made.Add<SpriteRenderer>();
    picture.sprite = tile.look;
    picture.sortingOrder = OrderAt(static_cast<float>(cell.y));
    placed[cell] = {&tile, &picture};
    if (tile.kind != TileKind::obstacle) return;
    const Rect bounds = picture.Bounds();
    auto& box = made.Add<BoxCollider>();
    box.size = {bounds.width, bounds.height};
    box.offset = bounds.Center();
    auto& obstacle = made.Add<ObstacleTilePref>();
    obstacle.tile = &tile;
    obstacle.position = cell;
    obstacle.grid = this;
    obstacle.childListener = childListener;
}

// ---- the mist

void GridCtl::SpreadMist() {
    if (!mist) return;
    math.AllBlockBounds().Each([&](TilePos block) {
        const TileBox tilesBelow = math.BlockToTileBounds(block);
        SceneObject& copy = mist->Copy(transform);
        copy.transform->SetLocalPosition({static_cast<float>(tilesBelow.at.x) + 2, static_cast<float>(tilesBelow.at.y) + 2, 0});
        // Mirrors every second cloud, so that neighbouring clouds look different.
        if ((block.x + block.y) % 2) copy.transform->SetLocalScale({-1, 1, 1});
        for (auto* picture : copy.GetAllInChildren<SpriteRenderer>(true))
            picture->sortingOrder += OrderAt(static_cast<float>(tilesBelow.at.y));
        mists[block] = copy.Need<Animator>();
    });
}
void GridCtl::UpdateBlocks() {
    const std::vector<TilePos> changed = blocks.Walk(playerStartBP);
    if (showDebugTiles) FillGroundDebugTiles();
    for (TilePos block : changed) SetBlockState(block, blocks[block].state);
}
void GridCtl::SetBlockState(TilePos block, BlockState state) {
    if (auto found = mists.find(block); found != mists.end()) found->second->SetInt("state", static_cast<int>(state));
    math.BlockToTileBounds(block).Each([&](TilePos cell) {
        auto found = placed.find(cell);
        if (found == placed.end()) return;
        SpriteRenderer& picture = *found->second.picture;
        picture.color.a = state == BlockState::open ? 1 : state == BlockState::unreachable ? 0.5f : 0;
        picture.object->SetActive(state != BlockState::hidden);
        if (auto* obstacle = picture.object->Get<ObstacleTilePref>()) obstacle->interactable = state == BlockState::open;
    });
}
bool GridCtl::IsOpenAt(Vec2 place) const {
    const Vec2 local = transform->LocalPoint(place);
    const TilePos cell{static_cast<int>(std::floor(local.x)), static_cast<int>(std::floor(local.y))};
    return LetterAt(ground, cell) != ' ' && blocks[math.TileToBlock(cell)].state == BlockState::open;
}
void GridCtl::Walk(Vec2 place) {
    if (!player) return;
    const Vec2 here = player->transform->Position(), offset = place - here;
    const float steps = std::ceil(offset.Length() * 10);
    Vec2 end = here;
    for (float i = 1; i <= steps && IsOpenAt(here + offset * (i / steps)); ++i) end = here + offset * (i / steps);
    player->SetMoveTo(end);
}

// ---- developer overlay: blocks coloured by state

void GridCtl::OnGui() {
    bool show = showDebugTiles;
    if (Gui::Toggle(show, "Blocks")) SetShowDebugTiles(show);
}
void GridCtl::SetShowDebugTiles(bool show) {
    showDebugTiles = show;
    if (show) FillGroundDebugTiles();
    for (auto& [cell, tile] : debugTiles) tile->object->SetActive(show);
}
void GridCtl::FillGroundDebugTiles() {
    math.AllBlockBounds().Each([&](TilePos block) {
        const auto& [green, yellow, red, black] = groundDebugTiles;
        const auto [isCluttered, state] = blocks[block];
        const Color& color = state == BlockState::open ? (isCluttered ? yellow : green) : state == BlockState::unreachable ? red : black;
        math.BlockToTileBounds(block).Each([&](TilePos cell) { DebugTile(cell).color = color; });
    });
}
SpriteRenderer& GridCtl::DebugTile(TilePos cell) {
    Ref<SpriteRenderer>& tile = debugTiles[cell];
    if (!tile) {
        SceneObject& made = SceneObject::New("debug tile", transform);
        made.transform->SetLocalPosition({static_cast<float>(cell.x) + 0.5f, static_cast<float>(cell.y) + 0.5f, 0});
        tile = made.Add<SpriteRenderer>();
        tile->sprite = ResourcesHelper::LoadSprite("expedition-debug-tile");
        tile->sortingOrder = 5000; // in front of everything, even the mist
    }
    return *tile;
}

// ---- obstacles

const ExpeditionTile* GridCtl::ObstacleAt(TilePos tile) const {
    auto found = placed.find(tile);
    return found != placed.end() && found->second.tile->kind == TileKind::obstacle ? found->second.tile : nullptr;
}
std::vector<ObstacleTilePref*> GridCtl::Obstacles() const { return object->GetAllInChildren<ObstacleTilePref>(true); }

void GridCtl::OnObstacleClick(ObstacleTilePref& obstacle) {
    if (opened && opened->tilePref == &obstacle) return ClearObstacle(obstacle.position);
    if (opened) opened->HideAndClose();
    opened = Templates::Create<ObstaclePopup>().InitAndShow(obstacle);
    opened->clickablePopup->onClick.Add(this, [this, cell = obstacle.position] {
        if (ObstacleAt(cell)) ClearObstacle(cell); // a second tap, while the popup closes, finds no obstacle
    });
}

void GridCtl::ClearObstacle(TilePos tile) {
    const ExpeditionTile* obstacle = ObstacleAt(tile);
    if (!obstacle) throw NullReferenceError("No obstacle to clear");
    busy->FillBusyMapTile(tile, obstacle->Size(), false);
    bool hasChanged = false;
    math.TileSizeToBlockBounds(tile, obstacle->Size()).Each([&](TilePos block) {
        if (!blocks[block].cluttered || busy->IsBlockHasBusyTile(block)) return;
        blocks[block].cluttered = false;
        hasChanged = true;
    });
    if (hasChanged) UpdateBlocks();
    const Ref<SpriteRenderer> picture = placed.extract(tile).mapped().picture;
    Walk(picture->transform->Position());
    Burst(*obstacle, picture->transform->WorldPoint(picture->Bounds().Center()));
    picture->object->Destroy();
    if (opened) opened->HideAndClose();
    opened = nullptr;
}
void GridCtl::Burst(const ExpeditionTile& obstacle, Vec2 place) {
    if (obstacle.effect.empty()) return;
    SceneObject& burst = SceneObject::New("burst", transform);
    burst.transform->SetPosition(Vec3(place));
    burst.transform->SetLocalScale(std::max(obstacle.size.x, obstacle.size.y));
    auto& particles = burst.Add<Particles>();
    particles.sortingOrder = OrderAt(0);
    particles.effect = obstacle.effect;
    particles.Play();
    burst.Destroy(particles.Duration());
}
