#include "tools/shot/Samples.h"
#include "app/DemoPopup.h"
#include "ui/App.h"
#include "ui/nls/LocalizedText.h"
#include "ui/screens/CurtainUI.h"
#include "ui/tooltips/BaseTooltip.h"
#include "ui/tooltips/FlexibleTooltip.h"
#include "ui/widgets/Panes.h"

static void FillDemoPopup(SceneObject& copy) { copy.Need<DemoPopup>().Init(12); }

// Fragments get their texts from whoever uses them.
static Sample Text(std::string path, std::string text) {
    return [path, text](SceneObject& copy) { copy.Find(path)->Need<Label>().SetText(text); };
}

// The same from a key, in the language of the picture.
static Sample Key(std::string path, const TextId0& id) {
    return [path, &id](SceneObject& copy) { LocalizedText::Of(copy.Find(path)->Need<Label>()).Initialize(id); };
}

// A player with some coins, for the counters.
struct SampleApp : Notices {
    PlatformImpl platform = PlatformImpl::DefaultInit();
    PlayerProxy proxy{*this};
    FlyHub flyHub;
    LiveEventsInfo liveEvents;
    App app{proxy, platform, flyHub, liveEvents};
    SampleApp() {
        auto player = std::make_unique<Player>(platform, "sample");
        player->items.SetAmount(ItemId::coin, 1250);
        player->items.SetAmount(ItemId::decorCoupon, 12);
        proxy.SetPlayer(std::move(player));
    }
    void OnEvent(const UIEvent&) override {}
    void OnSaveTrouble(SaveTrouble, const std::string&) override {}
};
static App& TheApp() {
    static SampleApp sample;
    return sample.app;
}

static void FillCoinsPane(SceneObject& copy) { copy.Need<CoinsPane>().Init(TheApp(), true); }
static void FillLivesPane(SceneObject& copy) { copy.Need<LivesPane>().Init(TheApp()); }
static void FillCouponPane(SceneObject& copy) { copy.Need<DecorCouponPane>().Init(TheApp()); }
static void FillRoomBar(SceneObject& copy) { copy.Need<DecorProgressBar>().UpdateProgress(7, 0, 12, false); }
static void FillCurtain(SceneObject& copy) { copy.Need<CurtainUI>().Initialize(1); }
static void FillRewardsTooltip(SceneObject& copy) {
    auto& tooltip = copy.Need<SimpleFlexibleRewardsTooltip>();
    tooltip.Init(TheApp(), {ItemReward::Coins(50), LifeReward(1), UnlimitedLivesReward(1800), ItemReward(ItemId::bomb, 3), ItemReward(ItemId::rocket, 1)},
                 TextId::Competition_firstPlace.GetText(), 150);
    tooltip.SetLayout(SimpleFlexibleRewardsTooltip::Constraint::FixedColumnCount, 3);
    tooltip.arrow->object->SetActive(false);            // it belongs to a source
}
static void FillTextTooltip(SceneObject& copy) {
    auto& tooltip = copy.Need<SimpleFlexibleTextTooltip>();
    tooltip.Init(TextId::editProfilePopup_tooltip.GetText(), 150);
    tooltip.arrow->object->SetActive(false);
}
static void FillNotice(SceneObject& copy) { copy.Need<TextTooltip>().Init(Vec3{}, TextId::GemScreen_tooltip.GetText(), false, true); }

Sample FindSample(std::string_view templatePath) {
    static const std::map<std::string_view, Sample> samples = {
        {"BoosterSlot", Text("badge/count", "3")},
        {"Button", Key("text", TextId::universal_playBtn)},
        {"ButtonQuiet", Key("text", TextId::universal_exitBtn)},
        {"CoinsPane", FillCoinsPane},
        {"ComixPane", Key("textPane/text", TextId::tutor_highlight_house_0)},
        {"DecorCouponPane", FillCouponPane},
        {"DecorProgressBar", FillRoomBar},
        {"DemoPopup", FillDemoPopup},
        {"Goal", Text("count", "18")},
        {"Heading", Key("text", TextId::popup_brief_booster_title)},
        {"LivesPane", FillLivesPane},
        {"PopupFrame", Key("root/ribbon/title", TextId::bank_title)},
        {"Prefabs/UI/PREF_UI_CurtainUI", FillCurtain},
        {"Prizes", Key("text", TextId::popup_brief_canGet)},
        {"RewardSlot", Text("count", "50")},
        {"SimpleFlexibleTextRewardTooltip", FillRewardsTooltip},
        {"SimpleFlexibleTextTooltip", FillTextTooltip},
        {"SpeechBubble", Key("text", TextId::comix_house05_stage2_step0)},
        {"Tab", Key("label", TextId::competition_leaderboard_group_header)},
        {"TextTooltip", FillNotice},
    };
    auto found = samples.find(templatePath);
    return found == samples.end() ? Sample() : found->second;
}
