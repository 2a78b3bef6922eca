// The guilds' dragon pulse: its raids, the boxes that are found there, and the ranking of each period.

#include "rules/guild/DragonPulse.h"

#include <algorithm>

#include "rules/Calendar.h"
#include "server/Events.h"
#include "server/Purchases.h"
#include "server/families/guild/DragonField.h"
#include "server/families/guild/GuildLife.h"
#include "server/people/People.h"

namespace {

constexpr int monday = 2;
// Rows shown of each board. History keeps guilds below this place only while they exist.
constexpr size_t listed = 20;
constexpr int64_t fightLasts = 25;  // seconds, of a made-up member

// The box that the last victory has found.
struct DragonBox {
    SAVED_AS("dragonBox")
    bool found = false;
    // Also the index of the next price in box_coin. Each victory sets it back to 0.
    int64_t opened = 0;  // how often
    RECORD(found, opened)
};

Json rules(const Call& call) {
    return call.own("dragon");
}

// Nothing once the box is empty.
Json boxPrice(const Call& call) {
    return rules(call).need("box_coin")[size_t(std::as_const(call.account).state<DragonBox>().opened)];
}

// Checks levels only, not the hour. raidedGuild adds the hour, while clear relies on fieldOf
// having emptied a closed field.
void requireOpen(const Call& call, const Guild& guild) {
    require(guild.lv >= DragonPulse::lowestGuildLevel, "Your guild needs level 2 for that.");
    require(call.account.property.lv >= DragonPulse::lowestPlayerLevel, "That takes level 35.");
}

void tellField(Call& call) {
    Guild& guild = ownGuild(call);
    const DragonField& field = fieldOf(call, guild);
    std::vector<Json> monsters;
    // Sent in stored order, because clear finds a monster by its position in this list and not by
    // its pos. State 2 means that somebody is fighting it, 1 that it is free.
    for (const DragonField::Monster& monster : field.monsters)
        monsters.push_back({{"pos", monster.pos},
                            {"loong_monster", monster.id},
                            {"loong_monster_type", monster.kind},
                            {"state", monster.until > call.now ? 2 : 1}});
    // With 5 waves of which 2 have come, 3 are left to report; hidden waves aren't counted.
    const int64_t waves = std::ssize(rules(call).need("waves").items());
    const bool open = DragonPulse::isOpen(guild.lv, Calendar::dateOf(call.now).hour);
    addToGuild(call, "loong_system",
               {{"loong",
                 {{"current_monster", Json::array(monsters)}, {"left_jiangjun_times", open ? waves - field.wave : 0}}},
                {"my_loong",
                 {{"today_fight_times", amountIn(guild.find(call.account.uid)->today, "dragon")},
                  {"today_break_times", amountIn(call.account.today, PurchaseKind::of("loongBreak").countField)},
                  {"break_award", rules(call)["break_award"]},
                  {"break_coin", rules(call)["break_coin"]},
                  {"50_box_coin", boxPrice(call)}}},
                {"loong_deck", Json::object()}});
}

void clear(Call& call) {
    Guild& guild = ownGuildForEvents(call);
    requireOpen(call, guild);
    // The request counts from 1, the vector from 0.
    const size_t index = size_t(call.count("index", 1, DragonPulse::places)) - 1;
    const int64_t kind = call.count("mon_type", 1, 7);
    const DragonField& field = fieldOf(call, guild);
    // Positions shift whenever a monster is beaten, so the kind is compared too, to notice a
    // request made from an outdated list. A neighbour of the same kind that has moved up is
    // accepted in its stead.
    const bool there = index < field.monsters.size() && field.monsters[index].kind == kind;
    // fieldOf has just settled what was over, so any until above 0 belongs to a fight still going
    // on.
    if (!there || field.monsters[index].until > 0) {
        sayTooLate(call, field.monsters.empty() ? "No enemy is left there." : "Another guard was quicker.");
        return tellField(call);
    }
    // Comes before beat, so that a member without fights left is refused while the monster still
    // stands. Nothing between the check and beat changes the field, so the index stays valid.
    useDragonFight(call, guild, call.account.uid);
    const Json row = beat(call, guild, call.account.uid, index);
    // The event multiplies only what the player is awarded: with a factor of 2, a count of 10
    // becomes 20. The guild's points and the member's contribution were already credited in beat,
    // without the factor.
    const int64_t factor = Events::factorOf(call, "guild_dragon_defense");
    Json award = row["award"];
    for (const auto& [stuffId, count] : row["award"].members()) award = award.with(stuffId, count.toInt() * factor);
    call.award(award);
    call.deed("guild_dragon");
    auto& box = call.account.state<DragonBox>();
    // The row's box value is a chance in percent: at 30, rolls up to 30 find one. The whole record
    // is replaced, so a box from an earlier victory is gone even if nothing was found this time,
    // and the prices start over.
    box = {.found = call.world.random.between(1, 100) <= row["box"].toInt()};
    call.result({{"has_loong_box", box.found}, {"jifen", row["jifen"]}});
    tellField(call);
}

void openBox(Call& call) {
    auto& box = call.account.state<DragonBox>();
    // One box can be opened repeatedly, each time at the next price. With prices of 10 and 20 it
    // opens twice, and a third try is refused because no price exists. The price is taken before
    // opened rises.
    const Json price = boxPrice(call);
    require(box.found && price.exists(), "The box is empty.");
    call.pay("coin", price.needInt());
    ++box.opened;
    call.award(call.world.random.pick(rules(call).need("box_awards").items()));
    tellField(call);
}

// Neither challenges nor the hidden wave are sold while it is closed.
Guild& raidedGuild(Call& call) {
    Guild& guild = ownGuildForEvents(call);
    requireOpen(call, guild);
    require(DragonPulse::isOpen(guild.lv, Calendar::dateOf(call.now).hour), "The dragon pulse is closed.");
    return guild;
}

void buyFight(Call& call) {
    // Called for its checks alone; the guild it returns isn't needed.
    raidedGuild(call);
    buyDaily(call, PurchaseKind::of("loong"));
}

void seeThrough(Call& call) {
    Guild& guild = raidedGuild(call);
    require(call.account.vipLv >= DragonPulse::seeThroughVip, "That takes VIP level 7.");
    require(guild.find(call.account.uid)->post != GuildPosts::ordinary, "Only the guild's officers can do that.");
    // Brings the field up to date first, so that the count below leaves out monsters whose fights
    // are already over.
    DragonField& field = fieldOf(call, guild);
    // One free place is enough. Whatever part of the hidden wave finds no room is dropped by
    // placeWave, so a full field is refused before anything is bought.
    require(std::ssize(field.monsters) < DragonPulse::places,
            "Their ranks are full: beat those who stand there first.");
    buyDaily(call, PurchaseKind::of("loongBreak"));
    call.pay("coin", rules(call).need("break_coin").needInt());
    // Leaves field.wave alone, so the hidden wave comes on top of the regular ones and uses up
    // none of them.
    placeWave(call, guild, field, rules(call).need("hidden_wave"));
    call.award(rules(call)["break_award"]);
    guild.write(call.now, People::nameOf(call, call.account.uid) + " has seen through the enemy's hidden ranks.");
    tellField(call);
}

// ---- The rankings ----

Json awardOfGuild(const Call& call, size_t place) {
    // Places count from 0. Beyond the last row the answer is an empty object, to which
    // awardOfMember can still add.
    return rules(call).need("guild_awards")[place].orElse(Json::object());
}

// A snapshot with its own copy of the points, which endPeriodOfDragonPulse needs after it has
// cleared those of the field.
DragonBoards::Standing standingOf(const Call& call, const Guild& guild) {
    const auto& field = guild.state<DragonField>();
    return {guild.guid, guild.name, People::nameOf(call, guild.holderOf(GuildPosts::master)), field.score(),
            field.points};
}

std::vector<DragonBoards::Standing> standings(Call& call) {
    std::vector<DragonBoards::Standing> all;
    for (auto& [guid, guild] : guildsOf(call)) {
        // Called for its effect: fights that ended before now are credited before the score is
        // read, even in guilds that nobody has looked at lately.
        fieldOf(call, guild);
        // Guilds without points hold no place, and so get no award or mail at the end of the
        // period.
        if (std::as_const(guild).state<DragonField>().score() > 0) all.push_back(standingOf(call, guild));
    }
    std::ranges::stable_sort(all, std::greater{}, &DragonBoards::Standing::score);
    return all;
}

Json boardOf(const Call& call, const std::vector<DragonBoards::Standing>& board, const Guild& own) {
    std::vector<Json> rows;
    Json mine{{"score", 0}};
    // Runs past the listed rows so that the caller's own guild learns its rank anywhere on the
    // board: at index 24 it is told 25. A guild that isn't on the board gets a score of 0 and no
    // rank.
    for (size_t place = 0; place < board.size(); ++place) {
        const Json award = awardOfGuild(call, place);
        if (board[place].guid == own.guid)
            mine = {{"rank", place + 1}, {"score", board[place].score}, {"member_award", award}};
        if (place < listed)
            rows.push_back({{"guid", board[place].guid},
                            {"guild_name", board[place].name},
                            {"leader_name", board[place].leader},
                            {"score", board[place].score},
                            {"member_award", award}});
    }
    return {{"top20", Json::array(rows)}, {"me", mine}};
}

int64_t nextSettlement(int64_t now) {
    // Starts with the day after the current one, so the answer lies after now even at the very
    // moment of a settlement. On a Wednesday past the closing hour it tries Thursday to Monday,
    // five days.
    for (int64_t day = Calendar::dayOf(now, DragonPulse::closingHour) + 1;; ++day)
        if (const int64_t moment = Calendar::startOf(day, DragonPulse::closingHour);
            Calendar::dateOf(moment).wday == monday)
            return moment;
}

void tellBoards(Call& call) {
    const Guild& own = ownGuild(call);
    const DragonBoards& boards = call.area().state<DragonBoards>();
    call.result({{"now", boardOf(call, standings(call), own)},
                 {"last", boardOf(call, boards.last, own)},
                 {"history", boardOf(call, boards.history, own)},
                 {"next_cal_time", nextSettlement(call.now)}});
}

// The members who have fought, the best first.
std::vector<std::pair<std::string, int64_t>> fightersOf(const DragonBoards::Standing& guild) {
    std::vector<std::pair<std::string, int64_t>> fighters(guild.points.begin(), guild.points.end());
    // A fighter's position here is his place for awardOfMember. Both the displayed list and the
    // mails take it from this function, so they agree on ties.
    std::ranges::stable_sort(fighters, std::greater{}, [](const auto& one) { return one.second; });
    return fighters;
}

// The guild's award, and what its best fighters get on top.
Json awardOfMember(const Call& call, size_t guildsPlace, size_t ownPlace) {
    // Amounts of the same stuff add up: a guild award of 10 and a member award of 5 make 15.
    // Places without a row in member_awards leave just the guild's award.
    Json award = awardOfGuild(call, guildsPlace);
    for (const auto& [stuffId, count] : rules(call).need("member_awards")[ownPlace].members())
        award = award.with(stuffId, award[stuffId].toInt() + count.toInt());
    return award;
}

void tellGuildsFighters(Call& call) {
    ownGuild(call);
    const std::string guid = call.text("guid");
    // Any top_type other than "last" gets the standings of the current period.
    const std::vector<DragonBoards::Standing> board =
        call.text("top_type") == "last" ? call.area().state<DragonBoards>().last : standings(call);
    std::vector<Json> rows;
    const auto guild = std::ranges::find(board, guid, &DragonBoards::Standing::guid);
    size_t place = 0;
    if (guild != board.end())
        for (const auto& [uid, points] : fightersOf(*guild)) {
            // The place advances even when the account isn't found and the row is left out, so
            // those who follow keep the place that their mail will go by.
            const Json award = awardOfMember(call, size_t(guild - board.begin()), place++);
            if (const Account* player = People::find(call, uid))
                rows.push_back(People::headOf(call, *player).with({{"jifen", points}, {"member_award", award}}));
        }
    call.result({{"total", Json::array(rows)}});
}

void enterHistory(std::vector<DragonBoards::Standing>& history, DragonBoards::Standing standing) {
    // Works on its own copy, so boards.last keeps its points for the list of fighters.
    standing.points.clear();
    const auto known = std::ranges::find(history, standing.guid, &DragonBoards::Standing::guid);
    if (known == history.end())
        history.push_back(standing);
    else if (standing.score > known->score)
        *known = standing;
}

}  // namespace

void endPeriodOfDragonPulse(Call& call) {
    // The daily work calls this at each closing hour, but a period ends only on Mondays.
    if (Calendar::dateOf(call.now).wday != monday) return;
    DragonBoards& boards = call.area().state<DragonBoards>();
    // Has to come before any points are cleared. It also settles finished fights, which thereby
    // still count for the period that ends.
    boards.last = standings(call);
    for (size_t place = 0; place < boards.last.size(); ++place) {
        const DragonBoards::Standing& standing = boards.last[place];
        enterHistory(boards.history, standing);
        Guild& guild = *guildNamed(call, standing.guid);
        // The standing has its own copy, from which the fighters are ranked below. Guilds missing
        // from the standings had a score of 0.
        guild.state<DragonField>().points.clear();
        const auto fighters = fightersOf(standing);
        // Goes to the members of this moment: who hasn't fought gets the guild's award alone.
        // Somebody who has left gets no mail, yet his points still count and he keeps his place
        // among the fighters.
        for (const auto& [uid, member] : guild.members) {
            const auto own = std::ranges::find(fighters, uid, &std::pair<std::string, int64_t>::first);
            const Json award = own == fighters.end() ? awardOfGuild(call, place)
                                                     : awardOfMember(call, place, size_t(own - fighters.begin()));
            call.mail(uid,
                      {.cause = "dragonPulse",
                       .title = "The dragon pulse is at peace",
                       .from = "Guard of the dragon pulse",
                       .text = "Your guild holds rank " + std::to_string(place + 1) + " among those that guarded it.",
                       .award = award});
        }
    }
    // Sorted before the trimming below, which takes the position for the rank.
    std::ranges::stable_sort(boards.history, std::greater{}, &DragonBoards::Standing::score);
    // Only its own members ask for the place of a guild that isn't listed.
    for (size_t place = boards.history.size(); place-- > listed;)
        if (!guildNamed(call, boards.history[place].guid))
            boards.history.erase(boards.history.begin() + std::ptrdiff_t(place));
}

namespace {

// A made-up member takes on a free monster, which he has beaten a while later.
void fightAsHabit(Call& call, const Doing& doing) {
    Guild* guild = guildOf(call, doing.uid);
    if (!guild) return;
    // These pointers lead into the field's vector, so nothing may add or remove monsters until the
    // chosen one is marked.
    std::vector<DragonField::Monster*> free;
    for (DragonField::Monster& monster : fieldOf(call, *guild).monsters)
        if (monster.until == 0) free.push_back(&monster);
    if (free.empty()) return;
    // Comes after the check for free monsters, so that no fight is spent on an empty field. A
    // refusal here leaves the monster free.
    useDragonFight(call, *guild, doing.uid);
    Random luck(doing.seed);
    DragonField::Monster& chosen = *luck.pick(free);
    chosen.fighter = doing.uid;
    // Nothing is credited yet. The first fieldOf at or after this moment calls beat for him,
    // provided that he is still in the guild.
    chosen.until = call.now + fightLasts;
}

}  // namespace

void addDragonPulse(Routes& routes) {
    routes.on(Req::GuildMyLoongSystem, [](Call& call) {
        requireOpen(call, ownGuildForEvents(call));
        tellField(call);
    });
    routes.on(Req::GuildLoongClear, clear);
    routes.on(Req::GuildLoongBreak, seeThrough);
    routes.on(Req::GuildGetLoongBox, openBox);
    routes.on(Req::BuyLoongTimes, buyFight);
    routes.on(Req::GuildsLoongTop, tellBoards);
    routes.on(Req::SingleGuildLoongTop, tellGuildsFighters);
    for (const Request request : tellsWholeGuild) routes.on(request, tellField);
    routes.on(Req::MainNoticeWorld, [](Call& call) {
        // tellField needs a guild, so a player without one is passed over here.
        if (call.fields["loong_data"].toBool() && guildOf(call, call.account.uid)) tellField(call);
    });
    routes.guildHabit({.name = "guild_dragon", .aDay = 2.2, .lowestLv = DragonPulse::lowestPlayerLevel}, fightAsHabit);
}
