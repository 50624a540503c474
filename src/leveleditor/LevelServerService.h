#pragma once
#include <memory>
#include "engine/Listeners.h"
#include "foundation/http/Answer.h"
#include "leveldrawing/LevelStore.h"

struct NoConnectionToServerException : IoError {
    NoConnectionToServerException() : IoError("no connection") {}
};
struct UnauthorizedException : IoError {
    UnauthorizedException() : IoError("unauthorized") {}
};
struct ForbiddenException : IoError {
    explicit ForbiddenException(const std::string& message) : IoError(message) {}
};

// Sets a flag until this object is destroyed.
struct Busy {
    explicit Busy(bool& is) : is(is) { is = true; }
    ~Busy() { is = false; }
    Busy(const Busy&) = delete;
    bool& is;
};

// The level server, where designers store their levels. Without an address (`levelServer` in the settings) it is a store inside this
// program, and the designer is logged in from the start. The login is kept when the program ends, the password isn't.
class LevelServerService {
public:
    static LevelServerService& Instance();
    LevelServerService();
    static constexpr int16_t ProjectId = 1;

    const std::string& Login() const { return login; }
    const std::string& Password() const { return password; }
    std::optional<int> StaffId() const { return staffId; }
    bool IsAuthorized() const { return !login.empty() && staffId && !token.empty(); }
    bool IsLocal() const { return address.empty(); } // true: levels are saved into the campaign's own files
    Listeners<> onAuth;

    // If a request fails, its task throws one of the errors above, or another IoError with the server's reason.
    Task<> Authorize(std::string newLogin, std::string newPassword);
    void Logout();
    Task<ProjectData> GetProjectData(); // its groups of levels are sorted: the campaign, then the newest first
    Task<LevelQueryResp> LevelQuery(LevelQueryReq request) { return Post<LevelQueryResp>("/level-query", OfProject(std::move(request))); }
    Task<LevelPostResp> LevelPost(LevelPostReq request) { return Post<LevelPostResp>("/level", OfProject(std::move(request))); }
    Task<LevelDataResp> GetLevelData(int id, std::string hash);
    Task<std::string> GetLevelPicture(std::string path);
    Task<GameStatResp> LogGameStat(GameStatReq request) { return Post<GameStatResp>("/v2/game-stat-log", request, 10); }

private:
    template<class T> static T OfProject(T request) {
        request.projectId = ProjectId;
        return request;
    }
    template<class T> WebRequest PostRequest(const std::string& path, const T& body) const {
        return {.method = "POST",
                .url = address + path,
                .headers = {{"Content-Type", "application/json"}},
                .body = JsonHelper::SerializeToString(body)};
    }
    template<class A, class T> Task<A> Post(std::string path, T body, int seconds = 180) { // enough to upload a picture on a slow line
        WebRequest request = PostRequest(path, body);
        request.timeoutSeconds = seconds;
        co_return Read<A>(co_await DoAuthorizedRequest(std::move(request)));
    }
    template<class A> static A Read(const std::string& answer) {
        try {
            return ReadAnswer<A>(answer);
        } catch (const JsonError& error) {
            throw IoError(std::string("The level server's answer can't be read: ") + error.what());
        }
    }
    Task<std::string> DoAuthorizedRequest(WebRequest request);
    Task<WebReply> Send(WebRequest request);
    Task<> DoAuthRequest();
    void ReadState();
    void SaveState() const;

    const std::string address;
    LevelStore store; // used instead of a server
    std::string login, password, token;
    std::optional<int> staffId;
    int64_t painted = 0; // the frame in which `store` paints the latest requested picture
    bool isLoggingIn = false;
    int logins = 0; // number of logins that the server has replied to
};

// Pictures of levels, kept for 30 days.
namespace LevelServerPictures {
Task<std::string> ReadPicture(int id, std::string hash, std::string path);
void RemoveOldCache();
std::string GetPicturePath(int id, const std::string& hash);
}
