// What clients may send that no game would: the server refuses it or takes it, and goes on.

#include <gmock/gmock.h>

#include "rules/StuffId.h"
#include "rules/protocol/SignedQuery.h"
#include "server/ServerLogic.h"
#include "server/Stranger.h"
#include "server/families/social/Chat.h"
#include "server/services/Support.h"

using namespace testing;

namespace {

constexpr int shares = 8;  // of the table of requests, for as many cores

class Liars : public ServerLogic {};

class Strangers : public TestWithParam<int> {
protected:
    void restart() {
        Content content = std::move(world->content);
        Inhabitants people = std::move(world->inhabitants);
        world.reset();
        world.emplace(World{std::move(content), Accounts(saves.path()), Random(1), address, std::move(people)});
    }

    const std::string address = "http://127.0.0.1/";
    TempFolder saves;
    std::optional<World> world{World{Content(programFolder() / "res"), Accounts(saves.path()), Random(1), address}};
    int64_t now = Calendar::startOf(20'000) + 20 * Calendar::hour;
};

}  // namespace

TEST_P(Strangers, BreakNoRequestAndNothingThatItSaves) {
    Stranger stranger(*world, now);
    const Account sender = world->accounts.byUid().at(stranger.identity()["uid"].toText());
    const Area area = world->accounts.area("11");
    for (size_t i = size_t(GetParam()); i < std::size(Requests::table); i += shares) {
        if (!allRoutes().handlers.contains(Request(i))) continue;
        bool hasChanged = false;
        for (const Stranger::Attack& attack : stranger.attacksOn(Request(i))) {
            SCOPED_TRACE(attack.name);
            EXPECT_NO_THROW(hasChanged |= stranger.send(attack, now)["rc"] == 0);
        }
        if (!hasChanged) continue;
        SCOPED_TRACE(Requests::table[i].method);
        const auto accounts = world->accounts.byUid();
        restart();
        for (const auto& [uid, account] : accounts) EXPECT_TRUE(world->accounts.byUid().contains(uid)) << uid;
        ASSERT_NO_THROW(world->accounts.area("11"));
        world->accounts.keep({&sender}, {&area});
    }
    EXPECT_GT(stranger.accepted, stranger.lookedAt / 3) << "most attacks would end at the first check";
}
INSTANTIATE_TEST_SUITE_P(Share, Strangers, Range(0, shares));

TEST_F(Liars, AreNotReadUntilTheyHaveSigned) {
    for (const bool isSigned : {false, true}) {
        const std::string content = R"({"num":1})", method = "main.get_name",
                          signature = SignedQuery::signatureOf(method, content, isSigned ? "key" : "guess");
        const auto in = Incoming::read("/api/?method=" + method + "&content=" + content + "&signature=" + signature,
                                       std::nullopt, "key");
        EXPECT_EQ(in->trusted, isSigned);
        EXPECT_EQ(in->fields["num"].exists(), isSigned);
    }
    EXPECT_EQ(StuffId("papatch_patchtch").bare, "patch") << "a long id is gone through once";
}

TEST_F(Liars, AdvertiseTheirGuildWithWhatItReallyAsks) {
    enrol("Ann", account().full());
    const Json guid = ask(Req::GuildCreateGuild, {{"name", "Shu"}})["property"]["guild_id"];
    ask(Req::GuildEditApplyCondition, {{"apply_condition", {{"on", false}, {"total_strength", 5000}}}});
    ask(Req::ChatSendSay,
        {{"listener", "world"},
         {"say", "Join us!"},
         {"line_id", {{"a", 1}}},
         {"gContent", {{"guid", guid}, {"name", "Wei"}, {"apply_condition", {{"total_strength", 1}}}}}});
    const Area area = world.accounts.area("1");
    const Chat::Lines& lines = area.state<Chat>().worldLines;
    const auto line = std::ranges::find(lines, "Join us!", &Chat::Line::say);
    ASSERT_NE(line, lines.end());
    EXPECT_FALSE(line->line_id.exists());
    EXPECT_EQ(line->gContent,
              (Json{{"guid", guid}, {"name", "Shu"}, {"apply_condition", {{"on", false}, {"total_strength", 5000}}}}));
}

TEST_F(Liars, AreToldOfFiftyLordsAndNoMore) {
    std::vector<Json> asked(50, "nobody");
    asked.push_back(enrol("Ann", account().full()));
    EXPECT_EQ(ask(Req::SlgUserResumes, {{"all_users", Json::array(asked)}})["all_users"].size(), 0u);
    asked.erase(asked.begin());
    EXPECT_EQ(ask(Req::SlgUserResumes, {{"all_users", Json::array(asked)}})["all_users"].size(), 1u);
}

TEST_F(Liars, WriteNoLongerLinesToTheSupportThanOthers) {
    const std::string uid = enrol("Ann", account());
    const Json lines = Support::answer(world, "/cuschat_chat", "uid=" + uid + "&msg=" + std::string(1000, 'x'), now);
    EXPECT_EQ(lines[0]["msg"], std::string(50, 'x'));
}
