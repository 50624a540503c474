#include "engine/scene/ComponentFields.h"
#include "foundation/EvtType.h"
#include "tests/ui/UiWorld.h"
#include "ui/nls/LocalizedText.h"
#include "ui/nls/TextIdFn.h"

namespace {

struct Texts : UiWorld {
    ContentFolder content;
    explicit Texts(const std::string& table) { content.Write("texts/texts.csv", table), NLS::Forget(); }
    ~Texts() { NLS::Forget(); }
};

}

TEST_CASE("The table of texts is read by its columns, and faulty rows are logged") {
    Texts t(
        "de,key,en\n"
        "Hallo,a.b,Hello\n"
        ",only.english,Town\n"
        "\"Ja, \"\"sehr\"\"\nviel\",quoted,x\n"
        "eins|zwei\\ndrei,lines,x\n"
        "alt,twice,x\nneu,twice,x\n"
        "x,,y\n"
        ",none,\n"
        "kurz\n");
    NLS::SetLang(Lang::de);
    CHECK(NLS::GetText("a.b") == "Hallo");
    CHECK(NLS::GetText("only.english") == "Town");
    CHECK(NLS::GetText("quoted") == "Ja, \"sehr\"\nviel");
    CHECK(NLS::GetText("lines") == "eins\nzwei\ndrei");
    CHECK(NLS::GetText("twice") == "neu");
    CHECK(t.TakeErrors() ==
          Lines{"texts: Empty textId for line 8", "texts: No nls for : none", "texts: Error on line 10: it has only 1 cells"});
    CHECK(NLS::GetText("none") == "undefined");
    CHECK(t.TakeErrors() == Lines{"NLS: No localization for key: none"});

    CHECK_THROWS_WITH(NLS::SetLang(Lang::fr), "No column \"fr\" in nls file texts");
    CHECK(NLS::CurrentLang() == Lang::de); // the language stays as it was
    CHECK(NLS::GetText("a.b") == "Hallo");
    CHECK(NLS::Culture().decimalSign == ',');
}

TEST_CASE("A table that was loaded for the first label isn't read again") {
    Texts t("key,en,ru,de,fr,es,lv,it\na.b,Hello,,,,,,\n,x,,,,,,\n");
    CHECK(NLS::GetText("a.b") == "Hello");
    int told = 0;
    const ListenerId id = NLS::onLocaleChanged.Add([&] { ++told; });
    NLS::SetLang(NLS::CurrentLang());
    NLS::onLocaleChanged.Remove(id);
    CHECK(told == 1);
    CHECK(t.TakeErrors() == Lines{"texts: Empty textId for line 3"});
}

TEST_CASE("Arguments are inserted into texts one after the other") {
    Texts t("key,en,de\nboth$2,{1} of {2} of {1}{3},\nhalf$1,{1} m,\n");
    NLS::SetLang(Lang::en);
    CHECK(TextId2("both$2").GetText("{2}", 7) == "7 of 7 of 7{3}");
    CHECK(TextId1("half$1").GetText(2.5) == "2.5 m");
    NLS::SetLang(Lang::de);
    CHECK(TextId1("half$1").GetText(2.5) == "2,5 m");
    CHECK(TextId1("half$1").GetText(12345) == "12345 m");
}

TEST_CASE("Some text keys depend on what the text is about") {
    CHECK(TextId::start_match3_level_number.Key() == "start.match3.level.number$1");
    CHECK(TextIdFn::StartMatch3LevelNumber(LevelHardnessType::TUTOR).Key() == "start.match3.level.number$1");
    CHECK(TextIdFn::ComixHouse(7, 2, 3, ComixSpeaker::Emily).Key() == "comix.house07.stage2.step3.emily");
    CHECK(TextIdFn::ComixHouse(12, 0, 1).Key() == "comix.house12.stage0.step1");
    CHECK(TextIdFn::CompetitionTargetHint(TournamentTarget::redGem).Key() == "competition.target.redGem.Hint");
    CHECK_THROWS_AS(TextIdFn::Place(0), OutOfRangeError);
    CHECK_THROWS_AS(TextIdFn::LivesName(3), OutOfRangeError);
}

TEST_CASE("Labels are in the player's language and change with it") {
    Texts t("key,en,de\nbank.title,Bank,Sparschwein\nlevel$1,Level {1}|Hard,Stufe {1}|Schwer\n");
    t.content.Write("templates/Screen.json", R"({"size": [500, 500], "children": [
        {"name": "title", "label": "bank.title"}, {"name": "count", "label": "0"}, {"name": "name", "label": "bank.title"},
        {"name": "hidden", "label": "bank.title", "active": false}, {"name": "hiddenName", "label": "bank.title", "active": false},
        {"name": "ribbon", "label": "x", "LocalizedText": {"line": 0}}, {"name": "plate", "label": "x", "LocalizedText": {"line": 1}}]})");
    NLS::SetLang(Lang::en);
    SceneObject& screen = Templates::Load("Screen").Copy();
    auto label = [&](const char* name) -> Label& { return screen.Find(name)->Need<Label>(); };
    const auto level = UILocalizedTextData::WithReplaceConst("level$1", "{1}", "12");
    LocalizedText::Of(label("ribbon")).Initialize(level);
    LocalizedText::Of(label("plate")).Initialize(level);
    for (const char* name : {"name", "hiddenName"}) label(name).SetText("Mila"); // set by code, so they are the same in any language
    CHECK(label("title").Text() == "Bank");
    CHECK(label("count").Text() == "0");
    CHECK(label("ribbon").Text() == "Level 12");

    NLS::SetLang(Lang::de);
    CHECK(label("title").Text() == "Sparschwein");
    CHECK(label("name").Text() == "Mila");
    CHECK(label("ribbon").Text() == "Stufe 12");
    CHECK(label("plate").Text() == "Schwer");
    screen.Find("hidden")->SetActive(true);
    CHECK(label("hidden").Text() == "Sparschwein");
    screen.Find("hiddenName")->SetActive(true);
    CHECK(label("hiddenName").Text() == "Mila");
    CHECK(screen.Find("title")->Copy().Need<Label>().Text() == "Sparschwein");
    screen.SetActive(false);
    NLS::SetLang(Lang::en);
    screen.SetActive(true);
    CHECK(label("title").Text() == "Bank");
}

TEST_CASE("Texts can be composed of other texts") {
    Texts t("key,en\ngoal,Collect {1}\nfruit,{2} berries\n");
    NLS::SetLang(Lang::en);
    UILocalizedTextData data({LocalizedTextData("goal"), ConstTextData(" now")},
                             {ReplaceTextDataLocalized("{1}", "fruit"), ReplaceTextDataConst("{2}", "18")});
    CHECK(data.GetText() == "Collect 18 berries now");
    CHECK(data.ToString() == "UILocalizedTextData: LocalizedTextData: goal, ConstTextData:  now");

    auto& label = SceneObject::NewRect("offer").Add<Label>();
    auto& text = LocalizedText::Of(label);
    text.InitializeHashtable(JsonValue::Parse(R"({"en": "Sale", "de": 3})"));
    CHECK(label.Text() == "Sale");
    text.InitializeHashtable(JsonValue::Parse("{}"));
    CHECK(label.Text() == "Sale");
    CHECK(t.TakeErrors() == Lines{"No english text for: offer of root: offer"});
    text.SetTextFromData();
    CHECK(t.TakeWarnings() == Lines{"Localized text is NOT initialized on: offer of root: offer !"});
}
