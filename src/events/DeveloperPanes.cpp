#include "commands/core/CommandsModule.h"
#include "commands/families/Adm.h"
#include "commands/families/ProgressEvents.h"
#include "engine/overlay/Gui.h"
#include "events/Bracelet.h"
#include "events/FirstTryPopup.h"
#include "events/LevelOfTheDay.h"
#include "foundation/text/TextParser.h"

// This file contains the panes in which developers can change the state of an event while its popup is open.

static void Change(App& app, int eventId, std::function<void(Player&, EventState&)> action) {
    app.commands->ExecuteOrFail(AdmEventStateCommand{eventId, std::move(action)});
}

static void Blank(EventState& state) {
    state.EraseRewardsTaken();
    state.finished = false;
}
// Draws a button for each step. Returns the pressed one, or 0.
static int Steps(const std::string& label, std::initializer_list<int> steps) {
    Gui::Row row;
    if (!label.empty()) Gui::Label(label);
    int pressed = 0;
    for (int step : steps)
        if (Gui::Button(fmt::format("{:+}", step), {.width = 35})) pressed = step;
    return pressed;
}

void BraceletPopup::OnGui() {
    if (!admPane.StartGui()) return;
    auto set = [this](auto&& change) {
        Change(*app, event.id, [&](Player&, EventState& state) { change(state); });
        AnimateProgress();
    };
    auto blank = [](EventState& state) {
        Blank(state);
        state.bracelet = {};
    };
    if (Gui::Button("SetBlankState", {.width = 150})) set(blank);
    const size_t taken = PlayerState().rewardsTaken.size();
    Gui::Label("gems opened: " + (taken == event.bracelet->gems.size() ? "complete" : std::to_string(taken)));
    {
        Gui::Row row;
        for (int gem = 0; gem < static_cast<int>(event.bracelet->gems.size()); ++gem)
            if (Gui::Button(std::to_string(gem), {.width = 20}))
                set([&](EventState& state) {
                    blank(state);
                    for (int i = 0; i < gem; ++i) state.AddRewardsTaken(i);
                });
    }
    auto field = [&](const char* label, std::string& text, auto&& change) {
        Gui::Row row;
        Gui::Label(label);
        Gui::TextField(text, {.width = 30});
        if (Gui::Button("Set", {.width = 40})) set([&](EventState& state) { change(state.bracelet, TextParser::Int(text).value_or(0)); });
    };
    field("Prev Score: ", guiPreviousScore,
          [](BraceletEventState& state, int value) { state.prevScore = value, state.score = std::max(state.score, value); });
    field("Current Score: ", guiCurrentScore, [](BraceletEventState& state, int value) { state.score = value; });
}

void FirstTryPopup::OnGui() {
    if (!admPane.StartGui()) return;
    auto set = [this](auto&& change) {
        Change(*app, event.id, [&](Player&, EventState& state) { change(state); });
        AnimateProgress();
    };
    if (Gui::Button("SetBlankState", {.width = 200}))
        set([](EventState& state) {
            Blank(state);
            state.firsttry.score = state.firsttry.prevScore = 0;
        });
    Gui::Label(fmt::format("prevScore: {}, score: {}", PlayerState().firsttry.prevScore, PlayerState().firsttry.score));
    Gui::Label("IncrementScore:");
    if (int step = Steps("", {-1, 1, 5, 10, 20})) set([=](EventState& state) { state.firsttry.score += step; });
    const auto& steps = event.firstTry->steps;
    for (int i = 0; i < static_cast<int>(steps.size()); ++i)
        if (Gui::Button(fmt::format("CompleteStep #{}", i + 1), {.width = 200}))
            set([&](EventState& state) {
                state.EraseRewardTaken(i);
                state.firsttry.prevScore = i > 0 ? steps[static_cast<size_t>(i - 1)].count : 0;
                state.firsttry.score = steps[static_cast<size_t>(i)].count;
            });
    for (int i = 0; i < static_cast<int>(steps.size()); ++i)
        if (Gui::Button(fmt::format("PlayChestAnimation (#{})", i + 1), {.width = 200})) PlayChestAnimation(i, [] {});
    for (int value : {0, 1, 2})
        if (Gui::Button(fmt::format("SetAnimators 'open' param to {}", value), {.width = 200}))
            for (auto& chest : chests) chest->animator->SetInt("open", value);
}

void LevelOfTheDayPopup::OnGui() {
    if (!admPane.StartGui()) return;
    auto set = [this](auto&& change) {
        Change(*app, event.id, [&](Player& player, EventState& state) { change(player, state.levelOfTheDay); });
        AnimateProgress();
    };
    if (Gui::Button("Close", {.width = 200})) return admPane.Close();
    if (Gui::Button("SetBlankState", {.width = 200}))
        set([](Player& player, LevelOfTheDayEventState& state) {
            player.levelOfTheDay.activeStep = 0;
            state = {};
            state.stepState = StepState::stepActive;
        });
    Gui::Label("stepState: " + EnumName(Step()));
    for (StepState value : EnumValues<StepState>())
        if (Gui::Button(EnumName(value), {.width = 150}))
            Change(*app, event.id, [=](Player&, EventState& state) { state.levelOfTheDay.stepState = value; });
    if (Gui::Button("AnimateProgress", {.width = 150})) AnimateProgress();
    if (Gui::Button("UpdateCommand", {.width = 150})) {
        app->commands->CheckAndExecute(LevelOfTheDayUpdateCommand{event.id, ServerTime::GetUtcNow()});
        AnimateProgress();
    }
    if (int by = Steps(fmt::format("step: {}", app->player().levelOfTheDay.activeStep), {-1, 1, 5, 10}))
        set([=](Player& player, auto&) { player.levelOfTheDay.activeStep = std::max(0, player.levelOfTheDay.activeStep + by); });
    if (int by = Steps(fmt::format("dayIndex: {}", PlayerState().levelOfTheDay.dayIndex), {-1, 1, 5, 10}))
        set([=](Player&, auto& state) { state.dayIndex += by; });
    if (int by = Steps(fmt::format("failsCounter: {}", PlayerState().levelOfTheDay.failsCounter), {-1, 1}))
        set([=](Player&, auto& state) { state.failsCounter += by; });
}
