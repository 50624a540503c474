#include "commands/core/CommandsModule.h"
#include "commands/families/Adm.h"
#include "engine/files/Resources.h"
#include "engine/json/JsonRead.h"
#include "events/Bracelet.h"
#include "events/DailyGift.h"
#include "events/FirstTryPopup.h"
#include "events/HappyTimes.h"
#include "events/LevelOfTheDay.h"
#include "events/LevelOfTheDayStart.h"
#include "events/WheelOfFortunePopup.h"
#include "events/WoodenLives.h"
#include "events/core/EventCalendar.h"
#include "foundation/EvtType.h"
#include "player/gamedata/EventMetaDto.h"
#include "ui/Feature.h"

// Sample screens show an event of the calendar half way through. A Play function gives the player the progress for that.
using Play = std::function<void(Player&, EventState&)>;

static const BundleEventMeta& Begin(App& app, EvtType type, const Play& play) {
    const DateTime now = ServerTime::GetUtcNow();
    const JsonValue calendar = JsonValue::Parse(Resources::LoadText("events/calendar.json").value(), "", JsonValue::Dialect::relaxed);
    const JsonValue file = EventCalendar::MakeEventsFile(calendar, {}, now, [](const std::string&) {});
    auto& events = app.game->events.loaded;
    if (!events) events.emplace();
    const size_t place = events->size();
    for (auto& entry : file["events"].Items()) {
        if (entry["tpe"].Text() != EnumName(type)) continue;
        EventMetaDto dto;
        ReadJson(entry, dto);
        BundleEventMeta& meta =
            events->emplace_back(MakeEventMeta(dto, [](const std::string&) { return nullptr; }, [](const std::string&) {}));
        meta.start = now - TimeSpan::FromDays(2);
        meta.pass = meta.end = now + TimeSpan::FromHours(29);
        break;
    }
    if (events->size() == place) throw Error("The calendar has no event of the type " + EnumName(type));
    const int id = events->back().id;
    app.commands->ExecuteOrFail(AdmAnyActionCommand{[&](Player& player) {
        player.bundleEvents.Remove(id);
        player.bundleEvents.Add(EventState(id, now - TimeSpan::FromHours(11)));
        play(player, player.bundleEvents.Get(id));
    }});
    return events->back();
}

static const BundleEventMeta& Bracelet(App& app) {
    return Begin(app, EvtType::bracelet, [](Player&, EventState& state) {
        for (int i : {0, 1, 2}) state.AddRewardsTaken(i);
        state.bracelet.prevScore = 31;
        state.bracelet.score = 80;
    });
}
static const BundleEventMeta& FirstTry(App& app) {
    return Begin(app, EvtType::firstTry, [](Player&, EventState& state) {
        state.AddRewardsTaken(0);
        state.firsttry.prevScore = 4;
        state.firsttry.prevScoreForWinScreen = 5;
        state.firsttry.score = 6;
    });
}
static const BundleEventMeta& LevelOfTheDay(App& app, StepState step, int fails) {
    return Begin(app, EvtType::levelOfTheDay, [=](Player& player, EventState& state) {
        player.levelOfTheDay.activeStep = 4;
        state.levelOfTheDay.dayIndex = 2;
        state.levelOfTheDay.stepState = step;
        state.levelOfTheDay.failsCounter = fails;
    });
}

Samples EventSamples() {
    return {
        {"+events", [](SceneObject&, App& app) { Bracelet(app), FirstTry(app); }}, // runs before another sample: ./run shot Town+events
        {"BraceletPopup", [](SceneObject& copy, App& app) { copy.Need<BraceletPopup>().Init(app, Bracelet(app)); }},
        {"BraceletEventBtn", [](SceneObject& copy, App& app) { copy.Need<BraceletEventBtn>().Init(app, Bracelet(app)); }},
        {"FirstTryPopup", [](SceneObject& copy, App& app) { copy.Need<FirstTryPopup>().Init(app, FirstTry(app)); }},
        {"FirstTryEventBtn", [](SceneObject& copy, App& app) { copy.Need<FirstTryEventBtn>().Init(app, FirstTry(app)); }},
        {"FirstTryCrownTooltip", [](SceneObject& copy, App& app) { copy.Need<FirstTryCrownTooltip>().Init(app, FirstTry(app)); }},
        {"LevelOfTheDayPopup",
         [](SceneObject& copy, App& app) { copy.Need<LevelOfTheDayPopup>().Init(app, LevelOfTheDay(app, StepState::stepActive, 1)); }},
        {"LevelOfTheDayEventBtn",
         [](SceneObject& copy, App& app) { copy.Need<LevelOfTheDayEventBtn>().Init(app, LevelOfTheDay(app, StepState::stepActive, 1)); }},
        {"LevelOfTheDayStartMatch3Popup",
         [](SceneObject& copy, App& app) {
             copy.Need<LevelOfTheDayStartMatch3Popup>().Init(app, LevelOfTheDay(app, StepState::stepActive, 1), true);
         }},
        {"DailyGiftPopup", [](SceneObject& copy, App& app) { copy.Need<DailyGiftPopup>().Init(app); }},
        {"WheelOfFortunePopup",
         [](SceneObject& copy, App& app) {
             using Payer = WheelOfFortunePayerConstants;
             app.commands->ExecuteOrFail(
                 AdmUpdateStateCommand{[](Player& player) { player.wheelOfFortune = {}, player.wheelOfFortune.progress = 3; }});
             copy.Need<WheelOfFortunePopup>().Init(app, std::make_shared<WithoutVideoSpinStrategy>(app), Payer::wheelRewards,
                                                   Payer::boxRewards);
         }},
        {"WoodenLivesStartPopup",
         [](SceneObject& copy, App& app) {
             copy.Need<WoodenLivesStartPopup>().Init(app, ServerTime::GetUtcNow() + TimeSpan::FromHours(53));
         }},
        {"WoodenLivesInfoScreen", [](SceneObject& copy, App&) { copy.Need<WoodenLivesInfoScreen>().Init(); }},
        {"WoodenLivesPanel",
         [](SceneObject& copy, App& app) {
             copy.Need<WoodenLivesPanel>().Init(app, 2, ServerTime::GetUtcNow() + TimeSpan::FromHours(53)).PostInit();
         }},
        {"HappyTimesPopup",
         [](SceneObject& copy, App& app) {
             const BundleEventMeta& meta = Begin(app, EvtType::happyTimes, [](Player&, EventState&) {});
             copy.Need<HappyTimesPopup>().Init({meta, app.player().bundleEvents.Get(meta.id)});
         }},
    };
}
