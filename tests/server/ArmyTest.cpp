/*
 * Lets a server handler change an account, then checks what reached the client's data modules. The
 * first two tests make their changes through onServer, which answers one request with the given
 * handler and lets the stage settle, so the modules can be read straight afterwards. The last one
 * gathers ids from costs and offers and looks each of them up.
 */
#include <gmock/gmock.h>

#include "app/Data/Draws/BarGachaData.h"
#include "app/Data/Gear/EquipData.h"
#include "app/Data/Gear/WeaponBabyData.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Items/ItemData.h"
#include "app/Data/Temple/GachaData.h"
#include "app/Network/RequestTarget.h"
#include "app/TestStage.h"
#include "server/Routes.h"
#include "server/families/heroes/Army.h"

using namespace testing;

namespace {

// Has the server change the account, and answer as it does to any request.
void onServer(TestStage& stage, Routes::Handler change) {
    // The request carries no fields. What it does is decided by the handler set here, so this must
    // come before the send.
    stage.server().serve(Req::AddCard, std::move(change));
    RequestTarget sender;
    sender.send(Req::AddCard);
    stage.settle();
}

}  // namespace

TEST(ServerArmy, ANewHeroComesArmedAndAKnownOneAsAToken) {
    TestStage stage{account()};
    // Of the three copies of 13_card one becomes the hero and two become tokens. The account has
    // 21_card already, so its single copy becomes one token.
    onServer(stage, [](Call& call) { call.award({{"13_card", 3}, {"21_card", 1}, {"9_weapon", 2}}); });

    const CardModule& hero = the<CardData>().getAllUserCards().at("13_card");
    EXPECT_EQ(hero.star_, hero.init_star_);
    EXPECT_EQ(hero.attributes_.wid, hero.default_weapon_);
    EXPECT_GT(hero.next_lv_gap_, 0);
    EXPECT_THAT(hero.stageCostGoods_, Contains(testing::Key("12_item")));
    EXPECT_THAT(hero.karmaStatus_, ElementsAre(-1, -1, 0, -1, -1)) << "only his son is there, with one star";
    EXPECT_EQ(the<ItemData>().returnCardMessageNumById("13_card"), 2);
    EXPECT_EQ(the<ItemData>().returnCardMessageNumById("21_card"), 1);
    EXPECT_EQ(the<EquipData>().getNumByWid("9_weapon"), 2);
    EXPECT_TRUE(the<EquipData>().getRedTip("13_card"));

    onServer(stage, [](Call& call) { call.award({{"2_card", 1}, {"14_card", 1}}); });
    EXPECT_EQ(hero.karmaStatus_[0], 1) << "the three brothers, of four stars each";
}

TEST(ServerArmy, TheBarracksRisesWithThePeopleHired) {
    TestStage stage{account()};
    const GachaModule& camp = the<GachaData>().getGachaInfo();
    // The tie holds references, so the same tuple shows the new values after each change on the
    // server.
    const auto progress = std::tie(camp.nowcasern_, camp.stage_, camp.lv_, camp.this_lv_people_gap_);
    EXPECT_THAT(progress, FieldsAre(1, 1, 1, 10));
    // The five levels of the first stage take 10 + 20 + 30 + 40 + 50 = 150 people. The 151st is
    // the first of the 60 that the next level needs, which leaves a gap of 59.
    onServer(stage, [](Call& call) { call.account.state<Army>().barracksPeople = 10 + 20 + 30 + 40 + 50 + 1; });
    EXPECT_THAT(progress, FieldsAre(1, 2, 1, 59));
    EXPECT_EQ(camp.hp_add_, 120);
    // Far more people than the last level needs: the numbers stop at 6, 5 and 5, and the gap is 0,
    // not negative.
    onServer(stage, [](Call& call) { call.account.state<Army>().barracksPeople = 1'000'000'000; });
    EXPECT_THAT(progress, FieldsAre(6, 5, 5, 0));
}

// Whatever a hero's or a piece's next step costs must be stuff that can be had.
TEST(ServerArmy, EveryCostAndEveryHeroOnOfferIsKnownStuff) {
    TestStage stage{account().full()};
    std::set<std::string> ids;
    for (const auto& [cid, hero] : the<CardData>().getAllUserCards())
        for (const auto& [id, count] : hero.starCostGoods_) ids.insert(id);
    for (const auto& [uwid, weapon] : the<EquipData>().getAllUserEquips())
        for (const auto& [id, count] : weapon.refineCost_) ids.insert(id);
    for (const auto& [utid, treasure] : the<WeaponBabyData>().getAllUserWeaponBaby())
        for (const auto& [id, count] : treasure.refineCost_) ids.insert(id);
    RequestTarget sender;
    sender.send(Req::GachaGetGachaInfo);
    stage.settle();
    const std::vector<StuffInfo>& offered = the<BarGachaData>().getVipGachaInfo().pathData;
    EXPECT_THAT(offered, SizeIs(3));
    for (const StuffInfo& hero : offered) ids.insert(hero.myId_);

    // The count that erase returns proves that "message" was among the ids, and its removal keeps
    // it out of the lookup below.
    EXPECT_EQ(ids.erase("message"), 1u);
    for (const std::string& id : ids) EXPECT_TRUE(ComFunc::getStuffInfoById(id).exists()) << id;
}
