#include "social/IgSocialModuleImpl.h"
#include "commands/core/CommandsModule.h"
#include "commands/families/Settings.h"
#include "player/state/Constants.h"
#include "ui/services/Sdks.h"

bool IgSocialModuleImpl::IsAvailable() const { return app.platform.isIg; }
void IgSocialModuleImpl::Invite(const std::string& text, const std::string& picture) {
    if (IsAvailable()) app.Get<IgSdk>().Invite(text, picture);
}
void IgSocialModuleImpl::Share(const std::string& text, const std::string& picture) {
    if (IsAvailable()) app.Get<IgSdk>().Share(text, picture);
}
void IgSocialModuleImpl::MaybeCreateShortcutOrSubscribeBot() {
    if (IsAvailable() && (!offering || offering->IsDone())) offering = Start(Offer());
}

// Offers the player a shortcut to the game and, after the answer, notifications.
Task<> IgSocialModuleImpl::Offer() {
    const int level = app.player().CampaignProgress();
    if (level >= Constants::igCreateShortcutLevel && !app.player().tracking.igShortcutCreated) {
        CompletionSource<bool> answer;
        app.Get<IgSdk>().CreateShortcut([answer](bool isCreated) mutable { answer.Set(isCreated); });
        if (co_await answer.Get()) app.commands->ExecuteOrFail(IgSetShortcutCreatedCommand());
    }
    if (level < Constants::igSubscribeNotificationsLevel) co_return;
    CompletionSource<bool> answer;
    app.Get<IgSdk>().SubscribeBot([answer](bool isSubscribed) mutable { answer.Set(isSubscribed); });
    co_await answer.Get();
}
