#include "tools/shot/Stage.h"
#include "engine/Clock.h"
#include "engine/Engine.h"
#include "engine/draw/Canvas.h"
#include "engine/draw/Font.h"
#include "engine/draw/Image.h"
#include "engine/draw/SceneDrawing.h"
#include "engine/draw/Screen.h"
#include "engine/files/Content.h"
#include "engine/files/Resources.h"
#include "engine/scene/World.h"
#include "tests/helpers/SameDay.h"
#include "tools/shot/Samples.h"
#include "ui/nls/LocalizedText.h"
#include "ui/screens/BasePopup.h"

void BeginWindow(int width, int height) {
    Screen::SetDeviceSize({static_cast<float>(width), static_cast<float>(height)});
    Screen::ChooseCovers();
}

Stage::Stage(const std::string& name, int width, int height) : width(width), height(height) {
    Clock::Reset();
    BeginSameDay();
    // A letter's place in the font atlas can change the last bit of a colour. So each picture begins with an empty atlas.
    Font::Forget();
    BeginWindow(width, height);
    const std::string path = name.substr(0, name.find('+'));
    if (const SceneObject* original = Resources::LoadTemplate(path)) {
        PutUp(*original);
        if (Sample sample = FindSample(name)) sample(*subject);
        if (auto* popup = subject->Get<BasePopup>()) {                               // starts the popup, as the task queue does in the game
            if (popup->State() == UITaskState::created) popup->showAnim(*popup, {}); // without data, only its animation can start
            else popup->StartTask();
        }
    } else if (Content::HasScene(path)) {
        auto scene = Content::LoadScene(path);
        while (!scene.IsDone()) Engine::Frame(1.0 / 60);
        if (scene.Status() == LoadStatus::failed) throw ArgumentError("The scene \"" + name + "\" can't be shown");
        if (Sample sample = FindSample(name)) sample(*World::Roots().front()->object);
    } else {
        throw ArgumentError("There is no template or scene \"" + name + "\"");
    }
    begin = Clock::Time();
}

Stage::Emptied::~Emptied() {
    World::DestroyScene();
    Engine::Frame(0);
    EndSample();
}

void Stage::PutUp(const SceneObject& original) {
    auto* place = dynamic_cast<const RectTransform*>(original.transform);
    if (!place) { // an object of the world, such as a piece: drawn at the board's scale
        SceneObject& eye = SceneObject::New("Camera");
        eye.transform->SetLocalPosition({0, 0, -10});
        Camera& camera = eye.Add<Camera>();
        camera.orthographicSize = Screen::Size().y / SpriteRenderer::pixelsPerUnit / 2;
        camera.background = Color::Parse("floor");
        subject = original.Copy();
        return;
    }
    SceneObject& canvas = SceneObject::NewRect("Stage");
    canvas.Add<Canvas>();
    if (place->AnchorMin() != place->AnchorMax()) {
        Resources::LoadTemplate("TownBackground")->Copy(canvas.transform);
    } else {
        SceneObject& ground = SceneObject::NewRect("ground", canvas.transform);
        ground.GetRectTransform().SetAnchors({0, 0}, {1, 1});
        ground.GetRectTransform().SetSizeDelta({4, 4});
        ground.Add<Image>().color = Color::Parse("cream");
    }
    subject = original.Copy(original.Get<Canvas>() ? nullptr : canvas.transform); // popups have their own canvas, as in the game
}

Pixels Stage::PictureAt(float seconds) {
    const double moment = begin + seconds;
    while (Clock::Time() < moment - 1e-6) Engine::Frame(std::min(1.0 / 60, moment - Clock::Time()));
    return SceneDrawing::DrawPicture(width, height);
}

bool Stage::HasSomethingToSee() const { return !subject || subject->GetInChildren<Drawable>(); }

std::vector<std::string> Stage::TextsOutsideTheirBox() const {
    std::vector<std::string> found;
    if (subject)
        for (Label* label : subject->GetAllInChildren<Label>()) {
            if (label->Text().empty() || !label->Overflows()) continue;
            auto* text = label->object->Get<LocalizedText>();
            const bool hasKey = text && !text->Data().TextData.empty();
            found.push_back(fmt::format("{}: {}", label->Name(), hasKey ? text->Data().TextData[0].text : label->Text()));
        }
    return found;
}

Rect Stage::Subject() const {
    const Rect whole{0, 0, static_cast<float>(width), static_cast<float>(height)};
    if (!subject) return whole;
    Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
    const Camera* camera = dynamic_cast<RectTransform*>(subject->transform) ? nullptr : Camera::Main();
    for (Drawable* drawable : subject->GetAllInChildren<Drawable>()) {
        Rect bounds = drawable->Bounds();
        for (Vec2 corner :
             {Vec2{bounds.x, bounds.y}, Vec2{bounds.Right(), bounds.y}, Vec2{bounds.x, bounds.Top()}, Vec2{bounds.Right(), bounds.Top()}}) {
            Vec2 at = drawable->transform->WorldPoint(corner);
            if (camera) at = camera->ToScreen() * at;
            low = {std::min(low.x, at.x), std::min(low.y, at.y)};
            high = {std::max(high.x, at.x), std::max(high.y, at.y)};
        }
    }
    if (low.x > high.x) return whole;
    const float k = Screen::PixelScale();
    return Rect{low.x * k, whole.height - high.y * k, (high.x - low.x) * k, (high.y - low.y) * k}.Intersection(whole);
}
