#pragma once
#include "engine/motion/Animator.h"
#include "engine/motion/Particles.h"
#include "ui/rewards/RewardItems.h"

// A prize on its card. Sparks burst out of the card when it lands.
class IconTextParticle : public IconText {
public:
    Ref<Animator> animator; // plays "run" when the card lands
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
    float appearanceDelay = 0.3f, flyDuration = 0.3f; // seconds between two cards; seconds that each card flies
    FIELDS(("template", card), panels, appearanceDelay, flyDuration)

    // Chooses the layout for `count` cards, or the first layout if `panels` has none for this number. Cards that have already
    // left the box move to the marks of the new layout.
    void Arrange(size_t count);
    // Lets one card fly to its mark. Card 0 leaves the box after `firstAfter` seconds, each further one `appearanceDelay` later.
    void Fly(size_t number, float firstAfter, std::function<void(IconTextParticle&)> fill);
    // Returns the pictures of the cards that have left the box, in the order in which they left it.
    std::vector<const Image*> Pictures() const;

private:
    void Launch(const Transform& mark, const std::function<void(IconTextParticle&)>& fill);
    Ref<SceneObject> activePanel;
    std::vector<Ref<SceneObject>> flown;
};
