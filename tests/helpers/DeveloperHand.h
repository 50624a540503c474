#pragma once
#include "engine/Engine.h"
#include "engine/overlay/Gui.h"
#include "engine/ui/TextEdit.h"
#include "foundation/CollectionUtils.h"
#include "ui/services/Developers.h"

// Uses the developer tools as a person does: looks for a caption, scrolls until it is visible, taps it, types. As long as this object
// exists, every player counts as a developer. So create it before anything that asks whether the player is one.
//
//     DeveloperHand hand;
//     hand.Press("Expand Adm");                        // a caption's beginning is enough
//     hand.Type("Coins:", "300");                      // types into the field with this label
//     hand.Press("+10k", "Coins");                     // presses the button in the row with this label
//     CHECK(hand.Sees("300 coins"));
class DeveloperHand {
public:
    std::function<void()> frame = [] { Engine::Frame(0.03); };

    DeveloperHand() {
        AdmModule::isDeveloperRun = true;
        Gui::SetDeveloper([] { return true; });
    }
    ~DeveloperHand() {
        AdmModule::isDeveloperRun = false;
        Gui::SetDeveloper({});
        Gui::Pass();
    }
    DeveloperHand(const DeveloperHand&) = delete;

    void Press(const std::string& caption, const std::string& row = "") {
        const Gui::Control* control = Reach([&] { return Find(caption, row, {Kind::button, Kind::toggle}); });
        Require(control, "There is no control \"" + caption + "\"" + (row.empty() ? "" : " beside \"" + row + "\"") + " among:" + All());
        Require(control->isEnabled, "The control \"" + caption + "\" is disabled");
        Tap(control->seen.Center());
    }
    bool Press(uint64_t id) { // false: the control has disappeared
        const Gui::Control* control = Reach([&] {
            auto found = std::ranges::find(Gui::Controls(), id, &Gui::Control::id);
            return found == Gui::Controls().end() ? nullptr : &*found;
        });
        if (control) Tap(control->seen.Center());
        return control;
    }
    void Type(const std::string& label, const std::string& text) {
        const Gui::Control* field = Reach([&] { return FindField(label); });
        Require(field, "There is no field beside \"" + label + "\" among:" + All());
        Require(field->isEnabled, "The field of \"" + label + "\" is disabled");
        Tap(field->seen.Center());
        Pointer::Press("Left Ctrl");
        Key("a");
        Pointer::Release("Left Ctrl");
        if (text.empty()) Key("Backspace");
        for (size_t at = 0, next; at < text.size(); at = next) {
            next = NextLetter(text, at);
            Pointer::Type(text.substr(at, next - at));
            frame();
            frame(); // a number field may correct its text in this frame
        }
        frame();
    }
    void Key(const std::string& key) {
        Pointer::Press(key);
        Pointer::Release(key);
        frame();
        frame();
    }

    bool Sees(const std::string& caption, const std::string& row = "") {
        return Look() && Find(caption, row, {Kind::label, Kind::button, Kind::toggle});
    }
    bool CanPress(const std::string& caption, const std::string& row = "") {
        const Gui::Control* control = Look() ? Find(caption, row, {Kind::button, Kind::toggle}) : nullptr;
        return control && control->isEnabled;
    }
    std::string Field(const std::string& label) { // the text in the field with this label
        Look();
        const Gui::Control* field = FindField(label);
        Require(field, "There is no field beside \"" + label + "\" among:" + All());
        return field->caption;
    }

private:
    using Kind = Gui::Control::Kind;

    static void Require(bool holds, const std::string& what) {
        if (!holds) throw Error(what);
    }
    bool Look() {
        frame();
        return true;
    }
    void Tap(Vec2 at) {
        Pointer::Move(at);
        frame(); // in Debian 13's ImGui, a window can't be pressed in the frame after its first one
        Pointer::Down(at);
        frame();
        Pointer::Up(at);
        frame(); // the control reacts to the tap in this frame
        frame(); // the result becomes visible in this frame
    }

    static bool StandBeside(const Gui::Control& a, const Gui::Control& b) {
        return std::abs(a.place.Center().y - b.place.Center().y) < std::min(a.place.height, b.place.height) / 2;
    }
    static const Gui::Control* FindLabel(const std::string& text) { return Find(text, "", {Kind::label}); }
    // An exact caption takes precedence over one that only begins with the text.
    static const Gui::Control* Find(const std::string& caption, const std::string& row, std::initializer_list<Kind> kinds) {
        const Gui::Control* label = row.empty() ? nullptr : FindLabel(row);
        if (!row.empty() && !label) return nullptr;
        const Gui::Control* begins = nullptr;
        for (auto& control : Gui::Controls()) {
            if (!Contains(kinds, control.kind) || (label && !StandBeside(control, *label))) continue;
            if (control.caption == caption) return &control;
            if (!begins && control.caption.starts_with(caption)) begins = &control;
        }
        return begins;
    }
    static const Gui::Control* FindField(const std::string& text) { // the field in the label's row, or else the next field below
        const Gui::Control *label = FindLabel(text), *next = nullptr;
        if (!label) return nullptr;
        for (auto& control : Gui::Controls()) {
            if (control.kind != Kind::field || &control < label) continue;
            if (StandBeside(control, *label)) return &control;
            if (!next) next = &control;
        }
        return next;
    }

    // Finds a control and turns the mouse wheel over its scroll view until all of it is visible.
    template<class Search> const Gui::Control* Reach(Search&& search) {
        Look();
        for (int turn = 0; turn < 400; ++turn) {
            const Gui::Control* control = search();
            if (!control || !control->view || control->seen.height > control->place.height * 0.9f) return control;
            const Gui::Control* view = nullptr;
            for (auto& one : Gui::Controls())
                if (one.id == control->view) view = &one;
            if (!view) return control;
            const bool isBelow = control->place.Center().y < view->seen.Center().y;
            Pointer::Scroll(view->seen.Center(), {0, isBelow ? -1.0f : 1.0f});
            frame();
        }
        return search();
    }

    static std::string All() {
        std::string all;
        for (auto& control : Gui::Controls())
            if (!control.caption.empty()) all += "\n  " + control.caption;
        return all;
    }
};
