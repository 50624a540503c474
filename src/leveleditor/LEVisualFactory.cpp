#include "leveleditor/LEVisualFactory.h"
#include <set>
#include "engine/EngineLog.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/draw/Screen.h"
#include "level/view/Match3Utils.h"
#include "leveldrawing/CellLooks.h"
#include "leveleditor/LECore.h"

void LECamera::OnUpdate() {
    const Vec2 screen = Screen::Size();
    // Leaves room for a line of text above and below the board.
    const float room = screen.x - toolsWidth, cell = std::min(room / 12, (screen.y - 112) / 9);
    object->Need<Camera>().orthographicSize = screen.y / cell / 2;
    transform->SetLocalPosition({5.5f - toolsWidth / 2 / cell, -4, Match3Utils::Depth::camera});
}

static void AddText(SceneObject& object, const std::string& text, float width, float size) {
    SceneObject& label = SceneObject::NewRect("text", object.transform);
    auto* rect = &label.GetRectTransform();
    rect->SetSize({width, 40});
    rect->SetLocalScale(1 / SpriteRenderer::pixelsPerUnit);
    auto& shown = label.Add<Label>();
    shown.SetSize(size);
    shown.minSize = 8;
    shown.color = Color(1, 1, 1, 1);
    shown.SetText(text);
}

void LEVisualFactory::ShowCell(const LEGrid& grid, Point p) {
    auto& root = cells[static_cast<size_t>(p.X * LEGrid::Height + p.Y)];
    if (root) root->Destroy();
    root = SceneObject::New(fmt::format("{},{}", p.X, p.Y), transform);
    root->transform->SetLocalPosition(Match3Utils::GridToWorld(p));
    for (auto& look : LooksOf(grid, p)) {
        SceneObject& object = SceneObject::New(look.name, root->transform);
        object.transform->SetLocalPosition({look.offset, look.z});
        object.transform->SetLocalAngle(look.angle);
        auto& renderer = object.Add<SpriteRenderer>();
        const Sprite* mirrored = look.isMirrored ? Sprite::Find(look.sprite + "-mirrored") : nullptr;
        renderer.sprite = mirrored ? mirrored : Sprite::Find(look.sprite);
        renderer.flipX = look.isMirrored && !mirrored;
        renderer.color.a = look.canBeTransparent && isTransparent ? 0.5f : look.alpha;
        if (!renderer.sprite) { // shows a plain tile with its name instead
            static std::set<std::string> missing;
            if (missing.insert(look.name).second)
                EngineLog::Write(LogLevel::warning, "LEVisualFactory", "There is no picture for " + look.name);
            renderer.sprite = ResourcesHelper::LoadSprite("le-nothing");
            AddText(object, look.name.substr(look.name.find('_', 3) + 1), 74, 20);
        }
        if (look.text.empty()) continue;
        AddText(object, look.text, 30, 24);
        object.transform->Children()[0]->SetLocalPosition({0.345f, -0.345f, -0.01f});
    }
}

void LEVisualFactory::OnLateUpdate() {
    const LECore& core = LECore::Instance();
    const LEGrid& grid = core.drawing.Grid;
    const bool all = cells.empty() || isTransparent != core.transparency;
    if (!all && grid == shown) return;
    isTransparent = core.transparency;
    cells.resize(LEGrid::Width * LEGrid::Height);
    auto hasTeleport = [](const LEGrid& one, Point p) { return one.TeleportAt(p) ? *one.TeleportAt(p) : LETeleportData{-1}; };
    auto isOther = [&](Point p) { return !(grid.At(p) == shown.At(p)) || !(hasTeleport(grid, p) == hasTeleport(shown, p)); };
    auto bends = [&](Point p) { // a road bends towards a neighbour that has changed
        if (grid.At(p).FoxRoad == FoxDirectionType::NONE) return false;
        return std::ranges::any_of(std::initializer_list<Point>{{0, -1}, {1, 0}, {0, 1}, {-1, 0}}, [&](Point step) {
            return !LEGrid::OutOfBounds(p + step) && grid.At(p + step).FoxRoad != shown.At(p + step).FoxRoad;
        });
    };
    LEGrid::ForEach([&](Point p) {
        if (all || isOther(p) || bends(p)) ShowCell(grid, p);
    });
    shown = grid;
}
