#include "tools/shot/Sheet.h"
#include <cmath>
#include "engine/draw/Canvas.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/draw/SceneDrawing.h"
#include "engine/draw/Screen.h"

static constexpr int tileWidth = 480, tileHeight = 270, gap = 16, caption = 40; // px of the sheet

// Each pixel is the mean of `times` × `times` pixels: GPUs skip pixels when they shrink a picture this much.
static Pixels Shrink(const Pixels& picture, int times) {
    Pixels small(picture.width / times, picture.height / times);
    for (int y = 0; y < small.height; ++y)
        for (int x = 0; x < small.width; ++x)
            for (int c = 0; c < 4; ++c) {
                int sum = 0;
                for (int row = 0; row < times; ++row)
                    for (int column = 0; column < times; ++column) sum += picture.At(x * times + column, y * times + row)[c];
                small.At(x, y)[c] = static_cast<uint8_t>(sum / (times * times));
            }
    return small;
}

void Sheet::Add(const std::string& name, const Pixels& picture, const Rect& subject) {
    const int most = std::max(1, std::min(picture.width / tileWidth, picture.height / tileHeight));
    auto wanted = static_cast<int>(std::ceil(std::max((subject.width + 24) / tileWidth, (subject.height + 24) / tileHeight)));
    const int times = std::clamp(wanted, 1, most);
    const int width = std::min(picture.width, tileWidth * times), height = std::min(picture.height, tileHeight * times);
    auto from = [](float middle, int size, int whole) { return std::clamp(static_cast<int>(middle) - size / 2, 0, whole - size); };
    Vec2 middle = subject.Center();
    tiles.push_back(
        {name, Shrink(picture.Part(from(middle.x, width, picture.width), from(middle.y, height, picture.height), width, height), times)});
}

Pixels Sheet::Draw() const {
    const auto count = static_cast<int>(tiles.size());
    const int columns = std::max(1, static_cast<int>(std::ceil(std::sqrt(count * 0.9)))), rows = (count + columns - 1) / columns;
    const int width = columns * (tileWidth + gap) + gap, height = rows * (tileHeight + caption + gap) + gap;
    Screen::SetDeviceSize({static_cast<float>(width), static_cast<float>(height)});
    const float k = 1 / Screen::PixelScale(); // game units per pixel of the sheet

    SceneObject& sheet = SceneObject::NewRect("Sheet");
    sheet.Add<Canvas>();
    auto place = [&](int x, int y, int w, int h) -> SceneObject& {
        SceneObject& object = SceneObject::NewRect("tile", sheet.transform);
        auto& rect = object.GetRectTransform();
        rect.SetAnchors({0, 1}, {0, 1});
        rect.SetPivot({0, 1});
        rect.SetAnchoredPosition(Vec2{static_cast<float>(x), static_cast<float>(-y)} * k);
        rect.SetSizeDelta(Vec2{static_cast<float>(w), static_cast<float>(h)} * k);
        return object;
    };
    place(0, 0, width, height).Add<Image>().color = Color::Parse("#E8EEF4");
    for (int i = 0; i < count; ++i) {
        const Tile& tile = tiles[static_cast<size_t>(i)];
        const int x = gap + i % columns * (tileWidth + gap), y = gap + i / columns * (tileHeight + caption + gap);
        Image& picture = place(x + (tileWidth - tile.picture.width) / 2, y + (tileHeight - tile.picture.height) / 2, tile.picture.width,
                               tile.picture.height)
                             .Add<Image>();
        picture.sprite = SpriteRef(Sprite::FromPixels(tile.picture));
        Label& label = place(x, y + tileHeight, tileWidth, caption).Add<Label>();
        label.SetText(tile.name);
        label.SetSize(22 * k);
        label.minSize = 10 * k;
    }
    Pixels drawn = SceneDrawing::DrawPicture(width, height);
    sheet.Destroy();
    return drawn;
}
