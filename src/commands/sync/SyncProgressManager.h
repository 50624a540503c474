#pragma once
#include <variant>
#include "commands/sync/LocalUserId.h"
#include "commands/sync/ServerCommands.h"
#include "commands/sync/SyncService.h"
#include "foundation/async/QueueActionExecutor.h"

// Keeps the player in sync with the game server: asks it at the start who is playing, sends the newest state with the journal's
// entries after each change, and runs the commands that the server returns.
//
//     SyncProgressManager sync(platform, folder, save, http);             // sends the first request
//     auto load = co_await sync.InitialLoadPlayer();                      // an error, or the player
//     playerProxy.SetPlayer(…); changes.BeginJournal(sync.HasServer());
//     sync.SetApp(game, commands, changes);
//     sync.ProcessResponsePayload(…);
//
// Without a server address, from the web page or the settings, nothing is ever sent, and the game doesn't wait for anything.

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
    std::unique_ptr<Player> player;  // null: the server demands an update first
    std::unique_ptr<Player> servers; // set if the game server has another state: the player has to choose
    bool firstStart = false;
    std::optional<InitLoadData> data; // set if the server has answered
};
using InitialLoad = std::variant<InitialLoadError, InitialLoadResult>;

class SyncProgressManager : public Owner {
public:
    static constexpr float waitOnSyncError = 5;  // seconds until a save is sent again after a lost connection
    static constexpr float syncCooldown = 0.25f; // seconds; changes within this time are sent together

    // After this many seconds without a press, the player may have played on another device meanwhile: opening the game there and
    // winning or buying something takes about that long. Players who are still here usually press something sooner, because the
    // board shows them a possible move.
    static constexpr int longestRest = 30;

    // `setUserId` passes this player's id to the external services.
    SyncProgressManager(const Platform& platform, std::string dataFolder, PlayerSave& save, HttpClient& http,
                        std::function<void(const std::string&)> setUserId = {});
    ~SyncProgressManager() override;
    std::string Describe() const override { return "SyncProgressManager"; }

    // The player saved on this device; null as soon as InitialLoadPlayer has chosen a player.
    const Player* LocalPlayer() const { return local ? local->player.get() : nullptr; }
    void RetryInit();
    Task<InitialLoad> InitialLoadPlayer();
    // Choose with which of the two states the game continues. The other one is kept in a file beside the save.
    void ChooseLocalPlayer(InitialLoadResult& load);
    void ChooseServerPlayer(InitialLoadResult& load);
    void SetApp(const CommandContext& game, CommandsModule& commands, PlayerChanges& changes);

    // Whether the game sends anything to a server. It never does without a server address.
    bool HasServer() const { return !save.UsesZeroPlayer() && platform.isCanSyncUser && !platform.isAnonymous && !serverAddress.empty(); }
    void SyncPlayerProgress(const PlayerDto& dto, bool forceSync);
    void NotePress(); // call it when the player presses something
    void ProcessResponsePayload(const std::optional<ResponsePayloadDto>& payload);

    // Each state has a number. A state is safe as soon as the game server has it. Without a server, every state counts as safe.
    int LatestState() const { return offered; }
    bool IsSafe(int state) const { return !HasServer() || stored >= state; }

    // If the game had to start without the server, this is called with the server's first answer, before the commands in it run.
    std::function<void(const InitLoadData&)> onLateAnswer;
    // Called if the server has another progress: from another device, or from an old backup. From then on nothing is sent, and the
    // next start asks which progress to keep.
    std::function<void()> onOtherProgress;

    SyncService syncService;  // public, because competitions use it for their requests
    std::string socialUserId; // empty if the player has none

private:
    struct InitUserTaskResult {
        std::optional<PlayerDto> dto; // none: a new user
        std::string userId;
        std::string socialUserId;
        InitLoadData data;
        std::string Account() const;
    };
    struct SyncProgress {
        int number = 0; // the state's number, as in `offered`
        std::shared_ptr<const PlayerDto> state;
    };
    struct App {
        const CommandContext& game;
        CommandsModule& commands;
        PlayerChanges& changes;
    };
    // Whether the server has the progress with which this game continues. After a start without the server this is unknown. After
    // `longestRest` seconds without a press it is doubtful, because the player may have played on another device.
    enum class Identity { known, doubtful, unknown, otherPlayer };

    void ReadLocal();
    bool IsOfDevice() const;
    bool IsTheirs(const std::string& savedId, const InitUserTaskResult& answer) const;
    void RunInitUserTask();
    Task<InitUserTaskResult> InitUserFromServer();
    Task<AuthDto> GetAuth();
    InitReq MakeInitReq(std::optional<std::string> localProgress) const;
    void LookForSaveOf(const InitUserTaskResult& answer);
    void ChoosePlayer(const InitUserTaskResult& answer, InitialLoadResult& result);
    void StoreUserId(const std::string& userId);

    Task<> SyncProcessor(SingleItemExecutorQueue<SyncProgress>& queue);
    Task<> Save(const SyncProgress& sent, SingleItemExecutorQueue<SyncProgress>& queue);
    Task<> CheckIdentity(const SyncProgress& sent, SingleItemExecutorQueue<SyncProgress>& queue);
    bool HadBefore(const Player& there) const;
    void DoubtAfterRest();

    const Platform& platform;
    const std::string dataFolder;
    PlayerSave& save;
    std::string serverAddress; // empty: offline
    LocalUserIdProperty localUserIdProperty;
    std::function<void(const std::string&)> setUserId;

    std::optional<PlayerSave::Loaded> local; // the save on this device; none as soon as the player is chosen
    std::exception_ptr localError;           // set if the save is damaged and couldn't be renamed
    std::optional<Pending<InitUserTaskResult>> initUserTask;
    std::optional<App> app;
    Identity identity = Identity::unknown;
    bool wasRefused = false;               // the server has refused a save as outdated and hasn't stored any since then
    std::shared_ptr<const PlayerDto> seen; // the last state that the server is known to have had; null: none
    int64_t activeAt = 0;                  // when the player last pressed something or the server replied, in ticks
    // Numbers of the newest state that was queued, and of the newest one that the server has stored. 0: the state at the start;
    // −1: none.
    int offered = 0, stored = -1;
    QueueActionExecutor<SyncProgress> syncExecutor;
};
