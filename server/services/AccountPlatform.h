#pragma once

#include <functional>
#include <map>

#include "engine/base/Json.h"
#include "engine/base/Url.h"
#include "server/net/HttpServer.h"

struct World;

// Plays the account platform: guests, accounts by mail address or mobile number, and their tokens. Passwords and tokens
// are saved only as hashes; mobile codes are not saved, and go to the console instead of a phone. To hash a password
// takes long, and is left to the HTTP server's second thread.
class AccountPlatform {
public:
    AccountPlatform(World&, std::string signingKey, std::string passwordKey);

    static bool serves(std::string_view path);
    HttpServer::Answer answer(std::string_view path, std::string_view query, int64_t now);  // at a path that it serves

    // For the info server: the open id of the user whose token that is; empty for any other token.
    static std::string openIdOf(const World&, std::string_view uid, std::string_view token, int64_t now);
    static bool isItsOpenId(std::string_view);

    std::function<void(const std::string& line)> console;

private:
    struct Errand;
    struct Secrets;
    struct Code {
        std::string digits;
        int64_t until = 0, triesLeft = 0;
        bool confirmed = false;
    };

    HttpServer::Answer run(const QueryFields&, std::string_view path, int64_t now, const std::shared_ptr<Secrets>&);

    World& world_;
    const std::string signingKey_, passwordKey_;
    std::map<std::string, Code> codes_;  // by calling code and number
};
