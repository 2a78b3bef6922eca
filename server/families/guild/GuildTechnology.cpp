// What guilds learn for the world map. Nobody starts a study: the next level begins as soon as the guild's own level
// allows it, and members shorten it with herbs.

#include "server/families/guild/GuildTechnology.h"

#include <algorithm>

#include "rules/Calendar.h"
#include "server/families/guild/GuildLife.h"
#include "server/people/People.h"

namespace {

// These names serve three ways: as keys of the saved studies, as the "tech" of a request, and,
// with "_add" behind them, as columns of guildtechconfig.
constexpr std::string_view technologies[]{"hurry_troop", "loot"};
constexpr char speedUps[] = "technology";  // in a member's `today`

struct GuildTechnology {
    SAVED_AS("technology")

    struct Study {
        int lv = 0;  // 0 until the guild was first asked
        // The moment at which `lv` + 1 is learnt, or 0 while nothing is studied.
        int64_t end = 0;
        RECORD(lv, end)
    };

    std::map<std::string, Study, std::less<>> of;
    RECORD(of)
};

Json rules(const Call& call) {
    return call.own("map").need("technology");
}

Json rowOf(const Call& call, int lv) {
    return call.table("guildtechconfig")[std::to_string(lv)];
}

// Higher levels take longer in proportion: at 2 hours each level, level 6 takes 12 hours.
int64_t timeOf(const Call& call, int lv) {
    return rules(call).need("hours_each_lv").needInt() * Calendar::hour * lv;
}

bool mayStudy(const Call& call, const Guild& guild, int lv) {
    return rowOf(call, lv).exists() && guild.lv >= rowOf(call, lv)["need_guild_lv"].toInt();
}

// What has ended meanwhile is known, and what follows began at that moment. Guilds that stand from the area's start on
// know what their level allows, but for the last.
GuildTechnology::Study studyOf(const Call& call, const Guild& guild, std::string_view technology) {
    const auto& all = guild.state<GuildTechnology>().of;
    const auto found = all.find(technology);
    GuildTechnology::Study study = found == all.end() ? GuildTechnology::Study{} : found->second;
    // Stops one short of the highest level allowed, so that the last one still has to be studied.
    // If the guild's level allows up to 5, `lv` climbs from 1 to 4, as 6 is refused.
    if (study.lv == 0) {
        study.lv = 1;
        while (mayStudy(call, guild, study.lv + 2)) ++study.lv;
    }
    // Several studies may have ended since the last look, so each next one counts from the end of
    // the one before and not from now. The result is a copy, in which `end` is either 0 or still
    // to come; studyOn is what saves it.
    while (study.end > 0 && study.end <= call.now) {
        ++study.lv;
        study.end = mayStudy(call, guild, study.lv + 1) ? study.end + timeOf(call, study.lv + 1) : 0;
    }
    return study;
}

// guidOf comes first because it brings the guilds up to date. The guild is then read through a
// const area, so that merely looking at it doesn't make it ready for changes.
const Guild* guildSeenBy(Call& call, std::string_view uid) {
    const std::string guid = guidOf(call, uid);
    return guid.empty() ? nullptr : std::as_const(call.area()).state<GuildsOfArea>().of.find(guid);
}

// The sender must be a member of this guild, since his entry is used unchecked. Less than none is
// told as 0, should the rules allow fewer than he has used.
int64_t speedUpsLeft(const Call& call, const Guild& guild) {
    return std::max<int64_t>(
        rules(call).need("speed_ups").needInt() - amountIn(guild.find(call.account.uid)->today, speedUps), 0);
}

void tell(Call& call) {
    Guild& guild = ownGuild(call);
    studyOn(call, guild);
    addToGuild(
        call, "tech_system",
        {{"accelerate_times", speedUpsLeft(call, guild)}, {"tech_info", technologyInfo(call, call.account.uid)}});
}

void speedUp(Call& call) {
    Guild& guild = ownGuildForEvents(call);
    const std::string technology = call.text("tech");
    require(std::ranges::count(technologies, technology) > 0, "There is no such technology.");
    GuildTechnology::Study study = studyOf(call, std::as_const(guild), technology);
    // studyOf has already settled whatever ended, so this is true just when nothing is being
    // studied. The reply then shows the present state instead of refusing.
    if (study.end <= call.now) {
        sayTooLate(call, "That study has ended already.");
        return tell(call);
    }
    require(speedUpsLeft(call, guild) > 0, "You have helped often enough today.");
    call.pay("herb", rowOf(call, study.lv + 1)["need_herbs"].needInt());
    // This may put the end into the past. With 10 minutes left and 30 taken off, studyOn finds a
    // study that ended 20 minutes ago, and the next level has those 20 minutes behind it.
    study.end -= rules(call).need("shortened_minutes").needInt() * Calendar::minute;
    // Saved before gainGuildExp, which may call studyOn: that one must start from the shortened
    // study, and its result must not be overwritten afterwards.
    guild.state<GuildTechnology>().of[technology] = study;
    Guild::Member& member = *guild.find(call.account.uid);
    ++member.today[speedUps];
    const int64_t tokens = rules(call).need("tokens").needInt();
    member.contribution += tokens;
    call.account.give({{"guildToken", tokens}}, call.content());
    gainGuildExp(call, guild, rules(call).need("exp").needInt());
    call.deed("guild_technology");
    tell(call);
}

// Works from the saved studies alone, without a Call to bring them up to date. An end that has
// passed by the account's `caughtUpTo` therefore doesn't count as a running study.
bool maySpeedUp(const Account& account, const Content& content, const Area& area) {
    const Json rules = content.own("map").need("technology");
    const Guild* guild = guildOf(account, area);
    const Guild::Member* member = guild ? guild->find(account.uid) : nullptr;
    if (!member || amountIn(member->today, speedUps) >= rules.need("speed_ups").needInt()) return false;
    return std::ranges::any_of(guild->state<GuildTechnology>().of, [&](const auto& entry) {
        const GuildTechnology::Study& study = entry.second;
        const Json next = content.table("guildtechconfig")[std::to_string(study.lv + 1)];
        return study.end > account.caughtUpTo && account.countOf("herb") >= next["need_herbs"].toInt();
    });
}

}  // namespace

// Reads the level as it stands at `call.now`, even if the study that ended hasn't been saved yet.
// Without a guild the share is 0.
double technologyOf(Call& call, std::string_view uid, std::string_view technology) {
    const Guild* guild = guildSeenBy(call, uid);
    if (!guild) return 0;
    return rowOf(call, studyOf(call, *guild, technology).lv)[std::string(technology) + "_add"].toReal();
}

Json technologyInfo(Call& call, std::string_view uid) {
    const Guild* guild = guildSeenBy(call, uid);
    std::vector<Json::Member> info;
    for (const std::string_view technology : technologies) {
        if (!guild) break;
        const GuildTechnology::Study study = studyOf(call, *guild, technology);
        info.push_back({std::string(technology), {{"lv", study.lv}, {"end_time", study.end}}});
    }
    return Json::object(info);
}

// May be called as often as one likes: a running study comes back from studyOf unchanged, and a
// new one starts from now only when `end` is 0. Saving also fixes the first level, which from then
// on is no longer derived from the guild's level.
void studyOn(Call& call, Guild& guild) {
    for (const std::string_view technology : technologies) {
        GuildTechnology::Study study = studyOf(call, std::as_const(guild), technology);
        if (study.end == 0 && mayStudy(call, guild, study.lv + 1)) study.end = call.now + timeOf(call, study.lv + 1);
        guild.state<GuildTechnology>().of[std::string(technology)] = study;
    }
}

void studyOnEverywhere(Call& call) {
    for (auto& [guid, guild] : guildsOf(call)) studyOn(call, guild);
}

void addGuildTechnology(Routes& routes) {
    routes.on(Req::GuildTechInfo, tell);
    routes.on(Req::GuildAccelerateTech, speedUp);
    routes.redPoints["can_accelerate_tech"] = maySpeedUp;
}
