/*
 * Plays a course of battles against fifteen generals drawn from the player's area, sending
 * requests to the server's logic and moving its clock by hand. A barrier goes through three
 * requests in a fixed order: start, end and the opening of its box, which pass repeats. The
 * helpers take the barrier from the last reply and the battle's id from the saved account, so each
 * depends on the step before it. The tests follow what is carried from one battle to the next and
 * what a new morning resets.
 */
#include "server/ServerLogic.h"
#include "server/families/battles/Battles.h"
#include "server/families/battles/GeneralsPass.h"
#include "server/families/heroes/Army.h"

using namespace testing;

namespace {

constexpr int64_t hour = Calendar::hour;

// Fills the nine places from the front and sends the rest as empty text: two heroes take pos_1 and
// pos_2, and pos_3 to pos_9 are empty.
Json team(std::initializer_list<const char*> heroes) {
    Json deck = Json::object();
    for (int slot = 1; slot <= 9; ++slot)
        deck = deck.with("pos_" + std::to_string(slot), size_t(slot) <= heroes.size() ? heroes.begin()[slot - 1] : "");
    return deck;
}

}  // namespace

// In an area with just enough lords for the pass. It is eight in the morning, and Ann has entered it.
class ServerGenerals : public ServerLogic {
protected:
    ServerGenerals() {
        // Fourteen made-up people and Bo are the fifteen that a course needs, so Bo is sure to be
        // drawn.
        world.content.replaceOwn("people", world.content.own("people").with("count", 14));
        bo = enrol("Bo", lord());
        // Ann is enrolled last, so the requests that follow are sent as hers.
        ann = enrol("Ann", lord());
        tell(Req::DungeonKillGeneralInfo);
    }

    static TestAccount lord() { return account().full().lv(60).coin(1000).vip(5); }
    const PassCourse& mine() { return saved().state<PassCourse>(); }
    int64_t has(std::string_view stuff) { return saved().countOf(stuff); }

    // Keeps the whole reply in last and the state of the course in course. Requests sent through
    // ask or refuses leave both as they were.
    Json tell(Request request, const Json& fields = {}) {
        last = ask(request, fields);
        return course = last["kill_general"];
    }
    // Names the barrier of the last told course, which must therefore be up to date.
    Json withTeam(std::initializer_list<const char*> heroes) {
        return {{"barrier_id", course["barrier"]}, {"card_deck", team(heroes)}};
    }
    void start() { tell(Req::DungeonKillGeneralStart, withTeam({"13_card", "2_card"})); }
    // Needs a battle that was started. The decks give the health left, from 1 for unhurt to 0 for
    // fallen, and crystals are told after a victory alone.
    void end(bool won, const Json& own, const Json& theirs = {}) {
        tell(Req::DungeonKillGeneralEnd, {{"dungeon_id", saved().state<RunningBattle>().id},
                                          {"res", int(won)},
                                          {"my_deck", own},
                                          {"enemy_deck", theirs},
                                          {"energy_data", won ? Json::array({1, 3}) : Json()}});
    }
    void win() {
        start();
        end(true, unhurt);
    }
    // The box of the barrier beaten last, the one that has to be opened before the next battle.
    void openBox() { tell(Req::DungeonOpenKillGeneralBox, {{"box_id", mine().beaten}}); }
    void pass(int barriers) {
        for (int i = 0; i < barriers; ++i) {
            win();
            openBox();
        }
    }
    // Asks for the mail first and then drops the letters of other senders, so that their number is
    // that of the pass.
    std::vector<Json> letters() {
        std::vector<Json> all = ask(Req::MailGetMails)["mails"].items();
        std::erase_if(all, [](const Json& letter) { return letter["mail_from"] != "Keeper of the Pass"; });
        return all;
    }

    // Must name the same heroes as start sends, because a hero who is left out of the report
    // counts as fallen.
    const Json unhurt{{"13_card", 1}, {"2_card", 1}};
    std::string ann, bo;
    Json course, last;
};

TEST_F(ServerGenerals, TakeThePlaceOfACampaignBattleThatWasLeft) {
    const int64_t stamina = has("stamina");
    ask(Req::DungeonStart, {{"room_id", "2_1"}, {"card_deck", team({"13_card"})}});
    // The campaign battle was not ended, yet this start isn't refused. Both starts together cost
    // one stamina.
    start();
    EXPECT_EQ(has("stamina"), stamina - 1);
}

TEST_F(ServerGenerals, KeepTheirWoundsAndSoDoesThePlayer) {
    const std::string general = course["enemy_info"]["pvp_defend_deck"][1]["cid_"].toText();
    start();
    // 2_card isn't mentioned, so it is recorded with 0 and can't be sent again, while 13_card goes
    // on with a quarter of its health.
    end(false, {{"13_card", 0.25}}, {{general, 0.5}});
    EXPECT_EQ(course["barrier"], 1);
    EXPECT_EQ(course["battle_card"], (Json{{"13_card", 0.25}, {"2_card", 0}}));
    EXPECT_EQ(course["enemy_card"][general], 0.5);
    EXPECT_EQ(course["enemy_card"][course["enemy_info"]["leader_id"].toText()], 0) << "who isn't told has fallen";
    EXPECT_TRUE(refuses(Req::DungeonKillGeneralStart, withTeam({"2_card"})));
    EXPECT_TRUE(refuses(Req::DungeonKillGeneralStart, withTeam({"leader", "13_card"})));

    tell(Req::DungeonKillGeneralStart, withTeam({"13_card"}));
    EXPECT_EQ(last["api_return"]["enemy_deck"][general], 0.5);
    // With the victory the general's wounds are cleared for the next one, but the player's stay.
    end(true, {{"13_card", 0.1}});
    EXPECT_EQ(course["barrier"], 2);
    EXPECT_EQ(course["enemy_card"], Json::object());
    EXPECT_TRUE(refuses(Req::DungeonKillGeneralStart, withTeam({"13_card"}))) << "the box comes first";
    openBox();
    // Box 1 has just been opened and barrier 2 isn't beaten yet, so neither box can be had.
    EXPECT_TRUE(refuses(Req::DungeonOpenKillGeneralBox, {{"box_id", 1}}));
    EXPECT_TRUE(refuses(Req::DungeonOpenKillGeneralBox, {{"box_id", 2}}));
    tell(Req::DungeonKillGeneralStart, withTeam({"13_card"}));
    EXPECT_EQ(last["api_return"]["energy_data"], Json::array({1, 3}));
    EXPECT_EQ(last["api_return"]["my_deck"]["13_card"], 0.1);

    // All have fallen on both sides, and no crystals are told.
    tell(Req::DungeonKillGeneralEnd, {{"dungeon_id", saved().state<RunningBattle>().id}, {"res", 1}});
    openBox();
    // The last report named no heroes, so 13_card has fallen and another must fight. The crystals
    // of the earlier victory remain.
    tell(Req::DungeonKillGeneralStart, withTeam({"1_card"}));
    EXPECT_EQ(last["api_return"]["energy_data"], Json::array({1, 3}));
}

TEST_F(ServerGenerals, AreFifteenOfTheAreaFromWeakToStrongAndStayAsTheyWereDrawn) {
    std::map<std::string, Json> teams;
    int64_t power = 0;
    for (const auto& [barrier, general] : mine().generals) {
        // Keyed by uid, so fifteen entries also prove that nobody was drawn twice.
        teams[general.uid] = general.team;
        EXPECT_GE(general.info["total_strength"].toInt(), power);
        // Whole numbers: after a general of 1000 the next may have 900 but not 899.
        power = general.info["total_strength"].toInt() * 9 / 10;  // a team isn't quite its strongest heroes
    }
    ASSERT_THAT(teams, SizeIs(15));
    ASSERT_TRUE(teams.contains(bo));

    // Bo loses his heroes after the draw, yet the battle must show the team that he had at that
    // time.
    Account changed = world.accounts.byUid().at(bo);
    changed.state<Army>().heroes.clear();
    world.accounts.keep(changed);
    while (course["enemy_info"]["uid"] != bo) pass(1);
    start();
    EXPECT_EQ(last["api_return"]["steps"]["pvp_fight_info"], teams[bo]);
}

TEST_F(ServerGenerals, AreDrawnAnewEachMorningAndWhatWasEarnedIsMailed) {
    pass(1);
    // Beaten but not opened, so this box is what the night leaves to be mailed.
    win();
    const int64_t tokens = has("generalToken");
    // One second past five, when the old course has ended.
    now = Calendar::startOf(20'001) + 5 * hour + 1;
    // The request comes too late for its box. It isn't refused but answered with the new course,
    // and the award goes by mail.
    tell(Req::DungeonOpenKillGeneralBox, {{"box_id", 2}});
    EXPECT_EQ(course["refresh_5am"], true);
    EXPECT_EQ(course["barrier"], 1);
    EXPECT_FALSE(last["award_show"].exists());
    EXPECT_FALSE(tell(Req::DungeonKillGeneralInfo)["refresh_5am"].exists()) << "he is told once";
    ASSERT_THAT(letters(), SizeIs(1));
    ask(Req::MailGetAward, {{"mail_id", letters()[0]["mail_id"]}});
    EXPECT_GE(has("generalToken"), tokens + 15);

    // A battle may outlast the night, and so may the wish to begin one.
    start();
    now += 24 * hour;
    // The victory still counts as a deed and its box is mailed, but the new course takes over
    // neither the wounds nor the barrier.
    end(true, unhurt);
    EXPECT_EQ(course["refresh_5am"], true);
    EXPECT_EQ(course["battle_card"], Json::object());
    EXPECT_EQ(course["barrier"], 1);
    EXPECT_THAT(letters(), SizeIs(2));
    EXPECT_EQ(saved().deeds.total.at("general_beaten"), 3) << "the last one too";
    now += 24 * hour;
    // Meant for the old course, so it begins no battle and just brings the new one. The next start
    // works.
    start();
    EXPECT_FALSE(last["api_return"].exists());
    EXPECT_EQ(course["refresh_5am"], true);
    win();
}

TEST_F(ServerGenerals, AreSweptAsFarAsTheyWereBeaten) {
    Account novice = saved();
    // Nothing was beaten before, so there is nothing to sweep.
    novice.state<PassCourse>().farthest = 0;
    world.accounts.keep(novice);
    EXPECT_TRUE(refuses(Req::DungeonClearKillGeneral));
    pass(3);
    // She stands at barrier 4 and has beaten three, so a sweep has no ground until the course is
    // reset.
    EXPECT_TRUE(refuses(Req::DungeonClearKillGeneral));
    tell(Req::DungeonResetKillGeneral);
    EXPECT_EQ(has("coin"), 1000) << "the first is free";
    EXPECT_EQ(course["barrier"], 1);
    tell(Req::DungeonClearKillGeneral);
    EXPECT_EQ(course["barrier"], 4);
    EXPECT_EQ(course["gold_box"], 3);
    EXPECT_GE(last["award_show"][0]["generalToken"].toInt(), 70);
    EXPECT_TRUE(refuses(Req::DungeonResetKillGeneral)) << "at VIP level 5 once a day";

    ask(Req::OpenBatchGeneralGoldBox);
    // Three gold boxes at ten coins each. The single box further down costs ten more.
    EXPECT_EQ(has("coin"), 970);
    EXPECT_TRUE(refuses(Req::OpenBatchGeneralGoldBox));
    EXPECT_TRUE(refuses(Req::OpenKillGeneralGoldBox));
    pass(1);
    ask(Req::OpenKillGeneralGoldBox);
    EXPECT_EQ(has("coin"), 960);
}

TEST_F(ServerGenerals, LeaveWhatTheirBoxesPromise) {
    // With one possible secret the content of the box is certain.
    world.content.replaceOwn("generals", world.content.own("generals").with("secrets", Json::array({{{"2_item", 1}}})));
    Account noble = saved();
    noble.vipLv = 14;
    world.accounts.keep(noble);
    const Json box = course["box"]["1"]["award_show"][0];
    pass(1);
    // VIP level 14 adds three tenths to the gold, rounded down, so 105 would become 136. The
    // tokens stay as promised.
    EXPECT_EQ(
        last["award_show"],
        Json::array({{{"generalToken", box["generalToken"]}, {"gold", box["gold"].toInt() * 13 / 10}, {"2_item", 1}}}));

    world.content.replaceOwn("events", world.content.own("events").with(
                                           "all_doule_award", {{"kill_general", {{"factor", 2}, {"tip_icon", 1}}}}));
    // Comes from the reply before the event began, so it holds the usual number of tokens.
    const Json next = course["box"]["2"]["award_show"][0];
    win();
    EXPECT_EQ(course["box"]["2"]["award_show"][0]["generalToken"].toInt(), next["generalToken"].toInt() * 2);
    // The event ends between the victory and the opening, and the box must keep what it was worth
    // when it was won.
    world.content.replaceOwn("events", world.content.own("events").with("all_doule_award", Json::object()));
    openBox();
    EXPECT_EQ(last["award_show"][0]["generalToken"].toInt(), next["generalToken"].toInt() * 2)
        << "it was won while all was double";
}
