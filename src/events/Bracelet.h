#pragma once
#include "events/core/EventProgressBtn.h"
#include "ui/adm/AdmPane.h"
#include "ui/screens/CommonPopup.h"

// The player collects pieces in won levels, one colour after the other. Each full bar opens a locket of the bracelet, and a box of prizes.

class BraceletEventBtn : public EventProgressBtn {
public:
    static constexpr UseTemplate useTemplate{"BraceletEventBtn"};
    void Init(App& newApp, const BundleEventMeta& meta);
    void SetWinScreenMode(const EventScores& scores) override;
    void RunWinAnim(const EventScores& scores) override;

protected:
    bool HasPrize() const override;

private:
    void UpdateBtn();
    int gemCount = 0, gemColor = 0; // of the gem that was current when the button was created
};

// One locket of the bracelet: closed, or open and showing its piece in gold.
class Locket : public Component {
public:
    Ref<Image> charm, lock;
    Ref<Animator> animator; // triggers "Open" and "Glow"
    FIELDS(charm, lock, animator)
    void Init(const BraceletGem& gem, bool isOpen);
};

class BraceletPopup : public CommonPopup {
public:
    static constexpr UseTemplate useTemplate{"BraceletPopup"};
    static constexpr float progressFillDuration = 1, openingDuration = 3; // seconds
    Ref<Btn> closeBtn, boxTooltip; // boxTooltip: the gift at the end of the bar; a tap shows its contents
    Ref<Label> timer, counter;
    Ref<Slider> _progress;
    Ref<Image> _progressGemImage;
    std::vector<Ref<Locket>> gems; // in the same order as the gems of the event
    FIELDS_ON(CommonPopup, closeBtn, boxTooltip, timer, counter, _progress, _progressGemImage, gems)

    BraceletPopup& Init(App& newApp, const BundleEventMeta& meta);
    void OnGui() override;

protected:
    void BeforeFirstShow() override;
    void SetInteractable(bool interactable) override;

private:
    const EventState& PlayerState() const;
    const BraceletGem* CurrentGem() const;
    std::vector<Reward> PrizeOf(const BraceletGem& gem) const;
    void AnimateProgress();
    void GiveAPrize(const std::vector<Reward>& rewards);
    void Unlock();
    void ShowCurrentGem();
    void UpdateTimer();
    App* app = nullptr;
    BundleEventMeta event;
    AdmPane admPane;
    std::string guiPreviousScore, guiCurrentScore; // text fields of the developer pane
    bool isGiving = false;                         // while a prize is shown, the popup can't be closed
};
