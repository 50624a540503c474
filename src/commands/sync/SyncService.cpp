#include "commands/sync/SyncService.h"
#include "engine/files/AtomicWrite.h"
#include "engine/files/Files.h"
#include "engine/json/JsonRecord.h"
#include "foundation/Log.h"
#include "player/state/Constants.h"

JSON_RECORD(ServerAnswers)

static const Log serviceLog = Log::create<SyncService>();

static ServerAnswers LoadLastAnswers(const std::string& path) {
    ServerAnswers lastAnswers;
    try {
        if (auto text = Files::Read(path)) ReadJsonText(*text, lastAnswers);
    } catch (const Error&) { // a power cut may have emptied the file
        return {};
    }
    return lastAnswers;
}

SyncService::SyncService(const Platform& platform, HttpClient& http, const std::string& dataFolder)
    : platform(platform),
      httpClient(http),
      answersPath(dataFolder + "/" + Constants::ServerAnswersFileName),
      lastAnswers(LoadLastAnswers(answersPath)) {}

void SyncService::Init(std::string serverUrl, AuthDto block) {
    baseUrl = std::move(serverUrl);
    block.platform = platform.platform;
    auth = std::move(block);
}

void SyncService::AcceptAnswer(const ServerAnswers& now) {
    const bool wasRepeating = std::exchange(isRepeating, now.init == lastAnswers.init && now.save == lastAnswers.save);
    if (isRepeating) {
        const std::string fault =
            "The game server repeats an earlier answer, with the same \"time\": nothing counts as saved until that changes";
        if (!wasRepeating) serviceLog.warn(fault);
        throw JsonError(fault);
    }
    Keep(now);
}
void SyncService::Keep(const ServerAnswers& now) {
    lastAnswers = now;
    try {
        AtomicWrite(answersPath, JsonHelper::ToJson(lastAnswers), Flush::later);
    } catch (const IoError& error) {
        serviceLog.info(fmt::format("The notes about the server's last answers can't be stored: {}", error.what()));
    }
}

void SyncService::NoteAccount(const std::string& account) {
    if (lastAnswers.account == account) return;
    ServerAnswers now = lastAnswers;
    now.account = account;
    Keep(now);
}
// Reads the ServerAnswers of the account that plays now. Only `init` and `save`, the times of the last answers, keep their
// current values: they are needed to recognise a repeated answer, even if another account received it first.
void SyncService::OnOtherAccount() {
    ServerAnswers theirs = LoadLastAnswers(answersPath);
    theirs.init = lastAnswers.init;
    theirs.save = lastAnswers.save;
    Keep(theirs);
}

Task<InitResp> SyncService::DoInit(InitReq request, int tries) {
    int timeout = platform.isCanWorkWithoutServer ? longestWait : 30;
    InitResp answer = co_await Post<InitResp>("/init", std::move(request), timeout, tries);
    ServerAnswers now = lastAnswers;
    now.init = answer.time;
    AcceptAnswer(now);
    revision = answer.revision;
    co_return answer;
}

Task<SaveResp> SyncService::DoSave(SaveReq request, int64_t lastEntry, int timeInGame) {
    request.revision = revision;
    SaveResp answer = co_await Post<SaveResp>("/save", std::move(request));
    ServerAnswers now = lastAnswers;
    now.save = answer.time;
    now.played = timeInGame;
    if (lastEntry) now.entry = lastEntry;
    AcceptAnswer(now);
    revision = answer.revision;
    co_return answer;
}

Task<InstantGamesAuthResp> SyncService::DoInstantGamesAuth(std::string serverUrl, InstantGamesAuthReq request) {
    return httpClient.PostJson<InstantGamesAuthResp>(serverUrl + "/api/v1/instant-games/auth", std::move(request));
}
Task<InstantGamesPaymentResp> SyncService::DoInstantGamesPayment(InstantGamesPaymentReq request) {
    return Post<InstantGamesPaymentResp>("/api/v1/instant-games/payment", std::move(request));
}
Task<QvInitPaymentResp> SyncService::DoQvPaymentInit(const QvInitPaymentRequestContent& content) {
    return Post<QvInitPaymentResp>("/api/v1/xsolla/init-payment", QvInitPaymentReq{.content = SignedDataDto(content)});
}
