/*
 * Checks that what the server says about lords agrees with the client and with itself. Records
 * made for opponents are compared with what the player's own client works out, the made-up
 * inhabitants and their days must come out alike however they are asked for, and what they own
 * must fit their level. At the end, accounts with barely raised armies fight the first opponent of
 * three arenas to show that they can win.
 */
#include <gmock/gmock.h>

#include "app/Data/Heroes/CardData.h"
#include "app/Data/Leader/LeaderData.h"
#include "app/Data/Leader/LeaderInfo.h"
#include "app/scenes/Fight/FightCommon/Stats/CardInfo.h"
#include "app/scenes/Fight/LadderStage.h"
#include "rules/Calendar.h"
#include "rules/heroes/GearGrowth.h"
#include "server/Call.h"
#include "server/families/leader/Leader.h"
#include "server/people/Fighters.h"
#include "server/people/Strength.h"

using namespace testing;

namespace {

// Wants locals named `sent` and `own`. Being a macro, it puts the field's name into the failure
// message.
#define EXPECT_SAME(field) EXPECT_EQ(sent.field, own.field)

// Compares field by field, so a field added to CardInfo goes unchecked until it is listed here.
void expectSameUnit(const CardInfo& sent, const CardInfo& own) {
    EXPECT_SAME(cid);
    EXPECT_SAME(name);
    EXPECT_SAME(stage);
    EXPECT_SAME(star);
    EXPECT_SAME(officeLv);
    EXPECT_SAME(feature);
    EXPECT_SAME(skLvArr);
    EXPECT_SAME(beauty);
    EXPECT_SAME(base.lv_);
    EXPECT_SAME(base.baseHp_);
    EXPECT_SAME(base.baseAttack_);
    EXPECT_SAME(base.baseDefence_);
    EXPECT_SAME(base.baseMdefence_);
    EXPECT_SAME(base.baseCriticalHit_);
    EXPECT_SAME(base.baseHitRight_);
    EXPECT_SAME(base.baseHitVoid_);
    EXPECT_SAME(base.baseLuck_);
    EXPECT_SAME(base.baby_.toJson());
    EXPECT_SAME(base.wid_);
    EXPECT_SAME(base.eqAttack_);
    EXPECT_SAME(base.eqHitRight_);
    EXPECT_SAME(base.weaponType_);
    EXPECT_SAME(base.baseUseWeaponStage_);
    EXPECT_SAME(base.atkType_);
    EXPECT_SAME(base.atkCD_);
    EXPECT_SAME(base.baseSpeed_);
    EXPECT_SAME(base.atkRange_);
    EXPECT_SAME(base.countryType_);
    EXPECT_SAME(base.sexType_);
    EXPECT_SAME(base.fightPower_);
}

void expectSameLeader(const LeaderInfo& sent, const LeaderInfo& own) {
    EXPECT_SAME(leader_id);
    EXPECT_SAME(shen.id);
    EXPECT_SAME(shen.lv);
    EXPECT_SAME(godlv);
    EXPECT_SAME(shaper);
    EXPECT_SAME(leader_fashion);
    EXPECT_SAME(use_title);
    EXPECT_SAME(use_fashion_lgw);
    EXPECT_SAME(avatar_info.frame);
    for (const Stat stat : mainStats)
        EXPECT_NEAR(Stats{sent.fashion_power}[stat], Stats{own.fashion_power}[stat], 1e-9);
}

// Has won the campaign so far with common heroes, and has raised nothing but the levels and stages of its first four.
TestAccount newcomer(const std::string& room, size_t heroes) {
    return account().room(room).with([=](Account& player, const Content& content) {
        Army& army = player.state<Army>();
        // Rarity 10 is used up before 11 is touched, and the size is checked before each recruit,
        // so the army ends with `heroes` members, or fewer if the table has too few.
        for (const int rarity : {10, 11})
            for (const auto& [cid, row] : content.table("cardconfig").members())
                if (army.heroes.size() < heroes && row["qualification"] == rarity) army.recruit(cid, content);
        int raised = 0;
        for (auto& [cid, hero] : army.heroes) {
            // The first four in the order in which the army is stored. At player level 41 they get
            // 38 and the rest 20, as the division drops the half.
            hero.lv = ++raised <= 4 ? player.property.lv - 3 : player.property.lv / 2;
            // Looks two stages ahead and so stops one short of what the level allows: if stages 1,
            // 2 and 3 need levels 10, 20 and 30, a hero of level 25 rises from 0 to 1, since stage
            // 3 is beyond him, though he could have 2.
            while (content.table("cardstageconfig")[std::to_string(hero.stage + 2)]["need_card_lv"].toInt() <= hero.lv)
                ++hero.stage;
        }
    });
}

bool beatsTheFirstOpponent(const TestAccount& player, Arena arena) {
    LadderStage stage{player};
    stage.challenge(arena, 1);
    // At most 1200 steps of 0.25, which is 300 in battle time. A battle without an end message
    // throws, so it isn't taken for a defeat.
    for (int played = 0; played < 1200; ++played) {
        stage.frame(0.25);
        if (const Json end = stage.lastSent(ArenaTraits::of(arena).end); end.exists()) return end["res"] == 1;
    }
    throw std::runtime_error("the battle never ended");
}

}  // namespace

TEST(StatFormula, OpponentsMeetThePlayerAsHisOwnClientSeesHim) {
    const auto dressedUp = [](Account& player) {
        player.property.shaper = "4_leader";
        player.property.use_title = "6_title";
        player.property.leader_fashion = "3_fashion";
        player.stuff["3_fashion"] = 1;
        player.property.lv = 57;  // below the level of his treasures
    };
    for (const TestAccount& player :
         {account().full(), account().full().with(dressedUp), account(), madeUpPlayer(93, 1)}) {
        TestStage stage{player};
        const Account saved = stage.savedAccount();
        const auto sentAs = [&](const std::string& unit) {
            const auto record = [&](World& world) { return Fighters(saved, world.content).battleRecord(unit); };
            // Through text and back, so that the comparison sees what survives as JSON and not the
            // server's own values.
            return Json::parse(stage.server().withWorld(record).dump());
        };
        // With no cards the loop below would check nothing and pass.
        ASSERT_FALSE(the<CardData>().getAllUserCards().empty());
        for (const auto& [cid, card] : the<CardData>().getAllUserCards()) {
            SCOPED_TRACE(cid);
            expectSameUnit(CardInfo::ofHeroRecord(sentAs(cid)), CardInfo::ofCard(card));
        }
        const CardInfo sent = CardInfo::ofLeaderRecord(sentAs("leader")), own = CardInfo::ofMyLeader();
        expectSameUnit(sent, own);
        expectSameLeader(*sent.leaderInfo, *own.leaderInfo);
        const auto shownToOthers = [&](World& world) { return Strength::of(saved, world.content).ofBestTeam(); };
        EXPECT_EQ(stage.server().withWorld(shownToOthers), the<LeaderData>().getBestTeamPower());
    }
}

TEST(Inhabitants, AreTheSameAtEveryStartInWhateverOrderTheyAreMet) {
    const Content content(programFolder() / "res");
    Inhabitants once, again;
    const std::vector<Resident> residents = once.of("1", content);
    std::set<std::string> names;
    for (const Resident& resident : residents) names.insert(resident.name);
    EXPECT_EQ(names.size(), residents.size());
    EXPECT_EQ(residents.front().lv, 100);
    EXPECT_LT(residents.back().lv, 5);

    const std::string uid = residents[30].uid;
    // Meets number 31 before number 30, whereas `once` made the whole list first. Equal saves then
    // show that an inhabitant doesn't depend on who was made before him.
    again.find("1", residents[31].uid, content);
    EXPECT_EQ(Accounts::saved(*once.find("1", uid, content)), Accounts::saved(*again.find("1", uid, content)));
    EXPECT_NE(once.find("1", uid, content)->property.username, once.find("2", uid, content)->property.username);
    EXPECT_EQ(once.find("1", "999999", content), nullptr);
}

TEST(DailyLife, IsTheSameInWhateverPiecesItIsAskedFor) {
    const Content content(programFolder() / "res");
    Inhabitants inhabitants;
    const DailyLife& life = inhabitants.lifeIn("1", content);
    const std::vector<Resident>& residents = inhabitants.of("1", content);
    const int64_t start = Calendar::read("2026-03-02 20:17:00"), end = start + 2 * Calendar::day;
    const Habit habit{.name = "talk", .aDay = 2.5, .lowestLv = 10};

    const std::vector<Doing> whole = life.doings(residents, habit, start, end);
    std::vector<Doing> pieces;
    // `from` moves by the step just asked for before the next is worked out, so the pieces touch
    // without gap or overlap. Steps run 1, 3, 9, up to 2187 and then 6561 % 4001 = 2560; since
    // 4001 is prime they never become 0, which would keep the loop in place.
    for (int64_t from = start, step = 1; from < end; from += step, step = step * 3 % 4001) {
        const std::vector<Doing> piece = life.doings(residents, habit, from, std::min(from + step, end));
        pieces.insert(pieces.end(), piece.begin(), piece.end());
    }
    EXPECT_EQ(pieces, whole);
    EXPECT_GT(whole.size(), 200);

    std::map<bool, int> byNight;
    for (const Doing& doing : whole) {
        const Resident& resident = *inhabitants.resident("1", doing.uid, content);
        EXPECT_TRUE(life.isOnline(resident, doing.at));
        EXPECT_EQ(life.nextOnline(resident, doing.at), doing.at);
        EXPECT_NE(life.pastimeOf(resident, doing.at), "");
        EXPECT_GE(resident.lv, 10);
        ++byNight[Calendar::dateOf(doing.at).hour < 7];
    }
    // Two days hold 14 hours before seven o'clock and 34 others, so doings spread evenly would
    // give a factor of about 2.4.
    EXPECT_GT(byNight[false], 8 * byNight[true]);

    const int64_t monthLater = end + 30 * Calendar::day;
    const int64_t week = 7 * Calendar::day;
    // A question about more than a week is answered with its last week alone, so these 32 days and
    // their last 7 give the same list.
    EXPECT_EQ(life.doings(residents, habit, start, monthLater),
              life.doings(residents, habit, monthLater - week, monthLater));
}

TEST(DailyLife, TellsWhenSomebodyWasThereAndComesAgain) {
    const Content content(programFolder() / "res");
    Inhabitants inhabitants;
    const DailyLife& life = inhabitants.lifeIn("1", content);
    const int64_t start = Calendar::read("2026-03-02 20:17:00");
    for (const Resident& resident : inhabitants.of("1", content)) {
        SCOPED_TRACE(resident.uid);
        const int64_t next = life.nextOnline(resident, start);
        const DailyLife::Stay last = life.lastStay(resident, start);
        // Who doesn't come within 30 days gets the end of that span as his next time, and needn't
        // be there then.
        ASSERT_TRUE(life.isOnline(resident, next) || next == start + 30 * Calendar::day);
        // Who is there now may be in the middle of a stay, so the checks on a finished one don't
        // apply to him.
        if (next == start) continue;
        EXPECT_LE(last.to, start);
        // Just before `next` he must be away, which makes it the first moment of his stay, and the
        // stay before must be the same seen from both ends of the gap.
        EXPECT_FALSE(life.isOnline(resident, next - 1));
        EXPECT_EQ(life.lastStay(resident, next - 1).to, last.to);
    }
}

TEST(Inhabitants, OwnNothingThatTheirLevelForbids) {
    const Content content(programFolder() / "res");
    Inhabitants inhabitants;
    for (const Resident& resident : inhabitants.of("7", content)) {
        SCOPED_TRACE(resident.uid);
        const Account& player = *inhabitants.find("7", resident.uid, content);
        const Army& army = player.state<Army>();
        for (const auto& [cid, hero] : army.heroes) {
            EXPECT_LE(hero.lv, resident.lv);
            EXPECT_LE(std::ranges::max(hero.skills), hero.lv);
            EXPECT_LE(content.table("cardstageconfig")[std::to_string(hero.stage)]["need_card_lv"].toInt(), hero.lv);
        }
        for (const auto& [id, weapon] : army.weapons) {
            if (weapon.used_by.empty()) continue;
            EXPECT_EQ(content.table("weaponconfig")[weapon.kind]["right_weapon"],
                      content.table("cardconfig")[weapon.used_by]["right_weapon"]);
        }
        for (const auto& [id, treasure] : army.treasures)
            EXPECT_GE(army.heroes.at(treasure.used_by).stage, GearGrowth::treasureHeroStage);
        for (const auto& [id, piece] : army.armor) {
            const Json row = content.table("armorconfig")[piece.kind];
            EXPECT_LE(piece.lv, row["top_lv"].toInt());
            // Positions below 5 are free of this rule; in the others a piece of stage 3 needs a
            // hero of stage 4 at least.
            EXPECT_TRUE(row["pos"].toInt() < 5 || row["stage"].toInt() < army.heroes.at(piece.used_by).stage);
        }
        const Leader& leader = player.state<Leader>();
        for (const auto& [id, piece] : leader.pieces)
            EXPECT_LE(content.table("lweaponidconfig")[piece.lwid]["require_lv"].toInt(), resident.lv);
        EXPECT_LE(content.table("lgweaponconfig")[leader.godWeapons.at(leader.lgw_deck).lgw_id]["need_lv"].toInt(),
                  resident.lv);
    }
}

TEST(Newcomer, BeatsTheFirstOpponentOfTheSingleArena) {
    EXPECT_TRUE(beatsTheFirstOpponent(newcomer("3_1", 3), Arena::single));
}

TEST(Newcomer, BeatsTheFirstOpponentOfTheNinePositionArena) {
    EXPECT_TRUE(beatsTheFirstOpponent(newcomer("8_9", 9), Arena::warlords));
}

// Four of the fifteen heroes are raised; the other eleven stand at half the player's level.
TEST(Newcomer, BeatsTheFirstOpponentOfTheThreeTeamArena) {
    EXPECT_TRUE(beatsTheFirstOpponent(newcomer("12_9", 15), Arena::fuzion));
}
