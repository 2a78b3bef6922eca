/*
 * Keeps the guilds of an area and carries out what happens to them: founding, applying, joining,
 * posts, parting, dissolving and growing. Most lookups go through presentGuilds, which first
 * founds the made-up guilds if there are none yet and lets made-up players catch up. GuildsOfArea
 * holds the truth about who belongs where, with an unsaved index from member to guild beside it.
 * After a change of membership, post or application, tellPlayer copies the outcome into the
 * player's own record, so it has to run last. The functions at the end turn guilds into the blocks
 * of a reply.
 */
#include "server/families/guild/Guilds.h"

#include <algorithm>

#include "rules/Calendar.h"
#include "server/WorkedOut.h"
#include "server/families/guild/GuildLife.h"
#include "server/families/guild/GuildTechnology.h"
#include "server/families/guild/MadeUpGuilds.h"
#include "server/families/social/Chat.h"
#include "server/people/People.h"

namespace {

constexpr char masterTitle[] = "8_title", deputyTitle[] = "7_title";
constexpr size_t mostNotes = 200;

// How guilds grow.
struct GuildSizes {
    explicit GuildSizes(const Json& rules) {
        const Json most = rules.need("most_members");
        members = most.need("base").needInt();
        membersEachLv = most.need("each_lv").needInt();
        for (const Json& span : rules.need("exp_of_levels").items()) expOfLevels.push_back(span.needInt());
    }

    int64_t members, membersEachLv;
    // The first entry is what leads from level 1 to 2, so there is one level more than there are
    // entries.
    std::vector<int64_t> expOfLevels;
};

const GuildSizes& sizesIn(const Content& content) {
    return workedOut<GuildSizes>(content.own("guilds"));
}

// Nothing for one whom an old save still names.
Json headOf(Call& call, std::string_view uid) {
    const Account* player = People::find(call, uid);
    return player ? People::headOf(call, *player) : Json();
}

// What a real player's own record says of his guild follows from the area's, and is written nowhere else.
void tellPlayer(Call& call, const std::string& uid) {
    // A newcomer's account isn't kept yet.
    if (uid != call.account.uid && (People::isMadeUp(uid) || !call.world.accounts.byUid().contains(uid))) return;
    // Nothing is adjusted step by step: the fields are worked out afresh from the area, so calling
    // this once too often does no harm, while calling it before the area has changed leaves the
    // old state in the record.
    Account& player = call.player(uid);
    const Guild* guild = guildOf(call, uid);
    player.property.guild_id = guild ? guild->guid : "";
    player.property.guild_name = guild ? guild->name : "";
    player.property.can_join_guild_active = mayJoinGuildEvents(call, uid);
    player.property.apply_guid.clear();
    for (const auto& [guid, other] : guildsOf(call))
        if (other.appliedFor(uid)) player.property.apply_guid.insert(guid);

    // guildOf returns a guild only if he is among its members, so find can't be null here. One
    // without a guild counts as ordinary and thereby loses both titles.
    const int post = guild ? guild->find(uid)->post : GuildPosts::ordinary;
    for (const auto& [title, held] :
         {std::pair{masterTitle, post == GuildPosts::master}, {deputyTitle, post == GuildPosts::deputy}}) {
        if (held) player.titles.insert(title);
        // A title that is taken away must not stay on display, so the one in use is cleared if it
        // is the one just erased.
        if (!held && player.titles.erase(title) && player.property.use_title == title)
            player.property.use_title.clear();
    }
}

// A post with one holder passes from him to the new one.
void giveUpPost(Call& call, Guild& guild, int post) {
    // Posts with several holders are left alone; for those, setPost checks whether there is room.
    if (GuildPosts::holdersOf(post) > 1) return;
    const std::string holder = guild.holderOf(post);
    if (holder.empty()) return;
    guild.find(holder)->post = GuildPosts::ordinary;
    tellPlayer(call, holder);
}

// Strikes his applications from all guilds, this one included, so that no other guild can admit
// him later from an old list. Whoever needs to know whether he had applied must ask before calling
// this.
void join(Call& call, Guild& guild, const std::string& uid, int post) {
    for (auto& [guid, other] : guildsOf(call))
        std::erase_if(other.applications, [&](const Guild::Applicant& one) { return one.uid == uid; });
    call.area().state<GuildsOfArea>().addMember(guild, uid, {.post = post, .since = call.now});
    tellPlayer(call, uid);
}

void tellByMail(Call& call, const std::string& uid, const Guild& guild, std::string text) {
    call.mail(uid, {.cause = "guild", .title = "Your guild", .from = guild.name, .text = std::move(text)});
}

// Of what a lord had with all his heroes, his best team is about as much.
void askForBestTeam(GuildsOfArea& guilds) {
    // The flag is set at the first call, so the lowering happens once for an area; a second time
    // would turn 1000 into 600 and then 360. It goes through `guilds.all()` because guildsOf would
    // lead back here through presentGuilds.
    if (std::exchange(guilds.askForBestTeam, true)) return;
    for (auto& [guid, guild] : guilds.all()) guild.leastStrength = guild.leastStrength * 3 / 5;
}

// The order matters: strength asked for in old saves is lowered before made-up guilds are founded,
// so theirs stays as founded. A `lastId` of 0 means that the area has never had a guild, since ids
// are counted up and not reused.
GuildsOfArea& presentGuilds(Call& call) {
    GuildsOfArea& guilds = call.area().state<GuildsOfArea>();
    askForBestTeam(guilds);
    if (guilds.lastId == 0) foundMadeUpGuilds(call, guilds);
    liveOn(call, guilds);
    return guilds;
}

std::string postName(const Call& call, int post) {
    // Posts count from 1 and the list of names from 0.
    return call.own("guilds").need("posts")[size_t(post - 1)].toText();
}

}  // namespace

const Guild::Member* Guild::find(std::string_view uid) const {
    const auto found = members.find(uid);
    return found == members.end() ? nullptr : &found->second;
}

bool Guild::isFull(const Content& content) const {
    // At least, not exactly: a guild with more members than its level allows is full too.
    return std::ssize(members) >= mostMembersOf(*this, content);
}

bool Guild::appliedFor(std::string_view uid) const {
    return std::ranges::count(applications, uid, &Applicant::uid) > 0;
}

// For a post with several holders this gives the one whose uid sorts first, as the members are a
// map by uid.
std::string Guild::holderOf(int post) const {
    const auto found = std::ranges::find(members, post, [](const auto& one) { return one.second.post; });
    return found == members.end() ? "" : found->first;
}

void Guild::write(int64_t now, std::string text) {
    log.insert(log.begin(), {now, std::move(text)});
    // New notes go in front, so the cut drops the oldest ones beyond 200.
    log.resize(std::min(log.size(), mostNotes));
}

Json toJson(const Guild& guild) {
    // The explicit `<Guild>` picks the general template. Without it the call would choose this
    // very overload and never end. The features' states are put beside the guild's own fields, and
    // fromJson reads both from the same object.
    return guild.savedStates().with(toJson<Guild>(guild));
}

void fromJson(const Json& saved, Guild& guild) {
    fromJson<Guild>(saved, guild);
    guild.readStates(saved);
}

bool alike(const Guild& a, const Guild& b) {
    return alike<Guild>(a, b) && a.hasStatesLike(b);
}

// One that is changed while an iterator lives would become a copy, and earlier references to it useless.
std::vector<GuildEntry> GuildsOfArea::all() {
    std::vector<std::string> ids;
    for (const auto& [guid, guild] : of) ids.push_back(guid);
    std::vector<GuildEntry> entries;
    for (const std::string& guid : ids) entries.push_back({guid, of[guid]});
    return entries;
}

// Made-up members and applicants don't count, so a single real applicant is enough to make this
// true.
bool GuildsOfArea::concernPlayers() const {
    const auto isReal = [](const std::string& uid) { return !People::isMadeUp(uid); };
    return std::ranges::any_of(of, [&](const auto& entry) {
        const Guild& guild = entry.second;
        return std::ranges::any_of(guild.members | std::views::keys, isReal) ||
               std::ranges::any_of(guild.applications, isReal, &Guild::Applicant::uid);
    });
}

Rows<std::string>& GuildsOfArea::guidsByMember() {
    // Built from the members when empty. From then on addMember, removeMember and remove must keep
    // it in step, so members shouldn't be added or erased past them.
    if (guidsByMember_.empty())
        for (const auto& [guid, guild] : of)
            for (const auto& [uid, member] : guild.members) guidsByMember_[uid] = guid;
    return guidsByMember_;
}

// His guild itself has the last word.
std::string GuildsOfArea::guidOf(std::string_view uid) {
    // The index merely says where to look: a guid whose guild is gone, or no longer has him,
    // counts as none.
    const std::string* guid = guidsByMember().find(uid);
    const Guild* guild = guid ? of.find(*guid) : nullptr;
    return guild && guild->find(uid) ? *guid : "";
}

void GuildsOfArea::addMember(Guild& guild, const std::string& uid, const Guild::Member& member) {
    guidsByMember()[uid] = guild.guid;
    guild.members[uid] = member;
}

void GuildsOfArea::removeMember(Guild& guild, const std::string& uid) {
    guidsByMember().erase(uid);
    guild.members.erase(uid);
}

void GuildsOfArea::remove(const std::string& guid) {
    // The members have to be read before the guild is erased, or their entries in the index would
    // be left behind. The guild must exist.
    for (const auto& [uid, member] : of.find(guid)->members) guidsByMember().erase(uid);
    of.erase(guid);
}

std::vector<GuildEntry> guildsOf(Call& call) {
    return presentGuilds(call).all();
}

Guild* guildNamed(Call& call, std::string_view guid) {
    GuildsOfArea& guilds = presentGuilds(call);
    // Asks `contains` first because `[]` makes a new row for an unknown id, as foundGuild relies
    // on.
    return guilds.of.contains(guid) ? &guilds.of[guid] : nullptr;
}

std::string guidOf(Call& call, std::string_view uid) {
    return Inhabitants::livesOnTheMapOnly(uid) ? "" : presentGuilds(call).guidOf(uid);
}

// Asked for each deed of a month at once: only the one that is found is made ready for changes.
Guild* guildOf(Call& call, std::string_view uid) {
    GuildsOfArea& guilds = presentGuilds(call);
    const std::string guid = guilds.guidOf(uid);
    return guid.empty() ? nullptr : &guilds.of[guid];
}

// Trusts the `guild_id` that tellPlayer wrote, and doesn't bring the guilds up to date. It suits
// places that have no Call, such as red points.
const Guild* guildOf(const Account& player, const Area& area) {
    return area.state<GuildsOfArea>().of.find(player.property.guild_id);
}

Guild& ownGuild(Call& call) {
    Guild* guild = guildOf(call, call.account.uid);
    require(guild, "You belong to no guild.");
    return *guild;
}

Guild& ownGuildForEvents(Call& call) {
    Guild& guild = ownGuild(call);
    require(mayJoinGuildEvents(call, call.account.uid), "You left a guild today. The new one's events open tomorrow.");
    return guild;
}

bool mayJoinGuildEvents(Call& call, std::string_view uid) {
    const Amounts& leftOn = call.area().state<GuildsOfArea>().leftOn;
    // Game days are compared, not hours: one who left on day 10 is refused for the rest of day 10
    // and let in from day 11. One who has never left a guild may join at once.
    return !leftOn.contains(uid) || amountIn(leftOn, uid) < Calendar::dayOf(call.now);
}

bool isLedByMadeUp(const Guild& guild) {
    return People::isMadeUp(guild.holderOf(GuildPosts::master));
}

bool isStrongEnough(Call& call, const Guild& guild, std::string_view uid) {
    // A guild that asks for nothing takes anyone, even without an account to be found; otherwise
    // an unknown player is not strong enough.
    if (guild.leastStrength == 0) return true;
    const Account* player = People::find(call, uid);
    return player && People::strengthOf(call, *player).ofBestTeam() >= guild.leastStrength;
}

std::string guildNameOf(Call& call, std::string_view uid) {
    const Guild* guild = guildOf(call, uid);
    return guild ? guild->name : "";
}

int64_t mostMembersOf(const Guild& guild, const Content& content) {
    const GuildSizes& sizes = sizesIn(content);
    // With a base of 30 and 2 for each level, a guild of level 5 has room for 40.
    return sizes.members + sizes.membersEachLv * guild.lv;
}

int64_t guildExpOfLevel(const Guild& guild, const Content& content) {
    const std::vector<int64_t>& spans = sizesIn(content).expOfLevels;
    // Level 1 uses the first entry. The highest level has none of its own and uses the last: with
    // 9 entries, level 10 reads index 8.
    return spans.at(std::min(size_t(guild.lv), spans.size()) - 1);
}

void gainGuildExp(Call& call, Guild& guild, int64_t exp) {
    guild.exp += exp;
    const int64_t levels = std::ssize(sizesIn(call.content()).expOfLevels) + 1;
    // The span is read anew on each round because the level has changed. With spans of 100 and
    // 200, a guild of level 1 with 90 that gains 150 has 240, reaches level 2 and keeps 140, which
    // is below 200. At the highest level, here 3, the experience stops at the last span.
    for (int64_t span; guild.exp >= (span = guildExpOfLevel(guild, call.content()));) {
        if (guild.lv >= levels) {
            guild.exp = span;
            return;
        }
        guild.exp -= span;
        guild.write(call.now, "The guild has reached level " + std::to_string(++guild.lv) + ".");
        // Must follow the raised level, which is counted up inside the note above, or the study
        // that this level opens would not begin.
        studyOn(call, guild);
    }
}

bool isGuildNameTaken(Call& call, std::string_view name) {
    return std::ranges::count(guildsOf(call), name, [](const GuildEntry& one) { return one.guild.name; }) > 0;
}

Guild& foundGuild(Call& call, const std::string& uid, const std::string& name) {
    // Both checks come before the id is drawn and the row is made, so a refusal leaves no empty
    // guild behind. They also bring the guilds up to date.
    require(!guildOf(call, uid), "You belong to a guild already.");
    require(!isGuildNameTaken(call, name), "That name is taken.");
    GuildsOfArea& guilds = call.area().state<GuildsOfArea>();
    const std::string guid = std::to_string(++guilds.lastId);
    Guild& guild = guilds.of[guid];
    // Has to be set before join, as addMember copies it into the index.
    guild.guid = guid;
    guild.name = name;
    guild.write(call.now, People::nameOf(call, uid) + " founded the guild.");
    join(call, guild, uid, GuildPosts::master);
    return guild;
}

void applyTo(Call& call, Guild& guild, const std::string& uid) {
    require(!guildOf(call, uid), "You belong to a guild already.");
    require(!guild.isFull(call.content()), "That guild is full.");
    // An open guild skips the question of strength and the list of applications altogether.
    if (guild.admitsAll) return admit(call, guild, uid);
    require(isStrongEnough(call, guild, uid), "That guild asks for more strength than you have.");
    // Applying again changes nothing: he keeps his place and time. This comes before the limit, so
    // that he isn't refused because of a list that he is on himself.
    if (guild.appliedFor(uid)) return;
    require(std::ssize(guild.applications) < call.table("mainconfig")["guild_can_apply_max"].toInt(33),
            "Too many have applied to that guild. Try again later.");
    guild.applications.push_back({uid, call.now});
    tellPlayer(call, uid);
}

void withdrawFrom(Call& call, Guild& guild, const std::string& uid) {
    std::erase_if(guild.applications, [&](const Guild::Applicant& one) { return one.uid == uid; });
    tellPlayer(call, uid);
}

void admit(Call& call, Guild& guild, const std::string& uid) {
    // Asked again although applyTo has asked, since the guild may have filled up while the
    // application waited. Whether he belongs to another guild is not asked here; the caller must
    // know that.
    require(!guild.isFull(call.content()), "Your guild is full.");
    // Has to precede join, which removes the application. One who was let in without having
    // applied gets no letter.
    if (guild.appliedFor(uid)) tellByMail(call, uid, guild, guild.name + " has admitted you. Welcome!");
    join(call, guild, uid, GuildPosts::ordinary);
    guild.write(call.now, People::nameOf(call, uid) + " joined.");
}

void setPost(Call& call, Guild& guild, const std::string& uid, int post) {
    // Ends here when nothing would change; otherwise a sole holder would be put down to ordinary
    // and raised again. The player must be a member.
    if (guild.find(uid)->post == post) return;
    const int64_t holders = std::ranges::count(guild.members, post, [](const auto& one) { return one.second.post; });
    if (GuildPosts::holdersOf(post) == 1)
        giveUpPost(call, guild, post);
    else
        require(holders < GuildPosts::holdersOf(post), "Five members hold that post already.");
    guild.find(uid)->post = post;
    guild.write(call.now, People::nameOf(call, uid) + " is now " + postName(call, post) + ".");
    tellPlayer(call, uid);
}

void partFrom(Call& call, Guild& guild, const std::string& uid, Parting parting) {
    const std::string name = People::nameOf(call, uid);
    GuildsOfArea& guilds = call.area().state<GuildsOfArea>();
    guilds.removeMember(guild, uid);
    guild.write(call.now, name + (parting == Parting::left ? " left." : " was expelled."));
    if (parting == Parting::expelled) tellByMail(call, uid, guild, "You were expelled from " + guild.name + ".");
    // Entered before tellPlayer, which derives from it whether he may join guild events today.
    guilds.leftOn[uid] = Calendar::dayOf(call.now);
    tellPlayer(call, uid);
}

void dissolve(Call& call, const std::string& guid) {
    GuildsOfArea& guilds = call.area().state<GuildsOfArea>();
    // A copy, because remove erases the guild while its name, members and applicants are still
    // needed below.
    const Guild ended = guilds.of[guid];
    // Comes before the tellPlayer calls, so that these find neither the guild nor the applications
    // to it.
    guilds.remove(guid);
    call.area().state<Chat>().guildLines.erase(guid);
    for (const auto& [uid, member] : ended.members) {
        // The sender gets no letter about his own deed, but the day of leaving is entered for him
        // as for the others.
        if (uid != call.account.uid) tellByMail(call, uid, ended, ended.name + " was dissolved by its master.");
        guilds.leftOn[uid] = Calendar::dayOf(call.now);
        tellPlayer(call, uid);
    }
    for (const Guild::Applicant& applicant : ended.applications) tellPlayer(call, applicant.uid);
}

void makeMaster(Call& call, Guild& guild, const std::string& uid) {
    // Also makes it work for one who is master already: setPost would otherwise stop at once,
    // whereas now he gets the post again, with a new note in the log.
    guild.find(uid)->post = GuildPosts::ordinary;  // so that his own post is free
    setPost(call, guild, uid, GuildPosts::master);
}

Json conditionOf(const Guild& guild) {
    return {{"on", guild.admitsAll}, {"total_strength", guild.leastStrength}};
}

Json guildRecord(Call& call, const Guild& guild) {
    const std::string master = guild.holderOf(GuildPosts::master);
    // Compares level first and experience second. Equals share a rank: guilds at (5, 10), (5, 10)
    // and (4, 900) stand at 1, 1 and 3.
    const int64_t rank = 1 + std::ranges::count_if(guildsOf(call), [&](const GuildEntry& one) {
                             return std::pair(one.guild.lv, one.guild.exp) > std::pair(guild.lv, guild.exp);
                         });
    return {{"guid", guild.guid},
            {"name", guild.name},
            {"uid", master},
            {"leader_name", People::nameOf(call, master)},
            {"top", rank},
            {"lv", guild.lv},
            {"exp", guild.exp},
            {"next_exp", guildExpOfLevel(guild, call.content())},
            {"people", std::ssize(guild.members)},
            {"total_people", mostMembersOf(guild, call.content())},
            {"introduce", guild.introduce},
            {"leader", headOf(call, master)},
            {"apply_condition", conditionOf(guild)}};
}

// Members whose account can't be found are left out, so the list may be shorter than the "people"
// of guildRecord, which counts them.
Json memberRecords(Call& call, const Guild& guild) {
    std::vector<Json> records;
    for (const auto& [uid, member] : guild.members)
        if (const Json head = headOf(call, uid); head.exists())
            records.push_back(head.with({{"position", member.post}, {"guild_token_history", member.contribution}}));
    return Json::array(records);
}

void tellGuild(Call& call) {
    const Guild& guild = ownGuild(call);
    std::vector<Json> applications;
    for (const Guild::Applicant& applicant : guild.applications)
        if (const Json head = headOf(call, applicant.uid); head.exists()) applications.push_back(head);
    // Keyed by the sender's uid, and holds how many he has expelled on this game day.
    const Json expulsions{{call.account.uid, amountIn(guild.find(call.account.uid)->today, expelledToday)}};
    addToGuild(call, "guild_info",
               guildRecord(call, guild).with({{"notice", guild.notice}, {"del_member_times", expulsions}}));
    addToGuild(call, "member_system",
               {{"member", memberRecords(call, guild)}, {"application", Json::array(applications)}});
}

void addToGuild(Call& call, std::string_view block, const Json& value) {
    // Adds to the "guild" that the reply already has, so that several features can each put in
    // their block; one of the same name is replaced.
    call.reply("guild", call.data["guild"].with(block, value));
}
