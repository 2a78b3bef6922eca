#pragma once

#include "rules/Regrowth.h"
#include "rules/Requests.h"
#include "server/Call.h"

// An account while it is brought up to the present, before a request sees it.
struct TimePassed {
    Account& account;
    const Content& content;
    int64_t since, now;  // for a new account, since 1970
};

// What the server does for each request, and what it says of an account. Each family adds its rows in a function
// `void addArena(Routes&)` of its own file, which families/Families.cpp lists.
struct Routes {
    using Handler = std::function<void(Call&)>;
    using View = std::function<Json(const Account&, const Content&)>;
    using Clockwork = std::function<void(const TimePassed&)>;
    using Giver = std::function<void(Account&, const Content&, const std::string& stuffId, int64_t count)>;
    using Fill = std::function<void(Account&, const Content&)>;

    // Several families may add to one request, as they do to the base data; they run in the order of adding.
    void on(Request request, Handler handler) { handlers.emplace(request, std::move(handler)); }

    // For what grows back or runs out. It runs before every request, and what it does is saved only with a change
    // that a handler makes: it must come to the same end when it runs again.
    void asTimePasses(Clockwork clockwork) { clockworks.push_back(std::move(clockwork)); }
    // For what turns over each day: once, however many days have passed, and for a new account. By then `day` is the
    // new day and the counts of `today` are gone.
    void atMidnight(Clockwork clockwork) { dailyAt(0, std::move(clockwork)); }
    void dailyAt(int hour, Clockwork);

    // The family's part of the full account, on top of those before it in the list.
    void whenFull(Fill fill) { fills.push_back(std::move(fill)); }

    std::multimap<Request, Handler> handlers;
    // Members of a reply's data that show a part of the account, such as an inventory. Each is sent whole, and
    // whenever a request has changed it: handlers never send them.
    std::map<std::string, View> blocks;
    std::map<std::string, View> property;   // members of "property", which every reply carries
    std::map<std::string, View> redPoints;  // members of its "red_point"
    // Stuff that is not simply counted, by its id or type word: a hero, a weapon.
    std::map<std::string, Giver, std::less<>> givers;
    std::vector<Clockwork> clockworks;
    std::vector<Fill> fills;
};

const Routes& allRoutes();

// As the client's timers do, but at the cap no time is saved up: the next comes a whole period after one is spent.
void growBack(int64_t& count, int64_t& lastStep, int64_t now, const Regrowth&);

// Makes the account that of a veteran at the highest level who has some of everything that the tables hold.
void makeFull(Account&, const Content&);
