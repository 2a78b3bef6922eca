// What fallen rooms of the monster tower leave to the guild: members ask for one thing each, and the master hands them
// out in the order in which they were asked for.

#include <algorithm>

#include "server/Purchases.h"
#include "server/families/guild/MonsTower.h"
#include "server/people/People.h"

namespace {

// Takes him out of every queue, then removes queues left empty. `uid` must not refer to a string
// inside these queues, since erasing would change it midway; callers that loop over queues do so
// on a copy.
void dropOut(MonsTower& tower, std::string_view uid) {
    for (auto& [item, queue] : tower.queues) std::erase(queue, uid);
    std::erase_if(tower.queues, [](const auto& one) { return one.second.empty(); });
}

// What he is the first to wait for; nothing when there is no such thing.
std::string awaitedBy(const MonsTower& tower, std::string_view uid) {
    // Only the front of a queue counts, so somebody further back gets the same empty answer as
    // somebody who hasn't asked.
    for (const auto& [item, queue] : tower.queues)
        if (!queue.empty() && queue.front() == uid) return std::string(item);
    return "";
}

// Members who have left are cleared when the queues are next used. The loop runs over a copy
// because `dropOut` changes the queues and may erase them.
void forgetLeavers(Call& call, Guild& guild) {
    MonsTower& tower = towerOf(call, guild);
    for (const auto& [item, queue] : std::map(tower.queues))
        for (const std::string& uid : queue)
            if (!guild.find(uid)) dropOut(tower, uid);
}

void tellSpoils(Call& call) {
    Guild& guild = climbingGuild(call);
    forgetLeavers(call, guild);
    const MonsTower& tower = towerOf(call, guild);
    std::vector<Json::Member> spoils, queues;
    // The place counts from 1, and 0 means that he waits for nothing.
    Json own = "", place = 0;
    for (const auto& [item, count] : tower.spoils) spoils.push_back({item, count});
    for (const auto& [item, queue] : tower.queues) {
        std::vector<Json> heads;
        for (const std::string& uid : queue) {
            const Account* applicant = People::find(call, uid);
            if (!applicant) continue;
            heads.push_back(People::headOf(call, *applicant));
            if (uid != call.account.uid) continue;
            own = item;
            // Taken right after his own head is added, so it matches the list shown: with two
            // before him, one of them without an account, he is told 2.
            place = heads.size();
        }
        queues.push_back({item, Json::array(heads)});
    }
    call.reply("spoil_info", {{"mon_spoil", Json::object(spoils)},
                              {"application", Json::object(queues)},
                              {"my_application", own},
                              {"my_application_pos", place}});
}

// ---- The deeds, each the same for real and made-up members

void applyForSpoil(Call& call, Guild& guild, const std::string& uid, const std::string& item) {
    MonsTower& tower = towerOf(call, guild);
    require(tower.spoils.contains(item), "The guild has none of that.");
    // Asking again for the same thing keeps his place instead of sending him to the end.
    if (const auto queue = tower.queues.find(item);
        queue != tower.queues.end() && std::ranges::count(queue->second, uid) > 0)
        return;
    // A member waits in one queue at most, so a new wish costs him his place in the old one.
    dropOut(tower, uid);
    tower.queues[item].push_back(uid);
}

void withdrawFromSpoils(Call& call, Guild& guild, const std::string& uid) {
    dropOut(towerOf(call, guild), uid);
}

enum class SpoilAnswer { accepted, rejected };

// `uid` must be a member, as his post is read unchecked. Either answer takes the applicant out of
// the queue; only an accepted one uses up a piece and sends the mail.
void answerApplicant(Call& call, Guild& guild, const std::string& uid, SpoilAnswer answer,
                     const std::string& applicant) {
    require(guild.find(uid)->post == GuildPosts::master, "Only the Guild Master hands out the spoils.");
    // Done before looking for the front, or a member who has left would block those behind him.
    forgetLeavers(call, guild);
    MonsTower& tower = towerOf(call, guild);
    // A copy, since the queue that holds this name may be erased below.
    const std::string item = awaitedBy(tower, applicant);
    require(!item.empty(), "He no longer asks for it.");
    if (answer == SpoilAnswer::accepted) {
        const auto spoil = tower.spoils.find(item);
        // A queue can outlast its stock: the last piece may go while others still wait.
        require(spoil != tower.spoils.end() && spoil->second > 0, "None of it is left.");
        // Spent things leave the map, so that `contains` in `applyForSpoil` means there is one to
        // ask for.
        if (--spoil->second == 0) tower.spoils.erase(spoil);
        call.mail(applicant, {.cause = "tower_spoil",
                              .title = "Spoils of the tower",
                              .from = guild.name,
                              .text = "The Guild Master has given you your share of the monster tower.",
                              .award = {{item, 1}}});
    }
    dropOut(tower, applicant);
}

// ---- Requests: others may have had a thing since the sender looked

void askForSpoil(Call& call) {
    Guild& guild = climbingGuild(call);
    const std::string item = call.text("item");
    // Checked here first so that a player who comes late gets a message; the same test in
    // `applyForSpoil` refuses outright.
    if (!towerOf(call, guild).spoils.contains(item)) return sayTooLate(call, "The guild has none of that any more.");
    applyForSpoil(call, guild, call.account.uid, item);
}

void answerForSpoil(Call& call, SpoilAnswer answer) {
    Guild& guild = climbingGuild(call);
    const std::string applicant = call.text("target");
    // Leavers go first here too, so that whoever has moved up to the front is recognised.
    forgetLeavers(call, guild);
    if (awaitedBy(towerOf(call, guild), applicant).empty()) return sayTooLate(call, "He no longer asks for it.");
    answerApplicant(call, guild, call.account.uid, answer, applicant);
}

void shareAsMadeUp(Call& call, const Doing& doing) {
    Guild* guild = guildOf(call, doing.uid);
    if (!guild || !isTowerOpenFor(call, *guild)) return;
    MonsTower& tower = towerOf(call, *guild);
    if (guild->find(doing.uid)->post == GuildPosts::master) {
        // Works on a copy, as each acceptance shortens the real queue and brings the next one to
        // its front. With 2 pieces and members a, b, c waiting, a and b are served; then the
        // amount is 0 and c stays in the queue.
        for (const auto& [item, queue] : std::map(tower.queues))
            for (const std::string& uid : queue)
                if (amountIn(tower.spoils, item) > 0)
                    answerApplicant(call, *guild, doing.uid, SpoilAnswer::accepted, uid);
    } else if (!tower.spoils.empty()) {
        // Drawn from the doing's own seed, evenly among the kinds, however many there are of each.
        // A new draw can move him from one queue to another.
        Random dice(doing.seed);
        const auto wish = std::next(tower.spoils.begin(), dice.between(0, std::ssize(tower.spoils) - 1));
        if (wish->second > 0) applyForSpoil(call, *guild, doing.uid, std::string(wish->first));
    }
}

}  // namespace

void addTowerSpoils(Routes& routes) {
    routes.on(Req::GuildSpoilApply, askForSpoil);
    routes.on(Req::GuildSpoilCancel,
              [](Call& call) { withdrawFromSpoils(call, climbingGuild(call), call.account.uid); });
    for (const auto& [request, answer] :
         {std::pair{Req::GuildSpoilAccept, SpoilAnswer::accepted}, {Req::GuildSpoilReject, SpoilAnswer::rejected}})
        routes.on(request, [answer](Call& call) { answerForSpoil(call, answer); });
    // The four deeds get this as a second handler, registered after their own, so they needn't
    // build the reply themselves.
    for (const Request request : {Req::GuildSpoilInfo, Req::GuildSpoilApply, Req::GuildSpoilCancel,
                                  Req::GuildSpoilAccept, Req::GuildSpoilReject})
        routes.on(request, tellSpoils);
    routes.guildHabit({.name = "guild_spoils", .aDay = 0.7, .lowestLv = 15}, shareAsMadeUp);
    routes.whenGuildIsFull([](Call& call, Guild& guild) {
        towerOf(call, guild).spoils = {{"3_item", 4}, {"40_item", 2}, {"505_gem", 1}};
    });
}
