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
#include "player/state/Constants.h"
#include "ui/App.h"
#include "ui/services/Town.h"

static const Log logger = Log::create<Visits>();

static std::string Path() { return Files::DataFolder() + "/" + Constants::EarlierVisitsFileName; }

void Visits::Begin(App& newApp) {
    app = &newApp;
    BeginNow();
}
void Visits::OnUpdate() {
    const double passed = (Clock::Time() - timeWas) * 1000;
    const double leaped = std::abs(static_cast<double>(ServerTime::GetTimeUnixMillis() - clockWas) - passed);
    if (leaped > EarlierVisits::leap) BeginNow();
    else Note();
}
void Visits::BeginNow() {
    Note();
    app->changes->InOneSave([this] {
        EarlierVisits earlier;
        try {
            if (const auto kept = Files::Read(Path())) earlier = EarlierVisits(EncryptHelper::DecryptOrFail(*kept));
        } catch (const std::exception& error) {
            logger.warn(fmt::format("{} can't be read: {}", Path(), error.what()));
        }
        earlier.Begin(*app->commands, *app->game, clockWas);
        HttpErrors::Save(Path(), EncryptHelper::Encrypt(earlier.ToText()));
        app->commandsOld->TryExecute(SetLastVisitTimeCommand{clockWas});
    });
    if (app->player().returnGift.needReward) app->Get<TownScreen>().RecheckTasks();
}
void Visits::Note() { clockWas = ServerTime::GetTimeUnixMillis(), timeWas = Clock::Time(); }
