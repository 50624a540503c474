#pragma once
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/motion/Animator.h"
#include "player/rewards/Rewards.h"
#include "ui/screens/Templates.h"

struct App;

// A picture with its text.
class IconText : public Component {
public:
    Ref<Image> icon;
    Ref<Label> descriptionTxt;
    Optional<RectTransform> alone; // the icon's place if there is no text
    FIELDS(icon, descriptionTxt, alone)
    void SetIcon(SpriteRef sprite) { icon->sprite = std::move(sprite); }
    void SetText(std::string description);
};

// One reward: its picture, and the amount or the duration. The duration is on a ribbon if the template has one.
class SimpleRewardItem : public IconText {
public:
    static constexpr UseTemplate useTemplate{"SimpleRewardItem"}, smallerTemplate{"SimpleRewardItemSmaller"};
    Optional<SceneObject> ribbonBg, ribbon;
    Optional<Label> timer;   // shows the duration; its parent is hidden for rewards without one
    Optional<Animator> card; // plays "run" when the card lands
    FIELDS_ON(IconText, ribbonBg, ribbon, timer, card)
    void Init(App& app, const Reward& reward);

    // Creates a slot for each reward, in a container that arranges them. If there are more than five, all are smaller.
    static void Fill(Transform& container, App& app, const std::vector<Reward>& rewards);

private:
    void SetTime(const std::string& text);
};
