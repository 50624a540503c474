#pragma once
#include "player/rewards/RewardLists.h"
#include "ui/widgets/TownBtn.h"

// A wheel for those who have bought something before: eight sectors, up to five spins a day, and after five spins a box.

// When the wheel may be turned.
struct WheelOfFortuneSpinStrategy {
    virtual ~WheelOfFortuneSpinStrategy() = default;
    virtual bool NeedVideoToSpin() const = 0;           // before each spin; then it is the video that may be available
    virtual bool IsPayer() const = 0;
    virtual bool IsAvailableAndNotCapped(DateTime now) const = 0;
    virtual std::optional<double> GetCapEndTime(DateTime now) const = 0;        // of a lock, by Clock::RealTime; none: not today
    virtual void ShowVideo(std::function<void()> onWatched) = 0;           // to its end
};

struct WithoutVideoSpinStrategy : WheelOfFortuneSpinStrategy {
    static constexpr int dailyCap = 5, cappedVideoTimeoutSec = 600;     // spins a day; between two of them. Days change at midnight UTC
    explicit WithoutVideoSpinStrategy(const App& app) : app(app) {}
    bool NeedVideoToSpin() const override { return false; }
    bool IsPayer() const override { return true; }
    bool IsAvailableAndNotCapped(DateTime now) const override;
    std::optional<double> GetCapEndTime(DateTime now) const override;
    void ShowVideo(std::function<void()>) override { throw InvalidOperationError("Inappropriate"); }

private:
    const App& app;
};

// For the console's preview: a film of the advertising network before each spin.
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
    static const std::vector<OneWeightedReward> wheelRewards;       // by sector
    static const UnresolvedRewardList boxRewards;
};

// Knows whether this player has the wheel: once the spending profile has told of a purchase.
class WheelOfFortuneCtl : public Referable {
public:
    static constexpr float townBtnUpdatePeriodSec = 15;
    static constexpr int wheelSectorCount = 8, maxProgress = 5;
    static constexpr float wheelSectorDeg = 45;

    explicit WheelOfFortuneCtl(App& app) : app(app) {}
    void OnReadyAndEnabled(const Referable* owner, std::function<void()> callback);         // calls back once there is a wheel, if ever
    std::shared_ptr<WheelOfFortuneSpinStrategy> spinStrategy;       // null: there is no wheel
    std::vector<OneWeightedReward> wheelRewards;
    UnresolvedRewardList boxRewards;

private:
    App& app;
    Listeners<> initAndEnabledCallbacks;
};

class WheelOfFortuneEventBtn : public TownBtn {
public:
    static constexpr UseTemplate useTemplate{"WheelOfFortuneBtn"};
    void Init(App& newApp, const WheelOfFortuneCtl& ctl);           // the button is seen while a spin is possible

private:
    void UpdateVisible(const WheelOfFortuneCtl& ctl);
};
