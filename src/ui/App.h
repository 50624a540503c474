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

// What every screen may ask for, handed on from screen to screen. src/app makes the one there is; tests make their own.
//
//     app.player().items.GetCoins()
//     app.commands->ExecuteOrFail(TransferPiggyCoinsCommand{600})  commands/core/CommandsModule.h
//     app.Get<Shop>().MaybeOpenBank(app, this)                     ui/services/Shop.h
struct App {
    PlayerProxy& playerProxy;
    const Platform& platform;
    FlyHub& flyHub;

    // What follows is set for every screen but the small counters, which do without.
    const GameDataModel* model = nullptr;
    CommandContext* game = nullptr;
    PlayerChanges* changes = nullptr;
    CommandsModule* commands = nullptr;
    CommandsOldModule* commandsOld = nullptr;
    SyncProgressManager* sync = nullptr;
    LevelSource* levels = nullptr;
    GameFlow* flow = nullptr;

    const Player& player() const;

    // What another feature does, by its interface in ui/services. Each interface is silent by itself: it answers "nothing
    // there" until the feature that owns it has plugged in its own.
    template<class Service> Service& Get() const {
        static Service silent;
        auto found = services.find(typeid(Service));
        return found == services.end() ? silent : *static_cast<Service*>(found->second.get());
    }
    template<class Service> void Plug(std::shared_ptr<Service> own) { services[typeid(Service)] = std::move(own); }
    // For a service that lives longer than this App.
    template<class Service> void Plug(Service& own) { Plug(std::shared_ptr<Service>(std::shared_ptr<void>(), &own)); }
    std::unordered_map<std::type_index, std::shared_ptr<void>> services;
};
