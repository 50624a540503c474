#include "events/WoodenLives.h"
#include "commands/core/CommandsModule.h"
#include "commands/families/Adm.h"
#include "commands/families/Settings.h"
#include "commands/families/TownCommands.h"
#include "engine/files/Preferences.h"
#include "engine/overlay/Gui.h"
#include "foundation/time/TimeFormat.h"
#include "player/state/Constants.h"
#include "ui/App.h"
#include "ui/nls/LocalizedText.h"
#include "ui/nls/TextId.h"
#include "ui/nls/TextIdFn.h"
#include "ui/services/Developers.h"
#include "ui/services/Flow.h"
#include "ui/services/Reports.h"

static const DateTime defaultEndDate = DateTime::Of(2023, 12, 13);

static std::string TimeLeft(DateTime endDate) {
    return TimeFormatUtils::GetTimerTextShort(std::max(endDate - ServerTime::GetUtcNow(), TimeSpan()));
}

// ---- the period

WoodenLives::WoodenLives(App& app) : app(app), endDate(defaultEndDate) {
    try {
        if (Preferences::Has(endDateKey)) endDate = DateTime::Parse(Preferences::GetText(endDateKey));
    } catch (const ArgumentError&) { // the stored date can't be read, so the default date stays
    }
}
void WoodenLives::SaveEndDate(DateTime date) {
    endDate = date;
    Preferences::Set(endDateKey, date.ToString());
}
bool WoodenLives::IsVisible() const { return isActive && app.player().tutorial.backToFirstTownShown; }
bool WoodenLives::CanShowPopup() const {
    return !app.player().woodenLives.welcomePopupShown && app.player().tutorial.backToFirstTownShown &&
           app.Get<AbTestModule>().CanActivateWoodenLives();
}
void WoodenLives::UpdateActiveState(DateTime now) {
    isActive = now < endDate && app.Get<AbTestModule>().CanActivateWoodenLives();
    if (app.player().woodenLives.active != isActive) app.commands->ExecuteOrFail(SetWoodenLivesActiveCommand{isActive});
}

// ---- popups and panels

CommonPopup* WoodenLives::MaybeShowStartPopup(App& app) {
    return CanShowPopup() ? &Templates::Create<WoodenLivesStartPopup>().Init(app, endDate) : nullptr;
}
CommonPopup* WoodenLives::CreateInfoScreen(App&) { return &Templates::Create<WoodenLivesInfoScreen>().Init(); }
ExtraPanel* WoodenLives::CreateExtraPanel(Transform& parent) {
    if (!IsVisible()) return nullptr;
    return &Templates::Create<WoodenLivesPanel>(Templates::Under(parent)).Init(app, app.player().ActiveTownId() == 1 ? 2 : 1, endDate);
}

WoodenLivesStartPopup& WoodenLivesStartPopup::Init(App& newApp, DateTime newEndDate) {
    app = &newApp;
    endDate = newEndDate;
    for (auto& button : {continueBtn, closeBtn}) button->onClick.Add(this, [this] { HideAndClose(); });
    UpdateTimer();
    InvokeRepeating(0.5f, 0.5f, [this] { UpdateTimer(); });
    Initialized();
    return *this;
}
void WoodenLivesStartPopup::UpdateTimer() { timerTxt->SetText(TimeLeft(endDate)); }
void WoodenLivesStartPopup::BeforeFirstShow() {
    app->commands->ExecuteOrFail(SetWoodenLivesPopupShownCommand());
    app->Get<StatsModule>().OnWoodenLivesPopupShown();
}

WoodenLivesInfoScreen& WoodenLivesInfoScreen::Init() {
    for (auto& button : {selfBtn, blackVeil}) button->onClick.Add(this, [this] { HideAndClose(); });
    Initialized();
    return *this;
}

WoodenLivesPanel& WoodenLivesPanel::Init(App& newApp, int newTownId, DateTime newEndDate) {
    app = &newApp;
    townId = newTownId;
    endDate = newEndDate;
    heartIcon->sprite = ResourcesHelper::LoadSprite(TextureIdFn::GetLivesSprite(townId, true));
    return *this;
}
void WoodenLivesPanel::PostInit() {
    goBtn->onClick.Add(this, [this] { Go(); });
    UpdateState();
    InvokeRepeating(0.5f, 0.5f, [this] { UpdateState(); });
}
void WoodenLivesPanel::UpdateState() {
    const auto lives = app->player().lives.Context(townId, true, ServerTime::GetTimeUnixSeconds());
    const bool isUnlimited = lives.IsUnlimitedLives(), isFull = !isUnlimited && lives.IsMaxLivesOrUnlimited();
    infinityIcon->SetActive(isUnlimited);
    livesCountTxt->object->SetActive(!isUnlimited);
    livesCountTxt->SetText(std::to_string(lives.GetCurrentLivesNoInf()));
    auto shortTime = [](int64_t seconds) { return TimeFormatUtils::SecondsDurationToTimerTextShort(seconds); };
    timerForNextLiveTxt->SetText(isUnlimited ? TimeFormatUtils::WithClock(shortTime(lives.GetSecondsOfRemainUnlimited()))
                                 : isFull    ? TextId::live_panel_full.GetText()
                                             : TextId::WoodenLivesPane_nextIn.GetText(shortTime(lives.GetSecondsLeftToNextLife())));
    const TextId1& text = isUnlimited           ? TextId::WoodenLivesPane_infiniteLives
                          : isFull              ? TextId::WoodenLivesPane_maxLives
                          : lives.IsZeroLives() ? TextId::WoodenLivesPane_noLives
                                                : TextId::WoodenLivesPane_commonLives;
    LocalizedText::Of(*descriptionTxt)
        .Initialize(UILocalizedTextData::WithReplaceTextId(text.Key(), "{1}", TextIdFn::LivesName(townId).Key()));
    testTimer->SetText(TimeLeft(endDate));
}
void WoodenLivesPanel::Go() { // does nothing before the player can travel between the towns
    constexpr int lastBuildingWithoutTravel = 5;
    const PlayerBuilding* last = app->player().buildings.GetMaxAvailable(app->player().ActiveTownId());
    if (!last || last->id <= lastBuildingWithoutTravel || townId == app->player().ActiveTownId()) return;
    popup->HideAndClose([app = app, townId = townId] {
        app->commands->ExecuteOrFail(SetActiveTownCommand{townId});
        app->flow->GoToTownByTrain();
    });
}

// ---- developers

void WoodenLives::GuiAdm() {
    Gui::Column column;
    Gui::Label("[WoodenLives]");
    Gui::Label(fmt::format("Active({})", isActive));
    const TimeSpan left = endDate - ServerTime::GetUtcNow();
    Gui::Label(fmt::format("EndDate: {} (Time Left: Days {}, Hours {}, Minutes {}, Seconds {})", endDate.ToString(), left.Days(),
                           left.Hours(), left.Minutes(), left.Seconds()));
    {
        Gui::Row row;
        if (endDateInput.empty()) endDateInput = endDate.ToString();
        Gui::TextField(endDateInput, {.width = 200});
        if (Gui::Button("Set Custom EndDate", {.width = 200})) {
            try {
                SaveEndDate(DateTime::Parse(endDateInput));
            } catch (const ArgumentError&) {
                EngineLog::Write(LogLevel::error, "", "Invalid date format!");
            }
        }
    }
    bool isShown = app.player().woodenLives.welcomePopupShown;
    if (Gui::Toggle(isShown, "Start Popup Shown"))
        app.commands->ExecuteOrFail(AdmAnyActionCommand{[=](Player& player) { player.woodenLives.welcomePopupShown = isShown; }});
}
