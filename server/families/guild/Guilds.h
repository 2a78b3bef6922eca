#pragma once

#include "rules/guild/GuildPosts.h"
#include "server/Purchases.h"
#include "server/Routes.h"

inline constexpr char expelledToday[] = "expelled";  // how many others, in a member's `today`

// One guild of an area. What a feature keeps of it is a `state<T>()`, as with an account, and ends with the guild:
//     struct Tripod { SAVED_AS("tripod") int lv = 1; RECORD(lv) };
//     ownGuild(call).state<Tripod>().lv
struct Guild : States {
    struct Member {
        int post = GuildPosts::ordinary;
        int64_t since = 0;
        int64_t contribution = 0;  // the guild's currency that he has earned for himself, in all
        Amounts today{};           // what he has done for it on this game day, by kind
        RECORD(post, since, contribution, today)
    };
    struct Applicant {
        std::string uid;
        int64_t time = 0;
        RECORD(uid, time)
    };
    struct Note {
        int64_t time = 0;
        std::string text;
        RECORD(time, text)
    };

    std::string guid, name, notice, introduce;
    int lv = 1;
    int64_t exp = 0;            // within the level
    bool admitsAll = false;     // whoever applies, at once
    int64_t leastStrength = 0;  // of those who may apply
    int64_t advertised = 0;     // when it last sought members
    std::map<std::string, Member, std::less<>> members;
    std::vector<Applicant> applications;  // the oldest first
    std::vector<Note> log;                // the latest first
    RECORD(guid, name, notice, introduce, lv, exp, admitsAll, leastStrength, advertised, members, applications, log)

    bool isFull(const Content&) const;
    bool appliedFor(std::string_view uid) const;
    const Member* find(std::string_view uid) const;
    Member* find(std::string_view uid) { return const_cast<Member*>(std::as_const(*this).find(uid)); }
    std::string holderOf(int post) const;       // "" when nobody has it
    void write(int64_t now, std::string text);  // into its log, which its members read
};

// The general ones take only what RECORD lists.
Json toJson(const Guild&);
void fromJson(const Json&, Guild&);
bool alike(const Guild&, const Guild&);

struct GuildEntry {
    std::string guid;
    Guild& guild;
};

// An area's guilds, by their ids. It begins with those of its made-up players.
struct GuildsOfArea {
    SAVED_AS("guilds")
    Rows<Guild> of;
    int64_t lastId = 0;              // none is used again
    Amounts leftOn;                  // the game day on which a player last left one, or was expelled
    int64_t livedUpTo = 0, day = 0;  // the game day of the members' `today`
    bool askForBestTeam = false;     // in older saves they ask for the power of all heroes
    RECORD(of, lastId, leftOn, livedUpTo, day, askForBestTeam)

    std::vector<GuildEntry> all();
    bool concernPlayers() const;               // whether a real one belongs to any, or has applied
    std::string guidOf(std::string_view uid);  // of any player's guild, or nothing

    void addMember(Guild&, const std::string& uid, const Guild::Member&);
    void removeMember(Guild&, const std::string& uid);
    void remove(const std::string& guid);

private:
    Rows<std::string>& guidsByMember();

    Rows<std::string> guidsByMember_;  // not saved: made at first use
};

// All of the sender's area, brought up to `call.now`: what made-up players have done meanwhile has happened.
//     for (auto& [guid, guild] : guildsOf(call)) ...
std::vector<GuildEntry> guildsOf(Call&);
Guild* guildNamed(Call&, std::string_view guid);
Guild* guildOf(Call&, std::string_view uid);        // of any player, real or made up
std::string guidOf(Call&, std::string_view uid);    // of his guild, or nothing; cheaper than the guild
const Guild* guildOf(const Account&, const Area&);  // of a real player, as his own record names it
Guild& ownGuild(Call&);                             // of the sender; refuses one who has none
// For the guild's events: also refuses on the day on which he has left another one.
Guild& ownGuildForEvents(Call&);
bool isLedByMadeUp(const Guild&);
bool isStrongEnough(Call&, const Guild&, std::string_view uid);
bool mayJoinGuildEvents(Call&, std::string_view uid);
bool isGuildNameTaken(Call&, std::string_view name);
std::string guildNameOf(Call&, std::string_view uid);
int64_t mostMembersOf(const Guild&, const Content&);
int64_t guildExpOfLevel(const Guild&, const Content&);
void gainGuildExp(Call&, Guild&, int64_t exp);  // and the levels that it is worth

// The deeds of membership, each the same for real and made-up players. They refuse before they change anything.
Guild& foundGuild(Call&, const std::string& uid, const std::string& name);
void applyTo(Call&, Guild&, const std::string& uid);
void withdrawFrom(Call&, Guild&, const std::string& uid);
void admit(Call&, Guild&, const std::string& uid);
void setPost(Call&, Guild&, const std::string& uid, int post);
void makeMaster(Call&, Guild&, const std::string& uid);  // the present one becomes an ordinary member
enum class Parting { left, expelled };
void partFrom(Call&, Guild&, const std::string& uid, Parting);
void dissolve(Call&, const std::string& guid);

Json conditionOf(const Guild&);         // what it asks of applicants: its record's "apply_condition"
Json guildRecord(Call&, const Guild&);  // as lists and cards show it
Json memberRecords(Call&, const Guild&);
// The reply's "guild": the guild with its members, to which events add their own blocks.
void tellGuild(Call&);
void addToGuild(Call&, std::string_view block, const Json& value);
// To these requests the whole guild is told: an event answers them too, with its block.
inline constexpr Request tellsWholeGuild[]{Req::GuildEnterGuild, Req::EditGuildNotice, Req::GuildEditApplyCondition};
