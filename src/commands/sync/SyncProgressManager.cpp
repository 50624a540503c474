#include "commands/sync/SyncProgressManager.h"
#include "commands/sync/AccountFiles.h"
#include "commands/sync/ProgressComparison.h"
#include "foundation/GameSettings.h"
#include "foundation/Requirements.h"

static const Log syncLog = Log::create<SyncProgressManager>();

// Progress may only be sent unencrypted to a server on this machine.
static std::string GetServerAddress(const Platform& platform) {
    const std::string& url =
        platform.UserData && platform.UserData->syncServerBaseUrl ? *platform.UserData->syncServerBaseUrl : GameSettings::Get().gameServer;
    return OnlySafeAddress(url, "The game server", syncLog);
}

SyncProgressManager::SyncProgressManager(const Platform& platform, std::string folder, PlayerSave& save, HttpClient& http,
                                         std::function<void(const std::string&)> setUserId)
    : syncService(platform, http, folder),
      platform(platform),
      dataFolder(std::move(folder)),
      save(save),
      serverAddress(GetServerAddress(platform)),
      localUserIdProperty(platform, dataFolder),
      setUserId(std::move(setUserId)),
      syncExecutor([this](auto& queue) { return SyncProcessor(queue); }) {
    syncExecutor.processStartCooldown = syncCooldown;
    save.syncPlayerProgress = [this](const PlayerDto& dto, bool forceSync) { SyncPlayerProgress(dto, forceSync); };
    ReadLocal();
    RunInitUserTask();
}

SyncProgressManager::~SyncProgressManager() {
    save.syncPlayerProgress = {};
    StopAll();
}

void SyncProgressManager::SetApp(const CommandContext& game, CommandsModule& commands, PlayerChanges& changes) {
    app.emplace(game, commands, changes);
}

// ---- the start

void SyncProgressManager::ReadLocal() {
    localError = nullptr;
    try {
        local = save.LoadLocalPlayerIfExists(platform);
    } catch (...) {
        localError = std::current_exception();
    }
}

// Whether the save on this device certainly belongs to the current player. In a social network, it may belong to another account
// that was used here before. Only the network qv reports whether its player has progress.
bool SyncProgressManager::IsOfDevice() const {
    return platform.isCanWorkWithoutServer || (platform.isQv && platform.UserData->qv->hasProgress.value_or(false));
}

// The account in the social network, or the game server's id if that isn't known.
std::string SyncProgressManager::InitUserTaskResult::Account() const { return socialUserId.empty() ? userId : socialUserId; }

// Whether the save here belongs to the account that the game server returned. Progress made before there was a server or a login
// belongs to the first account that logs in.
bool SyncProgressManager::IsTheirs(const std::string& savedId, const InitUserTaskResult& answer) const {
    if (savedId == answer.userId) return true;
    const std::string& owner = syncService.LastAnswers().account;
    if (!owner.empty()) return owner == answer.Account();
    return savedId == localUserIdProperty.GetDefaultPlayerId() ||
           (platform.isQv && (savedId == platform.UserData->qv->userId || savedId == platform.UserData->qv->anonymousUserId));
}

void SyncProgressManager::RetryInit() {
    if (localError) ReadLocal();
    RunInitUserTask();
}

void SyncProgressManager::RunInitUserTask() {
    if (HasServer() && !localError) initUserTask = Start(InitUserFromServer());
}

Task<AuthDto> SyncProgressManager::GetAuth() {
    AuthDto auth;
    if (platform.isAndroid || platform.isIos || platform.isWsa) {
        std::string userId = localUserIdProperty.ReadOrDefault();
        std::string signature = ProgressSignature::Sign(userId);
        auth.playerId = localUserIdProperty.GetDefaultPlayerId();
        auth.sn = platform.isWsa ? "wsa" : "mob";
        if (platform.isWsa) auth.wsa = {userId, signature};
        else auth.mob = {userId, signature};
        co_return auth;
    }
    if (!platform.UserData) throw InvalidOperationError("UserData is null");
    const JsUserDataDto& data = *platform.UserData;
    auth.sn = data.platform.value_or("");
    if (auth.sn == "ig") {
        auto answer = co_await syncService.DoInstantGamesAuth(serverAddress, {data.ig.value().fbSignature});
        auth.ig = {answer.serverSigned};
    } else if (auth.sn == "qv") {
        auth.qv = {data.qv.value().userId, data.qv->sessionId, data.qv->sig};
    } else if (auth.sn == "vk") {
        auth.vk = {data.vk.value().viewer_id, data.vk->auth_key};
    } else if (auth.sn == "fs") {
        auth.fs = {data.fs.value().viewerId, data.fs->authKey};
    } else if (auth.sn == "mm") {
        auth.mm = {data.mm.value()};
    } else if (auth.sn == "ok") {
        auth.ok = {data.ok.value().logged_user_id, data.ok->session_key, data.ok->auth_sig};
    } else if (auth.sn == "fb") {
        auth.fb = {data.fb.value().serverSigned};
    } else if (auth.sn == "drg") {
        auth.drg = {data.drg.value().dr_auth_code, data.drg->session_hash};
    } else {
        throw InvalidOperationError("Unsupported platform: " + auth.sn);
    }
    co_return auth;
}

InitReq SyncProgressManager::MakeInitReq(std::optional<std::string> localProgress) const {
    int64_t minutes = Device::UtcOffsetSeconds() / 60;
    InitReq request;
    request.clientVersion = GameSettings::Get().version.ToString();
    request.timeZoneOffset = fmt::format("{}{:02}:{:02}:00", minutes < 0 ? "-" : "", std::abs(minutes) / 60, std::abs(minutes) % 60);
    if (localProgress) request.progress.emplace(*localProgress);
    return request;
}

// Returns none for data that was changed on its way or can't be parsed.
template<class T> static std::optional<T> ReadSigned(const std::optional<SignedDataDto<T>>& dto) {
    if (dto && !dto->IsValid()) syncLog.warn("A part of the game server's answer has a wrong signature and is left out");
    try {
        return SignedDataUtils::GetIfDefinedAndValid(dto);
    } catch (const JsonError& error) {
        syncLog.error(fmt::format("A part of the game server's answer can't be read: {}", error.what()));
        return std::nullopt;
    }
}

static InitLoadData ReadData(const InitResp& answer) {
    return {ReadSigned(answer.payload), answer.updatePopup, answer.afterUpdate, ReadSigned(answer.developerTools)};
}

// Throws if the state has no items or lives. Every state has them, however old; without them the game would start with an empty player.
static PlayerDto ReadState(const std::string& text) {
    try {
        const JsonValue state = JsonValue::Parse(text);
        for (const char* name : {"items", "lives"})
            if (!state.IsObject() || !state.Find(name)) throw JsonError(fmt::format("it has no \"{}\"", name));
        return DeserializeToDto(text);
    } catch (const JsonError& error) {
        throw JsonError(fmt::format("The progress on the game server is damaged: {}", error.what()));
    }
}

Task<SyncProgressManager::InitUserTaskResult> SyncProgressManager::InitUserFromServer() {
    syncService.Init(serverAddress, co_await GetAuth());

    // If the game can start with the save on this device, one try is enough. 0 stands for the default number of tries.
    const int tries = local && platform.isCanWorkWithoutServer ? 1 : 0;
    InitResp answer;
    auto ask = [&](this auto) -> Task<> {
        answer = co_await syncService.DoInit(MakeInitReq(local && IsOfDevice() ? std::optional(local->text) : std::nullopt), tries);
    };
    if (!platform.isCanWorkWithoutServer) co_await ask();
    else if (!co_await WithTimeout(ask(), SyncService::longestWait)) // after a timeout, CheckIdentity asks again
        throw Error(fmt::format("The game server hasn't answered for {} seconds", SyncService::longestWait));
    ServerTime::SetTime(answer.time);
    syncLog.info(answer.progress ? fmt::format("Received response from init request, {} characters.", answer.progress->size())
                                 : "Received response from init request. New user.");
    syncLog.info(fmt::format("The game server's time is {}.", DateTime::FromUnixMillis(answer.time).ToString()));
    StoreUserId(answer.userId);
    co_return InitUserTaskResult{
        .dto = answer.progress ? std::optional(ReadState(*answer.progress)) : std::nullopt,
        .userId = answer.userId,
        .socialUserId = answer.socialUserId.value_or(""),
        .data = ReadData(answer),
    };
}

void SyncProgressManager::StoreUserId(const std::string& userId) {
    if (!platform.isAndroid && !platform.isIos && !platform.isWsa) return;
    try {
        localUserIdProperty.Write(userId);
    } catch (const std::exception& error) { // harmless: the next start sends the old id again
        syncLog.error(fmt::format("The user id can't be stored: {}", error.what()));
    }
}

// Called if there is no save here, or only that of another account. Moves the other account's files away and looks for those of the
// current one.
void SyncProgressManager::LookForSaveOf(const InitUserTaskResult& answer) {
    std::string owner = syncService.LastAnswers().account;
    if (owner.empty() && local) owner = local->player->userId;
    if (!owner.empty()) AccountFiles::PutAway(dataFolder, owner);
    for (const std::string& name : {answer.userId, answer.Account()}) AccountFiles::TakeBack(dataFolder, name);
    syncService.OnOtherAccount();
    ReadLocal();
    if (localError) std::rethrow_exception(localError);
    if (local && !IsTheirs(local->player->userId, answer)) local.reset(); // another account's save that couldn't be moved away
}

// Chooses the server's progress, or the device's own under the id that the server returned. If progress would be lost either way,
// the player decides. But if no level was won on this device, the game continues with the server's progress without asking.
void SyncProgressManager::ChoosePlayer(const InitUserTaskResult& answer, InitialLoadResult& result) {
    if (answer.dto) {
        PlayerDto dto = *answer.dto;
        dto.userId = answer.userId;
        result.servers = std::make_unique<Player>(platform, dto);
        seen = std::make_shared<PlayerDto>(dto);
        stored = 0;
    }
    if (!IsOfDevice() && (!local || !IsTheirs(local->player->userId, answer))) LookForSaveOf(answer);
    if (platform.isSocialNetwork) syncService.NoteAccount(answer.Account());
    if (local) {
        result.player = std::move(local->player);
        result.player->userId = answer.userId;
    }
    if (!answer.dto) {
        result.firstStart = !result.player;
        result.player = result.player ? std::move(result.player) : std::make_unique<Player>(platform, answer.userId);
    } else if (!result.player || !ServerLacksProgress(*result.player, *result.servers, syncService.LastAnswers())) {
        result.player = std::move(result.servers);
    } else if (IsAheadOf(*result.player, *result.servers, syncService.LastAnswers().entry)) {
        result.servers.reset();
        stored = -1;
    } else if (result.player->CampaignProgress() == 0) {
        ChooseServerPlayer(result);
    }
}

void SyncProgressManager::ChooseServerPlayer(InitialLoadResult& load) {
    save.SaveBackup("replaced", *load.player, "The game continues with the game server's progress, not with this device's");
    load.player = std::move(load.servers);
}

void SyncProgressManager::ChooseLocalPlayer(InitialLoadResult& load) {
    save.SaveBackup("server", *load.servers, "The game continues with this device's progress, not with the game server's");
    load.servers.reset();
    PlayerPatchManager::BeginWithWholeState(platform, *load.player);
    stored = -1;
}

Task<InitialLoad> SyncProgressManager::InitialLoadPlayer() {
    if (localError) co_return InitialLoadError{false, MessageOf(localError)};
    InitialLoadResult result;
    if (initUserTask) {
        std::exception_ptr error;
        try {
            InitUserTaskResult answer = co_await *initUserTask;
            result.data = answer.data;
            if (answer.data.updatePopup && answer.data.updatePopup->blockApp) co_return std::move(result);
            socialUserId = answer.socialUserId;
            ChoosePlayer(answer, result);
            identity = Identity::known;
            activeAt = Device::UtcTicks();
        } catch (...) {
            error = std::current_exception();
        }
        if (error && !platform.isCanWorkWithoutServer) co_return InitialLoadError{HttpErrors::IsNetworkException(error), MessageOf(error)};
        if (error) {
            syncLog.warn(fmt::format("No connection to game server. Falling to offline user: {}", MessageOf(error)));
            result.data.reset();
        }
    }
    if (!result.player && local) result.player = std::move(local->player);
    if (!result.player) {
        result.firstStart = true;
        bool isNamed = platform.isQv && platform.UserData->qv;
        result.player =
            std::make_unique<Player>(platform, isNamed ? platform.UserData->qv->userId : localUserIdProperty.GetDefaultPlayerId());
    }
    local.reset();
    syncLog.info(fmt::format("userId: {}, socialUserId: {}", result.player->userId, socialUserId));
    if (setUserId) setUserId(result.player->userId);
    co_return std::move(result);
}

// ---- saving

void SyncProgressManager::SyncPlayerProgress(const PlayerDto& dto, bool forceSync) {
    bool hasNews = dto.patchInfo && !dto.patchInfo->patches.empty();
    if (HasServer() && identity != Identity::otherPlayer && (hasNews || forceSync))
        syncExecutor.AddValueAndRun({++offered, std::make_shared<PlayerDto>(dto)});
}

void SyncProgressManager::DoubtAfterRest() {
    const int64_t rest = std::abs(Device::UtcTicks() - activeAt); // abs, because the clock may have been set back
    if (rest > longestRest * Device::ticksPerSecond && identity == Identity::known) identity = Identity::doubtful;
}

void SyncProgressManager::NotePress() {
    DoubtAfterRest();
    activeAt = Device::UtcTicks();
}

// Removes the state that was sent. If a newer one has been queued meanwhile, it stays and is sent next.
template<class Queue> static void Remove(Queue& queue, int number) {
    if (queue.Count() > 0 && queue.Peek().number == number) queue.Dequeue();
}

Task<> SyncProgressManager::SyncProcessor(SingleItemExecutorQueue<SyncProgress>& queue) {
    SyncProgress sent = queue.Peek();
    DoubtAfterRest();
    try {
        if (identity == Identity::known) co_await Save(sent, queue);
        else co_await CheckIdentity(sent, queue);
        co_return;
    } catch (const NetworkException&) {
    } catch (const JsonError& noAnswer) {
        syncLog.info(noAnswer.what());
    } catch (const HttpException& http) {
        if (http.responseCode != 409 || !syncService.CountsSaves()) {
            Remove(queue, sent.number);
            if (http.responseCode != 502) // 502: the server is being restarted
                syncLog.error(http.what());
            co_return;
        }
        identity = Identity::doubtful; // the server has received another save since its last reply
        // Next, CheckIdentity asks the server for its state. After the first refusal, there is no pause before that: perhaps
        // another device has only opened the game, and this one can go on saving.
        if (!std::exchange(wasRefused, true)) co_return;
    } catch (const std::exception& other) {
        Remove(queue, sent.number);
        syncLog.error(other.what());
        co_return;
    }
    syncLog.info(fmt::format("Waiting for {} seconds to try", waitOnSyncError));
    co_await Seconds(waitOnSyncError);
}

Task<> SyncProgressManager::Save(const SyncProgress& sent, SingleItemExecutorQueue<SyncProgress>& queue) {
    SaveReq request;
    request.progress = JsonHelper::SerializeToString(*sent.state);
    request.signature = ProgressSignature::Sign(request.progress);
    const PlayerPatchInfoDto journal = sent.state->patchInfo.value_or(PlayerPatchInfoDto());
    int64_t lastPatchId = journal.patches.empty() ? 0 : PlayerPatch(journal.patches.back()).Id();
    SaveResp answer = co_await syncService.DoSave(std::move(request), lastPatchId, sent.state->timeInGame);

    syncLog.info("Player progress saved to server");
    stored = std::max(stored, sent.number);
    seen = sent.state;
    wasRefused = false;
    activeAt = Device::UtcTicks();
    ServerTime::SetTime(answer.time);
    Requirements::Require(app.has_value(), "App not initialized");
    app->changes.AfterSuccessfulSync(lastPatchId, journal.skippedPatchesCount.value_or(0));
    Remove(queue, sent.number);
    if (queue.Count() > 0) // rebuilds the waiting state without the entries that have arrived
        queue.Enqueue({queue.Peek().number, std::make_shared<PlayerDto>(app->changes.Kept().ToDto())});
    ProcessResponsePayload(ReadSigned(answer.payload));
}

// Whether `there`, the progress on the server, is one that the server had before: the last one that this device knows of, or an
// older one from a backup.
bool SyncProgressManager::HadBefore(const Player& there) const {
    if (!seen) return false;
    const Player last(platform, *seen);
    return HasSameProgress(there, last) || (there.timeInGame < last.timeInGame && there.lastVisitActionDate <= last.lastVisitActionDate);
}

// Asks the server whether it has the progress that is continued here. If the server has a different progress, nothing may be
// sent, because that would overwrite the good state there. The next start then asks the player which progress to keep.
Task<> SyncProgressManager::CheckIdentity(const SyncProgress& sent, SingleItemExecutorQueue<SyncProgress>& queue) {
    const bool isLateStart = identity == Identity::unknown;
    InitResp answer =
        co_await syncService.DoInit(MakeInitReq(isLateStart ? std::optional(JsonHelper::SerializeToString(*sent.state)) : std::nullopt));
    ServerTime::SetTime(answer.time);
    StoreUserId(answer.userId);
    auto isOther = [&] {
        const Player here(platform, *sent.state), there(platform, ReadState(*answer.progress));
        return !HasSameProgress(here, there) && !IsAheadOf(here, there, syncService.LastAnswers().entry) && !HadBefore(there);
    };
    // The server can demand a newer version of the game. The running game then stops saving only if this is its first contact
    // with the server, or if the answer doesn't contain the progress.
    const bool mustUpdate = answer.updatePopup && answer.updatePopup->blockApp && (isLateStart || !answer.progress);
    if (mustUpdate || (answer.progress && isOther())) {
        identity = Identity::otherPlayer;
        syncLog.warn(mustUpdate ? "The game server demands a newer version of the game; the next start asks the player to install it"
                                : "The game server has another progress of this player; the next start asks which to keep");
        queue.Dequeue();
        if (!mustUpdate && onOtherProgress) onOtherProgress();
        co_return;
    }
    // The state is still in the queue. Because the identity is known now, SyncProcessor will send this state as a save.
    identity = Identity::known;
    activeAt = Device::UtcTicks();
    if (!isLateStart) co_return;
    co_await NextFrame(); // Visits needs one frame to correct the effects of a wrong date
    const InitLoadData data = ReadData(answer);
    if (onLateAnswer) onLateAnswer(data);
    ProcessResponsePayload(data.responsePayloadDto);
}

void SyncProgressManager::ProcessResponsePayload(const std::optional<ResponsePayloadDto>& payload) {
    if (!app) throw NullReferenceError("App not initialized");
    if (payload)
        for (const JsonValue& record : payload->commands) ServerCommands::ParseAndExecute(app->game, app->commands, app->changes, record);
}
