// Activities, and the worship of an area's three greatest. No activity runs yet.

#include <algorithm>

#include "server/Routes.h"
#include "server/families/leader/Leader.h"

namespace {

constexpr size_t worshipped = 3;

Json statueOf(const Account& player, const Content& content) {
    const Property& property = player.property;
    const Leader& leader = player.state<Leader>();
    const auto weapon = leader.godWeapons.find(leader.lgw_deck);
    std::string pet;
    for (const auto& [id, companion] : leader.companions)
        if (companion.unlocked && companion.status > 0) pet = content.table("beautyconfig")[id]["pet"].toText();
    return {{"uid", player.uid},
            {"name", property.username},
            {"lv", property.lv},
            {"leader_id", property.leader},
            {"shaper", property.shaper},
            {"leader_fashion", property.leader_fashion},
            {"use_fashion_lgw", property.use_fashion_lgw},
            {"lg_id", weapon == leader.godWeapons.end() ? "" : weapon->second.lgw_id},
            {"pet", pet},
            {"use_title", property.use_title},
            {"guild_name", property.guild_name},
            {"cards", Json::array()}};
}

Json greatestThree(const Call& call) {
    std::vector<const Account*> players = call.playersOfArea();
    std::ranges::stable_sort(players, std::greater(), [](const Account* one) { return one->property.lv; });
    players.resize(std::min(players.size(), worshipped));

    std::vector<Json::Member> ranks;
    for (const Account* player : players)
        ranks.push_back({std::to_string(ranks.size() + 1), {{player->uid, statueOf(*player, call.content())}}});
    return Json::object(ranks);
}

void worshipInfo(Call& call) {
    constexpr int64_t mondayToDayZero = 3;
    Json week{{"today_week_num", (call.account.day + mondayToDayZero) % 7 + 1}};
    for (int day = 1; day <= 7; ++day)
        week = week.with(std::to_string(day), {{"box_level", "copper"}, {"has_set", false}});
    call.reply("worship_info", {{"has_worship", amountIn(call.account.today, "worship") > 0},
                                {"worship_config", call.own("worship")},
                                {"week_message", week},
                                {"top_uids", greatestThree(call)}});
}

}  // namespace

void addActivities(Routes& routes) {
    routes.on(Req::ActiveGetActiveInfo, [](Call& call) {
        call.reply("active", Json::array({}));
        call.reply("active_type", Json::object());
    });
    routes.on(Req::WorshipWorshipInfo, worshipInfo);
}
