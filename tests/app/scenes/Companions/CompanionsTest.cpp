/*
 * Plays the companions screen on a TestStage and compares what it shows, what it sends and what
 * the account has saved. The helpers prepare an account, open HaremLayer and read one companion
 * back. The screen rows show the layer in several states, and the actions pair one tap with the
 * amounts promised, the request and the saved outcome. The tests after them follow longer courses:
 * held feeding, renaming, the guide that starts in the city, and the shop.
 */
#include "app/Common/Figures/PetFigure.h"
#include "app/Data/Companions/HaremData.h"
#include "app/Data/Shops/ShopData.h"
#include "app/Network/Sender.h"
#include "app/Openers/City.h"
#include "app/PromisedAction.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/City/CityStage.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/Newbie/Pupil.h"
#include "app/scenes/UI/Companions/HaremLayer.h"
#include "server/families/leader/Leader.h"

namespace {

// Feeding stops at this experience: what goes beyond it is cut off, and a companion who has it
// takes no more food.
constexpr int64_t topExp = 24708;  // of the first companion

const TestStage::Options withCompanions{.settings = {.featureLevel = 3}};

// Builds a change that is applied later, so the lambda copies its arguments. It assigns the whole
// entry, which lets a hindrance put topExp over the experience that hostWith gave before.
TestAccount::Change joined(std::string id, int64_t exp, int status = 0) {
    return [=](Account& player, const Content&) {
        player.state<Leader>().companions[id] = {.exp = exp, .status = status, .unlocked = true};
    };
}

// Her favourite "4_delicacy" is worth 150 to her.
TestAccount hostWith(int64_t dishes, int64_t exp = 1) {
    return account().lv(50).with(joined("1_beauty", exp)).stuff("4_delicacy", dishes);
}

// Returns a copy, so call it again after each action to see the new state.
Leader::Companion saved(TestStage& stage, const std::string& id = "1_beauty") {
    return stage.savedAccount().state<Leader>().companions[id];
}

void openCourt(TestStage& stage) {
    stage.open<HaremLayer>();
}

// Settles after each tap, so that a dialog opened by one name is there for the next. An empty list
// just opens the screen. The names are kept as pointers and must outlive the returned Play, as
// string literals do.
PromisedAction::Play after(std::vector<const char*> names) {
    return [names](TestStage& stage) {
        openCourt(stage);
        for (const char* name : names) stage.tap(name).settle();
    };
}

// Leaves the finger down; the caller ends the touch with release() or by moving away.
void hold(TestStage& stage, const char* food, double seconds) {
    stage.press(Stage::middleOf(stage.get(food))).wait(seconds);
}

}  // namespace

SCREENS(Companions) {
    ScreenRows rows{{.name = "Companions", .reach = after({}), .player = account().full()},
                    {.name = "Companions-invite", .reach = after({"3_beauty"}), .player = account().full()},
                    {.name = "Companions-question", .reach = after({"btnUnlock"})},
                    {.name = "Companions-tooEarly", .reach = after({"2_beauty"}), .player = account().lv(44)},
                    {.name = "Companions-rename", .reach = after({"btnRename"}), .player = hostWith(0, topExp)}};
    for (ScreenRow& row : rows) row.featureLevel = 3;
    return rows;
}

ACTIONS(Companion) {
    const auto notJoined = [](Account& player, const Content&) { player.state<Leader>().companions.clear(); };
    // The inner lambdas copy food and exp because they run after this call has returned. Two
    // dishes are in stock and one tap uses one; from 1 experience, a favourite leads to 151.
    const auto feeding = [&](const char* name, const char* food, int64_t exp) {
        return PromisedAction{.name = name,
                              .player = hostWith(0).stuff(food, 2),
                              .reach = openCourt,
                              .promise =
                                  [=](TestStage& stage) {
                                      // The tapped node lies two levels below its cell, and the
                                      // label with the gain is looked up from that cell.
                                      Node& cell = *stage.get(food).parent()->parent();
                                      EXPECT_THAT(dynamic_cast<Label&>(*cell.seek("foodName")).text(),
                                                  testing::EndsWith(" +" + std::to_string(exp)));
                                      return Amounts{{food, -1}};
                                  },
                              .act = [=](TestStage& stage) { stage.tap(food); },
                              .request = Req::UseDelicacy,
                              .outcome = [=](TestStage& stage) { EXPECT_EQ(saved(stage).exp, 1 + exp); },
                              .hindrances = {{"at the top", joined("1_beauty", topExp), "Text_GodWeaponLvUpNode2"},
                                             {"not invited", notJoined, "harmTipp"}}};
    };
    return {{.name = "Invite",
             .player = account().lv(35).gold(60'000),
             .reach = openCourt,
             .promise =
                 [](TestStage& stage) {
                     return Amounts{{"gold", -shownNumber(stage, "price")}, {"1_delicacy", 10}};
                 },
             .act =
                 [](TestStage& stage) {
                     // Under the hindrance "invited already" the button may be missing, so it is
                     // tapped just when it shows.
                     if (stage.shows("btnUnlock")) stage.tap("btnUnlock").settle().tap("rightBtnNode");
                 },
             .request = Req::BeautyUnlock,
             .outcome = [](TestStage& stage) { EXPECT_TRUE(saved(stage).unlocked && stage.shows("btnFollow")); },
             .hindrances = {{"too early", [](Account& player, const Content&) { player.property.lv = 34; }},
                            {"invited already", joined("1_beauty", 1)}}},
            feeding("FeedAFavourite", "4_delicacy", 150),
            feeding("FeedAnotherDish", "2_delicacy", 20),
            {.name = "Follow",
             .player = hostWith(0).with(joined("2_beauty", 1, 1)),
             .reach = openCourt,
             .act = [](TestStage& stage) { stage.tap("btnFollow"); },
             .request = Req::ChangeStatus,
             .outcome =
                 [](TestStage& stage) {
                     // The second companion starts with status 1 and must lose it: one follower
                     // replaces the other.
                     EXPECT_EQ(stage.text("btnFollow"), getLanText("HaremTip7"));
                     EXPECT_EQ(std::pair(saved(stage).status, saved(stage, "2_beauty").status), std::pair(1, 0));
                 },
             .hindrances = {{"not invited", notJoined}}}};
}

TEST(Companions, AHeldDishIsPreviewedAndServedOnceUpToItsCap) {
    struct Case {
        const char* name;
        int64_t owned, exp;
        double seconds;
        int64_t served;
        const char* toast;
    };
    // At 150 a dish, the first case ends at 1 + 5 * 150 = 751. In the second, three dishes would
    // give 450 where 400 are missing, so the sum is cut to topExp and six dishes stay. The third
    // holds for 2.66 seconds: 0.3, then 30 steps of 0.08 less half a step, to stay clear of a
    // boundary. Of these steps 25 serve one dish and five serve two, 35 in all.
    const Case cases[]{{"all that there is", 5, 1, 2, 5, "Text_StarFaceHeroInfo2"},
                       {"up to the top", 9, topExp - 400, 2, 3, "Text_GodWeaponLvUpNode2"},
                       {"faster after two seconds", 99, 1, 0.3 + 30 * 0.08 - 0.04, 25 + 2 * 5, nullptr}};
    for (const auto& [name, owned, exp, seconds, served, toast] : cases) {
        SCOPED_TRACE(name);
        TestStage stage{hostWith(owned, exp)};
        openCourt(stage);
        hold(stage, "4_delicacy", seconds);
        const std::string preview = stage.text("lv") + stage.text("exp") + stage.text("petSkillText");
        EXPECT_TRUE(!toast || stage.toasted(getLanText(toast)));
        // While the finger is down the gain is just a preview, even when the food has run out; the
        // release sends the whole batch as one request.
        EXPECT_TRUE(stage.takeSent().empty());
        stage.release().settle();
        EXPECT_EQ(stage.takeSent().size(), 1u);
        EXPECT_EQ(stage.savedCount("4_delicacy"), owned - served);
        EXPECT_EQ(saved(stage).exp, std::min(exp + 150 * served, topExp));
        EXPECT_EQ(stage.text("lv") + stage.text("exp") + stage.text("petSkillText"), preview);
    }
}

TEST(Companions, ASlidingFingerEndsTheBatchAndARefusalTakesThePreviewBack) {
    TestStage stage{hostWith(50)};
    openCourt(stage);
    // Set before the hold, because the batch leaves as soon as the finger slides, not at the
    // release.
    stage.fail(Req::UseDelicacy, Fault::refuse(11));
    hold(stage, "4_delicacy", 0.6);
    EXPECT_NE(stage.text("lv"), "Lv.1");
    stage.moveTo(Stage::middleOf(stage.get("4_delicacy")) + Point{0, 14}).wait(0.1);
    EXPECT_GT(stage.lastSent(Req::UseDelicacy)["cnt"].toInt(), 1);
    // Holding on for another half second and letting go must add no second request.
    stage.wait(0.5).release().settle();
    EXPECT_EQ(stage.takeSent().size(), 1u);
    EXPECT_EQ(stage.text("lv"), "Lv.1");

    // The refused batch cost nothing and the refusal is used up, so this single dish takes 50 to
    // 49.
    stage.tap("4_delicacy").settle();
    EXPECT_EQ(stage.savedCount("4_delicacy"), 49);
}

TEST(Companions, ATypedNameIsCleanedAndAnEmptyOneRefused) {
    TestStage stage{hostWith(0)};
    after({"btnRename", "btnSure"})(stage);
    EXPECT_TRUE(stage.toasted(getLanText("nameWrong")));
    EXPECT_TRUE(stage.lastSent(Req::ChangeName).empty());
    // The space and the emoji are dropped, and the remaining "梅a&b+cdefg" is cut after seven
    // characters.
    stage.wait(3).tap("newName").type("梅 a&😀b+cdefg").tap("btnSure").settle();
    EXPECT_EQ(saved(stage).name, "梅a&b+cd");
    EXPECT_EQ(stage.text("companionName"), "梅a&b+cd");
}

TEST(Companions, ANameShowsAlsoWhenItsDialogWasClosedBeforeTheReply) {
    TestStage stage{hostWith(0)};
    after({"btnRename"})(stage);
    // The reply takes 2 seconds, the dialog is closed after 0.2, and the wait of 3 outlasts the
    // reply. The label on the screen below has to change without the dialog's help.
    stage.fail(Req::ChangeName, Fault::late(2));
    stage.tap("newName").type("Mei").tap("btnSure").wait(0.2).tap("closeBtnNode").wait(3).settle();
    EXPECT_EQ(stage.text("companionName"), "Mei");
}

TEST(Companions, TheCitysJumpToGemsLeadsToThem) {
    CityStage stage{hostWith(0), withCompanions};
    checkJumpWithType("goToGem");
    stage.settle();
    EXPECT_TRUE(stage.isOpen<HaremLayer>());
}

TEST(Companions, TheGuideWaitsForAnInvitationAndEndsWithThePetInTheCity) {
    CityStage stage{account().lv(35).gold(50'000), withCompanions};
    EXPECT_TRUE(stage.isRed("haremBtn"));
    stage.tap("haremBtn").settle().wait(0.5);
    EXPECT_EQ(NewbieDialog::getOpenStep(), NewbieDialog::noGuide);
    stage.tap("btnUnlock").settle().tap("rightBtnNode").settle();
    Pupil(stage).followUntil([&] { return !stage.isOpen<HaremLayer>(); }, 20);
    EXPECT_EQ(NewbieDialog::getOpenStep(), NewbieDialog::noGuide);
    // Following the guide leaves her with 30 experience and status 1, the value that btnFollow
    // also sets.
    EXPECT_EQ(std::pair(saved(stage).exp, saved(stage).status), std::pair(int64_t(30), 1));
    EXPECT_TRUE(stage.wait(1).shows("haremBtn") && stage.isOpen<PetFigure>());
}

TEST(Companions, TheShopSellsTheirFoodOnlyWhereTheyAreShown) {
    for (const int featureLevel : {2, 3}) {
        TestStage stage{account().lv(35).gold(10'000), {.settings = {.featureLevel = featureLevel}}};
        Sender player;
        player.send(Req::ShopShopInfo);
        stage.settle();
        std::vector<std::string> goods;
        for (const ShopModule& one : the<ShopData>().getShopDataByType("normal_shop").list(ShopList::items))
            if (one.stuffInfo_.kind_ == StuffKind::companionFood) goods.push_back(one.goods_id_);
        ASSERT_EQ(goods.size(), featureLevel == 3 ? 6u : 0u);
        // Below level 3 the list is empty, so there is no goods[0] to buy.
        if (goods.empty()) continue;
        player.send(Req::ShopBuy,
                    {{"shop_type", "normal_shop"}, {"buy_type", "items"}, {"buy_id", goods[0]}, {"buy_num", 1}});
        stage.settle();
        EXPECT_EQ(the<HaremData>().getHaremItemById("1_delicacy")->num_, 5);
    }
}
