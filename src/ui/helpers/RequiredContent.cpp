#include "ui/helpers/RequiredContent.h"
#include "engine/EngineLog.h"

// A popup that asks the player to try again when content can't be loaded. If several files are missing at the same time, for
// example the pictures of all houses in a town, the popup is shown only once.
struct Question {
    Addrs::ConnectionErrorPopup popup;
    std::optional<CompletionSource<>> answer;
};
static Question connection, damage;

void Addrs::SetConnectionErrorPopup(ConnectionErrorPopup popup) { connection = {std::move(popup), {}}; }
void Addrs::SetDamagedPopup(ConnectionErrorPopup popup) { damage = {std::move(popup), {}}; }
Pending<> Addrs::AskToRetry(bool isDamaged) {
    auto& [popup, answer] = isDamaged && damage.popup ? damage : connection;
    if (!answer || answer->IsDone()) {
        answer.emplace();
        if (popup) popup([retry = *answer]() mutable { retry.Set(); });
        else EngineLog::Write(LogLevel::error, "Addrs", "Content can't be loaded, and no popup is set that asks the player to try again");
    }
    return answer->Get();
}
