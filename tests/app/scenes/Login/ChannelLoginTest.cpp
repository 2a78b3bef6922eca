/*
 * Plays the phone's side of a channel login: the scene asks the host to log in, the test answers
 * through the recorded callbacks, and the server shows which fields reach the open id request. A
 * table of editions is walked from the first question through a cancel, a slow server and the main
 * scene to the logout, and separate tests cover repeated answers, payments, old hosts and the
 * enter button. The stage adds the host to LoginStage. A launch must have asked the host before a
 * test can answer it.
 */
#include <gmock/gmock.h>

#include "app/Data/Shops/ChargeData.h"
#include "app/scenes/Login/LoginStage.h"
#include "engine/base/Settings.h"

using namespace testing;

namespace {

// The game on a phone whose host the test plays.
class PhoneStage : public LoginStage {
public:
    // The target is set before the app exists and follows from the edition's name: one that starts
    // with "ios" is an iPhone, any other is Android.
    explicit PhoneStage(const std::string& edition)
        : LoginStage({.settings = {.defaultEdition = edition}, .beforeApp = [=] {
                          auto& phone = static_cast<RecordingHost&>(the<HostBridge>());
                          phone.target = edition.starts_with("ios") ? TargetSystem::iPhone : TargetSystem::android;
                          phone.answers["playMovie"] = phone.answers["ZQViewController.playMovie"] = std::nullopt;
                      }}) {}

    std::vector<HostBridge::Call> logins() {
        std::vector<HostBridge::Call> asked = host().calls;
        // "ogon" without its first letter finds both LogonPelu and logonPelu. The calls are erased
        // from a copy, so the host's own record stays whole.
        std::erase_if(asked, [](const auto& call) { return call.operation.find("ogon") == std::string::npos; });
        return asked;
    }
    // Calls the latest login's callback whose name ends so; false when it has none.
    bool answer(std::string_view androidName, std::string_view iosName, const Json& value = {}) {
        // There must be a login to answer, since back() on an empty list is undefined. The call is
        // copied because the list is a temporary, and so that a callback which asks the host again
        // cannot disturb the loop.
        const HostBridge::Call latest = logins().back();
        // Names are matched by their end, and the first match wins. An empty name would match any
        // callback, so the side whose name is left empty must not be the one in use.
        for (const auto& [name, callback] : latest.callbacks)
            if (name.ends_with(host().isAndroid() ? androidName : iosName)) return callback(value), frame(), true;
        return false;
    }
    void logsIn(const Json& payload) { answer("login", "func1", payload); }

    // Of each request for the open id since the last call, its own fields and the open id.
    std::vector<Json> openIdRequests() {
        std::vector<Json> all;
        // Taking the received requests empties the server's list, so a second call reports just
        // the newer ones.
        for (const Incoming& in : server().takeReceived()) {
            if (in.request != Req::KREQOpenId) continue;
            Json own = Json::object();
            // Empty fields are left out, so the comparison also fails when an edition fills in a
            // field that it should not.
            for (const auto key : {"login_code", "userid", "login_time", "platform_detail", "open_id"})
                if (in.fields[key] != "") own = own.with(key, in.fields[key]);
            all.push_back(own);
        }
        return all;
    }
};

// How a player backs out of the host's login: through the login callback with nothing in it,
// through a callback of its own, which the iOS shapes here use, or not at all, which skips that
// part of the walk.
enum class Cancel { never, byEmptyAnswer, byCallback };

// What one edition asks of the host and makes of the answer. The string views own nothing, so they
// must point to text that lasts, such as literals.
struct Shape {
    std::string edition, operation;
    std::string_view arguments;  // of the first call, as JSON
    Json payload;
    std::string_view fields;
    Cancel cancel = Cancel::byEmptyAnswer;
    bool logsOut = true;
};

constexpr std::string_view both = R"({"login_code": "t", "userid": "7"})", codeAlone = R"({"login_code": "t"})",
                           uidAlone = R"({"userid": "7"})", iosMode = R"({"functype": 1})";

// The payloads show how each answer is cut up: "7,t,more" gives userid 7 and login_code t and
// drops the rest, while "a,b;c" goes whole into login_code. "a+b%41" must arrive unchanged, which
// fails if it is sent without proper escaping.
std::vector<Shape> shapes() {
    using enum Cancel;
    // The uid is a number here but is expected as the text "7" in the request.
    const Json record{{"uid", 7}, {"token", "t"}};
    return {
        {"huge_android_pelu_2", "LogonPelu", "[1]", "7,t,more", both},
        {"android_willow", "LogonWillow", "[1]", "7", uidAlone, byEmptyAnswer, false},
        {"android_reed", "LogonReed", "[1]", "7,t", both},
        {"android_plum", "LogonPlum", "[1]", "7,t,99", R"({"login_code": "t", "userid": "7", "login_time": "99"})"},
        {"android_twin", "LogonTwin", R"(["none", 1])", "7,t,post",
         R"({"login_code": "t", "userid": "7", "platform_detail": "post"})"},
        {"android_pine", "LogonPine", "[1]", "a,b;c", R"({"login_code": "a,b;c"})"},
        {"android_ginkgo", "LogonGinkgo", "[1]", "a+b%41", R"({"login_code": "a+b%41"})", byEmptyAnswer, false},
        {"android_peony", "LogonPeony", "[1]", "7;t", codeAlone, byEmptyAnswer, false},
        {"android_orchid", "LogonOrchid", "[1]", "t", codeAlone},
        {"android_weben", "LogonZQ", "[1]", "7", uidAlone, byEmptyAnswer, false},
        {"android_fern", "LogonFern", "[1]", "7", R"({"open_id": "fern_7"})"},
        {"ios_peluhd",
         "PeLuViewController.logonPelu",
         R"({"functype": 1, "areaid": "all_1"})",
         {{"userID", "7"}, {"token", "t"}},
         both,
         byCallback,
         false},
        {"ios_crane", "SDKHelp.sdkLogon", iosMode, record, both},
        {"ios_heron", "SDKHelp.sdkLogon", iosMode, record, codeAlone},
        {"ios_finch", "FinchHelp.logon", iosMode, record, both, byCallback},
        {"ios_magpie", "MagpieHelp.logon", iosMode, record, codeAlone, never},
        {"ios_en", "SDKHelp.sdkLogon", iosMode, record, uidAlone},
    };
}

class ChannelShape : public TestWithParam<Shape> {};

void PrintTo(const Shape& shape, std::ostream* out) {
    *out << shape.edition;
}

}  // namespace

TEST_P(ChannelShape, IsWalkedFromTheHostsLoginToItsLogOut) {
    const Shape& shape = GetParam();
    PhoneStage stage(shape.edition);
    const bool android = stage.host().isAndroid(), threeModes = shape.edition == "android_orchid";
    const std::string button = shape.edition == "android_twin" ? "mail" : "enterBtn";
    // The mode is the last item of Android's argument list, even after another argument as in
    // ["none", 1], and the functype field on iOS.
    const auto modePassed = [&] {
        const Json arguments = stage.logins().back().arguments;
        return android ? arguments.items().back() : arguments["functype"];
    };
    stage.launch();
    ASSERT_THAT(stage.logins(), SizeIs(1));
    EXPECT_EQ(stage.logins()[0].operation, shape.operation);
    EXPECT_EQ(stage.logins()[0].arguments, Json::parse(shape.arguments));
    EXPECT_FALSE(stage.mayPress(button));
    // While the host is being asked, the button is there but can't be pressed; one edition hides
    // it altogether.
    EXPECT_EQ(stage.shows(button), shape.edition != "android_reed");

    if (shape.cancel != Cancel::never) {
        shape.cancel == Cancel::byCallback ? void(stage.answer({}, "func3"))
                                           : stage.logsIn(android ? "" : Json::object());
        stage.wait(2);
        ASSERT_TRUE(stage.mayPress(button));
        // A cancelled login must not reach the server. The press then asks the host again, in mode
        // 2 or 3 where the first question had 1.
        EXPECT_THAT(stage.openIdRequests(), IsEmpty());
        stage.click(button);
        EXPECT_EQ(modePassed(), Json(threeModes ? 3 : 2));
    }

    // The info server is silent for twelve seconds, which only Android doesn't put up with.
    stage.server().failNext(Fault::late(12), 3);
    stage.logsIn(shape.payload);
    if (android) {
        // Android holds its request back for a while after the host's answer: 1.4 seconds later
        // nothing may have gone out.
        stage.wait(1.4);
        EXPECT_THAT(stage.openIdRequests(), IsEmpty());
    }
    // A hundred steps of 0.25 make 25 seconds, enough for Android to ask three times. iOS waits
    // out the twelve seconds with its single request.
    for (int step = 0; step < 100; ++step) stage.frame(0.25);
    // Every repeat must carry the same fields as the first request.
    EXPECT_EQ(stage.openIdRequests(), std::vector(android ? 3 : 1, Json::parse(shape.fields)));
    the<Session>().SplitPackageData = {};  // the English editions would stop to fetch it
    stage.playOn();
    stage.settle();

    // Counted before the logout, since the logout itself makes the scene ask the host anew.
    const size_t asked = stage.logins().size();
    // The answer is false when the host was given no logout callback, so this also checks the
    // editions that can't log out.
    ASSERT_EQ(stage.answer("logout", "func2"), shape.logsOut);
    if (!shape.logsOut) return;
    stage.waitUntil([&] { return stage.logins().size() > asked; });
    EXPECT_EQ(modePassed(), Json(threeModes ? 3 : 2));
    // Left in place, the saved open id would outlive the player who logged out.
    EXPECT_EQ(the<Settings>().getText(SAVED_OPEN_ID), "");
}

INSTANTIATE_TEST_SUITE_P(Login, ChannelShape, ValuesIn(shapes()), [](const auto& info) { return info.param.edition; });

TEST(ChannelLogin, EachCallbackGoesOnOnceAndARefusalEndsNoLoop) {
    PhoneStage stage("android_elm");
    // The scene asks for the open id after the host has answered, so both refusals are still
    // waiting when the two answers below arrive.
    stage.launch().server().failNext(Fault::refuse(11), 2);
    EXPECT_EQ(stage.logins()[0].arguments, Json::array({stage.server().address() + "elm_open_id/", 1}));
    stage.logsIn("7");
    stage.logsIn("7");
    stage.wait(3);
    EXPECT_THAT(stage.openIdRequests(), SizeIs(2));
    stage.click("enterBtn");
    EXPECT_THAT(stage.logins(), SizeIs(2)) << "without a server list there is nowhere to log in";
    // Each of the two refused answers has a loop that tries again. The first to succeed must stop
    // the other too, or a second request would follow.
    stage.wait(12);
    EXPECT_THAT(stage.openIdRequests(), SizeIs(1)) << "the first success ends both loops";
    EXPECT_TRUE(stage.click("enterBtn").inMainScene());
}

TEST(ChannelLogin, PaymentsLearnTheChannelsPlayer) {
    // The functions read global data, so they must run while the stage of their edition is alive.
    // One answer is cut at a comma, one at a semicolon, and the last has a number that must come
    // back as text.
    const std::tuple<std::string, Json, std::function<Json()>> cases[]{
        {"android_maple", "7,t", [] { return the<ChargeData>().getPartnerPlayerId(1).value(); }},
        {"android_peony", "7;t", [] { return the<ChargeData>().getPartnerPlayerId(2).value(); }},
        {"ios_en", {{"uid", 7}}, [] { return the<ChargeData>().getOvixUserId(); }},
    };
    for (const auto& [edition, payload, kept] : cases) {
        PhoneStage stage(edition);
        stage.launch();
        stage.logsIn(payload);
        stage.wait(2);
        EXPECT_EQ(kept(), Json("7")) << edition;
    }
}

TEST(ChannelLogin, AnOldHostExitsOnceAtOneVersion) {
    PhoneStage stage("ios_egret");
    stage.launch();
    EXPECT_THAT(stage.logins(), SizeIs(1));
    // The updated config and the saved version must both be in place before the launch that reads
    // them.
    ASSERT_TRUE(
        writeFile(the<Files>().writable() / UPDATE_FOLDER / "res" / UPDATED_CONFIG_FILE, R"({"GAME_VERSION": 1.502})"));
    the<Settings>().set("DE_VERSION", "a1.500");
    stage.launch();
    EXPECT_THAT(stage.logins(), SizeIs(2));

    // With the saved version gone, the same config makes the scene announce the end and leave
    // within two seconds, instead of asking the host: the logins stay at two. The launch after
    // that asks again, so it does not exit twice.
    the<Settings>().remove("DE_VERSION");
    EXPECT_TRUE(stage.launch().toasted("The game is about to close. Please log in again!"));
    EXPECT_FALSE(stage.host().exited);
    EXPECT_TRUE(stage.wait(2).host().exited);
    EXPECT_THAT(stage.logins(), SizeIs(2));
    stage.launch();
    EXPECT_THAT(stage.logins(), SizeIs(3));
}

TEST(ChannelLogin, TheEnterButtonWaitsWhereTheHostMayNeverAnswer) {
    PhoneStage stage("ios_swift");
    EXPECT_TRUE(stage.launch().mayPress("enterBtn"));
    EXPECT_FALSE(stage.launch().mayPress("enterBtn")) << "only at the first login";
    // With this answer set, the button can be pressed although it is no longer the first login.
    stage.host().answers["SDKHelp.sdkLogon"] = std::nullopt;
    EXPECT_TRUE(stage.launch().mayPress("enterBtn"));
    the<MyApp>().MYPlatform = "ios_quail";
    EXPECT_THAT(stage.launch().click("enterBtn").requests(), IsEmpty());
}
