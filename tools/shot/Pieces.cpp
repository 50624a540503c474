#include "tools/shot/Pieces.h"
#include <array>
#include <cmath>
#include "engine/Engine.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Image.h"
#include "engine/draw/SceneDrawing.h"
#include "engine/draw/Screen.h"
#include "engine/scene/World.h"

static constexpr const char* shown[] = {"strawberry",      "clover",        "blueberries", "star",     "tangerine", "gem",   "tulip",
                                        "line-horizontal", "line-vertical", "bomb",        "big-bomb", "rainbow",   "rocket"};
static constexpr int cell = 130;

using Rgb = std::array<double, 3>;
static Rgb InGrey(Rgb light) {
    const double y = 0.2126 * light[0] + 0.7152 * light[1] + 0.0722 * light[2];
    return {y, y, y};
}
static Rgb WithoutGreen(Rgb light) { // as people without green cones see it; matrix by Machado et al., 2009
    auto [r, g, b] = light;
    return {0.367322 * r + 0.860646 * g - 0.227968 * b, 0.280085 * r + 0.672501 * g + 0.047413 * b,
            -0.011820 * r + 0.042940 * g + 0.968881 * b};
}
static uint8_t Level(double light) {
    const double value = light <= 0.0031308 ? 12.92 * light : 1.055 * std::pow(light, 1 / 2.4) - 0.055;
    return static_cast<uint8_t>(std::lround(std::clamp(value, 0.0, 1.0) * 255));
}
static double Light(uint8_t level) {
    const double value = level / 255.0;
    return value <= 0.04045 ? value / 12.92 : std::pow((value + 0.055) / 1.055, 2.4);
}

Pixels DrawPieces() {
    const int width = cell * static_cast<int>(std::size(shown)), height = cell;
    Screen::SetDeviceSize({1920, 1080});
    SceneObject& eye = SceneObject::New("Camera");
    eye.transform->SetLocalPosition({static_cast<float>(std::size(shown) - 1) / 2, 0, -10});
    Camera& camera = eye.Add<Camera>();
    camera.orthographicSize = 0.5f;
    camera.background = Color::Parse("#EAF4FC");
    for (size_t i = 0; i < std::size(shown); ++i) {
        SceneObject& piece = SceneObject::New(shown[i]);
        piece.transform->SetLocalPosition({static_cast<float>(i), 0, 0});
        piece.Add<SpriteRenderer>().sprite = Sprite::Find(shown[i]);
    }
    Engine::Frame(0);
    const Pixels row = SceneDrawing::DrawCamera(camera, width, height);
    World::DestroyScene();
    Engine::Frame(0);

    Pixels sheet = row;
    sheet.height = row.height * 3;
    sheet.bytes.resize(row.bytes.size() * 3);
    for (size_t i = 0; i < row.bytes.size(); i += 4) {
        const Rgb light{Light(row.bytes[i]), Light(row.bytes[i + 1]), Light(row.bytes[i + 2])};
        for (size_t way = 0; way < 3; ++way) {
            const Rgb seen = way == 0 ? light : way == 1 ? InGrey(light) : WithoutGreen(light);
            for (size_t c = 0; c < 3; ++c) sheet.bytes[way * row.bytes.size() + i + c] = Level(seen[c]);
            sheet.bytes[way * row.bytes.size() + i + 3] = row.bytes[i + 3];
        }
    }
    return sheet;
}
