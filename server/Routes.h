#pragma once

#include "engine/base/Random.h"
#include "rules/Requests.h"
#include "server/Accounts.h"
#include "server/Content.h"
#include "server/Refusal.h"

// All that the server holds. Only one request at a time works on it.
struct World {
    Content content;
    Accounts accounts;
    Random random;
    std::string address;  // its own, ending in "/"
};

// One request, as its handlers see it.
struct Call {
    World& world;
    const int64_t now;
    const Json fields;  // the request's own and the common ones, with typed text decoded
    Account account;    // a copy, which is kept when no handler refuses; without a uid at the info server
    Json data = Json::object();
    enum class Blocks { changed, all, none } blocks = Blocks::changed;  // none: the client has no tables yet

    Json table(std::string_view name) const { return world.content.table(name); }
    Json own(std::string_view name) const { return world.content.own(name); }

    void reply(std::string_view key, const Json& value) { data = data.with(key, value); }
    void result(const Json& value) { reply("api_return", value); }
    // Gives a map of stuff and shows it to the player.
    void award(const Json& stuff) {
        account.give(stuff, world.content);
        reply("award_show", stuff);
    }
};

// What the server does for each request, and what it says of an account. Each family of requests adds its rows.
struct Routes {
    using Handler = std::function<void(Call&)>;
    using View = std::function<Json(const Account&, const Content&)>;

    // Several families may add to one request, as they do to the base data; they run in the order of adding.
    void on(Request request, Handler handler) { handlers.emplace(request, std::move(handler)); }

    std::multimap<Request, Handler> handlers;
    // Members of a reply's data that show a part of the account, such as an inventory. Each is sent whole, and
    // whenever a request has changed it: handlers never send them.
    std::map<std::string, View> blocks;
    std::map<std::string, View> redPoints;  // members of "red_point"
};

Routes allRoutes();
