/*
 * Plays the god palace through the server's own requests. A test enrols an account, fights guards
 * by a start and an end request, moves the clock `now`, and then looks at the answers or at the
 * saved account. Courts and days are what matter: a fight is priced by how many came before it
 * that day, and a box that is earned and left alone turns into a letter later. So the order of
 * fights, openings and midnights in each test is part of what it checks.
 */
#include "server/ServerLogic.h"

class ServerGodPalace : public ServerLogic {
protected:
    static Json fight(const std::string& court, int guard) {
        return {{"room_id", court}, {"step", guard}, {"multiply", 1}, {"card_deck", {{"pos_6", "leader"}}}};
    }
    // Fights the guards `from` to `to`, both included, in rising order. Each end request needs the
    // dungeon_id that its own start handed out, so the two can't be batched. The answer to the
    // last end comes back; those before it are dropped.
    Json beat(const std::string& court, int from, int to) {
        Json end;
        for (int guard = from; guard <= to; ++guard) {
            const Json start = ask(Req::GodPalceFightStart, fight(court, guard));
            end = ask(Req::GodPalceFightEnd, {{"dungeon_id", start["api_return"]["dungeon_id"]}, {"result", 1}});
        }
        return end;
    }
    size_t letters() { return ask(Req::MailGetMails)["mails"].size(); }
    // A minute past the start of the next calendar day, so that it is clearly the new day.
    void sleepUntilMidnight() { now = Calendar::startOf(Calendar::dayOf(now) + 1) + 60; }
};

TEST_F(ServerGodPalace, TakesASixthOfThePriceAfterTheFirstSixGuardsOfADay) {
    enrol("Ann", account().lv(60).stuff("StarStamina", 5).coin(10));
    EXPECT_TRUE(refuses(Req::GodPalceFightStart, fight("1_1", 2))) << "the first comes first";
    EXPECT_TRUE(refuses(Req::GodPalceFightStart, fight("3_1", 1))) << "her level is too low";
    EXPECT_TRUE(refuses(Req::GodPalceFightStart, fight("1_1", 1).with("multiply", 9)));
    EXPECT_EQ(beat("1_1", 1, 6)["god_weapon_dungeon_info"]["left"], 0);
    EXPECT_EQ(saved().countOf("StarStamina"), 5);
    EXPECT_EQ(ask(Req::DungeonInfo)["dungeon"]["card_deck"]["pos_6"], "leader") << "the next login brings her team";
    // The seventh fight of the day costs 3 StarStamina: 5 - 3 = 2, which is too little for the
    // eighth.
    beat("1_2", 1, 1);
    EXPECT_EQ(saved().countOf("StarStamina"), 2);
    EXPECT_TRUE(refuses(Req::GodPalceFightStart, fight("1_2", 2))) << "he takes 3";
    sleepUntilMidnight();
    // A new day makes the first fight free of stamina again, but this court also takes coin: 10 -
    // 5 = 5.
    beat("1_3", 1, 1);
    EXPECT_EQ(saved().countOf("coin"), 5) << "no guard is free of diamonds";
    EXPECT_TRUE(refuses(Req::GodPalceFightStart, fight("1_1", 1))) << "that court is passed";
}

TEST_F(ServerGodPalace, BringsByMailWhatWasEarnedAndNotOpened) {
    enrol("Ann", account().lv(60).stuff("StarStamina", 30));
    // Later counts are relative to this one, so letters that enrolling brings don't matter.
    const size_t atFirst = letters();
    beat("1_1", 1, 6);
    beat("1_2", 1, 6);
    EXPECT_EQ(letters(), atFirst + 1) << "the first box, once the second is earned";
    const Json opened = ask(Req::GodPalceOpenBox);
    EXPECT_GE(opened["award_show"][0]["8_item"].toInt(), 45);
    EXPECT_TRUE(opened["god_weapons"].exists()) << "it holds a god weapon for sure";
    EXPECT_EQ(opened["god_weapon_dungeon_info"]["has_pass"].size(), 2u);

    sleepUntilMidnight();
    beat("2_1", 1, 6);
    // Days later the unopened box of 2_1 has gone out as a letter, the second one, so opening it
    // by hand yields nothing.
    now += 3 * Calendar::day;
    EXPECT_FALSE(ask(Req::GodPalceOpenBox)["award_show"].exists()) << "she has tapped it too late";
    EXPECT_EQ(letters(), atFirst + 2);
    // A court can be cleared at once after its guards have been beaten singly: 2_1 was, 2_2 was
    // not.
    EXPECT_TRUE(refuses(Req::GodPalceDungeonClear, {{"room_id", "2_2"}}));
    const int64_t stamina = saved().countOf("StarStamina");
    EXPECT_TRUE(ask(Req::GodPalceDungeonClear, {{"room_id", "2_1"}})["award_show"].exists());
    EXPECT_EQ(saved().countOf("StarStamina"), stamina - 12);
}

TEST_F(ServerGodPalace, AMailedBoxIsAsRichAsTheDayThatEarnedItAndItsCourtCounts) {
    enrol("Ann", account().lv(60));
    const auto doubled = [this](const Json& modes) {
        world.content.replaceOwn("events", world.content.own("events").with("all_doule_award", modes));
    };
    // The doubling holds while the court is won and ends before midnight sends the box. The letter
    // can be rich only if the factor was fixed on the day of the win.
    doubled({{"god_weapon", {{"factor", 2}, {"tip_icon", 1}}}});
    beat("1_1", 1, 6);
    doubled(Json::object());
    sleepUntilMidnight();
    const int64_t iron = saved().countOf("8_item");
    // Collects the palace's letters alone, so that an award in other mail can't change the count
    // of 8_item.
    for (const Json& letter : ask(Req::MailGetMails)["mails"].items())
        if (letter["mail_from"] == "The god palace") ask(Req::MailGetAward, {{"mail_id", letter["mail_id"]}});
    EXPECT_EQ(saved().countOf("8_item"), iron + 60);
    EXPECT_EQ(saved().deeds.total.at("palace_court"), 1);
    EXPECT_EQ(saved().deeds.total.at("palace_win"), 6);
}

TEST_F(ServerGodPalace, ShowsTheBestWeaponOfEachLeaderAndAFewPeople) {
    enrol("Ann", account().lv(60));
    const Json hall = ask(Req::GodPalceInfo);
    ASSERT_EQ(hall["best_god_weapon"].size(), 2u);
    EXPECT_EQ(hall["best_god_weapon"][0]["leader"], "1_leader");
    EXPECT_EQ(hall["best_god_weapon"][1]["leader"], "2_leader");
    EXPECT_EQ(hall["player"][0]["username"], "Ann");
    EXPECT_EQ(hall["player"].size(), 12u);
}

TEST_F(ServerGodPalace, IsRedForAFightThatIsFree) {
    enrol("Ann", account().lv(42));
    const auto isRed = [this] { return ask(Req::GodPalceInfo)["property"]["red_point"]["gweps"].toBool(); };
    // Each round is one day. Opening the box leaves no prize waiting, so the next morning's red
    // point can come only from a fight that costs nothing.
    for (const char* court : {"1_1", "1_2"}) {
        EXPECT_TRUE(isRed());
        beat(court, 1, 6);
        ask(Req::GodPalceOpenBox);
        sleepUntilMidnight();
    }
    EXPECT_FALSE(isRed()) << "the third court takes diamonds";
}
