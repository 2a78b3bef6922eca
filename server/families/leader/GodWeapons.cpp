// The leader's god weapons: wearing, strengthening, refining, decomposing and recasting them.

#include "rules/leader/GodWeapons.h"

#include "server/Routes.h"
#include "server/families/leader/Gems.h"
#include "server/families/leader/Leader.h"

namespace {

// An item is charged from its "from" level on, and one step dearer with each level after it. With
// "from" 3 and "each" 20, level 5 takes (5 - 3 + 1) * 20 = 60, while level 2 gives no steps and
// leaves the item out altogether. An empty result therefore means that the level takes none of
// these items, which strengthen relies on for stones.
Amounts costOfLevel(int level, const Json& prices) {
    Amounts cost;
    for (const auto& [item, price] : prices.members())
        if (const int64_t steps = level - price["from"].toInt() + 1; steps > 0)
            cost[item] = steps * price["each"].toInt();
    return cost;
}

// The level table sets the limit: a weapon is at the top when there is no row for the level after
// its own.
bool isAtTop(const Leader::GodWeapon& weapon, const Content& content) {
    return !content.table("lgwlvconfig")[std::to_string(weapon.lv + 1)].exists();
}

// At the top an empty Json takes the place of the prices, so no cost is worked out for a level
// that the table lacks.
Json levelSystem(const Leader::GodWeapon& weapon, const Content& content) {
    const int next = weapon.lv + 1;
    const Json prices = isAtTop(weapon, content) ? Json() : content.own("god_weapons");
    return {{"lv", weapon.lv},
            {"max_lv", weapon.max_lv},
            {"cost", toJson(costOfLevel(next, prices["cost"]))},
            {"stone_cost", toJson(costOfLevel(next, prices["stone_cost"]))}};
}

// Both the iron and the experience grow with the grade being aimed at: from grade 2, the step to 3
// takes three times each. The total must agree with what refine counts as needed, or the player
// sees a wrong bar.
Json refineState(const Leader::GodWeapon::Attribute& attribute, const Json& rules) {
    const int64_t next = attribute.grade + 1;
    const bool atTop = next > rules["grades"].toInt();
    return {{"stage", attribute.grade},
            {"cost", atTop ? Json::object() : Json{{GodWeapons::iron, next * rules["iron"].toInt()}}},
            {"this_stage_exp", attribute.exp},
            {"this_stage_total", next * rules["exp"].toInt()}};
}

// Values and refining states are pushed in the same order as the weapon's attributes, so one
// position means the same attribute in both lists. Refine takes that position, counted from 1.
Json weaponRecord(const Leader::GodWeapon& weapon, const Content& content) {
    const Json row = content.table("lgweaponconfig")[weapon.lgw_id];
    const Json rules = content.own("god_weapons").need("refine");
    std::vector<Json> values, states;
    for (const Leader::GodWeapon::Attribute& attribute : weapon.attributes) {
        // The grade adds to the roll before the table's value is scaled. With a roll of 90, grade
        // 2 and 5 percent a grade, a table value of 200 yields 200 * 100 / 100 = 200. The division
        // drops any fraction.
        const int64_t percent = attribute.roll + attribute.grade * rules["percent"].toInt();
        values.push_back({{attribute.key, row["second_attr"][attribute.key].toInt() * percent / 100}});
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
    for (int64_t i = 0; i < count; ++i) account.state<Leader>().addGodWeapon(lgwId, content);
}

// Each pass equips the weapon just added, so the last row of the table is the one left in use. The
// default weapon stays as addGodWeapon set it.
void fillGodWeapons(Account& account, const Content& content) {
    Leader& leader = account.state<Leader>();
    for (const auto& [id, row] : content.table("lgweaponconfig").members())
        leader.lgw_deck = leader.addGodWeapon(id, content);
    Leader::GodWeapon& equipped = leader.godWeapons[leader.lgw_deck];
    // Both levels are set together, because refining looks at max_lv and not at lv.
    equipped.lv = equipped.max_lv = 10;
    // Two holes are filled, one is open and empty, and the last is still locked.
    equipped.hole = {middlingGem("red", content), middlingGem("blue", content), 0, -1};
    for (Leader::GodWeapon::Attribute& attribute : equipped.attributes) attribute.roll = 100;
    equipped.attributes.front().grade = 4;
}

// Older saves have the first hole locked, and no screen opens that one.
void tellAtLogin(Call& call) {
    // The holes are opened in the saved state itself, and before the reply, so that the block
    // already shows them open.
    for (auto& [id, weapon] : call.account.state<Leader>().godWeapons)
        if (!weapon.hole.empty() && weapon.hole.front() == -1) weapon.hole.front() = 0;
    call.reply("god_weapons", godWeaponsBlock(call.account, call.content()));
}

// Answers a reference into the leader's map. It holds while other weapons are erased, but not once
// this one is.
Leader::GodWeapon& owned(Call& call, const std::string& id) {
    auto& weapons = call.account.state<Leader>().godWeapons;
    const auto found = weapons.find(id);
    require(found != weapons.end(), "You don't have that god weapon.");
    return found->second;
}

// Neither the equipped weapon nor the default one may be used up. Decomposing by quality filters
// with this, and spare demands it of a weapon chosen by id.
bool isSpare(const Leader& leader, const std::string& id) {
    return id != leader.lgw_deck && id != leader.default_lg;
}

// The id is first compared with the two weapons in use, then looked up, so an unknown id passes
// the first check and fails in owned.
const Leader::GodWeapon& spare(Call& call, const std::string& id) {
    require(isSpare(call.account.state<Leader>(), id), "That god weapon is not in your bag.");
    return owned(call, id);
}

// Quality and needed level come from the table by kind; the level is the weapon's own.
GodWeapons::Grade gradeOf(const Call& call, const Leader::GodWeapon& weapon) {
    const Json row = call.table("lgweaponconfig")[weapon.lgw_id];
    return {int(row["quality"].toInt()), int(row["need_lv"].toInt()), weapon.lv};
}

// Diamonds stand in for missing iron.
void payMaterials(Call& call, Amounts cost) {
    // Indexing creates an entry of 0 when the cost names no iron, so the steps below need no
    // special case for it.
    int64_t& iron = cost[GodWeapons::iron];
    const int64_t held = call.account.countOf(GodWeapons::iron);
    // The price has to be worked out from the full need, before the next line cuts it down. With
    // 50 needed and 30 held, the call sees 50 and 30, and afterwards 30 are paid as iron.
    call.pay("coin", GodWeapons::priceOfMissingIron(iron, held, call.table("mainconfig")["coin_8_item"].toInt()));
    iron = std::min(iron, held);
    call.payAll(toJson(cost));
}

// What comes back of a weapon that is used up: its gems, and that percent of the cost of its levels.
void addRemains(Amounts& back, const Call& call, const Leader::GodWeapon& weapon, int64_t percent) {
    // The sum covers the levels the weapon has now, not those it has lost or the stones spent on
    // it. If an item costs 10, 20 and 30 for levels 1 to 3, that makes 60, and 50 percent gives
    // back 30.
    Amounts spent;
    for (int level = 1; level <= weapon.lv; ++level)
        for (const auto& [item, count] : costOfLevel(level, call.own("god_weapons")["cost"])) spent[item] += count;
    // The percentage is taken of the whole sum, so rounding down happens once for each item and
    // not at each level. Shares of nothing are left out of the yield.
    for (const auto& [item, count] : spent)
        if (const int64_t share = count * percent / 100; share > 0) back[item] += share;
    // A hole counts as filled only if its value is found in the item table, which passes over the
    // marks for empty and locked holes. Gems come back whole, whatever the percentage.
    for (const Json& hole : weapon.hole)
        if (call.table("itemconfig")[hole.toText()].exists()) ++back[hole.toText()];
}

void wear(Call& call) {
    Leader& leader = call.account.state<Leader>();
    // The field has to be there but may be empty: an empty id asks to take the weapon off, and
    // then the default one is put on instead.
    require(call.fields["ulgw_id"].exists(), "Choose a god weapon.");
    const std::string id = call.fields["ulgw_id"].toText();
    if (id.empty())
        require(leader.lgw_deck != leader.default_lg, "Your first god weapon can't be taken off.");
    else
        require(gradeOf(call, owned(call, id)).needLv <= call.account.property.lv, "Your level is too low for that.");
    leader.lgw_deck = id.empty() ? leader.default_lg : id;
    // Nobody looks for them in one that he doesn't carry. Older saves have some in any.
    for (auto& [other, weapon] : leader.godWeapons)
        if (other != leader.lgw_deck) takeOutGems(call.account, weapon.hole);
}

// The table needs to list only the levels where the chance changes. With entries for 1, 5 and 10,
// level 7 goes down to 5 and uses that one. Level 1 has to be there, as the search ends at it.
int64_t percentOfSuccess(int level, const Json& chances) {
    while (level > 1 && !chances[std::to_string(level)].exists()) --level;
    return chances[std::to_string(level)].needInt();
}

// The materials are paid before the outcome is known, so a failed attempt costs as much as a
// successful one. A stone comes on top of them and doesn't replace them.
void strengthen(Call& call) {
    Leader::GodWeapon& weapon = owned(call, call.text("ulgw_id"));
    require(!isAtTop(weapon, call.content()), "That god weapon is at its highest level.");
    const Json rules = call.own("god_weapons");
    const int next = weapon.lv + 1;
    payMaterials(call, costOfLevel(next, rules["cost"]));

    const bool sure = call.fields["use_stone"].toBool();
    if (sure) {
        const Amounts stones = costOfLevel(next, rules["stone_cost"]);
        require(!stones.empty(), "That level takes no Nuwa's Stone.");
        call.payAll(toJson(stones));
    }
    // A draw from 1 to 100 succeeds when it is no more than the chance, so 30 wins on 30 draws of
    // 100. With a stone nothing is drawn. On failure, if "falls_from" is 6, a weapon of level 5
    // drops to 4, but one of level 4 stays.
    if (sure || call.world.random.between(1, 100) <= percentOfSuccess(next, rules["chances"]))
        weapon.lv = next;
    else if (next >= rules["falls_from"].toInt())
        --weapon.lv;
    // A fall leaves max_lv alone, so the refining that a weapon has earned is not lost with its
    // level.
    weapon.max_lv = std::max(weapon.max_lv, weapon.lv);
    // The attempt counts as a deed whether it succeeds or not.
    call.deed("god_weapon_up");
}

// A weapon can hold the same attribute more than once, since its slots are drawn independently.
// The number of matches is part of the row's key, as in "2_" plus the attribute, and the
// material's suit picks the columns that bound the draw.
int64_t drawRefineExp(Call& call, const Leader::GodWeapon& material, const std::string& key) {
    const auto count = std::ranges::count(material.attributes, key, &Leader::GodWeapon::Attribute::key);
    require(count > 0, "That god weapon lacks the attribute.");
    const Json range = call.table("lgwrefineoffer").need(std::to_string(count) + "_" + key);
    const std::string suit = call.table("lgweaponconfig")[material.lgw_id]["suit"].toText();
    return call.world.random.between(range["min_suit_" + suit].toInt(), range["max_suit_" + suit].toInt());
}

void refine(Call& call) {
    Leader& leader = call.account.state<Leader>();
    require(call.text("master_ulgw") == leader.lgw_deck, "Only the god weapon in use can be refined.");
    Leader::GodWeapon& master = owned(call, leader.lgw_deck);
    require(gradeOf(call, master).quality >= GodWeapons::refineQuality && master.max_lv >= GodWeapons::refineLevel,
            "That god weapon can't be refined yet.");
    // The position comes counted from 1 and is limited to the attributes there are, so the index
    // can't run past the end.
    auto& attribute = master.attributes[size_t(call.count("attr_pos", 1, std::ssize(master.attributes)) - 1)];
    const Json rules = call.own("god_weapons").need("refine");
    // The weapon's highest level caps the grade as well: with 10 grades in the rules and a max_lv
    // of 7, refining ends at 7.
    const int64_t highest = std::min<int64_t>(rules["grades"].toInt(), master.max_lv);
    require(attribute.grade < highest, "That attribute can't rise any further.");

    const std::string materialId = call.text("slave_ulgw");
    const Leader::GodWeapon& material = spare(call, materialId);
    require(GodWeapons::mayRefineWith(gradeOf(call, master), gradeOf(call, material)), "That is no fit material.");
    payMaterials(call, {{GodWeapons::iron, (attribute.grade + 1) * rules["iron"].toInt()}});

    // Reads the grade anew at each call, so the threshold rises as the loop below raises the
    // grade.
    const auto needed = [&] { return (attribute.grade + 1) * rules["exp"].toInt(); };
    attribute.exp += drawRefineExp(call, material, attribute.key);
    // One material can carry an attribute over several grades. With 100 experience in the rules,
    // grade 1 and 450 collected, 200 are taken for grade 2; the 250 left don't reach the 300 for
    // grade 3. The subtraction must come before the grade rises, or the next threshold would be
    // taken.
    for (; attribute.grade < highest && attribute.exp >= needed(); ++attribute.grade) attribute.exp -= needed();
    // This bites only when the loop stopped at the highest grade: the surplus is cut to one short
    // of the next step.
    attribute.exp = std::min(attribute.exp, needed() - 1);

    Amounts gems;
    // At 0 percent only the gems come back. They have to be collected before the erase below,
    // which ends the reference to the material.
    addRemains(gems, call, material, 0);
    call.account.give(toJson(gems), call.content());
    leader.godWeapons.erase(materialId);
}

// The player names either single weapons or whole qualities, and the request fails if it has both
// or neither. Weapons picked by quality are filtered here; those named by id are checked later,
// when decompose calls spare.
std::vector<std::string> chosenToDecompose(Call& call) {
    const std::vector<Json> qualities = call.fields["stage"].items();
    std::vector<std::string> ids;
    for (const Json& id : call.fields["ulgw_ids"].items()) ids.push_back(id.toText());
    require(ids.empty() != qualities.empty(), "Choose what to dismantle.");

    const Leader& leader = call.account.state<Leader>();
    for (const auto& [id, weapon] : leader.godWeapons)
        if (isSpare(leader, id) &&
            std::ranges::count(qualities, gradeOf(call, weapon).quality, [](const Json& one) { return one.toInt(); }))
            ids.push_back(id);
    require(!ids.empty(), "You have no such god weapon to dismantle.");
    return ids;
}

void decompose(Call& call) {
    const Json rules = call.own("god_weapons");
    Amounts back;
    // The loop runs over copied ids, so it can erase from the map as it goes. An id named twice
    // isn't counted twice, since spare no longer finds it.
    for (const std::string& id : chosenToDecompose(call)) {
        const Leader::GodWeapon& weapon = spare(call, id);
        for (const auto& [item, count] : rules["decompose"][std::to_string(gradeOf(call, weapon).quality)].members())
            back[item] += count.toInt();
        // From the recast level on, the cost of the levels comes back in full; below it, the
        // percentage of the rules applies. The weapon is read here for the last time before it is
        // erased.
        addRemains(back, call, weapon, weapon.lv >= GodWeapons::recastLevel ? 100 : rules["decompose_percent"].toInt());
        call.account.state<Leader>().godWeapons.erase(id);
    }
    call.account.give(toJson(back), call.content());
    call.result({{"all_items", toJson(back)}});
}

// The weapon is melted down, and a new one of its kind is part of the yield.
void recast(Call& call) {
    const std::string id = call.text("ulgw_ids");
    const Leader::GodWeapon& weapon = spare(call, id);
    require(weapon.lv >= GodWeapons::recastLevel, "That god weapon is too weak to be recast.");
    Amounts remains;
    addRemains(remains, call, weapon, 100);
    // The yield starts with one weapon of the same kind, to which the remains are added. It must
    // be complete before the old weapon is erased, because it is read from that.
    Json yield{{weapon.lgw_id, 1}};
    for (const auto& [item, count] : remains) yield = yield.with(item, count);
    // The answer goes out before the preview returns, so a preview shows just what the real recast
    // gives, while nothing is paid or changed.
    call.result({{"all_items", yield}});
    if (call.fields["preview"].toBool()) return;

    call.pay("coin", GodWeapons::recastPrice);
    call.account.state<Leader>().godWeapons.erase(id);
    call.account.give(yield, call.content());
}

}  // namespace

// Besides the requests, this hooks in the block that the client is sent, the giver that adds
// weapons by number, and the filling of the full account.
void addGodWeapons(Routes& routes) {
    routes.blocks["god_weapons"] = godWeaponsBlock;
    routes.on(Req::GWLGWInfo, tellAtLogin);
    routes.on(Req::GWUseulgw, wear);
    routes.on(Req::GWdUpulgw, strengthen);
    routes.on(Req::GWdUpFineUp, refine);
    routes.on(Req::GWdisulgw, decompose);
    routes.on(Req::GWdRecastUlgw, recast);
    routes.givers["lgweapon"] = giveGodWeapons;
    routes.whenFull(fillGodWeapons);
}
