// The leader's god weapons.

#include "server/Routes.h"
#include "server/families/Leader.h"

namespace {

// What reaching `level` costs. An item is asked for only from its "from" level on, and then
// `level` times "each": with from 5 and each 20, level 4 needs none of it and level 5 needs 100.
Json costOfLevel(int level, const Json& prices) {
    Amounts cost;
    for (const auto& [item, price] : prices.members())
        if (level >= price["from"].toInt()) cost[item] = level * price["each"].toInt();
    return toJson(cost);
}

Json levelSystem(const Leader::GodWeapon& weapon, const Content& content) {
    const int next = weapon.lv + 1;
    // The top is where the level table has no next row; the weapon's own `max_lv` plays no part in
    // it. There are no prices then, and both costs come out empty.
    const bool atTop = !content.table("lgwlvconfig")[std::to_string(next)].exists();
    const Json prices = atTop ? Json() : content.own("leader").need("strengthen");
    return {{"lv", weapon.lv},
            {"max_lv", weapon.max_lv},
            {"cost", costOfLevel(next, prices["cost"])},
            {"stone_cost", costOfLevel(next, prices["stone_cost"])}};
}

// Describes the step to the next grade. With iron 3 and exp 100, an attribute of grade 2 needs 9
// of "8_item" and 300 exp.
Json refineState(const Leader::GodWeapon::Attribute& attribute, const Json& rules) {
    const int64_t next = attribute.grade + 1;
    // At the last grade the cost is empty, but "this_stage_total" is still worked out for the
    // grade after it.
    const bool atTop = next > rules["grades"].toInt();
    return {{"stage", attribute.grade},
            {"cost", atTop ? Json::object() : Json{{"8_item", next * rules["iron"].toInt()}}},
            {"this_stage_exp", attribute.exp},
            {"this_stage_total", next * rules["exp"].toInt()}};
}

Json weaponRecord(const Leader::GodWeapon& weapon, const Content& content) {
    const Json row = content.table("lgweaponconfig")[weapon.lgw_id];
    const Json rules = content.own("leader").need("refine");
    std::vector<Json> values, states;
    for (const Leader::GodWeapon::Attribute& attribute : weapon.attributes) {
        // With a percent of 5, grade 4 gives 120, and a base value of 33 becomes 39: it is
        // multiplied first, and the division then drops the rest.
        const int64_t percent = 100 + attribute.grade * rules["percent"].toInt();
        values.push_back({{attribute.key, row["second_attr"][attribute.key].toInt() * percent / 100}});
        // Pushed in step with `values`, so that the same place in "second_attr" and
        // "refine_system" means the same attribute.
        states.push_back(refineState(attribute, rules));
    }
    return {{"lgw_id", weapon.lgw_id},
            {"lv", weapon.lv},
            {"hole", toJson(weapon.hole)},
            {"lv_system", levelSystem(weapon, content)},
            {"first_attr", row["first_attr"]},
            {"second_attr", Json::array(values)},
            {"refine_system", Json::array(states)}};
}

Json godWeaponsBlock(const Account& account, const Content& content) {
    const Leader& leader = account.state<Leader>();
    std::vector<Json::Member> weapons;
    for (const auto& [id, weapon] : leader.godWeapons) weapons.push_back({id, weaponRecord(weapon, content)});
    return {{"god_weapons", Json::object(weapons)}, {"lgw_deck", leader.lgw_deck}, {"default_lg", leader.default_lg}};
}

void giveGodWeapons(Account& account, const Content& content, const std::string& lgwId, int64_t count) {
    // Each is added by a call of its own, and a count of 0 or less adds nothing.
    for (int64_t i = 0; i < count; ++i) account.state<Leader>().addGodWeapon(lgwId, content);
}

void fillGodWeapons(Account& account, const Content& content) {
    Leader& leader = account.state<Leader>();
    // Every weapon of the table is added, and `lgw_deck` is overwritten each time, so the last one
    // ends up equipped. The lines below look it up by that id and improve only this one.
    for (const auto& [id, row] : content.table("lgweaponconfig").members())
        leader.lgw_deck = leader.addGodWeapon(id, content);
    Leader::GodWeapon& equipped = leader.godWeapons[leader.lgw_deck];
    equipped.lv = equipped.max_lv = 10;
    equipped.hole = {middlingGem("red", content), middlingGem("blue", content), 0, -1};
    equipped.attributes.front().grade = 4;
}

}  // namespace

void addGodWeapons(Routes& routes) {
    // The block and the reply to the request are built by the same function, so a change to the
    // record reaches both.
    routes.blocks["god_weapons"] = godWeaponsBlock;
    routes.on(Req::GWLGWInfo,
              [](Call& call) { call.reply("god_weapons", godWeaponsBlock(call.account, call.world.content)); });
    routes.givers["lgweapon"] = giveGodWeapons;
    routes.whenFull(fillGodWeapons);
}
