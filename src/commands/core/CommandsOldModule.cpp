#include "commands/core/CommandsOldModule.h"

void CommandsOldModule::Run(const CommandRun& command, const std::string& text, bool syncToServer) {
    changes.Run(command);
    EngineLog::Write(LogLevel::info, "", "[Command Executed: " + text);
    changes.SaveAfterCommand(syncToServer);
}
