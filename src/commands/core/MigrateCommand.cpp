#include "commands/core/MigrateCommand.h"
#include "foundation/Log.h"

static const Log migrateLog = Log::create<MigrateCommand>();

// The first room's time could run out before the player could afford its first steps. Players who haven't finished it get a new week.
static void RestartFirstRoom(CommandContext& game, Player& player) {
    migrateLog.info("Migrate_2019_12_RestartFirstRoom");
    PlayerRoomDecor* room = player.roomDecors.GetByIdOrDefault(1);
    if (!room || room->state == RoomDecorState::endedComplete) return;
    room->AdmOrMigrateSetActivated(game.clock.UtcNow());
    if (room->state != RoomDecorState::active) {
        room->state = RoomDecorState::active;
        game.reports.OnDecorRoomActivation(1);
    }
    migrateLog.info("Reset first room timer");
}

void MigrateCommand::Execute(CommandContext& game, Player& player) const {
    if (oldVer <= Version{1, 22, 137}) RestartFirstRoom(game, player);
    player.curClientVer = curVer;
}
