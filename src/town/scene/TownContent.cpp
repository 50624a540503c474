#include "town/scene/TownContent.h"

static std::function<void(std::function<void()>)> damagedPopup;

void TownContent::SetDamagedPopup(std::function<void(std::function<void()>)> popup) { damagedPopup = std::move(popup); }
Pending<> TownContent::TellDamaged() {
    CompletionSource<> retry;
    if (damagedPopup) damagedPopup([retry]() mutable { retry.Set(); });
    return retry.Get();
}
