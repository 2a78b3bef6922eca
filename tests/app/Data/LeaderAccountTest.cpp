/*
 * Checks the leader's stats, team power and power banners against values computed independently of
 * the client's stores. The expected stats are rebuilt from the server's saved account and the
 * tables, while temple, star sign and barracks bonuses are taken from their own stores. The fixed
 * levels and stars used in the sums have to match what full() gives the account. The last test
 * drives the session's HASHEROSYS flag and the watched hero to see when a banner appears.
 */
#include <gmock/gmock.h>

#include <cmath>

#include "app/Common/PowerBanners.h"
#include "app/Data/Companions/HaremData.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Leader/LeaderData.h"
#include "app/Data/Leader/LeaderGodData.h"
#include "app/Data/Player/PowerChange.h"
#include "app/Data/StarSigns/StarFaceData.h"
#include "app/Data/Temple/GachaData.h"
#include "app/TestStage.h"
#include "server/Account.h"
#include "server/families/leader/Leader.h"

using namespace testing;

namespace {

// What the full account's gear adds under a bonus key, worked out from the server's state and the tables alone.
double gearBonus(const Leader& saved, const std::string& key) {
    const DICT& dict = the<DICT>();
    double sum = 0;
    const auto addGems = [&](const Leader::Holes& holes) {
        for (const Json& gem : holes) sum += dict.getBaseItemByItemId(gem.toText())["offer"][key].toReal();
    };
    // Decorations and deck places are counted from 0 here, but the keys of the decoration table
    // start at 1.
    for (size_t i = 0; i < 6; ++i) {
        sum += dict.serverBaseDecorationOffer["60"][std::to_string(i + 1)][key].toReal();
        addGems(saved.decorations[i].hole);

        const Leader::Piece& piece = saved.pieces.at(saved.deck[i]);
        double amount = dict.getBaseLweaponById(piece.lwid)["first_attr"][key].toReal();
        for (const auto& attribute : piece.attributes) amount += attribute.key == key ? double(attribute.amount) : 0;
        // The table holds a percentage of the whole, so an add of 130 would mean x 1.3. It scales
        // the piece's first attribute and its further attributes together.
        sum += amount * dict.serverUpStarAdd["3"]["add"].toReal() / 100;
    }
    for (const Json& bonus : dict.getBaseSuitCfgById("6")["group_attr"].items()) sum += bonus[key].toReal();

    const Leader::GodWeapon& weapon = saved.godWeapons.at(saved.lgw_deck);
    const int64_t base = dict.getBaseLgWeaponCfgById(weapon.lgw_id)["second_attr"][key].toInt();
    // The saved weapon keeps only a grade for each attribute; the amount comes from the table.
    // With whole numbers the division drops the remainder before the conversion to double, so a
    // base of 33 at grade 1 gives 3465 / 100 = 34. The level's share is applied after that.
    for (const auto& attribute : weapon.attributes)
        if (attribute.key == key)
            sum += double(base * (100 + 5 * attribute.grade) / 100) * (1 + dict.lgwLvCfg["10"]["xi"].toReal());
    addGems(weapon.hole);
    return sum;
}

}  // namespace

TEST(LeaderAccount, ANewLeaderHasAGodWeaponAndSomethingToWear) {
    TestStage stage{account()};
    const LeaderGodModule& weapons = the<LeaderGodData>().getLeaderGInfo();
    ASSERT_TRUE(weapons.lgw_deck_data());
    EXPECT_EQ(weapons.lgw_deck_data()->name_, "Heaven's Edge");
    EXPECT_FALSE(weapons.isCanUnfix());
    EXPECT_TRUE(the<LeaderData>().getRedTip());
    EXPECT_TRUE(the<LeaderData>().checkDecAllUp());
    EXPECT_FALSE(the<HaremData>().getOpenState() || the<HaremData>().getRedTip());
}

TEST(LeaderAccount, AFullOneHasTheStatsOfItsGear) {
    TestStage stage{account().full()};
    // The saved state is read from the server, so a value the client misreads can't end up on both
    // sides of the comparison.
    const Leader saved = stage.savedAccount().state<Leader>();
    const GachaModule& barracks = the<GachaData>().getGachaInfo();
    // These are the values without growth at level 100: 2.8 + 100, 1.7 + 100, 10 + 100 and 1.7 +
    // 100. The loop below adds growth as 1.14 x 0.3 x 100 times the leader's rate.
    Stats totals{{102.8 + barracks.attack_add_, 101.7 + barracks.defence_add_, 110 + barracks.hp_add_,
                  101.7 + barracks.mdefence_add_}};
    totals += Stats{the<TempleData>().getAttributes()} + Stats{the<StarFaceData>().getAttributes()};

    const LeaderInfo info = the<LeaderData>().getLeaderInfo().getHeroAddInfo();
    for (const Stat stat : mainStats) {
        const std::string key(keyOf(stat));
        const double growth = the<DICT>().getBaseLeaderCfgById("1_leader")[key + "_growth"].toReal();
        totals[stat] += 1.14 * 0.3 * 100 * growth + gearBonus(saved, key + "_add");
        // The small addition guards against rounding in the sum: a total that should be 430 but
        // comes out a hair below it would otherwise be cut to 429.
        EXPECT_EQ(info.stats[stat], std::floor(totals[stat] + 1e-9)) << key;
    }
    // Power is taken from the totals before they are cut to whole numbers, and only the result is
    // cut. The 1200 is 12 for each of the 100 levels.
    EXPECT_EQ(info.fightPower, int64_t(totals.hp / 100 + totals.attack / 2 + totals.defence + totals.mdefence) + 1200);

    EXPECT_EQ(the<LeaderData>().getLeaderInfo().getEqTeamWithPos(6)->group_attrtexttitle_._text, "Set   (6/6)");
    EXPECT_TRUE(the<LeaderData>().checkGreenTipDecById(6));
    EXPECT_EQ(the<HaremData>().getMyPetId(), "1_pet");
    EXPECT_EQ(the<HaremData>().getAllUserHaremsById("1_beauty")->myName_, "Lady Mei");
    EXPECT_TRUE(the<HaremData>().getRedTip() && the<HaremData>().getFindBeautiy("3_beauty"));
}

TEST(LeaderAccount, TheBestTeamIsTheLeaderAndTheFourStrongest) {
    TestStage stage{account().full()};
    // The heroes' attributes are brought up to date first, because both the order of the list and
    // the sum below use their fightPower.
    the<CardData>().updateCardAttributes();
    const std::vector<CardModule> heroes = the<CardData>().getAllUserCardsSort();
    int64_t power = the<LeaderData>().getLeaderInfo().getHeroAddInfo().fightPower;
    for (size_t i = 0; i < 4; ++i) power += heroes.at(i).attributes_.fightPower;
    EXPECT_EQ(the<LeaderData>().getBestTeamPower(), power);
    // Asking for more heroes than are owned gives the sum over all of them.
    EXPECT_EQ(LeaderData::getBestTeamCardPower(999), LeaderData::getBestTeamCardPower(heroes.size()));
}

TEST(PowerChange, ShowsForTheOpenHeroOnly) {
    TestStage stage;
    const auto raise = [&](std::string cid, int level) {
        stage.merge(Json{{"cards", {{cid, {{"lv_system", {{"lv", level}}}}}}}}.dump());
    };
    raise("1_card", 1);
    the<Session>().HASHEROSYS = true;
    the<PowerChange>().watchHero("1_card");
    raise("2_card", 9);
    the<Session>().HASHEROSYS = false;
    raise("1_card", 2);
    the<Session>().HASHEROSYS = true;
    // Watching 2_card takes its present power as the baseline. Neither earlier rise shows: 2_card
    // went to 9 while 1_card was watched, and 1_card went to 2 while HASHEROSYS was off. Only the
    // next step, to level 10, gives a banner.
    the<PowerChange>().watchHero("2_card");
    EXPECT_EQ(powerBanners(stage), "");
    raise("2_card", 10);
    EXPECT_NE(powerBanners(stage), "");
}
