#pragma once

#include <string>
#include <vector>

#include "config.h"
#include "rules/Payments.h"

// What an installation may change, in its settings file or with `--set name=value`, under the names of these members.
struct AppSettings {
    std::string infoUrl;                        // the info server; empty: the local game server
    std::string testInfoUrl;                    // on this info server, errors show their trace to the player
    std::string defaultEdition = "standalone";  // `MYPlatform` when the host names none; selects no channel
    std::string signKey = DEFAULT_SIGN_KEY;     // signs requests; never sent, shown or logged
    std::string MD5KEY = DEFAULT_MD5KEY;        // enciphers the shipped and the cached tables
    double requestTimeout = 15;                 // seconds
    double downloadTimeout = 30;                // seconds, for tables and packages
    bool BTrace = false;                        // errors show their trace on any server
    int featureLevel = 1;                       // features that are tagged with a higher one stay hidden

    // The account platform: its address (empty: the info server's), and the keys that sign and encode passwords.
    std::string QX_URL;
    std::string QX_KEY = DEFAULT_QX_KEY;
    std::string QX_PASSWORD_KEY = DEFAULT_QX_PASSWORD_KEY;

    // The payment platform: its address (empty: the info server's) and the key that signs card payments.
    std::string QX_CHARE_URL;
    std::string myCardKey = Payments::defaultMyCardKey;
    std::string storeProductPrefix = Payments::defaultProductPrefix;  // begins the app store's product ids

    // The trial editions, which ship without the later campaign's art: their ids, the hosts of that package and of its
    // version file (empty: the info server), and its size in MB.
    std::vector<std::string> restEditions{"android_trial1", "android_trial2", "android_trial3"};
    std::string restContentUrl, restUpdateUrl;
    double restPackageSize = 10;
};
