#pragma once
#include <memory>
#include <typeindex>
#include <unordered_map>

class CommandsModule;
class CommandsOldModule;
class GameDataModel;
class Player;
class PlayerChanges;
class PlayerProxy;
class SyncProgressManager;
struct CommandContext;
struct FlyHub;
struct GameFlow;
struct LevelSource;
struct Platform;

// Everything that a screen can use. Each screen passes it to the screens that it opens. The game has a single App, created in src/app;
// tests create their own.
//
//     app.player().items.GetCoins()
//     app.commands->ExecuteOrFail(TransferPiggyCoinsCommand{600})  commands/core/CommandsModule.h
//     app.Get<Shop>().MaybeOpenBank(app, this)                     ui/services/Shop.h
struct App {
    PlayerProxy& playerProxy;
    const Platform& platform;
    FlyHub& flyHub;

    // The game sets all members below. A test only sets those that its screens need.
    const GameDataModel* model = nullptr;
    CommandContext* game = nullptr;
    PlayerChanges* changes = nullptr;
    CommandsModule* commands = nullptr;
    CommandsOldModule* commandsOld = nullptr;
    SyncProgressManager* sync = nullptr;
    LevelSource* levels = nullptr;
    GameFlow* flow = nullptr;

    const Player& player() const;

    // Another feature's service, by its interface in ui/services. Until the owning feature has registered its implementation, this is
    // the interface's own default, which does nothing and has nothing to show.
    template<class Service> Service& Get() const {
        static Service silent;
        auto found = services.find(typeid(Service));
        return found == services.end() ? silent : *static_cast<Service*>(found->second.get());
    }
    template<class Service> void Register(std::shared_ptr<Service> own) { services[typeid(Service)] = std::move(own); }
    // For a service that lives longer than this App.
    template<class Service> void Register(Service& own) { Register(std::shared_ptr<Service>(std::shared_ptr<void>(), &own)); }
    std::unordered_map<std::type_index, std::shared_ptr<void>> services;
};
