#include "engine/ui/Pointer.h"
#include <deque>
#include <map>
#include <optional>
#include <set>
#include "engine/Clock.h"
#include "engine/EngineLog.h"
#include "engine/draw/SceneDrawing.h"
#include "engine/draw/Screen.h"
#include "engine/scene/World.h"
#include "engine/ui/ScrollView.h"

void LogHandlerError(const Component& component) { EngineLog::Error(component.Describe(), std::current_exception()); }

namespace Pointer {

float DragThreshold() { return std::max(16.0f, Screen::Fingertip() / 6); }

using Input = PointerInput;
static std::vector<Input> waiting;
static PointerCover* cover = nullptr;

static constexpr int noButton = -1; // for a release that doesn't count: it was cancelled, or another finger took over
struct Change {
    bool down;
    int button;
    Vec2 position;
    bool isOverUi; // whether the input was over the UI, which a tap may have closed by now
};
struct Finger {
    PointerEvent event;
    bool isDown = false;
    Ref<SceneObject> over; // the innermost object that the finger has entered
    Ref<SceneObject> clickTarget;
    Vec2 touched;                      // where clickTarget was pressed, in its own coordinates
    std::optional<Change> unseenPress; // this finger's press, if the game ignored it to follow another finger
    bool movesOn = false;              // the finger has moved farther than a resting thumb does
};
static std::map<int, Finger> fingers;
static std::set<std::string> keysDown, keysPressed, keysRepeated, keysReleased;
static Vec2 wheel;
static float quietFor = 0;
static Ref<SceneObject> selected;

// The one pointer that Position, IsDown, WentDown … report: the mouse, or one of several fingers. Each press and each release gets a frame
// of its own, so that the game also sees a tap that is shorter than a slow frame.
static struct {
    int pointer = 0;
    bool isDown = false; // state of the real button or finger
    Vec2 position{-1, -1};
    std::deque<Change> waiting;
    std::optional<Change> shown;    // the change that the game sees in this frame
    std::optional<int> shownButton; // the button that the game sees as pressed
    Vec2 pressPosition;             // where the game saw the last press
} followed;

void Move(Vec2 position, int pointer) { waiting.push_back({Input::move, pointer, 0, position, {}, {}}); }
void Down(Vec2 position, int pointer, int button) { waiting.push_back({Input::down, pointer, button, position, {}, {}}); }
void Up(Vec2 position, int pointer, int button) { waiting.push_back({Input::up, pointer, button, position, {}, {}}); }
void Cancel(int pointer) { waiting.push_back({.kind = Input::up, .pointer = pointer, .isCancelled = true}); }
void Scroll(Vec2 position, Vec2 amount) { waiting.push_back({Input::scroll, 0, 0, position, amount, {}}); }
void Press(const std::string& key, bool repeats) { waiting.push_back({Input::press, 0, 0, {}, {}, key, repeats}); }
void Release(const std::string& key) { waiting.push_back({Input::release, 0, 0, {}, {}, key}); }
void Type(const std::string& text, bool isByKey) { waiting.push_back({.kind = Input::type, .text = text, .isByKey = isByKey}); }
void Compose(const std::string& text) { waiting.push_back({Input::compose, 0, 0, {}, {}, text}); }

Vec2 Position() { return followed.shown ? followed.shown->position : followed.position; }
Vec2 SteadyPosition() {
    const bool isPressed = followed.shown || followed.shownButton; // also in the frame of the release
    return isPressed && (Position() - followed.pressPosition).Length() <= DragThreshold() ? followed.pressPosition : Position();
}
bool IsDown(int button) { return followed.shownButton == button; }
bool WentDown(int button) { return followed.shown && followed.shown->button == button && followed.shown->down; }
bool WentUp(int button) { return followed.shown && followed.shown->button == button && !followed.shown->down; }
Vec2 Wheel() { return wheel; }
float QuietFor() { return quietFor; }
void SkipWaiting() {
    followed.waiting.clear();
    if (!followed.isDown) followed.shownButton.reset();
}
int TouchCount() {
    return static_cast<int>(std::ranges::count_if(fingers, [](auto& entry) { return entry.second.isDown; }));
}
std::vector<Drawable*> HitsAt(Vec2 position) { return SceneDrawing::HitsAt(position); }
void SetCover(PointerCover* newCover) { cover = newCover; }
bool IsOverUi() {
    return (followed.shown && followed.shown->isOverUi) || (cover && cover->Contains(Position())) || !HitsAt(Position()).empty();
}
bool IsKeyDown(const std::string& key) { return keysDown.contains(key) || keysReleased.contains(key); }
bool WasKeyPressed(const std::string& key) { return keysPressed.contains(key); }
bool WasKeyRepeated(const std::string& key) { return keysRepeated.contains(key); }

void Select(SceneObject* object) {
    if (selected == object) return;
    SceneObject* before = selected.get();
    selected = object;
    Send<SelectHandler, bool>(before, &SelectHandler::OnSelect, false);
    Send<SelectHandler, bool>(object, &SelectHandler::OnSelect, true);
}
// Enter presses the selected object, but never through a popup that has opened on top of it.
static void Submit() {
    auto* rect = selected ? dynamic_cast<RectTransform*>(selected->transform) : nullptr;
    if (!rect || selected->IsBeingDestroyed()) return;
    auto hits = HitsAt(rect->WorldRect().Center());
    if (!hits.empty() && hits[0]->transform->IsBelow(*rect)) Send<SubmitHandler>(selected.get(), &SubmitHandler::OnSubmit);
}

template<class... Handlers> static bool HasAny(const SceneObject& object) {
    return std::ranges::any_of(object.Components(),
                               [](auto& component) { return component->IsEnabled() && (CastTo<Handlers>(*component) || ...); });
}
static SceneObject* UnderInWorld(Vec2 position) {
    for (BoxCollider* box : SceneDrawing::BoxesAt(position))
        if (HasAny<PointerClickHandler, PointerDownHandler, PointerUpHandler, PointerEnterHandler, PointerExitHandler, BeginDragHandler,
                   DragHandler, EndDragHandler, ScrollHandler>(*box->object))
            return box->object;
    return nullptr;
}

static SceneObject* Under(Vec2 position) {
    const auto hits = HitsAt(position);
    return hits.empty() ? UnderInWorld(position) : hits[0]->object;
}

// The veil behind a popup and a town's map also take clicks, but they are much larger than any button.
static bool IsLarge(const SceneObject& object) {
    auto* rect = CastTo<RectTransform>(*object.transform);
    auto* box = object.Get<BoxCollider>();
    const Vec2 size = rect ? rect->WorldRect().Size() : box ? SceneDrawing::ScreenRect(*box).Size() : Vec2();
    return size.x > Screen::Size().x / 2 && size.y > Screen::Size().y / 2;
}
bool IsOverButton() {
    const auto mouse = fingers.find(0);
    if (mouse == fingers.end() || (cover && cover->Contains(mouse->second.event.position))) return false;
    SceneObject* target = HandlerFor<PointerClickHandler>(Under(mouse->second.event.position));
    auto* control = target ? target->Get<Selectable>() : nullptr;
    return target && !IsLarge(*target) && (!control || control->IsInteractable());
}

// Sends an exit event to each object that the pointer has left, and an enter event to each object that it has entered, including
// parents.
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

static bool IsModifier(const std::string& key) { return key.ends_with(" Shift") || key.ends_with(" Ctrl") || key.ends_with(" GUI"); }
static bool IsHeld(const char* key) {
    return keysDown.contains(std::string("Left ") + key) || keysDown.contains(std::string("Right ") + key);
}

// Passes a key to the selected object. An error in its handler affects only this key.
static bool GiveToSelected(const Input& input) {
    if (!selected) return false;
    for (auto& component : selected->Components()) {
        auto* handler = component->IsActiveAndEnabled() ? CastTo<KeyHandler>(*component) : nullptr;
        if (!handler) continue;
        try {
            return handler->OnKey(input);
        } catch (...) {
            LogHandlerError(*component);
            return true;
        }
    }
    return false;
}

static void HandleKey(const Input& input, bool isCovered) {
    if (input.kind == Input::release) {
        if (keysDown.erase(input.text)) keysReleased.insert(input.text);
        return;
    }
    const bool isModifier = input.kind == Input::press && IsModifier(input.text);
    if (!isModifier && (isCovered || GiveToSelected(input))) return;
    if (input.kind == Input::press && input.repeats) keysRepeated.insert(input.text);
    if (input.kind == Input::press && !input.repeats) {
        keysDown.insert(input.text);
        keysPressed.insert(input.text);
        if (input.text == "Return" || input.text == "Keypad Enter") Submit();
    }
}

// ---- fingertips: a tap next to a button that is smaller than a fingertip also presses it

// The distance from the finger to the button; empty if the finger is on the button, or too far away.
static std::optional<float> DistanceToButton(Transform& button, Vec2 finger) {
    auto* rect = CastTo<RectTransform>(button);
    if (!rect) return {};
    const Rect place = rect->WorldRect();
    const Vec2 beside{std::max(place.x - finger.x, finger.x - place.Right()), std::max(place.y - finger.y, finger.y - place.Top())};
    const Vec2 reach{std::max((Screen::Fingertip() - place.width) / 2, 0.0f), std::max((Screen::Fingertip() - place.height) / 2, 0.0f)};
    const float distance = std::max(beside.x, beside.y);
    return distance > 0 && beside.x <= reach.x && beside.y <= reach.y ? std::optional(distance) : std::nullopt;
}
static void FindNearest(SceneObject& object, Vec2 finger, SceneObject*& nearest, float& distance) {
    if (!object.IsActive()) return;
    if (const auto own = HasAny<PointerClickHandler>(object) ? DistanceToButton(*object.transform, finger) : std::nullopt;
        own && *own < distance) {
        const auto hits = HitsAt(object.GetRectTransform().WorldRect().Center());
        if (!hits.empty() && HandlerFor<PointerClickHandler>(hits[0]->object) == &object) {
            nearest = &object;
            distance = *own;
        }
    }
    for (Transform* child : object.transform->Children()) FindNearest(*child->object, finger, nearest, distance);
}
// The object that a tap is meant for: a button within a fingertip's reach, unless the tap directly hits something else that is small.
static SceneObject* UnderFingertip(SceneObject* exact, Vec2 finger) {
    // A text field takes no clicks, but it can be selected.
    for (SceneObject* taker : {HandlerFor<PointerClickHandler>(exact), HandlerFor<SelectHandler>(exact)}) {
        auto* rect = taker ? CastTo<RectTransform>(*taker->transform) : nullptr;
        const Vec2 size = rect ? rect->WorldRect().Size() : Screen::Size();
        if (std::min(size.x, size.y) < 2 * Screen::Fingertip()) return exact;
    }
    SceneObject* nearest = exact;
    float distance = Screen::Fingertip();
    for (Transform* root : World::Roots()) FindNearest(*root->object, finger, nearest, distance);
    return nearest;
}

static Matrix ToScreen(Transform& object) {
    const Camera* camera = CastTo<RectTransform>(object) ? nullptr : Camera::Main();
    return camera ? camera->ToScreen() * object.ToWorld() : object.ToWorld();
}
// Whether a tap counts that ends now: a press would still be meant for the same object. A pressed button shrinks, and a house moves with
// the map. So this looks where the touched point is now, and adds the finger's own movement, unless that is too short for a drag.
static bool IsStillOnTarget(const Finger& finger) {
    const bool isFinger = finger.event.pointer != 0;
    const Vec2 moved = finger.event.position - finger.event.pressPosition;
    const Vec2 place =
        ToScreen(*finger.clickTarget->transform) * finger.touched + (isFinger && moved.Length() <= DragThreshold() ? Vec2() : moved);
    return HandlerFor<PointerClickHandler>(isFinger ? UnderFingertip(Under(place), place) : Under(place)) == finger.clickTarget;
}

// Players who hold a phone in two hands often rest a thumb on the screen. So the game follows an additional finger as soon as it moves
// or taps. From then on the game ignores all other fingers that are down, until they are lifted.
static void Follow(int pointer) {
    const Finger& finger = fingers[pointer];
    if (finger.unseenPress && followed.isDown) followed.waiting.push_back({false, noButton, followed.position, false});
    followed.pointer = pointer;
    followed.isDown = true;
    followed.position = finger.event.position;
    if (finger.unseenPress) followed.waiting.push_back(*finger.unseenPress);
    for (auto& [other, any] : fingers) any.unseenPress.reset();
}

// Moves the pointer to the place of the input, and returns the object that is under it there.
static SceneObject* MoveTo(Finger& finger, const Input& input) {
    PointerEvent& event = finger.event;
    event.pointer = input.pointer;
    event.delta = input.position - event.position;
    event.position = input.position;
    const auto hits = HitsAt(event.position);
    event.hit = hits.empty() ? nullptr : hits[0];
    SceneObject* under = event.hit ? event.hit->object : UnderInWorld(event.position);
    if (input.kind == Input::down && input.pointer != 0) under = UnderFingertip(under, event.position); // the mouse is exact
    if (finger.clickTarget && HandlerFor<PointerClickHandler>(under) != finger.clickTarget && IsStillOnTarget(finger))
        under = finger.clickTarget.get();
    Enter(finger, under);
    if (!followed.isDown && input.pointer == 0) followed.pointer = 0;
    if (followed.pointer == input.pointer) followed.position = input.position;
    return under;
}

static void TurnWheel(PointerEvent& event, Vec2 amount, SceneObject* under) {
    wheel = wheel + amount;
    event.scroll = amount;
    Send<ScrollHandler, PointerEvent&>(HandlerFor<ScrollHandler>(under), &ScrollHandler::OnScroll, event);
    event.scroll = {};
}

static void PutDown(Finger& finger, const Input& input, SceneObject* under) {
    PointerEvent& event = finger.event;
    finger.isDown = true;
    for (auto& [pointer, any] : fingers)
        if (any.isDown) any.event.isAlone = TouchCount() == 1;
    event.button = input.button;
    finger.unseenPress = {true, input.button, input.position, event.hit != nullptr};
    finger.movesOn = false;
    if (!followed.isDown) Follow(input.pointer);
    event.pressPosition = event.position;
    event.quietBefore = std::exchange(quietFor, 0.0f);
    event.dragging = event.isCancelled = false;
    event.delta = {};
    event.dragged = HandlerFor<DragHandler>(under);
    if (auto* list = event.dragged ? event.dragged->Get<ScrollView>() : nullptr) {
        if (list->IsGliding()) under = nullptr; // a touch on a moving list only stops it
        list->StopMovement();
    }
    Select(HandlerFor<SelectHandler>(under));
    finger.clickTarget = HandlerFor<PointerClickHandler>(under);
    if (finger.clickTarget) finger.touched = ToScreen(*finger.clickTarget->transform).Inverse() * event.position;
    SceneObject* downTarget = HandlerFor<PointerDownHandler>(under);
    event.pressed = downTarget ? downTarget : finger.clickTarget.get();
    Send<PointerDownHandler, PointerEvent&>(downTarget, &PointerDownHandler::OnPointerDown, event);
}

static void Drag(Finger& finger) {
    PointerEvent& event = finger.event;
    const float distance = (event.position - event.pressPosition).Length();
    if (!finger.movesOn && distance > std::max(DragThreshold(), Screen::Fingertip() / 3)) {
        finger.movesOn = true;
        if (finger.unseenPress || (followed.isDown && followed.pointer == event.pointer)) Follow(event.pointer);
    }
    // A list that fits can't be dragged, so a thumb that taps a button in it may slide farther.
    auto* list = event.dragged ? event.dragged->Get<ScrollView>() : nullptr;
    if (!event.dragging && distance > DragThreshold() * (list && !list->CanScroll() ? 2 : 1)) {
        event.dragging = true;
        Send<BeginDragHandler, PointerEvent&>(event.dragged.get(), &BeginDragHandler::OnBeginDrag, event);
        if (event.dragged && event.dragged != event.pressed) { // dragging an object cancels the press of a button in it
            Send<PointerUpHandler, PointerEvent&>(event.pressed.get(), &PointerUpHandler::OnPointerUp, event);
            event.pressed = nullptr;
            finger.clickTarget = nullptr;
        }
    }
    if (event.dragging) Send<DragHandler, PointerEvent&>(event.dragged.get(), &DragHandler::OnDrag, event);
}

static void Lift(Finger& finger, const Input& input, SceneObject* under) {
    PointerEvent& event = finger.event;
    finger.isDown = false;
    quietFor = 0;
    event.isCancelled = input.isCancelled;
    if (event.isCancelled) finger.clickTarget = nullptr;
    else if (finger.unseenPress) Follow(input.pointer);
    if (followed.pointer == input.pointer && followed.isDown) {
        followed.isDown = false;
        followed.waiting.push_back({false, event.isCancelled ? noButton : input.button, input.position, event.hit != nullptr});
    }
    Send<PointerUpHandler, PointerEvent&>(event.pressed.get(), &PointerUpHandler::OnPointerUp, event);
    if (event.dragging) Send<EndDragHandler, PointerEvent&>(event.dragged.get(), &EndDragHandler::OnEndDrag, event);
    SceneObject* clicked = finger.clickTarget.get();
    const bool isThere = clicked && !clicked->IsBeingDestroyed(); // an earlier tap in this frame may have destroyed it
    if (isThere && HandlerFor<PointerClickHandler>(under) == clicked)
        Send<PointerClickHandler, PointerEvent&>(clicked, &PointerClickHandler::OnPointerClick, event);
    event.pressed = event.dragged = nullptr;
    finger.clickTarget = nullptr;
    event.dragging = false;
    if (input.pointer != 0) Enter(finger, nullptr); // a lifted finger isn't over any object
}

static void HandlePointer(const Input& input, bool isCovered) {
    Finger& finger = fingers[input.pointer];
    if (isCovered && !finger.isDown) { // a press that began in the game stays with the game
        Enter(finger, nullptr);
        finger.event.position = input.position;
        if (followed.pointer == input.pointer && !followed.isDown) followed.position = input.position;
        return;
    }
    // Only one button counts at a time: while it is pressed, all others are ignored.
    if (input.kind == Input::down && finger.isDown) return;
    if (input.kind == Input::up && (!finger.isDown || (input.button != finger.event.button && !input.isCancelled))) return;
    SceneObject* under = MoveTo(finger, input);
    if (input.kind == Input::scroll) TurnWheel(finger.event, input.amount, under);
    else if (input.kind == Input::down) PutDown(finger, input, under);
    else if (input.kind == Input::up) Lift(finger, input, under);
    else if (finger.isDown) Drag(finger);
}

static void Handle(Input& input) {
    input.shift = IsHeld("Shift");
    input.control = IsHeld("Ctrl") || IsHeld("GUI");
    if (input.isByKey && input.control) return; // under X11, Ctrl+A on a Russian keyboard also types a letter
    if (input.isCancelled) input.position = fingers[input.pointer].event.position;
    const bool isCovered = cover && cover->HandleInput(input);
    if (input.kind >= Input::press) HandleKey(input, isCovered);
    else HandlePointer(input, isCovered);
}

void Process() {
    keysPressed.clear();
    keysRepeated.clear();
    keysReleased.clear();
    wheel = {};
    quietFor += Clock::PacedFrameTime();
    std::erase_if(fingers, [](auto& entry) { return entry.first != 0 && !entry.second.isDown; });
    for (auto& input : std::exchange(waiting, {})) Handle(input);
    followed.shown.reset();
    if (followed.waiting.empty()) return;
    followed.shown = followed.waiting.front();
    followed.waiting.pop_front();
    if (followed.shown->down) followed.pressPosition = followed.shown->position;
    followed.shownButton = followed.shown->down ? std::optional(followed.shown->button) : std::nullopt;
}

void Forget() {
    waiting.clear();
    wheel = {};
    fingers.clear();
    keysDown.clear();
    keysPressed.clear();
    keysRepeated.clear();
    keysReleased.clear();
    selected = nullptr;
    followed = {};
}

}
