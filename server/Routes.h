#pragma once

#include <concepts>
#include <functional>
#include <optional>

#include "rules/Regrowth.h"
#include "rules/Requests.h"
#include "server/Activities.h"
#include "server/Call.h"

struct Guild;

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
    // `[](const Account&, const Content&)`, and a third parameter `const Area&` if it looks at the area.
    class View {
    public:
        template <std::invocable<const Account&, const Content&> F>
        View(F show)
            : show_([show](const Account& of, const Content& content, const Area&) -> Json {
                  return show(of, content);
              }) {}
        template <std::invocable<const Account&, const Content&, const Area&> F>
        View(F show) : show_(std::move(show)), readsArea(true) {}
        View() = default;

        // Without an area: as in one where nothing has happened yet.
        Json operator()(const Account&, const Content&, const Area& = {}) const;

    private:
        std::function<Json(const Account&, const Content&, const Area&)> show_;

    public:
        bool readsArea = false;
    };
    using Clockwork = std::function<void(const TimePassed&)>;
    using Giver = std::function<void(Account&, const Content&, const std::string& stuffId, int64_t count)>;
    using NextDue = std::function<std::optional<int64_t>(const Area&, int64_t since)>;

    // Several families may add to one request, as they do to the base data; they run in the order of adding.
    void on(Request request, Handler handler) { handlers.emplace(request, std::move(handler)); }

    // For what grows back or runs out. It runs before every request, and what it does is saved only with a change
    // that a handler makes: it must come to the same end when it runs again.
    void asTimePasses(Clockwork clockwork) { clockworks.push_back(std::move(clockwork)); }
    // For what turns over each day: once, however many days have passed, and for a new account. By then `day` is the
    // new day and the counts of `today` are gone.
    void atMidnight(Clockwork clockwork) { dailyAt(0, std::move(clockwork)); }
    void dailyAt(int hour, Clockwork);

    // What falls due for a whole area: each moment once, in order of time, before any request of the area and also
    // after a month without one. `call.now` is that moment, and `call.account` nobody with only the `areaId`. What it
    // changes and mails is saved apart from the request. An area begins with its first request.
    void areaDailyAt(int hour, Handler work);
    // `next` answers the first moment after `since` at which something falls due, if any. What it names too late, such
    // as the arrival of a march that was entered after its time, counts as due at `since`, and is asked for again until
    // `work` has ended it.
    void areaWhenDue(NextDue next, Handler work) { areaClockworks.push_back({std::move(next), std::move(work)}); }

    // The family's part of the full account, on top of those before it in the list. It may take a third parameter
    // `Area&`, to change the area as well.
    template <class F>
    void whenFull(F fill) {
        if constexpr (std::invocable<F, Account&, const Content&, Area&>)
            fills.push_back(std::move(fill));
        else
            fills.push_back([fill](Account& account, const Content& content, Area&) { fill(account, content); });
    }

    // For what the player is told once, in whatever reply comes next: `tell` adds it to "property", and forgets it. A
    // lost reply brings it again.
    void once(Handler tell) { news.push_back(std::move(tell)); }

    // What made-up players do of themselves for the guilds that they are in, or for none; `call.now` is when. It may
    // refuse, and `call.account` is somebody else.
    using GuildDeed = std::function<void(Call&, const Doing&)>;
    void guildHabit(const Habit& habit, GuildDeed deed) { guildHabits.push_back({habit, std::move(deed)}); }
    // The family's part of the guild that a full account leads.
    void whenGuildIsFull(std::function<void(Call&, Guild&)> fill) { guildFills.push_back(std::move(fill)); }

    std::multimap<Request, Handler> handlers;
    std::vector<Handler> news;
    struct AreaClockwork {
        NextDue next;
        Handler work;
    };

    // Members of a reply's data that show a part of the account, such as an inventory. Each is sent whole, and
    // whenever a request has changed it: handlers never send them. Who changes what another player's blocks show sets
    // `call.player(uid).changedByOthers`.
    std::map<std::string, View> blocks;
    std::map<std::string, View> property;   // members of "property", which every reply carries
    std::map<std::string, View> redPoints;  // members of its "red_point"
    // The leaderboards. `show` answers the first places and the sender's: server/families/social/Boards.h.
    struct Board {
        std::string category, type;
        std::function<Json(Call&)> show;
    };
    std::vector<Board> boards;
    // Stuff that is not simply counted, by its id or type word: a hero, a weapon.
    std::map<std::string, Giver, std::less<>> givers;
    // Game days from which an account's own events count, by the "since" of content/server/events.json; 0 until then.
    std::map<std::string, std::function<int64_t(const Account&)>, std::less<>> ownDays;
    // What the event hub lists beyond the rows of its content, by id: server/Activities.h.
    std::map<std::string, Activity, std::less<>> activities;
    // Who answers `ActiveGetAward` where its "award_type" is no activity's id, or that activity's awards are not its
    // own.
    std::map<std::string, Handler, std::less<>> claims;
    std::vector<Clockwork> clockworks;
    std::vector<AreaClockwork> areaClockworks;
    std::vector<std::function<void(Account&, const Content&, Area&)>> fills;
    std::vector<std::pair<Habit, GuildDeed>> guildHabits;
    std::vector<std::function<void(Call&, Guild&)>> guildFills;
};

const Routes& allRoutes();

// As the client's timers do, but at the cap no time is saved up: the next comes a whole period after one is spent.
void growBack(int64_t& count, int64_t& lastStep, int64_t now, const Regrowth&);

// Makes the account that of a veteran at the highest level who has some of everything that the tables hold.
void makeFull(Account&, const Content&, Area&);
