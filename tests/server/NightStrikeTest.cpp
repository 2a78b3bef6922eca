/*
 * Checks the caravan game through requests: one player sends chests on a journey that is over
 * after 40 minutes, others rob them on the way, and the owner is paid when he reads his records.
 * The helpers measure the change in saved chests, so a test reads as a sum: 5 sent, 1 robbed, 4
 * arrived. Tests move `now` by hand, and the outcome shows at the next request. The `sender` stays
 * whoever acted last, which the bare `refuses` calls count on.
 */
#include "server/Events.h"
#include "server/ServerLogic.h"
#include "server/families/battles/Caravans.h"
#include "server/families/battles/NightStrike.h"
#include "server/people/People.h"

using namespace testing;

namespace {

constexpr int64_t minute = Calendar::minute;

}  // namespace

// The area's real size, as the road follows from it. Made-up robbers stay at home unless a test calls them.
class ServerNightStrike : public ServerLogic {
protected:
    ServerNightStrike() {
        world.content.replaceOwn("people", world.content.own("people").with("count", 240));
        set("raided", 0);
        ann = enrol("Ann", lord());
        bo = enrol("Bo", lord());
        cai = enrol("Cai", lord());
    }

    static TestAccount lord() { return account().lv(60).gold(1'000'000).coin(1000); }
    // Copies the present table with one rule changed and puts it back whole, so several calls add
    // up.
    void set(std::string_view rule, const Json& value) {
        world.content.replaceOwn("night_strike", world.content.own("night_strike").with(rule, value));
    }

    Json as(const std::string& player, Request request, const Json& fields = {}) {
        sender = player;
        return ask(request, fields);
    }
    // Changes a copy of the account, which has to be kept before the request so that the chest and
    // the offered guard are in the saved state.
    void send(const std::string& owner, const std::string& guard = {}) {
        Account sends = world.accounts.byUid().at(owner);
        sends.state<NightStrike>().chest = "1004_box";
        sends.state<NightStrike>().offered = {guard};
        world.accounts.keep(sends);
        as(owner, Req::StartEscort, {{"guard", guard}});
    }
    // Looks up the caravan's id by asking as the robber, and so makes him the sender. In
    // `refuses(Req::StrikeStart, fieldsOfRobbery(dee, ann))` the arguments are worked out before
    // the call, hence it is Dee who is refused.
    Json fieldsOfRobbery(const std::string& robber, const std::string& owner) {
        return {{"target", as(robber, Req::EscortInfo, {{"target", owner}})["escort_info"]["escort_id"]},
                {"accomplice", ""}};
    }
    void attack(const std::string& robber, const std::string& owner) {
        as(robber, Req::StrikeStart, fieldsOfRobbery(robber, owner));
    }
    // Gives the gain rather than the answer, so a victory that comes too late shows as 0.
    int64_t win(const std::string& robber) {
        const int64_t before = chestsOf(robber);
        as(robber, Req::StrikeEnd, {{"ret", 1}});
        return chestsOf(robber) - before;
    }
    int64_t rob(const std::string& robber, const std::string& owner) {
        attack(robber, owner);
        return win(robber);
    }
    // What he is paid when he reads his records.
    int64_t arrived(const std::string& owner) {
        const int64_t before = chestsOf(owner);
        as(owner, Req::ViewRecords);
        return chestsOf(owner) - before;
    }
    int64_t chestsOf(const std::string& uid) { return world.accounts.byUid().at(uid).countOf("1004_box"); }

    std::string ann, bo, cai;
};

TEST_F(ServerNightStrike, TwoPlayersRobEachOther) {
    send(ann);
    send(bo);
    EXPECT_EQ(rob(bo, ann), 1);
    EXPECT_EQ(rob(ann, bo), 1);
    EXPECT_TRUE(refuses(Req::StrikeEnd, {{"ret", 1}})) << "a battle is won once";
    EXPECT_TRUE(refuses(Req::StrikeStart, fieldsOfRobbery(ann, bo))) << "nor a caravan attacked twice";
    EXPECT_EQ(arrived(ann), 0) << "it is still on its way";

    now += 40 * minute;
    EXPECT_EQ(as(ann, Req::PvpGetPvpInfo)["property"]["red_point"]["night_strike_msg"], true);
    EXPECT_EQ(arrived(ann), 4);
    EXPECT_EQ(arrived(ann), 0);
    EXPECT_EQ(arrived(bo), 4);

    // The newest comes first: her caravan's arrival with no attacker, then her own robbery of Bo,
    // then Bo's of her.
    const std::vector<Json> records = as(ann, Req::ViewRecords)["strike_records"]["records"].items();
    ASSERT_THAT(records, SizeIs(3));
    EXPECT_EQ(records[0]["award"]["1004_box"], 4);
    EXPECT_FALSE(records[0]["att_uid"].exists());
    EXPECT_EQ(records[1]["att_uid"], ann);
    EXPECT_EQ(records[2]["att_name"], "Bo");
    EXPECT_EQ(as(ann, Req::MailGetMails)["mails"][0]["title"], "Your caravan was robbed");
}

TEST_F(ServerNightStrike, EveryChestIsPaidOnce) {
    const std::string dee = enrol("Dee", lord());
    send(ann);
    attack(bo, ann);
    attack(cai, ann);
    EXPECT_TRUE(refuses(Req::StrikeStart, fieldsOfRobbery(dee, ann))) << "both chests are fought for";
    now += minute;
    EXPECT_EQ(win(bo), 1);

    // Cai fights on while the caravan arrives and the day ends.
    now += 39 * minute;
    // The caravan is due 1 + 39 minutes after it left. Bo has one chest of the 5, and the one Cai
    // still fights for goes to Ann with the other 3. His later victory must then bring 0, or a
    // sixth chest would come into being.
    EXPECT_EQ(arrived(ann), 4) << "his time is up";
    EXPECT_EQ(win(cai), 0);

    send(bo);
    now += 30 * minute;
    attack(cai, bo);
    now += 12 * minute;
    // The caravan was due 2 minutes ago, but Cai's battle is only 12 minutes old and may still
    // cost a chest, so nothing is paid until he ends it.
    EXPECT_EQ(arrived(bo), 0) << "it waits for the battle";
    EXPECT_EQ(win(cai), 1);
    EXPECT_EQ(arrived(bo), 4);

    send(cai);
    attack(bo, cai);
    as(bo, Req::NightStrikeInfo);
    EXPECT_TRUE(refuses(Req::StrikeEnd, {{"ret", 1}})) << "he has left it";
    as(cai, Req::ForceEndEscort);
    // The clock hasn't moved since Cai sent it: the forced end replaces the journey, and all 5
    // arrive, as Bo's abandoned battle took none.
    EXPECT_EQ(arrived(cai), 5);
    EXPECT_EQ(world.accounts.byUid().at(cai).countOf("coin"), 1000 - 200);
}

TEST_F(ServerNightStrike, ABattleThatNobodyEndsWasInVain) {
    send(ann);
    attack(bo, ann);
    now += Calendar::hour;
    EXPECT_EQ(as(bo, Req::PvpGetPvpInfo)["property"]["red_point"]["night_strike_msg"].toBool(), false);
    EXPECT_EQ(arrived(ann), 5);
    for (const std::string& uid : {ann, bo}) {
        const Json event = as(uid, Req::ViewRecords)["strike_records"]["records"].items().back();
        EXPECT_EQ(event["att_uid"], bo);
        EXPECT_EQ(event["ret"], 0);
    }
}

TEST_F(ServerNightStrike, ACaravanSentWhileAwardsAreDoubledCarriesTen) {
    // Goes on day by day until the factor is no longer 1, so the events table must have such a day
    // ahead or the loop never ends.
    while (Events::factorOf(Call{world, now, {}, world.accounts.byUid().at(ann)}, "night_strike") == 1)
        now += Calendar::day;
    const int64_t evening = Calendar::startOf(Calendar::dayOf(now) + 1) - 20 * minute;
    now = evening;
    const std::string dee = enrol("Dee", lord());
    send(ann);
    EXPECT_EQ(rob(bo, ann), 2);
    now += 25 * minute;
    // Sent at 23:40 and robbed at 00:05. The share follows the 10 chests it left with, so each
    // robbery takes 2, and 10 - 2 - 2 leaves 6.
    EXPECT_EQ(rob(cai, ann), 2) << "although the day is over";
    EXPECT_EQ(as(dee, Req::NightStrikeInfo)["night_strike_info"]["opponents"][ann]["chest_cnt"], 6);
    EXPECT_TRUE(refuses(Req::StrikeStart, fieldsOfRobbery(dee, ann)));
    now += 20 * minute;
    EXPECT_EQ(arrived(ann), 6);
}

TEST_F(ServerNightStrike, WhatNobodyHasFetchedByMidnightComesByMail) {
    const auto mailed = [this] {
        const int64_t before = chestsOf(ann);
        for (const Json& letter : as(ann, Req::MailGetMails)["mails"].items())
            if (letter["title"] == "Your caravan's chests") ask(Req::MailGetAward, {{"mail_id", letter["mail_id"]}});
        return chestsOf(ann) - before;
    };
    send(ann);
    now += 41 * minute;
    EXPECT_EQ(mailed(), 0) << "she may still read of them";
    // The second caravan leaves at 23:10 and is due at 23:50, so both have arrived before midnight
    // with 5 chests each and neither was read of: 10 by mail, and then nothing more for reading
    // the records.
    now = Calendar::startOf(Calendar::dayOf(now) + 1) - 50 * minute;
    send(ann);
    now += Calendar::day;  // nobody plays until the next evening
    EXPECT_EQ(mailed(), 10);
    EXPECT_EQ(arrived(ann), 0);
    EXPECT_THAT(as(ann, Req::ViewRecords)["strike_records"]["records"].items(), SizeIs(2));
}

TEST_F(ServerNightStrike, SomeTenMadeUpLordsAreOnTheRoadAtAnyHour) {
    std::map<std::string, std::set<int64_t>> sentOn;  // by owner and day
    for (int step = 0; step < 2 * 24 * 6; ++step, now += 10 * minute) {
        Call call{world, now, {}, world.accounts.byUid().at(ann)};
        const auto road = caravansOnRoad(call);
        EXPECT_THAT(road, SizeIs(AllOf(Ge(8), Le(12))));
        std::set<std::string> owners;
        for (const auto& [id, caravan] : road) {
            EXPECT_TRUE(owners.insert(caravan.owner).second) << "one at a time";
            sentOn[caravan.owner + " " + std::to_string(Calendar::dayOf(caravan.sent))].insert(caravan.sent);
        }
    }
    for (const auto& [owner, times] : sentOn) EXPECT_LE(times.size(), 4u) << owner;
}

// CARAVANS sends more of them.
TEST_F(ServerNightStrike, AStrongGuardSavesChests) {
    const char* count = std::getenv("CARAVANS");
    const int64_t caravans = count ? std::stoll(count) : 50;
    set("raided", 0.15);
    set("escorts", 1000);
    // Without doubled awards a caravan carries 5, which the sum below takes for granted: a doubled
    // one could arrive with 10 and count as a negative loss.
    world.content.replaceOwn("events", world.content.own("events").with("all_doule_award", Json::object()));
    const auto chestsLost = [&](const std::string& guard) {
        int64_t lost = 0;
        for (int64_t i = 0; i < caravans; ++i) {
            send(ann, guard);
            now += 41 * minute;
            lost += 5 - arrived(ann);
        }
        return lost;
    };
    Call call{world, now, {}, world.accounts.byUid().at(ann)};
    const std::vector<Resident> lords = world.inhabitants.of("1", world.content);
    const auto power = [&](const Resident& lord) {
        return People::strengthOf(call, People::of(call, lord)).ofBestTeam();
    };
    const std::string strongest = std::ranges::max(lords | std::views::take(40), {}, power).uid;
    const int64_t alone = chestsLost(""), guarded = chestsLost(strongest);
    if (count) std::cout << "lost without a guard: " << alone << ", with a strong one: " << guarded << std::endl;
    // Whole chests and a strict comparison: with 30 lost alone, at most 19 may be lost under
    // guard. If none were lost alone the test fails, as it would have shown nothing.
    EXPECT_LT(guarded, alone * 2 / 3);
}
