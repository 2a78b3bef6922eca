/*
 * Lets the made-up people of an area chat while the clock runs, and checks what a player gets to
 * hear. Time passes by requests: a test moves `now`, polls so that the server catches up with the
 * lines that are due, and takes the new ones with news(). That call moves the mark `heard`, which
 * is shared by all senders of a fixture, so a test that switches `sender` and wants the whole
 * history must set it back to 0. Some tests change the world's content first, to silence talk that
 * would blur the result. The last ones cover the support's answers and the cleaning of typed text.
 */
#include "engine/base/Url.h"
#include "rules/protocol/TypedText.h"
#include "server/ServerLogic.h"
#include "server/families/guild/MonsTower.h"
#include "server/families/social/Chat.h"
#include "server/people/People.h"
#include "server/services/Support.h"

using namespace testing;

namespace {

struct Gossip : ServerLogic {
    // A copy of a chat line. heardBy gives pointers, and the area they come from ends with news(),
    // while tests keep lines for longer.
    struct Line {
        int64_t id, time;
        std::string uid, listener, say;
        bool operator==(const Line&) const = default;
    };

    // What the sender hears for the first time.
    std::vector<Line> news() {
        std::vector<Line> lines;
        const Area area = world.accounts.area("1");
        for (const Chat::Line* line : area.state<Chat>().heardBy(saved(), heard))
            lines.push_back({line->id, line->time, line->uid(), line->listener, line->say});
        // The mark moves to the latest line of the area, also past lines this sender may not hear.
        // Calling news() twice in a row therefore gives nothing the second time.
        heard = area.state<Chat>().latest;
        return lines;
    }
    void poll() { ask(Req::MainNoticeWorld); }
    // Asks about any moment, not just the present: the Call is built with `moment` in place of
    // `now`, so a line can be checked against the time it bears.
    bool isOnline(const std::string& uid, int64_t moment) {
        const Call call{world, moment, {}, saved()};
        return People::isOnline(call, uid);
    }

    // Puts the player straight into the first guild that has room, without a request. The change
    // is made on the Call's own player and area, so both have to be kept or the next request would
    // not see it. At least one guild must have room.
    void joinAGuild(const std::string& me) {
        Call call{world, now, {}, saved()};
        const auto guilds = guildsOf(call);
        const auto open =
            std::ranges::find_if(guilds, [&](const GuildEntry& one) { return !one.guild.isFull(world.content); });
        admit(call, open->guild, me);
        world.accounts.keep({&call.player(me)}, {&call.area()});
    }

    int64_t heard = 0;
};

// Two weeks with an hour in the morning, all evening, and three days away.
TEST_F(Gossip, GoesOnForTwoWeeksWithoutRepeatingItself) {
    world.content.replaceOwn("people", world.content.own("people").with("count", 240));
    const std::string me = enrol("me", account().room("5_1"));
    // The key is day, speaker and sentence. One person may not repeat himself within a day;
    // another may say the same, and so may he on a later day.
    std::set<std::tuple<int64_t, std::string, std::string>> said;
    std::set<std::string> wroteToMe;
    int byDay = 0, byNight = 0;
    const int64_t start = Calendar::startOf(20'000);
    for (int day = 0; day < 14; ++day) {
        // Days 6, 7 and 8 pass without a poll, which leaves eleven days of listening.
        if (day >= 6 && day < 9) continue;
        // Two hours by night, and one plus five by day. The divisors 2 and 6 at the end are these
        // hours.
        for (const auto& [from, to] : {std::pair{0, 2}, {8, 9}, {18, 23}}) {
            for (now = start + day * Calendar::day + from * Calendar::hour;
                 now < start + day * Calendar::day + to * Calendar::hour; now += 180) {
                poll();
                for (const Line& line : news()) {
                    EXPECT_TRUE(said.emplace(Calendar::dayOf(line.time), line.uid, line.say).second) << line.say;
                    EXPECT_TRUE(isOnline(line.uid, line.time)) << line.say;
                    // Cleaning the line as if a player had typed it must change nothing, so it
                    // keeps to the same length and characters.
                    EXPECT_EQ(line.say, TypedText::line(line.say)) << "no player could type that";
                    // A brace would be a gap in the sentence that nobody filled.
                    EXPECT_THAT(line.say, Not(HasSubstr("{")));
                    if (line.listener == me) wroteToMe.insert(line.uid);
                    // Lines older than one step of 180 seconds were caught up after an absence.
                    // They are checked like the others but left out of the hourly rate, which they
                    // would swell.
                    if (line.time < now - 180) continue;
                    (from == 0 ? byNight : byDay) += 1;
                }
            }
        }
    }
    EXPECT_THAT(wroteToMe.size(), AllOf(Ge(5), Le(80)));
    // Per hour, the day must bring more than three times what the night does. With 20 lines by
    // night, 3 * 20 / 2 = 30, so byDay / 6 has to be 31 or more.
    EXPECT_GT(byDay / 6, 3 * byNight / 2) << "in each hour";
    // More than 420 lines in the 11 * 6 = 66 daytime hours listened to, which is over six an hour.
    EXPECT_GT(byDay, 14 * 6 * 5);
}

// A fixture that a test can build by hand, as often as it needs a fresh world. GoogleTest's Test
// is abstract without TestBody, hence the empty one.
struct OtherServer final : Gossip {
    void TestBody() override {}

    // Polls through the last hour before noon in steps of `step` seconds and once more at noon
    // exactly, so that every step size ends at the same moment. The line ids are left out of the
    // result: time, speaker and words are what must agree. The clock has to stand four hours
    // before noon at the start.
    std::vector<std::string> hearUntilNoon(int64_t step) {
        const int64_t noon = now + 4 * Calendar::hour;
        enrol("me", account().room("5_1"));
        for (now = noon - Calendar::hour; now < noon; now += step) poll();
        now = noon;
        poll();
        std::vector<std::string> lines;
        for (const Line& line : news())
            if (line.listener == Chat::world) lines.push_back(std::to_string(line.time) + line.uid + line.say);
        return lines;
    }
};

TEST(GossipInPieces, IsTheSame) {
    // An hour's step polls twice, at eleven and at noon, while a step of 7 polls over five hundred
    // times. What is said must not depend on how often somebody asks. The check for emptiness
    // keeps two silent servers from passing as equal.
    const std::vector<std::string> inOne = OtherServer().hearUntilNoon(Calendar::hour);
    EXPECT_THAT(inOne, Not(IsEmpty()));
    EXPECT_EQ(OtherServer().hearUntilNoon(7), inOne);
}

// Whatever he is called: that name is no gap to be filled.
TEST_F(Gossip, GreetsANewcomerByHisName) {
    enrol("{who}", account().room("5_1"));
    poll();
    // Gives the greeting time to be written; the poll before it is the one that makes the newcomer
    // known.
    now += 2 * Calendar::minute;
    poll();
    EXPECT_THAT(news(), Contains(Field(&Line::say, HasSubstr("{who}"))));
}

TEST_F(Gossip, AnswersInPrivateOnceAndOnlyWhenThere) {
    const std::string me = enrol("me", account().room("5_1"));
    const std::string other = world.inhabitants.of("1", world.content)[3].uid;
    const auto write = [&](const std::string& text) { ask(Req::ChatSendSay, {{"listener", other}, {"say", text}}); };
    // Both lines are sent before the next poll, so one answer has to serve for the two.
    write("Hello!");
    write("Shall we duel?");
    std::vector<Line> answers;
    // Minute by minute for up to three days, since the other may be away; the first minute that
    // brings an answer ends it.
    for (int minute = 0; minute < 3 * 24 * 60 && answers.empty(); ++minute) {
        now += 60;
        poll();
        for (const Line& line : news())
            if (line.uid == other && line.listener == me) answers.push_back(line);
    }
    ASSERT_EQ(answers.size(), 1);
    EXPECT_TRUE(isOnline(other, answers[0].time));
}

TEST_F(Gossip, FillsTheGuildsChannelForItsMembersAlone) {
    const std::string outsider = enrol("outsider", account().room("5_1"));
    const std::string me = enrol("me", account().room("5_1").coin(5000));
    joinAGuild(me);
    std::set<std::string> speakers;
    // Eleven in the evening of the same day, which leaves time for members to come online.
    const int64_t evening = Calendar::startOf(Calendar::dayOf(now)) + 23 * Calendar::hour;
    for (; now < evening; now += 600) {
        poll();
        for (const Line& line : news())
            if (line.listener == Chat::guild) speakers.insert(line.uid);
    }
    Call call{world, now, {}, saved()};
    EXPECT_THAT(speakers, Not(IsEmpty()));
    for (const std::string& uid : speakers) EXPECT_EQ(guildOf(call, uid)->guid, guildOf(call, me)->guid);
    // The outsider reads from the beginning, not from where the member stopped, so any guild line
    // she could hear would show up.
    sender = outsider;
    heard = 0;
    EXPECT_EQ(std::ranges::count(news(), Chat::guild, &Line::listener), 0);
}

// An update has fewer lords than the saves name: in friendships, ladders, guilds, and lines that wait to be said.
TEST_F(Gossip, GoesOnWithoutLordsWhoAreGone) {
    const std::string me = enrol("me", account().full());
    ask(Req::KREQLOGIN);
    // Copied while all lords still exist, because their uids are needed after the list has been
    // cut.
    const std::vector<Resident> before = world.inhabitants.of("1", world.content);
    // The first 25 stay. The others are befriended and written to, so that their names are in the
    // saves when they go.
    for (size_t i = 25; i < before.size(); ++i) {
        ask(Req::FriendAddFriend, {{"fid", before[i].uid}});
        ask(Req::ChatSendSay, {{"listener", before[i].uid}, {"say", "Hello!"}});
        // At 7 seconds apart no more than nine lines fall into a minute, below the ten after which
        // the chat makes a sender wait.
        now += 7;
    }
    const auto showBoards = [&] {
        // Asked before and after the cut: first so that boards exist with the old names, then to
        // see that they can still be shown.
        for (const Routes::Board& board : allRoutes().boards) ask(Req::MainSingleTop, {{"top_type", board.type}});
    };
    showBoards();
    {
        // `guild` refers into this Call's area, so the area is kept before the block ends and
        // takes the change with it.
        Call call{world, now, {}, saved()};
        Guild& guild = *guildOf(call, me);
        for (const auto& [uid, member] : guild.members)  // they wait for the evening
            if (People::isMadeUp(uid)) towerOf(call, guild).heldBack[uid] = 1;
        world.accounts.keep(call.area());
    }

    world.content.replaceOwn("people", world.content.own("people").with("count", 25));
    // The list of inhabitants is emptied along with the change of content, so that it is made anew
    // from the 25.
    world.inhabitants = {};
    showBoards();
    // The state that each request below starts from. It is put back after every one, so that no
    // handler's effect reaches the next.
    const Account lord = saved();
    const Area area = world.accounts.area("1");
    const auto& rows = allRoutes().handlers;
    // A request can have several rows under one key. upper_bound jumps to the next key, so each
    // request is asked once.
    for (auto row = rows.begin(); row != rows.end(); row = rows.upper_bound(row->first)) {
        if (Requests::has(row->first, Requests::infoServer)) continue;
        // The fields are too few for many handlers, and other refusals are fine. The one message
        // that may not come is that a player is missing.
        EXPECT_NE(answer(row->first, {{"opp_index", 1}, {"top_type", "last"}})["data"]["msg"],
                  "There is no such player.")
            << Requests::methodOf(row->first);
        world.accounts.keep({&lord}, {&area});
    }
    // Throws away what was heard so far, so the count at the end covers the two days that follow.
    news();
    for (const int64_t morning = now; now < morning + 2 * Calendar::day; now += Calendar::hour) poll();
    EXPECT_GT(std::ranges::count(news(), Chat::world, &Line::listener), 10);
}

struct PrivateTalks : Gossip {
    // Sends numbered lines, such as "Bo 0" and "Bo 1", so that each can be told apart later. Their
    // spacing of 7 seconds stays below the limit for one minute. Leaves `sender` at `from` and the
    // clock 7 seconds further for each line.
    std::vector<std::string> write(const std::string& from, const std::string& to, int lines) {
        sender = from;
        std::vector<std::string> said;
        for (int i = 0; i < lines; ++i) {
            now += 7;
            said.push_back(from + " " + std::to_string(i));
            ask(Req::ChatSendSay, {{"listener", to}, {"say", said.back()}});
        }
        return said;
    }
    // Everything still kept for this player except the world's talk, read from the start. Leaves
    // `sender` at `uid`.
    std::vector<std::string> heardBy(const std::string& uid) {
        sender = uid;
        heard = 0;
        std::vector<std::string> lines;
        for (const Line& line : news())
            if (line.listener != Chat::world) lines.push_back(line.say);
        return lines;
    }
};

TEST_F(PrivateTalks, AreNotPushedOutByWhoeverTalksMost) {
    const std::string ann = enrol("Ann", account().room("3_1")), bo = enrol("Bo", account().room("3_1")),
                      pest = enrol("Pest", account().room("3_1"));
    const std::vector<std::string> talk = write(bo, ann, 20);
    write(pest, ann, 120);
    // 140 lines were written to her and 100 are shown. Bo's 20 must all be among them, so it is
    // the pest who loses 40.
    EXPECT_THAT(heardBy(ann), AllOf(SizeIs(100), IsSupersetOf(talk)));

    sender = ann;
    ask(Req::doBlackUid, {{"black_uid", pest}});
    // The declarators run from left to right: `before` is read first, and then the blocked line is
    // written.
    const std::vector<std::string> before = heardBy(ann), unheard = write(pest, ann, 1);
    EXPECT_EQ(heardBy(ann), before);
    EXPECT_THAT(heardBy(pest), Contains(unheard[0])) << "he isn't told";
}

// Not by what is kept of it: a full box loses lines that were just said.
TEST_F(PrivateTalks, EndForAMinuteAfterTenLines) {
    const std::string ann = enrol("Ann", account().room("3_1")), pest = enrol("Pest", account().room("3_1"));
    Area area = world.accounts.area("1");
    // A hundred lines to a hundred different listeners, put straight into the store. The pest's
    // box is then full before he sends anything, which is the case where counting the kept lines
    // would mislead.
    for (int i = 0; i < 100; ++i)
        area.state<Chat>().privateLines[pest].lines.push_back(
            {.listener = std::to_string(2'000'000 + i), .say = "Hi", .speaker = {{"uid", pest}}});
    world.accounts.keep(area);
    int said = 0;
    // The clock stands still for all thirty tries. A line without wait_time was accepted, and that
    // must be so for ten of them.
    for (int i = 0; i < 30; ++i)
        said += !ask(Req::ChatSendSay, {{"listener", ann}, {"say", "Hi"}})["wait_time"].exists();
    EXPECT_EQ(said, 10);
    now += 60;
    EXPECT_FALSE(ask(Req::ChatSendSay, {{"listener", ann}, {"say", "Hi"}})["wait_time"].exists());
}

// A question gets an answer to it, or a shrug, also when somebody is still writing to the greeting before it, and when
// an impatient one asks more often than there are answers.
TEST_F(Gossip, AnswersWhatItIsAsked) {
    const std::string me = enrol("me", account().room("5_1"));
    const std::string other = world.inhabitants.of("1", world.content)[3].uid;
    const Json replies = world.content.own("talk").need("replies").need("asked");
    // All sentences that may answer a word, whatever the speaker's manner, since the test doesn't
    // look up which manner he has. An empty word picks the rows without words, which are the
    // shrugs.
    const auto linesFor = [&](std::string_view word) {
        std::vector<std::string> lines;
        for (const Json& row : replies.items())
            if (word.empty() ? row["words"].empty() : std::ranges::count(row["words"].items(), Json(word)) > 0)
                for (const auto& [manner, some] : row["lines"].members())
                    for (const Json& line : some.items()) lines.push_back(line.toText());
        return lines;
    };
    for (const auto& [question, topic] : {std::pair{"How do I get heroes?", "heroes"},
                                          {"Can I join yours?", "join"},
                                          {"how are you", "how are you"},
                                          {"Will you be my friend?", "friend"},
                                          {"Where does the sun sleep", ""}}) {
        // A day's distance and an emptied news() keep the talk about the last question out of this
        // one.
        now += Calendar::day;
        poll();
        news();
        ask(Req::ChatSendSay, {{"listener", other}, {"say", "Hello!"}});
        // With the greeting that makes five lines within one second, still under the limit of ten,
        // and a single answer is expected for all of them.
        for (int i = 0; i < 4; ++i) ask(Req::ChatSendSay, {{"listener", other}, {"say", question}});
        std::vector<std::string> answers;
        for (int hour = 0; hour < 14 * 24 && answers.empty(); ++hour) {  // he may be away for days
            now += Calendar::hour;
            poll();
            for (const Line& line : news())
                if (line.uid == other && line.listener == me) answers.push_back(line.say);
        }
        ASSERT_THAT(answers, SizeIs(1)) << question;
        std::vector<std::string> fitting = linesFor(topic);
        // The content holds the gap and the heard line holds the name, so the gap, five characters
        // long, is filled here before the two are compared.
        for (std::string& line : fitting)
            if (const size_t at = line.find("{who}"); at != line.npos) line.replace(at, 5, "me");
        EXPECT_THAT(fitting, Contains(answers[0])) << question;
    }
}

// As long as there are others: one answers two greetings of a day differently, and so do two lords.
TEST_F(Gossip, SaysNoSentenceTwiceInADay) {
    // Stops the lords from writing of their own accord, so that private lines to the player are
    // answers.
    world.content.replaceOwn("talk", world.content.own("talk").with("writes", 0));
    const std::string me = enrol("me", account().room("5_1"));
    const std::vector<Resident> lords = world.inhabitants.of("1", world.content);
    std::map<int64_t, std::vector<std::string>> byDay;
    std::map<std::string, std::string> lastLetters;
    const auto listen = [&] {
        poll();
        for (const Line& line : news()) {
            if (line.listener != me) continue;
            byDay[Calendar::dayOf(line.time)].push_back(line.say);
            // exchange stores the new sentence and hands back the lord's previous one, which must
            // differ even if weeks lie between. At his first letter the previous one is empty.
            EXPECT_NE(std::exchange(lastLetters[line.uid], line.say), line.say) << "days apart";
        }
    };
    for (int day = 0; day < 60; ++day, now += Calendar::day) {
        // Two neighbours a day: lords 0 and 1 on day 0, 1 and 2 on day 1. So lord 1 is greeted on
        // two days running, and after twenty days the round starts again.
        for (const size_t lord : {size_t(day) % 20, size_t(day) % 20 + 1})
            ask(Req::ChatSendSay, {{"listener", lords[lord].uid}, {"say", "Hello!"}});
        listen();
    }
    // The loop has moved the clock once more after its last listen, so answers that came due since
    // then are still collected.
    listen();
    int talkative = 0;
    for (const auto& [day, lines] : byDay) {
        if (lines.size() > 3) continue;  // a greeting has three answers for everybody
        // Counts the days with two or three lines, where a repetition was possible at all. Without
        // enough of them the check would prove nothing.
        talkative += lines.size() > 1;
        EXPECT_THAT(std::set(lines.begin(), lines.end()), SizeIs(lines.size())) << PrintToString(lines);
    }
    EXPECT_GT(talkative, 10);
}

// Few are members, and often none of them is there.
TEST_F(Gossip, AnswersWhoAsksInTheGuildOnceSomebodyComes) {
    // No guild talk without cause, so a line in that channel is an answer.
    world.content.replaceOwn("talk", world.content.own("talk").with("guild_a_day", 0));
    const std::string me = enrol("me", account().room("5_1").coin(5000));
    // Read anew at each call, because members can come and go while the clock runs.
    const auto guild = [&] {
        Call call{world, now, {}, saved()};
        return *guildOf(call, me);
    };
    joinAGuild(me);
    const auto somebodyIsThere = [&](int64_t moment) {
        return std::ranges::any_of(guild().members, [&](const auto& member) {
            return People::isMadeUp(member.first) && isOnline(member.first, moment);
        });
    };
    // True if no made-up member is online at any of 24 moments in the next two minutes. The
    // questions are then asked into an empty room, and the answer has to wait for somebody.
    const auto isQuiet = [&] {
        for (int64_t soon = now; soon < now + 120; soon += 5)
            if (somebodyIsThere(soon)) return false;
        return true;
    };
    for (const auto& [first, second] : {std::pair{"Is anybody there?", "What should a new member do first?"},
                                        {"Who is our leader?", "Who is our leader?"}}) {  // to that there is one answer
        SCOPED_TRACE(second);
        while (!isQuiet()) now += 10 * Calendar::minute;
        poll();
        news();
        ask(Req::ChatSendSay, {{"listener", "guild"}, {"say", first}});
        ask(Req::ChatSendSay, {{"listener", "guild"}, {"say", second}});
        std::vector<Line> answers;
        // Goes on for the full two days even after an answer has come, so a second one would be
        // caught.
        for (const int64_t asked = now; now < asked + 2 * Calendar::day; now += 10 * Calendar::minute) {
            poll();
            for (const Line& line : news())
                if (line.listener == Chat::guild && line.uid != me) answers.push_back(line);
        }
        ASSERT_THAT(answers, SizeIs(1));
        EXPECT_TRUE(isOnline(answers[0].uid, answers[0].time));
        EXPECT_TRUE(guild().find(answers[0].uid));
    }
}

struct Petition {
    const char* text;
    const char* answer;  // part of it
};

// The word "lost" alone must not decide: in a battle it leads to advice on fighting, with a
// password to the device. Each petition comes from a player of its own, so no talk runs into
// another.
TEST_F(Gossip, TheSupportKnowsWhatItIsAskedFor) {
    for (const Petition& one : {Petition{"I lost in 2-5. What did I do wrong?", "three crystal colours"},
                                {"My heroes can't win in 3-1", "three crystal colours"},
                                {"I lost my password", "bound to this device"},
                                {"How do I get heroes?", "tavern"}}) {
        const std::string query = "uid=" + enrol(one.text, account().room("5_1")) + "&msg=" + percentEncode(one.text);
        Support::answer(world, "/cuschat_chat", query, now);
        // The reply is fetched an hour later, with the same query. It is the last line, after
        // whatever was said before it.
        now += Calendar::hour;
        const std::vector<Json> lines = Support::answer(world, "/cuschat_get", query, now).items();
        ASSERT_FALSE(lines.empty());
        EXPECT_THAT(lines.back()["msg"].toText(), HasSubstr(one.answer)) << one.text;
    }
}

struct BadLine {
    const char* name;
    Json fields;
};

TEST_F(Gossip, RefusesWhatNobodyCanSay) {
    const std::string me = enrol("me", account().room("5_1"));
    // He has joined no guild, is `me` himself in the fourth case, and uid 77 belongs to nobody.
    for (const BadLine& bad : {BadLine{"no text", {{"listener", "world"}}},
                               {"spaces", {{"listener", "world"}, {"say", "   "}}},
                               {"no guild", {{"listener", "guild"}, {"say", "Hi"}}},
                               {"himself", {{"listener", me}, {"say", "Hi"}}},
                               {"nobody", {{"listener", "77"}, {"say", "Hi"}}}})
        EXPECT_TRUE(refuses(Req::ChatSendSay, bad.fields)) << bad.name;
    // Ten lines pass although five were just refused at the same moment, so refusals don't count
    // towards the limit. The text is sent as a number here and is taken all the same.
    for (int i = 0; i < 10; ++i) ask(Req::ChatSendSay, {{"listener", "world"}, {"say", i}});
    EXPECT_GT(ask(Req::ChatSendSay, {{"listener", "world"}, {"say", "And"}})["wait_time"].toInt(), 0);
    // The eleventh was answered with a waiting time and isn't kept.
    EXPECT_EQ(std::ranges::count(news(), me, &Line::uid), 10);
}

TEST(TypedText, KeepsWhatOthersCanRead) {
    EXPECT_EQ(TypedText::line(std::string(60, 'a')), std::string(50, 'a'));
    // The emoji and the broken byte go, while the spaces around them stay, the leading one too.
    EXPECT_EQ(TypedText::line(" a \U0001F600b\xFF"), " a b");
    EXPECT_EQ(TypedText::line("a\u200B \u202Eb"), "a b") << "what can't be seen, or turns the writing";
    EXPECT_EQ(TypedText::name("a\u17B5\u180B\uFFF0\uFFF9", 9), "a");
    std::string lords;
    for (int i = 0; i < 60; ++i) lords += "王";
    // The limit is 50 characters, not bytes: each of these takes three bytes in UTF-8, and 50 * 3
    // = 150.
    EXPECT_EQ(TypedText::line(lords).size(), 150);
    // The emoji is dropped before the four are counted, so the space after it is the fourth
    // character.
    EXPECT_EQ(TypedText::text("a b\U0001F600 c", 4), "a b ");
}

}  // namespace
