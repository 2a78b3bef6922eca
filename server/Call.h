#pragma once

#include "engine/base/Random.h"
#include "server/Accounts.h"
#include "server/Content.h"
#include "server/Refusal.h"
#include "server/people/Inhabitants.h"

// All that the server holds. Only one request at a time works on it.
struct World {
    Content content;
    Accounts accounts;
    Random random;
    std::string address;  // its own, ending in "/"
    Inhabitants inhabitants{};
    std::map<std::string, int64_t, std::less<>> lastCalls{};  // by uid, of real players since the server's start
    std::map<std::string, std::vector<int64_t>> lastLines{};  // likewise, when each last spoke in the chat
    // Told of each request that takes diamonds and doesn't say what its player was shown; it then fails.
    std::function<void(std::string_view method, int64_t taken)> onUnsaidPrice{};
};

// The fields of a request. They remember which of them its handlers have asked for.
class Fields : public Json {
public:
    Fields(const Json& all = {}) : Json(all) {}

    Json operator[](std::string_view name) const {
        asked_.emplace(name);
        return Json::operator[](name);
    }
    const std::set<std::string, std::less<>>& asked() const { return asked_; }

private:
    mutable std::set<std::string, std::less<>> asked_;
};

// Where a broadcast shows.
enum class Broadcast { marquee, upperBanner, lowerBanner };

// A letter from the server, with awards to claim. It comes once: `cause`, `due` and its receiver tell it from all
// others.
struct Mail {
    std::string cause;  // "arena"; never shown
    std::string title, from, text{};
    Json award{};            // a map of stuff, or a list of such maps
    int64_t due = 0;         // when it fell due; 0 is now, and from a request's handler that is always a new mail
    bool fireworks = false;  // when it is claimed
};

// One request, as its handlers see it. They work on copies: the account, other accounts and the area are kept
// together when no handler refuses, and otherwise none of them.
struct Call {
    World& world;
    const int64_t now;    // when it happens: server/Moment.h
    const Fields fields;  // the request's own and the common ones, with typed text decoded
    Account account;      // without a uid at the info server
    Json data = Json::object();
    // What the reply tells of the account. `property` alone is for a client that has no tables yet.
    enum class Blocks { changed, all, property, none } blocks = Blocks::changed;
    std::map<std::string, Account, std::less<>> others{};  // those that were asked for
    std::map<std::string, Area, std::less<>> areas{};

    const Content& content() const { return world.content; }
    Json table(std::string_view name) const { return world.content.table(name); }
    Json own(std::string_view name) const { return world.content.own(name); }

    // Fields. Each refuses one that is missing or unfit.
    int64_t count(std::string_view field, int64_t least, int64_t most) const;
    std::string text(std::string_view field) const;  // not empty; a number counts as its digits
    // What the player has typed, of so many characters at most. A name has one at least, and no space.
    std::string typed(std::string_view field, size_t most) const;
    std::string name(std::string_view field, size_t most) const;
    Json rowNamedBy(std::string_view field,
                    const Json& rows) const;  // `call.rowNamedBy("cid", call.table("cardconfig"))`

    // Counts `times` more of a kind in `account.today`, or refuses beyond the limit. Answers the count before.
    int64_t useDaily(std::string_view kind, int64_t limit, int64_t times = 1);
    void pay(std::string_view stuffId, int64_t count) { account.pay(stuffId, count); }
    void payAll(const Json& cost, int64_t times = 1);  // a map of stuff
    // Gives a map of stuff, and adds what it has become to the reply's list "award_show".
    void award(const Json& stuff);
    // However a request raises the level, its reply carries "lv_up".
    void gainExp(int64_t amount) { account.gainExp(amount, world.content); }
    // For tasks and achievements: `call.deed("hero_level_up", levels)`.
    void deed(std::string_view kind, int64_t times = 1) { account.deed(kind, times); }
    // Each player of the area hears it once, in the poll. A segment may end in "|" and a colour, which banners show:
    // `call.announce({name + "|yellow", " has taken the first rank!"}, Broadcast::upperBanner)`.
    void announce(const std::vector<std::string>& segments, Broadcast = Broadcast::marquee);

    // To a player of the area. A real one finds it in his mailbox with his next request, however long he is away; to a
    // made-up one nothing happens.
    void mail(std::string_view uid, const Mail&);

    // Another real player of the area, brought up to now, or the sender. Refuses any other uid. people/People.h shows
    // the made-up ones too.
    Account& player(std::string_view uid);
    const Account& savedPlayer(std::string_view uid) const;  // as before this request
    // All who have a leader there, by uid, with what this request has changed of them.
    std::vector<const Account*> playersOfArea() const;
    Area& area() { return area(account.areaId); }  // `call.area().state<Ladder>()`
    Area& area(std::string_view id);

    void reply(std::string_view key, const Json& value) { data = data.with(key, value); }
    void result(const Json& value) { reply("api_return", value); }
};
