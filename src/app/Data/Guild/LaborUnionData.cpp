/*
 * Turns guild replies into the list of guilds, the player's own guild, its members and the
 * applications to it. One handler passes the "guild" part of a reply to two setters, and each of
 * them skips a reply that lacks its block. The members are kept sorted by post, and the questions
 * about the player, the red mark and the walkers in the hall are answered from that list.
 */
#include "app/Data/Guild/LaborUnionData.h"

#include <algorithm>

#include "app/Data/Companions/HaremData.h"
#include "app/Data/Module/Fields.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/Colors.h"
#include "app/Language/Language.h"
#include "app/Network/Replies.h"

namespace {

constexpr size_t mostWalkers = 8;

}  // namespace

void GuildMember::update(const Json& record) {
    take(uid, record["uid"]);
    take(name, record["name"]);
    take(position, record["position"]);
    player = record;
}

void GuildInfo::ApplyCondition::update(const Json& record) {
    take(on, record["on"]);
    take(total_strength, record["total_strength"]);
}

void GuildInfo::update(const Json& record) {
    take(guid, record["guid"]);
    take(name, record["name"]);
    take(leader_name, record["leader_name"]);
    take(notice, record["notice"]);
    take(introduce, record["introduce"]);
    take(uid, record["uid"]);
    // Uses `leader_name`, so it must stay below the line that takes it.
    leader = record["leader"].orElse(record.with("name", leader_name));  // else his head stands with the guild's
    take(top, record["top"]);
    take(lv, record["lv"]);
    take(people, record["people"]);
    take(total_people, record["total_people"]);
    take(exp, record["exp"]);
    take(next_exp, record["next_exp"]);
    take(del_member_times, record["del_member_times"]);
    take(apply_condition, record["apply_condition"]);
    take(apply_state, record["apply_state"]);
}

LaborUnionData::LaborUnionData() {
    Replies& replies = the<Replies>();
    replies.on(*this, {Req::GuildGuildList, Req::GuildApplyGuild, Req::GuildCancelApply, Req::GuildSearchGuild},
               [this](const Json& data) { setUnListData(data["api_return"]); });
    replies.on(*this,
               {Req::GuildEnterGuild, Req::EditGuildNotice, Req::GuildEditApplyCondition, Req::GuildmMyGuildMember,
                Req::GuildDealApply, Req::GuildAppointPosition, Req::GuildRemovePosition, Req::GuildDelMember,
                Req::GuildAbdication, Req::GuildDelLasyLeader, Req::GuildMyDonate},
               [this](const Json& data) {
                   setMyUnInfo(data["guild"]);
                   setMyUnMberMessage(data["guild"]);
               });
    replies.onRedPoint(*this, "guild", [this](const Json& on) { setGuildRed(on.toBool()); });
}

void LaborUnionData::setMyUnInfo(const Json& guild) {
    if (!guild["guild_info"].exists()) return;
    // Starting from defaults keeps values of an earlier record, such as the expulsion counts, from
    // lingering.
    info_ = {};
    info_.update(guild["guild_info"]);
}

void LaborUnionData::setMyUnMberMessage(const Json& guild) {
    const Json system = guild["member_system"];
    if (!system.exists()) return;
    members_ = taken<std::vector<GuildMember>>(system["member"]);
    // The master has the lowest number and comes first. The stable sort keeps the server's order
    // within a post, and `getMyUnMberAnmate` relies on the result.
    std::ranges::stable_sort(members_, {}, &GuildMember::position);
    applications_ = system["application"].items();
}

const GuildMember* LaborUnionData::getMyPosInUnByUid(std::string_view uid) const {
    const auto found = std::ranges::find(members_, uid, &GuildMember::uid);
    // Points into `members_`, so it holds until the next member list replaces that vector.
    return found == members_.end() ? nullptr : &*found;
}

const GuildMember* LaborUnionData::getMyself() const {
    return getMyPosInUnByUid(user().uid_);
}

bool LaborUnionData::isGuildMenmber(int post) const {
    return std::ranges::count(members_, post, &GuildMember::position) > 0;
}

std::string LaborUnionData::getPerPos(int post) {
    const Json names = Language::getLanTable("LaborUnionDataPosList");
    // The list starts at 0 and posts at 1, so post 1 reads entry 0. Testing for less than 1 first
    // matters, as post 0 would wrap round to a huge index.
    return post < 1 ? "Member" : names[size_t(post - 1)].toText("Member");
}

Color LaborUnionData::getPerColorPos(int post) {
    if (post == int(GuildPost::master)) return QualityColor::gold;
    // Posts 2 to 4 are blue; 5 and numbers outside the enum are white.
    return post > int(GuildPost::master) && post < int(GuildPost::member) ? QualityColor::blue : QualityColor::white;
}

bool LaborUnionData::getGuildApplicationRed() const {
    const GuildMember* me = getMyself();
    // Lower numbers are higher posts, so this admits 1 and 2. Without a member list there is no
    // `me` and no mark.
    return me && me->isAtLeast(GuildPost::deputy) && !applications_.empty();
}

std::vector<Walker> LaborUnionData::getMyUnMberAnmate() const {
    std::vector<Walker> walkers;
    const GuildMember* me = getMyself();
    if (me) {
        walkers.push_back(Walker::of(me->player));
        // The pet comes from the player's own store instead of the member record, and is empty
        // when there is none.
        walkers.front().pet = the<HaremData>().getMyPetId().value_or("");
        walkers.front().isMe = true;
    }
    for (const GuildMember& member : members_)
        if (&member != me && walkers.size() < mostWalkers - (me ? 0 : 1)) walkers.push_back(Walker::of(member.player));
    return walkers;
}
