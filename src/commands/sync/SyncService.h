#pragma once
#include "commands/sync/HttpClient.h"
#include "commands/sync/SyncRecords.h"
#include "foundation/Platform.h"

// Notes about the server's last answers, stored beside the save. An answer with the same time as an earlier one comes from a
// cache between the game and the server. It is rejected, because the server hasn't seen the request.
struct ServerAnswers {
    int64_t init = 0, save = 0; // when the server answered these requests, by its own clock
    int64_t entry = 0;          // the last entry of the journal that the server has stored
    int played = 0;             // the play time in the state that the server has stored, in seconds
    std::string account;        // in a social network: the account that the save and these notes belong to
    FIELDS(init, save, entry, played, account)
};

// Sends requests to the game server. Screens use it for their own requests, too:
//
//     auto answer = co_await app.sync->syncService.Post<GroupScoresResp>("/group-scores", GroupScoresReq{.groupId = id});
class SyncService {
public:
    static constexpr int longestWait = 10; // seconds to wait for an answer if the game can start without the server

    SyncService(const Platform& platform, HttpClient& http, const std::string& dataFolder);

    void Init(std::string serverUrl, AuthDto auth);        // must run before any request that needs the player's login
    Task<InitResp> DoInit(InitReq request, int tries = 0); // 0: the default number of tries
    // `lastEntry` is the id of the newest journal entry in the state; 0: there is none.
    Task<SaveResp> DoSave(SaveReq request, int64_t lastEntry, int timeInGame);
    const ServerAnswers& LastAnswers() const { return lastAnswers; }
    // Whether the server counts the saves. If so, it refuses outdated ones with status 409.
    bool CountsSaves() const { return revision.has_value(); }
    void NoteAccount(const std::string& account);
    void OnOtherAccount(); // reads the notes again, after another account's files were moved here
    Task<InstantGamesAuthResp> DoInstantGamesAuth(std::string serverUrl, InstantGamesAuthReq request);
    Task<InstantGamesPaymentResp> DoInstantGamesPayment(InstantGamesPaymentReq request); // reports purchases that were paid
    Task<QvInitPaymentResp> DoQvPaymentInit(const QvInitPaymentRequestContent& content); // starts a payment in the web shop

    // Sends a request, and adds the player's login if the type `Request` has a field for it. The task throws if anything fails.
    template<class Answer, class Request> Task<Answer> Post(std::string path, Request request, int timeoutSeconds = 0, int tries = 0) {
        if constexpr (std::derived_from<Request, BaseAuthReq>) request = WithAuth(std::move(request));
        co_return co_await httpClient.PostJson<Answer>(baseUrl + path, std::move(request), timeoutSeconds, tries);
    }

    const std::string& GetBaseUrl() const { return baseUrl; }
    const std::optional<AuthDto>& GetAuth() const { return auth; }
    template<std::derived_from<BaseAuthReq> Request> Request WithAuth(Request request) const {
        if (!auth) throw InvalidOperationError("auth is not set");
        request.auth = auth;
        return request;
    }

private:
    void AcceptAnswer(const ServerAnswers& now); // throws if the answer isn't a new one
    void Keep(const ServerAnswers& now);

    const Platform& platform;
    HttpClient& httpClient;
    const std::string answersPath;
    ServerAnswers lastAnswers;
    bool isRepeating = false;        // the last answer was a repetition
    std::optional<int64_t> revision; // revision of the progress on the server, from its last reply
    std::string baseUrl;             // without a slash at the end
    std::optional<AuthDto> auth;
};
