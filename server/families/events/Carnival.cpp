// The carnival of a player's first days: tasks of up to four kinds a day, and a grand prize that grows with them.

#include <algorithm>

#include "rules/Calendar.h"
#include "server/Routes.h"
#include "server/families/battles/Arenas.h"
#include "server/families/battles/Campaign.h"
#include "server/families/heroes/Army.h"
#include "server/families/heroes/Temple.h"
#include "server/families/leader/Leader.h"

namespace {

constexpr std::string_view id = "open_server_happy", grandPrize = "grand_prize";

// Whether it is reached is kept beside the number, since it can't be told from the number alone: a
// level has to rise to its need, a rank has to fall to it.
struct Progress {
    int64_t now = 0;
    bool reached = false;
};

Progress counted(int64_t now, int64_t need) {
    return {now, now >= need};
}

// Takes a map and looks at its values only. Heroes of the stages 2, 3 and 5 with a least of 3
// count as 2.
int64_t countWith(const auto& all, auto level, int64_t least) {
    return std::ranges::count_if(all, [&](const auto& one) { return level(one.second) >= least; });
}

// The row's "need_meet" is the level that each hero, weapon or god must have, and `need` is how
// many of them must have it: 3 and 5 under "card_star" ask for three heroes of five stars if
// `need` is the 3. A missing "need_meet" is 0.
Progress progressOf(const Account& account, std::string_view category, int64_t need, const Json& row) {
    const Army& army = account.state<Army>();
    const auto& gods = account.state<Temple>().gods;
    const int64_t least = row["need_meet"].toInt();
    const auto with = [&](const auto& all, auto level) { return counted(countWith(all, level, least), need); };
    if (category == "lv_up") return counted(account.property.lv, need);
    // The comparison becomes 1 or 0, so a need above 1 could never be met here.
    if (category.ends_with("_dungeon"))
        return counted(account.state<Campaign>().starsOf(row["room"].needText()) > 0, need);
    if (category == "card_stage") return with(army.heroes, [](const Army::Hero& hero) { return hero.stage; });
    if (category == "card_star") return with(army.heroes, [](const Army::Hero& hero) { return hero.star; });
    if (category == "god_lv") return with(gods, [](const Temple::God& god) { return god.lv; });
    if (category == "god_star") return with(gods, [](const Temple::God& god) { return god.star; });
    if (category == "pvp_win") return counted(amountIn(account.deeds.total, "arena_win"), need);
    // The smaller rank is the better one, so this can't go through `counted`. With a need of 100,
    // a rank of 80 and a best rank of 120 give 80, which is reached. A rank of 0 must not pass as
    // better than the first, hence the check for more than 0.
    if (category == "pvp_rank") {
        const auto& standings = account.state<ArenaStandings>().of;
        const auto standing = standings.find(std::string(ArenaTraits::of(Arena::single).word));
        if (standing == standings.end()) return {};
        // He may have come up without a win, when others left the ladder.
        const int64_t best = std::min(standing->second.rank, standing->second.bestRank);
        return {best, best > 0 && best <= need};
    }
    if (category == "wep_lv") return with(army.weapons, [](const Army::Gear& weapon) { return weapon.lv; });
    if (category == "wep_refine") return with(army.weapons, [](const Army::Gear& weapon) { return weapon.refinelv; });
    // Any category that isn't named above ends here and is measured by the highest max_lv among
    // the god weapons, 0 if there are none. A new category needs its own case before this line.
    int64_t best = 0;
    for (const auto& [uid, weapon] : account.state<Leader>().godWeapons) best = std::max<int64_t>(best, weapon.max_lv);
    return counted(best, need);
}

// By "category/number", in the order of the content; the day on which each opens is its `fromDay`.
Offers tasksOf(const Account& account, const Content& content, const Events::Window&) {
    Offers tasks;
    int64_t day = 0;
    for (const auto& [dayId, categories] : content.own("carnival").need("days").members()) {
        // The day is the place in the content; the key `dayId` plays no part in it.
        ++day;
        for (const auto& [category, rows] : categories.members())
            for (const Json& row : rows.items()) {
                const int64_t need = row["need_cnt"].toInt(1);
                const Progress progress = progressOf(account, category, need, row);
                // The number runs on through all days and categories: after two tasks on the first
                // day, the next is number 3. A task put in between therefore changes the ids of
                // all that follow it.
                const std::string number = std::to_string(tasks.size() + 1);
                tasks.push_back({.id = category + '/' + number,
                                 .award = row["award"],
                                 .reached = progress.reached,
                                 .row = row,
                                 .state =
                                     [=] {
                                         // Called after the loop has gone on, so it holds copies
                                         // of the need and the progress.
                                         return Json{{"need_cnt", need}, {"now_cnt", progress.now}};
                                     },
                                 .fromDay = day});
            }
    }
    return tasks;
}

// Counts from 1 in whole days since the window's start, not by midnights: 30 hours after it is day
// 2. Past the last day of the content it stays at that day.
int64_t dayOf(const Json& rules, const Events::Window& window, int64_t now) {
    return std::min<int64_t>((now - window.start) / Calendar::day + 1, int64_t(rules.need("days").size()));
}

int64_t prizeFrom(const Json& rules, const Events::Window& window) {
    return window.start + rules.need("grand_prize_after").needInt() * Calendar::day;
}

// `value` is what has been earned so far, and -1 for the next step and its value means that no
// step is left. `most` and `mostValue` are those of the last step.
struct Prize {
    int64_t reached = 0, value = 0, nextStep = -1, nextValue = -1, most = 0, mostValue = 0;
};

Prize prizeFor(const Json& rules, const Offers& tasks) {
    // What was claimed counts on, even if its heroes or weapons are gone since.
    Prize prize{.reached =
                    std::ranges::count_if(tasks, [](const Offer& task) { return task.reached || task.claimed; })};
    // The steps must rise in the content, as each one reached overwrites the value before it and
    // the last one read counts as the most. With steps 10, 20 and 30 worth 5, 10 and 20, 23 tasks
    // give a value of 10, a next step of 30 and a next value of 20.
    for (const auto& [step, value] : rules.need("grand_prize").need("steps").members()) {
        prize.most = Json(step).toInt();
        prize.mostValue = value.toInt();
        if (prize.reached >= prize.most)
            prize.value = prize.mostValue;
        else if (prize.nextStep < 0)
            prize.nextStep = prize.most, prize.nextValue = prize.mostValue;
    }
    return prize;
}

// Also true for a player who takes no part, so that nobody is offered a prize from an event that
// isn't his.
bool hasPrize(const Account& account) {
    const Participation* part = Activities::partOf(account, id);
    return !part || amountIn(part->taken, grandPrize) > 0;
}

Json awardOf(const Json& rules, int64_t value) {
    return {{rules["grand_prize"]["item"].needText(), value}};
}

void tellCarnival(Call& call) {
    const Participation* part = Activities::partOf(call.account, id);
    // The answer to a new day comes through here as well, and a player outside the carnival gets
    // nothing added to it.
    if (!part) return;
    const Events::Window window = part->window();
    const Json rules = call.own("carnival");
    const Offers tasks = Activities::offersOf(call.account, call.content(), id);
    const Json rows = rowsOf(tasks);

    std::vector<Json> names, days;
    // One index for the flat list of rows, though the loops are nested. It fits only because
    // tasksOf walks days, categories and rows in the same order and leaves none out; change both
    // together.
    size_t place = 0;
    for (const auto& [dayId, categories] : rules["days"].members()) {
        names.push_back(dayId);
        std::vector<Json> kinds;
        for (const auto& [category, list] : categories.members()) {
            std::vector<Json> awards;
            for (size_t i = 0; i < list.size(); ++i) awards.push_back(rows[place++]);
            kinds.push_back({{"name", category}, {"award", Json::array(awards)}});
        }
        days.push_back(Json::array(kinds));
    }
    const Prize prize = prizeFor(rules, tasks);
    // "point" is the full number of tasks, while "now_cnt" stops at the last step: 34 tasks with a
    // last step of 30 are told as 34 and 30.
    call.reply("joy_info", {{"day", dayOf(rules, window, call.now)},
                            {"point", prize.reached},
                            {"award_time", prizeFrom(rules, window)},
                            {"day_name", Json::array(names)},
                            {"day_joy", Json::array(days)},
                            {"final_point_info",
                             {{"award_item", rules["grand_prize"]["item"]},
                              {"max_value", prize.mostValue},
                              {"max_cnt", prize.most},
                              {"now_cnt", std::min(prize.reached, prize.most)},
                              {"award_value", prize.value},
                              {"next_cnt", prize.nextStep},
                              {"next_value", prize.nextValue},
                              {"has_got", hasPrize(call.account)}}}});
}

void claimTask(Call& call) {
    const int64_t today = dayOf(call.own("carnival"), Activities::partOf(call, id).window(), call.now);
    const std::string asked = call.text("award_id");
    // Only the task asked for can fail here. An id that no task has passes this loop and is left
    // to Activities::claim.
    for (const Offer& task : Activities::offersOf(call.account, call.content(), id))
        require(task.id != asked || task.fromDay <= today, "That day hasn't come yet.");
    Activities::claim(call, id, asked);
}

void claimPrize(Call& call) {
    Participation& part = Activities::partOf(call, id);
    const Json rules = call.own("carnival");
    require(call.now >= prizeFrom(rules, part.window()), "Its time hasn't come yet.");
    const Prize prize = prizeFor(rules, Activities::offersOf(call.account, call.content(), id));
    require(prize.value > 0, "You haven't earned any of it yet.");
    require(amountIn(part.taken, grandPrize) == 0, "You have claimed that already.");
    // Noted under the key that hasPrize reads. The prize can be taken once, at the value it has
    // now, so tasks done afterwards no longer raise it.
    ++part.taken[std::string(grandPrize)];
    call.award(awardOf(rules, prize.value));
}

// Neither the day of a task nor the time of the grand prize is checked, unlike in the claims,
// because this is what remains when the event has ended. It only lists the awards and marks
// nothing as taken.
std::vector<Json> leftOver(Account& account, const Content& content, const Events::Window&) {
    const Json rules = content.own("carnival");
    const Offers tasks = Activities::offersOf(account, content, id);
    std::vector<Json> awards;
    for (const Offer& task : tasks)
        if (task.due()) awards.push_back(task.award);
    const int64_t value = prizeFor(rules, tasks).value;
    if (!hasPrize(account) && value > 0) awards.push_back(awardOf(rules, value));
    return awards;
}

Json waits(const Account& account, const Content& content) {
    const Participation* part = Activities::partOf(account, id);
    if (!part) return false;
    const Json rules = content.own("carnival");
    const Events::Window window = part->window();
    // There is no call here to take the time from, so the account's caughtUpTo stands in for it.
    // The conditions for the grand prize mirror those of claimPrize and should change with them.
    const int64_t today = dayOf(rules, window, account.caughtUpTo);
    const Offers tasks = Activities::offersOf(account, content, id);
    return std::ranges::any_of(tasks, [&](const Offer& task) { return task.due() && task.fromDay <= today; }) ||
           (account.caughtUpTo >= prizeFrom(rules, window) && !hasPrize(account) && prizeFor(rules, tasks).value > 0);
}

}  // namespace

void addCarnival(Routes& routes) {
    routes.activities[std::string(id)] = {.offers = tasksOf, .ended = leftOver};
    routes.on(Req::ActiveGetJoyAward, claimTask);
    routes.on(Req::ActiveGetJoyFinalAward, claimPrize);
    // Registered after the claims, so that the answer to a claim shows the carnival with that
    // claim in it.
    for (const Request request :
         {Req::ActiveGetJoyInfo, Req::ActiveGetJoyAward, Req::ActiveGetJoyFinalAward, Req::NewDayInfo})
        routes.on(request, tellCarnival);
    routes.redPoints["joy_point"] = waits;
}
