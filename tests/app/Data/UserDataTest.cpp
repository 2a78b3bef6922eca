/*
 * Checks how partial replies are merged into the player's record and how event windows follow the
 * server clock. What a missing key means depends on the field: some keep their value, others fall
 * back to a default, and this happens only when the block around them is present. Servers, the
 * last login and the open id may come in separate replies, and the area is chosen when an open id
 * arrives. Windows stay stored between calls, so moving the clock is enough to open or close them.
 */
#include <gmock/gmock.h>

#include "app/Data/Player/UserData.h"
#include "app/Network/ServerClock.h"
#include "app/TestStage.h"

using namespace testing;

namespace {

// user refers to the record inside data, so it shows the result of each merge at once.
struct UserRecord : Test {
    TestStage stage;
    UserData& data = the<UserData>();
    const UserModule& user = data.getUserInfo();

    void merge(std::string_view json) { data.setUserInfo(*Json::read(json, "reply")); }
    // Area 10 comes before area 9 in the text, and ids and positions mix numbers with strings, so
    // choosing the newest area or sorting by position must not rely on the order or type given
    // here.
    void mergeServers() {
        merge(R"({"partition": {
            "10": {"id": 10, "name": "Red Cliffs", "area_pos_show": "2", "url": "u10", "ws_url": "w10", "charge_url": "c10"},
            "9": {"id": "9", "name": "Luoyang", "area_show": "Old", "area_pos_show": 1, "url": "u9"}}})");
    }
};

struct EventWindows : UserRecord {
    static void at(int64_t now) { the<ServerClock>().setServerNow(now); }
};

}  // namespace

TEST_F(UserRecord, AnAbsentKeyKeepsClearsOrSetsFieldByField) {
    // The fields that are reset later get values other than their defaults here, as the reset
    // could not be seen otherwise. The gold exceeds 32 bits.
    merge(R"({"uid": 77, "is_new": true, "property": {
        "username": "Yun", "leader": "2_leader", "lv": "12", "gold": 5000000000, "guild_id": "g1", "apply_guid": ["g2"],
        "leader_fashion": "3_fashion", "fashion_record": {"3_fashion": 900}, "newbie_step": 4, "has_charged": 0,
        "shaper": "3_leader", "owned_shaper": ["3_leader"], "popular_king": "5", "avatar_info": {"frame": "gold"},
        "use_fashion_lgw": false, "can_join_guild_active": false, "can_red_gift": true, "has_put_gem": true,
        "newbie": true, "gift": {"heroism": 3, "has_send_free_flower": true}}})");
    const auto kept = [&] {
        // The tuple holds copies, so before stays a snapshot while the record changes.
        return std::tuple(user.uid_, user.is_new_, user.name_, user.lv_, user.gold_, user.guild_id_, user.apply_guid_,
                          user.leader_fashion_, user.fashion_record_, user.newbie_step_, user.heroism_,
                          user.has_send_free_flower_);
    };
    const auto reset = [&] {
        return std::tuple(user.has_charged_, user.shaper_, user.owned_shaper_.size(), user.popular_king_,
                          user.use_fashion_lgw_, user.can_join_guild_active_, user.can_red_gift_, user.has_put_gem_,
                          user.newbie_, user.avatar_info_.avatar, user.avatar_info_.frame);
    };
    const auto before = kept();
    EXPECT_THAT(before, FieldsAre("77", true, "Yun", 12, 5'000'000'000, "g1", ElementsAre("g2"), "3_fashion",
                                  ElementsAre(Pair("3_fashion", 900)), 4, 3, true));

    // Without a property block even the fields that can be reset are left alone.
    merge(R"({"is_new": false})");
    EXPECT_THAT(reset(), FieldsAre(0, "3_leader", 1, "5", false, false, true, true, true, "2_leader", "gold"));

    // A property block with one key resets the second group: has_charged_ becomes 2, texts become
    // empty, and the avatar follows the new leader. The first group stays, including is_new_,
    // which the false sent before did not clear.
    merge(R"({"property": {"leader": "1_leader"}})");
    EXPECT_EQ(kept(), before);
    EXPECT_THAT(reset(), FieldsAre(2, "", 0, "", true, true, false, false, false, "1_leader", "normal"));

    // An empty gift clears the flower flag but keeps heroism. A fashion sent as an object with
    // theme -1 means that none is worn.
    merge(R"({"property": {"gift": {}, "leader_fashion": {"end_time": -1, "theme_id": "-1"}}})");
    EXPECT_FALSE(user.has_send_free_flower_);
    EXPECT_EQ(user.heroism_, 3);
    EXPECT_EQ(user.leader_fashion_, UserModule::noFashion);
}

TEST_F(UserRecord, AnOpenIdChoosesTheLastAreaOrElseTheNewest) {
    MyApp& app = the<MyApp>();
    // A recognisable value, to show that the address is untouched until an area has been chosen.
    app.LOGICURL = "before";
    merge(R"({"open_id": "me"})");
    mergeServers();
    // An empty open id chooses nothing, but the last login is remembered and used by the next
    // reply.
    merge(R"({"open_id": "", "recent_login": 9})");
    EXPECT_THAT(std::tie(user.openid_, user.areaid_, app.LOGICURL), FieldsAre("me", "1", "before"));

    merge(R"({"open_id": "me"})");
    EXPECT_THAT(std::tie(user.areaid_, app.LOGICURL), FieldsAre("9", "u9"));
    // Area 3 is not in the list, so the choice falls on the newest, 10, and its three addresses
    // are taken over together.
    merge(R"({"open_id": "me", "recent_login": 3})");
    EXPECT_THAT(std::tie(user.areaid_, app.LOGICURL, app.CHATCURL, app.CHARGEURL),
                FieldsAre("10", "u10", "w10", "c10"));
}

TEST_F(UserRecord, ServersAreNamedPlacedAndJoinedToTheirCharacters) {
    // This entry must vanish, because the next partition replaces the list. The character in area
    // 3 is kept below, but without any area information.
    merge(R"({"partition": {"3": {"area_pos_show": 7}}})");
    mergeServers();
    merge(R"({"uids": [{"area_id": 9, "avatar": "2_card"}, {"area_id": "3", "avatar_info": {"avatar": "1_card"}}]})");
    // The list is keyed by area_pos_show, not by id. Area 10 has no area_show, so its label is
    // formed from the id as S10.
    EXPECT_THAT(user.newServerList_, ElementsAre(Pair(1, Field(&AreaInfo::showName, "Old   Luoyang")),
                                                 Pair(2, Field(&AreaInfo::showName, "S10   Red Cliffs"))));
    ASSERT_EQ(user.myserverlist_.size(), 2u);
    EXPECT_EQ(user.myserverlist_[0].areaInfo.value().name, "Luoyang");
    EXPECT_EQ(user.myserverlist_[0].avatar_info.avatar, "2_card");
    EXPECT_FALSE(user.myserverlist_[1].areaInfo);
    EXPECT_EQ(user.myserverlist_[1].avatar_info.avatar, "1_card");
}

TEST_F(UserRecord, VipIsCappedOnceTheHighestLevelIsKnown) {
    data.maxVipLevel.reset();
    merge(R"({"vip": {"vip_lv": 20, "vip_info": {"buy_gold_times": 2}}})");
    EXPECT_EQ(user.viplv_, 20);
    // The new limit takes effect with the next vip block, even an empty one, and the details
    // stored earlier survive.
    data.maxVipLevel = 15;
    merge(R"({"vip": {}})");
    EXPECT_EQ(user.viplv_, 15);
    EXPECT_EQ(user.vipInfo_["buy_gold_times"].toInt(), 2);
}

TEST_F(EventWindows, OpenAtTheirFirstSecondAndCloseAtTheirLast) {
    EXPECT_FALSE(data.checkLottery());
    const Json window{{"start_time", 1000}, {"end_time", 91000}};
    data.setActiveTime({{"lottery", window}, {"jackpot", window}, {"card_craft2", window}});
    // Empty news about windows must not remove those already known.
    data.setActiveTime({});
    // The end is exclusive: at 90999 one second is left, and at 91000 the window is closed.
    for (const auto& [now, isOpen] : {std::pair{999, false}, {1000, true}, {90999, true}, {91000, false}}) {
        at(now);
        EXPECT_EQ(data.checkLottery(), isOpen) << now;
        EXPECT_EQ(data.checkShowTimeZhaoCai(), isOpen ? std::optional<int64_t>(91000 - now) : std::nullopt);
    }

    at(1000);
    // 90000 seconds remain, and the hours run on past 24 instead of turning into days.
    EXPECT_EQ(data.checkShowServerMessageCome(), "25:00:00");
    EXPECT_FALSE(data.checkShowMessageCome());
    data.closeWindow("jackpot");
    EXPECT_FALSE(data.checkShowTimeZhaoCai());
    EXPECT_TRUE(data.checkLottery());
}

TEST_F(EventWindows, ThePlayersOwnDoubleRewardWinsWhileItRuns) {
    // Both rewards run at 99 and the player's own gives 2. It ends at 100, where the general one
    // takes over with 1 until 200.
    data.setActiveTime(Json::parse(R"({
        "all_doule_award": {"fly": {"start_time": 0, "end_time": 200, "tip_icon": 1}},
        "one_doule_award": {"fly": {"start_time": 0, "end_time": 100, "tip_icon": 2}}})"));
    at(99);
    EXPECT_EQ(data.checkDouble("fly"), 2);
    EXPECT_FALSE(data.checkDouble("sky"));
    at(100);
    EXPECT_EQ(data.checkDouble("fly"), 1);
    at(200);
    EXPECT_FALSE(data.checkDouble("fly"));
}
