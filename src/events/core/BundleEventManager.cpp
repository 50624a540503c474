#include "events/core/BundleEventManager.h"
#include <fmt/ranges.h>
#include "commands/core/CommandsModule.h"
#include "commands/families/EventLifecycle.h"
#include "engine/files/Files.h"
#include "engine/files/Resources.h"
#include "engine/json/JsonRead.h"
#include "events/core/EventActivation.h"
#include "events/core/EventCalendar.h"
#include "foundation/GameSettings.h"
#include "foundation/Log.h"
#include "player/state/Constants.h"
#include "ui/App.h"
#include "ui/events/UIEventManager.h"
#include "ui/events/UIEvents.h"

static const Log logger = Log::create<BundleEventManager>();

struct EventsMetaDto {
    std::vector<JsonValue> events; // kept as JSON, so that a broken event doesn't affect the others
    FIELDS(events)
};

static std::string CacheDir() { return Files::DataFolder() + "/" + Constants::BundleEventCacheDir; }
static std::string CachePath() { return CacheDir() + "/events.json"; }                  // the last valid file from the server
static std::string CalendarPath() { return Files::DataFolder() + "/events-made.json"; } // the last file made from the calendar
static std::string ModePath() { return Files::DataFolder() + "/events-meta-mode"; }

BundleEventManager::BundleEventManager(App& app) : packs(CacheDir()), app(app), http("BundleEventManager", 1, Files::DataFolder()) {}

void BundleEventManager::StartMetaLoader() {
    if (std::exchange(periodicInvokerStarted, true)) return logger.info("MetaLoader already started");
    const std::string& server = GameSettings::Get().eventsUrl;
    const BundleEventMetaMode mode = GetBundleEventMetaMode();
    if (mode == BundleEventMetaMode::none) {
        logger.warn("DO NOT DOWNLOAD EVENTS FILE AT ALL");
        Use(JsonValue::Object());
    } else if (server.empty()) {
        UseCalendar();
    } else {
        const std::string url = server + (mode == BundleEventMetaMode::dev ? "/events-dev.json" : "/events.json");
        if (mode == BundleEventMetaMode::dev) logger.warn("USING DEV EVENTS FILE: " + url);
        isAsking = true;
        UseCachedCopy();
        Start(Download(url));
    }
    InvokeRepeating(periodicInvokerPeriod, periodicInvokerPeriod, [this] {
        // The events are made from the calendar again each day, because the calendar only plans some weeks ahead, and because the
        // device's clock may have been corrected.
        if (calendarDay && *calendarDay != ServerTime::GetUtcNow().Date()) return UseCalendar();
        ActivateEvents();
    });
}

// Events in the file kept from the last visit may have been postponed or cancelled in the meantime. So until the server has
// replied, no new event begins; only those that the player has already begun continue.
void BundleEventManager::ActivateEvents() {
    if (auto& events = app.game->events.loaded) packs.GiveTo(*events, app.player());
    app.changes->InOneSave([this] { EventActivation::ActivateAllBundleEvents(app, !isAsking); });
}

// ---- loading the events file

void BundleEventManager::UseCalendar() {
    calendarDay = ServerTime::GetUtcNow().Date();
    JsonValue lastMade;
    try {
        if (auto text = Files::Read(CalendarPath())) lastMade = JsonValue::Parse(*text);
    } catch (...) {
        logger.warn(CalendarPath() + " can't be read, so all events of the calendar are made again:", std::current_exception());
    }
    const std::string file = "events/calendar.json";
    const JsonValue calendar = JsonValue::Parse(Resources::LoadText(file).value_or("{\"entries\": []}"), file, JsonValue::Dialect::relaxed);
    const JsonValue made = EventCalendar::MakeEventsFile(
        calendar, lastMade, ServerTime::GetUtcNow(), [](const std::string& fault) { logger.error(fault); }, app.player().bundleEvents);
    HttpErrors::Save(CalendarPath(), made.ToText());
    Use(made);
}

// An empty object means that there are no events. Any other object without "events" isn't an events file: something else has replied.
static JsonValue ParseFile(const std::string& text) {
    JsonValue file = JsonValue::Parse(text);
    if (!file.IsObject() || (!file.Find("events") && !file.Members().empty())) throw Error("The reply is not an events file");
    return file;
}

// Downloads the events file, and tries again after longer and longer pauses if that fails. Until it succeeds, the game uses the
// file of the last visit.
Task<> BundleEventManager::Download(std::string url) {
    for (float pause = firstPause;; pause *= 2) {
        try {
            const std::string text = co_await http.Get(url, false);
            const JsonValue file = ParseFile(text);
            isAsking = false;
            Use(file);
            HttpErrors::Save(CachePath(), text);
            co_return;
        } catch (const JsonError&) {
            logger.error("Error parsing events meta", std::current_exception());
        } catch (const Error&) {
            logger.info("Cannot download events meta:", std::current_exception());
            if (isAsking && !app.game->events.loaded) logger.info("Cannot download events meta, no cached events");
            else if (isAsking && HttpErrors::IsNetworkException(std::current_exception()))
                logger.info("No connection - using cached events meta");
        }
        if (std::exchange(isAsking, false)) ActivateEvents();
        co_await Seconds(pause);
    }
}
void BundleEventManager::UseCachedCopy() {
    try {
        const auto text = Files::Read(CachePath());
        if (!text || text->empty()) return logger.info("No events file is stored from an earlier visit");
        logger.info("Using the events file of the last visit until the server replies");
        Use(ParseFile(*text));
    } catch (...) {
        logger.error("Error parsing events meta", std::current_exception());
    }
}

// ---- reading the events file

void BundleEventManager::Use(const JsonValue& file) {
    EventsMetaDto entries;
    ReadJson(file, entries);
    std::vector<BundleEventMeta> metas;
    for (auto& entry : entries.events)
        if (auto meta = Read(entry)) metas.push_back(std::move(*meta));
    std::ranges::stable_sort(metas, {}, &BundleEventMeta::start);
    auto ids = [&] {
        std::vector<int> all;
        for (auto& meta : metas) all.push_back(meta.id);
        return fmt::format("{}", fmt::join(all, ", "));
    };
    logger.info((calendarDay ? "Events of the calendar: " : "Events meta downloaded, found events: ") + ids());
    std::erase_if(metas, [&](const BundleEventMeta& meta) { return !meta.IsCanBeUsed(app.platform, logger); });
    logger.info("Can use events: " + ids());
    packs.ForgetOthers(metas);
    if (const auto& before = app.game->events.loaded) // keeps events made in the developer console, which are in no file
        std::ranges::copy_if(*before, std::back_inserter(metas), [](const BundleEventMeta& meta) { return meta.id < 0; });

    app.changes->InOneSave([&] {
        app.game->events.loaded = std::move(metas);
        // Old events aren't removed while the file from the last visit is used, because the server may have extended one of them.
        if (!isAsking && !std::exchange(isCleaned, true)) app.commands->ExecuteOrFail(CleanEventsCommand());
        ActivateEvents();
    });
    UIEventManager::OnEvent(BundleEventsReadEvent());
}

// Returns nothing if the entry is broken, so that the other events are still read.
std::optional<BundleEventMeta> BundleEventManager::Read(const JsonValue& entry) const {
    auto text = [&](const char* key) {
        const JsonValue* value = entry.Find(key);
        return !value || value->IsNull() ? "" : value->IsText() ? value->Text() : value->ToText();
    };
    const std::string name = text("id") + ":" + text("name");
    try {
        EventMetaDto dto;
        ReadJson(entry, dto);
        return MakeEventMeta(
            dto, [this](const std::string& id) { return app.game->catalogue.GetProduct(id); },
            [&](const std::string& complaint) { logger.warn("Event " + name + ": " + complaint); });
    } catch (const std::exception& error) {
        logger.error("Event " + name + " is left out: " + error.what());
        return std::nullopt;
    }
}

// ---- developers

BundleEventMetaMode BundleEventManager::GetBundleEventMetaMode() const {
    const auto text = Files::Read(ModePath());
    if (!text) return BundleEventMetaMode::prod; // developers see what players see, unless the console has changed the mode
    return *text == "dev" ? BundleEventMetaMode::dev : BundleEventMetaMode::none;
}
void BundleEventManager::AdmSetBundleEventMetaMode(BundleEventMetaMode mode) {
    if (mode == BundleEventMetaMode::prod) Files::Delete(ModePath());
    else HttpErrors::Save(ModePath(), mode == BundleEventMetaMode::dev ? "dev" : "none");
}
bool BundleEventManager::AdmUpdateFakeEvent(const EventMetaDto& entry) {
    BundleEventMeta meta = MakeEventMeta(
        entry, [this](const std::string& id) { return app.game->catalogue.GetProduct(id); },
        [](const std::string& complaint) { logger.warn(complaint); });
    if (!meta.IsCanBeUsed(app.platform, logger)) return false;
    auto& events = app.game->events.loaded;
    if (!events) events.emplace();
    const auto same = std::ranges::find(*events, meta.id, &BundleEventMeta::id);
    if (same == events->end()) events->push_back(std::move(meta));
    else *same = std::move(meta);
    return true;
}
