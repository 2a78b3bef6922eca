/*
 * Plays several people of one area who befriend, fight, block and look for each other. The helpers
 * send a request as the current sender, and enrolling somebody makes the newcomer the sender, so
 * the order of enrolment matters and a test sets the sender to speak for someone else. The area
 * also has residents made from the content, who can be befriended like players and fill the lists
 * where the limits are tried.
 */
#include "rules/map/MapRules.h"
#include "server/ServerLogic.h"
#include "server/families/social/Friends.h"
#include "server/people/People.h"

using namespace testing;

namespace {

std::vector<std::string> uidsIn(const Json& rows) {
    std::vector<std::string> uids;
    for (const Json& row : rows.items()) uids.push_back(row["uid"].toText());
    return uids;
}

const Json team{{"pos_1", "leader"}, {"pos_2", "21_card"}};

}  // namespace

class ServerFriends : public ServerLogic {
protected:
    // Asking for the list also counts as having seen it: the red point for a new friend is gone
    // afterwards.
    std::vector<std::string> friends() { return uidsIn(ask(Req::FriendGetFriendList)["friends"]); }
    // The reply holds the new list of friends, the blocked uids and fresh recommendations, so the
    // tests read the effect from it without asking again.
    Json add(const std::string& uid) { return ask(Req::FriendAddFriend, {{"fid", uid}}); }
};

TEST_F(ServerFriends, BeginAndEndFriendshipForBothSides) {
    const std::string ann = enrol("Ann", account().room("3_1")), bo = enrol("Bo", account().room("3_1"));
    // Bo enrolled last, so it is he who adds Ann.
    EXPECT_THAT(uidsIn(add(ann)["friends"]), ElementsAre(ann));

    sender = ann;
    EXPECT_EQ(ask(Req::PvpGetPvpInfo)["property"]["red_point"]["friend"], true);
    EXPECT_THAT(friends(), ElementsAre(bo));
    EXPECT_THAT(friends(), ElementsAre(bo));
    EXPECT_EQ(ask(Req::PvpGetPvpInfo)["property"]["red_point"]["friend"], false);

    ask(Req::FriendFightStart, {{"other_uid", bo}, {"card_deck", team}});
    // A friend can be fought once a day. After the clock has moved on by a day the same request is
    // accepted.
    EXPECT_TRUE(refuses(Req::FriendFightStart, {{"other_uid", bo}, {"card_deck", team}}));
    EXPECT_EQ(ask(Req::FriendGetFriendList)["friends"][0]["has_fight"], true);
    EXPECT_EQ(ask(Req::DungeonInfo)["dungeon"]["card_deck"]["pos_2"], "21_card") << "the next login brings her team";
    now += Calendar::day;
    ask(Req::FriendFightStart, {{"other_uid", bo}, {"card_deck", team}});
    // The friendship is ended and begun again, and on the day after that a fight is possible as
    // before.
    ask(Req::FriendDelFriend, {{"fid", bo}});
    now += Calendar::day;
    add(bo);
    ask(Req::FriendFightStart, {{"other_uid", bo}, {"card_deck", team}});

    EXPECT_EQ(ask(Req::doBlackUid, {{"black_uid", bo}})["black_uid"], Json::array({bo}));
    EXPECT_TRUE(refuses(Req::FriendFightStart, {{"other_uid", bo}, {"card_deck", team}}));
    // The block ended the friendship on his side too, and he can't renew it while it lasts.
    sender = bo;
    EXPECT_THAT(friends(), IsEmpty());
    EXPECT_TRUE(refuses(Req::FriendAddFriend, {{"fid", ann}}));
    sender = ann;
    EXPECT_THAT(add(bo)["black_uid"], IsEmpty()) << "befriending lifts the block";
}

TEST_F(ServerFriends, AreFiftyAtMost) {
    // Fifty friends and one more have to be found, so the area needs more than 50 residents.
    world.content.replaceOwn("people", world.content.own("people").with("count", 60));
    enrol("Ann", account().room("3_1"));
    const std::vector<Resident> residents = world.inhabitants.of("1", world.content);
    for (size_t i = 0; i < Friends::most; ++i) add(residents[i].uid);
    // The places 0 to 49 are taken, so residents[50] is the 51st and has to wait until one friend
    // is removed.
    EXPECT_TRUE(refuses(Req::FriendAddFriend, {{"fid", residents[50].uid}}));
    ask(Req::FriendDelFriend, {{"fid", residents[7].uid}});
    EXPECT_THAT(uidsIn(add(residents[50].uid)["friends"]),
                AllOf(SizeIs(50), Contains(residents[50].uid), Not(Contains(residents[7].uid))));
}

TEST_F(ServerFriends, WhoComeUnaskedTakeNoPlaceOfHisOwnChoice) {
    world.content.replaceOwn("people", world.content.own("people").with("count", 60));
    const std::string ann = enrol("Ann", account().room("3_1"));
    // One newcomer more than the limit. The first 50 succeed and the last, with i equal to
    // Friends::most, is refused.
    for (size_t i = 0; i <= Friends::most; ++i) {
        enrol("Newcomer" + std::to_string(i), account().room("3_1"));
        EXPECT_EQ(refuses(Req::FriendAddFriend, {{"fid", ann}}), i == Friends::most) << i;
    }
    sender = ann;
    const std::vector<Resident> residents = world.inhabitants.of("1", world.content);
    // Ann's own 50 are counted apart from those who came to her, so she ends with 100 friends and
    // is refused the next.
    for (size_t i = 0; i < Friends::most; ++i) add(residents[i].uid);
    EXPECT_THAT(friends(), SizeIs(2 * Friends::most));
    EXPECT_TRUE(refuses(Req::FriendAddFriend, {{"fid", residents[50].uid}}));
}

TEST_F(ServerFriends, AreMadeByThoseWhoHaveALeaderAndTheFeature) {
    const std::string ann = enrol("Ann", account().room("3_1"));
    const auto noLeader = [](Account& player) { player.property.leader.clear(); };
    // One stranger has come far enough but has no leader. The other, at 2_8, hasn't reached the
    // feature that the accounts at 3_1 have.
    for (const TestAccount& stranger : {account().with(noLeader), account().room("2_8")}) {
        enrol("Stranger", stranger);
        EXPECT_TRUE(refuses(Req::FriendAddFriend, {{"fid", ann}}));
    }
}

TEST_F(ServerFriends, AreRecommendedAndFound) {
    enrol("JiangMingyuan", account().room("2_1"));
    const std::string ann = enrol("Ann", account().room("3_1")), bo = enrol("Bo", account().room("3_1"));
    const std::vector<std::string> offered = uidsIn(ask(Req::FriendGetRecommendFriends)["recommend_friends"]);
    // Bo is the one who asks, so he is not offered to himself.
    EXPECT_THAT(offered, AllOf(SizeIs(8), Contains(ann), Not(Contains(bo))));
    const Json replied = add(offered[3]);
    EXPECT_THAT(uidsIn(replied["recommend_friends"]), AllOf(SizeIs(8), Not(Contains(offered[3]))));
    // The new friend's place is filled by another, and the offer after it stays where it was, so
    // the list doesn't shuffle under the player's finger.
    EXPECT_EQ(uidsIn(replied["recommend_friends"])[4], offered[4]);

    // A search finds a player by uid, by name whatever its case, and by a name that lacks its last
    // letter. An unknown uid gives an empty list and not a refusal.
    for (const auto& [wanted, found] :
         {std::pair{ann, 1}, {std::string("ann"), 1}, {std::string("999"), 0}, {std::string("JiangMingyua"), 1}})
        EXPECT_EQ(ask(Req::FriendGetRecommendFriends, {{"search_uid", wanted}})["recommend_friends"].size(), found);
}

// All lists take the same record, whoever it is of.
TEST_F(ServerFriends, ShowOneRecordOfAPlayer) {
    const std::string ann = enrol("Ann", account().full()), bo = enrol("Bo", account().room("3_1"));
    // The second uid is a resident from the content, so a real account and a made-up one are held
    // to the same form.
    const std::string madeUp = world.inhabitants.of("1", world.content).front().uid;
    for (const std::string& uid : {ann, madeUp}) {
        const Json details = ask(Req::MainUserDetailMessage, {{"other_uid", uid}, {"night", 0}})["api_return"];
        const Json row = add(uid)["friends"][0];
        // Compares just the keys that both records have; the details and the row in the list may
        // each hold more.
        for (const auto& [key, value] : row.members())
            if (details[key].exists()) EXPECT_EQ(details[key], value) << key;
        EXPECT_LT(row["total_strength"].toInt(), details["total_cards_strength"].toInt()) << "he has more than a team";
        // Stops the test before the first card is read. Each entry is a pair of the card's id and
        // its data, and the data repeats the id.
        ASSERT_EQ(details["cards"].size(), 8);
        const Json strongest = details["cards"][0];
        EXPECT_EQ(strongest[1]["cid"], strongest[0]);
        EXPECT_TRUE(strongest[1]["lv_system"]["lv"].exists());
        EXPECT_TRUE(details["god_weapon_info"]["lgw_id"].exists());
        EXPECT_EQ(MapCell::at(details["city_pos"].toText()).isOnMap(), uid == madeUp) << "Ann has settled nowhere";
        // The row is read from the first place in the list, so the list must be empty again before
        // the next one is added.
        ask(Req::FriendDelFriend, {{"fid", uid}});
    }
}
