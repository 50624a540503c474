#include "player/state/SmallStates.h"
#include "foundation/CollectionUtils.h"
#include "foundation/CommonUtils.h"
#include "foundation/Requirements.h"
#include "foundation/time/ServerTime.h"
#include "player/state/Lists.h"

using CommonUtils::IntOrNull;
using CommonUtils::LongOrNull;
using CommonUtils::TrueOrNull;

PlayerFacebook::PlayerFacebook(const FacebookDto& dto)
    : loginRewarded(dto.loginRewarded.value_or(false)),
      user(dto.user && dto.user->IsObject() ? *dto.user : JsonValue::Object()) {}

FacebookDto PlayerFacebook::ToDto() const {
    return {TrueOrNull(loginRewarded), user.Members().empty() ? std::nullopt : std::optional(user)};
}

std::optional<std::string> PlayerFacebook::GetUserId() const {
    const JsonValue* id = user.Find("id");
    if (!id || id->IsNull()) return std::nullopt;
    return id->IsText() ? id->Text() : id->ToText();
}

PlayerTracking::PlayerTracking(const TrackingDto& dto)
    : advertisingId(dto.advertisingId),
      trackingEnabled(dto.trackingEnabled.value_or(false)),
      playGamesUserId(dto.playGamesUserId),
      igShortcutCreated(dto.igShortcutCreated.value_or(false)),
      firstPurchaseProgress(dto.firstPurchaseProgress.value_or(dto.isPayer.value_or(false) ? 1 : 0)),
      isAcceptedGDPR(dto.isAcceptedGDPR.value_or(false)) {}

TrackingDto PlayerTracking::ToDto() const {
    return {.advertisingId = advertisingId,
            .trackingEnabled = TrueOrNull(trackingEnabled),
            .playGamesUserId = playGamesUserId,
            .igShortcutCreated = TrueOrNull(igShortcutCreated),
            .firstPurchaseProgress = IntOrNull(firstPurchaseProgress),
            .isAcceptedGDPR = TrueOrNull(isAcceptedGDPR)};
}

PlayerTutorial::PlayerTutorial(const TutorialDto& dto)
    : MaterialSearchOpenedBefore(dto.materialSearchOpenedBefore.value_or(false)),
      houseComixShown(dto.houseComixShown.value_or(std::vector<int>())),
      townIntroShown(dto.townComixShown.value_or(std::vector<int>())),
      backToFirstTownShown(dto.backToFirstTown.value_or(false)),
      bombOpening(dto.bombOpening.value_or(false)),
      rocketOpening(dto.rocketOpening.value_or(false)),
      rainbowOpening(dto.rainbowOpening.value_or(false)),
      levelTutorsShown(dto.levelTutorsShown.value_or(std::vector<std::string>())) {
    if (dto.newHouseComixShown) {
        houseComixShown.clear();
        for (auto [buildingId, shown] : *dto.newHouseComixShown)
            if (shown) houseComixShown.push_back(buildingId);
    }
}

TutorialDto PlayerTutorial::ToDto() const {
    return {.materialSearchOpenedBefore = TrueOrNull(MaterialSearchOpenedBefore),
            .houseComixShown = NullIfEmpty(houseComixShown),
            .townComixShown = NullIfEmpty(townIntroShown),
            .bombOpening = TrueOrNull(bombOpening),
            .rocketOpening = TrueOrNull(rocketOpening),
            .rainbowOpening = TrueOrNull(rainbowOpening),
            .backToFirstTown = TrueOrNull(backToFirstTownShown),
            .levelTutorsShown = NullIfEmpty(levelTutorsShown)};
}

void PlayerTutorial::AddHouseComixShown(int buildingId) { CollectionUtils::AddDistinct(houseComixShown, buildingId); }

void PlayerTutorial::AddTownIntroShown(int townId) { CollectionUtils::AddDistinct(townIntroShown, townId); }

PlayerDailyGift::PlayerDailyGift(const DailyGiftDto& dto) : openedTime(CommonUtils::DateTimeFromNullableTicks(dto.openedTime)) {}

DailyGiftDto PlayerDailyGift::ToDto() const { return {openedTime ? std::optional(openedTime->Ticks()) : std::nullopt}; }

DateTime PlayerDailyGift::GetNextGiftTime() const { return openedTime ? *openedTime + TimeSpan::FromHours(18) : DateTime(); }

std::optional<ReturnGiftDto> PlayerReturnGift::ToDto() const { return NullIfEmpty(ReturnGiftDto{TrueOrNull(needReward)}); }

std::optional<ServerCommandsDto> PlayerServerCommands::ToDto() const { return NullIfEmpty(ServerCommandsDto{executed}); }

bool PlayerServerCommands::IsExecuted(const std::string& id) const { return Contains(executed, id); }

void PlayerServerCommands::Add(const std::string& id) {
    Requirements::FalseOrFail(IsExecuted(id), "Already executed this command");
    if (executed.size() >= KeepLastCommands) executed.erase(executed.begin(), executed.end() - (KeepLastCommands - 1));
    executed.push_back(id);
}

std::optional<LevelOfTheDayStateDto> PlayerLevelOfTheDay::ToDto() const { return NullIfEmpty(LevelOfTheDayStateDto{activeStep}); }

PlayerSocial::PlayerSocial(const SocialDto& dto) : nick(dto.nick), avatarEmbedded(dto.avatarEmbedded) {
    if (avatarEmbedded && (*avatarEmbedded < 1 || *avatarEmbedded > lastAvatar)) avatarEmbedded = 1;
}

void PlayerSocial::Clear() {
    nick.reset();
    avatarEmbedded.reset();
}

PlayerRateUs::PlayerRateUs(const RateUsDto& dto)
    : lastDelayTime(dto.lastDelayTime.value_or(0)),
      delayedTimes(dto.delayedTimes.value_or(0)),
      rated(dto.rated.value_or(false)),
      prevLevel(dto.prevLevel.value_or(0)) {
    if (delayedTimes >= PlayerDto::greatestCount) // reading a save clamps neverAskAgain to greatestCount
        delayedTimes = neverAskAgain;
}

std::optional<RateUsDto> PlayerRateUs::ToDto() const {
    return NullIfEmpty(RateUsDto{LongOrNull(lastDelayTime), IntOrNull(delayedTimes), TrueOrNull(rated), IntOrNull(prevLevel)});
}

void PlayerRateUs::SetRated(int level) {
    prevLevel = level;
    lastDelayTime = 0;
    delayedTimes = 0;
    rated = true;
}

void PlayerRateUs::AddDelay(int level) {
    ++delayedTimes;
    lastDelayTime = ServerTime::GetTimeUnixSeconds();
    prevLevel = level;
}

std::optional<GiftLinkDto> PlayerGiftLink::ToDto() const { return NullIfEmpty(GiftLinkDto{received1, received1TimeMillis}); }

PlayerWheelOfFortune::PlayerWheelOfFortune(const WheelOfFortuneDto& dto)
    : progress(dto.progress.value_or(0)),
      payerSpinCountLastDay(dto.payerSpinCountLastDay.value_or(0)),
      payerLastSpinTime(CommonUtils::DateTimeOffsetFromNullableUnixSeconds(dto.payerLastSpinTime)) {}

std::optional<WheelOfFortuneDto> PlayerWheelOfFortune::ToDto() const {
    return NullIfEmpty(WheelOfFortuneDto{IntOrNull(progress), IntOrNull(payerSpinCountLastDay),
                                         payerLastSpinTime ? std::optional(payerLastSpinTime->ToUnixSeconds()) : std::nullopt});
}

std::optional<InAppProductsDto> PlayerInAppProducts::ToDto() const {
    return NullIfEmpty(InAppProductsDto{delayed, credited.empty() ? std::nullopt : std::optional(credited)});
}
bool PlayerInAppProducts::NoteCredited(const std::string& receiptId) {
    if (receiptId.empty()) return true;
    if (Contains(credited, receiptId)) return false;
    credited.push_back(receiptId);
    if (credited.size() > maxCredited) credited.erase(credited.begin());
    return true;
}

std::optional<AbTestsDto> PlayerAbTests::ToDto() const { return NullIfEmpty(AbTestsDto{IntOrNull(testId), IntOrNull(cohort)}); }
