#include "devconsole/FakeEvents.h"
#include "foundation/EvtType.h"
#include "foundation/Requirements.h"
#include "foundation/time/ServerTime.h"

// ---- samples

static std::vector<RewardDto> Rewards(std::initializer_list<std::pair<const char*, int>> items) {
    std::vector<RewardDto> rewards;
    for (auto& [item, count] : items) rewards.push_back({.simple = SimpleRewardDto{item, count}});
    return rewards;
}

static TournamentDto FakeTournament() {
    TournamentDto tournament{.kind = 1, .groupSize = 100, .target = "redGem", .minGoal = GoalRewardDto{100, Rewards({{"coin", 100}})}};
    tournament.leagues.emplace();
    for (int num = 1; num <= 3; ++num) {
        LeagueDto league{
            .num = num, .placeUp = num < 3 ? std::optional(3) : std::nullopt, .placeDown = num > 1 ? std::optional(10) : std::nullopt};
        league.rewards.emplace();
        for (int place = 1; place <= 3; ++place)
            league.rewards->push_back({place, place, Rewards({{"coin", 100 * num}, {"bomb", 4 - place}})});
        league.rewards->push_back({4, 10, Rewards({{"coin", 100 * num}})});
        tournament.leagues->push_back(std::move(league));
    }
    return tournament;
}

static std::vector<SegmentOfferRowDto> SegmentRows(size_t products) {
    std::vector<SegmentOfferRowDto> rows;
    for (const char* payer : {"zero", "payer"}) {
        SegmentOfferRowDto row{.payer = payer};
        row.products = {{.rewards = Rewards({{"unlimitedLives", 120}})},
                        {.productId = "zensquarry.so_2",
                         .discountPercent = products == 2 ? std::optional(80) : std::nullopt,
                         .rewards = Rewards({{"coin", 10}, {"rocket", 2}, {"bomb", 1}, {"unlimitedLives", 300}})}};
        row.soldOutRewards =
            products == 2 ? Rewards({{"coin", 10000}, {"rocket", 20}}) : Rewards({{"coin", 15000}, {"rocket", 20}, {"bomb", 10}});
        if (products == 3)
            row.products->push_back(
                {.productId = "zensquarry.so_4",
                 .discountPercent = 70,
                 .rewards =
                     Rewards({{"coin", 110000}, {"rocket", 20}, {"bomb", 20}, {"pick", 20}, {"rainbow", 15}, {"unlimitedLives", 600}})});
        rows.push_back(std::move(row));
    }
    return rows;
}

static void AddContent(EventMetaDto& event, EvtType type) {
    if (type == EvtType::tournament) event.tournament = FakeTournament();
    if (type == EvtType::levelOfTheDay) {
        event.levelOfTheDay.emplace().levels.emplace();
        for (int num = 31; num <= 37; ++num) event.levelOfTheDay->levels->push_back({num});
    }
    if (type == EvtType::hourCompetition) {
        event.duration = {60, false};
        event.hourCompetition = {"rainbowRush"};
    }
    if (type == EvtType::segmentOffer) {
        event.bundle = "segment-offer-house";
        event.segmentOffer = {.rows = SegmentRows(2)};
    }
    if (type == EvtType::bracelet) {
        event.bracelet.emplace().gems.emplace();
        for (int color = 1; color <= 7; ++color) event.bracelet->gems->push_back({color, 50 * color, Rewards({{"coin", 50 * color}})});
    }
    if (type == EvtType::firstTry)
        event.firstTry = {
            .steps = {{{5, Rewards({{"coin", 100}, {"bomb", 1}, {"rocket", 1}, {"unlimitedLives", 3600}})},
                       {10, Rewards({{"coin", 200}, {"bomb", 1}, {"rocket", 1}, {"unlimitedLives", 7200}})},
                       {20, Rewards({{"coin", 300}, {"bomb", 1}, {"rocket", 1}, {"hand", 1}, {"hammer", 1}, {"unlimitedLives", 10800}})}}}};
}

static std::string Write(DateTime time) { // returns a text such as "2026-01-05T10:00:00+00:00"
    std::string text = DateTime::FromUnixSeconds(time.ToUnixSeconds()).ToString();
    return text.ends_with('Z') ? text.replace(text.size() - 1, 1, "+00:00") : text;
}
static DateTime Now() { return ServerTime::GetUtcNow(); }

// ---- the list

void FakeEvents::Load() { stored = app.Get<AdmLiveEvents>().AdmLoadFakeEvents(); }
bool FakeEvents::Has(int eventId) const {
    return std::ranges::any_of(stored, [=](auto& event) { return event->id == eventId; });
}

void FakeEvents::Gui() {
    Gui::Space(10);
    Gui::Label("[Fake events]");
    Gui::Disabled grey(!app.Get<AdmLiveEvents>().IsAvailable());
    GuiList();
    Gui::Space(10);
    evt ? GuiForm() : GuiNewEvents();
}

void FakeEvents::GuiList() {
    {
        Gui::Row row;
        for (auto& [name, width] : {std::pair("id", idWidth), std::pair("type", typeWidth), std::pair("name", 150.0f)})
            Gui::Label(name, {.width = width});
    }
    for (auto& event : std::vector(stored)) {
        Gui::Row row;
        Gui::Label(std::to_string(event->id), {.width = idWidth});
        Gui::Label(event->tpe, {.width = typeWidth});
        Gui::Label(event->name, {.width = 150});
        if (Gui::Button("edit fake event", {.width = 120})) {
            validationConfig = EventLifecycleValidationConfig::For(*EnumValue<EvtType>(event->tpe));
            evt = *event;
            goalKind = -1;
        }
        if (Gui::Button("remove", {.width = 70})) {
            app.Get<AdmLiveEvents>().AdmRemoveFakeEvent(event->id);
            Load();
        }
    }
}

void FakeEvents::GuiNewEvents() {
    struct Choice {
        const char* caption;
        float width;
        EvtType type;
    };
    static const std::vector<Choice> rows[] = {{{"+ piggy", 80, EvtType::piggy},
                                                {"+ tournament", 90, EvtType::tournament},
                                                {"+ bracelet", 80, EvtType::bracelet},
                                                {"+ segmentOffer", 110, EvtType::segmentOffer}},
                                               {{"+ firsttry", 80, EvtType::firstTry},
                                                {"+ levelOfTheDay", 110, EvtType::levelOfTheDay},
                                                {"+ gemFever", 80, EvtType::gemFever},
                                                {"+ gemRiver", 80, EvtType::gemRiver},
                                                {"+ hour competition", 120, EvtType::hourCompetition},
                                                {"+ boat race", 120, EvtType::boatRace}},
                                               {{"+ happyTimes", 100, EvtType::happyTimes}}};
    for (auto& choices : rows) {
        Gui::Row row;
        if (choices.size() == 1) Gui::Label("zq-only: ", {.width = 100});
        for (auto& [caption, width, type] : choices)
            if (Gui::Button(caption, {.width = width})) Begin(type);
    }
    Gui::Label("disabled: ", {.width = 100});
}

void FakeEvents::Begin(EvtType type) {
    validationConfig = EventLifecycleValidationConfig::For(type);
    // A new id must be lower than all others, even those of removed events and of earlier runs.
    int lowest = 0;
    for (auto& status : app.Get<AdmLiveEvents>().AdmGetStatuses()) lowest = std::min(lowest, status.meta->id);
    for (auto& state : app.player().bundleEvents.All()) lowest = std::min(lowest, state.id);
    EventMetaDto event{.id = lowest - 1, .fake = true, .tpe = EnumName(type)};
    event.name = fmt::format("fake-{}{}", event.tpe, event.id);
    event.start = Write(Now() - TimeSpan::FromHours(1));
    event.end = Write(Now() + TimeSpan::FromDays(2));
    if (validationConfig.hasPass) event.pass = Write(Now() + TimeSpan::FromDays(1));
    if (validationConfig.hasDuration) event.duration = {60, true};
    AddContent(event, type);
    evt = std::move(event);
    goalKind = -1;
}

void FakeEvents::Update() {
    if (!evt) throw NullReferenceError("No current event editing");
    app.Get<AdmLiveEvents>().AdmUpdateFakeEvent(*evt);
    const int id = evt->id;
    evt.reset();
    Load();
    for (auto& event : stored)
        if (event->id == id) evt = *event;
}

// ---- the form

// Draws a label and the controls after it.
template<class Draw> static void Field(const char* label, Draw&& draw) {
    Gui::Row row;
    Gui::Label(label, {.width = 100});
    draw();
}

void FakeEvents::GuiForm() {
    Gui::Column column;
    Field("id", [&] { GUIFields::IntField(evt->id, {.width = 100}); });
    Field("type", [&] { Gui::Label(evt->tpe); });
    GuiStart();
    // Some buttons store the event. If the game rejects a new one, `evt` is empty afterwards, which closes the form.
    if (evt) GuiPass();
    if (evt && validationConfig.hasDuration) GuiDuration();
    if (evt) GuiEnd();
    if (!evt) return;
    const EvtType type = EnumValue<EvtType>(evt->tpe).value_or(EvtType::unsupported);
    if (type == EvtType::tournament) GuiTournament();
    if (type == EvtType::hourCompetition) GuiHourCompetition();
    if (type == EvtType::bracelet) GuiBracelet();
    if (type == EvtType::segmentOffer) GuiSegmentOffer();
    if (type == EvtType::firstTry) GuiFirstTry();
    Gui::Row row;
    if (Gui::Button("Update", {.width = 100})) return Update();
    if (Gui::Button("Cancel", {.width = 100})) evt.reset();
}

void FakeEvents::GuiStart() {
    Field("start", [&] {
        Gui::TextField(evt->start, {.width = 200});
        if (!evt->fake || !Gui::Button("= - 1 day", {.width = 170})) return;
        evt->start = Write(DateTime::Parse(evt->start) - TimeSpan::FromDays(1));
        Update();
    });
}

void FakeEvents::GuiPass() {
    if (!validationConfig.hasPass) return evt->pass.clear();
    Field("pass", [&] {
        Gui::TextField(evt->pass, {.width = 200});
        if (!evt->fake) return;
        for (auto& [caption, span] :
             {std::pair("= now + 6 hours", TimeSpan::FromHours(6)), std::pair("= now + 5 sec", TimeSpan::FromSeconds(5))}) {
            if (!Gui::Button(caption, {.width = 120})) continue;
            evt->pass = Write(Now() + span);
            evt->end = Write(Now() + TimeSpan::FromDays(1));
            return Update();
        }
    });
}

void FakeEvents::GuiEnd() {
    const bool hasPass = validationConfig.hasPass;
    Field("end", [&] {
        Gui::TextField(evt->end, {.width = 200});
        if (!evt->fake) return;
        for (auto& [caption, span] :
             {std::pair("= now + 6 hours", TimeSpan::FromHours(6)), std::pair("= now + 5 sec", TimeSpan::FromSeconds(5)),
              std::pair("= now + 60 sec", TimeSpan::FromSeconds(60))}) {
            if (!Gui::Button(std::string(caption) + (hasPass ? " (passed)" : ""), {.width = 170})) continue;
            evt->end = Write(Now() + span);
            if (hasPass) evt->pass = Write(Now() - TimeSpan::FromHours(1));
            return Update();
        }
    });
}

void FakeEvents::GuiDuration() {
    Field("duration", [&] {
        int& minutes = evt->duration ? evt->duration->minutes : evt->duration.emplace().minutes;
        std::string shown = fmt::format("{} min", minutes);
        Gui::TextField(shown, {.width = 200}); // read-only
        if (!evt->fake) return;
        if (Gui::Button("= 1 hour", {.width = 120})) {
            evt->duration = {60, false};
            return Update();
        }
        for (auto& [caption, change] : {std::pair("+5min", 5), std::pair("+1min", 1), std::pair("-1min", -1), std::pair("-5min", -5)})
            if (minutes + change > 0 && Gui::Button(caption, {.width = 120})) {
                minutes += change;
                return Update();
            }
    });
}

void FakeEvents::GuiTournament() {
    TournamentDto& tournament = evt->tournament ? *evt->tournament : evt->tournament.emplace();
    Field("kind", [&] { GUIFields::IntField(tournament.kind, {.width = 100}); });
    Field("groupSize", [&] { GUIFields::IntField(tournament.groupSize, {.width = 100}); });
    Field("target", [&] {
        static const std::vector<std::string> targets{"redGem",     "bombBonus",  "rocketBonus", "lineBonus",
                                                      "allBonuses", "rainbowGem", "specialGem"};
        auto known = std::ranges::find(targets, tournament.target);
        int chosen = known == targets.end() ? -1 : static_cast<int>(known - targets.begin());
        if (Gui::Toolbar(chosen, targets, {.width = 700})) tournament.target = targets[static_cast<size_t>(chosen)];
    });
    Field("minGoal", [&] {
        if (!tournament.minGoal) tournament.minGoal.emplace().rewards.emplace();
        GUIFields::IntField(tournament.minGoal->goal, {.width = 100});
    });
    Field("leagues", [&] {
        auto& leagues = tournament.leagues ? *tournament.leagues : tournament.leagues.emplace();
        Gui::Label(std::to_string(leagues.size()), {.width = 100});
        if (leagues.size() > 1 && Gui::Button("-1", {.width = 30})) {
            leagues.pop_back();
            leagues.back().placeUp.reset();
        }
        if (!Gui::Button("+1", {.width = 30})) return;
        int highest = 0;
        for (auto& league : leagues) highest = std::max(highest, league.num);
        if (!leagues.empty()) leagues.back().placeUp = 3;
        leagues.push_back({.num = highest + 1, .placeDown = 10, .rewards = {{{1, 50, Rewards({{"coin", 500 * highest + 500}})}}}});
    });
    GuiTournamentGoals(tournament);
}

// A tournament made in the console has goals either for each player or for the group, never both.
void FakeEvents::GuiTournamentGoals(TournamentDto& tournament) {
    static const std::vector<std::string> kinds{"personal goals", "group goals"};
    int kind = !tournament.personalGoals.empty() ? 0 : !tournament.groupGoals.empty() ? 1 : goalKind;
    if (Gui::Toolbar(kind, kinds, {.width = 300})) goalKind = kind;
    if (kind < 0) return;
    std::vector<GoalRewardDto>& goals = kind == 0 ? tournament.personalGoals : tournament.groupGoals;
    (kind == 0 ? tournament.groupGoals : tournament.personalGoals).clear();
    {
        Gui::Row row;
        Gui::Label(kind == 0 ? "[personalGoals]" : "[groupGoals]");
        const int count = static_cast<int>(goals.size());
        if (Gui::Button("add goal", {.width = 70})) goals.push_back({100 * count + 200, Rewards({{"coin", 500 * count + 500}})});
    }
    for (size_t i = 0; i < goals.size(); ++i) {
        Gui::Row row;
        Gui::Label("goal");
        GUIFields::IntField(goals[i].goal, {.width = 100});
        if (Gui::Button("remove", {.width = 70})) goals.erase(goals.begin() + static_cast<std::ptrdiff_t>(i));
    }
}

void FakeEvents::GuiHourCompetition() {
    Field("type", [&] {
        static const std::vector<std::string> types{"rainbowRush", "rainingHearts"};
        std::string& type = evt->hourCompetition ? evt->hourCompetition->type : evt->hourCompetition.emplace().type;
        int chosen = type == types[0] ? 0 : type == types[1] ? 1 : -1;
        if (Gui::Toolbar(chosen, types, {.width = 700})) type = types[static_cast<size_t>(chosen)];
    });
}
void FakeEvents::GuiBracelet() {
    Requirements::Require(evt->bracelet && evt->bracelet->gems, "bracelet is null");
    Gui::Label("[gems]", {.width = 50});
    for (auto& gem : *evt->bracelet->gems) {
        Gui::Row row;
        Gui::Label("color", {.width = 50});
        GUIFields::IntField(gem.color, {.width = 50});
        Gui::Space(20);
        Gui::Label("count", {.width = 50});
        GUIFields::IntField(gem.count, {.width = 50});
    }
}
void FakeEvents::GuiSegmentOffer() {
    Requirements::Require(evt->segmentOffer.has_value(), "segmentOffer is null");
    SegmentOfferDto& offer = *evt->segmentOffer;
    Field("bundle", [&] { Gui::TextField(evt->bundle, {.width = 200}); });
    Field("sale flags", [&] {
        Gui::Toggle(offer.vkSale, "vk sale", {.width = 100});
        Gui::Toggle(offer.okSale, "ok sale", {.width = 100});
    });
    static const std::vector<std::string> variants{"2 products", "3 products"};
    const size_t products = offer.rows && !offer.rows->empty() && offer.rows->front().products ? offer.rows->front().products->size() : 0;
    int chosen = products == 2 ? 0 : products == 3 ? 1 : -1;
    if (Gui::Toolbar(chosen, variants, {.width = 300})) offer.rows = SegmentRows(static_cast<size_t>(chosen) + 2);
}
void FakeEvents::GuiFirstTry() {
    Requirements::Require(evt->firstTry && evt->firstTry->steps, "firsttry is null");
    Gui::Label("[steps]", {.width = 50});
    auto& steps = *evt->firstTry->steps;
    for (size_t i = 0; i < std::min<size_t>(3, steps.size()); ++i) {
        Gui::Row row;
        Gui::Label("count", {.width = 50});
        GUIFields::IntField(steps[i].count, {.width = 50});
    }
}
