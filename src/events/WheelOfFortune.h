#pragma once
#include "commands/families/Bonuses.h"
#include "player/rewards/RewardLists.h"
#include "ui/widgets/TownBtn.h"

// A wheel of fortune for players who have bought something before: eight sectors, up to five spins a day, and a box after five spins.

// Decides when the wheel can be spun.
struct WheelOfFortuneSpinStrategy {
    virtual ~WheelOfFortuneSpinStrategy() = default;
    virtual bool NeedVideoToSpin() const = 0; // each spin needs a video; IsAvailableAndNotCapped says whether one is available
    virtual bool IsPayer() const = 0;
    virtual bool IsAvailableAndNotCapped(DateTime now) const = 0;
    // The time (Clock::RealTime) at which the pause after a spin ends. Empty if there is no pause or no spin is left today.
    virtual std::optional<double> GetCapEndTime(DateTime now) const = 0;
    // Calls `onWatched` if the video was watched to its end.
    virtual void ShowVideo(std::function<void()> onWatched) = 0;
};

struct WithoutVideoSpinStrategy : WheelOfFortuneSpinStrategy {
    static constexpr int dailyCap = 5, cappedVideoTimeoutSec = 600; // spins per day (from midnight UTC); seconds between two spins
    explicit WithoutVideoSpinStrategy(const App& app) : app(app) {}
    bool NeedVideoToSpin() const override { return false; }
    bool IsPayer() const override { return true; }
    bool IsAvailableAndNotCapped(DateTime now) const override;
    std::optional<double> GetCapEndTime(DateTime now) const override;
    void ShowVideo(std::function<void()>) override { throw InvalidOperationError("Inappropriate"); }

private:
    const App& app;
};

// For the preview in the developer console: an advertising video before each spin.
struct UsingVideoSpinStrategy : WheelOfFortuneSpinStrategy {
    explicit UsingVideoSpinStrategy(const App& app) : app(app) {}
    bool NeedVideoToSpin() const override { return true; }
    bool IsPayer() const override { return false; }
    bool IsAvailableAndNotCapped(DateTime) const override;
    std::optional<double> GetCapEndTime(DateTime) const override { return {}; }
    void ShowVideo(std::function<void()> onWatched) override;

private:
    const App& app;
};

struct WheelOfFortunePayerConstants {
    static const std::vector<OneWeightedReward> wheelRewards; // one for each sector
    static const UnresolvedRewardList boxRewards;
};

// Decides whether this player has a wheel: only if the spending profile contains a purchase.
class WheelOfFortuneCtl : public Referable {
public:
    static constexpr float townBtnUpdatePeriodSec = 15;
    static constexpr int wheelSectorCount = 8, maxProgress = WheelOfFortuneProgressIncCommand::spinsToBox;
    static constexpr float wheelSectorDeg = 45;

    explicit WheelOfFortuneCtl(App& app) : app(app) {}
    void OnReadyAndEnabled(const Referable* owner, std::function<void()> callback); // calls back as soon as there is a wheel
    std::shared_ptr<WheelOfFortuneSpinStrategy> spinStrategy;                       // null: there is no wheel
    std::vector<OneWeightedReward> wheelRewards;
    UnresolvedRewardList boxRewards;

private:
    App& app;
    Listeners<> initAndEnabledCallbacks;
};

class WheelOfFortuneEventBtn : public TownBtn {
public:
    static constexpr UseTemplate useTemplate{"WheelOfFortuneBtn"};
    void Init(App& newApp, const WheelOfFortuneCtl& ctl); // the button is visible while a spin is possible

private:
    void UpdateVisible(const WheelOfFortuneCtl& ctl);
};
