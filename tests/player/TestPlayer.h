#pragma once
#include <doctest/doctest.h>
#include <fmt/format.h>
#include "engine/Device.h"
#include "engine/EngineLog.h"
#include "foundation/GameSettings.h"
#include "foundation/time/ServerTime.h"
#include "player/rewards/Rewards.h"
#include "player/state/Player.h"

// A player with a clock that only the test moves, and a record of everything that is reported about them.
class TestPlayer : public PlayerListener, public RewardReports {
public:
    explicit TestPlayer(const std::string& json = R"({"userId":"u1","language":"en"})") : player(platform, Parse(json)) {
        player.RaiseEventsTo(this);
        previousListener = EngineLog::SetListener([this](const LogLine& line) {
            if (line.level != LogLevel::info) log.push_back(line.text);
        });
    }
    ~TestPlayer() override { EngineLog::SetListener(previousListener); }

    static PlayerDto Parse(const std::string& json) {
        SetNow(1'700'000'000);
        return JsonHelper::Deserialize<PlayerDto>(json);
    }
    static void SetNow(int64_t unixSeconds) {
        Device::SetUtcTicks(DateTime::FromUnixSeconds(unixSeconds).Ticks());
        ServerTime::SetTime(unixSeconds * 1000);
    }
    std::string Json() const { return JsonHelper::SerializeToString(player.ToDto()); }

    void OnEvent(const UIEvent& event) override {
        if (auto* items = dynamic_cast<const ItemAmountChangedEvent*>(&event))
            events.push_back(fmt::format("{} {}->{}", items->itemIdStr, items->oldAmount, items->amount));
        else if (auto* lives = dynamic_cast<const LivesCountChangedEvent*>(&event))
            events.push_back(fmt::format("lives {:+}", lives->Delta));
    }
    void OnSaveError(SaveError kind, const std::string&) override { events.push_back(EnumName(kind)); }
    void OnCoinsEarned(int count) override { reports.push_back(fmt::format("earned {}", count)); }
    void OnCoinsSpent(int count) override { reports.push_back(fmt::format("spent {}", count)); }
    void OnReward(const OrderedMap<std::string, int>& items, StatRewardType source, std::optional<int> tier) override {
        std::string text = EnumName(source) + (tier ? std::to_string(*tier) : "");
        for (const auto& [name, amount] : items) text += fmt::format(" {}={}", name, amount);
        reports.push_back(text);
    }

    using Lines = std::vector<std::string>;
    Platform platform = PlatformImpl::DefaultInit();
    Player player;
    Lines events, reports;
    Lines log; // warnings and errors

private:
    EngineLog::Listener previousListener;
};
