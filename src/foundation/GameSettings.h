#pragma once
#include <string>
#include <vector>
#include "engine/Fields.h"
#include "foundation/Version.h"

class Log;

// Settings from content/settings.json, which is read on first use. An empty address means that there is no such server.
struct GameSettings {
    Version version;                                   // version of this program
    std::string gameServer;                            // "https://…", without a slash at the end
    std::vector<std::string> admUsers;                 // user ids that may open the developer's tools
    std::string eventsUrl;                             // the schedule of live events; if empty, content/events/calendar.json is used
    std::string remoteContentUrl, remoteContentDevUrl; // content that doesn't ship with the game: docs/content.md
    std::string store = "none";                  // where players buy in the bank: "none", "scripted", or a file like content/store.json
    std::string storePageUrl;                    // page on which players update and rate the game
    std::string reportsServer, reportsDevServer; // receive reports of how people play; developers can choose the second one
    std::string offersServer, offersKey;         // sends offers; reports to it are signed with the key, 64 hex digits
    std::string profilesServer;                  // stores how much each player has spent
    std::string levelServer;                     // for level designers; if empty, they save to the campaign's own files
    std::string avatarsServer;                   // provides pictures for rivals who have none
    std::string facebookServer, okServer;        // servers of these social networks, for names and pictures
    std::string privacyPolicyUrl;                // address on the web, or a page of our own content: "legal/privacy.{lang}.html"
    std::string termsOfUseUrl;

    static const GameSettings& Get();
    static void Set(GameSettings settings);         // for tests and tools
    static void UseStore(const std::string& store); // sets the store for this run only
    // Sets the address of all servers that have none, except for remote content and the social networks. Applies only to this
    // run.
    static void UseServer(const std::string& address);

    FIELDS(gameServer, admUsers, eventsUrl, remoteContentUrl, remoteContentDevUrl, store, storePageUrl, reportsServer, reportsDevServer,
           offersServer, offersKey, profilesServer, levelServer, avatarsServer, facebookServer, okServer, privacyPolicyUrl, termsOfUseUrl)
};

// Returns the address if secrets can be sent there (see IsSafeAddress). Otherwise logs an error and returns an empty text.
std::string OnlySafeAddress(const std::string& address, const std::string& whose, const Log& log);
