#include "server/people/People.h"

#include "server/families/leader/Leader.h"

std::vector<Resident> People::ofArea(const Call& call) {
    std::vector<Resident> all = call.world.inhabitants.of(call.account.areaId, call.content());
    for (const Account* player : call.playersOfArea())
        all.push_back({player->uid, player->property.username, player->property.leader, player->property.lv});
    return all;
}

const Account& People::named(const Call& call, std::string_view uid) {
    if (uid == call.account.uid) return call.account;
    if (const auto changed = call.others.find(uid); changed != call.others.end()) return changed->second;
    if (const Account* madeUp = call.world.inhabitants.find(call.account.areaId, uid, call.content())) return *madeUp;
    return call.savedPlayer(uid);
}

bool People::isMadeUp(std::string_view uid) {
    return Inhabitants::isTheirs(uid);
}

std::vector<const Account*> People::someOthers(const Call& call, size_t count, int lowestLv) {
    std::vector<Resident> all = ofArea(call);
    std::erase_if(all, [&](const Resident& one) { return one.lv < lowestLv || one.uid == call.account.uid; });
    call.world.random.shuffle(all);
    std::vector<const Account*> others;
    for (size_t i = 0; i < std::min(count, all.size()); ++i) others.push_back(&named(call, all[i].uid));
    return others;
}

Json People::headOf(const Account& account) {
    const Property& property = account.property;
    const Leader& leader = account.state<Leader>();
    const auto weapon = leader.godWeapons.find(leader.lgw_deck);
    return {{"uid", account.uid},
            {"name", property.username},
            {"lv", property.lv},
            {"vip_lv", account.vipLv},
            {"guild_name", property.guild_name},
            {"use_title", property.use_title},
            {"avatar_info", toJson(property.avatar_info)},
            {"leader_id", property.leader},
            {"shaper", property.shaper},
            {"leader_fashion", property.leader_fashion},
            {"use_fashion_lgw", property.use_fashion_lgw},
            {"wid", weapon == leader.godWeapons.end() ? Json() : Json(weapon->second.lgw_id)}};
}
