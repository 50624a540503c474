#include "leveldrawing/LevelStore.h"
#include <filesystem>
#include <fstream>
#include <set>
#include <sstream>
#include <fmt/format.h>
#include "engine/files/AtomicWrite.h"
#include "engine/files/Files.h"
#include "engine/files/Resources.h"
#include "engine/json/Json.h"
#include "foundation/encoding/Md5.h"
#include "foundation/text/TextParser.h"
#include "leveldrawing/PaintCanvas.h"
#include "match3/board/BoardConstants.h"
#include "match3/levelfiles/AppLevels.h"
#include "match3/levelfiles/LevelText.h"

static const std::vector<StaffDto>& Staff() {
    static const std::vector<StaffDto> staff = {{1, "designer", "Designer", 1}, {2, "tester", "Tester", 2}};
    return staff;
}
static constexpr int firstDraft = 100000;

static WebReply Refuse(long status, const std::string& why) {
    return {WebResult::protocolError, status, "HTTP/1.1 " + std::to_string(status), why};
}
template<class T> static WebReply Say(const T& answer) { return {WebResult::success, 200, "", JsonHelper::ToJson(answer)}; }

LevelStore::LevelStore(std::string newFolder) : folder(std::move(newFolder)) { ReadDrafts(); }

WebReply LevelStore::Answer(const WebRequest& request) try {
    const size_t host = request.url.find("://"), slash = request.url.find('/', host == std::string::npos ? 0 : host + 3);
    const std::string path = request.url.substr(std::min(slash, request.url.size()));
    if (path == "/auth") return Auth(JsonHelper::Deserialize<LoginReq>(request.body));
    const StaffDto* staff = nullptr;
    for (auto& [name, value] : request.headers)
        if (name == "Authorization" && tokens.contains(value)) staff = tokens[value];
    if (!staff) return Refuse(401, "log in first");
    if (path == "/project/1") {
        ProjectData project{.stages = {{Stage::Production.id, Stage::Production.name}},
                            .staffList = {Staff()[0]},
                            .bundleEvents = {{.id = Constants::campaignBundleEventId, .name = "campaign"}}};
        if (!folder.empty()) {
            project.stages.push_back({Stage::Draft.id, Stage::Draft.name});
            project.staffList = Staff();
        }
        return Say(project);
    }
    if (path == "/level-query") return Query(JsonHelper::Deserialize<LevelQueryReq>(request.body));
    if (path == "/level") return Post(JsonHelper::Deserialize<LevelPostReq>(request.body), *staff);
    if (path == "/v2/game-stat-log") return LogPlays(JsonHelper::Deserialize<GameStatReq>(request.body), *staff);
    if (path.starts_with("/level/")) return Data(path.substr(7));
    if (path.starts_with("/picture/")) return Picture(path.substr(9));
    return Refuse(404, "there is nothing at " + path);
} catch (const std::exception& error) {
    return Refuse(400, error.what());
}

WebReply LevelStore::Auth(const LoginReq& request) {
    const auto& staff = Staff();
    auto who = std::ranges::find(staff, request.login, &StaffDto::login);
    if (folder.empty()) who = staff.begin();
    else if (who == staff.end() || request.password != request.login) return Refuse(401, "wrong login or password");
    const std::string token = Md5(fmt::format("{} {} {}", who->login, tokens.size(), folder));
    tokens[token] = &*who;
    return Say(LoginResp{.token = token, .staff = *who});
}

// ---- levels

// Reads the campaign's texts. Later calls read only those that designers have changed since then.
void LevelStore::ReadCampaign() {
    const auto first = Resources::FindFile(AppLevels::TextFile(1));
    if (!first) return;
    const std::string campaign = first->substr(0, first->rfind('/') + 1);
    std::error_code missing;
    for (int number = 1;; ++number) {
        const std::string file = campaign + std::to_string(number) + ".level";
        const auto written = std::filesystem::last_write_time(file, missing);
        if (missing) return;
        Stored& stored = levels[number];
        if (stored.file == file && stored.written == written) continue;
        const std::string text = Files::ReadOrFail(file);
        const size_t version = text.find("\nversion");
        stored.file = file;
        stored.written = written;
        stored.dto = {.id = number,
                      .projectId = 1,
                      .bundleEvent = Constants::campaignBundleEventId,
                      .levelNum = number,
                      .version = 1,
                      .stage = Stage::Production.id,
                      .embedded = true,
                      .published = true,
                      .minClientVersion = "0.0.0",
                      .hash = Md5(text)};
        if (version != std::string::npos) stored.dto.version = static_cast<int16_t>(std::atoi(text.c_str() + version + 8));
        stored.dto.pictureUrl = fmt::format("/picture/{}-{}", number, stored.dto.hash);
    }
}
void LevelStore::ReadDrafts() {
    if (folder.empty()) return;
    for (auto& name : Files::List(folder + "/levels")) {
        if (!name.ends_with(".dto")) continue;
        Stored stored;
        stored.dto = JsonHelper::Deserialize<LevelQueryResp>(Files::ReadOrFail(folder + "/levels/" + name)).levels.at(0);
        stored.file = folder + "/levels/" + name.substr(0, name.size() - 4) + ".json";
        levels[stored.dto.id] = std::move(stored);
    }
}

WebReply LevelStore::Query(const LevelQueryReq& request) {
    ReadCampaign();
    LevelQueryResp found;
    auto fits = [](const auto& wanted, const auto& is) { return !wanted || *wanted == is; };
    for (auto& [id, stored] : levels) {
        const LevelDto& dto = stored.dto;
        if (fits(request.id, id) && fits(request.bundleEvent, dto.bundleEvent) && fits(request.levelNum, dto.levelNum) &&
            fits(request.version, dto.version) && fits(request.stage, dto.stage) &&
            (!request.draftStaffId || request.draftStaffId == dto.draftStaffId))
            found.levels.push_back(dto);
    }
    return Say(found);
}
const LevelStore::Stored* LevelStore::Find(const std::string& name) const {
    const size_t dash = name.find('-');
    auto found = levels.find(TextParser::Int(name.substr(0, dash)).value_or(0));
    return found != levels.end() && dash != std::string::npos && name.substr(dash + 1) == found->second.dto.hash ? &found->second : nullptr;
}
WebReply LevelStore::Data(const std::string& name) {
    const Stored* stored = Find(name);
    if (!stored) return Refuse(404, "there is no such level");
    const LevelDto& dto = stored->dto;
    return Say(LevelDataResp{{dto.id, dto.bundleEvent, dto.levelNum, dto.version, dto.minClientVersion,
                              JsonHelper::SerializeToString(LevelFile::Read(stored->file))}});
}
WebReply LevelStore::Picture(const std::string& name) {
    const Stored* stored = Find(name);
    return stored ? WebReply{WebResult::success, 200, "", EncodeJpg(PaintLevel(LevelFile::Read(stored->file)))}
                  : Refuse(404, "there is no such picture");
}

WebReply LevelStore::Post(const LevelPostReq& request, const StaffDto& author) {
    if (folder.empty()) return Refuse(403, "this server stores no drafts");
    auto record = JsonHelper::Deserialize<LevelStructure>(request.data);
    record.Check();
    record.LevelId = request.levelNum;
    record.GroupId = request.bundleEvent;
    record.Version = request.version;
    Stored stored;
    const int id = std::max(firstDraft, levels.empty() ? 0 : levels.rbegin()->first) + 1;
    const std::string data = JsonHelper::SerializeToString(record),
                      name = fmt::format("{}/levels/{}-v{}-{}", folder, request.levelNum, request.version, author.login);
    for (auto& [there, other] : levels) // a designer's new draft of the same version replaces the old one
        if (other.file == name + ".json") {
            levels.erase(there);
            break;
        }
    stored.file = name + ".json";
    stored.dto = {.id = id,
                  .projectId = 1,
                  .bundleEvent = request.bundleEvent,
                  .levelNum = request.levelNum,
                  .version = request.version,
                  .draftStaffId = author.id,
                  .stage = Stage::Draft.id,
                  .minClientVersion = request.minClientVersion,
                  .hash = Md5(data),
                  .authorStaffId = author.id,
                  .comment = request.comment};
    stored.dto.pictureUrl = fmt::format("/picture/{}-{}", id, stored.dto.hash);
    AtomicWrite(stored.file, data);
    AtomicWrite(name + ".dto", JsonHelper::SerializeToString(LevelQueryResp{{stored.dto}}));
    levels[id] = std::move(stored);
    fmt::print("level {} v{}: draft of {}\n", request.levelNum, request.version, author.login);
    std::fflush(stdout);
    return Say(LevelPostResp{id});
}

// ---- test games. The editor sends all of them again whenever its screen opens, so those with a known start time are skipped.

WebReply LevelStore::LogPlays(const GameStatReq& request, const StaffDto& player) {
    if (folder.empty()) return Say(GameStatResp{true});
    const std::string file = folder + "/plays.jsonl";
    std::set<std::string> known;
    int all = 0, won = 0, added = 0;
    auto count = [&](const JsonValue& play) {
        if (play["player"].Text() != player.login) return;
        known.insert(play["started"].Text());
        ++all;
        won += play["win"].Bool();
    };
    std::istringstream lines(Files::Read(file).value_or(""));
    for (std::string line; std::getline(lines, line);) count(JsonValue::Parse(line));
    std::filesystem::create_directories(folder);
    std::ofstream out(file, std::ios::app);
    const JsonValue entries = JsonHelper::ToTree(request);
    for (JsonValue play : entries["entries"].Items()) {
        if (known.contains(play["started"].Text())) continue;
        play["player"] = player.login;
        out << play.ToText() << '\n';
        count(play);
        ++added;
    }
    fmt::print("plays of {}: {} new, {} in all, {} won\n", player.login, added, all, won);
    std::fflush(stdout);
    return Say(GameStatResp{true});
}
