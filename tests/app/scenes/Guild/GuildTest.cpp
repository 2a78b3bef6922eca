/*
 * Follows a guild from joining or founding it to running, leaving and dissolving it, and checks
 * both what the client shows and what the server has saved. The longer paths are given as steps to
 * walkOnABadLine, where a step may name a second action for the case that the first has failed,
 * and the arrived part checks that everything happened just once. Other tests delay a single
 * answer and close the dialog meanwhile, to see that the player still ends up in the right scene.
 */
#include "app/Data/Player/User.h"
#include "app/Road.h"
#include "app/scenes/City/CityStage.h"
#include "app/scenes/Guild/GuildStage.h"
#include "app/scenes/UI/MainCity/LaborUnion/GuildListLayer.h"
#include "app/scenes/UI/MainCity/LaborUnion/GuildTextLayer.h"
#include "app/scenes/UI/MainCity/LaborUnion/Hall/AUNLayer.h"
#include "app/scenes/UI/MainCity/LaborUnion/Hall/AUNScene.h"
#include "app/scenes/UI/MainCity/LaborUnion/MyUnMessage.h"
#include "engine/widgets/TextField.h"
#include "server/families/guild/Guilds.h"

using namespace testing;

namespace {

// Reads the guild as the server has it, not as the client believes it to be. The lambda returns it
// by value, so the caller holds a copy that later changes don't reach; call again for the newer
// state.
Guild ownGuildOf(TestStage& stage) {
    const Account self = stage.savedAccount();
    return stage.server().withWorld([&](World& world) {
        return world.accounts.area(self.areaId).state<GuildsOfArea>().of[self.property.guild_id];
    });
}

// After a refusal the list stands empty, and its search asks again.
const Road::Step openList{.take = [](TestStage& stage) { open<UNListLayer>(stage.scene()); },
                          .again = [](TestStage& stage) { stage.tap("btnFind"); }};

}  // namespace

TEST(Guild, IsJoinedAtOnce) {
    walkOnABadLine({.player = guildSeeker(),
                    .steps = {openList, {[](TestStage& stage) { stage.tap("quickBtnNode"); }}},
                    .arrived = [](TestStage& stage) {
                        EXPECT_FALSE(stage.isOpen<UNListLayer>());
                        EXPECT_TRUE(ownGuildOf(stage).find(stage.savedAccount().uid));
                    }});
}

TEST(Guild, IsFoundedForDiamondsOnce) {
    // The starting 1200 would pay for two guilds at 500 each, so a second charge can't hide behind
    // a lack of diamonds.
    walkOnABadLine({.player = guildSeeker().coin(1200),
                    .steps = {openList,
                              {[](TestStage& stage) {
                                   stage.tap("createBtnNode").settle();
                                   // The field drops the spaces and stops at ten characters:
                                   // "FourWinds" has nine, and the "o" of "of" is the tenth.
                                   stage.tap("unTextField").type("Four Winds of Xu");
                                   stage.tap("createBtnNode").settle();
                                   EXPECT_THAT(stage.text("myContent"), HasSubstr("\"FourWindso\" for 500"));
                                   stage.tap("rightBtnNode");
                               },
                               [](TestStage& stage) { stage.tap("createBtnNode").settle().tap("rightBtnNode"); }}},
                    .arrived = [](TestStage& stage) {
                        // 1200 - 500 = 700; if a repeated request were charged again, 200 would be
                        // left.
                        EXPECT_EQ(stage.savedCount("coin"), 700);
                        EXPECT_EQ(ownGuildOf(stage).name, "FourWindso");
                        EXPECT_FALSE(stage.isOpen<UNListLayer>());
                    }});
}

TEST(Guild, ItsFounderEntersThoughHeHasClosedTheDialog) {
    // Starts in the city, because the test goes in through the city's own building and ends in
    // another scene.
    CityStage stage{guildSeeker()};
    stage.tap("guild").settle().tap("createBtnNode").settle();
    stage.tap("unTextField").type("Four Winds");
    // The answer is a second late and the dialog is closed after 0.1, so the founding succeeds
    // when its dialog no longer exists. The wait of 2 lets the answer arrive before the scene is
    // checked.
    stage.fail(Req::GuildCreateGuild, Fault::late(1));
    stage.tap("createBtnNode").settle().tap("rightBtnNode").wait(0.1).tap("closeBtnNode").wait(2).settle();
    EXPECT_TRUE(dynamic_cast<AUNScene*>(&stage.scene()));
}

TEST(Guild, ItsNoticeReadsAsItWasTyped) {
    TestStage stage{guildSeeker()};
    leadGuild(stage);
    stage.open<MyUnEditLayer>();
    // The text is longer than a notice may be and has an emoji in it. The emoji is dropped and
    // doesn't count: the greeting with its last space has 22 characters, so 38 of the 60
    // exclamation marks fit into the limit of 60.
    stage.settle().tap("TextField").type("Welcome to our guild! \U0001F600" + std::string(60, '!'));
    // The bar at the end is the cursor of the field being typed in. It is shown but not saved, as
    // the check of the saved notice tells.
    EXPECT_EQ(stage.text("happyText"), "Welcome to our guild! " + std::string(38, '!') + "|");
    stage.tap("btnNode2").settle();
    EXPECT_EQ(ownGuildOf(stage).notice, "Welcome to our guild! " + std::string(38, '!'));
}

TEST(Guild, AnApplicationIsSentAndTakenBack) {
    TestStage stage{guildSeeker()};
    open<UNListLayer>(stage.scene());
    stage.settle();
    const std::vector<Json> guilds = the<LaborUnionData>().getUnListData()["guilds"].items();
    // Picks a guild that doesn't admit at once and demands no strength, so an application to it
    // stays open instead of being granted or turned down.
    const auto reviews = [](const Json& guild) {
        return !guild["apply_condition"]["on"].toBool() && guild["apply_condition"]["total_strength"].toInt() == 0;
    };
    // The rows are named after the guild's id, so the button is found wherever the guild stands in
    // the list.
    const std::string row = "guild" + (*std::ranges::find_if(guilds, reviews))["guid"].toText() + "/btnApply";
    stage.tap(row).settle().tap("createBtnNode").settle();
    EXPECT_EQ(user().apply_guid_.size(), 1u);
    // The same button now takes the application back, and this time no dialog has to be confirmed.
    stage.tap(row).settle();
    EXPECT_TRUE(user().apply_guid_.empty());
}

TEST(Guild, ItsMasterExpelsAMember) {
    TestStage stage{account().full()};
    const Account self = stage.savedAccount();
    stage.server().withWorld([&](World& world) {
        Area area = world.accounts.area(self.areaId);
        // Everyone but the player becomes an ordinary member, so whoever stands second in the list
        // below is one whom the master may expel.
        for (auto& [uid, member] : area.state<GuildsOfArea>().of[self.property.guild_id].members)
            if (uid != self.uid) member.post = GuildPosts::ordinary;
        world.accounts.keep(area);
    });
    open<MyUnMessage>(stage.scene());
    stage.settle().tap("Node_4").settle();
    // The id is read before the expulsion, since the member is gone from this list afterwards.
    const std::string uid = the<LaborUnionData>().getMyUnMyMberMessage().at(1).uid;
    stage.tap("row" + uid).settle().tap("LabUnTipE5").settle().tap("btnNode2").settle();
    // The member must be gone from the server's guild and from the page that is still open.
    EXPECT_FALSE(ownGuildOf(stage).find(uid));
    EXPECT_FALSE(stage.shows("row" + uid));
}

TEST(Guild, WhoeverDissolvesHisOwnStandsInTheCityAndMaySeekAnother) {
    CityStage stage{guildSeeker()};
    leadGuild(stage);
    stage.tap("guild").settle().wait(1);
    stage.all<AUNLayer>().at(0)->cbMap(AUNLayer::information);
    // For a master who is alone in his guild, the way out dissolves it. The wait gives the change
    // back to the city its time.
    stage.settle().tap("Node_7").settle().tap("btnNode2").settle().wait(1);
    stage.tap("guild").settle();
    // The building opens the list only for a player without a guild, so this also shows that the
    // client has forgotten the old one.
    EXPECT_TRUE(stage.isOpen<UNListLayer>());
}

TEST(Guild, TheCitysBuildingLeadsToTheListAndFromThereIntoTheHall) {
    CityStage stage{guildSeeker()};
    stage.tap("guild").settle();
    EXPECT_TRUE(stage.isOpen<UNListLayer>());
    stage.tap("quickBtnNode").settle();
    EXPECT_TRUE(dynamic_cast<AUNScene*>(&stage.scene()));
}

TEST(Guild, WhoeverLeavesItStandsInTheCityAgainThoughHeHasClosedTheDialog) {
    CityStage stage{guildSeeker()};
    stage.tap("guild").settle().tap("quickBtnNode").settle().wait(1);
    stage.all<AUNLayer>().at(0)->cbMap(AUNLayer::information);
    stage.settle().tap("Node_7").settle();
    // The dialog is closed while the answer is still on its way, so the return to the city can't
    // depend on the dialog being there.
    stage.fail(Req::GuildQuit, Fault::late(1));
    stage.tap("btnNode2").wait(0.1).tap("closeBtnNode").wait(2).settle();
    EXPECT_FALSE(dynamic_cast<AUNScene*>(&stage.scene()));
}

TEST(Guild, ItsMasterRunsIt) {
    // Outlives the steps, which capture it by reference: the third one writes it and the final
    // check reads it.
    std::string uid;
    // Stands in as the second action of steps that need no tap repeated after a failure.
    const Road::Play goOn = [](TestStage&) {};
    walkOnABadLine({.player = account().full(),
                    .steps = {{[](TestStage& stage) { open<MyUnMessage>(stage.scene()); }},
                              {[](TestStage& stage) { stage.tap("Node_4").settle().tap("tab2"); }, goOn},
                              {[&](TestStage& stage) {
                                   // The applicant is chosen from the server's record, whose id
                                   // also names his row on the page.
                                   uid = ownGuildOf(stage).applications.front().uid;
                                   stage.tap("row" + uid + "/btnReview").settle();
                                   stage.tap("btnNode2");
                               },
                               [](TestStage& stage) { stage.tap("btnNode2"); }},
                              {[](TestStage& stage) { stage.tap("tab1"); }, goOn},
                              {[](TestStage& stage) {
                                   // The deputy is looked up just before the tap, as the row to
                                   // tap depends on who holds the post.
                                   const Guild guild = ownGuildOf(stage);
                                   stage.tap("row" + guild.holderOf(GuildPosts::deputy)).settle();
                                   stage.tap("LabUnTipE3").settle();
                                   stage.tap("btnNode2");
                               },
                               [](TestStage& stage) { stage.tap("btnNode2"); }}},
                    .arrived = [&](TestStage& stage) {
                        const Guild guild = ownGuildOf(stage);
                        EXPECT_TRUE(guild.find(uid));
                        // holderOf gives an empty text for a post that nobody holds, so the deputy
                        // has lost his.
                        EXPECT_EQ(guild.holderOf(GuildPosts::deputy), "");
                        // One of five applicants was admitted. Fewer than four would mean that a
                        // repeated step had answered a second one.
                        EXPECT_EQ(guild.applications.size(), 4u);
                    }});
}
