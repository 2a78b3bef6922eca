/*
 * Creates the leader's gear: it draws the secondary attributes of new equipment and god weapons
 * and stores them under a fresh unique id. Both kinds take their ids from the one counter lastId,
 * which also seeds the draw, so an id is never shared between them and the same id repeats the
 * same dice. The helper at the end picks a gem for the full account.
 */
#include "server/families/leader/Leader.h"

#include <cmath>

#include "engine/base/Random.h"
#include "rules/leader/GodWeapons.h"
#include "server/Content.h"

// A piece has as many attributes as its stage, none of a higher grade.
std::string Leader::addPiece(const std::string& lwid, const Content& content) {
    // The tables are read before the counter moves, so an unknown id changes nothing.
    const Json row = content.table("lweaponidconfig").need(lwid);
    const std::vector<Json::Member> kinds = content.own("leader").need("equipment_attributes").members();
    const int64_t stage = row["stage"].toInt();
    const double tensOfLevels = row["require_lv"].toReal() / 10;

    Random dice(uint64_t(++lastId));
    Piece piece{lwid};
    // Kinds may repeat, as each slot draws afresh. The amount is rounded up: a unit of 1.5 at
    // grade 2 for a piece of level 45 gives 1.5 * 2 * 4.5 = 13.5, stored as 14.
    for (int64_t slot = 0; slot < stage; ++slot) {
        const auto [key, unit] = dice.pick(kinds);
        const int64_t grade = dice.between(1, stage);
        piece.attributes.push_back({key, grade, int64_t(std::ceil(unit.toReal() * double(grade) * tensOfLevels))});
    }
    return pieces.emplace(std::to_string(lastId), piece).first->first;
}

std::string Leader::addGodWeapon(const std::string& lgwId, const Content& content) {
    constexpr int attributes = 3;
    const std::vector<Json::Member> kinds = content.table("lgweaponconfig").need(lgwId).need("second_attr").members();

    Random dice(uint64_t(++lastId));
    const std::string id = std::to_string(lastId);
    GodWeapon& weapon = godWeapons[id] = {lgwId};
    for (int slot = 0; slot < attributes; ++slot) weapon.attributes.push_back({dice.pick(kinds).key});
    // The first weapon leaves before the rolls are drawn, so its attributes keep the full 100
    // percent.
    if (default_lg.empty()) return default_lg = lgw_deck = id;
    for (GodWeapon::Attribute& attribute : weapon.attributes)
        attribute.roll = dice.between(GodWeapons::lowestRoll, GodWeapons::highestRoll);
    return id;
}

Json middlingGem(const Json& colour, const Content& content) {
    std::vector<Json> gems = content.table("itemconfig").items();
    std::erase_if(gems, [&](const Json& row) { return row["type"] != colour; });
    // Halfway goes by the order of the table: of five gems it takes the third. If no row has the
    // colour, at() throws.
    return gems.at(gems.size() / 2)["item_id"];
}
