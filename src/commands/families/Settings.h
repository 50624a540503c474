#pragma once
#include "commands/core/CommandsOldModule.h"

// Settings, consents, identities at other services, and how the player appears to others.

struct FacebookConnectDisconnectEvent : UIEvent {};

struct ChangeLanguageCommand {
    static constexpr OldCommandName name{"Core.Commands.Commands.ChangeLanguageCommand"};
    Lang lang{};
    ARGS(lang)
    void Execute(CommandContext& game, Player& player) const {
        game.language.SetLang(lang);
        player.lang = lang;
    }
};

template<FixedName fullName, bool PlayerSettings::* setting> struct MuteCommand {
    static constexpr CommandName name{fullName};
    bool mute = false;
    ARGS()
    void Execute(CommandContext&, Player& player) const { player.settings.*setting = mute; }
};
using MuteMusicCommand = MuteCommand<"Core.Commands.Shared.MuteMusicCommand", &PlayerSettings::musicMuted>;
using MuteSoundCommand = MuteCommand<"Core.Commands.Shared.MuteSoundCommand", &PlayerSettings::soundsMuted>;

struct SetAcceptedGDPRCommand {
    static constexpr CommandName name{"Core.Commands.Commands.SetAcceptedGDPRCommand"};
    ARGS()
    void Execute(CommandContext&, Player& player) const { player.tracking.isAcceptedGDPR = true; }
};

struct SetAdvertiserIdCommand {
    static constexpr OldCommandName name{"Core.Commands.Commands.SetAdvertiserIdCommand"};
    std::string advertisingId;
    bool trackingEnabled = false;
    ARGS(advertisingId, trackingEnabled)
    void Execute(CommandContext& game, Player& player) const;

    // Requests the id from the platform and runs the command when it arrives. `onFinish` is called in any case. Returns false
    // if this platform has no such id or the player hasn't given consent; `onFinish` has been called already then.
    static bool RequestAdvertiserId(CommandContext& game, CommandsOldModule& commandsOld, std::function<void()> onFinish);
};

// Saves the user id that the player has in the phone's games service.
struct SetPlayGamesUserIdCommand {
    static constexpr OldCommandName name{"Core.Commands.Commands.SetPlayGamesUserIdCommand"};
    ARGS()
    RequirementList GetPreconditionFuncs(const CommandContext& game) const;
    void Execute(CommandContext& game, Player& player) const { player.tracking.playGamesUserId = game.reports.PlayGamesUserId(); }
};

struct IgSetShortcutCreatedCommand {
    static constexpr CommandName name{"Core.Commands.Shared.IgSetShortcutCreatedCommand"};
    ARGS()
    void Execute(CommandContext&, Player& player) const { player.tracking.igShortcutCreated = true; }
};

struct FacebookUpdateUserCommand {
    static constexpr CommandName name{"Core.Commands.Shared.FacebookUpdateUserCommand"};
    JsonValue facebookUser; // as received from the social network
    ARGS(("facebookUser", GetId()))
    void Execute(CommandContext& game, Player& player) const;
    std::string GetId() const; // empty if the user has no id
};

struct FacebookDisconnectCommand {
    static constexpr CommandName name{"Core.Commands.Shared.FacebookDisconnectCommand"};
    ARGS()
    void Execute(CommandContext& game, Player& player) const {
        player.facebook.DisconnectFacebook();
        game.playerListener.OnEvent(FacebookConnectDisconnectEvent());
    }
};

struct SetSocialDataCommand {
    static constexpr CommandName name{"Core.Commands.Shared.SetSocialDataCommand"};
    int avatarEmbedded = 0;
    std::string nick;
    ARGS(avatarEmbedded, nick)
    void Execute(CommandContext&, Player& player) const {
        player.social.nick = nick;
        player.social.SetAvatarEmbedded(avatarEmbedded);
    }
};

struct SocialUpdateUserNickCommand {
    static constexpr CommandName name{"Core.Commands.Shared.SocialUpdateUserNickCommand"};
    std::string nick;
    ARGS(nick)
    void Execute(CommandContext&, Player& player) const { player.social.nick = nick; }
};

struct RateUsCommand {
    static constexpr CommandName name{"Core.Commands.Shared.RateUsCommand"};
    bool rate = false; // false: the player wants to be asked later
    ARGS(rate)
    bool Validate(const CommandContext& game) const { return rate || game.player().rateUs.delayedTimes != PlayerRateUs::neverAskAgain; }
    void Execute(CommandContext&, Player& player) const {
        if (rate) player.rateUs.SetRated(player.CampaignProgress());
        else player.rateUs.AddDelay(player.CampaignProgress());
    }
};

struct MarkMaterialSearchTutorialAsPassedCommand {
    static constexpr OldCommandName name{"Core.Commands.Commands.MarkMaterialSearchTutorialAsPassedCommand"};
    ARGS()
    void Execute(CommandContext&, Player& player) const { player.tutorial.MaterialSearchOpenedBefore = true; }
};

// ---- the second town's own lives

struct SetWoodenLivesPopupShownCommand {
    static constexpr CommandName name{"Core.Commands.WoodenLives.SetWoodenLivesPopupShownCommand"};
    ARGS()
    void Execute(CommandContext&, Player& player) const { player.woodenLives.welcomePopupShown = true; }
};

struct SetWoodenLivesActiveCommand { // for this run only, never saved
    static constexpr CommandName name{"Core.Commands.WoodenLives.SetWoodenLivesActiveCommand"};
    bool active = false;
    ARGS(active)
    void Execute(CommandContext&, Player& player) const { player.woodenLives.active = active; }
};
