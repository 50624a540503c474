#include <algorithm>
#include <cstdio>
#include "bench/OwnWork.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Image.h"
#include "engine/draw/SceneDrawing.h"
#include "engine/scene/World.h"

// 2,000 sprites that don't move. Measures our own cost of a frame, from walking through the scene's tree to passing everything to
// the graphics driver.

static constexpr int columns = 50, rows = 40;
static constexpr double limit = 400; // microseconds

static void MakeSprites() {
    const Sprite* looks[] = {Sprite::Find("star"), Sprite::Find("tulip")};
    if (!looks[0] || !looks[1]) throw Error("The pictures are missing; the build target art makes them");
    SceneObject::New("Camera").Add<Camera>().orthographicSize = 5;
    for (int i = 0; i < columns * rows; ++i) {
        SceneObject& object = SceneObject::New("Sprite");
        object.transform->SetLocalPosition(
            {static_cast<float>(i % columns - columns / 2) * 0.34f, static_cast<float>(i / columns - rows / 2) * 0.23f});
        object.transform->SetLocalScale(0.4f);
        object.Add<SpriteRenderer>().sprite = looks[i % 2];
    }
}

bool Bench(int, char**) {
    Engine::Start();
    const SilentWindow window;
    MakeSprites();
    double quietest = 1e9;
    for (int i = 0; i < 300; ++i) quietest = std::min(quietest, 1000 * SilentWindow::Frame());
    if (SceneDrawing::LastFrame().triangles < 2 * columns * rows) throw Error("Not all sprites are drawn");
    std::printf("%d sprites: %.0f µs of CPU time per frame (under %.0f)\n", columns * rows, quietest, limit);
    World::Clear();
    return quietest < limit;
}
