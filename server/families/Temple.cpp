// The temple's gods.

#include "server/families/Families.h"

namespace {

constexpr int64_t percentPerStar = 10;

// A god keeps what every offering has given it, those of its past levels too.
Json bonusOf(const Temple::God& god, const Json& slotsByLevel, const Json& offerings) {
    Amounts bonus{{"attack_add", 0}, {"defence_add", 0}, {"hp_add", 0}, {"mdefence_add", 0}};
    const auto addOffering = [&](const std::string& id) {
        for (const auto& [stat, amount] : offerings[id]["provide"].members()) bonus[stat] += amount.toInt();
    };
    for (int lv = 1; lv < god.lv; ++lv)
        for (const Json& id : slotsByLevel[std::to_string(lv)].items()) addOffering(id.toText());
    for (const std::string& id : god.gitem) addOffering(id);
    for (auto& [stat, amount] : bonus) amount += amount * (god.star - 1) * percentPerStar / 100;
    return toJson(bonus);
}

Json godBlock(const Account& account, const Content& content) {
    std::vector<Json::Member> gods;
    for (auto [id, god] : account.temple.gods) {
        const Json slotsByLevel = content.table("godconfig").need(id)["gitem_lv"];
        god.gitem.resize(slotsByLevel[std::to_string(god.lv)].size());
        gods.push_back({id, toJson(god).with({{"index", std::stoi(id)},
                                              {"hero_add", bonusOf(god, slotsByLevel, content.table("gostitem"))}})});
    }
    return toJson(account.temple).with("gods", Json::object(gods));
}

}  // namespace

void addTemple(Routes& routes) {
    routes.blocks["god"] = godBlock;
}
