// What made-up players do with guilds: seeking one, answering who has applied to theirs, and, through the habits that
// events add, all that members do for them.

#include "server/families/guild/GuildLife.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "rules/Calendar.h"
#include "rules/guild/DragonPulse.h"
#include "server/Moment.h"
#include "server/people/People.h"

namespace {

constexpr int64_t pace = Calendar::minute;  // how often anything happens
constexpr double unasked = 0.15;            // the chance that one applies who has read no advertisement
constexpr double tempted = 0.1;             // and that one leaves a guild for that of a real player who seeks members
constexpr size_t fewMembers = 6;            // of which nobody leaves

// A full account leads a guild, which is founded when it first calls.
struct GuildWish {
    SAVED_AS("guild_wish")
    bool leads = false;
    RECORD(leads)
};

// What falls due each day, and at which hour.
constexpr std::pair<int, void (*)(Call&)> works[]{{0, turnTowers},
                                                  {0, turnTripods},
                                                  {0, clearGroundOfMoneyTrees},
                                                  {0, studyOnEverywhere},
                                                  {0, payRebatesOfGroupBuy},
                                                  {0, forgetOldDaysOfGuilds},
                                                  {DragonPulse::closingHour, endPeriodOfDragonPulse},
                                                  {towersKeepRoomsUntil, fightWhatWasHeldBackInTowers}};

// The first moment after that at which something does.
int64_t nextDue(int64_t since) {
    int64_t next = INT64_MAX;
    for (const auto& [hour, work] : works)
        next = std::min(next, Calendar::startOf(Calendar::dayOf(since, hour) + 1, hour));
    return next;
}

void doWhatIsDue(Call& call) {
    for (const auto& [hour, work] : works) try {
            if (call.now == Calendar::startOf(Calendar::dayOf(call.now, hour), hour)) work(call);
        } catch (const Refusal& refusal) {  // whoever asks for the guilds can't help it
            logError("server: what fell due for the guilds was refused: " + refusal.message);
        }
}

void doAllSince(Call& call, int64_t since) {
    // Without the first second of a day: to ask about it is to ask about that whole day.
    const int64_t until = call.now - (call.now == Calendar::startOf(Calendar::dayOf(call.now)));
    struct Deed {
        const Doing* doing;
        const Routes::GuildDeed* deed;
    };
    std::vector<std::vector<Doing>> doings;
    std::vector<Deed> deeds;
    for (const auto& [habit, deed] : allRoutes().guildHabits)
        for (const Doing& doing : doings.emplace_back(People::doings(call, habit, since, until)))
            deeds.push_back({&doing, &deed});
    std::ranges::stable_sort(deeds, {}, [](const Deed& one) { return std::tie(one.doing->at, one.doing->uid); });

    for (const auto& [doing, deed] : deeds) try {
            const Moment then(call, doing->at);
            (*deed)(call, *doing);
        } catch (const Refusal&) {  // the guild is full, the monster gone
        }
    // Those whom a past deed has touched stand in the present again.
    for (auto& [uid, other] : call.others) other.catchUp(call.now, call.content());
}

bool seeksMembers(const Guild& guild, int64_t now) {
    return guild.advertised > now - Calendar::day;
}

// Those with room for one, of which he prefers who has asked for members.
std::vector<Guild*> choicesOf(Call& call, const std::string& uid) {
    std::vector<Guild*> seeking, others;
    for (auto& [guid, guild] : guildsOf(call))
        if (!guild.isFull(call.content()) && !guild.appliedFor(uid))
            (seeksMembers(guild, call.now) ? seeking : others).push_back(&guild);
    return seeking.empty() ? others : seeking;
}

bool mayBeTempted(const Guild& guild, const std::string& uid, Random& dice) {
    return dice.chance(tempted) && guild.members.size() > fewMembers && guild.find(uid)->post == GuildPosts::ordinary &&
           isLedByMadeUp(guild);
}

void seekGuild(Call& call, const Doing& doing) {
    Random dice(doing.seed);
    Guild* present = guildOf(call, doing.uid);
    if (present && !mayBeTempted(*present, doing.uid, dice)) return;
    const std::vector<Guild*> choices = choicesOf(call, doing.uid);
    if (choices.empty()) return;
    Guild& chosen = *dice.pick(choices);
    const bool asked = seeksMembers(chosen, call.now);
    if (present ? !asked || isLedByMadeUp(chosen) : !asked && !dice.chance(unasked)) return;
    if (!isStrongEnough(call, chosen, doing.uid)) return;
    if (present) partFrom(call, *present, doing.uid, Parting::left);
    applyTo(call, chosen, doing.uid);
}

void answerApplications(Call& call, const Doing& doing) {
    Guild* guild = guildOf(call, doing.uid);
    if (!guild || guild->applications.empty()) return;
    if (!GuildPosts::may(GuildPosts::Right::review, guild->find(doing.uid)->post)) return;
    while (!guild->applications.empty()) {
        const std::string uid = guild->applications.front().uid;
        guild->isFull(call.content()) ? withdrawFrom(call, *guild, uid) : admit(call, *guild, uid);
    }
}

// Those who belong to none, and then ordinary members of guilds that no player leads, the strongest first.
std::vector<std::string> recruitsFor(Call& call, size_t count) {
    std::vector<std::string> recruits;
    const std::vector<Resident>& residents = call.world.inhabitants.of(call.account.areaId, call.content());
    for (const bool guildless : {true, false})
        for (const Resident& one : residents) {
            const Guild* guild = guildOf(call, one.uid);
            const bool isFree = guild ? !guildless && guild->members.size() > fewMembers / 2 && isLedByMadeUp(*guild) &&
                                            guild->find(one.uid)->post == GuildPosts::ordinary
                                      : guildless;
            if (isFree && recruits.size() < count) recruits.push_back(one.uid);
        }
    return recruits;
}

std::string freeName(Call& call, const std::string& wanted) {
    std::string name = wanted;
    for (int number = 2; isGuildNameTaken(call, name); ++number) name = wanted + std::to_string(number);
    return name;
}

void enlist(Call& call, Guild& guild, const std::string& uid, size_t rank) {
    admit(call, guild, uid);
    guild.find(uid)->contribution = 3500 / int64_t(rank + 1);
    if (rank < 6) setPost(call, guild, uid, std::min(int(rank) + GuildPosts::deputy, int(GuildPosts::tiger)));
}

Guild& foundAt(Call& call, int64_t moment, const std::string& name) {
    const Moment then(call, moment);
    return foundGuild(call, call.account.uid, name);
}

// It has grown for a week.
void foundVeteransGuild(Call& call) {
    if (!std::exchange(call.account.state<GuildWish>().leads, false) || guildOf(call, call.account.uid)) return;
    const Json rules = call.own("guilds").need("veterans");
    const size_t members = size_t(rules.need("members").needInt());
    const std::vector<std::string> recruits = recruitsFor(call, members + size_t(rules.need("applicants").needInt()));
    const int64_t steps = std::ssize(recruits) + 1, pause = 6 * Calendar::day / steps;
    Guild& guild = foundAt(call, call.now - pause * steps, freeName(call, rules.need("name").needText()));
    guild.lv = int(rules.need("lv").needInt());
    guild.notice = rules.need("notice").needText();
    guild.introduce = rules.need("introduce").needText();
    for (size_t i = 0; i < recruits.size(); ++i) {
        const Moment then(call, call.now - pause * (std::ssize(recruits) - int64_t(i)));
        if (Guild* before = guildOf(call, recruits[i])) partFrom(call, *before, recruits[i], Parting::left);
        i < members ? enlist(call, guild, recruits[i], i) : applyTo(call, guild, recruits[i]);
    }
    for (const auto& fill : allRoutes().guildFills) fill(call, guild);
}

}  // namespace

void liveOn(Call& call, GuildsOfArea& guilds) {
    if (guilds.livedUpTo == 0) {
        guilds.livedUpTo = call.now;
        guilds.day = Calendar::dayOf(call.now);
    }
    while (guilds.livedUpTo < call.now) {
        // Midnight itself still belongs to the day before: what falls due then finds that day's deeds counted.
        if (guilds.livedUpTo >= Calendar::startOf(guilds.day + 1)) {
            ++guilds.day;
            for (auto& [guid, guild] : guilds.all())
                for (auto& [uid, member] : guild.members) member.today.clear();
        }
        const int64_t due = nextDue(guilds.livedUpTo);
        if (call.now < due && call.now - guilds.livedUpTo < pace) return;
        const Moment next(call, std::min(call.now, due));
        doAllSince(call, std::exchange(guilds.livedUpTo, call.now));
        if (call.now == due) doWhatIsDue(call);
    }
}

void addGuildLife(Routes& routes) {
    routes.guildHabit({.name = "guild_seek", .aDay = 3, .lowestLv = 15}, seekGuild);
    routes.guildHabit({.name = "guild_answer", .aDay = 5, .lowestLv = 15}, answerApplications);
    routes.whenFull([](Account& account, const Content&) { account.state<GuildWish>().leads = true; });
    routes.on(Req::KREQLOGIN, foundVeteransGuild);
    // Who belongs to a guild has its mails on time; without real players it may wait until somebody looks.
    routes.areaWhenDue(
        [](const Area& area, int64_t since) {
            return area.state<GuildsOfArea>().concernPlayers() ? std::optional(nextDue(since)) : std::nullopt;
        },
        [](Call& call) { guildsOf(call); });
}
