// The campaign and the special dungeons. No battle is kept yet, so every player stands at their beginning.

#include "server/Routes.h"

namespace {

// The floors come from the table's keys, each with an empty list of chests, so a floor added to
// the content is listed without a change here.
Json campaign(const Call& call) {
    std::vector<Json::Member> chests;
    for (const auto& [floor, row] : call.table("dungeonworldconfig").members())
        chests.push_back({floor, Json::array({})});
    return {{"dungeon_info", Json::object()}, {"card_deck", Json::object()}, {"world_award", Json::object(chests)}};
}

// Every world is listed with the same progress, also those that the player's level doesn't open
// yet; only "can_join" tells them apart.
Json specialDungeons(const Call& call) {
    const Json untouched{{"deck", Json::object()},
                         {"today_times", 0},
                         {"last_win_times", 0},
                         {"has_play", Json::object()},
                         {"max_cross_step", 0}};
    std::vector<Json::Member> worlds;
    std::vector<Json> open;
    for (const auto& [key, row] : call.table("sepcialdungeonworldconfig").members()) {
        worlds.push_back({key, untouched});
        // With a need_lv of 30, a player of level 30 may join and one of level 29 may not.
        if (call.account.property.lv >= row["need_lv"].toInt()) open.push_back(key);
    }
    // This stands among the worlds' own keys, so no world may be called "can_join".
    return Json::object(worlds).with("can_join", Json::array(open));
}

}  // namespace

void addCampaign(Routes& routes) {
    routes.on(Req::DungeonInfo, [](Call& call) {
        call.reply("dungeon", campaign(call));
        call.reply("special_dungeon", specialDungeons(call));
    });
}
