#include "engine/ui/Pointer.h"
#include <map>
#include <set>
#include "engine/EngineLog.h"
#include "engine/draw/SceneDrawing.h"

void LogHandlerError(const Component& component) { EngineLog::Error(component.Describe(), std::current_exception()); }

namespace Pointer {

// A finger is never quite still: it drags only after so many pixels.
static constexpr float dragThreshold = 16;

struct Input {
    enum Kind { move, down, up, scroll, press, release } kind;
    int pointer = 0, button = 0;
    Vec2 position, amount;
    std::string key;
};
static std::vector<Input> waiting;

struct Finger {
    PointerEvent event;
    bool isDown = false;
    Ref<SceneObject> over;                          // what it entered, with all above
    Ref<SceneObject> clickTarget;
};
static std::map<int, Finger> fingers;
static std::set<std::string> keysDown, keysPressed;
static bool wentDown = false, wentUp = false;
static Ref<SceneObject> selected;

void Move(Vec2 position, int pointer) { waiting.push_back({Input::move, pointer, 0, position, {}, {}}); }
void Down(Vec2 position, int pointer, int button) { waiting.push_back({Input::down, pointer, button, position, {}, {}}); }
void Up(Vec2 position, int pointer, int button) { waiting.push_back({Input::up, pointer, button, position, {}, {}}); }
void Scroll(Vec2 position, Vec2 amount) { waiting.push_back({Input::scroll, 0, 0, position, amount, {}}); }
void Press(const std::string& key) { waiting.push_back({Input::press, 0, 0, {}, {}, key}); }
void Release(const std::string& key) { waiting.push_back({Input::release, 0, 0, {}, {}, key}); }

static Finger* First() { return fingers.empty() ? nullptr : &fingers.begin()->second; }
Vec2 Position() { return First() ? First()->event.position : Vec2{-1, -1}; }
bool IsDown() {
    return std::ranges::any_of(fingers, [](auto& entry) { return entry.second.isDown; });
}
bool WentDown() { return wentDown; }
bool WentUp() { return wentUp; }
int TouchCount() {
    return static_cast<int>(std::ranges::count_if(fingers, [](auto& entry) { return entry.second.isDown; }));
}
std::vector<Drawable*> HitsAt(Vec2 position) { return SceneDrawing::HitsAt(position); }
bool IsOverUi() { return First() && !HitsAt(Position()).empty(); }
bool IsKeyDown(const std::string& key) { return keysDown.contains(key); }
bool WasKeyPressed(const std::string& key) { return keysPressed.contains(key); }
void Select(SceneObject* object) { selected = object; }

// Enter and exit reach every object on the way from what was under the pointer to what is now.
static void Enter(Finger& finger, SceneObject* now) {
    SceneObject* before = finger.over.get();
    if (before == now) return;
    auto holds = [](SceneObject* outer, SceneObject* inner) { return outer && inner && inner->transform->IsBelow(*outer->transform); };
    for (Transform* t = before ? before->transform : nullptr; t && !holds(t->object, now); t = t->Parent())
        Send<PointerExitHandler, PointerEvent&>(t->object, &PointerExitHandler::OnPointerExit, finger.event);
    for (Transform* t = now ? now->transform : nullptr; t && !holds(t->object, before); t = t->Parent())
        Send<PointerEnterHandler, PointerEvent&>(t->object, &PointerEnterHandler::OnPointerEnter, finger.event);
    finger.over = now;
}

static void Handle(const Input& input) {
    if (input.kind == Input::press) {
        keysDown.insert(input.key);
        keysPressed.insert(input.key);
        if (input.key == "Return" && selected) Send<SubmitHandler>(HandlerFor<SubmitHandler>(selected.get()), &SubmitHandler::OnSubmit);
        return;
    }
    if (input.kind == Input::release) {
        keysDown.erase(input.key);
        return;
    }
    Finger& finger = fingers[input.pointer];
    PointerEvent& event = finger.event;
    event.pointer = input.pointer;
    event.delta = input.position - event.position;
    event.position = input.position;
    auto hits = HitsAt(event.position);
    event.hit = hits.empty() ? nullptr : hits[0];
    SceneObject* under = event.hit ? event.hit->object : nullptr;
    Enter(finger, under);

    if (input.kind == Input::scroll) {
        event.scroll = input.amount;
        Send<ScrollHandler, PointerEvent&>(HandlerFor<ScrollHandler>(under), &ScrollHandler::OnScroll, event);
        event.scroll = {};
    } else if (input.kind == Input::down) {
        wentDown = true;
        finger.isDown = true;
        event.button = input.button;
        event.pressPosition = event.position;
        event.dragging = false;
        event.delta = {};
        finger.clickTarget = HandlerFor<PointerClickHandler>(under);
        SceneObject* downTarget = HandlerFor<PointerDownHandler>(under);
        event.pressed = downTarget ? downTarget : finger.clickTarget.get();
        event.dragged = HandlerFor<DragHandler>(under);
        Send<PointerDownHandler, PointerEvent&>(downTarget, &PointerDownHandler::OnPointerDown, event);
    } else if (input.kind == Input::move && finger.isDown) {
        bool startsNow = !event.dragging && (event.position - event.pressPosition).Length() > dragThreshold;
        if (startsNow) {
            event.dragging = true;
            Send<BeginDragHandler, PointerEvent&>(event.dragged.get(), &BeginDragHandler::OnBeginDrag, event);
            if (event.dragged && event.dragged != event.pressed) {      // the drag takes the press away from a button inside
                Send<PointerUpHandler, PointerEvent&>(event.pressed.get(), &PointerUpHandler::OnPointerUp, event);
                event.pressed = nullptr;
                finger.clickTarget = nullptr;
            }
        }
        if (event.dragging) Send<DragHandler, PointerEvent&>(event.dragged.get(), &DragHandler::OnDrag, event);
    } else if (input.kind == Input::up && finger.isDown) {
        wentUp = true;
        finger.isDown = false;
        Send<PointerUpHandler, PointerEvent&>(event.pressed.get(), &PointerUpHandler::OnPointerUp, event);
        if (event.dragging) Send<EndDragHandler, PointerEvent&>(event.dragged.get(), &EndDragHandler::OnEndDrag, event);
        SceneObject* clicked = finger.clickTarget.get();
        if (clicked && HandlerFor<PointerClickHandler>(under) == clicked)
            Send<PointerClickHandler, PointerEvent&>(clicked, &PointerClickHandler::OnPointerClick, event);
        event.pressed = event.dragged = nullptr;
        finger.clickTarget = nullptr;
        event.dragging = false;
        if (input.pointer != 0) Enter(finger, nullptr);                 // a finger that is lifted is over nothing
    }
}

void Process() {
    wentDown = wentUp = false;
    keysPressed.clear();
    std::erase_if(fingers, [](auto& entry) { return entry.first != 0 && !entry.second.isDown; });
    for (auto& input : std::exchange(waiting, {})) Handle(input);
}

void Forget() {
    waiting.clear();
    fingers.clear();
    keysDown.clear();
    keysPressed.clear();
    selected = nullptr;
}

}
