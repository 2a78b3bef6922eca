/*
 * Fights through the server's arenas: ladders, offered opponents, cooldowns, paid starts, evening
 * awards and the checks on teams. A fight takes two requests, a start that returns a fight_uuid
 * and an end that hands it back with the result, and ranks change at the end. The helpers of
 * ServerArenas cover the single arena, while the tests of warlords and chaos send their requests
 * directly. They all act for `sender`, which enrol() sets to the newest player, so a test with
 * several players switches it by hand.
 */
#include "server/ServerLogic.h"
#include "server/families/battles/Arenas.h"

using namespace testing;

namespace {

// Numbers the places from pos_1 in the order given. An empty name still takes up a place: {"",
// "20_card", "leader"} puts the leader on pos_3. Laid over a full team with with(), empty names
// blank its first places, which is how the bans are written.
Json teamOf(const std::vector<std::string>& units) {
    std::vector<Json::Member> places;
    for (const std::string& unit : units) places.push_back({"pos_" + std::to_string(places.size() + 1), unit});
    return Json::object(places);
}

const Json smallTeam = teamOf({"leader", "21_card"});

class ServerArenas : public ServerLogic {
protected:
    // "opponents" is a pair of lists: the first begins with the top of the ladder, the second
    // holds those he may challenge.
    Json offer() { return ask(Req::PvpGetPvpInfo)["api_return"]["opponents"][1]; }
    // Opponents are counted from 1, so start(1) challenges offer()[0]. Calling this during the
    // cooldown is refused.
    Json start(int index) {
        return ask(Req::PvpStartFight, {{"opp_index", index}, {"attack_deck", smallTeam}})["api_return"];
    }
    // Lets the cooldown pass before it starts, so fights can follow one another. It returns the
    // whole reply, whereas start() returns its "api_return" part.
    Json fight(int index, bool wins) {
        now += rules["cooldown"].toInt();
        return ask(Req::PvpEndFight, {{"fight_uuid", start(index)["fight_uuid"]}, {"res", int(wins)}});
    }
    // In the single arena; those below move down.
    void rankAt(int rank) {
        // Asking first makes sure that the ladder exists and that he stands on it.
        ask(Req::PvpGetPvpInfo);
        Area area = world.accounts.area("1");
        std::vector<std::string>& uids = area.state<ArenaLadders>().of["pvp"].uids;
        // He is taken out before he is put in, or he would stand on the ladder twice. Ranks count
        // from 1 and the list from 0, hence the - 1.
        std::erase(uids, sender);
        uids.insert(uids.begin() + rank - 1, sender);
        world.accounts.keep(area);
        Account player = saved();
        // Forgets the opponents and fights of his former rank; the request below then makes an
        // offer that suits the new one.
        player.state<ArenaStandings>() = {};
        world.accounts.keep(player);
        ask(Req::PvpGetPvpInfo);
    }

    const Json rules = world.content.own("arenas")["pvp"];
};

}  // namespace

TEST_F(ServerArenas, EachLadderBeginsByPowerAndANewcomerAtItsFoot) {
    enrol("Ann", account().full());
    for (const auto& [arena, lowestLv] : {std::pair{Arena::single, 12}, {Arena::warlords, 45}, {Arena::fuzion, 60}}) {
        const ArenaTraits& traits = ArenaTraits::of(arena);
        SCOPED_TRACE(traits.word);
        const Json info = ask(traits.info);
        std::vector<Json> rows = ask(traits.top50)["api_return"].items();
        ASSERT_GT(rows.size(), 10u);
        // The champion must look the same in the offer and in the list of the best.
        EXPECT_EQ(info["api_return"]["opponents"][0][0], rows[0]);
        // The newcomer is last, so his rank equals the number of rows.
        EXPECT_EQ(info[traits.word]["user_rank"], rows.size());
        EXPECT_EQ(rows.back()["total_strength"], info[traits.word][traits.ownPower]);
        // He stands at the foot whatever his power is, so he is left out of the check that power
        // falls from row to row.
        rows.pop_back();
        for (size_t i = 1; i < rows.size(); ++i) {
            EXPECT_EQ(rows[i][traits.rank], i + 1);
            EXPECT_LE(rows[i]["total_strength"].toInt(), rows[i - 1]["total_strength"].toInt());
            EXPECT_GE(rows[i]["lv"].toInt(), lowestLv);
        }
        for (const std::string& stuffId : traits.rankAward) EXPECT_GT(info[traits.word]["award"][stuffId].toInt(), 0);

        // The card that opens on an opponent must agree with the offer on rank and power, though
        // the fields have different names in each arena.
        const Json other = info["api_return"]["opponents"][1][2];
        const Json card = ask(Req::MainUserDeckMessage, {{"deck_type", traits.word}, {"other_uid", other["uid"]}});
        EXPECT_EQ(card["api_return"][traits.rank], other[traits.rank]);
        EXPECT_EQ(card["api_return"][traits.cardPower], other[traits.offerPower]);
        EXPECT_FALSE(card["api_return"][traits.cardDeck].empty());
    }
}

TEST_F(ServerArenas, AWinTakesTheLosersRankAndIsPaidOnce) {
    enrol("Ann", account().room("3_1").gold(0).coin(0));
    rankAt(12);
    // A defeat costs no rank and brings no gold.
    const Json lost = fight(1, false);
    EXPECT_EQ(lost["pvp"]["user_rank"], 12);
    EXPECT_EQ(saved().countOf("gold"), 0);

    rankAt(3);
    const Json champion = offer()[0], started = start(1);
    EXPECT_EQ(started["name"], champion["name"]);
    // The power that was advertised must be the sum of the units that he really meets.
    int64_t power = 0;
    for (const Json& unit : started["pvp_fight_info"].items()) power += unit["fightPower"].toInt();
    EXPECT_EQ(power, champion["total_strength"].toInt());

    const Json end{{"fight_uuid", started["fight_uuid"]}, {"res", 1}}, won = ask(Req::PvpEndFight, end)["api_return"];
    EXPECT_TRUE(refuses(Req::PvpEndFight, end));
    // From rank 3 to rank 1 is a climb of 2, and it is also his best rank so far.
    EXPECT_EQ(won["rank"],
              (Json{{"new_rank", 1}, {"up_rank", 2}, {"is_max_rank", true}, {"max_rank", 1}, {"max_up_rank", 2}}));
    EXPECT_EQ(won["award"], (Json{{"gold", 2600}, {"coin", 230}}));
    // The gold is paid at once, but the coins shown in the same award come by mail.
    EXPECT_EQ(saved().countOf("gold"), 2600);
    EXPECT_EQ(ask(Req::MailGetMails)["mails"][0]["award"], Json::array({Json{{"coin", 230}}}));
    EXPECT_EQ(won["show_attack_deck"][0]["cid_"], "21_card");
    // The offer of the new champion holds those below him, and the second is the one he beat.
    // Apart from the rank he is unchanged.
    EXPECT_EQ(won["opponents"][1][1].with("pvp_rank", 1), champion) << "he is third now";
    // Counts the lost fight too, although rankAt() cleared his standings in between.
    EXPECT_THAT(saved().deeds.total, IsSupersetOf({Pair("arena_fight", 2), Pair("arena_win", 1)}));
    EXPECT_THAT(ask(Req::MainNoticeWorld)["notice"].dump(), HasSubstr("Ann"));

    const Json again = fight(1, true)["api_return"];
    EXPECT_EQ(again["rank"]["new_rank"], 1) << "a win over a lower rank";
    // He was first already, and a win that leads no higher brings no coins.
    EXPECT_EQ(again["award"]["coin"], 0);
}

TEST_F(ServerArenas, ChallengesAreCountedAndWaitForTheCooldown) {
    enrol("Ann", account().room("3_1").coin(45));
    const Json challenge{{"opp_index", 1}, {"attack_deck", smallTeam}};
    start(1);
    EXPECT_TRUE(refuses(Req::PvpStartFight, challenge));
    EXPECT_TRUE(refuses(Req::PvpRefreshOpponent));
    // The second request finds no cooldown and is free: 45 - 20 = 25.
    ask(Req::PvpResetPvpCd);
    ask(Req::PvpResetPvpCd);
    EXPECT_EQ(saved().countOf("coin"), 25) << "only the running one is paid for";
    start(1);

    // start() was called twice above, so these are the third to fifth fights of the day.
    for (int i = 3; i <= 5; ++i) EXPECT_EQ(fight(1, false)["pvp"]["fight_cnt"], i);
    // An hour ends the cooldown, so the refusal that follows comes from the five fights being used
    // up.
    now += Calendar::hour;
    EXPECT_TRUE(refuses(Req::PvpStartFight, challenge));
    // Buys a single fight for 20 more coins, and the refusal after it shows that there was no
    // second.
    ask(Req::BuyBuyPvp);
    EXPECT_EQ(saved().countOf("coin"), 5);
    start(1);
    now += Calendar::hour;
    EXPECT_TRUE(refuses(Req::PvpStartFight, challenge));
    now += Calendar::day;
    EXPECT_EQ(fight(1, false)["pvp"]["fight_cnt"], 1);
}

TEST_F(ServerArenas, TwoRealPlayersMeet) {
    const std::string ann = enrol("Ann", account().room("3_1"));
    rankAt(1);
    // Leaves the first place empty, to see that gaps survive and units are not moved up.
    ask(Req::PvpSetDefendDeck, {{"defend_deck", teamOf({"", "20_card", "leader"})}});
    ask(Req::MainUseTitle, {{"title_id", "1_title"}});

    enrol("Bo", account().room("3_1"));
    rankAt(3);
    const Json team = start(1)["pvp_fight_info"];
    EXPECT_EQ(team["pos_2"]["cid"], "20_card");
    // The leader goes into the fight under his player's name.
    EXPECT_EQ(team["pos_3"]["name"], "Ann");
    EXPECT_FALSE(team["pos_1"].exists());
    ask(Req::FriendAddFriend, {{"fid", ann}});
    // A friendly fight must bring up the same defence as the arena does.
    const Json friendly = ask(Req::FriendFightStart, {{"other_uid", ann}, {"card_deck", smallTeam}});
    EXPECT_EQ(friendly["api_return"]["pvp_fight_info"], team);
    fight(1, true);
    EXPECT_EQ(ask(Req::PvpRecord)["api_return"]["user_message"][0]["name"], "Ann");

    sender = ann;
    const Json info = ask(Req::PvpGetPvpInfo);
    EXPECT_EQ(info["pvp"]["user_rank"], 3);
    EXPECT_EQ(info["property"]["red_point"]["pvp"], true);
    // The title in use belonged to the first rank. It goes with the rank, and he is left wearing
    // none.
    EXPECT_EQ(info["property"]["use_title"], "");
    EXPECT_THAT(saved().titles, ElementsAre("2_title", "3_title"));
    const Json records = ask(Req::PvpRecord);
    EXPECT_EQ(records["api_return"]["user_message"][0]["name"], "Bo");
    // The uid is blanked so that the rest can be compared whole. Seen from the loser's side the
    // climb of 2 is -2.
    EXPECT_EQ(records["api_return"]["record"][0].with("uid", {}),
              (Json{{"res", 0}, {"up_rank", -2}, {"fight_time", now}}));
    // Reading the record is what puts the mark out.
    EXPECT_EQ(records["property"]["red_point"]["pvp"], false);
}

TEST_F(ServerArenas, WhoIsBeatenWhileHeChoosesStillMeetsWhomHeSaw) {
    const std::string ann = enrol("Ann", account().room("3_1"));
    rankAt(1);
    // Ann's offer is made while she is first. Bo's win then changes the ladder, but not what she
    // has in front of her.
    const Json seen = offer()[0];
    enrol("Bo", account().room("3_1"));
    rankAt(3);
    fight(1, true);

    sender = ann;
    EXPECT_EQ(start(1)["name"], seen["name"]);
    // Read after her start, the offer follows the new ranks.
    EXPECT_EQ(offer()[0]["name"], "Bo");
}

TEST_F(ServerArenas, EachEveningPaysTheRankThatWasHeldThen) {
    const std::string ann = enrol("Ann", account().room("3_1"));
    rankAt(1);
    enrol("Bo", account().room("3_1"));
    rankAt(3);
    // Two evenings pass with Ann at rank 1, worth 800 each. After Bo's win one more passes at rank
    // 3, worth 700.
    now += 2 * Calendar::day;
    fight(1, true);
    now += Calendar::day;

    sender = ann;
    EXPECT_EQ(ask(Req::MailGetAllAward)["award_show"][0]["pvpToken"], 800 + 800 + 700);
    EXPECT_EQ(saved().countOf("pvpToken"), 2300);
    now += 30 * Calendar::day;
    // Of thirty evenings seven are paid, so it is 7 * 700 and not 30 * 700.
    EXPECT_EQ(ask(Req::MailGetAllAward)["award_show"][0]["pvpToken"], 7 * 700);
}

TEST_F(ServerArenas, TheFirstBanPaysForOneStartWithFourBansOnEachSide) {
    enrol("Ann", account().full());
    const Json info = ask(Req::WarlordsGetWarInfo), uid = info["api_return"]["opponents"][1][1]["uid"];
    // Opening an opponent's card comes before paying, since the payment goes to the one looked at
    // last.
    const Json card = ask(Req::MainUserDeckMessage, {{"deck_type", "war"}, {"other_uid", uid}})["api_return"];
    Json mine = info["war"]["defend_pos_deck"], theirs;
    // Builds their team as a list of hero ids, the form in which a choice is sent.
    for (const auto& [place, hero] : card["war_fight_info"].members()) theirs = theirs.with(place, hero["cid"]);
    ASSERT_EQ(theirs.size(), 9u);
    const Json three = teamOf({"", "", ""}), four = teamOf({"", "", "", ""});
    // Four blanks laid over nine places leave five to fight on each side. The opponent is the
    // second, the same whose uid was taken above.
    Json fit{{"opp_index", 2}, {"oppo_choice_deck", theirs.with(four)}, {"me_choice_deck", mine.with(four)}};
    // All is right with it except that nothing has been paid yet.
    EXPECT_TRUE(refuses(Req::WarlordsStartFight, fit));

    const Json paid = ask(Req::WarlordsMinusWarTimes);
    // The fight is counted when it is paid for; the start further down leaves the count at 1.
    EXPECT_EQ(paid["war"]["fight_cnt"], 1);
    fit = fit.with("time_id", paid["api_return"]["time_id"]);
    // Each fault changes one field of a request that would pass: a wrong time_id, another
    // opponent, three bans instead of four, five instead of four, and a hero in a place that isn't
    // his.
    for (const Json& fault : {Json{{"time_id", 99}}, Json{{"opp_index", 1}}, Json{{"me_choice_deck", mine.with(three)}},
                              Json{{"oppo_choice_deck", theirs.with(four).with("pos_5", "")}},
                              Json{{"me_choice_deck", mine.with(four).with("pos_5", mine["pos_1"])}}})
        EXPECT_TRUE(refuses(Req::WarlordsStartFight, fit.with(fault))) << fault;

    const Json started = ask(Req::WarlordsStartFight, fit);
    EXPECT_EQ(started["war"]["fight_cnt"], 1);
    EXPECT_FALSE(started["api_return"]["war_fight_info"]["pos_4"].exists());
    EXPECT_EQ(started["api_return"]["war_fight_info"]["pos_5"], card["war_fight_info"]["pos_5"]);
    // Still four bans, but not the same four. Once the fight has begun the choice is fixed.
    EXPECT_TRUE(refuses(Req::WarlordsStartFight,
                        fit.with("me_choice_deck", mine.with(four).with("pos_4", mine["pos_4"]).with("pos_5", ""))));
    // The very same request may be repeated and gets the very same answer, so a client that missed
    // it can go on.
    EXPECT_EQ(ask(Req::WarlordsStartFight, fit)["api_return"], started["api_return"]) << "the first reply was lost";
    const Json won = ask(Req::WarlordsEndFight, {{"fight_uuid", started["api_return"]["fight_uuid"]}, {"res", 1}});
    EXPECT_EQ(won["api_return"]["show_attack_deck"].size(), 5u);
    EXPECT_EQ(won["api_return"]["award"]["featsToken"], 40);
    // The end of the fight uses up the payment.
    EXPECT_TRUE(refuses(Req::WarlordsStartFight, fit));
}

TEST_F(ServerArenas, APaidFightThatNeverBeganWaitsForThePlayerButNoOtherDoes) {
    enrol("Ann", account().full());
    const Json offer = ask(Req::WarlordsGetWarInfo)["api_return"]["opponents"][1];
    // Choosing whom to pay for is done by looking at him; the payment itself names nobody.
    const auto look = [&](int place) {
        ask(Req::MainUserDeckMessage, {{"deck_type", "war"}, {"other_uid", offer[size_t(place)]["uid"]}});
    };
    look(0);
    const Json paid = ask(Req::WarlordsMinusWarTimes);

    const Json later = ask(Req::WarlordsGetWarInfo);
    EXPECT_EQ(later["war"]["unfought"], offer[0]["uid"]);
    EXPECT_EQ(later["api_return"]["opponents"][1], offer);
    look(1);
    EXPECT_TRUE(refuses(Req::WarlordsMinusWarTimes)) << "the team rests, and this is another fight";
    // Back at the first opponent, paying again returns the same fight and adds nothing to the
    // count, even during the cooldown.
    look(0);
    const Json resumed = ask(Req::WarlordsMinusWarTimes);
    EXPECT_EQ(resumed["api_return"], paid["api_return"]);
    EXPECT_EQ(resumed["war"]["fight_cnt"], 1);

    // With the cooldown over, a payment for the other one goes through and takes the place of the
    // first.
    now += Calendar::hour;
    look(1);
    EXPECT_EQ(ask(Req::WarlordsMinusWarTimes)["war"]["fight_cnt"], 2);
    EXPECT_EQ(ask(Req::WarlordsGetWarInfo)["war"]["unfought"], offer[1]["uid"]) << "the first is given up";
}

TEST_F(ServerArenas, OtherOpponentsComeBesideTheOneWhoseFightIsPaidFor) {
    enrol("Ann", account().full());
    const Json paid = ask(Req::WarlordsGetWarInfo)["api_return"]["opponents"][1][0]["uid"];
    ask(Req::MainUserDeckMessage, {{"deck_type", "war"}, {"other_uid", paid}});
    ask(Req::WarlordsMinusWarTimes);
    now += Calendar::hour;
    // Several rounds, as a single change of opponents might happen to pass.
    for (int times = 0; times < 5; ++times) {
        const Json changed = ask(Req::WarlordsRefreshOpponent);
        EXPECT_EQ(changed["war"]["unfought"], paid);
        std::vector<int64_t> ranks;
        std::set<std::string> uids;
        for (const Json& opponent : changed["api_return"]["opponents"][1].items()) {
            ranks.push_back(opponent["war_rank"].toInt());
            uids.insert(opponent["uid"].toText());
        }
        // The one who is kept must be put in by rank and not simply added at an end.
        EXPECT_TRUE(std::ranges::is_sorted(ranks));
        // Three different uids also show that he isn't offered twice.
        EXPECT_THAT(uids, AllOf(SizeIs(3), Contains(paid.toText())));
    }
    // The last card opened is still his, so this resumes the paid fight and the count stays at 1.
    EXPECT_EQ(ask(Req::WarlordsMinusWarTimes)["war"]["fight_cnt"], 1);
}

TEST_F(ServerArenas, RefusesWhatNoPlayerCouldHaveChosen) {
    // Each of the three has a different progress: one before the arena opens, one just past that
    // point, and one with everything.
    const std::string early = enrol("Ann", account().room("2_10"));
    const std::string young = enrol("Bo", account().room("3_1").given("1_card").given("2_card"));
    const std::string veteran = enrol("Cy", account().full());
    const Json one = teamOf({"1_card"}), two = teamOf({"2_card"}), three = teamOf({"3_card"});
    // A single team and a set of numbered teams both go into "defend_deck", so one helper serves
    // all arenas.
    const auto defence = [](const Json& deck) { return Json{{"defend_deck", deck}}; };
    const struct {
        const char* fault;
        std::string sender;
        Request request;
        Json fields;
    } cases[] = {
        {"still closed", early, Req::PvpGetPvpInfo},
        {"level too low", young, Req::WarlordsGetWarInfo},
        {"a locked place", young, Req::PvpSetDefendDeck,
         defence(teamOf({"leader", "1_card", "2_card", "20_card", "21_card"}))},
        {"not his hero", young, Req::PvpSetDefendDeck, defence(teamOf({"leader", "9_card"}))},
        {"no leader", young, Req::PvpSetDefendDeck, defence(one)},
        {"no such opponent", young, Req::PvpStartFight, {{"opp_index", 4}, {"attack_deck", smallTeam}}},
        {"never started", young, Req::PvpEndFight, {{"fight_uuid", 0}, {"res", 1}}},
        {"no such arena", young, Req::MainUserDeckMessage, {{"deck_type", "joust"}, {"other_uid", young}}},
        {"not on the ladder", young, Req::MainUserDeckMessage, {{"deck_type", "pvp"}, {"other_uid", early}}},
        {"too few", veteran, Req::WarlordsSetDefendDeck, defence(teamOf({"1_card", "2_card", "3_card", "4_card"}))},
        {"a leader", veteran, Req::ChaosSetDefendDeck, defence({{"1", smallTeam}, {"2", two}, {"3", three}})},
        {"in two teams", veteran, Req::ChaosSetDefendDeck, defence({{"1", one}, {"2", two}, {"3", one}})},
        {"an empty team", veteran, Req::ChaosSetDefendDeck, defence({{"1", one}, {"2", two}})},
    };
    for (const auto& each : cases) {
        sender = each.sender;
        EXPECT_TRUE(refuses(each.request, each.fields)) << each.fault;
    }
    // The same kind of request without a fault is taken, so the refusals above were not caused by
    // its shape.
    const Json kept = ask(Req::ChaosSetDefendDeck, defence({{"1", one}, {"2", two}, {"3", three}}))["chaos"];
    EXPECT_EQ(kept["defend_deck"]["3"][0]["cid_"], "3_card");
}

TEST_F(ServerArenas, ALadderOutlivesThoseWhoAreGone) {
    enrol("Ann", account().room("3_1"));
    const int64_t before = fight(1, false)["pvp"]["user_rank"].toInt();
    world.content.replaceOwn("people", world.content.own("people").with("count", 2));
    // The inhabitants made from the old count must go as well, or the ladder would still be filled
    // with them.
    world.inhabitants = {};
    EXPECT_LT(ask(Req::PvpGetPvpInfo)["pvp"]["user_rank"].toInt(), before);
    EXPECT_EQ(offer().size(), 2u);
    // His one fight was against somebody who no longer exists, and so it drops out of the record.
    EXPECT_TRUE(ask(Req::PvpRecord)["api_return"]["record"].empty());
}

TEST_F(ServerArenas, PayAWeekOfEveningsToWhoIsAwayThoughOthersThinkOfHim) {
    const std::string ann = enrol("Ann", account().room("4_1")),
                      bob = enrol("Bob", account().room("4_1").gold(1'000'000));
    sender = ann;
    ask(Req::KREQLOGIN);
    ask(Req::PvpGetPvpInfo);
    constexpr int daysOpen = 9;  // her game, which then logs in but once
    // One request on each of nine days, with no second login, as from a game that is left open.
    for (int day = 0; day < daysOpen; ++day, now += Calendar::day) ask(Req::NewDayInfo);
    // Makes the server forget when it last heard from her, so it has to rely on what is saved.
    world.lastCalls.clear();  // the server starts anew
    sender = bob;
    for (int day = 0; day < 20; ++day, now += Calendar::day)
        ask(Req::GiftGiveGift, {{"gift_id", 1}, {"other_uid", ann}});
    sender = ann;
    int64_t paid = 0;
    for (const Json& mail : ask(Req::MailGetMails)["mails"].items())
        paid += mail["title"] == "The arenas' daily awards";
    // Nine daily requests have eight evenings between them, and seven more are paid for her
    // absence: 9 - 1 + 7 = 15.
    EXPECT_EQ(paid, daysOpen - 1 + 7);
}
