#include "expeditions/GridCtl.h"
#include "engine/Clock.h"
#include "engine/draw/Camera.h"
#include "ui/helpers/SceneHelpers.h"

std::map<TilePos, char> GridCtl::Read(const std::vector<std::string>& rows) {
    std::map<TilePos, char> all;
    for (size_t row = 0; row < rows.size(); ++row)
        for (size_t x = 0; x < rows[row].size(); ++x)
            if (rows[row][x] != ' ') all[{static_cast<int>(x), static_cast<int>(rows.size() - 1 - row)}] = rows[row][x];
    return all;
}
const ExpeditionTile& GridCtl::TileOf(char letter) const {
    auto found = std::ranges::find(tiles, std::string(1, letter), &ExpeditionTile::letter);
    if (found == tiles.end()) throw ArgumentError(fmt::format("{}: no tile is called \"{}\"", object->Path(), letter));
    return *found;
}

// ---- set-up. The blocks are known before the first obstacle asks for its own.

void GridCtl::OnCreated() {
    const auto groundCells = Read(ground);
    if (groundCells.empty()) throw InvalidOperationError(object->Path() + ": ground is empty");
    TilePos low = groundCells.begin()->first, high = low;
    for (auto& [cell, letter] : groundCells) {
        low = {std::min(low.x, cell.x), std::min(low.y, cell.y)};
        high = {std::max(high.x, cell.x), std::max(high.y, cell.y)};
        Draw(cell, TileOf(letter), 0);
    }
    math = BlockmapMath::Over({low, {high.x - low.x + 1, high.y - low.y + 1}});
    busy.emplace(math);
    blocks = Blockmap(math.blockMapSize);

    std::optional<std::pair<TilePos, const ExpeditionTile*>> start;
    const auto letters = Read(things);
    for (auto& [cell, letter] : letters) {
        const ExpeditionTile& tile = TileOf(letter);
        if (!groundCells.contains(cell)) throw InvalidOperationError(fmt::format("{}: tile \"{}\" at {} lies outside the ground", object->Path(), letter, cell.ToString()));
        if (tile.kind == TileKind::player) start = {cell, &tile};
        else if (tile.kind != TileKind::building) busy->FillBusyMapTile(cell, tile.Size(), true);
    }
    math.AllBlockBounds().Each([&](TilePos block) { blocks[block].cluttered = busy->IsBlockHasBusyTile(block); });
    if (start) playerStartBP = math.TileToBlock(start->first);

    for (auto& [cell, letter] : letters) {
        const ExpeditionTile& tile = TileOf(letter);
        if (tile.kind == TileKind::player) continue;
        SpriteRenderer& picture = Draw(cell, tile, OrderAt(static_cast<float>(cell.y)));
        placed[cell] = {&tile, &picture};
        if (tile.kind != TileKind::obstacle) continue;
        auto& box = picture.object->Add<BoxCollider>();
        box.size = Vec2{tile.size.x, tile.size.y} * (1 / tile.scale);
        if (tile.stands) box.offset = {0, box.size.y / 2};
        auto& obstacle = picture.object->Add<ObstacleTilePref>();
        obstacle.tile = &tile;
        obstacle.position = cell;
        obstacle.grid = this;
    }
    math.AllBlockBounds().Each([&](TilePos block) { ShowBlock(block); });
    UpdateBlocks();
    if (start) PlacePlayer(start->first, *start->second);
    for (Quest* quest : object->GetAllInChildren<Quest>()) quest->Validate(*this);
}

SpriteRenderer& GridCtl::Draw(TilePos cell, const ExpeditionTile& tile, int order) {
    SceneObject& made = SceneObject::New(tile.letter, transform);
    made.transform->SetLocalPosition({static_cast<float>(cell.x) + tile.size.x / 2, static_cast<float>(cell.y) + (tile.stands ? 0.15f : tile.size.y / 2), 0});
    made.transform->SetLocalScale(tile.scale);
    auto& picture = made.Add<SpriteRenderer>();
    picture.sprite = tile.look;
    picture.color = tile.color;
    picture.sortingOrder = order;
    return picture;
}
void GridCtl::PlacePlayer(TilePos cell, const ExpeditionTile& tile) {
    player = Draw(cell, tile, OrderAt(static_cast<float>(cell.y))).object->Add<PlayerMovementCtl>();
}

// ---- the mist

void GridCtl::UpdateBlocks() {
    for (TilePos block : blocks.Walk(playerStartBP)) ShowBlock(block);
}
void GridCtl::ShowBlock(TilePos block) {
    const BlockState state = blocks[block].state;
    math.BlockToTileBounds(block).Each([&](TilePos cell) {
        auto found = placed.find(cell);
        if (found == placed.end()) return;
        SpriteRenderer& picture = *found->second.picture;
        picture.color.a = state == BlockState::open ? 1 : state == BlockState::unreachable ? 0.5f : 0;
        picture.object->SetActive(state != BlockState::hidden);
        if (auto* obstacle = picture.object->Get<ObstacleTilePref>()) obstacle->interactable = state == BlockState::open;
    });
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
        if (ObstacleAt(cell)) ClearObstacle(cell);      // a second tap may come while it closes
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
    if (player) player->SetMoveTo(picture->transform->Position());
    picture->object->Destroy();
    if (opened) opened->HideAndClose();
    opened = nullptr;
}

void ObstacleTilePref::OnPointerClick(PointerEvent& event) {
    if (interactable && !event.dragging && event.button == 0) grid->OnObstacleClick(*this);
}
Vec2 ObstacleTilePref::Top() const {
    const Rect picture = object->Need<SpriteRenderer>().Bounds();
    return transform->WorldPoint({0, picture.Top()}) + Vec2{0, (tile->popupPivotY - 1) * 0.5f};
}

ObstaclePopup& ObstaclePopup::InitAndShow(ObstacleTilePref& obstacle) {
    tilePref = &obstacle;
    text->SetText(std::to_string(obstacle.tile->health));
    popup->SetPosition(UIUtils::WorldToUIPosition(Vec3(obstacle.Top())));
    Initialized();
    Show();
    return *this;
}

// ---- the one who explores

void PlayerMovementCtl::OnUpdate() {
    if (!moveTo) return;
    Vec2 way = *moveTo - Vec2(transform->Position());
    if (way.Length() > 1) way = way * (1 / way.Length());
    transform->SetPosition(Vec3(Vec2(transform->Position()) + way * (movementSpeed * Clock::FrameTime())));
    object->Need<SpriteRenderer>().sortingOrder = GridCtl::OrderAt(transform->LocalPosition().y);
}

void Quest::Validate(const GridCtl& grid) const {
    for (auto& task : tasks) {
        if (task.at) {
            const TilePos cell{static_cast<int>(task.at->x), static_cast<int>(task.at->y)};
            if (!grid.ObstacleAt(cell)) throw NullReferenceError("No obstacle found at pos " + cell.ToString());
        } else {
            if (task.tile.empty()) throw NullReferenceError("tile is null");
            if (task.amount <= 0) throw InvalidOperationError("amount must be positive");
        }
    }
}
