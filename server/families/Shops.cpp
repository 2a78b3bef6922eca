// The VIP packs and the gem mine, as far as the base data tell of them.

#include "server/Routes.h"

namespace {

Json vipPacks(const Call& call) {
    const Json rules = call.own("shops").need("vip_pack");
    std::vector<Json::Member> packs;
    for (const auto& [key, row] : call.table("vipconfig").members()) {
        const int64_t level = Json(key).toInt();
        if (level < 1) continue;
        const Json price = Json::array({level * rules["worth"].needInt(), level * rules["price"].needInt()});
        packs.push_back(
            {key, {{"price", price}, {"award", row["vip_pack"]}, {"can_buy", int(call.account.vipLv >= level)}}});
    }
    return Json::object(packs);
}

Json untouchedMine(const Call& call) {
    return {{"lv", 1},
            {"now_lv_exp", 0},
            {"next_lv_exp", call.own("shops").need("mine_exp_step")},
            {"mine_cnt", call.table("gemcommonconfig")["max_mine_cnt"]},
            {"last_recover_time", call.now}};
}

}  // namespace

void addShops(Routes& routes) {
    routes.on(Req::GetBaseData, [](Call& call) {
        call.reply("vip_pack_info", vipPacks(call));
        call.reply("mine_info", untouchedMine(call));
    });
}
