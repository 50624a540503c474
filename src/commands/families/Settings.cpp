#include "commands/families/Settings.h"

void SetAdvertiserIdCommand::Execute(CommandContext& game, Player& player) const {
    player.tracking.advertisingId = advertisingId;
    player.tracking.trackingEnabled = trackingEnabled;
    game.reports.UpdateAdvertisingParams();
}

bool SetAdvertiserIdCommand::RequestAdvertiserId(CommandContext& game, CommandsOldModule& commandsOld, std::function<void()> onFinish) {
    auto onAnswer = [&commandsOld, onFinish](const std::string& id, bool trackingEnabled, const std::string& error) {
        if (error.empty()) {
            EngineLog::Write(LogLevel::info, "", fmt::format("AdvertisingId received, trackingEnabled: {}", ArgText(trackingEnabled)));
            commandsOld.Execute(SetAdvertiserIdCommand{id, trackingEnabled});
        } else {
            EngineLog::Write(LogLevel::error, "",
                             fmt::format("AdvertisingId: {}, trackingEnabled: {}, error: {}", id, ArgText(trackingEnabled), error));
        }
        onFinish();
    };
    bool accepted = game.reports.RequestAdvertisingId(onAnswer);
    if (!accepted) onFinish();
    return accepted;
}

RequirementList SetPlayGamesUserIdCommand::GetPreconditionFuncs(const CommandContext& game) const {
    return {RequirementCheckFunc::WithStop(
        [&game] { return game.reports.PlayGamesUserId().empty() ? RequirementCheckResult::NoSocialUser : RequirementCheckResult::Ok; })};
}

std::string FacebookUpdateUserCommand::GetId() const {
    const JsonValue* id = facebookUser.Find("id");
    return !id || id->IsNull() ? "" : id->IsText() ? id->Text() : id->ToText();
}

void FacebookUpdateUserCommand::Execute(CommandContext& game, Player& player) const {
    player.facebook.user = facebookUser;
    game.reports.UpdateFacebookParams();
    game.playerListener.OnEvent(FacebookConnectDisconnectEvent());
}
