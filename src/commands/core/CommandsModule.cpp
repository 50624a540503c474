#include "commands/core/CommandsModule.h"

void CommandsModule::Run(const CommandRun& command, const std::string& description) {
    changes.Run(command, [&](Player& player) {
        // Not by the date: whoever corrects a clock has not played for a week.
        int64_t now = (int64_t)Clock::RealTime();
        player.timeInGame += (int)(now - std::max(lastExecTime, (int64_t)changes.JournalBegan()));
        lastExecTime = now;
    });
    EngineLog::Write(LogLevel::info, "", "| Command: " + description);
    changes.SaveAfterCommand(true);
}
