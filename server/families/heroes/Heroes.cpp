// The player's heroes, with what their next steps cost and how far their bonds have grown, and their gear.

#include <algorithm>

#include "rules/Levels.h"
#include "rules/heroes/HeroGrowth.h"
#include "server/families/heroes/Bonds.h"

namespace {

// What one hero wears, by unique id.
using Outfit = std::map<std::string, const Army::Gear*>;

// One pass over all three sets, so that writing each hero doesn't search all gear again. Gear that
// nobody wears has an empty used_by and gathers under the empty key. The pointers lead into the
// army's maps, so the result must not outlive the army or a removal of gear from it.
std::map<std::string, Outfit> outfitsOf(const Army& army) {
    std::map<std::string, Outfit> outfits;
    for (const Army::GearSet* set : {&army.weapons, &army.treasures, &army.armor})
        for (const auto& [id, gear] : *set) outfits[gear.used_by][id] = &gear;
    return outfits;
}

// Writes one hero's record.
struct HeroSheet {
    const Account& account;
    const Content& content;
    const std::string& cid;
    const Army::Hero& hero;
    const Outfit& outfit;
    const std::vector<int>& bonds;
    const LevelCurve& curve;
    const Json row = content.table("cardconfig")[cid];

    Json level() const {
        const auto bar = HeroGrowth::ExpBar::of(curve, hero.lv, hero.exp);
        return {{"lv", hero.lv}, {"exp", hero.exp}, {"now_lv_exp", bar.now_lv_exp}, {"next_lv_gap", bar.next_lv_gap}};
    }

    // The stage or star that it has, and what the next one asks for.
    static Json step(std::string key, int reached, const Json& steps) {
        // Past the last step there is no row; the record then carries a needed level of 1 and an
        // empty cost, so that its fields are the same for every hero.
        const Json next = steps[std::to_string(reached + 1)];
        return {{std::move(key), reached},
                {"need_card_lv", next["need_card_lv"].toInt(1)},
                {"cost", next["cost"].orElse(Json::object())}};
    }

    Json skills() const {
        constexpr size_t lastPricedSlot = 3;  // the joint skill rises with it
        std::vector<Json> records;
        for (const int level : hero.skills) {
            // The number of records written so far is the index of the current skill, so this must
            // be read before the push. Four skills get price columns 1, 2, 3 and 3; the level
            // picks the same row that skillUp charges for.
            const std::string slot = std::to_string(std::min(records.size() + 1, lastPricedSlot));
            records.push_back({{"sk_id", row["skill"][records.size()]},
                               {"lv", level},
                               {"cost", content.table("cardlvgoldconfig")[std::to_string(level)][slot].toInt()}});
        }
        return Json::array(records);
    }

    Json armor() const {
        // All six positions are listed beforehand, so an empty one is sent as an empty string and
        // not left out.
        std::map<std::string, std::string> slots{{"1", ""}, {"2", ""}, {"3", ""}, {"4", ""}, {"5", ""}, {"6", ""}};
        // The outfit holds weapons and treasures too; a kind without a row in armorconfig is
        // passed over. If two pieces share a position, the one with the later id in the map's
        // order stays.
        for (const auto& [uid, gear] : outfit)
            if (const Json piece = content.table("armorconfig")[gear->kind]; piece.exists())
                slots[piece["pos"].toText()] = uid;
        return toJson(slots);
    }

    // Clients renew a hero's stats only with its record, so that must differ whenever its gear does.
    Json gear() const {
        std::vector<Json::Member> pieces;
        // All three kinds of gear count here. Refining a weapon from 3 to 4 changes the middle
        // number of its entry, and putting on another piece changes the key, so either makes the
        // record differ.
        for (const auto& [uid, piece] : outfit)
            pieces.push_back({uid, Json::array({piece->lv, piece->refinelv, piece->exp})});
        return Json::object(pieces);
    }

    Json record() const {
        return {{"cid", cid},
                {"message", account.countOf(cid + "_message")},
                {"lv_system", level()},
                {"stage_system", step("stage", hero.stage, content.table("cardstageconfig"))},
                {"star_system", step("star", hero.star, content.own("heroes")["stars"])},
                {"understandin_system", toJson(hero.potential)},
                {"office_system", toJson(hero.office)},
                {"weapon_system", {{"default_weapon_id", hero.starterWeapon}}},
                {"skill_system", skills()},
                {"karma_status", toJson(bonds)},
                {"armor", armor()},
                {"gear", gear()}};
    }
};

// Outfits and bonds are worked out once for the whole army and then looked up by hero. The lookup
// with [] yields an empty entry for a hero that has none, which is why both are local and not
// const.
Json cardsBlock(const Account& account, const Content& content) {
    std::map<std::string, Outfit> outfits = outfitsOf(account.state<Army>());
    auto bonds = bondLevelsOf(account.state<Army>(), content);
    std::vector<Json::Member> records;
    std::map<std::string, LevelCurve> curves;
    for (const auto& [cid, hero] : account.state<Army>().heroes) {
        const std::string type = content.table("cardconfig")[cid]["card_lv_type"].toText();
        // Heroes of the same type share one curve, which is built when the type first turns up.
        // References into a std::map stay valid while others are added, so the sheet can hold on
        // to it.
        const LevelCurve& curve =
            curves.try_emplace(type, content.table("cardlvtypeconfig")[type], "exp").first->second;
        records.push_back({cid, HeroSheet{account, content, cid, hero, outfits[cid], bonds[cid], curve}.record()});
    }
    return Json::object(records);
}

// The refine level and what the next one takes; nothing when its gold is nothing, since there is no next.
Json refining(const Army::Gear& gear, const Json& gold, std::string_view stone, const Content& content) {
    // The row is that of the level to come: gear refined to 2 reads row "3". Its spares are listed
    // under the gear's own kind, the stones under the id passed in.
    const Json next = gold.exists() ? content.own("heroes")["refining"][std::to_string(gear.refinelv + 1)] : Json();
    return {{"lv", gear.refinelv},
            {"gold", gold.toInt()},
            {"cost", Json{{gear.kind, next["spares"]}, {std::string(stone), next["stones"]}}}};
}

Json weaponRecord(const Army::Gear& weapon, const Account&, const Content& content) {
    // Costs are found by the next level and then by quality, so a weapon at level 10 reads its
    // quality's column in row "11". Levelling and refining have separate tables and rise
    // independently.
    const std::string quality = content.table("weaponconfig")[weapon.kind]["quality"].toText();
    const Json levelGold = content.table("weaponlvupcostgoldconfig")[std::to_string(weapon.lv + 1)][quality];
    const Json refineGold = content.table("weaponrefinelv")[std::to_string(weapon.refinelv + 1)][quality]["gold"];
    return {{"wid", weapon.kind},
            {"used_by", weapon.used_by},
            {"default", weapon.starter},
            {"lv_system", {{"lv", weapon.lv}, {"cost", Json{{"gold", levelGold.toInt()}}}}},
            {"refine_system", refining(weapon, refineGold, content.own("heroes")["weapon_stone"].toText(), content)}};
}

// With its level, so that it is sent anew when a rise of the player's lets its spare experience count.
Json treasureRecord(const Army::Gear& treasure, const Account& owner, const Content& content) {
    const std::string quality = content.table("treasureconfig")[treasure.kind]["quality"].toText();
    const Json gold = content.table("treasurerefinelv")[std::to_string(treasure.refinelv + 1)][quality];
    // A treasure's level is not taken from its lv field but worked out from its experience at each
    // sending, with the owner's level as the limit. With an owner at level 30 it is shown at 30 at
    // most, however much experience it holds.
    return {{"tid", treasure.kind},
            {"used_by", treasure.used_by},
            {"lv", LevelCurve(content.table("treasureexplv"), quality).levelAt(treasure.exp, owner.property.lv)},
            {"lv_system", Json{{"current_exp", treasure.exp}}},
            {"refine_system", refining(treasure, gold, content.own("heroes")["treasure_stone"].toText(), content)}};
}

// Needs neither account nor content, but keeps both parameters because gearBlock takes all three
// record writers through one pointer type.
Json armorRecord(const Army::Gear& piece, const Account&, const Content&) {
    return {{"armor_id", piece.kind}, {"used_by", piece.used_by}, {"lv_system", Json{{"lv", piece.lv}}}};
}

// Builds the view for one of the army's sets: the member pointer picks the set and recordOf writes
// each piece. Both are captured by value, so the view still works after addHeroes has returned.
Routes::View gearBlock(Army::GearSet Army::*set, Json (*recordOf)(const Army::Gear&, const Account&, const Content&)) {
    return [=](const Account& account, const Content& content) {
        std::vector<Json::Member> records;
        for (const auto& [id, gear] : account.state<Army>().*set)
            records.push_back({id, recordOf(gear, account, content)});
        return Json::object(records);
    };
}

// A hero that is owned already comes as a token.
void giveHero(Account& account, const Content& content, const std::string& cid, int64_t count) {
    // The result of recruit is taken off the count, so the copy that joins the army leaves no
    // token. Three copies of a new hero make the hero and 2 tokens; three of one already owned
    // make 3 tokens. A count of 0 or less changes nothing.
    if (count > 0) account.amountOf(cid + "_message") += count - account.state<Army>().recruit(cid, content);
}

// Each copy becomes a piece of its own, since wearer, level and refining are kept per piece and
// can't be held as a count.
void giveGear(Account& account, const Content& content, const std::string& kind, int64_t count) {
    for (int64_t i = 0; i < count; ++i) account.state<Army>().addGear({kind}, content);
}

// In the gear that its bonds ask for, and a whole suit of armour.
void raiseHero(Army& army, const std::string& cid, const Content& content) {
    const Json row = content.table("cardconfig")[cid];
    Army::Hero& hero = army.heroes[cid];
    // The whole hero is replaced, and fields not named here fall back to their defaults. The new
    // value is complete before it is assigned, so starterWeapon can still be read from the old
    // one.
    hero = {.lv = 80,
            .stage = 11,
            .star = 7,
            .skills = {60, 65, 70, 70},
            .potential = {30, 10, 20, 10, 25},
            .office = {5},
            .starterWeapon = hero.starterWeapon};
    // Experience has to fit the level that was just set, so it is taken from row 80 of the hero's
    // own type. This must follow the assignment above, which resets it.
    hero.exp = content.table("cardlvtypeconfig")[row["card_lv_type"].toText()]["80"]["exp"].toInt();

    // The weapons it held stay in the army but are taken off, so that the one added below is the
    // only one it wears.
    for (auto& [id, weapon] : army.weapons)
        if (weapon.used_by == cid) weapon.used_by.clear();
    // The fourth entry of karma leads to the bond that asks for a weapon, and the fifth to the one
    // that asks for a treasure.
    const Json weapon = content.table("weaponkarmaconfig")[row["karma"][3].toText()]["need_weapon"];
    const Json treasure = content.table("treasurekarmaconfig")[row["karma"][4].toText()]["need_treasure"];
    army.addGear({.kind = weapon.toText(), .used_by = cid, .lv = 80, .refinelv = 4}, content);
    // It gets experience instead of a level, because treasureRecord works the level out from that.
    army.addGear({.kind = treasure.toText(), .used_by = cid, .refinelv = 3, .exp = 40'000}, content);
    for (const auto& [id, piece] : content.table("armorconfig").members())
        if (piece["stage"].toInt() == 4) army.addGear({.kind = id, .used_by = cid, .lv = 30}, content);
}

// Every hero that can be won, a team of them raised high, and two spare pieces of all gear.
void fillArmy(Account& account, const Content& content) {
    // Only heroes with some way of getting their shards are given. Three copies of one that is new
    // leave two tokens beside it.
    for (const auto& [cid, row] : content.table("cardconfig").members())
        if (!row["patch_getway"].empty()) account.give({{cid, 3}}, content);
    // Comes after the giving, so that raiseHero finds a hero that was given already in place and
    // carries its starterWeapon over.
    for (const auto cid : {"1_card", "2_card", "8_card", "9_card", "13_card", "14_card", "20_card", "27_card"})
        raiseHero(account.state<Army>(), cid, content);
    for (const auto table : {"weaponconfig", "treasureconfig", "armorconfig"})
        for (const auto& [id, row] : content.table(table).members()) account.give({{id, 2}}, content);
}

}  // namespace

void addHeroes(Routes& routes) {
    routes.blocks["cards"] = cardsBlock;
    routes.blocks["weapon"] = gearBlock(&Army::weapons, weaponRecord);
    routes.blocks["treasure"] = gearBlock(&Army::treasures, treasureRecord);
    routes.blocks["armor"] = gearBlock(&Army::armor, armorRecord);
    routes.givers["card"] = giveHero;
    // One giver serves all three words: it passes on just the kind and the content, and addGear
    // does the rest.
    for (const auto typeWord : {"weapon", "treasure", "armor"}) routes.givers[typeWord] = giveGear;
    routes.whenFull(fillArmy);
}
