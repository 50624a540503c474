#include "player/state/Player.h"
#include "foundation/GameSettings.h"
#include "foundation/Log.h"
#include "foundation/text/TextParser.h"

static const Log playerLog = Log::create("Player");

// Creates a sub-state from its record; without a record it is empty.
template<class State, class Dto> static State FromDto(const std::optional<Dto>& dto) { return dto ? State(*dto) : State(); }

static Version ParseVersion(const std::optional<std::string>& text) { return text ? Version::Parse(*text) : GameSettings::Get().version; }

// Old clients knew only one town. They saved it, or just its open regions, outside the list of towns.
static std::optional<PlayerTown> OldFirstTown(const PlayerDto& dto) {
    if (!dto.town && !dto.regions && !dto.regions2) return std::nullopt;
    std::vector<int> regionIds = dto.regions2.value_or(std::vector<int>());
    if (dto.regions) {
        regionIds.clear();
        for (auto [regionId, open] : *dto.regions) regionIds.push_back(regionId);
    }
    return PlayerTown(dto.town.value_or(TownDto()), regionIds);
}

Player::Player(const Platform& platform, std::string userId) : Player(platform, PlayerDto{.userId = std::move(userId)}) {}

Player::Player(const Platform& platform, const PlayerDto& dto)
    : userId(dto.userId),
      initVer(ParseVersion(dto.versionInit)),
      curClientVer(ParseVersion(dto.versionCurrent)),
      timeInGame(dto.timeInGame),
      lastVisitActionDate(dto.lastVisitActionDate),
      patchInfo(FromDto<PlayerPatchInfo>(dto.patchInfo)),
      lang(ParseLang(platform, dto.language)),
      items(dto.items),
      lives(dto.lives),
      settings(dto.settings),
      facebook(dto.facebook),
      tracking(dto.tracking),
      tutorial(dto.tutorial),
      dailyGift(dto.dailyGift),
      returnGift(FromDto<PlayerReturnGift>(dto.returnGift)),
      bundleEvents(dto.bundleEvents),
      serverCommands(FromDto<PlayerServerCommands>(dto.serverCommands)),
      piggyBank(dto.piggyBank),
      levelOfTheDay(FromDto<PlayerLevelOfTheDay>(dto.levelOfTheDay)),
      tournaments(dto.tournaments),
      social(dto.social),
      rateUs(FromDto<PlayerRateUs>(dto.rateUs)),
      giftLink(FromDto<PlayerGiftLink>(dto.giftLink)),
      wheelOfFortune(FromDto<PlayerWheelOfFortune>(dto.wheelOfFortune)),
      inAppProducts(FromDto<PlayerInAppProducts>(dto.inAppProducts)),
      abTests(FromDto<PlayerAbTests>(dto.abTests)),
      buildings(dto.buildings),
      towns(dto.towns, OldFirstTown(dto)),
      levels(dto.levels ? PlayerZqLevels(*dto.levels, dto.sagaLoop) : PlayerZqLevels()),
      levelStats(dto.levelStats),
      roomDecors(FromDto<PlayerRoomDecors>(dto.roomDecors)),
      woodenLives(FromDto<PlayerWoodenLives>(dto.woodenLives)) {}

PlayerDto Player::ToDto() const {
    PlayerDto dto = ToDtoWithoutJournal();
    dto.patchInfo = patchInfo.ToDto();
    return dto;
}

PlayerDto Player::ToDtoWithoutJournal() const {
    return {
        .userId = userId,
        .versionInit = initVer.ToString(),
        .versionCurrent = curClientVer.ToString(),
        .timeInGame = timeInGame,
        .lastVisitActionDate = lastVisitActionDate,
        .language = EnumName(lang),
        .items = items.ToDtoList(),
        .lives = lives.ToDto(),
        .sagaLoop = levels.GetSagaLoop(),
        .levels = levels.ToDtoList(),
        .levelStats = levelStats.ToDto(),
        .buildings = buildings.ToDtoList(),
        .towns = towns.ToDto(),
        .settings = settings,
        .facebook = facebook.ToDto(),
        .tracking = tracking.ToDto(),
        .tutorial = tutorial.ToDto(),
        .dailyGift = dailyGift.ToDto(),
        .returnGift = returnGift.ToDto(),
        .bundleEvents = bundleEvents.ToDto(),
        .serverCommands = serverCommands.ToDto(),
        .piggyBank = piggyBank,
        .levelOfTheDay = levelOfTheDay.ToDto(),
        .tournaments = tournaments.ToDto(),
        .social = social.ToDto(),
        .rateUs = rateUs.ToDto(),
        .giftLink = giftLink.ToDto(),
        .wheelOfFortune = wheelOfFortune.ToDto(),
        .inAppProducts = inAppProducts.ToDto(),
        .abTests = abTests.ToDto(),
        .roomDecors = roomDecors.ToDto(),
        .woodenLives = woodenLives.ToDto(),
    };
}

// Adds up how often each level was won. After the campaign's last level, won levels are offered again and no longer count as
// complete. For such a level, the `sagaLoop` of its house is the number of earlier wins.
int Player::WonLevels() const {
    int won = 0;
    for (const PlayerZqLevel& level : levels.GetAll()) {
        const PlayerBuilding* house = level.complete ? nullptr : buildings.GetByLevelNum(level.levelNum);
        won += level.complete ? level.sagaLoop + 1 : house ? house->sagaLoop : 0;
    }
    return won;
}

void Player::RaiseEventsTo(PlayerListener* playerListener) {
    items.playerListener = playerListener;
    lives.playerListener = playerListener;
}

Lang Player::ParseLang(const Platform& platform, const std::optional<std::string>& text) {
    if (!text) return GetInitialLanguage(platform);
    auto lang = TextParser::Enum<Lang>(*text);
    if (lang && !FindEnumName(*lang).empty()) return *lang;
    playerLog.warn(fmt::format("PlayerSettings lang parse error: {}", *text));
    return GetInitialLanguage(platform);
}

Lang Player::GetInitialLanguage(const Platform& platform) {
    if (platform.isVk || platform.isOk) return Lang::ru;
    return platform.isDrg ? Lang::lv : LangUtils::GetSystemLanguage();
}
