#include "leveleditor/ServerPanels.h"
#include "engine/draw/Texture.h"
#include "foundation/Log.h"
#include "foundation/text/TextParser.h"

static const Log logger = Log::create<ServerOpenLevelPanel>();

// ---- login

void ServerLoginPanel::Ask(LevelServerCtl& newCtl, LevelServerCtl::Action afterLogin) {
    ctl = &newCtl;
    // Doesn't call Refill: if the panel is already open, that would delete what the designer has typed.
    actionAfterLogin = std::move(afterLogin);
}
void ServerLoginPanel::Fill() {
    auto& service = LevelServerService::Instance();
    auto field = [this](const char* name, TextInput::Kind kind, const std::string& value) {
        SceneObject& row = Row();
        Text(row, name, 130);
        auto& input = Field(row, name, 300, kind, value);
        input.onSubmit.Add(this, [this](auto&) { Start(OnLogin()); });
        return &input;
    };
    loginInput = field("Login", TextInput::Kind::text, service.Login());
    passwordInput = field("Password", TextInput::Kind::masked, service.Password());
    loginBtn = &Command(Row(), "Log in", 160, [this] { Start(OnLogin()); });
    loginBtn->object->name = "loginBtn";
    errorText = &Text(Row(200), "", 590);
    errorText->GetRectTransform().SetSizeAlong(1, 196);
    errorText->valign = Label::Upright::top;
    errorText->wrap = true; // a server may reply with a whole page
    errorText->color = {1, 0.52f, 0.45f, 1};
    errorText->object->name = "errorText";
}
Task<> ServerLoginPanel::OnLogin() {
    if (!loginBtn->Enabled()) co_return;
    const std::string login = loginInput->Value(), password = passwordInput->Value();
    errorText->SetText(login.empty() ? "Login is required" : "");
    if (login.empty()) co_return;
    loginBtn->SetEnabled(false);
    std::string refused;
    bool isLost = false;
    try {
        co_await LevelServerService::Instance().Authorize(login, password);
    } catch (const UnauthorizedException&) {
        refused = "Unauthorized: wrong login or password.";
    } catch (const NoConnectionToServerException&) {
        isLost = true;
    } catch (const CancelledError&) {
        throw;
    } catch (const std::exception& error) { // including a reply that can't be read
        refused = error.what();
    }
    if (loginBtn) loginBtn->SetEnabled(true);
    if (isLost) co_return ctl->messagePanel->ShowError("Cannot connect to the level server");
    if (errorText) errorText->SetText(refused);
    if (!refused.empty()) co_return;
    Hide();
    if (actionAfterLogin) co_await actionAfterLogin();
}

void ServerAuthInfoPanel::Fill() {
    auto& service = LevelServerService::Instance();
    Text(Row(), service.IsAuthorized() ? "Authorized as [" + service.Login() + "]" : "Unauthorized", 590);
    if (service.IsLocal()) Text(Row(), "Without a level server you save the campaign's own texts.", 590);
    if (service.IsAuthorized())
        Command(Row(), "Logout", 160, [this] {
            LevelServerService::Instance().Logout();
            Hide();
        });
}

// ---- the browser

LevelQueryReq ServerOpenLevelPanel::LastQuery() { return {.bundleEvent = bundle, .stage = stage, .draftStaffId = staff}; }
LevelsDictionary ServerOpenLevelPanel::ByNumber(const std::vector<LevelDto>& levels) {
    LevelsDictionary byNumber;
    for (auto& level : levels) {
        auto& versions = byNumber[level.levelNum];
        if (!onlyLastVersionsValue || versions.empty()) versions.push_back(level);
        else if (level.version > versions[0].version) versions[0] = level;
    }
    return byNumber;
}

void ServerOpenLevelPanel::InitAndShow(LevelServerCtl& newCtl) {
    ctl = &newCtl;
    const ProjectData& project = *ctl->projectData;
    auto hasStage = [&](const Stage& one) { return std::ranges::count(project.stages, one.name, &StageDto::name) > 0; };
    stageStaffs.clear();
    for (const Stage& one : {Stage::Default, Stage::Production})
        if (hasStage(one)) stageStaffs.push_back({one.name, one.id});
    if (hasStage(Stage::Draft))
        for (auto& person : project.staffList)
            stageStaffs.push_back({std::string(Stage::Draft.name) + ": " + person.fullname, Stage::Draft.id, person.id});
    levelGroups = {{"[all]"}};
    for (auto& group : project.bundleEvents) levelGroups.push_back({group.name, {}, {}, group.id});

    auto fill = [](Dropdown& dropdown, const std::vector<Item>& items, auto isChosen) {
        std::vector<std::string> texts;
        for (auto& item : items) texts.push_back(item.text);
        dropdown.SetOptions(std::move(texts));
        const auto chosen = std::ranges::find_if(items, isChosen);
        dropdown.Select(chosen == items.end() ? 0 : static_cast<int>(chosen - items.begin()));
    };
    // The first time, selects the designer's own drafts; later, selects the last choice again. The position of that choice can
    // have changed, because colleagues can add groups.
    const bool isFirst = !stage;
    fill(*stageStaffDropdown, stageStaffs, [&](auto& item) {
        return isFirst ? item.staff && item.staff == LevelServerService::Instance().StaffId() : item.stage == stage && item.staff == staff;
    });
    fill(*bundleEventDropdown, levelGroups, [&](auto& item) { return isFirst ? item.text == "trashbin" : item.group == bundle; });
    showAllToggle->SelectToggle(showAllValue, false);
    onlyLastVersionsToggle->SelectToggle(onlyLastVersionsValue, false);
    if (!std::exchange(isBound, true)) {
        for (auto& dropdown : {stageStaffDropdown, bundleEventDropdown})
            dropdown->onChanged.Add(this, [this](int) { Start(LoadLevels()); });
        for (auto& toggle : {showAllToggle, onlyLastVersionsToggle})
            toggle->onClickEvent.Add(this, [this](UniversalButton&) {
                showAllValue = showAllToggle->selected;
                onlyLastVersionsValue = onlyLastVersionsToggle->selected;
                Refill();
            });
        filter->onChanged.Add(this, [this](auto&) { Refill(); });
    }
    ctl->showPanelFn(*this);
    Start(LoadLevels());
}

Task<> ServerOpenLevelPanel::LoadLevels() {
    selectedLevels.reset();
    Refill();
    loadingText->object->SetActive(true);
    loadingText->SetText("Loading...");
    if (stageStaffs.empty()) co_return;
    const int number = ++queries;
    co_await ctl->WrapAction([this, number] { return Query(number); });
}
Task<> ServerOpenLevelPanel::Query(int number) {
    if (!IsShowed()) co_return InitAndShow(*ctl); // the login panel has replaced this panel, so this one is opened again
    const Item &what = stageStaffs[static_cast<size_t>(stageStaffDropdown->Selected())],
               &group = levelGroups[static_cast<size_t>(bundleEventDropdown->Selected())];
    stage = what.stage;
    staff = what.staff;
    bundle = group.group;
    std::string refused;
    LevelQueryResp answer;
    try {
        answer = co_await LevelServerService::Instance().LevelQuery(LastQuery());
    } catch (const ForbiddenException& error) {
        refused = std::string("Forbidden: ") + error.what();
    }
    if (number != queries) co_return; // a late reply to an older query
    loadingText->SetText(refused.empty() ? "No levels selected" : refused);
    if (answer.levels.empty()) co_return;
    loadingText->object->SetActive(false);
    selectedLevels = std::move(answer.levels);
    Refill();
}

void ServerOpenLevelPanel::Fill() {
    cards.clear();
    if (!selectedLevels) return;
    shown = ByNumber(*selectedLevels);
    const std::string wanted(TextParser::Trim(filter->Value()));
    std::erase_if(shown, [&](auto& entry) { return !std::to_string(entry.first).contains(wanted); });
    for (auto& [number, versions] : shown)
        for (auto& level : versions) {
            if (!showAllValue && cards.size() == levelsLimit) return;
            SceneObject& copy = Templates::Load("LELevelCard").Copy(rows.get());
            copy.name = std::to_string(number);
            auto& button = copy.Need<UniversalButton>();
            button.SetLabel(fmt::format("{} <size=19><color=#ffffff80>v{}</color></size>", number, level.version));
            button.SetCallback([this, level] {
                if (!LevelServerService::Instance().IsLocal()) ctl->messagePanel->ShowProgress("Loading level...");
                Start([](ServerOpenLevelPanel* panel, LevelDto level) -> Task<> {
                    LevelServerCtl& ctl = *panel->ctl;
                    co_await ctl.WrapAction([panel, &ctl, level] -> Task<> {
                        co_await ctl.OpenLevel(level);
                        panel->HideIfNeed();
                    });
                }(this, level));
            });
            cards.push_back({level, copy.Find("picture")->Get<Image>()});
        }
}

void ServerOpenLevelPanel::OnUpdate() {
    const Rect seen = rows->Parent()->GetRectTransform().WorldRect();
    for (auto& card : cards) {
        if (picturesUnderWay >= 3) return;
        if (card.isAsked || !card.picture || card.picture->GetRectTransform().WorldRect().Intersection(seen).IsEmpty()) continue;
        card.isAsked = true;
        ++picturesUnderWay;
        Start(ShowPicture(card.level, card.picture));
    }
}
Task<> ServerOpenLevelPanel::ShowPicture(LevelDto level, Ref<Image> picture) {
    std::string bytes;
    try {
        bytes = co_await LevelServerPictures::ReadPicture(level.id, level.hash, level.pictureUrl);
    } catch (const IoError& error) {
        logger.warn(std::string("Unable to load picture: ") + error.what());
    }
    --picturesUnderWay;
    if (bytes.empty() || !picture) co_return;
    co_await NextFrame();
    if (!picture) co_return;
    const Pixels pixels = DecodePicture(bytes);
    if (pixels.IsEmpty()) co_return logger.error("Unable to load picture: the data isn't a picture");
    picture->sprite = Sprite::FromPixels(pixels);
    picture->object->SetActive(true);
}
