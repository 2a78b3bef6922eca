/*
 * Lists the dialogs of guild life, from the list of guilds through members, applicants and
 * recruiting to the handing over of the lead, and says how each is reached. Screens for seekers
 * start with a player without a guild, those for masters with a full account that first enters its
 * guild, so that the client holds the data they draw. Two tests then watch the page of applicants
 * while its contents change, once from the server's side and once through the player's own
 * answers.
 */
#include "app/Network/TeamHttpComm.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/Guild/GuildStage.h"
#include "app/scenes/UI/MainCity/LaborUnion/GuildListLayer.h"
#include "app/scenes/UI/MainCity/LaborUnion/GuildQuestion.h"
#include "app/scenes/UI/MainCity/LaborUnion/GuildTextLayer.h"
#include "app/scenes/UI/MainCity/LaborUnion/MyUnMessage.h"
#include "app/scenes/UI/MainCity/LaborUnion/MyUnNominateLayer.h"
#include "app/scenes/UI/MainCity/LaborUnion/MyUnPersionLayer.h"
#include "app/scenes/UI/MainCity/LaborUnion/MyUnRecordLayer.h"
#include "app/scenes/UI/MainCity/LaborUnion/MyUnSetRecruitLayer.h"
#include "app/scenes/UI/MainCity/LaborUnion/UNApplyLayer.h"
#include "app/scenes/UI/MainCity/LaborUnion/UNCreateLayer.h"
#include "app/scenes/UI/MainCity/LaborUnion/UNMessageLayer.h"
#include "app/scenes/UI/MainCity/LaborUnion/UnTipNode.h"
#include "server/families/guild/Guilds.h"

namespace {

// A screen of one who leads a guild with members and applicants.
template <class T, class... A>
ScreenRow ofMaster(const std::string& name, A... args) {
    // The arguments are copied into the function, since it runs only when the screen is reached.
    // The guild is entered first, so its data has arrived before T is built.
    return {.name = name,
            .reach =
                [=](TestStage& stage) {
                    GuildSender(stage).ask(Req::GuildEnterGuild);
                    open<T>(stage.scene(), args...);
                },
            .player = account().full()};
}

GuildMember aMember(int post) {
    GuildMember member;
    // Built on the client alone, for dialogs that take the member they deal with as an argument.
    // The post decides which kind of member they show.
    member.update({{"uid", "900007"}, {"name", "Lei Tianyou"}, {"position", post}, {"lv", 61}});
    return member;
}

}  // namespace

SCREENS(Guild) {
    using Kind = UnTipFriendLayer::Kind;
    return {
        {.name = "GuildList",
         .reach = [](TestStage& stage) { open<UNListLayer>(stage.scene()); },
         .player = guildSeeker()},
        {.name = "GuildFound",
         .reach = [](TestStage& stage) { open<UNCreateLayer>(stage.scene()); },
         .player = guildSeeker()},
        {.name = "GuildApply",
         .reach =
             [](TestStage& stage) {
                 // An empty name searches for no guild in particular, and the answer fills the
                 // list that the next lines read.
                 GuildSender(stage).ask(Req::GuildSearchGuild, {{"search_name", ""}, {"page", 1}});
                 GuildInfo guild;
                 // Takes the third guild of the page, so the search has to find at least three.
                 guild.update(the<LaborUnionData>().getUnListData()["guilds"][2]);
                 open<UNApplyLayer>(stage.scene(), guild);
             },
         .player = guildSeeker()},
        {.name = "GuildCard",
         .reach = [](TestStage& stage) { open<UNMessageLayer>(stage.scene(), "1"); },
         .player = guildSeeker()},
        ofMaster<UNListViewLayer>("GuildViewer"),
        ofMaster<MyUnMessage>("GuildOwn"),
        ofMaster<MyUnEditLayer>("GuildNotice"),
        ofMaster<MyUnExitLayer>("GuildLeave"),
        ofMaster<MyUnPersionLayer>("GuildMembers"),
        {.name = "GuildApplicants",
         .reach =
             [](TestStage& stage) {
                 GuildSender(stage).ask(Req::GuildEnterGuild);
                 open<MyUnPersionLayer>(stage.scene());
                 // The layer must have settled before its second tab can be tapped.
                 stage.settle();
                 stage.tap("tab2");
             },
         .player = account().full()},
        ofMaster<MyUnNominateLayer>("GuildAppoint", aMember(5)),
        ofMaster<MyUnFireLayer>("GuildExpel", aMember(5)),
        ofMaster<MyUnSetRecruitLayer>("GuildCondition"),
        ofMaster<MyUnPostRecruitLayer>("GuildAd"),
        {.name = "GuildLog",
         .reach =
             [](TestStage& stage) {
                 passMidnight(stage);  // a day's entries, of two lines too
                 // The answer to the request is handed straight to the layer. The arguments are
                 // ready before open runs, so the log is complete when the layer is built.
                 open<MyUnRecordLayer>(stage.scene(), GuildSender(stage).ask(Req::GuildGuildLog));
             },
         .player = account().full()},
        {.name = "GuildMemberMenu",
         .reach =
             [](TestStage& stage) {
                 GuildSender(stage).ask(Req::GuildEnterGuild);
                 open<UnTipNode>(stage.scene(), aMember(2));
             },
         .wayOut = ScreenRow::outside,
         .player = account().full()},
        ofMaster<UnTipFriendLayer>("GuildHandOver", aMember(2), Kind::handOver),
    };
}

TEST(GuildApplicants, WhoComesOrGoesMeanwhileDoesSoOnTheOpenPage) {
    TestStage stage{account().full()};
    GuildSender(stage).ask(Req::GuildEnterGuild);
    open<MyUnPersionLayer>(stage.scene());
    stage.settle().tap("tab2").settle();
    // There must be applicants at the start, or the empty page at the end would prove nothing.
    ASSERT_FALSE(stage.shows("emptyText"));
    // Turns on the requests by which the client hears of changes that others make. The rest of the
    // test relies on them, since it taps nothing more.
    the<TeamHttpComm>().doRequestBroadcast(true);
    const Account player = stage.savedAccount();
    // Works on a copy of the area, which has to be kept or the cleared applications would still
    // stand on the server.
    stage.server().withWorld([&](World& world) {
        Area area = world.accounts.area(player.areaId);
        area.state<GuildsOfArea>().of[player.property.guild_id].applications.clear();
        world.accounts.keep(area);
    });
    // Only time passes here, and both the open page and the red tip on its tab must follow.
    stage.wait(6).settle();
    EXPECT_TRUE(stage.shows("emptyText"));
    EXPECT_FALSE(stage.shows("tab2/redTip"));
}

TEST(GuildApplicants, AreGoneFromTheListAndItsRedTipWithTheLastAnswer) {
    TestStage stage{account().full()};
    GuildSender(stage).ask(Req::GuildEnterGuild);
    open<MyUnPersionLayer>(stage.scene());
    stage.settle().tap("tab2").settle();
    ASSERT_TRUE(stage.shows("tab2/redTip"));
    // Refuses the first applicant until one is left, so five take four rounds. Each answer has to
    // shorten the client's list before the condition is read again, which holds because ask
    // settles first.
    while (the<LaborUnionData>().getMyUnAppleMberMessage().size() > 1)
        GuildSender(stage).ask(
            Req::GuildDealApply,
            {{"apply_uid", the<LaborUnionData>().getMyUnAppleMberMessage()[0]["uid"]}, {"deal_type", "refuse"}});
    // The last applicant is answered through the dialog itself, as this is the case under test.
    stage.wait(0.1).tap("btnReview").settle();
    // The answer comes a second late, so the dialog is already closed when it arrives. The wait of
    // 1.5 outlasts the delay, and the page beneath must still be brought up to date.
    stage.fail(Req::GuildDealApply, Fault::late(1));
    stage.tap("btnNode1").tap("closeBtnNode").wait(1.5).settle();
    EXPECT_FALSE(stage.shows("tab2/redTip"));
    EXPECT_TRUE(stage.shows("emptyText"));
}
