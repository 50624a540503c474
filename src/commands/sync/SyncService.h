#pragma once
#include "commands/sync/HttpClient.h"
#include "commands/sync/SyncRecords.h"
#include "foundation/Platform.h"

// What the server said last, kept beside the save. An answer that comes again is an old one, out of some store on the way, and
// none: nothing has happened there.
struct HeardAnswers {
    int64_t init = 0, save = 0;                        // when it answered them, in its own time
    int64_t entry = 0;                                 // the journal's last one that it has stored
    int played = 0;                                    // seconds in the game, in that state
    std::string account;                               // in a social network: whose all this is, and the save beside it
    FIELDS(init, save, entry, played, account)
};

// Talks to the game server. Screens send their own requests through it, too:
//
//     auto answer = co_await app.sync->syncService.Post<GroupScoresResp>("/group-scores", GroupScoresReq{.groupId = id});
class SyncService {
public:
    static constexpr int longestWait = 10;             // seconds, at a start that can do without the server

    SyncService(const Platform& platform, HttpClient& http, const std::string& dataFolder);

    void Init(std::string serverUrl, AuthDto auth);    // before anything that needs the player's block
    Task<InitResp> DoInit(InitReq request, int tries = 0);            // 0: as many as any request
    Task<SaveResp> DoSave(SaveReq request, int64_t lastEntry, int timeInGame);        // 0: no entry is in it
    const HeardAnswers& Heard() const { return heard; }
    void NoteAccount(const std::string& account);
    void OnOtherAccount();                             // once its own answers lie in the data folder, if it has any
    Task<InstantGamesAuthResp> DoInstantGamesAuth(std::string serverUrl, InstantGamesAuthReq request);
    Task<InstantGamesPaymentResp> DoInstantGamesPayment(InstantGamesPaymentReq request);       // what the platform calls paid
    Task<QvInitPaymentResp> DoQvPaymentInit(const QvInitPaymentRequestContent& content);       // begins a payment in the web shop

    // Sends a request, with the player's login if its record has a place for that. All that fails, fails in the task.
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
    void Hear(const HeardAnswers& now);                // throws when it says nothing new
    void Keep(const HeardAnswers& now);

    const Platform& platform;
    HttpClient& httpClient;
    const std::string heardPath;
    HeardAnswers heard;
    std::string baseUrl;                               // without a slash at the end
    std::optional<AuthDto> auth;
};
