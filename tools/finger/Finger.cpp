#include "tools/finger/Finger.h"
#include <numeric>
#include <fmt/ranges.h>
#include "commands/core/PlayerPatchManager.h"
#include "engine/draw/Screen.h"
#include "engine/draw/Window.h"
#include "engine/json/JsonRecord.h"
#include "engine/overlay/Gui.h"
#include "engine/ui/Selectable.h"
#include "tutorial/TutorialMatch3.h"
#include "ui/screens/BasePopup.h"
#include "ui/widgets/Btn.h"

static constexpr size_t actionsTold = 20;
static constexpr double longestStandstill = 60; // seconds of game time
// Actions in the same popup before it counts as a dead end. The limit is high, because some comics wait until a certain house is tapped.
static constexpr int longestStay = 500;

const std::vector<Finger::Action>& Finger::Actions() {
    static const std::vector<Action> all = {{330, &Finger::TapButton},    {230, &Finger::PlayMove},    {212, &Finger::TapAnywhere},
                                            {100, &Finger::DragAnywhere}, {45, &Finger::ClosePopup},   {30, &Finger::PressKey},
                                            {8, &Finger::UseTwoFingers},  {4, &Finger::TapEverything}, {3, &Finger::TypeText},
                                            {3, &Finger::Restart},        {3, &Finger::SetClock},      {30, &Finger::Resize},
                                            {2, &Finger::Sleep}};
    return all;
}
void Finger::Act() {
    static const int shares =
        std::accumulate(Actions().begin(), Actions().end(), 0, [](int sum, const Action& action) { return sum + action.share; });
    int dice = random.NextInt(0, shares);
    for (const Action& action : Actions()) {
        if (dice < action.share) return (this->*action.act)();
        dice -= action.share;
    }
}

bool Finger::Run(int actions) {
    for (int action = 0; action < actions; ++action) {
        const int errors = session.errors;
        if (Gui::IsDeveloper() && Clock::TimeScale() < 1) Clock::SetTimeScale(1); // a developer tool has slowed the game down
        try {
            Act();
            Pass(random.NextInt(0, 5) ? random.NextInt(0, 12) : random.NextInt(0, 120));
            if (session.game->startError) std::rethrow_exception(session.game->startError);
        } catch (const std::exception& error) {
            ++thrown;
            Tell(action, error.what());
            Begin(0);
        }
        CheckLog();
        if (session.errors > errors) Tell(action, "an error was logged");
        if (PlayerOrNull() && PlayerOrNull()->items.GetCoins() < 0) {
            ++debts;
            Tell(action, "the player has fewer than 0 coins");
        }
        CheckStuck(action);
        if (action % 10 == 0) CheckFrozen(action);
    }
    return thrown + frozen + debts == 0;
}

// ---- actions

void Finger::TapButton() {
    const auto places = Buttons();
    if (places.empty()) return TapAnywhere();
    const Vec2 at = places[static_cast<size_t>(random.NextInt(0, static_cast<int>(places.size())))];
    Note(fmt::format("button {} {}", at.x, at.y));
    Poke(at);
    if (random.NextInt(0, 6) == 0) Poke(at); // a double tap
}
void Finger::PlayMove() {
    if (!PlayOnBoard()) TapAnywhere();
}
bool Finger::PlayOnBoard() {
    auto* lesson = World::FindFirst<TutorialMatch3>();
    if (!lesson && IsMyTurn()) {
        const auto move = ChooseMove(GameCore::Instance(), random.NextInt(0, 4) == 0);
        if (!move) return false;
        Note("move");
        Play(*move);
        return true;
    }
    if (!lesson || !lesson->CurrentStep()) return false;
    Note("lesson");
    try {
        DoLesson(*lesson->CurrentStep());
        return true;
    } catch (const std::exception&) { // the step's target can't be reached just now
        return false;
    }
}
void Finger::TapAnywhere() {
    const Vec2 at = Anywhere();
    Note(fmt::format("tap anywhere {} {}", at.x, at.y));
    Poke(at);
}
void Finger::DragAnywhere() {
    const Vec2 from = Anywhere(),
               near = from + Vec2{static_cast<float>(random.NextInt(-120, 120)), static_cast<float>(random.NextInt(-120, 120))};
    const Vec2 to = random.NextInt(0, 2) ? Anywhere() : near;
    Note(fmt::format("drag {} {} {} {}", from.x, from.y, to.x, to.y));
    Drag(from, to, 0.05f * static_cast<float>(random.NextInt(0, 10)));
}
void Finger::PressKey() {
    static const char* const keys[] = {"Escape", "Return", "Space", "F1", "Tab", "Backspace", "Left", "Right"};
    const char* key = AnyOf(keys);
    Note(fmt::format("key {}", key));
    // F1 opens the developers' object tree, which can change any field of the scene. So a second F1 closes it immediately.
    for (int left = key == std::string_view("F1") ? 2 : 1; left > 0; --left) {
        Pointer::Press(key);
        Pass(1);
        Pointer::Release(key);
        Pass(1);
    }
}
void Finger::Resize() {
    static const Vec2 sizes[] = {{1920, 1080}, {1280, 720}, {800, 600}, {1080, 1920}, {3840, 1080},
                                 {320, 200},   {1, 1},      {0, 0},     {1920, 1},    {7680, 4320}};
    const Vec2 size = AnyOf(sizes);
    const bool stoodStill = WhatIsSeen() == lastSeen;
    Note(fmt::format("size {} {}", size.x, size.y));
    Screen::SetDeviceSize(size);
    Pass(3);
    // Usually returns to the normal size; always if the window is lower than 200 pixels.
    if (size.y < 200 || random.NextInt(0, 3)) Screen::SetDeviceSize({1920, 1080});
    if (!stoodStill) return;
    Pass(1);
    lastSeen = WhatIsSeen(); // the new layout doesn't count as a change: the game may still be frozen
}
void Finger::Sleep() {
    static const double seconds[] = {0, 5, 3600, 86400 * 3, 600, 1e-9};
    const double slept = AnyOf(seconds);
    Note(fmt::format("a frame of {} s", slept));
    Engine::Frame(slept);
}
void Finger::TypeText() { // into the field that was tapped last, if any
    static const std::string texts[] = {"Anna",
                                        std::string(3000, 'x'),
                                        "\xF0\x9F\x98\x80\xF0\x9F\x91\xA8\xE2\x80\x8D\xF0\x9F\x91\xA9",
                                        "\xD8\xB4\xD8\xB1",
                                        "\"}],{\"",
                                        "%s%n",
                                        "\xFF\xFE",
                                        "-99999999999",
                                        "1e999",
                                        "2147483648",
                                        "\n\t",
                                        "<size=999999>a",
                                        "<b><i>",
                                        "{0}{1}{99}",
                                        ""};
    const std::string& text = AnyOf(texts);
    Note("type " + text.substr(0, 30));
    Pointer::Type(text);
    Pass(1);
    if (random.NextInt(0, 2)) {
        Pointer::Press("Return");
        Pass(1);
        Pointer::Release("Return");
        Pass(1);
    }
}
void Finger::UseTwoFingers() {
    const Vec2 a = Anywhere(), b = Anywhere();
    Note(fmt::format("two fingers {} {} {} {}", a.x, a.y, b.x, b.y));
    Pointer::Down(a, 1);
    Pointer::Down(b, 2);
    Pass(2);
    Pointer::Move(b, 1);
    Pass(1);
    Pointer::Up(b, 1);
    Pass(1);
    Pointer::Up(b, 2);
    Pass(1);
}
void Finger::ClosePopup() {
    for (auto* button : World::FindAll<Btn>()) {
        if (button->object->name != "closeBtn" || !button->object->IsActiveInTree() || !button->IsInteractable()) continue;
        Note("close");
        return Poke(PlaceOf(*button));
    }
}
void Finger::TapEverything() { // within one frame
    const auto places = Buttons();
    Note(fmt::format("tap all {} buttons", places.size()));
    for (Vec2 at : places) {
        Pointer::Down(at);
        Pointer::Up(at);
    }
    Pass(1);
}
void Finger::Restart() {
    const int hours = random.NextInt(-60, 200);
    Note(fmt::format("restart {} h later", hours));
    Begin(hours);
}
void Finger::SetClock() {
    const int hours = random.NextInt(-60, 200);
    Note(fmt::format("clock {} h", hours));
    Device::SetUtcTicks(Device::UtcTicks() + int64_t(hours) * 3600 * Device::ticksPerSecond);
}

void Finger::Pass(int frames) const {
    for (int i = 1; i <= frames; ++i) Engine::Frame(frame, i == frames && Window::IsOpen());
}
void Finger::Poke(Vec2 at) const {
    Pointer::Down(at);
    Pass(1);
    Pointer::Up(at);
    Pass(1);
}
void Finger::Begin(int hoursLater) {
    static const double seconds[] = {0.016, 0.03, 0.1}; // frame times; 0.1 is a slow phone
    frame = AnyOf(seconds);
    session.StartAgain(static_cast<float>(hoursLater));
    lastSeen.clear();
    actionsThere = 0;
}

// ---- checks

const Player* Finger::PlayerOrNull() const { return session.game->playerProxy.HasPlayer() ? &session.game->playerProxy.Get() : nullptr; }

Vec2 Finger::Anywhere() {
    const auto part = [this] { return static_cast<float>(random.NextInt(0, 1000)) / 1000; };
    const float x = part() * Screen::Size().x;
    return {x, part() * Screen::Size().y};
}
std::vector<Vec2> Finger::Buttons() const {
    std::vector<Vec2> places;
    for (auto* one : World::FindAll<Selectable>()) {
        const Vec2 at = PlaceOf(*one);
        if (!one->IsInteractable() || at.x < 0 || at.y < 0 || at.x > Screen::Size().x || at.y > Screen::Size().y) continue;
        const auto hits = Pointer::HitsAt(at);
        if (!hits.empty() && hits[0]->transform->IsBelow(*one->object->transform)) places.push_back(at);
    }
    for (const Gui::Control& one : Gui::Controls()) // the developer console's buttons and fields
        if (one.isEnabled && !one.seen.IsEmpty() && one.kind != Gui::Control::Kind::label) places.push_back(one.seen.Center());
    return places;
}
std::string Finger::WhatIsSeen() const {
    std::string seen = session.game->fsm.State().Describe() + "|";
    for (auto* popup : World::FindAll<BasePopup>()) seen += fmt::format("{}:{},", popup->ToString(), static_cast<int>(popup->State()));
    for (auto* one : World::FindAll<Selectable>()) {
        const Vec2 at = PlaceOf(*one);
        seen +=
            fmt::format("{}{}@{},{};", one->object->name, one->IsInteractable(), static_cast<int>(at.x / 20), static_cast<int>(at.y / 20));
    }
    for (const Gui::Control& one : Gui::Controls()) seen += one.caption;
    if (GameCore::IsMatch3()) seen += fmt::format("moves {}", GameCore::Instance().GameStatistics.turnsMade);
    if (const Camera* camera = Camera::Main()) {
        const Vec2 at = camera->object->transform->Position();
        seen += fmt::format("camera {:.1f},{:.1f}", at.x, at.y);
    }
    if (PlayerOrNull()) seen += JsonHelper::SerializeToString(PlayerPatchManager::GetPlayerForPatchDto(*PlayerOrNull()));
    return seen;
}

// Logs an error if the same warning appears in every frame: that would fill the disk.
void Finger::CheckLog() const {
    const auto& last = EngineLog::Last();
    auto isSame = [&](const LogLine& line) { return line.level == LogLevel::warning && line.text == last.front().text; };
    if (last.size() < 50 || !std::ranges::all_of(last, isSame)) return;
    EngineLog::Write(LogLevel::error, "Finger", "The same warning in every frame: " + last.front().ToString());
}
// Reports a popup that the player can't get past, because it reappears whenever it is closed. CheckFrozen doesn't notice this,
// because the screen changes all the time.
void Finger::CheckStuck(int action) {
    const auto* popup = World::FindFirst<BasePopup>();
    if (!popup) return; // the count isn't reset, because the popup may reappear
    std::string place = popup->ToString();
    if (GameCore::IsMatch3()) place += fmt::format(" after {} moves", GameCore::Instance().GameStatistics.turnsMade);
    if (place != lastPopup) lastPopup = place, actionsThere = 0;
    if (++actionsThere < longestStay) return;
    ++frozen;
    Tell(action, "the player can't get past " + place);
    Begin(0);
}

// The screen is frozen if nothing has changed for a minute, and if now no tap and no move changes anything either.
void Finger::CheckFrozen(int action) {
    if (std::string seen = WhatIsSeen(); seen != lastSeen) {
        lastSeen = std::move(seen);
        lastChange = Clock::Time();
        actionsSince = 0;
        return;
    }
    if (Clock::Time() - lastChange < longestStandstill || ++actionsSince < 3 || CanThaw()) return;
    ++frozen;
    Tell(action, "the screen is frozen: " + lastSeen.substr(0, 400));
    Begin(0);
}
bool Finger::CanThaw() {
    auto changes = [&](Vec2 at, int frames) { return Poke(at), Pass(frames), WhatIsSeen() != lastSeen; };
    for (Vec2 at : Buttons())
        if (changes(at, 40)) return true;
    for (float x = 1; x < 32; x += 2)
        for (float y = 1; y < 18; y += 2)
            if (changes({x / 32 * Screen::Size().x, y / 18 * Screen::Size().y}, 10)) return true;
    return PlayOnBoard() && (Pass(60), WhatIsSeen() != lastSeen);
}

void Finger::Note(std::string action) {
    lastActions.push_back(std::move(action));
    if (lastActions.size() > actionsTold) lastActions.pop_front();
}
void Finger::Tell(int action, const std::string& what) {
    std::printf("action %d: %s\n  after %s\n", action, what.c_str(), fmt::format("{}", fmt::join(lastActions, "; ")).c_str());
    std::fflush(stdout);
}
