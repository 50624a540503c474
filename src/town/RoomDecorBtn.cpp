#include "town/RoomDecorBtn.h"
#include "commands/core/CommandsModule.h"
#include "commands/families/TownCommands.h"
#include "foundation/EvtType.h"
#include "ui/App.h"

void RoomDecorBtn::Init(App& newApp) {
    BaseInit(newApp);
    UpdateState();
    StartTimer(1);
}

void RoomDecorBtn::UpdateState() {
    const PlayerRoomDecors& rooms = app->player().roomDecors;
    const PlayerRoomDecor* active = rooms.GetActiveRoom();
    activeRoomDecor = active ? std::optional(active->id) : std::nullopt;
    textPane->SetActive(active);
    bgTextPane->SetActive(active);
    x2Badge->SetActive(active && app->game->events.GetFirstActive(EvtType::happyTimes, app->player(), ServerTime::GetUtcNow()));
    exclamationSign->SetActive(!active && rooms.GetNextNewRoomId());
}

void RoomDecorBtn::UpdateTimer() {
    // Called every second. Meanwhile, the player may have begun to decorate a room, or the event "happy times" may have begun.
    // A developer may also have removed the room.
    UpdateState();
    if (activeRoomDecor) TownBtn::UpdateTimer();
    else if (text) text->SetText("");
}
void RoomDecorBtn::OnZeroTimer() {
    if (app->player().roomDecors.GetByIdOrFail(*activeRoomDecor).state == RoomDecorState::active)
        app->commands->ExecuteOrFail(FinishRoomDecorCommand(*activeRoomDecor, RoomDecorState::endedTimeout));
    if (text) text->SetText("");
    UpdateState();
}
