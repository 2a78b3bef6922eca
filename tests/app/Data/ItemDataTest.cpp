/*
 * Feeds server blocks into the client's item store and checks the counts, list orders, bonuses and
 * red dots that follow from them. Two fixtures replace the item, hero and weapon tables with small
 * ones, so each expected value can be worked out from the rows shown here. Tests call own() or
 * stage.merge() and then read the store. Dots also depend on the player's level, the guide step
 * and the session's HASLOGIN flag, which tests set directly.
 */
#include <gmock/gmock.h>

#include "app/Data/Dict/DICT.h"
#include "app/Data/Items/ItemData.h"
#include "app/Data/Player/UserData.h"
#include "app/TestStage.h"

using namespace testing;

namespace {

// The references to the store and the user stay bound for the whole test, so changes made by later
// merges show through them. The stage is declared first because both are looked up once it exists.
struct ItemStore : Test {
    TestStage stage;
    ItemData& items = the<ItemData>();
    UserModule& user = the<UserData>().getUserInfo();

    // The quality of 3_item is text on purpose, to provoke a log entry. 5_gem and 2_box carry a
    // minimum level, and 3_fashion belongs to another leader, so each of them can be held and
    // still not count.
    ItemStore() {
        stage.setTable("itemconfig", R"({
            "2_item": {"quality": 2}, "10_item": {"quality": 2}, "7_item": {"quality": 5}, "96_item": {}, "1_ore": {},
            "1_box": {"quality": 3}, "2_box": {"quality": 3, "min_user_lv": 10}, "3_item": {"quality": "high"},
            "1_gem": {"type": "blue", "gem_lv": 1, "offer": {"hp_add": 100}},
            "2_gem": {"type": "green", "gem_lv": 1},
            "3_gem": {"type": "red", "gem_lv": 3, "offer": {"attack_add": 30},
                      "gem_card_offer": {"ctype": 2, "attr": "hp", "num": 0.25}},
            "4_gem": {"type": "red", "gem_lv": 4, "offer": {"attack_add": 40}, "gem_card_offer": {}},
            "5_gem": {"type": "red", "gem_lv": 5, "min_user_lv": 50},
            "1_fashion": {"quality": 5, "type": "city", "offer": {"hp_add_pre": 0.5}},
            "2_fashion": {"quality": 3, "belong": "1_leader", "offer": {"hp_add_pre": 0.25, "attack_add_pre": 0.07},
                          "other_message": {"extra_award": 0.1}},
            "3_fashion": {"quality": 3, "belong": "2_leader", "offer": {"hp_add_pre": 4}, "other_message": ""}})");
        stage.setTable("decorationshole", R"({"2": {"1": {"type": "red", "decoration_lv": 1, "user_lv": 1},
                                                    "2": {"type": "blue", "decoration_lv": 20, "user_lv": 30}}})");
        user.leader_id_ = "1_leader";
    }

    // Takes the members of the item block without the braces. The block stands for everything
    // owned, so an id left out drops to zero.
    void own(const std::string& counts) { stage.merge(R"({"item": {)" + counts + "}}"); }
    // Dereferences the lookup, which gives null for an id that was never owned. Own the item at
    // least once before asking for it.
    const ItemModule& item(std::string_view id) { return *items.getAllUserItemsByItemId(id); }
    static std::vector<std::string> ids(const ItemData::Items& list) {
        std::vector<std::string> names;
        for (const ItemModule* entry : list) names.push_back(entry->item_id_);
        return names;
    }

    // Each hole holds a gem id, 0 when it is open and empty, or -1 when it is locked.
    void wearGodWeapon(const std::string& holes) {
        stage.merge(R"({"god_weapons": {"lgw_deck": "u", "god_weapons": {"u": {"lgw_id": "1_lgweapon", "hole": [)" +
                    holes + "]}}}}");
    }
    // The record goes to decoration 2, the one with a row in the decorationshole table above.
    void wearDecoration(const std::string& record) {
        stage.merge(R"({"leader": {"decorations": {"2": {)" + record + "}}}}");
    }
};

struct ShardsAndTokens : ItemStore {
    ShardsAndTokens() {
        // Lays the given members over a row of the real table, so fields that no test here cares
        // about keep their usual values.
        const auto changed = [](const Json& row, std::string_view members) { return row.with(Json::parse(members)); };
        const Json hero = changed(the<DICT>().getBaseCardByCid("1_card"),
                                  R"({"name": "Hero", "card_patch": 10, "patch_gold": 100, "init_star": 2})");
        const Json weapon = changed(the<DICT>().getAllBaseEquip().items()[0],
                                    R"({"weapon_patch": 5, "patch_gold": 0, "quality": 3, "pinji": 1})");
        stage.setTable(
            "cardconfig",
            Json{{"9_card", hero}, {"12_card", hero}, {"110_card", hero}, {"5_card", hero.with("init_star", 4)}}
                .dump());
        stage.setTable(
            "weaponconfig",
            Json{{"1_weapon", weapon}, {"2_weapon", weapon.with("pinji", 2)}, {"3_weapon", weapon.with("quality", 4)}}
                .dump());
    }

    // Writes the list in store order, with an exclamation mark after each entry whose isRed_ is
    // set, so one string checks both order and dots.
    std::string listed() {
        std::string line;
        for (const Shards& shards : items.getAllPatch()) line += shards.id_ + (shards.isRed_ ? "! " : " ");
        return line;
    }
};

}  // namespace

TEST_F(ItemStore, ABlockIsASnapshotOfAllThatIsOwned) {
    EXPECT_EQ(items.getAllUserItemsByItemId("2_item"), nullptr);
    EXPECT_EQ(items.getGemMaxLv().allowed, 0);

    // The count of 2_item is sent as text and must still read as 5. 404_item has no row in the
    // table and 3_item has a quality that isn't a number; both must be named in the log without
    // stopping the rest of the block.
    own(R"("404_item": 1, "3_item": 1, "2_item": "5", "10_item": 1, "7_item": 9, "96_item": 1, "1_box": 1, "1_ore": 1, "1_gem": 1)");
    const ItemModule& held = item("2_item");
    EXPECT_EQ(held.num_, 5);
    // The higher quality comes first, so 1_box leads and 96_item, which has none, ends the list.
    // Of the two items with quality 2, 10_item precedes 2_item.
    EXPECT_THAT(ids(items.getBoxItem()), ElementsAre("1_box", "10_item", "2_item", "96_item"));
    EXPECT_THAT(stage.log(), AllOf(HasSubstr("404_item"), HasSubstr("/3_item/quality")));

    // A reply without an item block changes nothing, whereas an empty block takes everything away.
    // The entry itself must outlive that, because held still refers to it and is read as zero.
    stage.merge("{}");
    EXPECT_EQ(held.num_, 5);
    own("");
    EXPECT_EQ(held.num_, 0);
    EXPECT_THAT(items.getBoxItem(), IsEmpty());
    EXPECT_THAT(items.getMyGem(), IsEmpty());
}

TEST_F(ItemStore, OnlyBoxesGainedAfterTheLoginAreNew) {
    own(R"("2_box": 1)");
    own(R"("2_box": 2)");
    the<Session>().HASLOGIN = true;
    // 2_item appears for the first time here, but this is the first block after HASLOGIN is set
    // and only records counts. 2_box needs level 10, so openTip_ stays off and the dots in this
    // test come from isNew_ alone.
    own(R"("2_box": 2, "2_item": 1)");
    EXPECT_FALSE(item("2_box").isNew_ || item("2_item").isNew_ || item("2_box").openTip_ || items.getRedTip());

    own(R"("2_box": 3)");
    // Using boxes up must not clear the mark: the gain from 2 to 3 made it new, and the fall to 1
    // leaves it so.
    own(R"("2_box": 1)");
    EXPECT_TRUE(item("2_box").isNew_ && items.getRedTip()) << "until the bag clears them";
    items.setBoxItemNewTip(false);
    items.setBoxItemRedTip(false);
    EXPECT_FALSE(item("2_box").isNew_ || items.getRedTip());

    own("");
    own(R"("2_box": 1)");
    EXPECT_TRUE(item("2_box").isNew_) << "gone and won again";
}

TEST_F(ItemStore, ABoxThatCanBeOpenedOrADrawTicketLightsTheBag) {
    the<Session>().HASLOGIN = true;
    own(R"("1_box": 1)");
    EXPECT_FALSE(item("1_box").isNew_) << "the first block only records counts";
    EXPECT_TRUE(item("1_box").openTip_ && items.getBoxItemRedTip());
    items.setBoxItemRedTip(false);
    EXPECT_FALSE(items.getBoxItemRedTip());

    // For 1_box, setting the flag to false puts the dot out. A held 96_item lights it again
    // whatever the flag says.
    own(R"("96_item": 1)");
    items.setBoxItemRedTip(false);
    EXPECT_TRUE(items.getBoxItemRedTip());
}

TEST_F(ItemStore, SpareFashionsOfThisLeaderCountOnceEach) {
    // Three copies of 1_fashion add their 0.5 once, and 2_fashion adds 0.25, which makes hp 0.75.
    // 3_fashion belongs to 2_leader and is neither listed nor counted.
    own(R"("1_fashion": 3, "2_fashion": 1, "3_fashion": 1)");
    EXPECT_THAT(items.getFashion(),
                ElementsAre(Field(&ItemModule::item_id_, "2_fashion"), Field(&ItemModule::num_, 3)));
    EXPECT_EQ(items.getTotalFashionData(), (MainStats{.attack = 0.07, .hp = 0.75}));
    EXPECT_THAT(item("2_fashion").fashionAddTab_, ElementsAre("Unworn: ATK +7%", "Unworn: HP +25%"));

    // One of the two 1_fashion copies is now worn, which leaves one spare and its 0.5. The only
    // 2_fashion is worn, so it leaves the list. The worn pair gives 0.5 + 0.25 = 0.75.
    stage.merge(R"({"item": {"1_fashion": 2, "2_fashion": 1},
                    "property": {"leader": "1_leader", "city_fashion": "1_fashion", "leader_fashion": "2_fashion"}})");
    EXPECT_EQ(items.getTotalFashionData().hp, 0.5) << "although items are merged before what is worn";
    EXPECT_THAT(items.getFashion(), ElementsAre(Field(&ItemModule::num_, 1)));
    EXPECT_EQ(items.getFashionAddPer().hp, 0.75);
    // With ids passed in, the bonus is that of the named fashions, not of the worn ones, and the
    // owner isn't checked: 3_fashion gives its 4 although it belongs to 2_leader.
    EXPECT_EQ(items.getFashionAddPer("3_fashion", "").hp, 4);
}

TEST(Fashions, PromiseTheExpeditionOnlyWhereThereIsOne) {
    // The setting is given when the stage is made, so each edition gets a stage of its own. With
    // level 1 the list ends at the unworn bonus; with level 2 a worn bonus follows it.
    for (const auto& [edition, last] : {std::pair{1, "Unworn: HP +3%"}, {2, "Worn: Expedition +5%"}}) {
        const TestStage stage{{.settings = {.featureLevel = edition}}};
        EXPECT_EQ(ItemModule("1_fashion").fashionAddTab_.back(), last);
    }
}

TEST_F(ItemStore, GemsAreListedByLevelAndColour) {
    own(R"("1_gem": 1, "2_gem": 1, "3_gem": 1)");
    // The level decides first, which puts 3_gem at the front. 2_gem and 1_gem share level 1 and
    // are ordered by colour, green before blue.
    EXPECT_THAT(ids(items.getMyGem()), ElementsAre("3_gem", "2_gem", "1_gem"));
    // Both numbers come from the table and not from the owned gems, whose best is level 3. The
    // first is the highest level there is, the second the highest this player may use; 5_gem asks
    // for player level 50.
    EXPECT_THAT(items.getGemMaxLv(), FieldsAre(5, 4));
    user.lv_ = 50;
    EXPECT_THAT(items.getGemMaxLv(), FieldsAre(5, 5));
}

TEST_F(ItemStore, SetGemsAddUpOverTheGodWeaponAndTheDecorations) {
    // Nothing is left in the bag, so the sums below can only come from gems set in holes.
    own("");
    wearGodWeapon(R"("3_gem", 0, -1, "1_gem")");
    wearDecoration(R"("lv": 1, "hole": ["4_gem", "3_gem"])");
    // Attack is 30 + 40 + 30 from the two 3_gem and the 4_gem, and hp is 100 from 1_gem. The 0 and
    // -1 holes add nothing.
    EXPECT_EQ(items.getGemLeaderAdd(), (MainStats{.attack = 100, .hp = 100}));
    // Holes passed as an argument replace the worn ones, so only the 40 of 4_gem counts.
    EXPECT_EQ(items.getGemLeaderAdd({{"4_gem"}}), MainStats{.attack = 40});
    const GemHeroAdd bonus{2, "hp", 0.25};
    // 3_gem is set twice and its bonus is listed twice, not merged. The empty gem_card_offer of
    // 4_gem adds no entry.
    EXPECT_THAT(items.getGemHeroAdd(), ElementsAre(bonus, bonus));
}

TEST_F(ItemStore, TheGodWeaponsDotWantsABetterGemOrANewColour) {
    // A 4_gem beats the red 3_gem that is set, and a blue 1_gem can go into the open hole. A
    // second 3_gem is neither better nor a new colour. 1_gem has no place when the other hole is
    // filled or locked, and 5_gem is better but asks for player level 50.
    const std::tuple<std::string, std::string, bool> cases[] = {
        {R"("3_gem", 0)", "4_gem", true},        {R"("3_gem", 0)", "1_gem", true},   {R"("3_gem", 0)", "3_gem", false},
        {R"("3_gem", "2_gem")", "1_gem", false}, {R"("3_gem", -1)", "1_gem", false}, {R"("3_gem", 0)", "5_gem", false},
    };
    for (const auto& [holes, gem, red] : cases) {
        own('"' + gem + "\": 1");
        wearGodWeapon(holes);
        EXPECT_EQ(items.checkGemRedTip(), red) << gem << " for " << holes;
    }
    // The weapon still has the holes of the last case, so this repeats the first case, which was
    // red, and only the guide step differs.
    own(R"("4_gem": 1)");
    user.next_guide_step_ = 37;
    EXPECT_FALSE(items.checkGemRedTip()) << "the mine is closed";
}

TEST_F(ItemStore, ADecorationsDotWantsAGemOfItsColourOrAHoleToUnlock) {
    // Hole 1 takes red gems; hole 2 takes blue ones and opens at decoration level 20 and player
    // level 30. The owned 4_gem fits or improves hole 1 in the first two cases, while the green
    // 2_gem fits neither hole. Later cases turn on the unlock: it is refused while need_break is
    // set, at player level 29, and for a third hole, which has no row.
    const std::tuple<std::string, int, bool> cases[] = {
        {R"("lv": 1, "hole": [0, -1])", 30, true},
        {R"("lv": 1, "hole": ["3_gem", -1])", 30, true},
        {R"("lv": 1, "hole": ["4_gem", 0, 0])", 30, false},
        {R"("lv": 20, "need_break": true, "hole": ["4_gem", -1])", 30, false},
        {R"("lv": 20, "hole": ["4_gem", -1])", 30, true},
        {R"("lv": 20, "hole": ["4_gem", -1])", 29, false},
        {R"("lv": 20, "hole": ["4_gem", 0, -1])", 30, false},
    };
    own(R"("4_gem": 1, "2_gem": 1)");
    for (const auto& [record, level, red] : cases) {
        wearDecoration(record);
        user.lv_ = level;
        EXPECT_EQ(items.checkGemRedDec(2), red) << record << " at level " << level;
        EXPECT_EQ(items.checkGemRedTip(), red);
    }
}

TEST_F(ShardsAndTokens, ShardsThatCanBeMadeWithThisRepliesGoldComeFirst) {
    stage.merge(
        R"({"card_patch": {"5_card_patch": 1, "12_card_patch": 9, "9_card_patch": 9, "110_card_patch": "10", "404_card_patch": 1},
                    "weapon_patch": {"1_weapon_patch": 4, "2_weapon_patch": 1, "3_weapon_patch": 1}, "property": {"gold": 99}})");
    // With 99 gold nothing can be made, as a hero costs 100. 5_card leads with its 4 stars, then
    // 110_card with the most shards, and the equal 9_card and 12_card go by number. For weapons
    // quality decides before pinji, and pinji before the number of shards, so 2_weapon with 1
    // precedes 1_weapon with 4.
    EXPECT_EQ(listed(), "5_card 110_card 9_card 12_card 3_weapon 2_weapon 1_weapon ");
    EXPECT_EQ(items.returnCardPatchNumById("12_card"), 9);
    EXPECT_EQ(items.returnCardPatchNumById("12_card_patch"), 9);
    EXPECT_EQ(items.getAllUserCardPatchById("12_card")->fullName(), "Hero Shard");
    EXPECT_FALSE(items.getRedTip());

    // The weapon block replaces the earlier one, so 2_weapon is gone, while the hero shards aren't
    // sent and stay. One more gold makes 110_card affordable, and 1_weapon has its 5 shards and
    // costs nothing.
    stage.merge(R"({"weapon_patch": {"1_weapon_patch": 5, "3_weapon_patch": 1}, "property": {"gold": 100}})");
    EXPECT_EQ(listed(), "110_card! 5_card 9_card 12_card 1_weapon! 3_weapon ");
    EXPECT_TRUE(items.getCardPatchItemRedTip() && items.getWeaponPatchItemRedTip());
    user.next_guide_step_ = 6;
    EXPECT_FALSE(items.getRedTip()) << "recruiting is closed";
}

TEST_F(ShardsAndTokens, TokensOfOtherHeroesStay) {
    the<Session>().HASLOGIN = true;
    // The first call only sets the counts, so nothing is new even though HASLOGIN is set. A count
    // of zero gives no entry, which is why 5_card is not in the list below.
    items.addCardMessageWithTab({{"12_card_message", 2}, {"9_card_message", 1}, {"5_card_message", 0}});
    EXPECT_FALSE(items.getMessageItemRedTip());

    items.addCardMessageWithTab({{"110_card_message", 2}});
    // Unlike an item block, a call changes only the heroes it names. Sending the same count again
    // neither clears the mark on 110_card nor sets one on 9_card.
    items.addCardMessageWithTab({{"110_card_message", 2}, {"9_card_message", 1}});
    const auto token = [](std::string id, bool isNew) {
        return AllOf(Field(&HeroTokens::id_, id), Field(&HeroTokens::isNew_, isNew));
    };
    EXPECT_THAT(items.getMessageItem(),
                ElementsAre(token("110_card", true), token("12_card", false), token("9_card", false)));
    EXPECT_EQ(items.getMessageItem()[0]->fullName(), "Hero Token");
    EXPECT_TRUE(items.getMessageItemRedTip());

    items.addCardMessageWithTab({{"110_card_message", 0}, {"12_card_message", 0}, {"9_card_message", 0}});
    EXPECT_FALSE(items.getMessageItemRedTip());
}

TEST_F(ShardsAndTokens, ComposingTokensKeepsWhatItGave) {
    // The award is kept because it came with this request. The second reply has an award_show of
    // its own, but it doesn't answer a CardCardCraft2 and so must not overwrite it.
    stage.merge(R"({"award_show": {"9_card_message": 1}})", Req::CardCardCraft2);
    stage.merge(R"({"award_show": {"gold": 1}})");
    EXPECT_EQ(items.getComMessageData().dump(), R"([{"9_card_message":1}])");
}
