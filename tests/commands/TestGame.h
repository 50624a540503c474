#pragma once
#include <filesystem>
#include <fstream>
#include <doctest/doctest.h>
#include "commands/core/CommandsModule.h"
#include "commands/core/CommandsOldModule.h"
#include "commands/core/JsonPatch.h"
#include "commands/families/Purchases.h"
#include "engine/Clock.h"
#include "engine/Loop.h"
#include "foundation/CommonUtils.h"
#include "foundation/EvtType.h"
#include "foundation/FileUtils.h"
#include "foundation/GameSettings.h"
#include "tests/helpers/TempFolder.h"

// Records everything that commands report, as lines of text.
class RecordedReports : public Reports {
public:
    using Lines = std::vector<std::string>;
    Lines told;
    Lines TakeLog() { return std::exchange(told, {}); }

    static std::string Text(const Items& items) { return CommonUtils::DictionaryToString(items); }
    static std::string Text(const InAppPurchaseReport& report) {
        return fmt::format("{} at {}, {}", report.product.inAppProductId, report.levelNum,
                           report.items ? ArgText(*report.items) : "nothing");
    }
    template<class... T> void Tell(fmt::format_string<T...> format, T&&... values) {
        told.push_back(fmt::format(format, std::forward<T>(values)...));
    }
    void OnReward(const Items& items, StatRewardType source, std::optional<int> tier) override {
        Tell("{}{} {}", EnumName(source), tier ? std::to_string(*tier) : "", Text(items));
    }
    void OnInAppPurchase(const InAppPurchaseReport& report) override { Tell("purchase {}", Text(report)); }
    void OnInAppPurchasePayment(const InAppPurchaseReport& report) override { Tell("payment {}", Text(report)); }
    void OnInAppPurchaseItems(const InAppPurchaseReport& report) override { Tell("items {}", Text(report)); }
    void OnInAppPurchaseConfirmed(const SimpleProduct&) override { Tell("confirmed"); }
    void OnVirtualCurrencyPurchase(const std::string& id, const Items& bought, const Items& paid, const std::string& cause) override {
        Tell("{}: {} for {} at {}", id, Text(bought), Text(paid), cause);
    }
    void OnWoodenLivesStatus(int lives, std::optional<int64_t>) override { Tell("wooden lives {}", lives); }
    void OnChangeActiveTown(int id) override { Tell("town {}", id); }
    void OnRestoreBuilding(const PlayerBuilding& building) override {
        Tell("building {} step {} {}", building.id, building.restoreStep, EnumName(building.state));
    }
    void OnDecorRoomActivation(int id) override { Tell("room {} active", id); }
    void OnDecorRoomDeactivation(int id, RoomDecorState state) override { Tell("room {} {}", id, EnumName(state)); }
    void OnSpecialEvent(const std::string& action, int id, const std::string& name) override { Tell("{} {} {}", action, id, name); }
    void OnLevelOfTheDayAttempt(bool success, int attempt, int tier) override {
        Tell("{} {} tier {}", success ? "won" : "lost", attempt, tier);
    }
    void OnHourCompetitionReady(int id, HourCompetitionType type) override { Tell("{} ready {}", id, EnumName(type)); }
    void OnHourCompetitionComplete(bool win, int score, int id, HourCompetitionType type) override {
        Tell("{} {} with {} {}", id, win ? "won" : "lost", score, EnumName(type));
    }
    void OnBoatRaceReady(int id) override { Tell("{} ready", id); }
    void OnBoatRaceActive(int id, const std::string& context, int sessions) override { Tell("{} race {} by {}", id, sessions, context); }
    void OnBoatRaceComplete(int id, bool win, std::optional<int> place, int sessions) override {
        Tell("{} race {} {} {}", id, sessions, win ? "won" : "lost", place ? std::to_string(*place) : "without place");
    }
    void SendAttributionEvent(const std::string& name, const std::map<std::string, std::string>&) override { Tell("{}", name); }
    void LogStandardEvent(const std::string& name) override { Tell("{}", name); }
    void UpdateAdvertisingParams() override { Tell("advertising params"); }
    void UpdateFacebookParams() override { Tell("facebook params"); }
    bool RequestAdvertisingId(AdvertisingAnswer onAnswer) override {
        advertisingAnswer = std::move(onAnswer);
        return hasAdvertisingId;
    }
    std::string PlayGamesUserId() const override { return playGamesUserId; }

    AdvertisingAnswer advertisingAnswer;
    bool hasAdvertisingId = true;
    std::string playGamesUserId;
};

// The real tables, player, journal and save, with a clock that only the test moves. `told` lists what commands have reported to the rest
// of the game, in order.
class TestGame : public PlayerListener, public RecordedReports, public Catalogue, public Language {
public:
    static constexpr int64_t startSeconds = 1'700'000'000; // 14 November 2023, 22:13:20 UTC

    explicit TestGame(const std::string& json = R"({"userId":"u1","language":"en"})") {
        setenv("TZ", "UTC", 1); // some commands use the player's own time zone
        tzset();
        Clock::Reset();
        SetNow(DateTime::FromUnixSeconds(startSeconds));
        EngineLog::SetPrinting(false);
        previousListener = EngineLog::SetListener([this](const LogLine& line) {
            (line.level == LogLevel::info ? infos : warnings).push_back(line.text);
            if (previousListener) previousListener(line);
        });
        Load(DeserializePlayer(platform, json));
    }
    ~TestGame() override {
        EngineLog::SetListener(previousListener);
        EngineLog::SetPrinting(true);
    }
    void Load(std::unique_ptr<Player> player) {
        playerProxy.SetPlayer(std::move(player));
        changes.BeginJournal();
    }
    static void SetNow(DateTime now) {
        Device::SetUtcTicks(now.Ticks());
        ServerTime::SetTime(now.ToUnixMillis());
    }
    // Lets real time and game time pass, in frames as in the game.
    static void Pass(float seconds) {
        for (float passed = 0; passed < seconds - 0.001f; passed += 0.03f) {
            Clock::Step(std::min(0.03f, seconds - passed));
            Loop::RunWaits();
        }
    }
    const Player& player() const { return playerProxy.Get(); }
    const std::vector<PlayerPatch>& Journal() const { return player().patchInfo.patches; }
    JsonValue Tree() const { return WriteJsonTree(PlayerPatchManager::GetPlayerForPatchDto(player()), JsonProfile::withNulls); }
    std::string Json() const { return JsonHelper::SerializeToString(player().ToDto()); }

    Lines infos, warnings;

    void OnEvent(const UIEvent& event) override {
        auto* items = event.As<ItemAmountChangedEvent>();
        auto* lives = event.As<LivesCountChangedEvent>();
        told.push_back(items   ? fmt::format("{} {}->{}", items->itemIdStr, items->oldAmount, items->amount)
                       : lives ? fmt::format("lives {:+}", lives->Delta)
                               : std::string(TypeNameOf(event)));
    }
    void OnSaveError(SaveError kind, const std::string&) override { told.push_back(EnumName(kind)); }
    void SetLang(Lang lang) override { told.push_back("texts " + EnumName(lang)); }

    TempFolder folder;
    Platform platform = PlatformImpl::DefaultInit();
    LiveEvents liveEvents;
    std::optional<std::vector<BundleEventMeta>>& events = liveEvents.loaded;
    GameDataModel tables{[](const std::string& file) {
        std::ifstream stream(std::string(SOURCE_DIR) + "/content/tables/" + file, std::ios::binary);
        return std::string{std::istreambuf_iterator<char>(stream), {}};
    }};
    PlayerProxy playerProxy{*this};
    PlayerSave save{folder.Text(), *this};
    CommandContext game{playerProxy, tables, liveEvents, *this, *this, *this, *this, platform};
    PlayerChanges changes{game, save};
    CommandsModule commands{game, changes};
    CommandsOldModule commandsOld{game, changes};

private:
    static std::string TypeNameOf(const UIEvent& event) { // "GroupSetEvent", without the number in "13GroupSetEvent"
        std::string name = typeid(event).name();
        return name.substr(name.find_first_not_of("0123456789"));
    }
    EngineLog::Listener previousListener;
};
