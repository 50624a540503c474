#include "commands/core/CommandsOldModule.h"

void CommandsOldModule::Run(const CommandRun& command, const std::string& text, bool syncToServer) {
    changes.Run(command, [&](Player& player) {
        auto now = (float)game.clock.GameSeconds();
        player.timeInGame += (int)(now - lastCommandExecuteTime);
        lastCommandExecuteTime = now;
    });
    EngineLog::Write(LogLevel::info, "", "[Command Executed: " + text);
    changes.SaveAfterCommand(syncToServer);
}
