#pragma once
#include <functional>
#include <set>
#include <string>
#include "engine/Engine.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Image.h"
#include "engine/draw/Screen.h"
#include "engine/scene/World.h"
#include "engine/ui/Selectable.h"
#include "ui/screens/BasePopup.h"

// Plays the game like a person: only by touches and keys, and only when the screen is ready for them.
//
//     hand.Tap(*hand.Wait<BankPopup>().buyBtn);        // waits until the button can be tapped; the error says why if it never can
//     hand.Tap("BankPopup/closeBtn");                  // finds the button by its name, and by the name of an object around it
//     hand.Wait("the coins", [&] { return coins->Text() == "90"; });
//     hand.Drag({960, 300}, {960, 700});
//     hand.Type("Anna");
//     hand.Press("Return");
//     hand.Show("bought");                             // marks a moment, of which ./run shot saves a picture
class Hand {
public:
    // Runs the game's next frame and sends touches to the game. In tests/web, a browser does both.
    struct Body {
        virtual ~Body() = default;
        virtual void Frame() { Engine::Frame(1.0 / 60); }
        virtual void Down(Vec2 place) { Pointer::Down(place); }
        virtual void Move(Vec2 place) { Pointer::Move(place); }
        virtual void Up(Vec2 place) { Pointer::Up(place); }
    };
    static inline Body ownBody;
    static inline Body* body = &ownBody;
    virtual ~Hand() = default;
    std::function<void(const std::string& moment)> onShow;
    std::function<void(const std::string& step, const std::function<void()>& act)> onStep;

    // ---- waiting; after a time-out the error names what was missing and which screens are open
    void Frames(float seconds) {
        for (int i = 0; i < static_cast<int>(seconds * 60); ++i) body->Frame();
    }
    template<class Condition> void Wait(const std::string& what, Condition&& isThere, float atMost = 60) {
        for (int i = 0; !isThere(); ++i) {
            if (i > static_cast<int>(atMost * 60)) throw Error("Timed out while waiting for " + what + ". Open: " + Screens());
            body->Frame();
        }
    }
    // Waits for a popup or any other component. For a popup, also until its pictures are loaded and the opening animation is over.
    template<class T> T& Wait(float atMost = 60) {
        T* found = nullptr;
        Wait(std::string(TypeName<T>()), [&] { return (found = World::FindFirst<T>()) && HasBegun(*found); }, atMost);
        const Ref<T> still = found;
        Frames(comesIn);
        if (!still) throw Error(std::string(TypeName<T>()) + " opened and closed again by itself. Open: " + Screens());
        return *still;
    }
    template<class T> void WaitUntilGone(float atMost = 60) {
        Wait("the end of " + std::string(TypeName<T>()), [] { return !World::FindFirst<T>(); }, atMost);
    }

    // ---- touches
    void Tap(const Component& target) {
        const Ref<const Component> thing = &target;
        const std::string path = target.object->Path();
        TapWhenOpen(path, [&] { return thing ? thing->object : nullptr; });
    }
    void Tap(const std::string& name) {
        TapWhenOpen(name, [&] { return Find(name); });
    }
    void TapAt(Vec2 place) { // taps whatever is there
        if (const auto dead = DeadButtons(); !dead.empty()) throw Error("A tap on " + *dead.begin() + " does nothing");
        body->Down(place);
        body->Frame();
        body->Up(place);
        body->Frame();
    }
    void Drag(Vec2 from, Vec2 to, float seconds = 0.3f) {
        body->Down(from);
        body->Frame();
        const int steps = std::max(1, static_cast<int>(seconds * 60));
        for (int i = 1; i <= steps; ++i) {
            body->Move(from + (to - from) * (static_cast<float>(i) / static_cast<float>(steps)));
            body->Frame();
        }
        body->Up(to);
        body->Frame();
    }
    static Vec2 PlaceOf(const Component& thing) { // the thing's centre on the screen
        const SceneObject& object = *thing.object;
        if (auto* rect = dynamic_cast<RectTransform*>(object.transform)) return rect->WorldRect().Center();
        const Camera* camera = Camera::Main();
        if (!camera) throw Error("No camera shows " + object.Path());
        auto* box = object.Get<BoxCollider>();
        const Vec2 middle = object.transform->WorldPoint(box ? box->offset : Vec2());
        const Vec3 seen = camera->WorldToScreen({middle.x, middle.y, 0});
        return {seen.x, seen.y};
    }

    // Buttons that can be tapped but do nothing. Veils and backgrounds may do nothing; they are much larger.
    static std::set<std::string> DeadButtons() {
        std::set<std::string> dead;
        for (auto* button : World::FindAll<Button>()) {
            if (button->onClick || button->onPointerDown || !button->IsActiveAndEnabled()) continue;
            const Rect area = button->GetRectTransform().WorldRect();
            const bool isLarge = area.width > Screen::Size().x / 2 && area.height > Screen::Size().y / 2;
            if (!isLarge && WhyNotTappable(*button->object).empty()) dead.insert(button->object->Path());
        }
        return dead;
    }
    static bool IsOnScreen(Vec2 place) { return Rect{0, 0, Screen::Size().x, Screen::Size().y}.Contains(place); }

    // ---- keys
    void Type(const std::string& text) { // into the field that was tapped last
        Pointer::Type(text);
        body->Frame();
    }
    void Press(const std::string& key) { // such as "Return", "Escape" or "F1"
        Pointer::Press(key);
        body->Frame();
        Pointer::Release(key);
        body->Frame();
    }

    // ---- for ./run shot and ./run kill
    virtual void Show(const std::string& moment) {
        if (onShow) onShow(moment);
    }
    // Calls `act`, which must be saved completely or not at all: if the game is killed in the middle, the save must contain the
    // player's state from before or after `act`. ./run kill tests that.
    void AllOrNothing(const std::string& step, const std::function<void()>& act) { onStep ? onStep(step, act) : act(); }

private:
    static constexpr float comesIn = 0.6f; // seconds that a popup takes to appear

    template<class T> static bool HasBegun(const T& found) {
        if constexpr (std::is_base_of_v<BasePopup, T>) return found.State() == UITaskState::running && AreSpritesLoaded(*found.object);
        else return true;
    }
    // Finds "closeBtn" or "BankPopup/closeBtn". If there are several, returns the one that is drawn last.
    static SceneObject* Find(const std::string& name) {
        const size_t slash = name.rfind('/');
        const std::string own = name.substr(slash + 1), above = slash == std::string::npos ? "" : name.substr(0, slash);
        SceneObject* found = nullptr;
        for (Transform* place : World::FindAll<Transform>()) {
            if (place->object->name != own) continue;
            Transform* outer = place->Parent();
            while (!above.empty() && outer && outer->object->name != above) outer = outer->Parent();
            if (above.empty() || outer) found = place->object;
        }
        return found;
    }
    // Taps the target once it can be tapped and has stopped moving: a person would miss a button that is still sliding in.
    template<class Search> void TapWhenOpen(const std::string& name, Search&& search) {
        constexpr float still = 2; // pixels per frame; a slower target counts as stopped
        std::string trouble;
        Vec2 before{-1000, -1000};
        for (int i = 0; i < 20 * 60; ++i) {
            SceneObject* target = search();
            trouble = target ? WhyNotTappable(*target) : "it doesn't exist";
            if (trouble.empty()) {
                const Vec2 place = PlaceOf(*target->transform);
                if ((place - std::exchange(before, place)).Length() < still) return TapAt(place);
                trouble = "it is still moving";
            }
            body->Frame();
        }
        throw Error(name + " can't be tapped: " + trouble + ". Open: " + Screens());
    }
    static std::string WhyNotTappable(SceneObject& target) { // empty: it can be tapped
        if (!target.IsActiveInTree()) return "it is hidden";
        if (auto* button = target.Get<Selectable>(); button && !button->IsInteractable()) return "it is disabled";
        if (auto* button = target.Get<Button>(); button && button->IsTooEarly()) return "it costs something, and was only just shown";
        const Vec2 place = PlaceOf(*target.transform);
        if (!IsOnScreen(place)) return "it is outside the screen";
        const auto hits = Pointer::HitsAt(place);
        const bool isOnCanvas = dynamic_cast<RectTransform*>(target.transform);
        if (hits.empty()) return isOnCanvas ? "no part of it reacts to touches" : "";
        if (hits[0]->transform->IsBelow(*target.transform)) return "";
        SceneObject* taker = Pointer::HandlerFor<PointerClickHandler>(hits[0]->object);
        const bool isIts = taker && taker == Pointer::HandlerFor<PointerClickHandler>(&target);
        return isIts ? "" : "it is covered by " + hits[0]->object->Path();
    }
    static std::string Screens() {
        std::string all;
        for (auto* popup : World::FindAll<BasePopup>()) all += (all.empty() ? "" : ", ") + popup->ToString();
        return all.empty() ? "no popup" : all;
    }
};
