/*
 * Feeds small messages to a LeaderStage and checks what the leader's equipment makes of them:
 * texts, sums, suit bonuses, power, advice and the red dot. Each test sends a bag of pieces and a
 * deck of worn ids through `own`, then reads the result from `leader()` or from LeaderData. The
 * expected numbers rest on the tables in LeaderStage, so a row changed there can change results
 * here. Later messages may leave the bag out and alter just the deck, the level or the guide step.
 */
#include <gmock/gmock.h>

#include "app/Data/LeaderStage.h"

using namespace testing;
using Advice = LWeaponModule::Advice;

namespace {

// Its only amount is `hp`, which gives a hundredth of that in power. `grades` fill its secondary slots.
Json piece(std::string_view lwid, int hp, const std::vector<int>& grades = {}) {
    std::vector<Json> slots;
    for (const int grade : grades) slots.push_back({{"attr_stage", grade}, {"luck_add", 1}});
    return {{"lwid", lwid}, {"first_attr", {{"hp_add", hp}}}, {"second_attr", Json::array(slots)}};
}

// The bonuses are written from 5 down to 2, so the rising order of the lit lines doesn't come from
// the message. Two and four pieces both give HP, which shows whether the two bonuses add up.
Json suitPiece(std::string_view lwid) {
    return piece(lwid, 1000).with("group_attr", Json::parse(R"({
        "5": {"defence_add": 7}, "4": {"hp_add": 300}, "3": {"attack_add": 10}, "2": {"hp_add": 100}})"));
}

// An empty string in `deck` is a free place, so the length of the deck is the number of places.
void own(LeaderStage& stage, const Json& pieces, const std::vector<Json>& deck) {
    stage.send({{"leader", {{"l_weapons", pieces}, {"l_weapon_deck", Json::array(deck)}}}});
}

std::vector<std::string> litLines(const auto& lines) {
    std::vector<std::string> texts;
    for (const auto& line : lines)
        if (line._activate) texts.push_back(line._text);
    return texts;
}

}  // namespace

TEST(LeaderEquipment, APieceWordsItsAttributesAndItsSuit) {
    LeaderStage stage;
    own(stage,
        {{"a", suitPiece("helm").with("second_attr", piece("", 0, {2, 3, 4})["second_attr"])}, {"?", piece("gone", 1)}},
        {});
    EXPECT_EQ(stage.leader().leadereqlist_.size(), 1);

    const LWeaponModule& helm = *stage.leader().getOneLWeapon("a");
    EXPECT_EQ(helm.firsttext_, "HP:+1000");
    // 1000 HP plus 1 luck from each of the three filled slots.
    EXPECT_EQ(helm.allAdd_, 1003);
    // There are six slots however many the message fills: grades 2, 3 and 4 take the first three.
    // This is an ASSERT because the next lines index into them.
    ASSERT_EQ(helm.second_attr_.size(), 6);
    EXPECT_THAT(helm.second_attr_[2], Optional(FieldsAre(4, "luck_add", 1, "Luck:+1")));
    EXPECT_FALSE(helm.second_attr_[3]);
    // Suit 1 has pieces of the fifth stage for places 1 to 4, so the last line has no piece to
    // name.
    EXPECT_EQ(helm.group_attrtext_.back()._text, "None");
    // 500 is the suit's price for stage 5. The hat below belongs to no suit and gets 99999
    // instead.
    EXPECT_EQ(std::tie(helm.choose_attr_gold_, helm.exchange_attr_gold_), std::tuple(500, 70));
    EXPECT_EQ(LWeaponModule("hat").choose_attr_gold_, 99999);
    EXPECT_THROW(LWeaponModule("gone"), DataError);
}

TEST(LeaderEquipment, SuitsCountWornPiecesOfTheFifthStage) {
    LeaderStage stage;
    const Json pieces{{"helm", suitPiece("helm")},
                      {"mail", suitPiece("mail")},
                      {"gloves", suitPiece("gloves")},
                      {"belt", suitPiece("belt")},
                      {"old", suitPiece("oldHelm")}};
    const auto get = [&](std::string_view id) { return *stage.leader().getOneLWeapon(id); };

    own(stage, pieces, {"old", "mail", "gloves", ""});
    // Three times 1000, plus 100 for two of the suit. The old helm is of stage 4, so it gives its
    // own HP but isn't counted; as a third piece it would bring 10 attack as well.
    EXPECT_EQ(MainStats(stage.leader().getTypeAdd()), (MainStats{.hp = 3100}));
    EXPECT_THAT(get("old").group_attrtexttitle_, FieldsAre("Set   (2/5)", true));
    EXPECT_THAT(litLines(get("old").group_attrtext_), ElementsAre("Mail", "Gloves"));
    // A piece in the bag shows the suit with itself on.
    EXPECT_THAT(litLines(get("belt").group_attrnum_), ElementsAre("2 pieces: HP+100", "3 pieces: ATK+10"));
    EXPECT_NEAR(get("old").epPower_, 31, 1e-9);   // 3100 / 100
    EXPECT_NEAR(get("helm").epPower_, 36, 1e-9);  // in the old one's place: 3100 / 100 + 10 / 2
    EXPECT_NEAR(get("belt").epPower_, 46, 1e-9);  // in the free slot: 4100 / 100 + 10 / 2

    // Four pieces light the 300, but the 100 for two goes on counting in its place.
    own(stage, pieces, {"helm", "mail", "gloves", "belt"});
    EXPECT_THAT(litLines(get("helm").group_attrnum_), Contains("4 pieces: HP+300"));
    // Four times 1000 plus 100. Adding the 300 too would make 4400.
    EXPECT_EQ(MainStats(stage.leader().getTypeAdd()), (MainStats{.attack = 10, .hp = 4100}));
}

TEST(LeaderEquipment, AdvisesOnThePiecesInTheBag) {
    LeaderStage stage;
    // The round brackets matter: this is six slots of grade 3, while braces would make two slots,
    // 6 and 3.
    const std::vector full(6, 3);
    // From 700 to 801 HP is a gain of 1.01 in power, which is enough. From 700 to 800 it is
    // exactly 1, which counts when the spare piece is of a higher stage, as a helm is against a
    // hat. Washing opens at level 40 and looks for an empty slot on the worn piece or a higher
    // grade on the spare one. In the last row the hood's 4 beats the 3s, but it asks for level 45
    // and the helm for 30.
    const struct {
        std::string what;
        int level;
        Json worn, spare;
        Advice advice;
    } cases[] = {
        {"a free place", 30, {}, piece("hat", 1), Advice::wear},
        {"a free place, too early", 29, {}, piece("hat", 1), Advice::none},
        {"stronger", 30, piece("helm", 700), piece("hat", 801), Advice::wear},
        {"as strong", 30, piece("hat", 700), piece("helm", 700), Advice::none},
        {"1 stronger", 30, piece("hat", 700), piece("hat", 800), Advice::none},
        {"1 stronger and finer", 30, piece("hat", 710), piece("helm", 810), Advice::wear},
        {"of a later level", 44, piece("helm", 700), piece("crown", 900), Advice::transfer},
        {"of a level just reached", 45, piece("helm", 700), piece("crown", 900), Advice::wear},
        {"an empty slot", 40, piece("helm", 700, {5}), piece("hood", 1), Advice::wash},
        {"before washing opens", 39, piece("helm", 700, {5}), piece("hood", 1), Advice::none},
        {"too plain to wash", 40, piece("helm", 700, {5}), piece("hat", 1), Advice::none},
        {"a better grade", 40, piece("helm", 700, full), piece("oldHelm", 1, {1, 4}), Advice::wash},
        {"no better grade", 40, piece("helm", 700, full), piece("oldHelm", 1, {3}), Advice::none},
        {"a better grade of a later level", 50, piece("helm", 700, full), piece("hood", 1, {4}), Advice::none},
    };
    for (const auto& [what, level, worn, spare, advice] : cases) {
        stage.property({{"lv", level}});
        // Each round replaces the bag and deck of the round before. With nothing worn, the deck
        // still has one free place.
        own(stage, {{"worn", worn}, {"spare", spare}}, {worn.exists() ? "worn" : ""});
        EXPECT_EQ(stage.leader().getOneLWeapon("spare")->nowearstate_, advice) << what;
        // The dot is for `wear` alone; advice to transfer or wash leaves it dark.
        EXPECT_EQ(the<LeaderData>().getRedTip(), advice == Advice::wear) << what;
    }
}

TEST(LeaderEquipment, ANewLevelAllowsWhatHasWaitedInTheBag) {
    LeaderStage stage{29};
    own(stage, {{"hat", piece("hat", 1)}}, {""});
    EXPECT_FALSE(the<LeaderData>().getRedTip());
    // No bag is sent here, so the dot has to follow the level by itself.
    stage.property({{"lv", 30}});
    EXPECT_TRUE(the<LeaderData>().getRedTip());
    EXPECT_THAT(the<LeaderData>().getWillEqArray({1}), SizeIs(1));
}

TEST(LeaderEquipment, ChoosesAndSortsWhatToWear) {
    LeaderStage stage{44};
    LeaderData& store = the<LeaderData>();
    own(stage,
        {{"hat", piece("hat", 900)},
         {"weak", piece("helm", 10)},
         {"strong", piece("helm", 20)},
         {"crown", piece("crown", 15)},
         {"mail", piece("mail", 1)}},
        {"mail", ""});
    // Stage goes before power: the hat has 900 HP but is of stage 2, and loses to a helm with 20.
    // Nothing fits place 3, so it is left out of the result.
    EXPECT_THAT(store.getWillEqArray({1, 3}), ElementsAre(Pair(1, stage.leader().getOneLWeapon("strong"))));
    EXPECT_EQ(store.getNumByLwid("helm"), 2);
    const auto is = [](std::string id) { return Field(&LWeaponModule::ulweapon_, id); };
    // Stage 5 comes first, by falling HP of 20, 15 and 10, then the hat. The mail is worn and so
    // is missing.
    EXPECT_THAT(stage.leader().getEqTeamWithOutDeck(), ElementsAre(is("strong"), is("crown"), is("weak"), is("hat")));
    EXPECT_THAT(stage.leader().AddEqTeam("hat"), Optional(ElementsAre("mail", "hat")));

    stage.merge(R"({"leader": {"l_weapon_deck": ["hat"]}})");
    // The only place holds the hat, which a helm may replace because both have `pos` 1. The mail
    // has `pos` 2 and finds neither its like nor a free place, so it gets no deck.
    EXPECT_THAT(stage.leader().AddEqTeam("weak"), Optional(ElementsAre("weak")));
    EXPECT_FALSE(stage.leader().AddEqTeam("mail"));

    EXPECT_TRUE(store.getRedTip());
    stage.property({{"next_guide_step", 3}});
    EXPECT_FALSE(store.getRedTip());
}

TEST(LeaderEquipment, SoldPiecesGoEvenFromTheDeck) {
    LeaderStage stage;
    own(stage, {{"a", piece("helm", 10)}, {"b", piece("mail", 20)}}, {"a", "b"});
    // The reply names just the sold id, which has to leave the deck as well as the bag: the HP
    // falls from 30 to 20.
    stage.merge(R"({"api_return": {"del_ulwids": ["a"]}})", Req::LeaderSellLWeapons);
    EXPECT_FALSE(stage.leader().getEqTeamWithPos(1));
    EXPECT_EQ(stage.leader().getTypeAdd().hp, 20);
}
