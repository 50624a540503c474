#include "match3/screens/TournamentItemCollectedFxView.h"

void TournamentItemCollectedFxView::Initialize(const Visual& newItem) {
    item = newItem;
    countText->SetText(fmt::format("+{}", item.level));
    mainImage->sprite = Sprite::Find(item.effect);
    additionalImage->object->SetActive(false);
}

bool TournamentItemCollectedFxView::Joins(const Visual& other) {
    if (other.to != item.to || other.level != item.level) return false;
    if (other.effect == item.effect || additionalImage->object->IsActive()) return true;
    additionalImage->object->SetActive(true);
    additionalImage->sprite = Sprite::Find(other.effect);
    const bool mustBeMain = other.variant != 0;
    if (mustBeMain) std::swap(mainImage->sprite, additionalImage->sprite);
    return true;
}
