// Wearing, strengthening, refining and merging the heroes' weapons, treasures and armour.

#include <algorithm>

#include "rules/Levels.h"
#include "rules/heroes/GearGrowth.h"
#include "server/families/heroes/Bonds.h"

namespace {

using Gear = Army::Gear;

constexpr int64_t mostLevels = 1000;

Army& armyOf(Call& call) {
    return call.account.state<Army>();
}

// The reference is into the set: it stays good while other pieces are erased, but not this one.
Gear& pieceOf(Army::GearSet& set, std::string_view uid) {
    const auto found = set.find(uid);
    require(found != set.end(), "You don't have that piece.");
    return found->second;
}

const Army::Hero& wearerOf(Call& call) {
    const auto found = armyOf(call).heroes.find(call.text("ucid"));
    require(found != armyOf(call).heroes.end(), "You don't have that hero.");
    return found->second;
}

// The player's own level, up to a maximum: level 90 with a `max_leader_lv` of 80 gives 80.
int highestLevel(const Call& call) {
    return std::min(call.account.property.lv, int(call.table("mainconfig")["max_leader_lv"].needInt()));
}

// Takes off the hero's pieces that `isInTheWay`, and puts this one on.
void putOn(Army::GearSet& set, Gear& piece, const std::string& ucid, auto isInTheWay) {
    // This also clears the piece itself if the hero wears it already, so setting its wearer must
    // come after the loop. A former wearer needs no step here: overwriting `used_by` takes the
    // piece from him.
    for (auto& [uid, other] : set)
        if (other.used_by == ucid && isInTheWay(other)) other.used_by.clear();
    piece.used_by = ucid;
}

void putOn(Army::GearSet& set, Gear& piece, const std::string& ucid) {
    putOn(set, piece, ucid, [](const Gear&) { return true; });
}

// Answers what it was.
Gear useUpSpare(Army::GearSet& set, const std::string& uid, const Gear& raised) {
    // A copy, because the piece is erased below and the callers still look at its kind or
    // experience.
    const Gear spare = pieceOf(set, uid);
    // The address check keeps a piece from being used up for itself, which would leave the
    // caller's reference to it dangling. The level of a treasure lies in its experience and can't
    // be seen here; `requireUnraised` looks at that.
    require(&set[uid] != &raised && spare.used_by.empty() && spare.lv == 1 && spare.refinelv == 0,
            "Only spare pieces can be used up.");
    require(!spare.starter, "The weapon that a hero came with can't be used up.");
    set.erase(uid);
    return spare;
}

int buyLevels(Call& call, Gear& piece, const GearGrowth::LevelPrices& prices, int highest) {
    const int count = int(call.count("num", 1, mostLevels));
    require(piece.lv + count <= highest, "It can rise no higher for now.");
    for (int step = 0; step < count; ++step) {
        // Each price is that of the level reached: two levels from 4 cost the prices of 5 and 6.
        const Json gold = prices.of(++piece.lv);
        require(gold.exists(), "It can rise no higher.");
        call.pay("gold", gold.toInt());
    }
    return count;
}

int treasureLevel(const Call& call, const Gear& treasure) {
    const std::string quality = call.table("treasureconfig")[treasure.kind]["quality"].toText();
    return LevelCurve(call.table("treasureexplv"), quality).levelAt(treasure.exp);
}

// Answers the spare pieces that it has used up.
std::vector<Gear> refine(Call& call, Army::GearSet& set, Gear& piece, const Json& gold, std::string_view stone,
                         const Json& spares) {
    require(gold.exists(), "It can be refined no further.");
    // Raised first, so that the step is that of the level being reached, the same one for which
    // the caller has looked up `gold`.
    const Json step = call.own("heroes")["refining"][std::to_string(++piece.refinelv)];
    require(int64_t(spares.size()) == step["spares"].toInt(), "That takes another number of spare pieces.");
    std::vector<Gear> used;
    for (const Json& uid : spares.items()) {
        // Erases at once, so a piece that is named twice is not found the second time.
        used.push_back(useUpSpare(set, uid.toText(), piece));
        require(used.back().kind == piece.kind, "The spare pieces must be of its own kind.");
    }
    call.pay("gold", gold.toInt());
    // `stone` names the setting that holds the item's id, not the item itself.
    call.pay(call.own("heroes")[stone].toText(), step["stones"].toInt());
    return used;
}

// A hero whose weapon is taken goes back to the one that it came with.
void wearWeapon(Call& call) {
    Army& army = armyOf(call);
    const std::string ucid = call.text("ucid");
    const std::string starter = wearerOf(call).starterWeapon;
    Gear& weapon = pieceOf(army.weapons, call.text("uwid"));
    const Json row = call.table("weaponconfig")[weapon.kind];
    const Json hero = call.table("cardconfig")[ucid];
    const std::string onlyFor = row["related_hero"].toText();
    const bool fits = row["left_weapon"] == hero["left_weapon"] && row["right_weapon"] == hero["right_weapon"] &&
                      (onlyFor.empty() || onlyFor == ucid);
    // A starter weapon goes by its unique id and skips the test of the rows: only the hero that it
    // came with may take it.
    require(weapon.starter ? call.text("uwid") == starter : fits, "This hero can't wield that weapon.");

    // This must come before `putOn`, while `used_by` still names the loser. When the hero already
    // wears this weapon, he is the loser himself: his starter is marked as worn here, and `putOn`
    // clears it again. In the other order he would end with two weapons. A weapon that nobody
    // wears has no loser.
    if (const auto loser = army.heroes.find(weapon.used_by); loser != army.heroes.end())
        if (const auto own = army.weapons.find(loser->second.starterWeapon); own != army.weapons.end())
            own->second.used_by = loser->first;
    putOn(army.weapons, weapon, ucid);
}

void strengthenWeapon(Call& call) {
    Gear& weapon = pieceOf(armyOf(call).weapons, call.text("uwid"));
    const int quality = int(call.table("weaponconfig")[weapon.kind]["quality"].toInt());
    call.deed("weapon_strengthen",
              buyLevels(call, weapon, {call.table("weaponlvupcostgoldconfig"), quality}, highestLevel(call)));
}

void refineWeapon(Call& call) {
    require(call.account.property.lv >= call.table("mainconfig")["weapon_gacha_open"].toInt(),
            "Your level is too low to refine weapons.");
    Gear& weapon = pieceOf(armyOf(call).weapons, call.text("uwid"));
    const std::string quality = call.table("weaponconfig")[weapon.kind]["quality"].toText();
    const Json gold = call.table("weaponrefinelv")[std::to_string(weapon.refinelv + 1)][quality]["gold"];
    refine(call, armyOf(call).weapons, weapon, gold, "weapon_stone", call.fields["cost_uwids"]);
    call.deed("weapon_refine");
}

void wearTreasure(Call& call) {
    // The same limit as in `Army::takeOffHiddenTreasures`, which would take off at the next login
    // what is worn below it.
    require(wearerOf(call).stage >= GearGrowth::treasureHeroStage, "This hero's stage is too low for a treasure.");
    putOn(armyOf(call).treasures, pieceOf(armyOf(call).treasures, call.text("utid")), call.text("ucid"));
}

// The experience tells the level. A treasure that has gathered some but is still at level 1
// passes, and what it has gathered goes with it.
void requireUnraised(const Call& call, const Gear& treasure) {
    require(treasureLevel(call, treasure) == 1, "Only spare pieces can be used up.");
}

// Takes one material, and answers the experience that it gives.
int64_t feed(Call& call, const std::string& id, const Gear& treasure) {
    // An id is either one of the experience items, which are paid like a price, or the unique id
    // of a spare treasure.
    if (std::ranges::count(GearGrowth::treasureExpItems, id) > 0) {
        call.pay(id, 1);
        return call.table("itemconfig")[id]["offer"]["treasure_exp"].needInt();
    }
    const Gear spare = useUpSpare(armyOf(call).treasures, id, treasure);
    requireUnraised(call, spare);
    return call.table("treasureconfig")[spare.kind]["offer_exp"].toInt();
}

// What exceeds the player's level stays with the treasure, and counts when he rises.
void strengthenTreasure(Call& call) {
    Gear& treasure = pieceOf(armyOf(call).treasures, call.text("treasure"));
    require(treasureLevel(call, treasure) < highestLevel(call), "A treasure's level can't pass your own.");
    const Json materials = call.fields["costs"];
    require(materials.size() <= GearGrowth::treasureFeeds, "Those are too many materials.");
    int64_t exp = 0;
    // Empty places in the list are skipped here, though they count towards the limit above.
    for (const Json& id : materials.items())
        if (id.exists()) exp += feed(call, id.toText(), treasure);
    require(exp > 0, "Choose some materials first.");
    // One gold for each point of experience: 300 points cost 300 gold.
    call.pay("gold", exp);
    treasure.exp += exp;
    call.deed("treasure_strengthen");
}

void refineTreasure(Call& call) {
    require(call.account.property.lv >= GearGrowth::treasureRefineLevel, "Your level is too low to refine treasures.");
    Gear& treasure = pieceOf(armyOf(call).treasures, call.text("utid"));
    const std::string quality = call.table("treasureconfig")[treasure.kind]["quality"].toText();
    const Json gold = call.table("treasurerefinelv")[std::to_string(treasure.refinelv + 1)][quality];
    // `refine` tests only `lv`, which doesn't tell how far a treasure has risen, so the spares
    // that it answers are tested by their experience here.
    for (const Gear& spare :
         refine(call, armyOf(call).treasures, treasure, gold, "treasure_stone", call.fields["cost_utids"]))
        requireUnraised(call, spare);
    call.deed("treasure_refine");
}

Json armorRow(const Call& call, const Gear& piece) {
    return call.table("armorconfig")[piece.kind];
}

Json rowOfNamedType(const Call& call, const Gear& piece) {
    const Json row = armorRow(call, piece);
    require(row["bonus_type"].toText() == call.text("bonus_type"), "That armour is of another kind.");
    return row;
}

void wearArmor(Call& call) {
    constexpr int cloak = 5, pouch = 6;
    const Army::Hero& hero = wearerOf(call);
    Gear& piece = pieceOf(armyOf(call).armor, call.text("user_armor_id"));
    const Json row = armorRow(call, piece);
    const int64_t pos = call.count("pos", 1, pouch);
    require(pos == row["pos"].toInt(), "That armour is not worn there.");
    // Strictly above: a cloak of stage 2 needs a hero of stage 3 or more. For pouches one office
    // level holds, whatever their row.
    require(pos != cloak || hero.stage > row["stage"].toInt(), "This hero's stage is too low for that.");
    require(pos != pouch || hero.office.lv >= call.table("mainconfig")["armor_printed_stage"].toInt(),
            "This hero's office is too low for that.");
    // Unlike with weapons, only the piece at the same place comes off, so a hero can wear one at
    // each of the six.
    putOn(armyOf(call).armor, piece, call.text("ucid"),
          [&](const Gear& other) { return armorRow(call, other)["pos"].toInt() == pos; });
}

void strengthenArmor(Call& call) {
    Gear& piece = pieceOf(armyOf(call).armor, call.text("user_armor_id"));
    const Json row = rowOfNamedType(call, piece);
    // The limit is the `top_lv` of the armour's own row, and the player's level plays no part. The
    // stage picks the prices.
    call.deed("armor_strengthen", buyLevels(call, piece, {call.table("armorlvconfig"), int(row["stage"].toInt())},
                                            int(row["top_lv"].toInt())));
}

void mergeArmor(Call& call) {
    Army& army = armyOf(call);
    const Json pieces = call.fields["armor"];
    require(pieces.size() == GearGrowth::armorMergeCount, "It takes five pieces.");
    Json merged;
    for (const Json& uid : pieces.items()) {
        merged = rowOfNamedType(call, pieceOf(army.armor, uid.toText()));
        // Erased inside the loop, so that a piece named twice fails at its second turn and can't
        // fill two of the five places.
        army.armor.erase(uid.toText());
    }
    const auto rows = call.table("armorconfig").members();
    // One stage up at the same place: stage 2 at place 3 looks for stage 3 at place 3. Without
    // such a row there is nothing to merge into.
    const auto next = std::ranges::find_if(rows, [&](const Json::Member& row) {
        return row.value["pos"] == merged["pos"] && row.value["stage"].toInt() == merged["stage"].toInt() + 1;
    });
    require(next != rows.end(), "That armour is of the highest stage.");
    army.addGear({next->key}, call.content());
    // `lastGearId` is the new piece's id only because `addGear` has just run.
    call.result({{std::to_string(army.lastGearId), Json{{"armor_id", next->key}}}});
    call.deed("armor_stage_up");
}

}  // namespace

// The handlers wrapped in `tellingBonds` change who wears a weapon or treasure, or its refine
// level, which is what bonds of gear are made from. Strengthening and armour don't enter into
// them. A new handler that changes either needs the wrapper too.
void addHeroGear(Routes& routes) {
    // Heroes that were reborn in older saves have kept theirs.
    routes.on(Req::KREQLOGIN, [](Call& call) { armyOf(call).takeOffHiddenTreasures(); });
    routes.on(Req::WeaponUsedBy, tellingBonds(wearWeapon));
    routes.on(Req::WeaponUpLv, strengthenWeapon);
    routes.on(Req::WeaponUpRefine, tellingBonds(refineWeapon));
    routes.on(Req::WeaponTreasureUse, tellingBonds(wearTreasure));
    routes.on(Req::TreasureLvUp, strengthenTreasure);
    routes.on(Req::TreasureRefineUp, tellingBonds(refineTreasure));
    routes.on(Req::ArmorsUsedBy, wearArmor);
    routes.on(Req::ArmorsUpLv, strengthenArmor);
    routes.on(Req::ArmorsUpStage, mergeArmor);
}
