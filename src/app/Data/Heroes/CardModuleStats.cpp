// What a hero's stats are made of.

#include "app/Data/Companions/HaremData.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Gear/ArmorData.h"
#include "app/Data/Gear/EquipData.h"
#include "app/Data/Gear/WeaponBabyData.h"
#include "app/Data/Heroes/CardModule.h"
#include "app/Data/Items/ItemData.h"
#include "app/Data/Rules/HeroRules.h"
#include "app/Data/StarSigns/StarFaceData.h"
#include "app/Data/Temple/GachaData.h"
#include "app/NotBuilt.h"
#include "engine/base/Services.h"

namespace {

Stats treasureAdd(std::string_view ucid) {
    Stats add;
    if (const WeaponBabyModule* treasure = the<WeaponBabyData>().getAllUserWeaponBabyByUcid(ucid))
        for (const Stat stat : allStats) add[stat] = treasure->getAddNumWithType(stat);
    return add;
}

void arm(HeroAttributes& hero, const EquipModule* weapon) {
    if (!weapon) return;
    hero.wid = weapon->wid_;
    hero.eq_attack = double(weapon->mypower_) + the<GachaData>().getGachaInfo().weaponaddnum(weapon->left_weapon_);
    hero.eq_hit_right = weapon->myhit_right_;
}

void setStats(HeroAttributes& hero, const Stats& own) {
    hero.attack = wholeOf(own.attack);
    hero.defence = wholeOf(own.defence);
    hero.hp = wholeOf(own.hp);
    hero.mdefence = wholeOf(own.mdefence);

    const Stats total = own + hero.baby;
    hero.critical_hit = total.critical_hit;
    hero.hit_right = total.hit_right;
    hero.hit_void = total.hit_void;
    hero.luck = total.luck;
    hero.fightPower = HeroRules::fightPower(total, hero.eq_attack, hero.skLvArr);
}

}  // namespace

ArmyBonus ArmyBonus::current() {
    ArmyBonus army{.starFaces = {the<StarFaceData>().getAttributes()}, .beauty = the<HaremData>().getMyHarem()};
    for (const GemHeroAdd& gem : the<ItemData>().getGemHeroAdd())
        if (const std::optional<Stat> stat = statOf(gem.attr)) army.gems[gem.ctype][*stat] += gem.num;
    return army;
}

HeroAttributes CardModule::getAttributes(const HeroOverrides& overrides, WithWeapon withWeapon,
                                         const ArmyBonus& army) const {
    HeroAttributes hero{.lv = lv_,
                        .stage = std::min(overrides.stage.value_or(stage_), HeroRules::maxStage),
                        .star = star_,
                        .office_lv = office_system_.lv,
                        .sex = sex_,
                        .countryType = belong_,
                        .ctype = ctype_,
                        .baby = treasureAdd(ucid_),
                        .use_weapon_stage = use_weapon_stage_,
                        .left_weapon = left_weapon_,
                        .speed = move_speed_,
                        .atkCD = attack_speed_,
                        .range = range_,
                        .feature = feature_,
                        .beauty = army.beauty};
    for (size_t i = 0; i < std::min(hero.skLvArr.size(), skills_.size()); ++i) hero.skLvArr[i] = skills_[i].lv_;
    if (withWeapon == WithWeapon::yes) arm(hero, the<EquipData>().getAllUserEquipsByUcid(ucid_));
    const int star = std::min(overrides.star.value_or(star_), HeroRules::maxStar);
    setStats(hero, ownStats(overrides.level.value_or(lv_), hero.stage, star, army));
    return hero;
}

void CardModule::updateAttributes(const ArmyBonus& army) {
    attributes_ = getAttributes({}, WithWeapon::yes, army);
}

// All but treasure and weapon, and not rounded.
Stats CardModule::ownStats(int level, int stage, int star, const ArmyBonus& army) const {
    const auto factors = HeroRules::Factors::of(the<DICT>().serverCardStrengthFactorCfg, level, stage, star);
    const Stats grown = HeroRules::grown(growth_, level, factors);
    const Stats gems = army.gems.contains(super_skill_type_) ? army.gems.at(super_skill_type_) : Stats{};
    const Stats bonds = getFateAdd();
    const NotBuilt::OfficeBonus office = NotBuilt::officeBonus(office_system_.lv);
    const Stats flat = potential() + army.starFaces + getArmorAdd() + Stats{{.attack = office.attack}};

    Stats stats = secondary_;
    for (const auto& [reached, offer] : star_offer_)
        if (reached <= star_) stats += offer;
    for (const Stat stat : mainStats)
        stats[stat] = grown[stat] * (1 + gems[stat] + bonds[stat] + office.share) + flat[stat];
    return stats + getArmorSuitAdd();
}

Stats CardModule::potential() const {
    const Stats point = Stats::of(the<DICT>().serverMainCfg, "understandin_");
    return {{.attack = double(attack_know_) * point.attack,
             .defence = double(defence_know_) * point.defence,
             .hp = double(hp_know_) * point.hp,
             .mdefence = double(mdefence_know_) * point.mdefence}};
}

Stats CardModule::heroFate(size_t place) const {
    if (place >= karmaStatus_.size() || place >= karmaCfg_.size()) return {};
    return Stats::of(karmaCfg_[place].attr_bonus[std::to_string(karmaStatus_[place])]);
}

Stats CardModule::getFateAdd() const {
    Stats sum;
    for (size_t place = 0; place < karmaStatus_.size(); ++place) sum += heroFate(place);
    return sum;
}

const ArmorModule* CardModule::armorData(int pos) const {
    const auto worn = armor_.find(std::to_string(pos));
    return worn == armor_.end() ? nullptr : the<ArmorData>().getAllUserArmorsByUaid(worn->second);
}

bool CardModule::getMyArmorByUaidPos(std::string_view uaid, int pos) const {
    const ArmorModule* worn = armorData(pos);
    return worn && worn->uaid_ == uaid;
}

// The piece for position 5 must be below the hero's stage, and position 6 opens with an office.
bool CardModule::canWear(const ArmorModule& piece) const {
    if (piece.pos_ == 5) return piece.stage_ < stage_;
    return piece.pos_ != 6 || office_system_.lv >= the<DICT>().serverMainCfg["armor_printed_stage"].toInt();
}

const ArmorModule* CardModule::getCanEquipArmor(int pos) const {
    for (const ArmorModule* piece : the<ArmorData>().getAllUserArmorsOder())
        if (piece->pos_ == pos && piece->used_by_.empty() && canWear(*piece)) return piece;
    return nullptr;
}

Stats CardModule::getArmorAdd() const {
    Stats sum;
    for (int pos = 1; pos <= armorSlots; ++pos)
        if (const ArmorModule* piece = armorData(pos)) sum += sumOf(piece->offerNow_);
    return sum;
}

const std::vector<ArmorBonus>* CardModule::checkArmorSuit(const ArmorModule* tried) const {
    const ArmorModule* last = nullptr;
    for (int pos = 1; pos <= armorSlots; ++pos) {
        const ArmorModule* piece = tried && tried->pos_ == pos ? tried : armorData(pos);
        if (!piece || piece->stage_ <= 1 || (last && last->stage_ != piece->stage_)) return nullptr;
        last = piece;
    }
    return &last->suitData_;
}

Stats CardModule::getArmorSuitAdd() const {
    const std::vector<ArmorBonus>* suit = checkArmorSuit();
    return suit ? sumOf(*suit) : Stats{};
}
