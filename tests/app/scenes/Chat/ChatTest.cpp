#include "app/Data/Player/User.h"
#include "app/Data/Social/FriendData.h"
#include "app/Data/Social/WebSocketProxy.h"
#include "app/Data/WorldMap/SLGData.h"
#include "app/Network/RequestTarget.h"
#include "app/Openers/City.h"
#include "app/Openers/Players.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/City/CityStage.h"
#include "app/scenes/UI/MainCity/Chat/ChatCellNode.h"
#include "app/scenes/UI/MainCity/Chat/ChatFriendTipNode.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"
#include "app/scenes/UI/MainCity/Friend/PlayerInfoNode.h"
#include "engine/widgets/TextField.h"
#include "rules/Calendar.h"
#include "server/Call.h"
#include "server/families/social/Chat.h"
#include "server/families/social/Friends.h"
#include "server/people/People.h"

using namespace testing;

namespace {

constexpr char neighbour[] = "neighbour";

// A player in the city whose area is silent but for him and another real player.
struct ChatStage : CityStage {
    explicit ChatStage(const TestAccount& player = account().full(), const Options& options = {})
        : CityStage(player, options) {
        server().withWorld([](World& world) {
            world.content.replaceOwn("talk", world.content.own("talk").with({{"topics_a_day", 0},
                                                                             {"guild_a_day", 0},
                                                                             {"writes", 0},
                                                                             {"welcome", Json::array()},
                                                                             {"answers", Json::array()}}));
        });
        uid = server().withWorld([&](World& world) {
            if (const Account* known = world.accounts.find(neighbour, "1")) return known->uid;
            Account other = world.accounts.draft(neighbour, "1", world.content, int64_t(clock().now()));
            other.property.username = "Song Wei";
            other.property.leader = other.property.avatar_info.avatar = "2_leader";
            other.property.lv = 42;
            other.vipLv = 3;
            world.accounts.keep(other);
            return other.uid;
        });
    }

    ChatStage& openChat() {
        tap("showBtn").wait(0.5);
        return *this;
    }
    ChatStage& write(std::string_view text) {
        tap("input").type(text);
        return *this;
    }
    ChatStage& say(std::string_view text) {
        write(text).tap("sendBtnNode").wait(0.2);
        return *this;
    }
    ChatStage& hear(const std::string& listener, const std::string& say, int64_t secondsAgo = 0) {
        server().withWorld([&](World& world) {
            const Account& other = world.accounts.byUid().at(uid);
            Call call{world, int64_t(clock().now()), {}, other};
            Chat::say(call, other, {.time = call.now - secondsAgo, .listener = listener, .say = say});
            world.accounts.keep(call.area());
        });
        wait(5.5);  // until the next poll
        return *this;
    }
    std::vector<std::string> shown() {
        std::vector<std::string> texts;
        for (ChatCellNode* line : all<ChatCellNode>())
            if (line->shown()) texts.push_back(line->message().say);
        return texts;
    }
    std::vector<std::string> saved() {  // what the world has heard
        return server().withWorld([&](World& world) {
            const Area area = world.accounts.area("1");
            std::vector<std::string> texts;
            for (const Chat::Line& line : area.state<Chat>().worldLines) texts.push_back(line.say);
            return texts;
        });
    }

    std::string uid;  // the neighbour's
};

TEST(Chat, BringsTheOwnLineBackAndRests) {
    ChatStage stage;
    stage.openChat().say("To arms!");
    EXPECT_THAT(stage.shown(), Contains("To arms!"));
    EXPECT_EQ(stage.get<TextField>("input").text(), "");
    EXPECT_EQ(stage.text("sendBtnNode"), "10");
    stage.wait(10);
    EXPECT_EQ(stage.text("sendBtnNode"), "Send");
    stage.say("   ");
    EXPECT_TRUE(stage.toasted("Write something first."));
    stage.tap("closeChat").settle();
    EXPECT_FALSE(stage.shows("input"));
    EXPECT_FALSE(stage.isRed("showBtn")) << "by his own line";
}

// He types all of them in no time, closes the chat and goes to the campaign. Each goes to whom it was for.
TEST(Chat, HearsLinesThatWereTypedInARowInTheirOrderAndOnce) {
    for (const auto& [name, fault] : std::initializer_list<std::pair<const char*, std::optional<Fault>>>{
             {"on a good line", std::nullopt},
             {"lost on its way", Fault::lostRequest()},
             {"dropped before the answer", Fault::lostReply()},
             {"silent", Fault::late(60)}}) {
        SCOPED_TRACE(name);
        ChatStage stage;
        stage.openChat().hear("world", "Who comes to the river?");
        if (fault) stage.fail(Req::ChatSendSay, *fault);
        stage.tap("input");
        for (const char* line : {"To arms!", "To the gate!", "To the gate!"}) {
            stage.type(line);
            the<Input>().keyPressed(Key::enter);
        }
        stage.wait(0.2);
        EXPECT_EQ(stage.get<TextField>("input").text(), "");
        EXPECT_THAT(stage.shown(), ElementsAre("Who comes to the river?", "To arms!", "To the gate!", "To the gate!"));
        EXPECT_THAT(stage.saved(), Not(Contains("To the gate!")));
        stage.tap("chatTab3").settle().tap("closeChat").settle();
        Scene& campaign = the<Director>().push(FromCity::campaign());
        stage.wait(45);
        EXPECT_THAT(stage.saved(), ElementsAre("Who comes to the river?", "To arms!", "To the gate!", "To the gate!"));
        the<Director>().pop(campaign);
        stage.settle();
        stage.openChat().tap("chatTab1").settle();
        EXPECT_THAT(stage.shown(), ElementsAreArray(stage.saved()));
    }
}

// What he has begun to type meanwhile is the next line, and what he says to others is for them.
TEST(Chat, GivesARefusedLineBackOnlyIntoAnEmptyField) {
    for (const auto& [typed, tab, left] :
         {std::tuple{"", "chatTab1", "I do!"}, {"Or not?", "chatTab1", "Or not?"}, {"", "chatTab4", ""}}) {
        ChatStage stage;
        stage.openChat().say("Who comes to the river?").write("I do!");
        the<Input>().keyPressed(Key::enter);
        stage.type(typed).tap(tab);
        stage.fail(Req::ChatSendSay, Fault::refuse(7, "The hall is full."));
        stage.wait(30);
        EXPECT_TRUE(stage.toasted("The hall is full."));
        EXPECT_THAT(stage.shown(), Not(Contains("I do!")));
        EXPECT_EQ(stage.get<TextField>("input").text(), left);
        EXPECT_THAT(stage.saved(), ElementsAre("Who comes to the river?")) << "it was said unasked";
        stage.tap("chatTab1").settle();
        EXPECT_EQ(stage.get<TextField>("input").text(), typed[0] ? typed : "I do!");
    }
}

TEST(Chat, KeepsHalfWrittenLinesForThoseWhomTheyAreFor) {
    ChatStage stage;
    stage.hear(user().uid_, "A word in private.").openChat().write("We strike at");
    const auto begun = [&](const char* tab) {
        stage.tap(tab).settle();
        return stage.get<TextField>("input").text();
    };
    EXPECT_EQ(begun("chatTab3"), "");
    stage.write("He is a");
    EXPECT_EQ(begun("chatTab4"), "");
    EXPECT_EQ(begun("chatTab1"), "We strike at");
    stage.tap("closeChat").settle();
    stage.openChat();
    EXPECT_EQ(begun("chatTab3"), "He is a");
}

TEST(Chat, HasRoomForTheLongestNameAndItsBadgesBesideADate) {
    ChatStage stage;
    stage.server().withWorld([&](World& world) {
        Account other = world.accounts.byUid().at(stage.uid);
        other.property.username = "MWMWMWMWMWMWMWM";
        world.accounts.keep(other);
    });
    user().popular_king_ = stage.uid;
    stage.hear(user().uid_, "Who are you?", Calendar::day).openChat().tap("chatTab3").settle();
    ChatCellNode& line = *stage.all<ChatCellNode>().front();
    EXPECT_LT(line.seek("chatHotOne")->worldBox().right(), line.seek("timeLabel")->worldBox().left());
}

TEST(Chat, GivesUpALineThatIsNeverAnswered) {
    ChatStage stage;
    stage.openChat().say("Who comes to the river?").write("I do!").key(Key::enter);
    stage.type("Or not?").key(Key::enter).tap("closeChat").settle();
    stage.fail(Req::ChatSendSay, Fault::lostRequest(), 3);
    stage.wait(55);
    EXPECT_EQ(stage.get<TextField>("input").text(), "I do!");
    EXPECT_THAT(stage.saved(), ElementsAre("Who comes to the river?", "Or not?"));
}

TEST(Chat, ReachesTheSupportWhileTheChatIsDownAndTheOthersAfterwards) {
    ChatStage stage;
    const std::string address = std::exchange(the<MyApp>().CHATCURL, "ws://127.0.0.1:1/");
    stage.openChat().server().dropChats();
    stage.wait(1);
    stage.write("Anybody there?");
    the<Input>().keyPressed(Key::enter);
    EXPECT_TRUE(stage.toasted("You are offline. Connecting again..."));
    stage.tap("chatTab4").settle();
    stage.say("Where is everybody?").settle();
    EXPECT_THAT(stage.shown(), ElementsAre(_, "Where is everybody?"));
    EXPECT_THAT(stage.saved(), IsEmpty());
    the<MyApp>().CHATCURL = address;
    stage.wait(16);
    EXPECT_THAT(stage.saved(), ElementsAre("Anybody there?"));
}

TEST(Chat, MarksOnlyWhatIsNew) {
    ChatStage stage;
    stage.hear("world", "Anybody there?");
    EXPECT_TRUE(stage.isRed("showBtn"));
    stage.openChat();
    EXPECT_FALSE(stage.isRed("chatTab1"));
    stage.tap("closeChat").settle();

    stage.server().dropChats();
    stage.wait(6);
    EXPECT_FALSE(stage.isRed("showBtn")) << "by a history that was heard before";
    stage.logInAgain();
    enterCity(stage);
    stage.wait(1);
    EXPECT_FALSE(stage.isRed("showBtn")) << "by what was read before the restart";

    stage.hear(user().uid_, "A word in private.");
    stage.logInAgain();
    enterCity(stage);
    stage.wait(1);
    EXPECT_TRUE(stage.isRed("showBtn")) << "by what hasn't been read yet";
    stage.openChat().tap("chatTab3").settle();
    EXPECT_THAT(stage.shown(), ElementsAre("A word in private.")) << "the only talk is open";
    EXPECT_FALSE(stage.isRed("chatTab3"));
}

TEST(Chat, LetsThePlayerChooseAmongSeveralTalks) {
    ChatStage stage;
    stage.server().withWorld([&](World& world) {
        Call call{world, int64_t(stage.clock().now()), {}, world.accounts.byUid().at(user().uid_)};
        Chat::say(call, *People::find(call, "900007"), {.listener = user().uid_, .say = "Have you eaten?"});
        world.accounts.keep(call.area());
    });
    stage.hear(user().uid_, "A word in private.").openChat().tap("chatTab3").settle();
    EXPECT_THAT(stage.shown(), IsEmpty());
    EXPECT_EQ(stage.text("silence"), "Choose whom to talk with.");
}

TEST(Chat, DatesTheLinesOfOtherDays) {
    ChatStage stage;
    stage.hear("world", "Good night!", 13 * Calendar::hour);  // it is noon on New Year's Day
    stage.openChat();
    EXPECT_EQ(stage.text("ChatCellNode/timeLabel"), "12/31 23:00");
    stage.hear("world", "Good morning!", 4 * Calendar::hour);
    EXPECT_EQ(stage.text("ChatCellNode/timeLabel"), "08:00");
}

TEST(Chat, ReadsAPrivateTalkOnlyWhereItShows) {
    ChatStage stage;
    stage.hear(user().uid_, "A word in private.").openChat().tap("chatTab3").settle().tap("chatTab1").settle();
    stage.hear(user().uid_, "Are you still there?");
    stage.tap("closeChat").settle();
    stage.openChat().wait(1);  // the list of partners comes anew
    EXPECT_TRUE(stage.isRed("chatTab3"));
    stage.tap("chatTab3").settle();
    EXPECT_FALSE(stage.isRed("chatTab3"));
}

// Two real accounts, each with a connection of his own.
TEST(Chat, LetsTwoPlayersTalkInEveryChannel) {
    ChatStage stage;
    const std::string me = user().uid_;
    stage.server().withWorld([&](World& world) {
        for (const std::string& uid : {me, stage.uid}) {
            Account account = world.accounts.byUid().at(uid);
            account.property.guild_id = "9";
            world.accounts.keep(account);
        }
    });
    user().guild_id_ = "9";
    std::vector<Json> heard;
    const std::string address = "ws" + stage.server().address().substr(4);
    WebSocket other(address + neighbour + "/chat/?uid=" + stage.uid);
    other.onMessage = [&](const std::string& text) {
        for (const Json& line : Json::parse(text)["content"].items()) heard.push_back(line);
    };
    stage.waitUntil([&] { return other.traffic().received > 0; }).frame();

    const auto bothHear = [&](const std::string& tab, const std::string& listener, const std::string& text) {
        SCOPED_TRACE(text);
        heard.clear();
        other.send(Json{{"type", "chat"},
                        {"content", {{"listener", listener}, {"say", text}, {"name", "The Emperor"}, {"viplv", 15}}}}
                       .dump());
        stage.waitUntil([&] { return !heard.empty(); }).frames(3);
        EXPECT_EQ(heard[0]["name"], "Song Wei") << "whoever he says he is";
        EXPECT_EQ(heard[0]["viplv"], 3);
        stage.tap(tab).settle();
        if (listener == me) stage.tap("PartnerCell").settle();
        EXPECT_THAT(stage.shown(), Contains(text));
    };
    stage.openChat();
    bothHear("chatTab2", "guild", "To our guild!");
    bothHear("chatTab3", me, "Between us.");
    bothHear("chatTab1", "world", "Hail, all!");
    heard.clear();
    stage.say("Hail, Song Wei!");
    stage.waitUntil([&] { return !heard.empty(); });
    EXPECT_EQ(heard[0]["say"], "Hail, Song Wei!");

    WebSocket impostor(address + "somebody/chat/?uid=" + stage.uid);
    stage.waitUntil([&] { return impostor.state() == WebSocket::State::closed; });
    EXPECT_EQ(impostor.traffic().received, 0);
}

TEST(Chat, FollowsThePlayerIntoHisGuild) {
    ChatStage stage;
    const auto join = [&](const std::string& uid) {
        stage.server().withWorld([&](World& world) {
            Account account = world.accounts.byUid().at(uid);
            account.property.guild_id = "9";
            world.accounts.keep(account);
        });
    };
    join(stage.uid);
    stage.hear("guild", "Who drums tonight?");
    join(user().uid_);
    stage.merge(R"({"property": {"guild_id": "9"}})");
    CityTips::refreshChat();  // as when he comes back from the guild's screens
    stage.wait(2);
    stage.openChat().tap("chatTab2").settle();
    EXPECT_THAT(stage.shown(), ElementsAre("Who drums tonight?"));
    stage.write("Our gate is").tap("closeChat").settle();

    stage.hear("guild", "Nobody?");
    EXPECT_TRUE(stage.isRed("showBtn"));
    stage.server().withWorld([&](World& world) {
        Account account = world.accounts.byUid().at(user().uid_);
        account.property.guild_id.clear();
        world.accounts.keep(account);
    });
    stage.merge(R"({"property": {"guild_id": ""}})");
    CityTips::refreshChat();
    stage.wait(2);
    EXPECT_FALSE(stage.isRed("showBtn")) << "by a guild that he has left";

    join(user().uid_);
    stage.merge(R"({"property": {"guild_id": "9"}})");
    CityTips::refreshChat();
    stage.wait(2);
    stage.openChat().tap("chatTab2").settle();
    EXPECT_EQ(stage.get<TextField>("input").text(), "") << "was for those whom he has left";
}

TEST(Chat, ForgetsWhomThePlayerBlocks) {
    ChatStage stage;
    stage.hear(user().uid_, "Coward!").openChat().hear("world", "Your walls are mud!");
    stage.tap(stage.get("leaderSp")).settle();
    stage.tap("ChatTipEx1").settle();
    stage.tap("rightBtnNode").settle();
    EXPECT_FALSE(stage.isOpen<ChatFriendTipNode>());
    EXPECT_TRUE(the<FriendData>().getBlackId(stage.uid));
    stage.hear("world", "And your horse is a donkey!");
    EXPECT_THAT(stage.shown(), ElementsAre("Your walls are mud!"));
    EXPECT_TRUE(stage.isRed("chatTab3"));
    stage.server().dropChats();
    stage.wait(6);
    EXPECT_FALSE(stage.isRed("chatTab3")) << "by what nobody can read any more";
}

TEST(Chat, EscapeLeavesTheMenuBeforeTheChat) {
    ChatStage stage;
    stage.openChat().hear("world", "Your walls are mud!");
    stage.tap(stage.get("leaderSp")).settle();
    ASSERT_TRUE(stage.isOpen<ChatFriendTipNode>());
    the<Input>().backKey();
    stage.settle();
    EXPECT_FALSE(stage.isOpen<ChatFriendTipNode>());
    EXPECT_TRUE(stage.shows("board"));
    the<Input>().backKey();
    EXPECT_FALSE(stage.settle().wait(0.5).shows("board"));
}

TEST(Chat, TurnsToAFriendBeforeTheListOfFriendsHasCome) {
    ChatStage stage{account().full().with([](Account& player) { player.state<Friends>().uids = {"900007"}; })};
    checkJumpWithType("goToChat", "900007");
    stage.settle().wait(0.5);
    stage.say("Are you at home?");
    EXPECT_THAT(stage.shown(), ElementsAre("Are you at home?"));
}

TEST(Chat, TurnsToAFriendWithoutReadingWhatAnotherWrote) {
    ChatStage stage{account().full().with([](Account& player) { player.state<Friends>().uids = {"900007"}; })};
    stage.hear(user().uid_, "Shall we march together?");
    checkJumpWithType("goToChat", "900007");
    stage.settle().wait(0.5);
    EXPECT_TRUE(stage.isRed("chatTab3"));
}

TEST(Chat, KeepsAPartnerWhoBecomesAFriend) {
    ChatStage stage;
    stage.hear(user().uid_, "Shall we march together?").openChat().tap("chatTab3").settle();
    stage.tap("PartnerCell").settle();
    stage.tap(stage.get("leaderSp")).settle();
    stage.tap("ChatTip7").settle().wait(0.5);
    EXPECT_TRUE(stage.shows("PartnerCell"));
    EXPECT_THAT(stage.shown(), ElementsAre("Shall we march together?"));
}

TEST(Chat, AnswersAtTheOfficeOfPetitions) {
    ChatStage stage;
    stage.openChat().tap("chatTab4").settle();
    ASSERT_THAT(stage.shown(), SizeIs(1));
    stage.say("Where is my stamina, 50% & all?").settle();
    EXPECT_THAT(stage.shown(), ElementsAre(_, "Where is my stamina, 50% & all?"));
    stage.wait(45);
    ASSERT_THAT(stage.shown(), SizeIs(3));
    EXPECT_THAT(stage.shown()[2], HasSubstr("Stamina"));

    stage.server().failPlatform(Fault::httpStatus(500), 2);
    stage.wait(5.5);
    EXPECT_FALSE(stage.toasted("You are offline. Connecting again...")) << "for a poll";
    stage.say("Thanks").settle();
    EXPECT_TRUE(stage.toasted("You are offline. Connecting again..."));
    stage.wait(10);
    EXPECT_EQ(stage.get<TextField>("input").text(), "Thanks");
    stage.server().failPlatform(Fault::lostReply());
    stage.tap("sendBtnNode").wait(10.5);
    EXPECT_EQ(stage.get<TextField>("input").text(), "") << "a poll has brought it";
    EXPECT_THAT(stage.shown(), Contains("Thanks").Times(1));
}

struct MenuCase {
    const char* name;
    bool isFriend, hasGuild, fromChat;
    Json gContent;
    std::vector<std::string> buttons;
};

TEST(PlayerMenu, OffersWhatCanBeDone) {
    const Json post{{"guid", "7"}, {"name", "Iron Geese"}};
    for (const MenuCase& one :
         {MenuCase{"friend in a list", true, false, false, {}, {"ChatTip4", "ChatTip5", "ChatTip6"}},
          {"friend in the chat", true, false, true, {}, {"ChatTip4", "ChatTip5", "ChatTip6", "ChatTip8", "ChatTipEx1"}},
          {"stranger in the chat",
           false,
           false,
           true,
           {},
           {"ChatTip4", "ChatTip5", "ChatTip6", "ChatTip7", "ChatTipEx1"}},
          {"recruiter", true, false, false, post, {"ChatTip4", "ChatTip5", "ChatTip6", "ChatTip9"}},
          {"recruiter, to a member", true, true, false, post, {"ChatTip4", "ChatTip5", "ChatTip6"}}}) {
        SCOPED_TRACE(one.name);
        TestStage stage{account().full()};
        if (one.isFriend) stage.merge(R"({"friends": [{"uid": "900007"}]})", Req::FriendGetFriendList);
        user().guild_id_ = one.hasGuild ? "9" : "";
        openPlayerMenu(stage.scene(), Json{{"uid", "900007"}, {"name", "Pei Rong"}}.with("gContent", one.gContent),
                       {.canBlock = one.fromChat, .fromChat = one.fromChat});
        stage.settle();
        std::vector<std::string> names;
        for (QVButton* button : stage.all<QVButton>()) names.push_back(button->name);
        EXPECT_EQ(names, one.buttons);
        EXPECT_FLOAT_EQ(stage.get("eqCaseBg").size.height, 60 + 15 + 62.5f * float(names.size()));
    }
}

TEST(PlayerCard, BefriendsAndTakesLeave) {
    TestStage stage{account().full()};
    openPlayerCard(stage.scene(), "900007");
    stage.settle();
    const auto isFriend = [&] {
        return stage.server().withWorld(
            [&](World& world) { return world.accounts.byUid().at(user().uid_).state<Friends>().has("900007"); });
    };
    const bool before = isFriend();
    stage.tap("btnNode1").settle();
    EXPECT_EQ(isFriend(), !before);
    stage.tap("btnNode1").settle();
    EXPECT_EQ(isFriend(), before);
}

TEST(PlayerCard, LeadsToHisCity) {
    CityStage stage;
    RequestTarget lord;
    lord.send(Req::SlgChooseCategory, {{"category", 2}});
    stage.settle();
    openPlayerCard(stage.city(), "900007");
    stage.settle().tap("cityNode").settle().tap("rightBtnNode").settle().wait(2);
    const auto& land = the<SLGData>().getMapInfo();
    EXPECT_TRUE(std::ranges::any_of(land, [](const auto& entry) { return entry.second.lord == "900007"; }));
}

// In each window shape, with the panel on every tab.
TEST(Chat, LooksWhole) {
    for (const auto& [shape, size] :
         {std::pair<const char*, Size>{"design", designSize}, {"tall", {1024, 768}}, {"flat", {1280, 640}}}) {
        SCOPED_TRACE(shape);
        ChatStage stage{account().full().vip(9), {.stage = {.window = size}}};
        stage.hear("world", "Who guards the north gate at night? My men hear drums there, and geese.", Calendar::day);
        stage.hear("world", "Ten draws. Ten! And all of them spears.");
        stage.hear(user().uid_, "Greetings! We seem to march at the same pace.", Calendar::day);
        stage.openChat().say("The road to Shu has no end, or so it seems to me.");
        stage.wait(11);
        for (int tab = 1; tab <= 4; ++tab) {
            if (tab == 2) continue;
            stage.tap("chatTab" + std::to_string(tab)).settle();
            stage.shot(formatText("chat%d-%s", tab, shape));
            EXPECT_THAT(stage.blemishes(), IsEmpty()) << tab;
        }
    }
}

}  // namespace

SCREENS(PlayerMenu) {
    const Json player{{"uid", "900007"}, {"name", "Pei Rong"}};
    return {{.name = "PlayerMenu",
             .reach = [=](TestStage& stage) { openPlayerMenu(stage.scene(), player, {.canBlock = true}); },
             .wayOut = ScreenRow::outside,
             .player = account().full()},
            {.name = "PlayerCard",
             .reach = [](TestStage& stage) { openPlayerCard(stage.scene(), "900007"); },
             .player = account().full()},
            {.name = "PlayerCardInTheDark",
             .reach = [](TestStage& stage) { openPlayerCard(stage.scene(), "900012", {.name = "Pei Rong"}); },
             .player = account().full()}};
}
