#include "app/Visits.h"
#include "commands/core/CommandsOldModule.h"
#include "commands/families/Bonuses.h"
#include "engine/Clock.h"
#include "ui/App.h"
#include "ui/services/Town.h"

static constexpr double leap = 60'000; // milliseconds; a smaller jump is an everyday correction of the clock

void Visits::Begin(App& newApp) {
    app = &newApp;
    BeginNow();
}
void Visits::OnUpdate() {
    const double passed = (Clock::Time() - timeWas) * 1000;
    const double leaped = std::abs(static_cast<double>(ServerTime::GetTimeUnixMillis() - clockWas) - passed);
    if (leaped > leap) BeginNow();
    else Note();
}
void Visits::BeginNow() {
    Note();
    app->commandsOld->TryExecute(SetLastVisitTimeCommand{clockWas});
    if (app->player().returnGift.needReward) app->Get<TownScreen>().RecheckTasks();
}
void Visits::Note() { clockWas = ServerTime::GetTimeUnixMillis(), timeWas = Clock::Time(); }
