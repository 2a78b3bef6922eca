/*
 * Brings every source of a unit into one `CardInfo`. Owned cards and leaders come as typed
 * objects, the others mostly as Json. Records of heroes and rows of monsters go through `commonOf`
 * first, and each maker then reads the fields that its source names in its own way. A lent hero is
 * first merged into the form of a hero record, and a leader's record is first turned into a
 * `LeaderInfo`, so each takes the same path as its kind. A key changed in one source must
 * therefore be changed in the maker that reads it.
 */
#include "app/scenes/Fight/FightCommon/Stats/CardInfo.h"

#include "app/Data/Campaign/OtherModes.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Heroes/CardModule.h"
#include "app/Data/Leader/LeaderData.h"
#include "app/Data/Module/Fields.h"
#include "app/Data/Rules/HFunc.h"
#include "app/Data/Rules/LeaderLook.h"
#include "app/scenes/Fight/FightCommon/BattleModes.h"

namespace {

// Fills the eight basic values only. Weapon, equipment, speed and treasure are left to the caller.
void setStats(FightFactorModule& base, const Stats& stats) {
    base.baseHp_ = stats.hp;
    base.baseAttack_ = stats.attack;
    base.baseDefence_ = stats.defence;
    base.baseMdefence_ = stats.mdefence;
    base.baseCriticalHit_ = stats.critical_hit;
    base.baseHitRight_ = stats.hit_right;
    base.baseHitVoid_ = stats.hit_void;
    base.baseLuck_ = stats.luck;
}

// Tables write them "1_fea".
std::vector<FeatureType> featuresOf(const std::vector<std::string>& tags) {
    std::vector<FeatureType> features;
    for (const std::string& tag : tags)
        if (!tag.empty()) features.push_back(FeatureType(HFunc::checkCidInt(tag)));
    return features;
}

// What the records of heroes and the rows of monsters write alike.
CardInfo commonOf(const Json& record, InfoType type) {
    // The whole record is kept beside the fields taken from it.
    CardInfo info{.infoType = type,
                  .cid = record["cid"].toText(),
                  .name = record["name"].toText(),
                  .stage = taken<int>(record["stage"]),
                  .star = taken<int>(record["star"]),
                  .feature = featuresOf(taken<std::vector<std::string>>(record["feature"])),
                  .record = record};
    for (size_t i = 0; i < info.skLvArr.size(); ++i)
        take(info.skLvArr[i], record["skLvArr"]["skill" + std::to_string(i + 1)]);
    FightFactorModule& base = info.base;
    setStats(base, Stats::of(record));
    take(base.wid_, record["wid"]);
    take(base.eqHitRight_, record["eq_hit_right"]);
    take(base.baseUseWeaponStage_, record["use_weapon_stage"]);
    take(base.baseSpeed_, record["speed"]);
    base.weaponType_ = WeaponType(taken(record["left_weapon"], 1));
    // The record's own type comes first, then that of the hero's base card, and 1 if neither has
    // one.
    base.atkType_ = AtkType(taken(record["ctype"].orElse(the<DICT>().getBaseCardByCid(info.cid)["ctype"]), 1));
    base.sexType_ = SexType(taken<int>(record["sex"]));
    return info;
}

// The treasure's hit points and magic defence stay whole.
void halve(FightFactorModule& base) {
    // Level, speed, attack interval and `fightPower_` aren't in the list either, so a weakened
    // hero moves and strikes as often as before. An attack of 200 becomes 100, while the
    // treasure's hit points stay as they were.
    Stats& baby = base.baby_;
    for (double* amount :
         {&base.baseAttack_, &base.baseDefence_, &base.baseHp_, &base.baseMdefence_, &base.baseCriticalHit_,
          &base.baseHitRight_, &base.baseHitVoid_, &base.baseLuck_, &baby.attack, &baby.defence, &baby.critical_hit,
          &baby.luck, &baby.hit_right, &baby.hit_void, &base.eqAttack_, &base.eqHitRight_})
        *amount /= 2;
}

}  // namespace

CardInfo CardInfo::ofCard(const CardModule& card) {
    // The attributes are taken with the weapon counted in.
    const HeroAttributes hero = card.getAttributes({}, WithWeapon::yes);
    CardInfo info{.infoType = InfoType::hero,
                  .base = {.lv_ = hero.lv,
                           .baseHp_ = double(hero.hp),
                           .baseAttack_ = double(hero.attack),
                           .baseDefence_ = double(hero.defence),
                           .baseMdefence_ = double(hero.mdefence),
                           .baseCriticalHit_ = hero.critical_hit,
                           .baseHitRight_ = hero.hit_right,
                           .baseHitVoid_ = hero.hit_void,
                           .baseLuck_ = hero.luck,
                           .baby_ = hero.baby,
                           .wid_ = hero.wid,
                           .eqAttack_ = hero.eq_attack,
                           .eqHitRight_ = hero.eq_hit_right,
                           .weaponType_ = WeaponType(hero.left_weapon),
                           .baseUseWeaponStage_ = hero.use_weapon_stage,
                           .atkType_ = AtkType(hero.ctype),
                           .atkCD_ = hero.atkCD,
                           .baseSpeed_ = hero.speed,
                           .atkRange_ = hero.range,
                           .countryType_ = CountryType(hero.countryType),
                           .sexType_ = SexType(hero.sex),
                           .fightPower_ = hero.fightPower},
                  .cid = card.cid_,
                  .name = card.name_,
                  .stage = hero.stage,
                  .star = hero.star,
                  .officeLv = hero.office_lv,
                  .feature = featuresOf(hero.feature),
                  .beauty = hero.beauty};
    // The copy checks no bounds, so the hero's list may hold no more levels than the array's four.
    std::ranges::copy(hero.skLvArr, info.skLvArr.begin());
    // The joint skill's level replaces whatever was copied into the last slot; without such a
    // skill the copied value stands.
    if (const SkillModule* joint = card.skill(4)) info.skLvArr.back() = joint->lv_;
    // Comes last, because it halves the values in place and they must all be filled in by then.
    // Both the mode and the card have to ask for it.
    if (BattleMode::current().weakens && OtherModes::isWeakenedInTimeDungeon(card.cid_)) halve(info.base);
    return info;
}

// Reads what `commonOf` leaves out because monsters name it otherwise or lack it: office,
// companions, treasure, level, equipment attack, attack interval, range, power and country.
CardInfo CardInfo::ofHeroRecord(const Json& record) {
    CardInfo info = commonOf(record, InfoType::hero);
    take(info.officeLv, record["office_lv"]);
    info.beauty = record["beauty"];
    FightFactorModule& base = info.base;
    // The treasure's values lie in the same record under the same names, set apart by the prefix
    // "baby_".
    base.baby_ = Stats::of(record, "baby_");
    take(base.lv_, record["lv"]);
    take(base.eqAttack_, record["eq_attack"]);
    take(base.atkCD_, record["atkCD"]);
    take(base.atkRange_, record["range"]);
    take(base.fightPower_, record["fightPower"]);
    base.countryType_ = CountryType(taken(record["countryType"], 1));
    return info;
}

// The row lies over that of the hero's card, which has other names for some of it.
CardInfo CardInfo::ofLentHero(const Json& row) {
    const Json card = the<DICT>().getBaseCardByCid(row["cid"].toText());
    // Gives the card's values the names that `ofHeroRecord` reads. A `move_speed` of 60 becomes a
    // `speed` of 60, which holds unless the row has a `speed` of its own.
    const Json renamed{{"speed", card["move_speed"]}, {"atkCD", card["attack_speed"]}, {"countryType", card["belong"]}};
    return ofHeroRecord(card.with(renamed).with(row));
}

// The same fields as a hero's stand under other keys here: "mlv" for the level, "power" for the
// equipment attack, "belong" for the country. Treasure, office and companions keep their defaults.
CardInfo CardInfo::ofMonster(const Json& row) {
    CardInfo info = commonOf(row, InfoType::enemy);
    FightFactorModule& base = info.base;
    take(base.lv_, row["mlv"]);
    take(base.eqAttack_, row["power"]);
    take(base.atkCD_, row["attack_cd"]);
    take(base.atkRange_, row["attack_range"]);
    base.countryType_ = CountryType(taken(row["belong"], 1));
    return info;
}

CardInfo CardInfo::ofMyLeader() {
    return ofLeader(the<LeaderData>().getLeaderInfo().getHeroAddInfo());
}

// The card id stays empty, and range, skill levels and features keep their defaults. A leader
// belongs to no country, so it neither gains nor suffers from restraint between countries.
CardInfo CardInfo::ofLeader(const LeaderInfo& leader) {
    CardInfo info{.infoType = InfoType::leader,
                  .base = {.lv_ = leader.lv,
                           .wid_ = ComFunc::getGodWeaponShowId(leader.wid, leader.shaper),
                           .weaponType_ = WeaponType(leader.left_weapon),
                           .atkType_ = AtkType(leader.ctype),
                           .atkCD_ = leader.atkCD,
                           .baseSpeed_ = leader.speed,
                           .countryType_ = CountryType::None,
                           .sexType_ = SexType(leader.sex),
                           .fightPower_ = leader.fightPower},
                  .name = leader.name,
                  .beauty = leader.beauty,
                  .leaderInfo = std::make_shared<const LeaderInfo>(leader)};
    setStats(info.base, leader.stats);
    return info;
}

// Builds a `LeaderInfo` and lets `ofLeader` do the rest, so both kinds of leader are filled in
// alike. Missing values get defaults here: level 10, type and weapon 1, the frame "normal", and
// the attack interval of a fresh `FightFactorModule`.
CardInfo CardInfo::ofLeaderRecord(const Json& record) {
    const std::string leaderId = record["leader_id"].toText();
    // The fields have to be named in the order in which `LeaderInfo` declares them, or this
    // doesn't compile.
    CardInfo info = ofLeader({.name = record["name"].toText(),
                              .leader_id = leaderId,
                              .lv = taken(record["lv"], 10),
                              .sex = taken<int>(record["sex"]),
                              .ctype = taken(record["ctype"], 1),
                              .left_weapon = taken(record["left_weapon"], 1),
                              .speed = record["speed"].toReal(),
                              .atkCD = record["atkCD"].toReal(FightFactorModule{}.atkCD_),
                              .stats = Stats::of(record),
                              .fightPower = record["fightPower"].toInt(),
                              .fashion_power = MainStats::of(record["fashion_power"], ""),
                              .shen = {record["shen"]["id"].toText(), taken<int>(record["shen"]["lv"])},
                              .wid = record["wid"].toText(),
                              .godlv = DeckGod::listOf(record["godlv"]),
                              .beauty = record["beauty"],
                              .shaper = record["shaper"].toText(),
                              .leader_fashion = record["leader_fashion"].toText(),
                              .use_title = record["use_title"].toText(),
                              .use_fashion_lgw = record["use_fashion_lgw"].toBool(true),
                              .avatar_info = {leaderId, record["avatar_info"]["frame"].toText("normal")}});
    // Set afterwards, because `ofLeader` knows only the `LeaderInfo` and leaves the record empty.
    info.record = record;
    return info;
}

// The factors come ready from the caller. A summon has no name, skill levels or record of its own.
CardInfo CardInfo::ofSummon(const FightFactorModule& base) {
    return {.infoType = InfoType::callSoldier, .base = base};
}
