#pragma once
#include <set>
#include "app/Game.h"
#include "app/States.h"
#include "devconsole/AdmPopup.h"
#include "devconsole/Match3CheatUi.h"
#include "tests/helpers/DeveloperHand.h"
#include "tests/helpers/ScriptedPlayer.h"
#include "town/TownMain.h"
#include "ui/screens/CurtainUI.h"

// Plays a developer who presses every control of the console with pointer and keys. Popups that this opens are closed directly.
//
//     DeveloperHand hand;                              // create it first: it makes the player a developer
//     ConsoleWalk walk(player, hand);
//     walk.PlayAll();                                  // begins at the start screen
class ConsoleWalk {
public:
    ConsoleWalk(ScriptedPlayer& player, DeveloperHand& hand) : player(player), hand(hand) {
        hand.frame = [] { Hand::body->Frame(); };
    }
    int tabs = 0, pressed = 0, grey = 0;

    void PlayAll() {
        player.Wait("the terms", [] { return World::FindFirst<AppStartGDPRScreen>(); });
        player.Frames(0.5f);
        player.Tap(*World::FindFirst<AppStartGDPRScreen>()->acceptBtn);
        player.Wait("the start screen", [] { return World::FindFirst<AppStartScreen>(); });
        player.Frames(0.5f);
        player.Show("start");
        player.Tap(*World::FindFirst<AppStartScreen>()->skipTutorialBtn);
        player.Wait("the map", [this] { return player.game->fsm.Get<TownState>(); });
        player.Frames(1);
        player.Show("map");
        EditPlayer();
        ShowTabs();
        Jump("Before building 28 restore (longhouse)");
        player.Frames(1);
        player.Show("second-town");
        WinLevel();
        ShowPane();
        ShowEventEditors();
        PressAll();
    }

    // Opens the console from any screen that the last press has opened: closes popups and waits until loading ends.
    AdmPopup& OpenConsole() {
        AdmPopup* console = nullptr;
        auto isOpen = [&] {
            console = World::FindFirst<AdmPopup>();
            if (console && console->State() == UITaskState::running) return true;
            auto* town = World::FindFirst<TownMain>();
            const bool isCovered = UiManager::GetUI<CurtainUI>() || !player.game->fsm.Get<TownState>();
            if (player.game->fsm.Get<Match3State>() && !UiManager::GetUI<CurtainUI>()) player.game->GoToTown(nullptr);
            else if (auto* popup = OpenPopup()) Leave(*popup);
            else if (town && town->tutorialShade->object->IsActive()) Tap(*town->roomDecorBtn->rootClickable);
            else if (town && !isCovered && !town->IsBusy()) Tap(*town->admBtn);
            return false;
        };
        player.Wait("the console, after \"" + last + '"', isOpen);
        return *console;
    }
    void Open(const std::string& tab) {
        OpenConsole();
        hand.Press(tab);
    }

    void PressAll() {
        OpenConsole();
        // "Main" is last, because it can reset the player.
        for (auto& tab : {"Tutorial", "Events", "Popups", "Integrations", "Main"}) {
            ++tabs;
            PressAllOf(tab);
        }
    }
    void Jump(const std::string& title) {
        Open("Tutorial");
        hand.Press(title);
        hand.Press("change player");
        player.Wait("the town", [this] {
            return player.game->fsm.Get<TownState>() && !UiManager::GetUI<CurtainUI>() && !World::FindFirst<AdmPopup>();
        });
    }

private:
    // Closes a popup. If it is a gift, it has to be taken, because otherwise the popup would appear again.
    void Leave(BasePopup& popup) {
        for (auto* button : popup.object->GetAllInChildren<Btn>())
            if (button->object->name == "claimRewardBtn") return button->Press();
        popup.HideAndClose();
    }
    void EditPlayer() {
        Open("Main");
        hand.Press("+10k", "Coins");
        hand.Type("Campaign progress", "12");
        hand.Press("apply", "Campaign progress");
    }
    void ShowTabs() {
        for (auto& tab : {"Main", "Tutorial", "Events", "Popups", "Integrations"}) {
            hand.Press(tab);
            player.Show("tab-" + std::string(tab));
        }
        hand.Press("[x]");
        player.Frames(0.5f);
    }
    void ShowPane() {
        Open("Popups");
        hand.Press("payer"); // opens the wheel of fortune that payers get
        player.Wait("a popup", [] { return OpenPopup(); });
        player.Frames(1);
        hand.Press("Expand Adm");
        hand.Press("4"); // this button sets the wheel's progress to 4
        player.Show("pane");
        OpenPopup()->HideAndClose();
    }
    void ShowEventEditors() {
        Open("Events");
        hand.Press("edit state");
        player.Show("event-state");
        hand.Press("+ tournament");
        hand.Press("Update");
        player.Show("made-tournament");
    }
    void WinLevel() {
        player.OpenNextLevel();
        player.WaitForLevel();
        player.Wait("the board", [] { return GameCore::Instance().InputManager.IsInputAllowed(); });
        auto* cheats = UiManager::GetUI<Match3CheatUi>();
        player.Tap(*cheats->ToggleGlobalCheats->transform);
        player.Show("cheats");
        player.Tap(*cheats->object->Find("Panel_GlobalCheats/WinLevel")->transform);
        player.Wait("the win", [] { return World::FindFirst<WinScreen>(); });
        player.TakeWin();
        player.Frames(1);
        player.Show("back");
    }

    using Kind = Gui::Control::Kind;

    static BasePopup* OpenPopup() {
        for (auto* popup : World::FindAll<BasePopup>())
            if (popup->State() == UITaskState::running && !dynamic_cast<AdmPopup*>(popup)) return popup;
        return nullptr;
    }
    void Tap(const Component& target) { player.TapAt(Hand::PlaceOf(target)); }

    // Many controls have the same caption, so a control's name begins with the first caption of its row. If that is a label, only the
    // part before its first digit is used, because numbers change.
    static std::string NameOf(const Gui::Control& control) {
        for (auto& other : Gui::Controls())
            if (other.view == control.view && other.kind != Kind::view && std::abs(other.place.Center().y - control.place.Center().y) < 5)
                return other.caption.substr(0, other.kind == Kind::label ? other.caption.find_first_of("0123456789") : std::string::npos) +
                       " / " + control.caption;
        return control.caption;
    }
    // Controls with lower numbers are pressed first. Those that close a section or reset the player have the highest numbers.
    static int HowLate(const Gui::Control& control) {
        return control.caption.starts_with("Use zero player") ? 3
               : control.caption.ends_with("eset player")     ? 2
               : control.caption.starts_with("[-]")           ? 1
                                                              : 0;
    }
    void PressAllOf(const std::string& tab) {
        std::set<std::string> done;
        for (int looks = 0; looks < 1000; ++looks) {
            Open(tab);
            const Gui::Control* next = nullptr;
            for (auto& control : Gui::Controls()) {
                if (!control.view || (control.kind != Kind::button && control.kind != Kind::toggle) || done.contains(NameOf(control)))
                    continue;
                if (!control.isEnabled) {
                    done.insert(NameOf(control));
                    ++grey;
                    continue;
                }
                if (!next || HowLate(*next) > HowLate(control)) next = &control;
            }
            if (!next) return;
            const std::string name = NameOf(*next);
            last = name;
            if (!hand.Press(next->id)) continue; // the control has disappeared, for example because its event has ended
            done.insert(name);
            ++pressed;
        }
        throw Error("The console's tab " + tab + " still has controls to press after 1000 rounds");
    }

    std::string last; // the control that was pressed last
    ScriptedPlayer& player;
    DeveloperHand& hand;
};
