#include "level/view/TournamentItemCollectedFxView.h"
#include "ui/helpers/ResourcesHelper.h"

void TournamentItemCollectedFxView::Initialize(const Visual& newItem) {
    item = newItem;
    countText->SetText(fmt::format("+{}", item.count));
    mainImage->sprite = ResourcesHelper::LoadSprite(item.effect);
    additionalImage->object->SetActive(false);
}

bool TournamentItemCollectedFxView::Joins(const Visual& other) {
    if (other.to != item.to || other.count != item.count) return false;
    if (other.effect == item.effect || additionalImage->object->IsActive()) return true;
    additionalImage->object->SetActive(true);
    additionalImage->sprite = ResourcesHelper::LoadSprite(other.effect);
    if (other.isInFront) std::swap(mainImage->sprite, additionalImage->sprite);
    return true;
}
