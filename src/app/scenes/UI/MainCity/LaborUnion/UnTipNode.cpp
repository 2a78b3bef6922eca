/*
 * Builds the menu for a guild member: the deeds open towards anybody come first, then those that
 * the player's post allows against the member's. Each added deed opens its dialog through deal,
 * which closes the menu after a change.
 */
#include "app/scenes/UI/MainCity/LaborUnion/UnTipNode.h"

#include "app/Network/ServerClock.h"
#include "app/scenes/UI/MainCity/LaborUnion/GuildQuestion.h"
#include "app/scenes/UI/MainCity/LaborUnion/MyUnNominateLayer.h"
#include "rules/guild/GuildPosts.h"

std::vector<UnTipNode::Deed> UnTipNode::deeds() {
    using GuildPosts::Right;
    using Kind = UnTipFriendLayer::Kind;
    const GuildMember* me = the<LaborUnionData>().getMyself();
    // Without the player's own entry there is no post to judge by; then, and for himself, even the
    // common deeds are left out.
    if (!me || me->uid == member_.uid) return {};
    const auto may = [&](Right right) { return GuildPosts::may(right, me->position, member_.position); };
    // With the time at 1000 and longAway at 300, a last login at 699 counts as long away, one at
    // 700 doesn't.
    const bool isLongAway =
        member_.player["login_time"].toInt() < the<ServerClock>().getTimeStamp() - GuildPosts::longAway;

    std::vector<Deed> deeds = ChatFriendTipNode::deeds();
    const auto add = [&](std::string_view text, int icon, std::function<void()> act) {
        deeds.push_back({text, formatText("IMGUI/MainCityRes/LaborUnionRes/myIcon%d.png", icon), std::move(act)});
    };
    if (may(Right::appoint)) add("LabUnTipE2", 3, [this] { deal<MyUnNominateLayer>(); });
    if (may(Right::removePost)) add("LabUnTipE3", 1, [this] { deal<UnTipFriendLayer>(Kind::removePost); });
    if (may(Right::abdicate)) add("LabUnTipE4", 4, [this] { deal<UnTipFriendLayer>(Kind::handOver); });
    if (may(Right::expel)) add("LabUnTipE5", 2, [this] { deal<MyUnFireLayer>(); });
    if (may(Right::replaceMaster) && isLongAway)
        add("GuildReplaceMaster", 4, [this] { deal<UnTipFriendLayer>(Kind::replaceMaster); });
    return deeds;
}
