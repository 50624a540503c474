#pragma once
#include <variant>
#include "commands/sync/LocalUserId.h"
#include "commands/sync/ServerCommands.h"
#include "commands/sync/SyncService.h"
#include "foundation/QueueActionExecutor.h"

// Keeps the player in step with the game server: asks it at the start who plays, sends the newest state with the journal's
// entries after each change, and runs the commands that come back.
//
//     SyncProgressManager sync(platform, folder, save, http);             // the request is under way from here on
//     auto load = co_await sync.InitialLoadPlayer();                      // an error, or the player
//     playerProxy.SetPlayer(…); changes.BeginJournal(sync.HasServer());
//     sync.SetApp(game, commands, changes);
//     sync.ProcessResponsePayload(…);
//
// Without a server address in the settings nothing is ever sent, and nobody waits.

struct InitLoadData {
    std::optional<ResponsePayloadDto> responsePayloadDto;
    std::optional<InitUpdatePopupDto> updatePopup;
    std::optional<InitAfterUpdateDto> afterUpdate;
    std::optional<DeveloperToolsDto> developerTools;
};

struct InitialLoadError {
    bool isNetworkError = false;
    std::string message;
};
struct InitialLoadResult {
    std::unique_ptr<Player> player;                    // null: the server demands an update first
    std::unique_ptr<Player> servers;                   // another one, of the game server's: the player has to choose
    bool firstStart = false;
    std::optional<InitLoadData> data;                  // when the server answered
};
using InitialLoad = std::variant<InitialLoadError, InitialLoadResult>;

class SyncProgressManager : public Owner {
public:
    static constexpr float waitOnSyncError = 5;        // seconds until a save is sent again after a lost connection
    static constexpr float syncCooldown = 0.25f;       // what changes at once travels at once

    // `setUserId`: what the outside services shall call this player.
    SyncProgressManager(const Platform& platform, std::string dataFolder, PlayerSave& save, HttpClient& http,
                        std::function<void(const std::string&)> setUserId = {});
    ~SyncProgressManager() override;
    std::string Describe() const override { return "SyncProgressManager"; }

    const Player* PlayedHere() const { return local ? local->player.get() : nullptr; }         // last, until the player is chosen
    void RetryInit();
    Task<InitialLoad> InitialLoadPlayer();
    // Which of the two is played. The other one stays in a file beside the save.
    void KeepDevices(InitialLoadResult& load);
    void KeepServers(InitialLoadResult& load);
    void SetApp(const CommandContext& game, CommandsModule& commands, PlayerChanges& changes);

    // Does anything ever travel? Without an address in the settings nothing does.
    bool HasServer() const { return !save.UsesZeroPlayer() && platform.isCanSyncUser && !platform.isAnonymous && !serverAddress.empty(); }
    void SyncPlayerProgress(const PlayerDto& dto, bool forceSync);
    void ProcessResponsePayload(const std::optional<ResponsePayloadDto>& payload);

    // Each state has a number. A state is safe once the game server has it; without a server every state is.
    int LatestState() const { return offered; }
    bool IsSafe(int state) const { return !HasServer() || stored >= state; }

    // The start-up answer, where the game had to begin without it. The server's commands run by themselves.
    std::function<void(const InitLoadData&)> onLateAnswer;

    SyncService syncService;                           // competitions ask the same server
    std::string socialUserId;                          // empty: none

private:
    struct InitUserTaskResult {
        std::optional<PlayerDto> dto;                  // none: a new user
        std::string userId;
        std::string socialUserId;
        InitLoadData data;
        std::string Account() const;
    };
    struct SyncProgress {
        int number = 0;                                // which state was offered
        std::shared_ptr<const PlayerDto> state;
    };
    struct App {
        const CommandContext& game;
        CommandsModule& commands;
        PlayerChanges& changes;
    };
    // A player who began without the server may not be the one that the server knows.
    enum class Acquaintance { known, unknown, somebodyElse };

    void ReadLocal();
    bool IsOfDevice() const;
    bool IsTheirs(const std::string& savedId, const InitUserTaskResult& answer) const;
    void RunInitUserTask();
    Task<InitUserTaskResult> InitUserFromServer();
    Task<AuthDto> GetAuth();
    InitReq MakeInitReq(std::optional<std::string> localProgress) const;
    bool IsMissingThere(const Player& here, const Player& there) const;
    void LookForSaveOf(const InitUserTaskResult& answer);
    void ChoosePlayer(const InitUserTaskResult& answer, InitialLoadResult& result);
    void StoreUserId(const std::string& userId);

    Task<> SyncProcessor(SingleItemExecutorQueue<SyncProgress>& queue);
    Task<> Save(const SyncProgress& sent, SingleItemExecutorQueue<SyncProgress>& queue);
    Task<> GetAcquainted(const SyncProgress& sent, SingleItemExecutorQueue<SyncProgress>& queue);

    const Platform& platform;
    const std::string dataFolder;
    PlayerSave& save;
    std::string serverAddress;                         // empty: offline
    LocalUserIdProperty localUserIdProperty;
    std::function<void(const std::string&)> setUserId;

    std::optional<PlayerSave::Loaded> local;           // until the player is chosen
    std::exception_ptr localError;                     // a save that can neither be read nor set aside
    std::optional<Pending<InitUserTaskResult>> initUserTask;
    std::optional<App> app;
    Acquaintance acquaintance = Acquaintance::unknown;
    int offered = 0, stored = -1;                      // the newest states; 0 is that of the start
    QueueActionExecutor<SyncProgress> syncExecutor;
};
