// Joining, founding, running and leaving a guild.

#include <algorithm>

#include "engine/base/Utf8.h"
#include "rules/Calendar.h"
#include "server/families/battles/Campaign.h"
#include "server/families/guild/GuildLife.h"
#include "server/people/People.h"

namespace {

using GuildPosts::Right;

constexpr int guideNumber = 20;
constexpr size_t longestName = 10, longestNotice = 60, longestIntroduction = 30;

// An application is looked for before the guild's size, so that one made earlier still shows as
// applied when the guild has filled up since. A full guild without one reads the same as having a
// guild already.
int applyStateOf(Call& call, const Guild& guild) {
    constexpr int none = 0, mayApply = 1, applied = 2;
    if (guildOf(call, call.account.uid)) return none;
    return guild.appliedFor(call.account.uid) ? applied : guild.isFull(call.content()) ? none : mayApply;
}

// Both names are lower-cased before they are compared, and a match anywhere in the name counts. An
// empty search is found at position 0 of any name and so lists all guilds, which lets the plain
// list and the search share this method.
void tellList(Call& call) {
    const std::string search = Utf8::lowerCase(call.fields["search_name"].toText());
    std::vector<const Guild*> found;
    for (const auto& [guid, guild] : guildsOf(call))
        if (Utf8::lowerCase(guild.name).find(search) != std::string::npos) found.push_back(&guild);
    // Highest level first, then most exp; guilds equal in both keep the order in which guildsOf
    // holds them, so that pages don't shift between two calls.
    std::ranges::stable_sort(found, std::greater{}, [](const Guild* one) { return std::pair(one->lv, one->exp); });

    const int64_t listed = call.own("guilds").need("listed").needInt();
    // Rounds up: 21 guilds at 10 a page give (21 + 9) / 10 = 3 pages. Without a match there is
    // still one, empty page. The rule "listed" has to be above zero, as it divides here.
    const int64_t pages = std::max<int64_t>((std::ssize(found) + listed - 1) / listed, 1);
    // A page past the end becomes the last one, for the list may have shrunk since the player saw
    // it.
    const int64_t page = std::min(call.count("page", 1, INT32_MAX), pages);
    std::vector<Json> rows;
    for (int64_t i = (page - 1) * listed; i < std::min(page * listed, std::ssize(found)); ++i)
        rows.push_back(guildRecord(call, *found[size_t(i)]).with("apply_state", applyStateOf(call, *found[size_t(i)])));
    call.result({{"current_page", page}, {"total_page", pages}, {"guilds", Json::array(rows)}});
}

// Whatever comes of the application, the list is told again at the end, so that the player sees
// the present state of the guilds. One who is a member already gets no message of his own here.
void apply(Call& call) {
    requireFeature(call.account, guideNumber, call.content());
    Guild* guild = guildNamed(call, call.text("guid"));
    // He may have been admitted elsewhere since he looked, as the reply's "property" then says.
    const bool isMember = guildOf(call, call.account.uid);
    if (!guild)
        sayTooLate(call, "That guild no longer exists.");
    else if (!isMember && guild->isFull(call.content()))
        sayTooLate(call, "That guild is full by now.");
    else if (!isMember)
        applyTo(call, *guild, call.account.uid);
    tellList(call);
}

void cancelApplication(Call& call) {
    if (Guild* guild = guildNamed(call, call.text("guid"))) withdrawFrom(call, *guild, call.account.uid);
    tellList(call);
}

// The best of those that take anyone; else of those whose made-up master would take him.
void joinAny(Call& call) {
    requireFeature(call.account, guideNumber, call.content());
    if (guildOf(call, call.account.uid)) return;
    Guild* best = nullptr;
    // Compared from left to right: an open guild of level 1 beats one of level 9 that isn't open,
    // and exp decides only between equals in both. As a later guild must be worth strictly more,
    // the first of two equals stays chosen.
    const auto worth = [](const Guild& guild) { return std::tuple(guild.admitsAll, guild.lv, guild.exp); };
    for (auto& [guid, guild] : guildsOf(call)) {
        const bool takesHim =
            guild.admitsAll || (isLedByMadeUp(guild) && isStrongEnough(call, guild, call.account.uid));
        if (takesHim && !guild.isFull(call.content()) && (!best || worth(guild) > worth(*best))) best = &guild;
    }
    // Nothing was found if best is still null, and the next line dereferences it; require
    // therefore has to end the request here.
    require(best, "No guild takes newcomers at the moment. Found your own!");
    admit(call, *best, call.account.uid);
}

// The name is read before the price is paid, so a name that is refused costs nothing; the guild is
// founded last, once the payment has gone through.
void create(Call& call) {
    requireFeature(call.account, guideNumber, call.content());
    if (guildOf(call, call.account.uid)) return;
    const std::string name = call.name("name", longestName);
    call.pay("coin", call.table("mainconfig")["create_guild_cost"].needInt());
    foundGuild(call, call.account.uid, name);
}

void showCard(Call& call) {
    const Guild* guild = guildNamed(call, call.text("guid"));
    require(guild, "That guild no longer exists.");
    call.result({{"guilds", guildRecord(call, *guild).with("member", memberRecords(call, *guild))}});
}

// The sender's guild, if his post allows him that.
Guild& runGuild(Call& call, Right right) {
    Guild& guild = ownGuild(call);
    require(GuildPosts::may(right, guild.find(call.account.uid)->post), "Your post doesn't allow you that.");
    return guild;
}

void editNotice(Call& call) {
    // In an assignment the right side is evaluated first, so the text is read from the request
    // before the sender's post is looked at. The notice is written after both have passed.
    runGuild(call, Right::editNotice).notice = call.typed("notice", longestNotice);
    tellGuild(call);
}

void setCondition(Call& call) {
    Guild& guild = runGuild(call, Right::setCondition);
    const Json condition = call.fields["apply_condition"];
    // A missing strength reads as -1 and is refused by the next line, even where "on" is set and
    // the number wouldn't be used.
    const int64_t strength = condition["total_strength"].toInt(-1);
    require(strength >= 0 && strength <= GuildPosts::highestCondition, "That amount is not allowed.");
    guild.admitsAll = condition["on"].toBool();
    // An open guild keeps no least strength: sending "on" with 5000 stores 0, and the 5000 has to
    // be sent again when the guild is closed.
    guild.leastStrength = guild.admitsAll ? 0 : strength;
    tellGuild(call);
}

void advertise(Call& call) {
    Guild& guild = runGuild(call, Right::advertise);
    guild.introduce = call.typed("introduce", longestIntroduction);
    guild.advertised = call.now;
}

void review(Call& call) {
    Guild& guild = runGuild(call, Right::review);
    const std::string uid = call.text("apply_uid"), verdict = call.text("deal_type");
    require(verdict == "pass" || verdict == "refuse", "An application is passed or refused.");
    // Each round takes the first application, so the loop ends because withdrawFrom removes it.
    // The uid is copied beforehand, since the string in the list goes with its entry.
    if (uid == "all") {
        require(verdict == "refuse", "Applicants are admitted one by one.");
        while (!guild.applications.empty()) withdrawFrom(call, guild, std::string(guild.applications.front().uid));
    } else if (!guild.appliedFor(uid)) {
        sayTooLate(call, "That application no longer stands.");
    } else if (verdict == "refuse") {
        withdrawFrom(call, guild, uid);
    } else {
        admit(call, guild, uid);
    }
    tellGuild(call);
}

// What one member does to another: the guild and the other's uid, or no guild when he has left it meanwhile or holds
// another post than the sender saw.
std::pair<Guild*, std::string> dealWith(Call& call, std::string_view field, Right right) {
    // Acting on oneself is refused outright, while a change that happened in the meantime is told
    // with sayTooLate and a null guild. The callers then skip the deed but still send the guild as
    // it is now.
    Guild& guild = ownGuild(call);
    const std::string uid = call.text(field);
    require(uid != call.account.uid, "That can't be done to yourself.");
    const Guild::Member* other = guild.find(uid);
    if (other && GuildPosts::may(right, guild.find(call.account.uid)->post, other->post)) return {&guild, uid};
    sayTooLate(call, other ? "Your posts don't allow that any more." : "That member has left the guild.");
    return {nullptr, uid};
}

void appoint(Call& call) {
    // The range runs from deputy to tiger: mastership is passed on by handOver, and the way back
    // to an ordinary member is removePost.
    const int post = int(call.count("position", GuildPosts::deputy, GuildPosts::tiger));
    if (const auto [guild, uid] = dealWith(call, "appoint_uid", Right::appoint); guild)
        setPost(call, *guild, uid, post);
    tellGuild(call);
}

void removePost(Call& call) {
    if (const auto [guild, uid] = dealWith(call, "remove_uid", Right::removePost); guild)
        setPost(call, *guild, uid, GuildPosts::ordinary);
    tellGuild(call);
}

void handOver(Call& call) {
    if (const auto [guild, uid] = dealWith(call, "accpet_uid", Right::abdicate); guild) makeMaster(call, *guild, uid);
    tellGuild(call);
}

void expel(Call& call) {
    if (const auto [guild, uid] = dealWith(call, "del_uid", Right::expel); guild) {
        // A reference into the sender's own counters of the day. It is reached after dealWith has
        // agreed, so an attempt on someone who has already left doesn't use up an expulsion.
        int64_t& expelled = guild->find(call.account.uid)->today[expelledToday];
        require(expelled < GuildPosts::expulsionsADay, "You have expelled too many today.");
        ++expelled;
        partFrom(call, *guild, uid, Parting::expelled);
    }
    tellGuild(call);
}

// Two things must hold: the sender's post may replace a master, and the master was last seen at
// least longAway ago. If either fails, the reply is the same, and the guild is sent again with
// whoever leads it.
void replaceMaster(Call& call) {
    Guild& guild = ownGuild(call);
    const std::string master = guild.holderOf(GuildPosts::master);
    if (!GuildPosts::may(Right::replaceMaster, guild.find(call.account.uid)->post, GuildPosts::master) ||
        People::lastSeen(call, master) > call.now - GuildPosts::longAway)
        sayTooLate(call, "The Guild Master is back.");
    else
        makeMaster(call, guild, call.account.uid);
    tellGuild(call);
}

void leave(Call& call) {
    partFrom(call, runGuild(call, Right::leave), call.account.uid, Parting::left);
}

void endGuild(Call& call) {
    const Guild& guild = runGuild(call, Right::dissolve);
    require(std::ssize(guild.members) <= GuildPosts::mostToDissolve,
            "A guild with more than 10 members can't be dissolved.");
    // The guild is held by reference, and its guid is part of what is being dissolved; the copy
    // keeps the id readable until dissolve is done.
    dissolve(call, std::string(guild.guid));
}

// A day number, with today counted in: on day 100 with log_days at 7 it is 94, which makes seven
// days from 94 to 100.
int64_t firstDayOfLog(const Call& call) {
    return Calendar::dayOf(call.now) - call.own("guilds").need("log_days").needInt() + 1;
}

// By days, the latest first.
void tellLog(Call& call) {
    const int64_t first = firstDayOfLog(call);
    std::vector<std::pair<std::string, std::vector<Json>>> days;
    for (const Guild::Note& note : ownGuild(call).log) {
        // Stops at the first note that is too old, which is right only as long as the log holds
        // its latest note first. Notes added in another order would be lost from the reply.
        if (Calendar::dayOf(note.time) < first) break;
        const std::string day = Calendar::write("%Y-%m-%d", note.time);
        // A note is compared with the last group alone, which again rests on the order of the log:
        // notes of one day have to stand side by side to share a group.
        if (days.empty() || days.back().first != day) days.push_back({day, {}});
        days.back().second.push_back({{"time", Calendar::write("%H:%M", note.time)}, {"content", note.text}});
    }
    std::vector<Json> groups;
    for (const auto& [day, entries] : days) groups.push_back({{day, Json::array(entries)}});
    call.result(Json::array(groups));
}

// The master and his deputy are told of those who have applied.
Json hasApplicants(const Account& account, const Content&, const Area& area) {
    const Guild* guild = guildOf(account, area);
    const Guild::Member* member = guild ? guild->find(account.uid) : nullptr;
    return member && member->post <= GuildPosts::deputy && !guild->applications.empty();
}

}  // namespace

// What the log no longer tells, and who left a guild before today.
void forgetOldDaysOfGuilds(Call& call) {
    // The same first day as tellLog uses, here turned into the time at which it starts, because
    // notes carry times. So what is erased is what the log would not have shown anyway.
    const int64_t first = Calendar::startOf(firstDayOfLog(call));
    for (auto& [guid, guild] : guildsOf(call))
        std::erase_if(guild.log, [&](const Guild::Note& note) { return note.time < first; });
    std::erase_if(call.area().state<GuildsOfArea>().leftOn,
                  [&](const auto& one) { return one.second < Calendar::dayOf(call.now); });
}

void addGuilds(Routes& routes) {
    routes.redPoints["guild"] = hasApplicants;
    // The result is dropped: guildsOf is called here for what it does itself, and the handler adds
    // nothing to the reply.
    routes.on(Req::CheckGuildInfo, [](Call& call) { guildsOf(call); });
    routes.on(Req::GuildGuildList, tellList);
    routes.on(Req::GuildSearchGuild, tellList);
    routes.on(Req::GuildApplyGuild, apply);
    routes.on(Req::GuildCancelApply, cancelApplication);
    routes.on(Req::GuildAutoEnterGuild, joinAny);
    routes.on(Req::GuildCreateGuild, create);
    routes.on(Req::GuildGuildDetails, showCard);
    routes.on(Req::GuildEnterGuild, tellGuild);
    routes.on(Req::GuildmMyGuildMember, tellGuild);
    routes.on(Req::EditGuildNotice, editNotice);
    routes.on(Req::GuildEditApplyCondition, setCondition);
    routes.on(Req::GuildDditIntroduce, advertise);
    routes.on(Req::GuildDealApply, review);
    routes.on(Req::GuildAppointPosition, appoint);
    routes.on(Req::GuildRemovePosition, removePost);
    routes.on(Req::GuildAbdication, handOver);
    routes.on(Req::GuildDelMember, expel);
    routes.on(Req::GuildDelLasyLeader, replaceMaster);
    routes.on(Req::GuildQuit, leave);
    routes.on(Req::GuildDelGuild, endGuild);
    routes.on(Req::GuildGuildLog, tellLog);
    routes.on(Req::MainNoticeWorld, [](Call& call) {
        if (call.fields["member_data"].toBool() && guildOf(call, call.account.uid)) tellGuild(call);
    });
    routes.on(Req::KREQLOGIN, [](Call& call) {
        // Asks the stored state through a const view first, and goes through guildsOf at login
        // only where that state says that it concerns players.
        if (std::as_const(call.area()).state<GuildsOfArea>().concernPlayers()) guildsOf(call);
    });
    // Whoever left one yesterday may take part in the events of his new one.
    routes.atMidnight([](const TimePassed& passed) { passed.account.property.can_join_guild_active = true; });
    addGuildLife(routes);
}
