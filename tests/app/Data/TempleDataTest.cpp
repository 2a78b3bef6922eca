/*
 * Feeds replies into the temple store and checks the states of gods, the items that can be
 * composed, the tips, star costs, the deck and the awards of the trial. Small tables replace the
 * game's own, so each expected result can be worked out from the fixture. Tips are stored results:
 * a reply with god data refreshes them, while a change of items alone, or of the guide step behind
 * the deck tip, needs a call to the matching setter.
 */
#include <gmock/gmock.h>

#include "app/Data/Player/UserData.h"
#include "app/Data/Temple/TempleData.h"
#include "app/Data/Temple/TempleItemData.h"
#include "app/TestStage.h"

using namespace testing;

namespace {

// The references point at the shared stores, so they see each merge without being fetched again.
// The stage comes first because those stores are used with it in place.
struct TempleStore : Test {
    TestStage stage;
    TempleData& temple = the<TempleData>();
    TempleItemData& offerings = the<TempleItemData>();
    int& guideStep = the<UserData>().getUserInfo().next_guide_step_;

    TempleStore() {
        // 1_god needs two items at level 1 and one at level 2, and has no level 3, which makes 2
        // its highest level.
        stage.setTable("godconfig", R"({
            "1_god": {"open_lv": 0, "gitem_lv": {"1": ["1_gitem", "3_gitem"], "2": ["1_gitem"]}},
            "2_god": {"open_lv": 30}, "5_god": {"open_lv": 31}})");
        // Item 3 is made from two of item 1 and one of item 2, and item 4 builds on item 3. Items
        // 5 and 6 need each other, and item 7 needs one that has no row. A missing recipe is
        // written as none or left out.
        stage.setTable("gostitem", R"({
            "1_gitem": {"cost": "none", "need_gold": "", "get_way": "none"}, "2_gitem": {},
            "3_gitem": {"cost": {"1_gitem": 2, "2_gitem": "1"}}, "4_gitem": {"cost": {"3_gitem": 5, "1_gitem": 2}},
            "5_gitem": {"cost": {"6_gitem": 1}}, "6_gitem": {"cost": {"5_gitem": 1}}, "7_gitem": {"cost": {"404_gitem": 1}}})");
        stage.setTable("godstar", R"({"1_god": {"2": {"cost": {"2_gitem": "4"}}, "3": {}}})");
    }

    // Replaces the whole stock: an item left out of counts is held 0 times afterwards.
    void hold(const std::string& counts) { stage.merge(R"({"gitem": {)" + counts + "}}"); }
    void mergeGods(const std::string& block) { stage.merge(R"({"god": {)" + block + "}}"); }
    void ownFirstGod(const std::string& record) {
        mergeGods(R"("current_god": "1_god", "gods": {"1_god": {)" + record + "}}");
    }
    GodState state(std::string_view id) { return temple.getAllUserTempleByUtid(id)->getState(); }
    std::string composable() {
        std::string numbers;
        // One character is enough to identify an item, because the ids in the fixture's table
        // start with a single digit.
        for (const auto& [id, item] : offerings.getAllUserTempleItems())
            if (item.iscom_) numbers += id[0];
        return numbers;
    }
};

}  // namespace

TEST_F(TempleStore, TheTrialWakesGodsAndOnlyOwnedOnesAddStats) {
    EXPECT_EQ(state("1_god"), GodState::locked);
    // The two higher gods mark the border: at current_lv 11 a god with open_lv 30 can be called,
    // and one with 31 stays locked. The reply also names gods without a row in the table, which
    // must do no harm to the others.
    mergeGods(R"("current_god": "4_god", "current_lv": 11, "clear_status": 1, "gods": {
        "404_god": {}, "1_god": {"lv": 2, "gitem": ["1_gitem"], "hero_add": {"hp_add": 50, "attack_add": 4}}})");
    EXPECT_THAT((std::array{state("1_god"), state("2_god"), state("5_god")}),
                ElementsAre(GodState::owned, GodState::callable, GodState::locked));
    EXPECT_EQ(temple.getTempleNum(), 2);
    EXPECT_EQ(temple.getAttributes(), (MainStats{.attack = 4, .hp = 50}));
    EXPECT_EQ(temple.getClearStatus(), ClearStatus::possible);
    EXPECT_TRUE(temple.getRedTip()) << "a god can be called";
    EXPECT_FALSE(temple.getRedTip("1_god"));
    // At this guide step the tip is held back, although 2_god can still be called.
    guideStep = 7;
    EXPECT_FALSE(temple.getRedTip());
}

TEST_F(TempleStore, RecipesAreFollowedWithoutSharingOutTheStock) {
    // Item 3 uses up both of item 1, yet item 4 also counts as composable with the same two. Each
    // ingredient is checked against the full stock, not against what another recipe would leave.
    hold(R"("1_gitem": 2, "2_gitem": "1")");
    EXPECT_EQ(composable(), "1234");
    // Five of item 3 are enough for item 4, but it also needs two of item 1, and only one is held.
    hold(R"("1_gitem": 1, "3_gitem": 5)");
    EXPECT_EQ(composable(), "13");
    EXPECT_EQ(offerings.returnTempleItemNumById("2_gitem"), 0);
    // Item 6 is held, so item 5 can be made from it. The search must also come to an end although
    // the two recipes refer to each other.
    hold(R"("6_gitem": 1)");
    EXPECT_EQ(composable(), "56") << "a recipe that leads back to itself";
}

TEST_F(TempleStore, TipsSayWhatAGodCanDoOrWaitsFor) {
    // The empty second slot waits for 3_gitem, which is neither held nor composable yet, so it has
    // a green tip and no red one.
    ownFirstGod(R"("lv": 1, "gitem": ["1_gitem", ""])");
    EXPECT_TRUE(temple.getGreenTip("3_gitem"));
    EXPECT_FALSE(temple.getGreenTip("1_gitem") || temple.getRedTip());

    // This is just enough to compose 3_gitem. Once the tips are refreshed, red takes the place of
    // green.
    hold(R"("1_gitem": 2, "2_gitem": 1)");
    EXPECT_FALSE(temple.getRedTip()) << "god items alone change no tip";
    temple.setAllRedTip();
    EXPECT_TRUE(temple.getRedTip("1_god"));
    EXPECT_FALSE(temple.getGreenTip("3_gitem") || temple.getLvUpRedTip("1_god"));

    hold("");
    // The god's tip must already count the item that arrives in the same reply.
    stage.merge(R"({"gitem": {"3_gitem": 1}, "god": {"gods": {"1_god": {"gitem": ["1_gitem", ""]}}}})");
    EXPECT_TRUE(temple.getRedTip("1_god")) << "as at the login, which brings both at once";

    ownFirstGod(R"("gitem": ["1_gitem", "3_gitem"])");
    EXPECT_TRUE(temple.getLvUpRedTip("1_god"));
    ownFirstGod(R"("lv": 2, "gitem": ["1_gitem"])");
    EXPECT_FALSE(temple.getRedTip()) << "at its highest level";
}

TEST_F(TempleStore, AStarNeedsItsWholeCost) {
    hold(R"("2_gitem": 3)");
    // The fields are the item, the amount needed, the amount held and whether that is enough: 3 of
    // 4 is not.
    EXPECT_THAT(temple.getTempleStarInfoByGidAndStar("1_god", 2), Optional(FieldsAre("2_gitem", 4, 3, false)));
    // A star without a cost gets a placeholder with an amount that the stock cannot meet, whereas
    // star 4 has no row and gives no value at all.
    EXPECT_THAT(temple.getTempleStarInfoByGidAndStar("1_god", 3), Optional(FieldsAre("error", 9999999, 0, false)));
    EXPECT_FALSE(temple.getTempleStarInfoByGidAndStar("1_god", 4));
    hold(R"("2_gitem": 4)");
    ownFirstGod(R"("star": 1)");
    EXPECT_TRUE(temple.getStarRedTip("1_god"));
}

TEST_F(TempleStore, TheDeckGrowsWithTheGuide) {
    const std::string gods = R"("gods": {"2_god": {"lv": 4, "star": 2}, "5_god": {}}, "god_deck": )";
    guideStep = 25;
    mergeGods(gods + R"(["", "", ""])");
    EXPECT_TRUE(temple.getCfgRedTip());
    mergeGods(gods + "[]");
    EXPECT_TRUE(temple.getCfgRedTip()) << "as it was";
    // One placed god satisfies the deck at step 25, although 5_god is owned and two slots are
    // empty.
    mergeGods(gods + R"(["2_god", "", ""])");
    EXPECT_FALSE(temple.getCfgRedTip());

    // The guide step is written straight into the player's record, so the deck tip has to be
    // recomputed by hand.
    guideStep = 26;
    temple.setCfgRedTip();
    EXPECT_TRUE(temple.getCfgRedTip());
    mergeGods(gods + R"(["2_god", "", "5_god"])");
    // At this step the third slot is not used, so 5_god is left out although the reply names it.
    // Level and star come from the gods block of the same reply.
    EXPECT_THAT(temple.getTempleDeckData(), ElementsAre(DeckGod{"2_god", 4, 2}));
    EXPECT_FALSE(temple.addTempTempleDeck("1_god"));
    EXPECT_TRUE(temple.addTempTempleDeck("2_god") && temple.addTempTempleDeck("1_god"));
    EXPECT_EQ(temple.getTempTempleDeckPos("1_god"), 2);
    EXPECT_EQ(temple.getTempTempleDeckPos("2_god"), 0);

    guideStep = 0;
    temple.setCfgRedTip();
    EXPECT_EQ(temple.getMaxTempNum(), 3);
    EXPECT_FALSE(temple.getCfgRedTip()) << "no god is left to place";
}

TEST_F(TempleStore, TrialRepliesKeepTheirOwnAwards) {
    stage.merge(R"({"god": {"deck": {"pos_1": "1_card"}}, "api_return": {"won": 1}})", Req::GodEnd);
    EXPECT_EQ(temple.getGodDeck()["pos_1"].toText(), "1_card");
    stage.merge(R"({"room_info": {"can_clear": 3}, "api_return": {"swept": 1}})", Req::GodClear);
    // Checked after both replies, to show that the awards of the second have not replaced those of
    // the first.
    EXPECT_EQ(temple.getDunAwardData(), (Json{{"won", 1}}));
    EXPECT_EQ(temple.getClearAwardData(), (Json{{"swept", 1}}));
    EXPECT_EQ(temple.getRoomInfo()["can_clear"].toInt(), 3);
}
