#include "server/ServerLogic.h"
#include "server/families/heroes/Army.h"
#include "server/people/People.h"

namespace {

std::string worshipped(const Json& reply) {
    return reply["worship_info"]["top_uids"]["1"].members().at(0).key;
}

}  // namespace

TEST_F(ServerLogic, TheStrongestOfTheAreaIsWorshippedUntilAPlayerIsStronger) {
    enrol("weak", account());
    const std::string lord = worshipped(ask(Req::WorshipWorshipInfo));
    const auto powerOf = [&](const std::string& uid) {
        return world.inhabitants.strengthOf("1", uid, world.content)->ofBestTeam();
    };
    for (const Resident& one : world.inhabitants.of("1", world.content)) EXPECT_LE(powerOf(one.uid), powerOf(lord));
    EXPECT_TRUE(refuses(Req::WorshipSetWeekAward, {{"box_level", "gold"}, {"week_day", 7}}));
    const auto week = [&] { return ask(Req::WorshipWorshipInfo)["worship_info"]["week_message"]; };
    const auto boxOfToday = [&] { return week()[week()["today_week_num"].toText()]["box_level"].toText(); };
    while (boxOfToday() == "copper" || week()["today_week_num"].toInt() == 7) now += Calendar::day;
    const std::string today = boxOfToday();

    const std::string strong = enrol("strong", account().full().with([](Account& player) {
        for (auto& [cid, hero] : player.state<Army>().heroes) hero.potential.attack_know = 1'000'000;
    }));
    EXPECT_EQ(worshipped(ask(Req::WorshipWorshipInfo)), strong);
    EXPECT_EQ(boxOfToday(), today) << "what the lord before him has chosen";
    EXPECT_TRUE(refuses(Req::WorshipKneelOther));
    ask(Req::WorshipSetWeekAward, {{"box_level", "gold"}, {"week_day", 7}});
    EXPECT_TRUE(refuses(Req::WorshipSetWeekAward, {{"box_level", "gold"}, {"week_day", 7}}));

    // Sunday's worshippers are paid by the box of that day.
    const std::string other = enrol("other", account().gold(0));
    while (Calendar::dateOf(now).wday != 1) now += Calendar::day;
    const Json gold = world.content.own("worship")["gold"]["other_get"];
    EXPECT_EQ(ask(Req::WorshipKneelOther)["award_show"][0], gold);
    EXPECT_TRUE(refuses(Req::WorshipKneelOther));
}
