// What a hero's stats are made of.

#include "app/Data/Companions/HaremData.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Gear/ArmorData.h"
#include "app/Data/Gear/EquipData.h"
#include "app/Data/Gear/WeaponBabyData.h"
#include "app/Data/Heroes/CardModule.h"
#include "app/Data/Items/ItemData.h"
#include "app/Data/StarSigns/StarFaceData.h"
#include "app/Data/Temple/GachaData.h"
#include "app/Data/WorldMap/SLGData.h"
#include "engine/base/Services.h"
#include "rules/heroes/HeroRules.h"

namespace {

Stats treasureAdd(std::string_view ucid) {
    Stats add;
    // A hero without a treasure gets the untouched default, which adds nothing.
    if (const WeaponBabyModule* treasure = the<WeaponBabyData>().getAllUserWeaponBabyByUcid(ucid))
        for (const Stat stat : allStats) add[stat] = treasure->getAddNumWithType(stat);
    return add;
}

void arm(HeroAttributes& hero, const EquipModule* weapon) {
    // Without a weapon the hero's weapon fields keep their defaults.
    if (!weapon) return;
    hero.wid = weapon->wid_;
    hero.eq_attack = double(weapon->mypower_) + the<GachaData>().getGachaInfo().weaponaddnum(weapon->left_weapon_);
    hero.eq_hit_right = weapon->myhit_right_;
}

}  // namespace

// Gathers the army-wide part from several stores. As a default argument it is built anew for each
// call, so code that goes through many heroes can build it once and pass it on.
ArmyBonus ArmyBonus::current() {
    ArmyBonus army{.starFaces = {the<StarFaceData>().getAttributes()}, .beauty = the<HaremData>().getMyHarem()};
    for (const GemHeroAdd& gem : the<ItemData>().getGemHeroAdd())
        if (const std::optional<Stat> stat = statOf(gem.attr)) army.gems[gem.ctype][*stat] += gem.num;
    return army;
}

// Fills in the plain facts first, then lets HeroRules::setStats work out the stats from makings().
// Nothing is stored in the hero, so previews with other levels or stages leave it unchanged.
// Overrides of level and star reach the result through makings() alone.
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
    // Bounded by both lengths, since a hero may have fewer skills than the array has places, or
    // more.
    for (size_t i = 0; i < std::min(hero.skLvArr.size(), skills_.size()); ++i) hero.skLvArr[i] = skills_[i].lv_;
    // The weapon goes in before setStats, which is handed the hero as filled so far.
    if (withWeapon == WithWeapon::yes) arm(hero, the<EquipData>().getAllUserEquipsByUcid(ucid_));
    HeroRules::setStats(hero, makings(overrides, army), the<DICT>().serverCardStrengthFactorCfg,
                        the<DICT>().serverMainCfg);
    return hero;
}

// Keeps a snapshot that includes the weapon, unlike a plain getAttributes(). It does not follow
// later changes of gear or level by itself.
void CardModule::updateAttributes(const ArmyBonus& army) {
    attributes_ = getAttributes({}, WithWeapon::yes, army);
}

HeroRules::Makings CardModule::makings(const HeroOverrides& overrides, const ArmyBonus& army) const {
    Stats secondary = secondary_;
    // The offers add up: a hero whose star_ is 3 gains the entries for 1, 2 and 3, not just the
    // last.
    for (const auto& [reached, offer] : star_offer_)
        if (reached <= star_) secondary += offer;
    const OfficeGifts office = Offices::giftsOf(office_system_.lv);
    // Gems count only for heroes of their crystal colour. The contains() test is needed because
    // at() throws for a colour without gems. Bonds, armour and suit are taken as they are now,
    // whatever the overrides say.
    return {.level = overrides.level.value_or(lv_),
            .stage = overrides.stage.value_or(stage_),
            .star = overrides.star.value_or(star_),
            .growth = growth_,
            .secondary = secondary,
            .gems = army.gems.contains(super_skill_type_) ? army.gems.at(super_skill_type_) : Stats{},
            .bonds = getFateAdd(),
            .officeShare = office.share,
            .officeAttack = office.attack,
            .potential = {double(attack_know_), double(defence_know_), double(hp_know_), double(mdefence_know_)},
            .starFaces = army.starFaces,
            .armor = getArmorAdd(),
            .suit = getArmorSuitAdd()};
}

Stats CardModule::heroFate(size_t place) const {
    // The server's levels and the table's bonds may differ in number, so both are checked.
    // getFateAdd relies on this when it walks all the levels.
    if (place >= karmaStatus_.size() || place >= karmaCfg_.size()) return {};
    // The bonuses are keyed by the level as text: level 2 reads the entry "2".
    return Stats::of(karmaCfg_[place].attr_bonus[std::to_string(karmaStatus_[place])]);
}

Stats CardModule::getFateAdd() const {
    Stats sum;
    for (size_t place = 0; place < karmaStatus_.size(); ++place) sum += heroFate(place);
    return sum;
}

// Two steps: the position gives a unique id, and the armour store turns that id into the piece.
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
    // A stage 4 piece for position 5 thus needs a hero of stage 5 or more.
    if (piece.pos_ == 5) return piece.stage_ < stage_;
    return piece.pos_ != 6 || office_system_.lv >= the<DICT>().serverMainCfg["armor_printed_stage"].toInt();
}

const ArmorModule* CardModule::getCanEquipArmor(int pos) const {
    // The first piece that fits is taken as the best, so the result depends on the order in which
    // the store lists them.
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
        // The tried piece stands in for whatever is worn at its own position, even if nothing is.
        const ArmorModule* piece = tried && tried->pos_ == pos ? tried : armorData(pos);
        // Comparing each piece with the one before is enough to make all six equal: stages 3, 3,
        // 3, 3, 3, 2 fail at the sixth.
        if (!piece || piece->stage_ <= 1 || (last && last->stage_ != piece->stage_)) return nullptr;
        last = piece;
    }
    // Set by now, as an empty position has already returned null. The list belongs to the piece in
    // position 6, so the pointer is good only as long as that piece.
    return &last->suitData_;
}

Stats CardModule::getArmorSuitAdd() const {
    const std::vector<ArmorBonus>* suit = checkArmorSuit();
    return suit ? sumOf(*suit) : Stats{};
}
