#include "commands/sync/SyncService.h"
#include "engine/AtomicWrite.h"
#include "engine/Files.h"
#include "foundation/JsonRecord.h"
#include "foundation/Log.h"
#include "player/state/Constants.h"

JSON_RECORD(HeardAnswers)

static const Log serviceLog = Log::create<SyncService>();

static HeardAnswers ReadHeard(const std::string& path) {
    HeardAnswers heard;
    try {
        if (auto text = Files::Read(path)) ReadJsonText(*text, heard);
    } catch (const Error&) {                           // a power cut may have emptied it
        return {};
    }
    return heard;
}

SyncService::SyncService(const Platform& platform, HttpClient& http, const std::string& dataFolder)
    : platform(platform),
      httpClient(http),
      heardPath(dataFolder + "/" + Constants::ServerAnswersFileName),
      heard(ReadHeard(heardPath)) {}

void SyncService::Init(std::string serverUrl, AuthDto block) {
    baseUrl = std::move(serverUrl);
    block.platform = platform.platform;
    auth = std::move(block);
}

void SyncService::Hear(const HeardAnswers& now) {
    if (now.init == heard.init && now.save == heard.save) throw JsonError("The game server's answer has the time of an earlier one");
    Keep(now);
}
void SyncService::Keep(const HeardAnswers& now) {
    heard = now;
    try {
        AtomicWrite(heardPath, JsonHelper::ToJson(heard), Flush::later);
    } catch (const IoError& error) {
        serviceLog.info(fmt::format("The server's last answers are not kept: {}", error.what()));
    }
}

void SyncService::NoteAccount(const std::string& account) {
    if (heard.account != account) Keep({heard.init, heard.save, heard.entry, heard.played, account});
}
// Keeps the times of the last answers: a repeated answer is an old one, whichever account received it first.
void SyncService::OnOtherAccount() {
    const HeardAnswers theirs = ReadHeard(heardPath);
    Keep({heard.init, heard.save, theirs.entry, theirs.played, theirs.account});
}

Task<InitResp> SyncService::DoInit(InitReq request, int tries) {
    int timeout = platform.isCanWorkWithoutServer ? longestWait : 30;
    InitResp answer = co_await Post<InitResp>("/init", std::move(request), timeout, tries);
    Hear({answer.time, heard.save, heard.entry, heard.played, heard.account});
    revision = answer.revision;
    co_return answer;
}

Task<SaveResp> SyncService::DoSave(SaveReq request, int64_t lastEntry, int timeInGame) {
    request.revision = revision;
    SaveResp answer = co_await Post<SaveResp>("/save", std::move(request));
    Hear({heard.init, answer.time, lastEntry ? lastEntry : heard.entry, timeInGame, heard.account});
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
