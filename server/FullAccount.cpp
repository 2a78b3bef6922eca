/*
 * Fills one account from the content tables, so that what it holds follows the rows they have,
 * while the team of raised heroes is named in the code. makeFull runs the steps on the same
 * account: purse and bags first, then temple and army, then the leader's own things, and
 * companions last. Much is assigned and not added, so where two steps set the same amount, the
 * later one decides. Pieces of gear are made by the account's own methods, and the code then
 * raises or equips them by the key they return.
 */
#include "server/FullAccount.h"

#include "server/Content.h"

namespace {

void fillPurse(Account& account, const Content& content) {
    account.property.lv = int(content.table("mainconfig")["max_leader_lv"].toInt());
    account.give({{"gold", 50'000'000}, {"coin", 100'000}, {"food", 500'000}, {"soul", 20'000}}, content);
    for (const auto token : {"generalToken", "pvpToken", "featsToken", "chaosToken", "guildToken", "gachaToken"})
        account.amountOf(token) = 20'000;
}

void fillInventories(Account& account, const Content& content) {
    // The count is assigned to the row's id with the ending put on, so "1_card" with "_patch" sets
    // "1_card_patch" to 25. The type word is taken from the bare id: an "item" row of the first
    // table gets 10 * 20 = 200, another row 20.
    const auto giveEach = [&](std::string_view table, const std::string& ending, int64_t count) {
        for (const auto& [id, row] : content.table(table).members())
            account.amountOf(id + ending) = typeWordOf(id) == "item" ? 10 * count : count;
    };
    giveEach("itemconfig", "", 20);
    giveEach("gostitem", "", 30);
    giveEach("starconfig", "", 5);
    giveEach("cardconfig", "_patch", 25);
    giveEach("weaponconfig", "_patch", 25);
}

// Halfway up, so that there is still something to raise and to light.
void fillTempleAndStars(Account& account, const Content& content) {
    Temple& temple = account.temple;
    for (const auto& [id, god] : content.table("godconfig").members()) {
        // The sum is halved as a whole number, so 9 levels give 10 / 2 = 5 and 10 levels give 11 /
        // 2 = 5.
        temple.gods[id] = {.lv = int(god["gitem_lv"].size() + 1) / 2, .star = 3};
        temple.current_god = id;
    }
    // With fewer gods than places, the places left over keep what they had.
    auto god = temple.gods.begin();
    for (std::string& place : temple.god_deck)
        if (god != temple.gods.end()) place = (god++)->first;

    // All faces but the last of each room are lit: of 5 faces, 4. Adding to i, and not taking 1
    // from the size, keeps a room without faces from wrapping round to a huge count.
    for (const auto& [id, room] : content.table("facesconfig").members())
        for (size_t i = 0; i + 1 < room["faces"].size(); ++i)
            account.starSigns.faces[id].insert(room["faces"][i].toText());
}

// In the gear that its bonds ask for, and a whole suit of armour.
void raiseHero(Army& army, const std::string& cid, const Content& content) {
    const Json row = content.table("cardconfig")[cid];
    Army::Hero& hero = army.heroes[cid];
    // The whole hero is replaced, and fields not named here go back to their defaults. The starter
    // weapon is read from the old hero before the assignment, and would be lost without that.
    hero = {.lv = 80,
            .stage = 11,
            .star = 7,
            .skills = {60, 65, 70, 70},
            .potential = {30, 10, 20, 10, 25},
            .office = {5},
            .starterWeapon = hero.starterWeapon};
    // The row "80" has to match the level set above; change both together.
    hero.exp = content.table("cardlvtypeconfig")[row["card_lv_type"].toText()]["80"]["exp"].toInt();

    // Whatever weapon he held is let go first, or two weapons would name him as their user.
    for (auto& [id, weapon] : army.weapons)
        if (weapon.used_by == cid) weapon.used_by.clear();
    // The karma list counts from 0: its fourth entry leads to the weapon, its fifth to the
    // treasure.
    const Json weapon = content.table("weaponkarmaconfig")[row["karma"][3].toText()]["need_weapon"];
    const Json treasure = content.table("treasurekarmaconfig")[row["karma"][4].toText()]["need_treasure"];
    army.addGear({.kind = weapon.toText(), .used_by = cid, .lv = 80, .refinelv = 4}, content);
    army.addGear({.kind = treasure.toText(), .used_by = cid, .refinelv = 3, .exp = 40'000}, content);
    for (const auto& [id, piece] : content.table("armorconfig").members())
        if (piece["stage"].toInt() == 4) army.addGear({.kind = id, .used_by = cid, .lv = 30}, content);
}

// Every hero that can be won, a team of them raised high, and two spare pieces of all gear.
void fillArmy(Account& account, const Content& content) {
    for (const auto& [cid, row] : content.table("cardconfig").members())
        if (!row["patch_getway"].empty()) account.give({{cid, 3}}, content);
    for (const auto cid : {"1_card", "2_card", "8_card", "9_card", "13_card", "14_card", "20_card", "27_card"})
        raiseHero(account.army, cid, content);
    for (const auto table : {"weaponconfig", "treasureconfig", "armorconfig"})
        for (const auto& [id, row] : content.table(table).members()) account.give({{id, 2}}, content);
    account.army.barracksPeople = 30'000;
}

// The gem of a colour that comes halfway down the item table's.
Json middlingGem(const Json& colour, const Content& content) {
    std::vector<Json> gems = content.table("itemconfig").items();
    std::erase_if(gems, [&](const Json& row) { return row["type"] != colour; });
    // Of 10 gems this takes index 5, the sixth in table order. A colour without any gem makes at()
    // throw.
    return gems.at(gems.size() / 2)["item_id"];
}

// Each has a gem, an empty hole and a locked one, and the last waits for its break-through.
void fillDecorations(Leader& leader, const Content& content) {
    int position = 0;
    for (Leader::Decoration& decoration : leader.decorations) {
        // The table's keys start at 1, so the position is raised before it is used.
        const Json colour = content.table("decorationshole")[std::to_string(++position)]["1"]["type"];
        decoration = {.lv = 60, .hole = {middlingGem(colour, content), 0, -1}};
    }
    leader.decorations.back().need_break = true;
}

// It wears the last suit, and has a piece of each stage of every suit in the bag.
void fillEquipment(Leader& leader, const Content& content) {
    const Json lastSuit = content.table("lweaponidconfig").items().back()["suit"];
    for (const auto& [lwid, row] : content.table("lweaponidconfig").members()) {
        // One stage for each position: position 2 comes at stage 2, position 3 at stage 3.
        if (row["pos"] == row["stage"]) leader.addPiece(lwid, content);
        if (row["suit"] != lastSuit || row["stage"] != 5) continue;
        // Positions count from 1 and the deck from 0, so position 1 goes into slot 0. A row of the
        // last suit with position and stage both 5 is added twice, once for the bag and once to
        // wear.
        const std::string worn = leader.deck.at(size_t(row["pos"].toInt() - 1)) = leader.addPiece(lwid, content);
        leader.pieces[worn].star = 3;
    }
}

void fillGodWeapons(Leader& leader, const Content& content) {
    // Each new weapon takes the place of the one before, so that of the table's last row stays
    // equipped.
    for (const auto& [id, row] : content.table("lgweaponconfig").members())
        leader.lgw_deck = leader.addGodWeapon(id, content);
    Leader::GodWeapon& equipped = leader.godWeapons[leader.lgw_deck];
    equipped.lv = equipped.max_lv = 10;
    equipped.hole = {middlingGem("red", content), middlingGem("blue", content), 0, -1};
    equipped.attributes.front().grade = 4;
}

// The last one is left to be unlocked.
void fillCompanions(Account& account, const Content& content) {
    account.leader.companions["1_beauty"] = {.exp = 5000, .status = 1, .unlocked = true};
    account.leader.companions["2_beauty"] = {.exp = 500, .unlocked = true};
    // Runs after fillInventories, so an id that both have set ends at 50.
    for (const auto& [id, row] : content.table("beautyfoodconfig").members()) account.amountOf(id) = 50;
}

}  // namespace

void makeFull(Account& account, const Content& content) {
    fillPurse(account, content);
    fillInventories(account, content);
    fillTempleAndStars(account, content);
    fillArmy(account, content);
    fillDecorations(account.leader, content);
    fillEquipment(account.leader, content);
    fillGodWeapons(account.leader, content);
    fillCompanions(account, content);
}
