// The catalogue of talents. A hero holds its "_a" from the third star, "_b" from the fifth, "_c" from the eighth and
// "_d" from the tenth.

#include "app/Data/WorldMap/SLGData.h"
#include "app/scenes/Fight/Buff/BaseBuff.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/Skill/BaseSkill.h"
#include "app/scenes/Fight/Soldier/CallSoldier.h"
#include "app/scenes/Fight/Talent/GiftWords.h"

namespace {

using namespace talents;
using namespace GiftType;
using enum BuffType;
using enum enumCrystalType;
using enum SexType;

// The empty list is caught here, so the dice are never asked to pick from nothing; callers must
// expect null.
BaseSoldier* anyOf(const Soldiers& units) {
    return units.empty() ? nullptr : the<FightDirector>().dice.pick(units);
}

// The holder must be alive, and the dead unit one of its own side that was not called in. A fallen
// summon therefore sets off none of the talents that ask this.
bool isFellow(const Gift& gift, const BaseSoldier& dead) {
    return !gift.owner.getBDead() && !dead.bCallSoldier &&
           dead.getSoldierGroupType() == gift.owner.getSoldierGroupType();
}

// ---- At a death

void takeOneAlong(Gift& gift) {
    // Does nothing outside the fight state, so a death at another time drags nobody along.
    if (!the<FightDirector>().getIsFightState()) return;
    // Bosses are struck from this list before the pick, so they neither die by it nor use up the
    // choice. If only bosses are left, the list is empty and nothing happens.
    Soldiers mortals = the<FightDirector>().getOpponnetArr(gift.owner);
    std::erase_if(mortals, [](const BaseSoldier* unit) { return unit->getBBoss(); });
    if (BaseSoldier* victim = anyOf(mortals)) victim->doSecKilled(gift.owner);
}

void silenceOne(Gift& gift) {
    for (BaseSoldier* unit : gift.owner.getSkRangeFunc().getRandomNumSoldier(1))
        unit->addBuff({.buffId = Silence, .buffTime = 8999, .atker = &gift.owner});
}

// Heals one random ally of the given colour, once for each holder. The query for the heirs is
// built with the row and run at the death, so it sees the units of that moment.
Dead healsOneWhole(enumCrystalType colour) {
    return {[heirs = allies(colour)](Gift& gift) {
        BaseSoldier* heir = gift.flag || !the<FightDirector>().getIsFightState() ? nullptr : anyOf(heirs(gift));
        if (!heir) return;
        // Set only once an heir is found: a death with nobody to heal leaves the talent unspent
        // for a later one.
        gift.flag = true;
        // Gives back just the missing share: with real hit points of 1000 and a share of 0.3 left,
        // it recovers 1000 * 0.7 = 700.
        heir->recoverHp(heir->getFightFactor().getRealHp() * (1 - heir->getHpPer()));
    }};
}

// A soldier of the fallen one's weapon; for any other weapon, a copy of the holder.
void replaceTheFallen(Gift& gift, BaseSoldier& dead) {
    using enum WeaponType;
    // Weapon to soldier id. A weapon that is not listed leaves `cid` unset in the summon below.
    constexpr std::pair<WeaponType, const char*> soldiers[] = {
        {Jian, "m20"}, {Mo, "m22"}, {Qiang, "m21"}, {Gong, "m23"}, {Fu, "m24"}};
    // One replacement for each holder: the first fellow to fall uses it up, and the flag is not
    // cleared again here.
    if (gift.flag || !isFellow(gift, dead)) return;
    gift.flag = true;
    // The card data comes from the fallen unit, but the caller is the holder, so the replacement
    // belongs to the holder. It gets 0.9 of the attack and 0.5 of the hit points as factors.
    Summon summon{.cardInfo = dead.getFightFactor().getModuleData(), .caller = gift.owner, .atkF = 0.9, .hpF = 0.5};
    for (const auto& [weapon, id] : soldiers)
        if (weapon == dead.getFightFactor().getWeaponType()) summon.cid = id;
    BaseSoldier& heir = CallSoldier::showSoldier(summon);
    if (dead.cell()) heir.pos = dead.pos;  // a reinforcement may have fallen outside
}

void splitInTwo(Gift& gift) {
    BaseSoldier* caller = gift.owner.caller.get();
    // Only a unit that was itself called has a caller, so the hero in person leaves no copies. The
    // draw comes last and is made only when a split is possible at all.
    if (!caller || !the<FightDirector>().getIsFightState() || !drawsBelow(50, 100)) return;
    const Summon copy{.cardInfo = caller->getFightFactor().getModuleData(),
                      .caller = *caller,
                      .atkF = 0.8,
                      .defF = 0.5,
                      .hpF = 0.1,
                      .bColor = true};
    // Both copies are made from the caller's card and stand where the dead unit stood. One draw
    // decides for the pair, so there are two or none.
    for (int i = 0; i < 2; ++i) CallSoldier::showSoldier(copy).pos = gift.owner.pos;
}

// Pays for each red fellow that falls, with no flag to limit it. The energy goes to the holder,
// not to the side.
void redCrystalForTheFallen(Gift& gift, BaseSoldier& dead) {
    if (isFellow(gift, dead) && Trait(red).fits(dead)) gift.owner.addEnergyBySkill(red, enumEnergyAddType::Gift);
}

// Here the flag is a cooldown and not a mark for the whole battle: it is set on a successful draw
// and cleared by `unlockAfter`. A failed draw leaves it clear, so the next kill may try again.
void spurAllies(Gift& gift) {
    if (gift.flag || !drawsBelow(250)) return;
    gift.flag = true;
    // Keeps a reference to the talent itself, so the talent must still be held when the lock
    // opens.
    gift.owner.getBaseSkill().unlockAfter(6, [&gift] { gift.flag = false; });
    lay(allies(), {AtkCDSpeedUp, 8, 0.3})(gift);
}

// ---- At the start of a fight

double crystalDelay(const BaseSoldier& owner) {
    // More base luck means a longer wait, and `getBLucker` shortens it by its value. With a luck
    // of 120 it is 1 + 2 = 3, or 2 if `getBLucker` counts as 1.
    return 1 + owner.getFightFactor().getBaseLuck() / 60 - owner.getBLucker();
}

void anyCrystalOnce(Gift& gift) {
    if (gift.flag) return;
    // The flag is set inside the delayed call, when the crystal is really given, not when the wait
    // begins.
    gift.owner.after(crystalDelay(gift.owner), [&gift] {
        gift.flag = true;
        // The number is cast straight to a colour, so the values 1 to 4 of `enumCrystalType` must
        // stay the four that may be given.
        gift.owner.addEnergyBySkill(enumCrystalType(the<FightDirector>().random(1, 4)), enumEnergyAddType::Gift);
    });
}

// Unlike `anyCrystalOnce` it keeps no flag, so each start of a fight that reaches it gives a red
// crystal.
void redCrystal(Gift& gift) {
    gift.owner.after(crystalDelay(gift.owner),
                     [&owner = gift.owner] { owner.addEnergyBySkill(red, enumEnergyAddType::Gift); });
}

// Called for each ally in turn. Both sides of the bond gain the dodge, the holder once for each
// matching ally.
void bondWithHero25(Gift& gift, BaseSoldier& ally) {
    if (ally.initId != "25_card") return;
    grant(ally, {{dodge, 0.15}});
    grant(gift.owner, {{dodge, 0.15}});
}

// ---- In the fight

double pressSameTarget(Gift& gift, BaseSoldier& target) {
    // The target is compared with the one remembered from the last call, so the first blow on a
    // new target adds nothing. For blows on A, A, B, A only the second raises the attack.
    if (!gift.met.empty() && gift.met.front().get() == &target) giveUpTo(8, {{weaponAttack, 0.05}})(gift);
    gift.met = {target};
    // The hook is used only because it is told the target. The gain goes to the holder through
    // `giveUpTo`, so nothing is added to this one blow.
    return 0;
}

// `Critical` tells the target first and then the hurt; `NorAtkHitHurt`, used by the next talent,
// tells them the other way round.
void stunAtTimes(Gift& gift, BaseSoldier& target, double) {
    if (drawsBelow(400)) target.addBuff({.buffId = Dizzy, .buffTime = 2, .atker = &gift.owner});
}

void stealLifeAtTimes(Gift& gift, double hurt, BaseSoldier&) {
    // Half of the hurt is taken as life: a hit of 300 gives `suckHp` 150.
    if (drawsBelow(200)) gift.owner.suckHp(hurt / 2);
}

void lastStand(Gift& gift) {
    // The order of the two tests matters: `std::exchange` runs only at a quarter of the hit points
    // or less. Tested first, it would use up the one chance at the first scratch.
    if (gift.owner.getHpPer() <= 0.25 && !std::exchange(gift.flag, true)) gift.owner.addBuff({Invincible, 8});
}

bool oneTimeInFive(Gift&) {
    // The bound is 21 and not 20, since a draw from 1 to 100 has exactly twenty values below 21.
    return drawsBelow(21, 100);
}

// Lets the buff through and only hangs a callback on it. When the paralysis begins the holder
// gains 0.35 attack, and when it ends the same amount is granted with factor -1, so the two cancel
// out.
bool rageWhileParalysed(Gift& gift, BaseBuff& buff) {
    buff.mabiCallback = [&owner = gift.owner](bool begins) { grant(owner, {{attack, 0.35}}, begins ? 1 : -1); };
    return false;
}

void furyBelowHalf(Gift& gift) {
    BaseGift& own = gift.owner.getBaseGift();
    // Runs at every change of hit points. Repeats do no harm, because an id already held is not
    // added twice and removing an absent one does nothing. At exactly 0.5 the talent is taken
    // away. "41_f" stands behind the talent that adds it, so taking it out does not upset the walk
    // in `tell`.
    gift.owner.getHpPer() < 0.5 ? own.addGiftByTeam("41_f") : own.removeGiftById("41_f");
}

// Held only while "41_d" keeps "41_f" in the list, so the 0.5 applies below half of the hit
// points.
double againstAllButWei(Gift&, BaseSoldier& target) {
    return !target.getBDead() && !Trait(CountryType::Wei).fits(target) ? 0.5 : 0;
}

void pierceAtTimes(Gift&, BaseSoldier& target) {
    // The mark is set on the target's sheet, not on the attacker's. Obstacles are ruled out before
    // the draw is made.
    if (!target.isHinder() && drawsBelow(25, 100)) target.getFightFactor().setBDefIgnoredOnce();
}

// Each ally who is handed it before his own init gives the bonus to all once more.
void shareKeenness(Gift& gift) {
    share(allies())(gift);
    give(allies(), {{critical, 0.1}})(gift);
}

// Adds attack by the lead in office level over the target. With a suppression of 30, level 8
// against level 5 gives 30 / 30 * 3 = 3. A target without an office, or one of the same or a
// higher level, gives 0.
double officeSuppression(Gift& gift, BaseSoldier& target) {
    const int own = gift.owner.getFightFactor().getOfficeLv(), other = target.getFightFactor().getOfficeLv();
    return other > 0 && own > other ? Offices::giftsOf(own).suppression / 30 * (own - other) : 0;
}

// ---- Set off by a skill

void shelterAtTimes(Gift& gift, const SkillRecord&, BaseSoldier*) {
    if (drawsBelow(500)) gift.owner.addBuff({Invincible, 3});
}

void cleaveAtTimes(Gift&, const SkillRecord&, BaseSoldier* target) {
    // `runBySkill` passes null unless the skill names a target, so that is tested before the draw.
    if (target && drawsBelow(500)) target->getFightFactor().setBDefIgnoredOnce();
}

void secondSummonAtTimes(Gift& gift, const SkillRecord& skill, BaseSoldier*) {
    // The rate is copied out of the record, which is only lent for this call and may be gone after
    // the wait. The draw, too, is made after the wait.
    gift.owner.after(0.3, [&owner = gift.owner, hpF = skill.valueRate] {
        if (!drawsBelow(500)) return;
        CallSoldier::showSoldier({.cardInfo = owner.getFightFactor().getModuleData(),
                                  .caller = owner,
                                  .cid = "m76",
                                  .atkF = 1,
                                  .defF = 0.7,
                                  .hpF = hpF,
                                  .delayTime = 10,
                                  .wid = "1111"});
    });
}

void leadSpellsAstray(Gift&, const SkillRecord&, BaseSoldier* target) {
    if (target) target->addBuff({MaHitRightDown, 8, 0.5});
}

// ---- The rows

std::vector<GiftRow> ownBonuses() {
    // Ids that share a row share only its rule; each holder keeps its own `Gift`. The letters add
    // up: hero 10 with eight stars has 0.2 weapon attack from "10_a", 0.1 attack from "10_b" and
    // 0.15 critical from "10_c".
    return {
        {{"1_a",  "2_a",  "3_a",  "4_a",  "6_a",  "7_a",  "8_a",  "9_a",  "10_a", "11_a", "12_a",
          "13_a", "14_a", "15_a", "16_a", "17_a", "18_a", "19_a", "20_a", "21_a", "22_a", "23_a",
          "24_a", "25_a", "26_a", "27_a", "28_a", "29_a", "30_a", "32_a", "33_a", "34_a", "35_a",
          "36_a", "37_a", "39_a", "41_a", "43_a", "45_a", "47_a", "48_a", "49_a", "59_a", "60_a"},
         always(self(), {{weaponAttack, 0.2}})},
        {{"42_b", "46_b"}, always(self(), {{weaponAttack, 0.15}})},
        {{"1_b", "2_b", "4_b", "8_b", "10_b", "13_b", "21_b", "23_b", "24_b", "32_b", "33_b", "37_b", "38_a", "41_b",
          "42_a", "43_b", "46_a", "47_b"},
         always(self(), {{attack, 0.1}})},
        {{"5_a"}, always(self(), {{attack, 0.2}})},
        {{"6_b", "7_b", "9_b", "11_b", "14_b", "17_b", "18_b", "22_b", "25_b", "28_b", "39_b", "40_a", "45_b", "49_b"},
         always(self(), {{hitPoints, 0.1}})},
        {{"3_b", "5_b", "12_b", "15_b", "16_b", "19_b", "20_b", "26_b", "27_b", "29_b", "30_b", "34_b", "35_b", "36_b",
          "48_b", "59_b", "60_b"},
         always(self(), {{attack, 0.05}, {hitPoints, 0.05}})},
        {{"10_c"}, always(self(), {{critical, 0.15}})},
        {{"15_d"}, always(self(), {{skillAttack, 0.5}})},
        {{"19_c"}, always(self(), {{magicHurtDealt, 0.15}})},
        {{"20_c"}, always(self(), {{magicHurtTaken, -0.2}})},
        {{"32_c"}, Init{[](Gift& gift) { gift.owner.getBaseSkill().addRealBuffRate(0.05); }}},
        {{"33_d"}, always(self(), {{criticalHurt, 0.5}})},
        {{"37_c"}, always(self(), {{moveSpeed, 0.2}, {attackSpeed, 0.2}})},
        {{"38_b"}, Init{[](Gift& gift) { gift.owner.getBaseSkill().addBuffRateBySkType(SkillSlot::Sha, 1); }}},
        {{"45_c"}, always(self(), {{defence, 0.2}})},
        {{"48_c"}, always(self(), {{critical, 0.1}})},
        {{"60_d"}, always(self(), {{critical, 1}})},

        {{"6_c"}, whileBelow(0.3, {{attack, 0.3}})},
        {{"7_c"}, whileBelow(0.3, {{defence, 0.15}, {magicDefence, 0.15}})},
        {{"9_c"}, whileBelow(0.2, {{defence, 0.25}, {magicDefence, 0.25}})},
        {{"33_c"}, whileAbove(0.7, {{attack, 0.3}})},
        {{"4_d"}, KillOne{giveUpTo(6, {{attack, 0.05}})}},
        {{"43_d"}, KillOne{giveUpTo(5, {{attack, 0.2}})}},
        {{"7_d"}, AttackAdd{pressSameTarget}},
        {{"11_c"}, NorAtkHitHurt{[harden = giveUpTo(10, {{magicDefence, 0.03}})](Gift& gift, double, BaseSoldier&) {
             // `giveUpTo` needs only the talent, while this moment also tells the hurt and the
             // target, so the wrapper drops those two.
             harden(gift);
         }}},
    };
}

// In the last group the second entry is the hook that each holder answers with, and the third is
// its `checkInit`, which hands the talent on. An ally who gets it early hands it on again at his
// own init; that ends by itself, as `addGiftByTeam` refuses an id already held.
std::vector<GiftRow> sideBonuses() {
    using enum WeaponType;
    return {
        {{"1_c"}, always(allies(Qiang), {{attack, 0.2}})},
        {{"2_c"}, always(wholeSide(red), {{hurtTaken, -0.1}})},
        {{"2_d"}, always(wholeSide(red), {{attack, 0.2}})},
        {{"3_c"}, always(allies(AtkType::Magic), {{attack, 0.2}})},
        {{"4_c"}, always(allies(Qiang), {{weaponAttack, 0.2}})},
        {{"5_c"}, always(allies(Jian), {{weaponAttack, 0.2}})},
        {{"8_c"}, always(allies(Gong), {{weaponAttack, 0.2}})},
        {{"16_d"}, always(allies(blue), {{critical, 0.15}})},
        {{"17_d"}, always(allies(red), {{hitPoints, 0.2}})},
        {{"19_d"}, always(allies(Female), {{attack, 0.2}})},
        {{"21_c"}, always(allies(Female), {{weaponAttack, 0.2}})},
        {{"21_d"}, always(allies(Female), {{dodge, 0.35}})},
        {{"22_d"}, Init{each(allies(blue), [](Gift&, BaseSoldier& ally) { ally.getBaseSkill().addShaSkOdds(0.05); })}},
        {{"23_d"}, always(wholeSide(Jian), {{attack, 0.2}})},
        {{"25_c"}, always(allies(yellow), {{hurtTaken, -0.1}})},
        {{"25_d"}, always(allies(yellow), {{attack, 0.2}})},
        {{"26_c"}, always(allies(blue), {{hurtTaken, -0.1}})},
        {{"26_d"}, always(allies(blue), {{attack, 0.2}})},
        {{"29_c"}, always(wholeSide(AtkType::Magic), {{weaponAttack, 0.2}})},
        {{"30_c"}, always(allies(AtkType::Magic), {{magicHurtDealt, 0.15}})},
        {{"34_c"}, always(allies(Female), {{luck, 0.3}})},
        {{"39_d"}, always(wholeSide(CountryType::Qun), {{weaponAttack, 0.25}})},
        {{"40_b"}, Init{each(allies(), bondWithHero25)}},
        {{"42_c"}, always(allies(Jian), {{attack, 0.1}})},
        {{"43_c"}, always(allies(Fu), {{weaponAttack, 0.25}})},
        {{"45_d"}, always(wholeSide(Female), {{magicHurtTaken, -0.2}})},
        {{"47_c"}, always(wholeSide(), {{physicalHurtDealt, 0.25}})},
        {{"49_d"}, always(allies(Male), {{physicalHurtDealt, 0.5}})},
        {{"59_c"}, always(allies(CountryType::Ji), {{attack, 0.15}})},
        {{"59_d"}, always(allies(CountryType::Ji), {{critical, 0.25}})},

        // Those that the allies come to hold as well.
        {{"14_c"}, immuneTo({Dizzy}), share(allies(yellow))},
        {{"14_d"}, ImmuneDemension{[](Gift&) { return true; }}, share(allies())},
        {{"18_c"}, immuneTo({Petrifaction}), share(allies(Male))},
        {{"27_d"}, against(Male, 0.2), share(allies(Male))},
        {{"29_d"}, ImmuneBuff{rageWhileParalysed}, share(wholeSide())},
        {{"30_d"}, IgnoreDefence{oneTimeInFive}, share(allies())},
        {{"40_c"}, immuneTo({Silence}), share(allies())},
        {{"46_c"}, Attack{pierceAtTimes}, share(allies(Jian))},
        {{"49_c"}, immuneTo({Mabi}), shareKeenness},
    };
}

// These wait for the start of the fight instead of running at init. Rows that change an opponent's
// own values choose from `newOpponents`, while those that lay a buff use `opponents` or
// `firstOpponents`; a new row should keep to that split.
std::vector<GiftRow> againstOpponents() {
    const auto dullSuperSkills = [](Gift&, BaseSoldier& unit) { unit.getBaseSkill().addMieAoBuffRateAdd(-0.35); };
    return {
        {{"23_c"}, StartFight{lay(opponents(), {HitRightDown, 6, 0.25})}},
        {{"28_d"}, StartFight{give(newOpponents(Female), {{defence, -0.2}, {magicDefence, -0.2}})}},
        {{"34_d"}, StartFight{give(newOpponents(Male), {{luck, -0.5}})}},
        {{"35_c"}, StartFight{lay(opponents(), {Curse, 10})}},
        {{"36_d"}, StartFight{lay(firstOpponents(2), {Drowning, 1120})}},
        {{"38_d"}, StartFight{lay(firstOpponents(1), {Flooding, 120})}},
        {{"39_c"}, StartFight{each(newOpponents(), dullSuperSkills)}},
        {{"41_c"}, StartFight{give(newOpponents(WeaponType::Gong), {{aim, -0.25}})}},
    };
}

std::vector<GiftRow> deeds() {
    // A `Revive` draw must be strictly below its first number: 1000 wins with 999 of the 1000
    // values, and 500 with 499. The row at the end has no hook, so `tell` and `ask` pass over it,
    // and its ids must not be given to `runBySkill`, which would throw.
    return {
        {{"1_d"}, Revive{1000, 0.25}},
        {{"32_d"}, Revive{500, 0.25}},
        {{"3_d"}, Dead{takeOneAlong}},
        {{"8_d"}, Dead{silenceOne}},
        {{"15_c"}, healsOneWhole(blue)},
        {{"22_c"}, healsOneWhole(red)},
        {{"24_d"}, Dead{splitInTwo}},
        {{"11_d"}, SoldierDead{replaceTheFallen}},
        {{"48_d"}, SoldierDead{redCrystalForTheFallen}},
        {{"5_d"}, KillOne{spurAllies}},
        {{"6_d"}, StartFight{anyCrystalOnce}},
        {{"13_d"}, StartFight{redCrystal}},
        {{"10_d"}, Critical{stunAtTimes}},
        {{"12_c"}, IgnoreDefence{oneTimeInFive}},
        {{"12_d"}, HpChange{lastStand}},
        {{"17_c"}, NorAtkHitHurt{stealLifeAtTimes}},
        {{"27_c"}, HurtReduce{[](Gift&, BaseSoldier& atker, AtkType) { return Trait(Male).fits(atker) ? 0.2 : 0; }}},
        {{"28_c"}, against(Female, 0.2)},
        {{"37_d"}, ImmuneBuff{[](Gift&, BaseBuff& buff) { return buff.getBDebuff(); }}},
        {{"38_c"}, immuneTo({Dizzy, Petrifaction})},
        {{"41_d"}, HpChange{furyBelowHalf}},
        {{"41_f"}, AttackAdd{againstAllButWei}},

        {{"9_d"}, BySkill{shelterAtTimes}},
        {{"13_c"}, BySkill{cleaveAtTimes}},
        {{"18_d"}, BySkill{secondSummonAtTimes}},
        {{"42_d"}, BySkill{leadSpellsAstray}},
        {{"47_d"},
         BySkill{[](Gift& gift, const SkillRecord&, BaseSoldier*) { gift.owner.getFightFactor().setBSureHitRight(); }}},
        {{"60_c"}, BySkill{[](Gift& gift, const SkillRecord&, BaseSoldier*) {
             gift.owner.addBuff({IgnoreDef, 10});
         }}},
        // Their heroes' skills ask for these.
        {{"16_c", "20_d", "24_c", "35_d", "36_c", "40_d", "46_d"}},
    };
}

// The first office talent is in a hero's stats already.
std::vector<GiftRow> ofRank() {
    // The row is shared by all units, so the office level is read from the holder at its init and
    // cannot be fixed in the catalogue.
    const auto sharpen = [](Gift& gift) {
        FightFactor& sheet = gift.owner.getFightFactor();
        sheet.addCriticalFix(Offices::giftsOf(sheet.getOfficeLv()).criticalFix);
    };
    // The first row has no hook, but it must exist: `addGiftByTeam` drops unknown ids, and then
    // `containId` could never find it.
    return {
        {{"1_office"}},
        {{"2_office"}, Init{sharpen}},
        {{"3_office"}, AttackAdd{officeSuppression}},
        {{"bigboss_1"}, ImmuneDemension{[](Gift&) { return true; }}},
    };
}

// Builds the catalogue at the first lookup. `groups` must stay static and unchanged afterwards, as
// the map points into its vectors and every `Gift` refers to a row there for as long as it lives.
const std::map<GiftId, const GiftRow*>& giftSkillCfg() {
    static const std::vector<GiftRow> groups[] = {ownBonuses(), sideBonuses(), againstOpponents(), deeds(), ofRank()};
    // Each id of a row gets its own entry: "42_b" and "46_b" lead to the same row. An id that
    // appears twice throws at the first lookup, so that a later row cannot be lost unseen.
    static const auto byId = [] {
        std::map<GiftId, const GiftRow*> rows;
        for (const std::vector<GiftRow>& group : groups)
            for (const GiftRow& row : group)
                for (const GiftId id : row.ids)
                    if (!rows.emplace(id, &row).second) throw std::logic_error("two talents are named " + id.text());
        return rows;
    }();
    return byId;
}

}  // namespace

// Null for an unknown id. A row that is found stays valid until the program ends, so callers may
// keep the pointer.
const GiftRow* CfgGift::getGiftById(GiftId id) {
    const auto found = giftSkillCfg().find(id);
    return found == giftSkillCfg().end() ? nullptr : found->second;
}

// Lists the ids in the order of the map's keys, not in that of the rows above.
std::vector<GiftId> CfgGift::allIds() {
    std::vector<GiftId> ids;
    for (const auto& [id, row] : giftSkillCfg()) ids.push_back(id);
    return ids;
}
