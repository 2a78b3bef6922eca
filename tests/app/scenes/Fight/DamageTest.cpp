/*
 * Builds stat sheets from made-up records and checks them and the damage formula against numbers
 * worked out by hand. A record becomes a CardInfo and then a FightFactor, which applies the buffs;
 * Damage::hurtOf turns a blow and a given roll into harm, while Damage::getRealHurt rolls by
 * itself from the random source it gets. Some settings on a sheet are spent by the call that uses
 * them, so within a test the order of the calls matters. The last tests cover attack segments and
 * the ranking of damage dealt.
 */
#include <gmock/gmock.h>

#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Leader/LeaderInfo.h"
#include "app/TestStage.h"
#include "app/scenes/Fight/FightCommon/Stats/Damage.h"
#include "app/scenes/Fight/FightCommon/Stats/FightHurtRecord.h"
#include "engine/base/Random.h"

using enum SoldierGroupType;
using testing::ElementsAre;

namespace {

constexpr double closely = 1e-9;

// Its defences count as 50 + 5 and 30 + 3, its weapon as 20 x 1.15 + 7.
const Json hero = Json::parse(R"({"cid": "13_card", "lv": 20, "stage": 3, "star": 2, "hp": 1000, "attack": 200,
    "defence": 40, "mdefence": 24, "critical_hit": 40, "hit_right": 70, "hit_void": 20, "luck": 10, "eq_attack": 20,
    "eq_hit_right": 10, "use_weapon_stage": "B", "left_weapon": 3, "ctype": 1, "atkCD": 2, "speed": 200, "range": 2,
    "countryType": 4, "baby_attack": 7, "baby_defence": 5, "baby_mdefence": 3, "baby_hp": 100, "baby_critical_hit": 8,
    "baby_luck": 2, "baby_hit_right": 4, "baby_hit_void": 6, "feature": ["1_fea", "3_fea"], "skLvArr": {"skill2": 4}})");

const Json leader = Json::parse(R"({"leader_id": "2_leader", "hp": 1000, "attack": 100, "defence": 80, "mdefence": 40,
    "fashion_power": {"attack": 0.1, "hp": 0.2, "defence": 0.5, "mdefence": 1, "luck": 9},
    "godlv": [{"3_god": {"lv": 4, "star": 2}}], "shen": {"id": "1_lgweapon", "lv": 3}})");

// Each call builds a new sheet from the same hero, with changes overriding single keys of the
// record, so buffs never leak from one sheet to another.
FightFactor sheetOf(const Json& changes = {}, SoldierGroupType side = Army, FightRules rules = {}) {
    return {"13_card", side, CardInfo::ofHeroRecord(hero.with(changes)), rules};
}

struct StatSheet : testing::Test, TestStage {};

// A hero of Shu strikes one of Wu.
struct DamageFormula : StatSheet {
    FightFactor atker = sheetOf(), defender = sheetOf({{"countryType", 3}}, Enemy);
    Random random{7};

    double harmOf(Blow blow, HitRoll roll = {}, const BlowHooks& hooks = {}) {
        return Damage::hurtOf(blow, roll, atker, defender, hooks).harm;
    }
};

}  // namespace

TEST_F(StatSheet, AddsScaleTheBaseAndTheTreasureComesOnTop) {
    // Hit points come to 1000 x 1.1 + 50 + 100 = 1250, the weapon to 20 x 1.15 x 2 + 7 = 53 and
    // defence to 50 x 1.2 + 5 = 65. The hit rating differs: the treasure's share is scaled too,
    // (70 + 10 + 4) x 1.25 = 105, and for magic both adds are summed first, 84 x (1 + 0.25 - 0.75)
    // = 42.
    FightFactor sheet = sheetOf();
    sheet.addAtk(0.5), sheet.addEqAtk(1), sheet.addHpF(0.1), sheet.addHpI(50), sheet.addDefence(0.2);
    sheet.addMDefence(-0.5), sheet.addHitRight(0.25), sheet.addMaHitRight(-0.75), sheet.addHitVoid(0.5);
    // Critical ratings count a quarter and luck a half: 40 / 4 x 1.3 + 8 / 4 = 15, and 10 / 2 x 2
    // + 2 / 2 = 11. Attack speed divides the pause between attacks: 2 / 0.8 = 2.5.
    sheet.addCriticalHit(0.3), sheet.addCriticalFix(0.2), sheet.addFLuck(1), sheet.addSpeed(0.1);
    sheet.addAtkSpeed(-0.2);
    const std::pair<double, double> cases[] = {
        {sheet.getRealAttack(), 300},
        {sheet.getRealEquipAttack(), 53},
        {sheet.getRealHp(), 1250},
        {sheet.getRealDefence(), 65},
        {sheet.getRealMDefence(), 18},
        {sheet.getRealHitRight(AtkType::Physics), 105},
        {sheet.getRealHitRight(AtkType::Magic), 42},
        {sheet.getRealHitVoid(), 36},
        {sheet.getRealCriticalHit(), 15},
        {sheet.getRealCriticalFix(), 1.8},
        {sheet.getRealCriticalVoid(), 11},
        {sheet.getRealSpeed(), 220},
        {sheet.getRealAtkCD(), 2.5},
    };
    for (int row = 0; const auto& [found, wanted] : cases) EXPECT_NEAR(found, wanted, closely) << "row " << row++;
    EXPECT_THAT(sheet.getFeature(), ElementsAre(FeatureType::Zhong, FeatureType::Zuo));
    EXPECT_THAT(sheet.getCardInfo().skLvArr, ElementsAre(0, 4, 0, 0));

    // The sums fall far below zero, yet both factors stop at a tenth: 200 x 0.1 = 20 for speed, 2
    // / 0.1 = 20 for the pause.
    sheet.addSpeed(-3), sheet.addAtkSpeed(-3);
    EXPECT_NEAR(sheet.getRealSpeed(), 20, closely);
    EXPECT_NEAR(sheet.getRealAtkCD(), 20, closely);
}

TEST_F(StatSheet, MasteryRaisesTheWeaponsAttackOrItsHitRating) {
    // Without a bonus the weapon gives 20 + 7 = 27 and the hit rating is 84. Type 4 at grade A
    // makes 20 x 1.25 + 7 = 32; type 5 at B leaves the attack alone and adds 10 to the rating
    // instead.
    const std::tuple<int, const char*, double, double> cases[] = {{1, "C", 28, 84}, {4, "A", 32, 84}, {5, "B", 27, 94},
                                                                  {6, "C", 31, 84}, {7, "A", 27, 84}, {2, "E", 27, 84}};
    for (const auto& [weapon, grade, attack, rating] : cases) {
        const FightFactor sheet = sheetOf({{"left_weapon", weapon}, {"use_weapon_stage", grade}});
        EXPECT_NEAR(sheet.getRealEquipAttack(), attack, closely) << weapon;
        EXPECT_NEAR(sheet.getRealHitRight(AtkType::Physics), rating, closely) << weapon;
    }
}

TEST_F(StatSheet, ADuelLengthensAllLivesAndStrengthensTheStrongerSideButNotItsSummons) {
    const FightRules duel{.dungeonType = DungeonType::Friend, .pvp_hp_rate = 2, .pvp_bigger_atk_rate = 1.5};
    FightFactor ours = sheetOf({}, Army, duel), theirs = sheetOf({}, Enemy, duel);
    FightFactor elsewhere = sheetOf({}, Army, {.dungeonType = DungeonType::Fuzion, .pvp_hp_rate = 2});
    // The argument names the stronger side, so of the two sheets in the duel only the Army's
    // attack grows, 200 x 1.5 = 300.
    for (FightFactor* sheet : {&ours, &theirs, &elsewhere}) sheet->checkPvpBiggerFPAtkAdd(Army);
    // The rate covers the treasure's hit points too, (1000 + 100) x 2. The other mode ignores the
    // same rate and stays at 1100.
    EXPECT_EQ(theirs.getRealHp(), 2200);
    EXPECT_EQ(elsewhere.getRealHp(), 1100);
    EXPECT_EQ(ours.getRealAttack(), 300);
    EXPECT_EQ(theirs.getRealAttack(), 200);

    // Made from the strengthened hero's data, yet the summon has the plain 200: the duel's bonus
    // is not part of the data handed on.
    const FightFactor summon{"m76", Army, CardInfo::ofSummon(ours.getModuleData()), {}};
    EXPECT_EQ(summon.getRealAttack(), 200);
    EXPECT_NEAR(summon.getRealEquipAttack(), 30, closely);
    EXPECT_EQ(summon.getSuperSkillType(), enumCrystalType::none);
}

TEST_F(StatSheet, ALeaderGainsFromFashionsOrIsTenTimesAsToughInTheTutorial) {
    // The fashion's shares work as factors: 80 counts as 100 in defence, then x 1.5 = 150. The
    // record has no level, range or attack pause, so 10, 4 and 3 are what a leader gets without
    // them.
    FightFactor sheet{"a42", Army, CardInfo::ofLeaderRecord(leader), {}};
    EXPECT_NEAR(sheet.getRealAttack(), 110, closely);
    EXPECT_NEAR(sheet.getRealHp(), 1200, closely);
    EXPECT_NEAR(sheet.getRealDefence(), 150, closely);
    EXPECT_NEAR(sheet.getRealMDefence(), 100, closely);
    EXPECT_EQ(sheet.getAtkRange(), 4);
    EXPECT_EQ(sheet.getLv(), 10);
    EXPECT_EQ(sheet.getRealAtkCD(), 3);
    EXPECT_THAT(sheet.getLeaderInfo()->godlv, ElementsAre(DeckGod{"3_god", 4, 2}));

    FightFactor learner{"a01", Army, CardInfo::ofLeaderRecord(leader), {.newbie = true}};
    // The tutorial fixes the hit points at 1000 x 10: neither this add nor the fashion's 0.2
    // changes them, and the attack stays without its fashion share as well.
    learner.addHpI(500);
    EXPECT_EQ(learner.getRealHp(), 10'000);
    EXPECT_EQ(learner.getRealAttack(), 100);
}

TEST_F(StatSheet, AMonsterHasKeysOfItsOwn) {
    const Json row = Json::parse(R"({"cid": "m01", "mlv": 7, "power": 8, "attack_cd": 1.5, "belong": 2, "ctype": 2})");
    const FightFactor sheet{"m01", Enemy, CardInfo::ofMonster(row), {}};
    EXPECT_EQ(sheet.getLv(), 7);
    EXPECT_EQ(sheet.getRealEquipAttack(), 10);
    EXPECT_EQ(sheet.getRealAtkCD(), 1.5);
    EXPECT_EQ(sheet.getAtkRange(), 1);
    EXPECT_EQ(sheet.getCountryType(), CountryType::Wei);
    EXPECT_EQ(sheet.getAtkType(), AtkType::Magic);
}

TEST(OwnUnits, FightWithTheirGearAndOnlyTheLeaderBringsThePet) {
    TestStage stage{account().full()};
    const CardModule card = the<CardData>().getAllUserCardsSort().front();
    const HeroAttributes armed = card.getAttributes({}, WithWeapon::yes);
    const FightFactor sheet{card.cid_, Army, CardInfo::ofCard(card)};
    EXPECT_EQ(sheet.getRealHp(), double(armed.hp) + armed.baby.hp);
    EXPECT_EQ(sheet.getModuleData().eqAttack_, armed.eq_attack);
    EXPECT_EQ(int(sheet.getSuperSkillType()), card.super_skill_type_);
    EXPECT_FALSE(sheet.beautyBuffData().empty());
    EXPECT_TRUE(sheet.petSkillData().empty());
    EXPECT_FALSE(FightFactor("a01", Army, CardInfo::ofMyLeader()).petSkillData().empty());
}

TEST_F(DamageFormula, EveryTermCounts) {
    // The 1.15 is the advantage of the striker's country. It multiplies only what gets past the
    // defence; the weapon's 30 is added afterwards.
    EXPECT_NEAR(harmOf({200}), (200 - 55) * 1.15 + 30, closely);
    EXPECT_NEAR(harmOf({200, AtkType::Magic}), (200 - 33) * 1.15 + 30, closely);

    // In the products below, 1.1 and 1.2 are the target's general and physical adds, 1.25 and 1.5
    // the striker's. The magic pair, 0.5 and 2, must stay out of the physical blow. The flat 4
    // comes after the factors, and 0.05 lifts the country's 1.15 to 1.2.
    defender.addHurt(0.1), defender.addPhHurt(0.2), defender.addMaHurt(-0.5);
    atker.addAtkHurt(0.25), atker.addAtkPhHurt(0.5), atker.addAtkMaHurt(1), atker.addIPetHurtAdd(4);
    defender.addFPetKezhiAdd(defender.getSuperSkillType(), 0.05);
    double critical = 0;
    const BlowHooks talents{.getAttackAdd = [] { return 0.5; },
                            .getHurtReduce = [](AtkType) { return 0.2; },
                            .checkNorAtkHitHurt = [](double harm) { return harm + 1; },
                            .checkCritical = [&](double harm) { critical = harm; }};
    // (100 - 22) x 1.5 x 0.9 x 1.2 x 1.2 x 1.1 x 1.5 x 1.25 = 312.741; + 12 + 4; x 1.5 x 0.8; + 1
    EXPECT_NEAR(harmOf({100, {}, 0.4}, {.bCritical = true, .factor = 0.9}, talents), 395.4892, closely);
    EXPECT_NEAR(critical, 395.4892, closely);
    // (100 - 33) x 1.2 x 0.5 x 1.1 x 2 x 1.25 = 110.55; + 30 + 4
    EXPECT_NEAR(harmOf({100, AtkType::Magic, 0}), 144.55, closely);
}

TEST_F(DamageFormula, ADefenceThatHoldsLeavesOnePointAndTheWeapon) {
    // 10 against a defence of 55 leaves a floor of 1, which the country's factor doesn't raise: 1
    // + 30 = 31. A negative factor ends at the same floor, but a reduction above 1 takes away the
    // weapon's part too.
    EXPECT_NEAR(harmOf({10}), 31, closely);
    defender.addHurt(-2);
    EXPECT_NEAR(harmOf({10}), 31, closely);
    EXPECT_EQ(harmOf({500}, {}, {.getHurtReduce = [](AtkType) { return 1.2; }}), 0);
}

TEST_F(DamageFormula, ADefenceIgnoredOnceWaitsForAPhysicalHitThatNeedsIt) {
    const BlowHooks piercing{.ignoresDefence = [](AtkType) { return true; }};
    // The flag is still set after the first two blows: the hook already ignores the defence in
    // one, and the other is magic. The third spends it, 100 x 1.15 + 30 = 145, and the fourth
    // meets the defence again.
    defender.setBDefIgnoredOnce();
    EXPECT_NEAR(harmOf({100}, {}, piercing), 145, closely);
    EXPECT_NEAR(harmOf({100, AtkType::Magic}), 67 * 1.15 + 30, closely);
    EXPECT_NEAR(harmOf({100}), 145, closely);
    EXPECT_NEAR(harmOf({100}), 45 * 1.15 + 30, closely);
}

TEST_F(DamageFormula, ABattlefieldWardsOnlyTheEnemyAndOnlyAgainstItsKind) {
    // A fourth value of 1 wards against magic, 2 against physical blows. A warded blow does
    // exactly 1, and even a hook that returns 999 can't change that.
    EXPECT_EQ(harmOf({200, AtkType::Magic, 1, 1}, {}, {.checkNorAtkHitHurt = [](double) { return 999.0; }}), 1);
    EXPECT_EQ(harmOf({200, AtkType::Physics, 1, 2}), 1);
    EXPECT_GT(harmOf({200, AtkType::Physics, 1, 1}), 100);
    // The same ward doesn't help a target of the Army. Struck the other way round, the country's
    // factor is a handicap: (155 - 55) x 0.85 = 85, and the weapon's 30 on top.
    const Hurt back = Damage::hurtOf({155, AtkType::Physics, 1, 2}, {}, defender, atker);
    EXPECT_NEAR(back.harm, 85 + 30, closely);
    EXPECT_EQ(back.kezhi, 0.85);
}

TEST_F(DamageFormula, TheHitChanceHasAFloorALevelRuleAndOneShotOverrides) {
    const auto chance = [&](const FightFactor& target) { return target.getFinalHitRight(atker, AtkType::Physics); };
    const FightFactor nimble = sheetOf({{"hit_void", 200}});
    // 84 to hit less 20 + 6 to dodge is 58. Against 206 the difference is negative, so the floor
    // of 40 holds until the limit is lifted.
    EXPECT_EQ(chance(defender), 58);
    EXPECT_EQ(chance(nimble), 40);
    atker.setBHitRightLimit(false);
    EXPECT_EQ(chance(nimble), 0);
    // With the limit lifted, the level-20 striker is sure to hit a target of level 30, while one
    // of level 10 leaves the plain 58.
    EXPECT_EQ(chance(sheetOf({{"lv", 30}})), 100);
    EXPECT_EQ(chance(sheetOf({{"lv", 10}})), 58);
    atker.setTempFinalHitRight(33);
    atker.setBSureHitRight();
    // Each call spends one override, the sure hit before the temporary 33. Braces evaluate from
    // left to right, so the three calls run in the order in which they are written.
    EXPECT_THAT((std::array{chance(nimble), chance(nimble), chance(nimble)}), ElementsAre(1000, 33, 0));
}

TEST_F(DamageFormula, TheRollsComeAsOftenAsTheRatingsSay) {
    constexpr int blows = 40'000;
    int critical = 0, resisted = 0, dodged = 0, told = 0;
    double least = 1e9, most = 0;
    for (int i = 0; i < blows; ++i) {
        const Hurt hurt = Damage::getRealHurt({155}, atker, defender, random, {.checkVoid = [&] { ++told; }});
        critical += hurt.bCritical;
        resisted += hurt.result == AtkResultType::CriticalVoid;
        dodged += hurt.result == AtkResultType::AttackVoid;
        if (hurt.landed() && !hurt.bCritical) least = std::min(least, hurt.harm), most = std::max(most, hurt.harm);
    }
    // The critical roll comes first: 12 in 100, of which luck resists 6 in 100. Only the other 88
    // can be dodged, at 100 - 58 = 42 in 100, which makes about 14,784 of 40,000.
    EXPECT_NEAR(critical, blows * 0.12 * 0.94, 200);
    EXPECT_NEAR(resisted, blows * 0.12 * 0.06, 50);
    EXPECT_NEAR(dodged, blows * 0.88 * 0.42, 300);
    EXPECT_EQ(told, dodged);
    // The random factor runs from 0.8 to 1: 100 x 1.15 x 0.8 + 30 = 122 up to 115 + 30 = 145.
    EXPECT_NEAR(least, 122, 0.05);
    EXPECT_NEAR(most, 145, 0.05);
}

TEST_F(DamageFormula, ASureCriticalHitOutlastsLuckAndIsSpentByDamage) {
    // A luck of 900 resists for certain. With -2 the rating is -2 / 2 + 2 / 2 = 0, so nothing can
    // be resisted.
    FightFactor lucky = sheetOf({{"luck", 900}}), luckless = sheetOf({{"luck", -2}});
    atker.setBSureCriticalHit(1);
    atker.setBSureCriticalHit(1);
    EXPECT_EQ(Damage::getRealHurt({155}, atker, lucky, random).result, AtkResultType::CriticalVoid);
    const Hurt hurt = Damage::getRealHurt({155}, atker, luckless, random);
    EXPECT_TRUE(hurt.bCritical);
    EXPECT_NEAR(hurt.harm, 300, 30);
    // One blow that did damage has used up both calls: the critical factor and rating are back at
    // their plain 1.5 and 12.
    EXPECT_EQ(atker.getRealCriticalFix(), 1.5);
    EXPECT_EQ(atker.getRealCriticalHit(), 12);
}

TEST_F(DamageFormula, TheTutorialLeavesNothingToChance) {
    // This sheet keeps the hero's own country, so there is no 1.15: 155 - 55 + 30 = 130 each time,
    // without dodge, critical hit or random factor.
    defender = sheetOf({{"hit_void", 900}}, Enemy, {.newbie = true});
    for (int i = 0; i < 50; ++i) ASSERT_NEAR(Damage::getRealHurt({155}, atker, defender, random).harm, 130, closely);
}

TEST(AttackSegments, ShareAnAttackAmongItsHits) {
    const std::tuple<const char*, int, double> cases[] = {
        {"a01", 1, 0.4}, {"a23", 5, 0.65}, {"a01", 6, 1}, {"a03", 1, 1}, {"2", 2, 0.5}, {"2", 3, 1}, {"13", 1, 1}};
    for (const auto& [id, hit, rate] : cases) EXPECT_EQ(AtkSegmentCfg::getRate(id, hit), rate) << id << " " << hit;
}

TEST(DamageStatistics, ListTheFiveBestWithTheLeaderFirstWhenItIsAmongThem) {
    FightHurtRecord record;
    const auto tags = [&](SoldierGroupType side) {
        std::vector<int> found;
        for (const auto& entry : record.getFinalData(side)) found.push_back(entry.tag);
        return found;
    };
    EXPECT_FALSE(record.getMaxHurt());
    for (int tag = 1; tag <= 7; ++tag) record.addData(Army, tag, tag * 10.7);
    record.setCardInfo(Army, 2, {.leaderInfo = std::make_shared<LeaderInfo>()});
    record.setCardInfo(Enemy, 2, {});
    // None of these may count: a negative amount, tag 0 and the Hinder side. So the best stays 7 x
    // 10.7 = 74.9, reported as 74.
    record.addData(Army, 7, -50), record.addData(Army, 0, 900), record.addData(Hinder, 1, 900);
    EXPECT_THAT(tags(Army), ElementsAre(7, 6, 5, 4, 3));
    EXPECT_THAT(tags(Enemy), ElementsAre(2));
    EXPECT_EQ(record.getMaxHurt(), 74);

    // The leader, tag 2, had 21.4 and was not among the five. With about 46 it passes tag 4's 42.8
    // and pushes tag 3 out, and then it is listed first rather than fourth.
    record.addData(Army, 2, 25);
    EXPECT_THAT(tags(Army), ElementsAre(2, 7, 6, 5, 4));
}
