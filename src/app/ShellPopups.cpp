#include "app/ShellPopups.h"
#include "commands/core/CommandsModule.h"
#include "commands/core/CommandsOldModule.h"
#include "commands/families/Bonuses.h"
#include "commands/families/Settings.h"
#include "engine/Device.h"
#include "engine/WebRequest.h"
#include "foundation/GameSettings.h"
#include "foundation/Log.h"
#include "player/gamedata/GiftLinks.h"
#include "player/state/Player.h"
#include "ui/nls/LocalizedText.h"
#include "ui/nls/TextId.h"
#include "ui/rewards/PrizeBoxes.h"
#include "ui/services/Reports.h"
#include "ui/services/Sdks.h"

static const Log logger = Log::create("ShellPopups");

// Returns false if the game has no page in a store or the page can't be opened.
static bool OpenMarketPage() {
    const std::string& page = GameSettings::Get().storePageUrl;
    return !page.empty() && Device::OpenAddress(page);
}

// ---- messages from the game server

// Hides the image until the download has ended. Then shows the downloaded picture, or the template's own picture if the download
// failed.
static Task<> ShowPicture(Ref<Image> image, std::string url) {
    image->object->SetActive(false);
    WebReply reply{.result = WebResult::connectionError, .error = "not an https address"};
    if (IsSafeAddress(url)) reply = co_await Web::Instance().Send({.url = url, .maxBytes = 2'000'000});
    const Pixels picture = reply.result == WebResult::success ? DecodePicture(reply.body) : Pixels();
    if (!picture.IsEmpty()) image->sprite = Sprite::FromPixels(picture);
    else logger.warn("Unable to load image: " + (reply.error.empty() ? "it isn't a picture" : reply.error));
    image->object->SetActive(true);
}

AppUpdatePopup& AppUpdatePopup::Init(const InitUpdatePopupDto& update) {
    text->SetText(NLS::GetTextFromHashtable(update.localizedText).value_or(""));
    if (update.imageUrl) Start(ShowPicture(image, *update.imageUrl));
    closeBtn->object->SetActive(!update.blockApp);
    updateBtn->onClick.Add(this, [this] {
        if (OpenMarketPage()) return;
        logger.error("Unsupported platform to open update page");
        HideAndClose();
    });
    if (!update.blockApp)
        for (Btn* button : {closeBtn.get(), blackVeil.get()}) button->onClick.Add(this, [this] { HideAndClose(); });
    Initialized();
    return *this;
}

AppUpdateRewardPopup& AppUpdateRewardPopup::Init(App& newApp) {
    if (!afterUpdate) throw NullReferenceError("afterUpdateDto is null");
    text->SetText(NLS::GetTextFromHashtable(afterUpdate->localizedText).value_or(""));
    text->transform->Parent()->object->SetActive(!text->Text().empty());
    if (afterUpdate->imageUrl) Start(ShowPicture(image, *afterUpdate->imageUrl));
    SimpleRewardsScreen::Init(newApp, UnresolvedRewardList::FromDto(afterUpdate->rewards).Resolve(), {});
    For(TextId::update_reward_popup_title);
    return *this;
}
void AppUpdateRewardPopup::Credit() {
    app->commandsOld->Execute(AfterUpdateRewardCommand{rewards});
    afterUpdate.reset();
}

// ---- the rating

bool AppRateUsPopup::IsCanShow(const Player& player) {
    const PlayerRateUs& state = player.rateUs;
    if (state.rated || state.delayedTimes == PlayerRateUs::neverAskAgain) return false;
    return player.CampaignProgress() >= (state.prevLevel == 0 ? minLevelToShow : state.prevLevel + minLevelDeltaToShow);
}
AppRateUsPopup& AppRateUsPopup::Init(App& newApp) {
    app = &newApp;
    HideCloseButton();
    rateBtn->onClick.Add(this, [this] { Answer(true); });
    for (Btn* button : {laterBtn.get(), blackVeil.get()}) button->onClick.Add(this, [this] { Answer(false); });
    Initialized();
    return *this;
}
void AppRateUsPopup::BeforeFirstShow() {
    CommonPopup::BeforeFirstShow();
    app->Get<StatsModule>().OnRateUsShow();
}
void AppRateUsPopup::Answer(bool rates) {
    app->commands->CheckAndExecute(RateUsCommand{rates});
    if (rates) app->Get<StatsModule>().OnRateUsRate();
    HideAndClose();
    if (rates && !OpenMarketPage()) logger.error("Unsupported platform to open rateus page");
}

// ---- welcome back

std::vector<Reward> PlayerReturnPopup::RewardsFor(bool hasNoLives, bool isPayer) {
    return {ItemReward::Coins(isPayer ? 3000 : 7000), UnlimitedLivesReward(hasNoLives && !isPayer ? 14400 : 7200)};
}
PlayerReturnPopup& PlayerReturnPopup::Init(App& newApp, bool isPayer) {
    SimpleRewardsScreen::Init(newApp, RewardsFor(newApp.platform.noLives, isPayer), {}).For(TextId::popup_return_player_reward_title);
    return *this;
}
void PlayerReturnPopup::Credit() { app->commands->CheckAndExecute(AppPlayerReturnRewardCommand{rewards}); }

// ---- messages

MessagePopup& MessagePopup::ShowNow(const std::string& titleId, const std::string& textId, const std::string& buttonId,
                                    std::function<void()> onButton) {
    auto& popup = Templates::Create<MessagePopup>();
    popup.object->KeepAcrossScenes();
    popup.object->Need<Canvas>().sortingOrder = CanvasSortOrder::shellMessage;
    LocalizedText::Of(*popup.title).Initialize(titleId);
    LocalizedText::Of(*popup.text).Initialize(textId);
    LocalizedText::Of(*popup.buttonTxt).Initialize(buttonId);
    popup.HideCloseButton();
    popup.button->onClick.Add(&popup, [&popup, onButton = std::move(onButton)] { popup.HideAndClose(onButton); });
    popup.Initialized();
    popup.StartTask();
    return popup;
}

WhichProgressPopup& WhichProgressPopup::Init(const Player& devices, const Player& servers, std::function<void(bool isDevices)> onChosen) {
    HideCloseButton();
    for (size_t i : {0, 1}) {
        const Player& player = i == 0 ? devices : servers;
        levels[i]->SetText(TextId::start_match3_level_number.GetText(player.WonLevels() + 1));
        coins[i]->SetText(std::to_string(player.items.GetCoins()));
        playBtns[i]->isCostly = true;
        playBtns[i]->onClick.Add(this, [this, i, onChosen] { HideAndClose([onChosen, i] { onChosen(i == 0); }); });
    }
    Initialized();
    return *this;
}

CommonMessagePopup& CommonMessagePopup::Init(const std::string& mainText, std::optional<Button> button, bool veilCloses) {
    LocalizedText::Of(*text).InitializeConstant(mainText);
    HideCloseButton();
    HideTitle();
    mainBtn->object->SetActive(button.has_value());
    if (button) {
        if (!button->text.empty()) LocalizedText::Of(*buttonTxt).InitializeConstant(button->text);
        mainBtn->onClick.Add(this, [this, onClick = button->onClick] {
            if (onClick) onClick();
            HideAndClose();
        });
    }
    if (veilCloses) blackVeil->onClick.Add(this, [this] { HideAndClose(); });
    Initialized();
    return *this;
}

// ---- in town

UITaskRef ShellPopups::GiftLink(App& app) {
    const auto* gift = GiftLinks::Check(app.platform, app.player());
    return gift ? &ChestRewardsPopup::ForGiftLink(app, *gift) : VkGift(app);
}
// Asks the social network only once whether there is a gift. If the answer arrives late, the gift opens as soon as the town has
// time for it.
UITaskRef ShellPopups::VkGift(App& app) {
    if (!app.platform.isVk) return nullptr;
    if (!hasVkGift) {
        hasVkGift = std::make_shared<bool>(false);
        app.Get<VkSdk>().AskForGift([&app, asked = std::weak_ptr(hasVkGift)](bool isThere) mutable {
            const auto hasGift = std::exchange(asked, {}).lock();
            if (!hasGift || !isThere) return; // the game is closed, this is a repeated answer, or there is no gift
            *hasGift = true;
            app.Get<TownScreen>().RecheckTasks();
        });
    }
    if (!std::exchange(*hasVkGift, false)) return nullptr;
    auto& chest = ChestRewardsPopup::ForGiftLink(app, GiftLinks::VkGift());
    chest.onOpenChest.Add([&app] { app.Get<VkSdk>().UseGift(); });
    return chest;
}
UITaskRef ShellPopups::UpdateReward(App& app) {
    return AppUpdateRewardPopup::NeedToShowRewardWindow() ? &Templates::Create<AppUpdateRewardPopup>().Init(app) : nullptr;
}
UITaskRef ShellPopups::RateUs(App& app) {
    const bool hasStore = !GameSettings::Get().storePageUrl.empty();
    return hasStore && AppRateUsPopup::IsCanShow(app.player()) ? &Templates::Create<AppRateUsPopup>().Init(app) : nullptr;
}
UITaskRef ShellPopups::PlayerReturn(App& app) {
    return app.player().returnGift.needReward ? &Templates::Create<PlayerReturnPopup>().Init(app, app.player().tracking.IsPayer())
                                              : nullptr;
}
