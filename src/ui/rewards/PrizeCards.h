#pragma once
#include "engine/motion/Animator.h"
#include "engine/motion/Particles.h"
#include "ui/rewards/RewardItems.h"

// A prize on its card. Sparks burst out of the card when it lands.
class IconTextParticle : public IconText {
public:
    Ref<Animator> animator;                             // plays "run" when the card lands
    Ref<Particles> particles;
    FIELDS_ON(IconText, animator, particles)
    void Init(const Reward& reward);
    void RunParticlesAnim();
    static std::string InitPrizeAmount(const Reward& reward);
};
using BlueBoxSlot = IconTextParticle;

// Makes cards fly out of a box, each to its mark:
//
//     flight->Arrange(rewards.size());
//     for (size_t i = 0; i < rewards.size(); ++i) flight->Fly(i, 1.4f, [=](auto& card) { card.Init(rewards[i]); });
//
// The card in the template is hidden. Each prize is a copy of it, which starts at the position of the card's parent, the box.
// `panels` contains a layout for one card, one for two …; the children of a layout mark where its cards land.
class PrizeFlight : public Component {
public:
    Ref<IconTextParticle> card;
    Ref<Transform> panels;
    float appearanceDelay = 0.3f, flyDuration = 0.3f;   // seconds between two cards; seconds that each card flies
    FIELDS(("template", card), panels, appearanceDelay, flyDuration)

    // Chooses the layout for this number of cards, or the first one if there is none. Cards that have already left move to their new
    // marks.
    void Arrange(size_t count);
    // Lets one card fly to its mark. Card 0 leaves the box after `firstAfter` seconds, each further one `appearanceDelay` later.
    void Fly(size_t number, float firstAfter, std::function<void(IconTextParticle&)> fill);
    std::vector<const Image*> Pictures() const;         // the pictures of the cards that have left the box, in the same order

private:
    void Launch(const Transform& mark, const std::function<void(IconTextParticle&)>& fill);
    Ref<SceneObject> activePanel;
    std::vector<Ref<SceneObject>> flown;
};
