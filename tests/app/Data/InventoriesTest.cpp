/*
 * Logs accounts into a test stage and checks that what the server holds ends up in the client's
 * stores. An account is prepared first, either filled whole or through its server state, and the
 * stores are then read through the<...>(). The last test also sends requests, and reads the stores
 * after a frame has run.
 */
#include <gmock/gmock.h>

#include "app/Data/Items/ItemData.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/StarSigns/StarFaceData.h"
#include "app/Data/Temple/TempleData.h"
#include "app/Data/Temple/TempleItemData.h"
#include "app/Network/RequestTarget.h"
#include "app/TestStage.h"
#include "server/Call.h"
#include "server/families/heroes/StarSigns.h"
#include "server/families/heroes/Temple.h"

using namespace testing;

TEST(Inventories, AFullAccountFillsEveryStore) {
    TestStage stage{account().full().stuff("1_item", 0)};
    const ItemData& items = the<ItemData>();
    // 1_item was set to zero on top of the full account, so it is the one listed item that must
    // not have a positive count.
    for (const auto& [id, item] : items.getAllUserItems()) EXPECT_EQ(item.num_ > 0, id != "1_item") << id;
    EXPECT_GT(items.returnCardPatchNumById("1_card"), 0);
    EXPECT_THAT(items.getAllUserWeaponPatch(), Not(IsEmpty()));
    EXPECT_GT(the<TempleItemData>().returnTempleItemNumById("1_gitem"), 0);
    EXPECT_THAT(the<TempleData>().getTempleDeckData(), SizeIs(3));
    EXPECT_TRUE(the<StarFaceData>().getRedTip("4_sroom"));
    EXPECT_THAT(the<StarFaceData>().UserFaceStarInfo.boss, SizeIs(4));
    EXPECT_THAT(stage.log(), Not(HasSubstr("skipped")));
}

TEST(Inventories, BonusesFollowFromOfferingsAndConstellations) {
    TestStage stage{account().with([](Account& player) {
        player.state<Temple>().gods["1_god"] = {.lv = 2, .star = 6, .gitem = {"1_gitem"}};
        player.state<StarSigns>().faces["1_sroom"] = {"1_relation", "2_relation", "3_relation"};
    })};
    EXPECT_EQ(the<TempleData>().getAttributes(), (MainStats{.attack = 18, .defence = 4, .hp = 90, .mdefence = 4}));
    // The account gives this god a single offering, but the client's list has six entries.
    EXPECT_THAT(the<TempleData>().getAllUserTempleByUtid("1_god")->gitem_, SizeIs(6));
    EXPECT_EQ(the<StarFaceData>().getAttributes(), (MainStats{.attack = 12, .hp = 300}));
}

TEST(Inventories, AwardsAndRegrowthReachTheClient) {
    TestStage stage{account().stuff("StarStamina", 0).stuff("statima", 0)};
    // The codes are replaced on the running server, after the login but before the request that
    // uses them. StarStamina and statima were set to zero above, so the amounts checked below are
    // exactly what the code awards.
    stage.server().withWorld([](World& world) {
        world.content.replaceOwn(
            "gift_codes",
            Json::parse(R"({"A": {"5_item": 2, "1_card_patch": 3, "1_star": 4, "soul": 5, "statima": 6}})"));
    });
    RequestTarget screen;
    screen.send(Req::FriendInputGiftCode, {{"gift_code", "A"}});
    stage.frame(0);
    const StarInfo& starInfo = the<StarFaceData>().UserFaceStarInfo.star_info;
    EXPECT_EQ(the<ItemData>().returnItemNumById("5_item"), 2);
    EXPECT_EQ(the<ItemData>().returnCardPatchNumById("1_card"), 3);
    EXPECT_EQ(the<StarFaceData>().returnStarHeroNumById("1_star"), 4);
    EXPECT_EQ(starInfo.souls, 5);
    EXPECT_EQ(the<UserData>().getUserInfo().stamina_, 6);

    // Moving the clock by 2 x 1800 regrows two points from zero, one for each 1800. starInfo was
    // bound before this request, so the store has to update that same object and not replace it.
    stage.clock().start += 2 * 1800;
    screen.send(Req::StarStarInfo);
    stage.frame(0);
    EXPECT_EQ(starInfo.s_stamina, 2);
}
