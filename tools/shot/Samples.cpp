#include "tools/shot/Samples.h"
#include "app/Features.h"
#include "app/Game.h"
#include "app/ShellPopups.h"
#include "app/StartScreens.h"
#include "commands/JumpPoints.h"
#include "engine/files/Resources.h"
#include "engine/scene/World.h"
#include "ui/App.h"
#include "ui/effects/Highlights.h"
#include "ui/effects/TutorialFXShading.h"
#include "ui/nls/LocalizedText.h"
#include "ui/nls/TextId.h"
#include "ui/rewards/PrizeBoxes.h"
#include "ui/rewards/RewardScreens.h"
#include "ui/screens/CurtainUI.h"
#include "ui/screens/TextMessagePopup.h"
#include "ui/tooltips/BaseTooltip.h"
#include "ui/tooltips/FlexibleTooltip.h"
#include "ui/widgets/Panes.h"

// Sets a text that normally comes from the template in which this fragment is used.
static Sample Text(std::string path, std::string text) {
    return [path, text](SceneObject& copy) { copy.Find(path)->Need<Label>().SetText(text); };
}

// Like Text(), but with the key of a text, which is shown in the picture's language.
static Sample Key(std::string path, const TextId0& id) {
    return [path, &id](SceneObject& copy) { LocalizedText::Of(copy.Find(path)->Need<Label>()).Initialize(id); };
}

// A game that isn't running, with a player who has some coins.
static std::unique_ptr<Game> game;
static std::string jumpPoint;
static App& TheApp() {
    if (game) return game->app;
    game = std::make_unique<Game>();
    auto player = std::make_unique<Player>(game->platform, "sample");
    player->items.SetAmount(ItemId::coin, 1250);
    player->items.SetAmount(ItemId::decorCoupon, 12);
    game->playerProxy.SetPlayer(std::move(player));
    game->changes.BeginJournal();
    if (!jumpPoint.empty()) JumpPoints::Run(game->context, game->commands, game->changes, jumpPoint);
    return game->app;
}
void JumpTo(std::string_view name) { jumpPoint = JumpPoints::Find(name).name; }
void EndSample() { game.reset(); }

// In the game, the start screen is shown over the loading screen. So this puts a loading screen behind it.
static void PutFirstPictureBelow(SceneObject&) { Resources::LoadTemplate("AppLoadingScreen")->Copy().Find("loadingTxt")->SetActive(false); }
static void FillCoinsPane(SceneObject& copy) { copy.Need<CoinsPane>().Init(TheApp(), true); }
static void FillLivesPane(SceneObject& copy) { copy.Need<LivesPane>().Init(TheApp()); }
static void FillCouponPane(SceneObject& copy) { copy.Need<DecorCouponPane>().Init(TheApp()); }
static void FillRoomBar(SceneObject& copy) { copy.Need<DecorProgressBar>().UpdateProgress(7, 0, 12, false); }
static void FillCurtain(SceneObject& copy) { copy.Need<CurtainUI>().Initialize(1); }
static void FillRewardsTooltip(SceneObject& copy) {
    auto& tooltip = copy.Need<SimpleFlexibleRewardsTooltip>();
    tooltip.Init(
        TheApp(),
        {ItemReward::Coins(50), LifeReward(1), UnlimitedLivesReward(1800), ItemReward(ItemId::bomb, 3), ItemReward(ItemId::rocket, 1)},
        TextId::Competition_firstPlace.GetText(), 150);
    tooltip.SetLayout(SimpleFlexibleRewardsTooltip::Constraint::FixedColumnCount, 3);
    // The arrow points at the object that opened the tooltip, and there is none here.
    tooltip.arrow->object->SetActive(false);
}
static void FillTextTooltip(SceneObject& copy) {
    auto& tooltip = copy.Need<SimpleFlexibleTextTooltip>();
    tooltip.Init(TextId::editProfilePopup_tooltip.GetText(), 150);
    tooltip.arrow->object->SetActive(false);
}
static JsonValue News() {
    return JsonValue::Object({
        {"en", "The harbour has a new pier, and the sheep have learnt to swim."},
        {"de", "Der Hafen hat einen neuen Steg, und die Schafe können jetzt schwimmen."},
        {"ru", "В гавани новый причал, а овцы научились плавать."},
    });
}
static void FillUpdate(SceneObject& copy) { copy.Need<AppUpdatePopup>().Init({.localizedText = News()}); }
static void FillUpdateReward(SceneObject& copy) {
    AppUpdateRewardPopup::SetAfterUpdate({.localizedText = News(), .rewards = {{.simple = SimpleRewardDto{"coin", 300}}}});
    copy.Need<AppUpdateRewardPopup>().Init(TheApp());
}
static void FillRateUs(SceneObject& copy) { copy.Need<AppRateUsPopup>().Init(TheApp()); }
static void FillReturn(SceneObject& copy) { copy.Need<PlayerReturnPopup>().Init(TheApp(), false); }
static void FillMessage(SceneObject& copy) {
    copy.Need<CommonMessagePopup>().Init(TextId::connection_error_text.GetText(), CommonMessagePopup::Button{}, true);
}
static void FillTextMessage(SceneObject& copy) {
    copy.Need<TextMessagePopup>().Init("Has the film been watched to its end?", TextMessagePopup::Yes | TextMessagePopup::No, {});
}
static const std::vector<Reward>& Prizes() {
    static const std::vector<Reward> prizes{ItemReward::Coins(500), ItemReward(ItemId::bomb, 2), ItemReward(ItemId::rocket, 1),
                                            LifeReward(1),          UnlimitedLivesReward(1800),  ItemReward(ItemId::rainbow, 1)};
    return prizes;
}
static void FillRewardsScreen(SceneObject& copy) {
    copy.Need<SimpleRewardsScreen>().Init(TheApp(), {Prizes().begin(), Prizes().begin() + 5}, {});
}
static void FillRewardItem(SceneObject& copy) { copy.Need<SimpleRewardItem>().Init(TheApp(), UnlimitedLivesReward(1800)); }
static void FillEventStart(SceneObject& copy) {
    copy.Need<EventStartRewardScreen>().Init(TheApp(), Prizes(), {}, TextId::HourCompetition_rainingHearts_started);
}
static void FillPrizeBox(SceneObject& copy) {
    copy.Need<BlueBoxRewardsScreen>().Init(TheApp(), {Prizes().begin(), Prizes().begin() + 3}, {}, {});
}
static void FillChest(SceneObject& copy) {
    auto& chest = copy.Need<ChestRewardsPopup>();
    chest.Init({Prize::FromItemMeta(ItemIdTools::Meta(ItemId::coin), 300), Prize::FromItemMeta(ItemIdTools::Meta(ItemId::hammer), 1)});
    chest.Invoke(0.5f, [&chest] { chest.openBtn->Press(); });
}
static void FillShading(SceneObject& copy) {
    SceneObject& thing = Resources::LoadTemplate("BoosterSlot")->Copy(copy.transform->Parent());
    copy.transform->SetAsLastSibling();
    copy.Need<TutorialFXShading>().ShowHighlight({.highlighted = *thing.transform, .tutorialPointerSide = TutorialFXPointers::Side::left});
}
static void FillHighlights(SceneObject& copy) {
    auto& shade = copy.Need<SimpleHighlightsOverlay>();
    for (int i = 1; i <= 2; ++i) {
        SceneObject& thing = Resources::LoadTemplate(i == 1 ? "BoosterSlot" : "Button")->Copy(World::Find("Stage")->transform);
        thing.GetRectTransform().SetAnchoredPosition({static_cast<float>(i * 500 - 750), 0});
        thing.Add<HighlightElementId>().elementId = i;
        shade.AddElement(i, i == 1);
    }
}
static void FillNotice(SceneObject& copy) { copy.Need<TextTooltip>().Init(Vec3{}, TextId::GemScreen_tooltip.GetText(), false, true); }

Sample FindSample(std::string_view templatePath) {
    if (const size_t plus = templatePath.find('+'); plus != 0 && plus != templatePath.npos) { // such as "WinScreen+events"
        const Sample begin = FindSample(templatePath.substr(plus)), fill = FindSample(templatePath.substr(0, plus));
        if (!begin) throw ArgumentError(fmt::format("No sample is called \"{}\"", templatePath.substr(plus)));
        return [=](SceneObject& copy) {
            begin(copy);
            if (fill) fill(copy);
        };
    }
    static const std::map<std::string_view, Sample> samples = {
        {"AppRateUsPopup", FillRateUs},
        {"AppStartScreen", PutFirstPictureBelow},
        {"AppUpdatePopup", FillUpdate},
        {"AppUpdateRewardPopup", FillUpdateReward},
        {"BlueBoxRewardsScreen", FillPrizeBox},
        {"BoosterSlot", Text("badge/count", "3")},
        {"Button", Key("text", TextId::universal_playBtn)},
        {"ButtonQuiet", Key("text", TextId::universal_exitBtn)},
        {"ChestRewardsPopup", FillChest},
        {"CoinsPane", FillCoinsPane},
        {"CommonMessagePopup", FillMessage},
        {"ComixPane", Key("textPane/text", TextId::tutor_highlight_house_0)},
        {"DecorCouponPane", FillCouponPane},
        {"DecorProgressBar", FillRoomBar},
        {"EventStartRewardScreen", FillEventStart},
        {"Goal", Text("count", "18")},
        {"Heading", Key("text", TextId::popup_brief_booster_title)},
        {"LivesPane", FillLivesPane},
        {"MessagePopup", Key("root/ribbon/title", TextId::connection_error_title)},
        {"PlayerReturnPopup", FillReturn},
        {"PopupFrame", Key("root/ribbon/title", TextId::bank_title)},
        {"Prefabs/UI/PREF_UI_CurtainUI", FillCurtain},
        {"Prizes", Key("text", TextId::popup_brief_canGet)},
        {"RewardSlot", Text("count", "50")},
        {"SimpleFlexibleTextRewardTooltip", FillRewardsTooltip},
        {"SimpleFlexibleTextTooltip", FillTextTooltip},
        {"SimpleHighlightsOverlay", FillHighlights},
        {"SimpleRewardItem", FillRewardItem},
        {"SimpleRewardItemSmaller", FillRewardItem},
        {"SimpleRewardsScreen", FillRewardsScreen},
        {"SpeechBubble", Key("text", TextId::comix_house05_stage2_step0)},
        {"Tab", Key("label", TextId::competition_leaderboard_group_header)},
        {"TextMessagePopup", FillTextMessage},
        {"TextTooltip", FillNotice},
        {"TutorialFXShading", FillShading},
    };
    if (auto found = samples.find(templatePath); found != samples.end()) return found->second;
    if (auto* fill = Features::FindSample(std::string(templatePath))) return [fill](SceneObject& copy) { (*fill)(copy, TheApp()); };
    return {};
}
