// The VIP packs, as far as the base data tell of them.

#include "server/Routes.h"

namespace {

Json vipPacks(const Call& call) {
    const Json rules = call.own("shops").need("vip_pack");
    std::vector<Json::Member> packs;
    for (const auto& [key, row] : call.table("vipconfig").members()) {
        const int64_t level = Json(key).toInt();
        // Level 0 would get a pack with a price of zero.
        if (level < 1) continue;
        // First the worth, then the price, both in proportion to the level: with 100 and 30 in the
        // rules, level 2 gives [200, 60].
        const Json price = Json::array({level * rules["worth"].needInt(), level * rules["price"].needInt()});
        packs.push_back(
            {key, {{"price", price}, {"award", row["vip_pack"]}, {"can_buy", int(call.account.vipLv >= level)}}});
    }
    return Json::object(packs);
}

}  // namespace

void addShops(Routes& routes) {
    routes.on(Req::GetBaseData, [](Call& call) { call.reply("vip_pack_info", vipPacks(call)); });
}
