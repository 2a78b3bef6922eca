/*
 * Checks how calls to the phone's system are worded and how its answers are read, with a recording
 * host in the system's place. A test picks the target system, makes a call, looks at the recorded
 * arguments and then plays the answer back by operation and callback name. What the callbacks hear
 * gathers in `heard` and `report`, so the order of the answers counts too.
 */
#include <gmock/gmock.h>

#include "app/Host/Host.h"
#include "app/TestStage.h"

using namespace testing;

namespace {

class HostTest : public Test {
protected:
    void answer(std::string_view operation, const std::string& callback, const Json& value = {}) {
        host.callBack(operation, callback, value);
        // The frame gives whatever the answer left for later a chance to happen before the test
        // looks.
        stage.frame();
    }

    Stage stage;
    // Taken from the stage, which therefore has to be declared above it.
    RecordingHost& host = stage.host();
    std::vector<std::string> heard;
    const Callback<const Host::SocialLogin&> noteLogin = [this](const Host::SocialLogin& login) {
        heard.push_back(login.token + "/" + login.userId);
    };
    Host::ChannelLogin login{.mode = LogonMode::atOnce,
                             .first = "http://info/",
                             .extra = {{"areaid", "all_1"}},
                             .keyPrefix = "c",
                             .onLogin = [this](const Json& payload) { heard.push_back(payload.dump()); },
                             .onCancel = [this] { heard.push_back("cancelled"); }};
    Host::RoleReport report;
    const Callback<const Host::RoleReport&> noteReport = [this](const Host::RoleReport& told) { report = told; };
};

}  // namespace

TEST_F(HostTest, AndroidGetsListsAndAnswersTexts) {
    host.target = TargetSystem::android;
    login.operation = "LogonZQ";
    Host::channelLogin(stage.scene(), login);
    EXPECT_EQ(host.calls.back().arguments, Json::array({"http://info/", 2}));
    EXPECT_EQ(host.calls.back().callbacks.size(), 1u);
    answer("LogonZQ", "login", "");

    Host::LogonFb(stage.scene(), noteLogin);
    // Android answers with one text split at commas: the first part is the token, the second the
    // user, further parts are dropped. A lone part leaves the user empty, hence `lone/`.
    answer("LogonFb", "callback", "token,7,more");
    Host::LogonGooglePlus(stage.scene(), noteLogin);
    answer("LogonGooglePlus", "callback", "lone");
    EXPECT_THAT(heard, ElementsAre(R"("")", "token/7", "lone/"));

    Host::submitRole("1001", "3", stage.scene(), noteReport);
    // The part 2.6 comes out as 3, and `x`, which is no number, as 0.
    answer("SubmitData", "callback", "1,2.6,x");
    EXPECT_THAT(report, FieldsAre(3, 0, Optional(1), Optional(0)));

    host.answers["GetAndroidSha1String"] = "abc";
    // No answer must read as an empty text, which leaves just `abc` in the sum below.
    host.answers["qxEncode"] = std::nullopt;
    EXPECT_EQ(Host::sha1String("text") + Host::qxEncode("password", "key"), "abc");
}

TEST_F(HostTest, IosGetsAndAnswersRecords) {
    host.target = TargetSystem::iPad;
    login.operation = "SDKHelp.sdkLogon";
    Host::channelLogin(stage.scene(), login);
    EXPECT_EQ(host.calls.back().arguments, (Json{{"areaid", "all_1"}, {"functype", 2}}));
    answer(login.operation, "cfunc3");
    answer(login.operation, "cfunc1", {{"uid", 5}});

    Host::LogonFb(stage.scene(), noteLogin);
    // Both records carry the same token, so the single `t/7` shows that only the state `succeed`
    // counts as a login.
    for (const char* state : {"cancelled", "succeed"})
        answer("FacebookHelp.sdkLogon", "callback", {{"loginState", state}, {"tokenString", "t"}, {"userID", "7"}});
    EXPECT_THAT(heard, ElementsAre("cancelled", R"({"uid":5})", "t/7"));

    Host::submitRole("1001", "3", stage.scene(), noteReport);
    answer("SDKHelp.checkFBAction", "func4", {{"count", 4}, {"iShow", 1}});
    EXPECT_THAT(report, FieldsAre(4, 1, Eq(std::nullopt), Eq(std::nullopt)));
}

// The first five calls run with the fixture's untouched target, the other two as an iPhone. One
// look at the end is enough, because a call let through by any of them would still be recorded.
TEST_F(HostTest, ASystemIsNotAskedForWhatItLacks) {
    Host::channelLogin(stage.scene(), login);
    Host::LogonFb(stage.scene(), noteLogin);
    Host::submitRole("1001", "3", stage.scene(), noteReport);
    Host::showFBAction("1001", "3");
    Host::qxEncode("password", "key");
    host.target = TargetSystem::iPhone;
    Host::CreatRole("3");
    Host::LogonGooglePlus(stage.scene(), noteLogin);
    EXPECT_THAT(host.calls, IsEmpty());
}
