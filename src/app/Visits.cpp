#include "app/Visits.h"
#include "commands/core/CommandsModule.h"
#include "commands/core/CommandsOldModule.h"
#include "commands/families/Bonuses.h"
#include "commands/families/WrongDate.h"
#include "engine/Clock.h"
#include "engine/Files.h"
#include "foundation/EncryptHelper.h"
#include "foundation/HttpRoutine.h"
#include "foundation/Log.h"
#include "ui/App.h"

static const Log logger = Log::create<Visits>();
static constexpr int64_t leap = 60'000;                 // milliseconds; less is a clock that is set every day
static constexpr float lookAgain = 5;                     // seconds

static std::string Path() { return Files::DataFolder() + "/before-visit"; }

void Visits::Begin(App& newApp) {
    app = &newApp;
    BeginNow();
    InvokeRepeating(lookAgain, lookAgain, [this] {
        const double passed = (Clock::Time() - timeWas) * 1000;
        const double leaped = std::abs(static_cast<double>(ServerTime::GetTimeUnixMillis() - clockWas) - passed);
        if (leaped > leap) BeginNow();
        else Note();
    });
}
void Visits::BeginNow() {
    Note();
    app->changes->InOneSave([this] {
        UndoWrongDate(clockWas);
        KeepPlayer(clockWas);
        app->commandsOld->TryExecute(SetLastVisitTimeCommand{clockWas});
    });
}
void Visits::Note() { clockWas = ServerTime::GetTimeUnixMillis(), timeWas = Clock::Time(); }

// The visit's date, and below it the player.
void Visits::KeepPlayer(int64_t now) const {
    HttpErrors::Save(Path(), EncryptHelper::Encrypt(fmt::format("{}\n{}", now, JsonHelper::SerializeToString(app->player().ToDtoWithoutJournal()))));
}

void Visits::UndoWrongDate(int64_t now) {
    const int64_t last = app->player().lastVisitActionDate;
    try {
        const auto kept = Files::Read(Path());
        if (!kept || last == 0) return;
        const std::string text = EncryptHelper::DecryptOrFail(*kept);
        const size_t line = text.find('\n');
        if (text.substr(0, line) != std::to_string(last)) return;                  // of another player, or from another device
        const Player before(app->platform, DeserializeToDto(text.substr(line + 1)));
        const int64_t former = before.lastVisitActionDate;
        const bool wasWrong = last > now + leap || last + leap < former;
        if (former == 0 || former > now || !wasWrong) return;
        const DateTime wrong = DateTime::FromUnixMillis(last);
        logger.warn("The last visit had a wrong date: " + wrong.ToString());
        app->commands->ExecuteOrFail(UndoWrongDateCommand{before, wrong, DateTime::FromUnixMillis(now)});
    } catch (const std::exception& error) {
        logger.warn(fmt::format("{} can't be read: {}", Path(), error.what()));
    }
}
