/*
 * Checks how an id such as 1_card_patch becomes a record with a name, picture, kind, quality and
 * owned count, and how maps of awards are sorted, labelled and toasted. Apart from the picture
 * test, the tests run on a stage holding one small player record, so the owned counts they expect
 * come from that record. Award toasts are timed, so their tests advance the stage before looking
 * for a text. The last test reads a shop offer and derives its prices and purchase limits from
 * step tables.
 */
#include <gmock/gmock.h>

#include "app/Data/Dict/DICT.h"
#include "app/Data/Rules/Awards.h"
#include "app/Data/Shops/ShopModule.h"
#include "app/TestStage.h"
#include "engine/base/Format.h"
#include "engine/text/Label.h"

using namespace testing;
using ComFunc::getStuffInfoById;

namespace {

// Members are built in declaration order, so the stage exists before weaponId is read from the
// DICT.
struct Stuff : Test {
    TestStage stage;
    // The first weapon in the table serves as the sample, so no particular weapon id is assumed.
    // Its patch id is this key followed by _patch.
    const std::string weaponId = the<DICT>().getAllBaseEquip().members()[0].key;

    Stuff() {
        // The text is split around weaponId because that key is known only at run time. Some ids
        // find their count under another name: statima reads property.stamina and soul reads
        // star.star_info.souls.
        stage.merge(R"({"item": {"1_item": 7}, "card_patch": {"1_card_patch": 12}, "weapon_patch": {")" + weaponId +
                    R"(_patch": 3},
                        "cards": {"1_card": {"cid": "1_card", "stage_system": {"stage": 6}}}, "star": {"star_info": {"souls": 40}},
                        "property": {"gold": 900, "stamina": 33, "now_lv_exp": -1}})");
    }

    // Keeps the order of the awards, so that sorting can be compared as a plain list of ids.
    static std::vector<std::string> idsOf(const std::vector<StuffInfo>& awards) {
        std::vector<std::string> ids;
        for (const StuffInfo& award : awards) ids.push_back(award.myId_);
        return ids;
    }
};

}  // namespace

TEST(StuffImage, FollowsTheTypeWord) {
    // A patch shows the body picture of its card, so 19_card_patch loses its last word, while a
    // card message and an empty id have no picture. guildexp and guild_exp are different ids, and
    // only the first has a picture.
    const std::pair<std::string_view, std::string_view> cases[] = {
        {"5_item", "IMGUI/Stuff/Item/5_item.png"},
        {"60_boxpic", "IMGUI/Stuff/Item/60_boxpic.png"},
        {"19_card_patch", "IMGUI/Card/Body/19_card.png"},
        {"19_card_message", ""},
        {"1_lgweapon_patch", "IMGUI/Stuff/LeaderGodWeapon/1_lgweapon_patch.png"},
        {"luckyToken", "IMGUI/Stuff/Item/luckyToken.png"},
        {"guildexp", "IMGUI/Stuff/Item/guildTokenBig.png"},
        {"guild_exp", ""},
        {"", ""},
    };
    for (const auto& [id, picture] : cases) EXPECT_EQ(ImgGet::getStuffImg(id), picture) << id;
}

TEST_F(Stuff, EveryRowOfTheTablesCanBeShown) {
    const std::pair<std::string_view, StuffKind> tables[] = {
        {"itemconfig", StuffKind::item},
        {"cardconfig", StuffKind::hero},
        {"weaponconfig", StuffKind::weapon},
        {"treasureconfig", StuffKind::treasure},
        {"armorconfig", StuffKind::armor},
        {"lweaponidconfig", StuffKind::leaderEquipment},
        {"lgweaponconfig", StuffKind::godWeapon},
        {"gostitem", StuffKind::templeItem},
        {"starconfig", StuffKind::starPiece},
        {"beautyconfig", StuffKind::companion},
        {"beautyfoodconfig", StuffKind::companionFood},
    };
    for (const auto& [table, kind] : tables) {
        // The tables must have rows: without them the loop below would check nothing, and rows[0]
        // further down would not exist.
        const std::vector<Json::Member> rows = the<ConfigFunc>().getConfig(table).members();
        ASSERT_THAT(rows, Not(IsEmpty())) << table;
        for (const auto& [id, row] : rows) {
            const StuffInfo info = getStuffInfoById(id);
            EXPECT_EQ(info.kind_, kind) << id;
            // Only the beginning is compared, because a displayed name may go on after the text in
            // the row.
            EXPECT_THAT(info.name_, StartsWith(row["name"].needText())) << id;
            EXPECT_THAT(info.picture_, MatchesRegex("IMGUI/.*/[A-Za-z0-9_]+\\.png")) << id;
        }
        // Joins an unused number to the type word of the table's first row; the type word item,
        // for example, gives 404_item. Knowing the type must not be enough for the record to
        // exist.
        EXPECT_FALSE(getStuffInfoById("404_" + std::string(StuffId::typeWordOf(rows[0].key))).exists()) << table;
    }
    // Hero patches and messages have no record through this lookup, although NotCloneTidyAwardData
    // names them as awards in a later test.
    for (const auto id : {"1_card_patch", "1_card_message", "card_exp", "red_stamp", ""})
        EXPECT_FALSE(getStuffInfoById(id).exists()) << id;
}

TEST_F(Stuff, KnowsItsNamePictureAndOwnedCount) {
    // Each row holds the id, the name, the picture's file name without folder or ending, and the
    // owned count. A count is 0 where the fixture's record has no entry for the id.
    const std::tuple<std::string_view, std::string_view, std::string_view, int> cases[] = {
        {"gold", "Gold", "gold", 900},
        {"statima", "Stamina", "statima", 33},
        {"soul", "Star Soul", "soul", 40},
        {"leader_exp", "Leader Experience", "leaderExp", 0},
        {"tripod_exp", "Tripod Experience", "guildTokenBig", 0},
        {"herb", "Herbs", "herb", 0},
        {"1_item", "Rice Wine", "1_item", 7},
        {"104_gem", "Lv.4 Ruby", "red_3", 0},
        {"1_box", "Traveller's Bundle", "box2", 0},
        {"1000_box", "Wooden Caravan Chest", "60_boxpic", 0},
    };
    for (const auto& [id, name, picture, owned] : cases) {
        const StuffInfo info = getStuffInfoById(id);
        EXPECT_EQ(info.name_, name);
        EXPECT_EQ(info.picture_, formatText("IMGUI/Stuff/Item/%s.png", picture));
        EXPECT_EQ(info.myNum_, owned) << id;
    }
    EXPECT_THAT(getStuffInfoById("gold").get_way_, Contains("buy_gold"));
    // Quality 6 comes from the stage in the player's card. The same id given as an award in the
    // next test has quality 1, whatever the player owns.
    EXPECT_EQ(getStuffInfoById("1_card").quality_, 6) << "the player's own hero";
}

TEST_F(Stuff, AnAwardHasItsOwnCountBesideTheOwnedOne) {
    // Amounts may arrive as text or as numbers: "5" and 1 are both accepted.
    const std::vector<StuffInfo> awards = ComFunc::NotCloneTidyAwardData(
        {{"1_item", "5"}, {"1_card", 1}, {"1_card_patch", 2}, {"1_card_message", 3}, {weaponId + "_patch", 4}});
    // Compares only the end of the text, because the name of the sample weapon is not fixed. For
    // its patch the check is therefore just " Shard x 4".
    const auto award = [](std::string text, int64_t owned) {
        return AllOf(testing::Property(&StuffInfo::exText, EndsWith(text)), Field(&StuffInfo::myNum_, owned));
    };
    // The second number is what the player holds, not what is awarded: 2 shards are awarded while
    // 12 are owned. The whole hero shows 0 here, although the record contains 1_card.
    ASSERT_THAT(awards, ElementsAre(award("Rice Wine x 5", 7), award("Lu Bu x 1", 0), award("Lu Bu Shard x 2", 12),
                                    award("Lu Bu Token x 3", 0), award(" Shard x 4", 3)));
    EXPECT_TRUE(awards[1].isWholeCard() && awards[2].isCard() && !awards[3].isWholeCard() && !awards[4].isCard());
    EXPECT_EQ(awards[1].quality_, 1);
    // Outside an award there is no separate amount, so num_ equals the owned count.
    EXPECT_EQ(getStuffInfoById("1_item").num_, 7);
}

TEST_F(Stuff, AwardsAreSortedWithinEachMap) {
    // Each map is sorted by itself and the maps keep their places, so no id of the second map
    // moves ahead of gold. The default order agrees with comparing ids as text, which puts 23_item
    // before 3_item. An empty map adds nothing.
    const Json list = Json::parse(R"([{"1_card": 1, "1_item": 1, "gold": 1}, {}, {"23_item": 1, "3_item": 1}])");
    EXPECT_THAT(idsOf(ComFunc::getAwardData(list)), ElementsAre("1_card", "1_item", "gold", "23_item", "3_item"));
    EXPECT_THAT(idsOf(ComFunc::getAwardData(list, AwardOrder::bestFirst)),
                ElementsAre("gold", "1_item", "1_card", "3_item", "23_item"));
}

TEST_F(Stuff, AwardToastsFollowEachOtherAndEndWithTheScene) {
    ComFunc::showAwardAlert(Json::parse(R"([{"gold": 5, "food": 0}, {"coin": 2, "ticket": 1}])"));
    // The two waits enclose the gap between toasts: after 0.35 seconds only the first has
    // appeared, and by 0.45 the second has too. The zero amount of food gets no toast.
    stage.wait(0.35);
    EXPECT_TRUE(stage.toasted("You received: Gold x 5"));
    EXPECT_FALSE(stage.toasted("You received: Food x 0") || stage.toasted("You received: Diamonds x 2"));
    stage.wait(0.1);
    EXPECT_TRUE(stage.toasted("You received: Diamonds x 2"));

    // The ticket is still waiting for its turn here, so replacing the scene must drop it rather
    // than carry it over.
    the<Director>().replace<Scene>();
    stage.wait(1);
    EXPECT_FALSE(stage.toasted("You received: Sweep Ticket x 1"));
    ComFunc::showAwardAlert(Json::parse(R"([{"coin": 8}])"), AwardWording::redPacket);
    // The comma operator runs two frames first and then passes on the result of the toast check.
    EXPECT_TRUE((stage.frames(2), stage.toasted("Your red packet held: Diamonds x 8")));
}

TEST_F(Stuff, TheToastsOfAClaimStandTogetherToBeRead) {
    ComFunc::showAwardAlert(Json::parse(R"([{"gold": 5, "food": 3, "wood": 2, "iron": 1, "coin": 2}])"));
    stage.wait(3);
    std::vector<Rect> places;
    for (const Label* line : stage.all<Label>())
        if (line->text().starts_with("You received")) places.push_back(line->worldBox());
    // A missing toast must stop the test here, because the loop below would accept a shorter list
    // and, with fewer than two places, would compare nothing.
    ASSERT_EQ(places.size(), 5u);
    for (size_t i = 1; i < places.size(); ++i) EXPECT_LT(places[i].top(), places[i - 1].bottom());
    // Six seconds after the claim the toasts must have gone.
    EXPECT_FALSE(stage.wait(3).shows("toast"));
}

TEST_F(Stuff, SomeRepliesToastTheirAwards) {
    // award_show may be a list of maps or a single map. The request decides what happens to it:
    // MainGetRedGift uses the red packet wording, and BuyBuyGold raises no toast.
    stage.merge(R"({"award_show": [{"soul": 8}]})", Req::StarMakeSoul);
    stage.merge(R"({"award_show": {"statima": 60}})", Req::BuyUseItems);
    stage.merge(R"({"award_show": {"coin": 3}})", Req::MainGetRedGift);
    stage.merge(R"({"award_show": {"gold": 1}})", Req::BuyBuyGold);
    stage.frames(2);
    for (const auto text :
         {"You received: Star Soul x 8", "You received: Stamina x 60", "Your red packet held: Diamonds x 3"})
        EXPECT_TRUE(stage.toasted(text)) << text;
    EXPECT_FALSE(stage.toasted("You received: Gold x 1"));
}

TEST_F(Stuff, GoodsGrowDearerWithEachPurchase) {
    ShopModule goods;
    goods.update(
        Json::parse(R"({"offer": {"1_card_patch": "5"}, "price": {"coin": 7, "gold": 100}, "old_price": {"coin": 90},
        "bought_times": 4, "buy_times_price": {"10": 80, "2": 10, "3": 20, "6": 50}, "buy_times": {"3": 2, "12": 5}, "show_lv": ""})"));
    // The patch offer is stored under the hero's id with exPatch_ set, while the owned count is
    // still that of the patches, 12.
    EXPECT_THAT(std::tie(goods.offerId_, goods.offerNum_, goods.exPatch_, goods.isCard_, goods.stuffInfo_.myNum_),
                FieldsAre("1_card", 5, true, true, 12));
    // Four purchases are already made, so the price is for the fifth. The last step reached is
    // "3", which costs 20 and replaces the base price of 7 coins. The gold price is kept as a
    // second price.
    EXPECT_THAT(std::tie(goods.priceType_, goods.priceNum_, goods.priceType2_, goods.priceNum2_, goods.priceNumOld_),
                FieldsAre("coin", 20, "gold", 100, 90));
    // A step holds until the next one begins: purchase 9 still costs 50, and 99 stays on the last
    // step, 80. Purchase 1 lies before the first step and costs the base 7. Keys must be compared
    // as numbers, since "10" sorts before "2" as text.
    for (const auto& [purchase, price] : {std::pair{1, 7}, {2, 10}, {6, 50}, {9, 50}, {99, 80}})
        EXPECT_EQ(goods.getPriceByTimes(purchase), price) << purchase;
    // The limit is that of the highest listed level not above the player's: 11 still gets the 2 of
    // level 3. Below level 3 there are no purchases.
    for (const auto& [vip, times] : {std::pair{-1, 0}, {2, 0}, {3, 2}, {11, 2}, {16, 5}})
        EXPECT_EQ(goods.getTimesByVip(vip), times) << vip;
    // Gives the next listed level above the current one, or 0 once the last has been reached.
    for (const auto& [vip, withMore] : {std::pair{0, 3}, {3, 12}, {12, 0}})
        EXPECT_EQ(goods.vipWithMore(vip), withMore) << vip;
}
