#include "leveleditor/LevelServerService.h"
#include <filesystem>
#include "engine/Clock.h"
#include "engine/draw/Texture.h"
#include "engine/files/AtomicWrite.h"
#include "engine/files/Files.h"
#include "engine/files/Secrets.h"
#include "engine/json/JsonRecord.h"
#include "foundation/GameSettings.h"
#include "foundation/Log.h"
#include "foundation/encoding/Base64.h"
#include "foundation/text/TextParser.h"

static const Log logger = Log::create<LevelServerService>();
static constexpr const char* tokenName = "level-server";

struct LevelServerServiceDto {
    std::optional<std::string> credentials; // the login name in base64, without the password
    std::optional<int> staffId;
    std::optional<std::string> token; // only in older files
    FIELDS(credentials, staffId, token)
};
JSON_RECORD(LevelServerServiceDto)

static std::string StateFile() { return Files::DataFolder() + "/level-server-service.json"; }

LevelServerService& LevelServerService::Instance() {
    static std::unique_ptr<LevelServerService> service;
    // The data folder and server of `service`; tests and screenshot runs change them.
    static std::string madeFor;
    const std::string wanted = Files::DataFolder() + " " + GameSettings::Get().levelServer;
    if (!service || madeFor != wanted) {
        service = std::make_unique<LevelServerService>();
        madeFor = wanted;
    }
    return *service;
}

LevelServerService::LevelServerService() : address(GameSettings::Get().levelServer) {
    if (!address.empty() && !IsSafeAddress(address)) throw Error("levelServer must be https, or on this machine: " + address);
    if (!IsLocal()) {
        ReadState();
        return;
    }
    login = "designer";
    const WebReply reply = store.Answer(PostRequest("/auth", LoginReq{login, ""}));
    const auto answer = JsonHelper::Deserialize<LoginResp>(reply.body);
    token = answer.token.value();
    staffId = answer.staff->id;
}

// ---- the stored login

void LevelServerService::ReadState() {
    const std::string old = Files::Read(StateFile()).value_or("");
    if (old.empty()) return;
    LevelServerServiceDto state;
    try {
        state = JsonHelper::Deserialize<LevelServerServiceDto>(old);
        const auto name = FromBase64(state.credentials.value_or(""));
        if (!name) throw Error("the login can't be read");
        login = name->substr(0, name->find(':')); // an old file may contain the password after it
        staffId = state.staffId;
        token = Secrets::Read(tokenName).value_or("");
        if (token.empty() && state.token) token = *state.token;
    } catch (const std::exception& error) {
        logger.warn(std::string("The stored login is lost: ") + error.what());
        login.clear();
        token.clear();
        staffId.reset();
    }
    SaveState();
}
void LevelServerService::SaveState() const {
    if (IsLocal()) return;
    LevelServerServiceDto state{.staffId = staffId};
    if (!login.empty()) state.credentials = ToBase64(login);
    AtomicWrite(StateFile(), JsonHelper::SerializeToString(state), Flush::later, Readers::owner);
    Secrets::Write(tokenName, token);
}

// ---- the login

Task<> LevelServerService::Authorize(std::string newLogin, std::string newPassword) {
    login = std::move(newLogin);
    password = std::move(newPassword);
    SaveState();
    co_await DoAuthRequest();
}
void LevelServerService::Logout() {
    token.clear();
    login.clear();
    password.clear();
    SaveState();
    onAuth();
}

static void ThrowIfFailed(const WebReply& reply) {
    if (reply.result == WebResult::success) return;
    if (reply.status == 0) throw NoConnectionToServerException();
    if (reply.status == 401) throw UnauthorizedException();
    if (reply.status == 403) throw ForbiddenException(TextParser::Trim(reply.body).empty() ? "Error from server: 403" : reply.body);
    throw IoError(reply.status >= 400 ? "Error from server: " + std::to_string(reply.status) + ", " + reply.body
                                      : "The answer can't be read: " + reply.error);
}

Task<> LevelServerService::DoAuthRequest() {
    const Busy busy(isLoggingIn);
    token.clear();
    SaveState();
    onAuth();
    logger.info("Do auth request");
    const WebReply reply = co_await Send(PostRequest("/auth", LoginReq{login, password}));
    ++logins;
    if (reply.result != WebResult::success)
        logger.info(reply.status ? "Auth request failed on http error " + std::to_string(reply.status)
                                 : "Auth request failed on network error");
    ThrowIfFailed(reply);
    const auto answer = Read<LoginResp>(reply.body);
    if (answer.error) {
        logger.info("Auth request failed: " + *answer.error);
        co_return;
    }
    token = answer.token.value_or("");
    staffId = answer.staff ? std::optional(answer.staff->id) : std::nullopt;
    SaveState();
    logger.info("Logged in");
    onAuth();
}

// ---- requests

Task<WebReply> LevelServerService::Send(WebRequest request) {
    if (!IsLocal()) co_return co_await Web::Instance().Send(std::move(request));
    const int64_t now = Clock::Frame();
    int64_t turn = now + 1; // the reply arrives in a later frame, as from a real server
    // The local store has to paint each picture that is requested. This work is spread over the next frames, at most ten, so that
    // no frame takes too long.
    if (request.url.starts_with("/picture/")) turn = painted = std::clamp(painted + 1, now + 1, now + 10);
    while (Clock::Frame() < turn) co_await NextFrame();
    co_return store.Answer(request);
}

// After a 401 reply it logs in again, but only once. All requests that meet the same expired login share one new login.
Task<std::string> LevelServerService::DoAuthorizedRequest(WebRequest request) {
    for (int retries = 1;; --retries) {
        while (isLoggingIn) co_await NextFrame();
        if (!IsAuthorized()) throw UnauthorizedException();
        const int sent = logins;
        WebRequest authorized = request;
        authorized.headers.emplace_back("Authorization", token);
        authorized.followsRedirects = false; // otherwise the token could reach another server
        logger.info("Do request to " + request.url);
        const WebReply reply = co_await Send(std::move(authorized));
        logger.info(reply.status == 0 && reply.result != WebResult::success ? "Request failed on network error"
                    : reply.status >= 400                                   ? "Request failed on http error " + std::to_string(reply.status)
                                                                            : "Request finished");
        if (reply.status != 401 || retries == 0) {
            ThrowIfFailed(reply);
            co_return reply.body;
        }
        while (isLoggingIn) co_await NextFrame();
        if (logins != sent) continue;
        logger.info("Retrying authorization");
        co_await DoAuthRequest();
    }
}

Task<ProjectData> LevelServerService::GetProjectData() {
    auto project = Read<ProjectData>(co_await DoAuthorizedRequest({.url = address + "/project/" + std::to_string(ProjectId)}));
    std::ranges::sort(project.bundleEvents, [](auto& a, auto& b) { return a.id == 1 || b.id == 1 ? a.id == 1 && b.id != 1 : a.id > b.id; });
    co_return project;
}

// Returns the hash that the server has sent. Throws if it isn't safe to use in addresses and file names.
static std::string Plain(const std::string& hash) {
    for (char sign : hash)
        if (!std::isalnum(static_cast<unsigned char>(sign)) && sign != '-' && sign != '_')
            throw IoError("\"" + hash + "\" is no level's hash");
    return hash;
}
Task<LevelDataResp> LevelServerService::GetLevelData(int id, std::string hash) {
    co_return Read<LevelDataResp>(co_await DoAuthorizedRequest({.url = address + "/level/" + std::to_string(id) + "-" + Plain(hash)}));
}
Task<std::string> LevelServerService::GetLevelPicture(std::string path) {
    if (!path.starts_with("/")) path = "/" + path; // otherwise ".other.host/x" would lead to another server
    co_return co_await DoAuthorizedRequest({.url = address + path, .maxBytes = 2 << 20});
}

// ---- pictures

std::string LevelServerPictures::GetPicturePath(int id, const std::string& hash) {
    return Files::DataFolder() + "/LevelServerPictures/" + std::to_string(id) + "-" + Plain(hash);
}

void LevelServerPictures::RemoveOldCache() {
    const std::string folder = Files::DataFolder() + "/LevelServerPictures/";
    const auto limit = std::filesystem::file_time_type::clock::now() - std::chrono::days(30);
    std::error_code gone;
    for (auto& name : Files::List(folder))
        if (std::filesystem::last_write_time(folder + name, gone) < limit && !gone) Files::Delete(folder + name);
}
Task<std::string> LevelServerPictures::ReadPicture(int id, std::string hash, std::string path) {
    static std::string swept;
    if (std::exchange(swept, Files::DataFolder()) != Files::DataFolder()) RemoveOldCache();
    const std::string file = GetPicturePath(id, hash);
    if (auto kept = Files::Read(file)) co_return *kept;
    std::string bytes = co_await LevelServerService::Instance().GetLevelPicture(path);
    if (DecodePicture(bytes).IsEmpty()) throw IoError("The reply isn't a picture");
    AtomicWrite(file, bytes, Flush::later);
    co_return bytes;
}
