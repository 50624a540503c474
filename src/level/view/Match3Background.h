#pragma once
#include "engine/draw/Canvas.h"
#include "engine/draw/Image.h"
#include "ui/screens/PlacePicture.h"
#include "ui/screens/Templates.h"

// The picture behind the board. It darkens while the player aims a trick. After a win, another one appears in front and covers the board.
class Match3Background : public Component {
public:
    static constexpr UseTemplate useTemplate{"Prefabs/UI/Components/Match3Background"};
    Ref<Canvas> canvas;
    Ref<CanvasGroup> canvasGroup;
    Ref<PlacePicture> place;
    Ref<Image> dark;
    float darkness = 0.9f, shadeTime = 0.3f;
    int appearOverFieldOrder = 100;
    FIELDS(canvas, canvasGroup, place, dark, darkness, shadeTime, appearOverFieldOrder)

    void Shade();
    void UnShade(std::function<void()> callback = {});
    void AppearOverField(float duration);
    void OnCreated() override;
};
