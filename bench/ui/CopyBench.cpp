#include <chrono>
#include <cstdio>
#include "engine/Engine.h"
#include "engine/EngineLog.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/Label.h"
#include "engine/ui/Selectable.h"
#include "ui/UiComponents.h"
#include "ui/screens/Templates.h"

// Measures how long it takes to copy a popup from its template and destroy it. The benchmark fails if that takes more than
// twice as long as creating the same objects in code.

static void Frame() { Engine::Frame(0); }

static void CopyPopup() {
    Templates::Load("PopupFrame").Copy().Destroy();
    Frame();
}

static SceneObject& Make(const char* name, Transform* parent, Vec2 size) {
    SceneObject& object = SceneObject::NewRect(name, parent);
    object.GetRectTransform().SetSize(size);
    return object;
}
static Image& Picture(SceneObject& object, const char* look) {
    Image& image = object.Add<Image>();
    image.sprite = SpriteRef(Sprite::Find(look));
    return image;
}
static void BuildPopup() {
    SceneObject& popup = Make("PopupFrame", nullptr, {1920, 1080});
    popup.Add<Canvas>().sortingOrder = 10;
    popup.Add<CanvasGroup>();
    SceneObject& veil = Make("blackVeil", popup.transform, {1920, 1080});
    veil.Add<Image>().color = Color::Parse("veil");
    veil.Add<CanvasGroup>();
    veil.Add<Button>().pressedScale = 1;
    SceneObject& root = Make("root", popup.transform, {880, 956});
    root.Add<CanvasGroup>();
    Picture(Make("light", root.transform, {2000, 1400}), "glow").raycastTarget = false;
    Picture(Make("panel", root.transform, {880, 956}), "panel");
    Make("content", root.transform, {880, 956});
    SceneObject& ribbon = Make("ribbon", root.transform, {700, 136});
    Picture(ribbon, "ribbon").scale = 1.1f;
    Label& title = Make("title", ribbon.transform, {484, 125}).Add<Label>();
    title.SetText("Level 12");
    title.SetLook("ribbon");
    SceneObject& close = Make("closeBtn", root.transform, {128, 128});
    Picture(close, "button-round-close");
    close.Add<Button>();
    popup.Destroy();
    Frame();
}

template<class Call> static double Microseconds(Call&& call) {
    const auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < 500; ++i) call();
    return std::chrono::duration<double, std::micro>(std::chrono::steady_clock::now() - start).count() / 500;
}

bool Bench(int, char**) {
    EngineLog::SetPrinting(false);
    Engine::Start();
    AddUiComponentTypes();
    CopyPopup();
    BuildPopup();
    double ours = 1e9, reference = 1e9; // the fastest of several rounds, in which both are measured
    for (int round = 0; round < 9; ++round) {
        ours = std::min(ours, Microseconds(CopyPopup));
        reference = std::min(reference, Microseconds(BuildPopup));
    }
    const double ratio = ours / reference;
    std::printf("popup from its template: %.0f µs, ratio %.2f (at most 2)\n", ours, ratio);
    return ratio <= 2;
}
