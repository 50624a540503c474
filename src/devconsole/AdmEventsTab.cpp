#include "devconsole/AdmEventsTab.h"
#include "commands/families/Adm.h"
#include "foundation/EvtType.h"
#include "player/gamedata/BundleEventMeta.h"
#include "player/state/Player.h"
#include "ui/services/LiveEventsInfo.h"

void AdmEventsTab::OnGuiTab() {
    GuiBundles();
    fakeEvents.Gui();
    competitions.Gui();
}

// ---- the events file

void AdmEventsTab::GuiBundles() {
    Gui::Label("[Bundles]");
    auto& events = app.Get<AdmLiveEvents>();
    {
        Gui::Row row;
        Gui::Label("Use events.json", {.width = 100});
        static const std::vector<std::string> modes{"prod", "dev", "none"};
        int mode = static_cast<int>(app.Get<LiveEventsInfo>().GetBundleEventMetaMode());
        Gui::Disabled grey(!events.IsAvailable());
        if (Gui::Toolbar(mode, modes, {.width = 300})) events.AdmSetBundleEventMetaMode(static_cast<BundleEventMetaMode>(mode));
    }
    {
        Gui::Row row;
        for (auto& [name, width, hover] : {std::tuple("id", idWidth, ""), std::tuple("type", typeWidth, ""), std::tuple("name", 150.0f, ""),
                                           std::tuple("load", 30.0f, "loading"), std::tuple("cach", 30.0f, "bundle is cached"),
                                           std::tuple("act", 30.0f, "was activated"), std::tuple("fin", 30.0f, "finished")})
            Gui::Label(name, {.width = width}, hover);
        Gui::Label(Gui::HoverText());
    }
    for (auto& status : events.AdmGetStatuses()) GuiEventRow(status);
}

void AdmEventsTab::GuiEventRow(const BundleEventMetaStatus& status) {
    const BundleEventMeta& meta = *status.meta;
    const EventState* state = app.player().bundleEvents.GetOrNull(meta.id);
    {
        Gui::Row row;
        auto show = [](bool isOn) { Gui::Toggle(isOn, "", {.width = 30}); }; // draws a read-only check box
        Gui::Label(std::to_string(meta.id), {.width = idWidth});
        Gui::Label(EnumName(meta.tpe), {.width = typeWidth});
        Gui::Label(meta.name, {.width = 150});
        show(status.loading);
        show(status.cached);
        if (state) {
            show(true);
            show(state->finished);
            if (Gui::Button("edit state", {.width = 100})) {
                editState = meta.id;
                fields = {};
            }
            if (Gui::Button("clear state", {.width = 100})) {
                Run(AdmRemoveBundleEventCommand{meta.id});
                return;
            }
        }
    }
    if (state && editState == meta.id) GuiEditEventState(meta, *state);
}

// ---- one event's state

void AdmEventsTab::ChangeState(Change change) const { Run(AdmEventStateCommand{*editState, std::move(change)}); }

void AdmEventsTab::GuiEditEventState(const BundleEventMeta& meta, const EventState& state) {
    constexpr Gui::Size atMost{.maxWidth = 300};
    using Numbers = std::vector<int>;
    fields.animationsShown.RenderTextField(
        state.animationsShown,
        [&](const Numbers& list) { ChangeState([=](Player&, EventState& state) { state.AdmSetAnimationsShown(list); }); }, atMost);
    fields.rewardsTaken.RenderTextField(
        state.rewardsTaken, [&](const Numbers& list) { ChangeState([=](Player&, EventState& state) { state.AdmSetRewardsTaken(list); }); },
        atMost);
    fields.finished.RenderField(
        state.finished, "finished", [&](bool value) { ChangeState([=](Player&, EventState& state) { state.finished = value; }); }, atMost);
    if (meta.tpe == EvtType::segmentOffer)
        fields.boughtProducts.RenderTextField(
            state.segmentOffer.boughtProducts,
            [&](const Numbers& list) { ChangeState([=](Player&, EventState& state) { state.segmentOffer.boughtProducts = list; }); },
            atMost);
    if (meta.tpe == EvtType::levelOfTheDay) GuiLevelOfTheDay(state);
    {
        Gui::Row row;
        Gui::Label(fmt::format("lastPopupShownDate: {}", state.lastPopupShownDate ? std::to_string(*state.lastPopupShownDate) : ""),
                   {.width = 300});
        if (Gui::Button("Reset", {.maxWidth = 100})) ChangeState([](Player&, EventState& state) { state.lastPopupShownDate.reset(); });
    }
    if (Gui::Button("close", {.width = 100})) editState.reset();
}

void AdmEventsTab::GuiLevelOfTheDay(const EventState& state) {
    const LevelOfTheDayEventState& day = state.levelOfTheDay;
    {
        Gui::Row row;
        const int step = static_cast<int>(day.stepState);
        Gui::Label(fmt::format("stepState: {} ({})", EnumName(day.stepState), step), {.width = 300});
        for (auto& [caption, change] : {std::pair("-", -1), std::pair("+", 1)}) {
            if (!Gui::Button(caption, {.maxWidth = 30})) continue;
            const int next = step + change < 0 || step + change > static_cast<int>(StepState::stepFailed) ? 0 : step + change;
            ChangeState([=](Player&, EventState& state) { state.levelOfTheDay.stepState = static_cast<StepState>(next); });
        }
    }
    constexpr Gui::Size atMost{.maxWidth = 300};
    fields.activeStep.RenderField(
        app.player().levelOfTheDay.activeStep,
        [&](int value) { ChangeState([=](Player& player, EventState&) { player.levelOfTheDay.activeStep = value; }); }, atMost);
    fields.dayIndex.RenderField(
        day.dayIndex, [&](int value) { ChangeState([=](Player&, EventState& state) { state.levelOfTheDay.dayIndex = value; }); }, atMost);
    fields.failsCounter.RenderField(
        day.failsCounter, [&](int value) { ChangeState([=](Player&, EventState& state) { state.levelOfTheDay.failsCounter = value; }); },
        atMost);
}
