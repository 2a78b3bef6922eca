#include "rules/heroes/StarSignRules.h"
#include "server/Events.h"
#include "server/ServerLogic.h"
#include "server/families/heroes/StarSigns.h"

using namespace testing;

class ServerStarSigns : public ServerLogic {
protected:
    // Until a boss of the first room is as `wanted`; the others are sent away.
    StarSignBoss meet(const std::function<bool(const StarSignBoss&)>& wanted) {
        for (;; ask(Req::StarRefreshBoss, {{"sroom_type", room}})) {
            const int64_t number = amountIn(saved().state<StarSigns>().bosses_gone, room);
            const StarSignBoss boss = StarSignBoss::of(saved(), world.content, room, number);
            if (number > 0 && wanted(boss)) return boss;
        }
    }
    Json fight() { return ask(Req::StarDungeonEnd, {{"sroom_type", room}, {"res", 1}})["api_return"]; }
    void sleepUntil(const std::function<bool()>& day) {
        while (!day()) now += Calendar::day;
    }
    int64_t factor() { return Events::factorOf(Call{world, now, {}, saved()}, "star"); }

    const std::string room = "1_sroom";
};

TEST_F(ServerStarSigns, TheFirstWinLightsTheFirstConstellation) {
    enrol("Beginner", account().room("4_5"));
    const Json light{{"relation_id", "1_relation"}, {"sroom_type", room}};
    EXPECT_TRUE(refuses(Req::StarCallFace, light)) << "he has no pieces";
    sleepUntil([&] { return factor() == 1; });
    const Json won = fight();
    EXPECT_EQ(won["drop"]["1_star"], 1);
    EXPECT_EQ(saved().countOf("soul"), won["soul"].toInt());
    EXPECT_EQ(saved().countOf("5_item"), won["drop"]["5_item"].toInt());
    const Json lit = ask(Req::StarCallFace, light);
    EXPECT_EQ(lit["star"]["star_attr"][room]["hp_add"], 100);
    EXPECT_EQ(lit["api_return"]["star_progress"]["1_star"], Json({{"all", 4}, {"got", 1}}));
    EXPECT_EQ(saved().countOf("1_star"), 0);
    EXPECT_TRUE(refuses(Req::StarCallFace, light)) << "it shines already";
    for (const Json& closed : {Json("2_sroom"), Json("9_sroom")})
        EXPECT_TRUE(refuses(Req::StarDungeonEnd, {{"sroom_type", closed}, {"res", 1}}));
}

TEST_F(ServerStarSigns, AnAngryBossIsFoughtAgainUntilHeIsGone) {
    enrol("Fighter", account().room("4_5").coin(5000));
    const Json again{{"sroom_type", room}, {"res", 1}, {"fight_again", true}};
    meet([](const StarSignBoss& boss) { return !boss.angry; });
    EXPECT_FALSE(fight()["need_user_again"].toBool());
    EXPECT_TRUE(refuses(Req::StarDungeonEnd, again));

    meet([](const StarSignBoss& boss) { return boss.angry; });
    Json won = fight();
    for (const int64_t price : {10, 20, 40}) {
        EXPECT_EQ(won["need_coin"], price);
        const int64_t before = saved().countOf("coin");
        won = ask(Req::StarDungeonEnd, again)["api_return"];
        EXPECT_EQ(saved().countOf("coin"), before - price);
    }
    EXPECT_FALSE(won["need_user_again"].toBool());
    EXPECT_TRUE(refuses(Req::StarDungeonEnd, again));

    meet([](const StarSignBoss& boss) { return boss.angry; });
    fight();
    ask(Req::StarRefreshBoss, {{"sroom_type", room}});
    EXPECT_TRUE(refuses(Req::StarDungeonEnd, again));
}

TEST_F(ServerStarSigns, HeroesOfTheDayAddTheSoulsThatTheScreenPromises) {
    enrol("Hunter", account().room("4_5").coin(50'000));
    for (const int64_t times : {1, 2}) {
        sleepUntil([&] { return factor() == times; });
        ask(Req::StarStarInfo);
        const Json featured = featuredStars(saved(), world.content)["today_card_up"];
        const auto place = [&](const StarSignBoss& boss) {
            const std::vector<Json> all = featured.items();
            return std::ranges::find(all, Json(boss.cardId)) - all.begin();
        };
        const StarSignBoss boss = meet([&](const StarSignBoss& each) { return place(each) < 3; });
        const int64_t usual = world.content.own("stars")["ranks"][boss.rank]["souls"].toInt();
        const int64_t shares = 1 + boss.angry + StarSignRules::bonusOf(int(place(boss)));
        EXPECT_EQ(fight()["soul"], usual * shares * times);
    }
}

TEST_F(ServerStarSigns, FightsComeBackByTheHourAndAreSold) {
    enrol("Spender", account().room("4_5").coin(30));
    for (int i = 0; i < 15; ++i) fight();
    const Json challenge{{"sroom_type", room}, {"res", 1}};
    EXPECT_TRUE(refuses(Req::StarDungeonEnd, challenge));
    ask(Req::StarBuyStarCnt);
    EXPECT_TRUE(refuses(Req::StarBuyStarCnt)) << "at 20 diamonds each";
    EXPECT_EQ(saved().countOf("coin"), 10);
    fight();
    EXPECT_TRUE(refuses(Req::StarDungeonEnd, challenge));
    now += Calendar::hour;
    fight();
}

TEST_F(ServerStarSigns, PiecesAreBoughtAndBrokenForSouls) {
    enrol("Trader", account().room("4_5").stuff("soul", 100).stuff("6_star", 3));
    EXPECT_EQ(ask(Req::StarMakeStar, {{"star_id", "2_star"}})["award_show"][0]["2_star"], 1);
    EXPECT_EQ(saved().countOf("soul"), 0);
    for (const char* unsold : {"2_star", "6_star", "7_star", "1_card"})
        EXPECT_TRUE(refuses(Req::StarMakeStar, {{"star_id", unsold}})) << unsold;
    for (const int64_t count : {-1, 0, 4})
        EXPECT_TRUE(refuses(Req::StarMakeSoul, {{"star_id", "6_star"}, {"num", count}}));
    ask(Req::StarMakeSoul, {{"star_id", "6_star"}, {"num", 3}});
    EXPECT_EQ(saved().countOf("soul"), 360);
}
