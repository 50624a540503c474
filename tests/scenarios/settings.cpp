#include "engine/Device.h"
#include "engine/WebRequest.h"
#include "foundation/GameSettings.h"
#include "social/EditProfilePopup.h"
#include "social/LanguageSelectionPopup.h"
#include "social/SettingsInfoPopup.h"
#include "social/SettingsPopup.h"
#include "tests/helpers/Way.h"
#include "ui/nls/NLS.h"

// A new player reads what she agrees to, chooses a name and a face, and tries every switch in the settings. Without a game server, none
// of this may send a request.

namespace {

struct NoWeb : Web {
    NoWeb() : before(Replace(this)) {}
    ~NoWeb() override { Replace(before); }
    Task<WebReply> Send(WebRequest) override {
        ++requests;
        co_return WebReply{WebResult::connectionError, 0, "There is no web here", ""};
    }
    int requests = 0;
    Web* before;
};

struct Newcomer : ScriptedPlayer {
    explicit Newcomer(const ScriptedPlayer& player) : ScriptedPlayer(player) {}
    int pages = 0, languages = 0;

    void Read(const Btn& link, const std::string& page) {
        Tap(link);
        if (!Device::OpenedAddress().contains("legal/" + page + "." + EnumName(NLS::CurrentLang())))
            throw Error("The button for the " + page + " page opens " + Device::OpenedAddress());
        ++pages;
    }
    SettingsPopup& OpenSettings() {
        Rest();
        Tap(*World::FindFirst<TownMain>()->settingsBtn);
        return Wait<SettingsPopup>();
    }
    void ReadConsent();
    void TakeNameAndFace(SettingsPopup& settings);
    void TryLanguages(SettingsPopup& settings);
    void ReadAbout(SettingsPopup& settings);
    void LookAgain();
};

void Newcomer::ReadConsent() {
    auto& consent = Wait<AppStartGDPRScreen>();
    Show("consent");
    Read(*consent.termsOfUseBtn, "terms");
    Read(*consent.privacyPolicyBtn, "privacy");
    Tap(*consent.acceptBtn);
    Tap(*Wait<AppStartScreen>().playBtn);
}

void Newcomer::TakeNameAndFace(SettingsPopup& settings) {
    Tap(*settings.editProfileBtn);
    auto& profile = Wait<EditProfilePopup>();
    Tap(*profile.okBtn); // tries to continue without a name
    Frames(0.4f);
    Show("nameless");
    Tap(*profile.avatarContainer->object->Find("18")->transform);
    Tap(*profile.input);
    Type("Anna Luīze");
    Frames(0.3f);
    Show("profile");
    Press("Return");
    WaitUntilGone<EditProfilePopup>();
    Frames(0.5f);
}

void Newcomer::TryLanguages(SettingsPopup& settings) {
    for (Lang lang : {Lang::en, Lang::ru, Lang::de, Lang::fr, Lang::es, Lang::lv, Lang::it}) {
        Tap(*settings.languageBtn);
        Wait<LanguageSelectionPopup>();
        if (languages == 0) Show("languages");
        Tap("LanguageSelectionPopup/" + EnumName(lang));
        WaitUntilGone<LanguageSelectionPopup>();
        Frames(0.5f);
        Show("settings-" + EnumName(lang));
        languages += NLS::CurrentLang() == lang;
    }
}

void Newcomer::ReadAbout(SettingsPopup& settings) {
    Tap(*settings.copyBtn);
    if (!Device::CopiedText().contains(game->playerProxy.Get().userId)) throw Error("The player's id isn't copied");
    Frames(0.3f);
    Show("copied");
    Tap(*settings.infoBtn);
    auto& about = Wait<SettingsInfoPopup>();
    Show("about");
    Read(*about.termsOfUseBtn, "terms");
    Read(*about.privacyPolicyBtn, "privacy");
    Tap(*about.closeBtn);
    WaitUntilGone<SettingsInfoPopup>();
}

void Newcomer::LookAgain() {
    StartAgain(24);
    ToMap();
    auto& settings = OpenSettings();
    Show("next-day");
    const bool isQuiet = std::ranges::all_of(settings.switches, [](auto& one) { return one->off->object->IsActive(); });
    const std::string found = fmt::format("{}, {}, {}, {}", settings.nickTxt->Text(), settings.avatarImage->sprite->name,
                                          settings.languageTxt->Text(), isQuiet ? "quiet" : "loud");
    if (found != "Anna Luīze, avatar-18, Italiano, quiet") throw Error("On the next day, the settings are " + found);
}

std::string Play(ScriptedPlayer& player) {
    std::optional<NoWeb> web;
    if (GameSettings::Get().gameServer.empty()) web.emplace();
    Newcomer newcomer(player);
    newcomer.ReadConsent();
    newcomer.PlayOneLevel();
    auto& settings = newcomer.OpenSettings();
    newcomer.Show("settings");
    newcomer.TakeNameAndFace(settings);
    for (auto& one : settings.switches) newcomer.Tap(*one->btn);
    newcomer.TryLanguages(settings);
    newcomer.ReadAbout(settings);
    newcomer.LookAgain();
    return fmt::format("{} pages opened, {} languages, {} requests", newcomer.pages, newcomer.languages, web ? web->requests : 0);
}

}

static const Way settings({.ends = "4 pages opened, 7 languages, 0 requests", .play = Play});
