#pragma once
#include <string>
#include <vector>
#include "engine/Fields.h"
#include "foundation/Version.h"

class Log;

// What is decided outside the code: content/settings.json, read on first use. An empty address means that there is none.
struct GameSettings {
    Version version;                            // of this program
    std::string gameServer;                     // "https://…", without a slash at the end
    std::vector<std::string> admUsers;          // user ids that may open the developer's tools
    std::string eventsUrl;                      // where the live events are planned; empty: by content/events/calendar.json
    std::string remoteContentUrl, remoteContentDevUrl;              // content that doesn't ship with the game: docs/content.md
    std::string store = "none";                 // where the bank buys: "none", "scripted", or a file like content/store.json
    std::string storePageUrl;                   // where updates and stars are
    std::string reportsServer, reportsDevServer;            // hear what is played; the second one where a developer chooses it
    std::string offersServer, offersKey;                 // hears the same, signed with the key (64 hex digits), and answers with offers
    std::string profilesServer;                             // knows what each player has spent
    std::string levelServer;                                // of the level designers; empty: they save the campaign's own texts
    std::string avatarsServer;                              // has pictures for rivals without one
    std::string facebookServer, okServer;                   // of these networks, for names and pictures
    std::string privacyPolicyUrl;               // on the web, or a page of our own content: "legal/privacy.{lang}.html"
    std::string termsOfUseUrl;

    static const GameSettings& Get();
    static void Set(GameSettings settings);     // for tests and tools
    static void UseStore(const std::string& store);                 // for this run
    static void UseServer(const std::string& address);              // the same one for everything that has none yet; for this run

    FIELDS(gameServer, admUsers, eventsUrl, remoteContentUrl, remoteContentDevUrl, store, storePageUrl, reportsServer, reportsDevServer,
           offersServer, offersKey, profilesServer, levelServer, avatarsServer, facebookServer, okServer, privacyPolicyUrl, termsOfUseUrl)
};

// For what mayn't travel in the open. An address that isn't safe is told in the log, and counts as none.
std::string OnlySafeAddress(const std::string& address, const std::string& whose, const Log& log);
