#include "commands/families/Adm.h"
#include "commands/families/BoatRaceCommands.h"
#include "commands/families/Bonuses.h"
#include "commands/families/ProgressEvents.h"
#include "commands/families/TownCommands.h"
#include "events/DailyGift.h"
#include "foundation/EvtType.h"
#include "tests/SameDay.h"
#include "tests/Way.h"

// The device has a wrong date during one visit. At the next visit, with the correct date, the player's state must be the same as without
// that visit, and the next day must bring its daily gift.

namespace {

struct Visitor : ScriptedPlayer {
    explicit Visitor(const ScriptedPlayer& player) : ScriptedPlayer(player) {}
    const Player& Me() const { return game->playerProxy.Get(); }
    int gifts = 0;

    void Visit(float hoursLater) {
        StartAgain(hoursLater);
        ToMap();
        Stay();
    }
    void CloseLid(int minutes) {
        Device::SetUtcTicks(Device::UtcTicks() + minutes * 60 * Device::ticksPerSecond);
        Stay();
    }
    void Stay() {
        for (int i = 0; i < 400; ++i) {                 // for 12 s, in which the game ends everything whose time is over
            if (auto* gift = World::FindFirst<DailyGiftPopup>(); gift && gift->State() == UITaskState::running) {
                Frames(1);
                Tap(*gift->Cards()[0]->button);
                Frames(2);
                Tap(*gift->okBtn);
                WaitUntilGone<DailyGiftPopup>();
                ++gifts;
            } else if (World::FindFirst<BasePopup>()) {
                Press("Escape");
            }
            Engine::Frame(0.03);
        }
    }
    template<class Command> void Do(Command command) { game->commands.ExecuteOrFail(command); }

    // On a Friday, when most events run, this starts everything that depends on dates: a room, a race, a level of the day and prizes.
    // The player also lacks lives, and has unlimited rockets.
    void BeginAll() {
        Do(ActivateRoomDecorCommand{RoomDecors::firstRoomId, ServerTime::GetUtcNow()});
        Do(ApplyRoomDecorVariantCommand{RoomDecors::firstRoomId, 0, 2, 3});
        for (const BundleEventMeta* meta : game->liveEvents.GetActive(Me(), ServerTime::GetUtcNow())) {
            if (meta->tpe == EvtType::boatRace) {
                Do(BRCreateSessionCommand{meta->id, "1", ServerTime::GetUtcNow(), BoatRaceStartContext::manual});
                Do(BRAddScoreCommand{meta->id, 4, ServerTime::GetUtcNow()});
            } else if (meta->tpe == EvtType::levelOfTheDay) {
                Do(LevelOfTheDayFinishLevelCommand{meta->id, false});
            } else {
                Do(AdmEventStateCommand{meta->id, [](Player&, EventState& state) { state.rewardsTaken = {1}; }});
            }
        }
        Do(AdmUpdateStateCommand{[](Player& all) {
            all.levelOfTheDay.activeStep = 4;
            all.items.AddInfinite("rocket", 5 * 3600);
        }});
        Do(AdmSetLivesCommand{0, 0, true});
        Do(AdmSetLivesCommand{-2});
    }
    // Returns the parts of the player's state that a date can change, as JSON.
    std::string Look() const {
        PlayerDto all = Me().ToDtoWithoutJournal();
        PlayerDto seen{.items = all.items,
                       .lives = all.lives,
                       .levelOfTheDay = all.levelOfTheDay,
                       .tournaments = all.tournaments,
                       .roomDecors = all.roomDecors};
        seen.lives.livesRefillTimeEnd = Me().lives.ContextNow(1, false).GetCurrentLives();
        seen.lives.townLives.reset();
        std::erase_if(seen.items, [](const ItemDto& item) { return !item.infiniteTimeEnd; });
        for (ItemDto& item : seen.items) item.count.reset();           // counts are ignored, because the daily gift may have added items
        for (const BundleEventMeta* meta : game->liveEvents.GetActive(Me(), ServerTime::GetUtcNow())) {
            EventDto event = Me().bundleEvents.Get(meta->id).ToDto();
            event.lastPopupShownDate.reset();
            seen.bundleEvents.events.push_back(std::move(event));
        }
        return JsonHelper::SerializeToString(seen);
    }
};

// The game is killed at the first start with the correct date. At the next start, it must still be able to undo the wrong date's changes.
void PutRight(ScriptedPlayer& player) {
    constexpr int64_t hour = 3600 * Device::ticksPerSecond;
    Visitor she(player);
    she.Visit(38);
    she.BeginAll();
    she.Visit(24 * 62);
    Device::SetUtcTicks(Device::UtcTicks() - (24 * 62 - 1) * hour);
    she.AllOrNothing("a start with the right date, and a present", [&] {
        she.StartAgain(0);
        she.ToMap();
        she.Do(TransferRewardsCommand({ItemReward::Coins(5)}, StatRewardType::levelWin));
    });
}
std::string CoinsAndAll(ScriptedPlayer& player) {
    const Visitor she(player);
    return fmt::format("{} coins, {}", she.Me().items.GetCoins(), she.Look());
}

struct WrongDate {
    int days;
    bool isOpen = false;                                // the date changes while the game is running, not between two starts
};

const Way clocks({.begins = {.level = 40},
                  .ends = "9 wrong dates did nothing",
                  .play =
                      [](ScriptedPlayer& player) {
                          std::string expected;
                          int harmless = 0;
                          // The first two rounds use the correct date. The first one takes longer, because it also loads the
                          // game's pictures. So its times differ, and the second one sets the expected state.
                          for (auto [days, isOpen] : std::initializer_list<WrongDate>{
                                   {0}, {0}, {1}, {8}, {62}, {365}, {-8}, {-62}, {-365}, {62, true}, {-8, true}}) {
                              BeginSameDay();
                              BeginAnew(player, {.level = 40, .coins = 100});
                              Visitor she(player);
                              she.Visit(38);
                              she.BeginAll();
                              const float wrong = isOpen ? 0 : 24 * static_cast<float>(days);
                              if (isOpen) she.CloseLid(days * 24 * 60);
                              else if (days != 0) she.Visit(wrong);
                              if (days != 0) she.CloseLid(10);
                              if (isOpen) she.CloseLid(-days * 24 * 60);
                              she.Visit((days != 0 ? 3 - 1 / 6.f : 3) - wrong);
                              const std::string seen = she.Look();
                              she.gifts = 0;
                              she.Visit(24);
                              player.game = she.game;
                              if (days == 0) expected = seen;
                              else if (seen == expected && she.gifts == 1) ++harmless;
                              else
                                  std::fprintf(stderr, "%d days: %d gifts,\n%s\nshould be\n%s\n", days, she.gifts, seen.c_str(),
                                               expected.c_str());
                          }
                          return fmt::format("{} wrong dates did nothing", harmless);
                      },
                  .playForKills = PutRight,
                  .look = CoinsAndAll});

}
