#include "commands/core/CommandsModule.h"

void CommandsModule::Run(const CommandRun& command, const std::string& description) {
    changes.Run(command);
    EngineLog::Write(LogLevel::info, "", "| Command: " + description);
    changes.SaveAfterCommand(true);
}
