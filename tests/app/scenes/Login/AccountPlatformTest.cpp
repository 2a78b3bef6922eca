/*
 * Signs players up and in on the account platform, from the login screens down to the query that
 * goes over the wire. Most tests press through the screens on a test server and check who enters
 * the game, which accounts are remembered and which toast explains a refusal. Others send requests
 * past the screens, to show that the server checks for itself, or put a small HTTP server in the
 * platform's place to see the exact query. The stage's helpers return the stage, so steps chain in
 * the order in which a player would take them.
 */
#include <gmock/gmock.h>

#include "app/Data/Player/QXLogonData.h"
#include "app/Language/Language.h"
#include "app/Network/QXHttpComm.h"
#include "app/scenes/Login/LoginStage.h"
#include "engine/base/Digest.h"
#include "engine/base/Settings.h"
#include "engine/net/Http.h"
#include "engine/widgets/TextField.h"
#include "server/Call.h"

using namespace testing;
using Kind = SavedAccount::Kind;

namespace {

// The signs & + % have a meaning in a query, so this password arrives whole only if it is escaped
// exactly once: decoded once too often, %41 would turn into A.
constexpr char mail[] = "liu_bei@shu.example", password[] = "p&ach+184%41", number[] = "61234567";

QXLogonData& store() {
    return the<QXLogonData>();
}

// Keeps the order of the store, on which the tests that list exact names rely.
std::vector<std::string> savedNames() {
    std::vector<std::string> names;
    for (const SavedAccount& saved : store().getAccount()) names.push_back(saved.account);
    return names;
}

// An edition of the account platform, on a desktop unless the options say otherwise.
class AccountStage : public LoginStage {
public:
    explicit AccountStage(const Options& options = {.settings = {.defaultEdition = "android_qx"}})
        : LoginStage(options) {
        server().onConsole([this](const std::string& line) { console_ = line; });
        // Replaces the platform's content by a copy in which only the number of hash rounds
        // differs. This happens before launch(), so accounts made during a test find it in place.
        server().withWorld([](World& world) {
            world.content.replaceOwn("platform", world.content.own("platform").with("hash_rounds", 2));
        });
    }

    // The comma drops the result of launch() and returns the stage. Calling it again on the same
    // stage starts the game anew with what was saved, which is how the tests return to the title
    // screen.
    AccountStage& start() { return launch(), *this; }
    AccountStage& push(std::string_view path) { return click(path), *this; }
    AccountStage& fill(const std::string& entry, std::string_view text) {
        // The entry is emptied first, because typing adds to what is there and a form may be
        // filled in twice.
        get<TextField>(entry + "/entry").setText("");
        tap(entry + "/entry").type(text);
        return *this;
    }
    AccountStage& submitMail(std::string_view address, std::string_view first, std::string_view again) {
        return fill("account", address).fill("password", first).fill("again", again).push("confirmBtn");
    }
    // The code is the last six characters of the newest console line, since each line replaces the
    // one before. A code must have been asked for, as substr() throws on a shorter line.
    std::string code() {
        return server().withWorld([&](World&) { return console_.substr(console_.size() - 6); });
    }
    bool said(std::string_view key) { return toasted(Language::getLanText(key)); }

    // From the title screen into the game; answers whose character that is.
    std::string enter() {
        EXPECT_TRUE(click("enterBtn").inMainScene());
        return user().uid_;
    }

    // The platform's answer to a request that no screen has checked.
    Json ask(QXOp op, std::vector<std::string> values) {
        // This stays an absent value unless the callback runs within the two frames, so the tests
        // read a refusal as exists() being false.
        Json answer;
        the<QXHttpComm>().sendRequest(op, std::move(values), scene(), [&](const Json& reply) { answer = reply; });
        frames(2);
        return answer;
    }

private:
    std::string console_;
};

}  // namespace

TEST(AccountPlatform, AGuestBindsToMailAndKeepsHisCharacterAndNoSecretShowsAnywhere) {
    AccountStage stage;
    EXPECT_FALSE(stage.start().shows("enterBtn"));
    stage.shot("start-accounts");
    const std::string character = stage.push("guestBtn").enter();
    // Copied now, because binding replaces the guest's record, and his old password is still
    // needed as one of the secrets.
    const SavedAccount guest = store().latest().value();
    // The password is looked for in its plain and its encoded form, along with both keys and the
    // token.
    std::vector<std::string> secrets{
        guest.password, *store().userToken,      password,
        DEFAULT_QX_KEY, DEFAULT_QX_PASSWORD_KEY, QXProtocol::encodePassword(password, DEFAULT_QX_PASSWORD_KEY)};

    EXPECT_EQ(stage.start().text("accountName"), "Guest@" + guest.account.substr(0, 10));
    stage.push("registerBtn").push("mailBtn").fill("account", mail).fill("password", password).fill("again", password);
    std::string visible;
    // Gathered while the form is still open. The address must be readable in it, and the search at
    // the end shows that the password is not.
    for (const Label* label : stage.all<Label>()) visible += label->text();
    EXPECT_THAT(visible, HasSubstr(mail));
    stage.key(Key::enter).settle();
    EXPECT_EQ(stage.enter(), character);
    EXPECT_THAT(savedNames(), ElementsAre(mail));

    // A long name is cut to its first five characters before the @, so liu_bei reads liu_b...
    // here.
    EXPECT_EQ(stage.start().text("accountName"), "liu_b...@shu.example");
    EXPECT_EQ(stage.push("loginBtn").enter(), character);
    EXPECT_EQ(the<MyApp>().Game_FirstLogon, LogonMode::launch);
    // The second login may have brought another token, so that one joins the secrets too.
    secrets.push_back(*store().userToken);

    // Settings may still be in memory only, and the search below reads the files on disk.
    the<Settings>().flush();
    int guarded = 0;
    for (const Path& file : std::filesystem::recursive_directory_iterator(the<Files>().writable())) {
        const std::string text = readFile(file).value_or("");
        const bool isPasswords = file.stem() == "passwords";
        // The passwords file is the one place where the password may stand. It counts if it holds
        // the mail account's password and no longer the guest's, and there must be exactly one
        // such file. Other files join the text in which no secret may be found.
        guarded += isPasswords && text.find(password) != text.npos && text.find(guest.password) == text.npos;
        if (!isPasswords) visible += text;
    }
    EXPECT_EQ(guarded, 1);
    visible += stage.log();
    for (const std::string& secret : secrets) EXPECT_EQ(visible.find(secret), visible.npos) << secret;
}

TEST(AccountPlatform, TheMailFormChecksInOrderAndATypedLoginMendsTheSavedPassword) {
    AccountStage stage;
    stage.start().push("registerBtn").push("mailBtn");
    // Both the address and the repeated password are wrong here, but only the address is spoken
    // of. The next two lines mend one fault at a time: first "x" and "y" differ, then "x" twice is
    // too short.
    EXPECT_TRUE(stage.submitMail("a-b@c.d", "x", "y").said("RegisterLayerTip6"));
    EXPECT_FALSE(stage.said("RegisterLayerTip7"));
    EXPECT_TRUE(stage.submitMail(mail, "x", "y").said("RegisterLayerTip7"));
    EXPECT_TRUE(stage.submitMail(mail, "x", "x").said("RegisterLayerTip8"));
    // Nothing has been sent to the platform up to here: the form settles these mistakes by itself.
    EXPECT_THAT(stage.log(), Not(HasSubstr("auth/")));
    const std::string odd = "ab@c&d=e #+%41.f";
    const std::string character = stage.submitMail(odd, password, password).enter();

    // Spoils the remembered password, so the login by button fails until the right one is typed.
    store().setSaveAccountData(odd, "outdated", Kind::register_);
    EXPECT_TRUE(stage.start().push("loginBtn").said("QXHttpCommTip5"));
    // "thief1" has six characters and gets past the form's check, so it is the server that refuses
    // a name already taken.
    EXPECT_TRUE(stage.push("registerBtn").push("mailBtn").submitMail(odd, "thief1", "thief1").said("QXHttpCommTip8"));
    // With one account remembered, the second row is the entry for another account. A login typed
    // there saves the password that worked, and the last line then needs no typing.
    stage.push("closeBtnNode").push("accountBar").push("row2").fill("account", odd).fill("password", password);
    EXPECT_EQ(stage.push("confirmBtn").enter(), character);
    EXPECT_EQ(stage.start().push("loginBtn").enter(), character);
}

TEST(AccountPlatform, ANumberIsRegisteredOrBoundWithItsCode) {
    for (const bool asGuest : {false, true}) {
        AccountStage stage;
        const std::string guests = asGuest ? stage.start().push("guestBtn").enter() : "";
        stage.start().push("registerBtn").push("mobileBtn");
        EXPECT_TRUE(stage.fill("number", number).push("confirmBtn").said("MobileRegisterTip4"));
        EXPECT_EQ(stage.push("region").push("region2").text("regionName"), "Macau +853");
        // The list leaves out the region in use: once Macau is chosen, the second row, which was
        // Macau, reads Hong Kong.
        EXPECT_EQ(stage.push("region").text("region1") + stage.text("region2"), "Taiwan +886Hong Kong +852");
        stage.push("region").tap("confirmBtn").frames(2);

        const auto resend = [&] { return stage.text("getCodeBtn"); };
        EXPECT_EQ(resend(), "Resend(59)");
        // 232 frames of a quarter second make 58 seconds, which brings the count from 59 to 1.
        for (int step = 0; step < 4 * 58; ++step) stage.frame(0.25);
        const std::string first = stage.code();
        stage.tap("getCodeBtn").frames(2);
        // A tap during the countdown must do nothing: the count goes on from 1 and the server has
        // written no new code.
        EXPECT_EQ(resend() + stage.code(), "Resend(1)" + first);
        stage.wait(1);
        EXPECT_EQ(resend(), "Resend");
        stage.tap("getCodeBtn").frames(2);
        EXPECT_EQ(resend(), "Resend(59)");

        // The code has been sent but not typed, so an empty entry is refused.
        EXPECT_TRUE(stage.push("confirmBtn").said("QXHttpCommTip9"));
        stage.fill("code", stage.code()).push("confirmBtn");
        EXPECT_TRUE(stage.fill("password", "short").push("confirmBtn").said("RegisterLayerTip8"));
        const std::string character = stage.fill("password", password).push("confirmBtn").enter();
        // One line covers both rounds: a guest keeps his character, and in the other round a new
        // uid differs from the empty text.
        EXPECT_EQ(character == guests, asGuest);
        EXPECT_THAT(savedNames(), ElementsAre(number));
        EXPECT_EQ(stage.start().push("loginBtn").enter(), character);
        EXPECT_THAT(stage.log(), Not(HasSubstr(stage.code())));
    }
}

TEST(AccountPlatform, ABindingSurvivesALostReplyAndAFailedLoginAndItsChainTakesNoTouch) {
    AccountStage stage;
    const std::string character = stage.start().push("guestBtn").enter();
    // The request reaches the server but its answer is lost, so the client must go on treating the
    // player as a guest, whatever the server has done.
    stage.start().push("registerBtn").push("mailBtn").server().failPlatform(Fault::lostReply());
    EXPECT_TRUE(stage.submitMail(mail, password, password).said("exceptMsg1"));
    EXPECT_TRUE(store().latest()->isGuest());

    stage.server().failPlatform(Fault::late(1), 1);
    stage.server().failPlatform(Fault::httpStatus(502));
    // Sends the form again, then taps the close button for as long as the input lock is held. The
    // form has to be there at each pass, as closing it midway would cut the chain off.
    for (stage.tap("confirmBtn"); stage.scene().inputLock.held();) {
        ASSERT_TRUE(stage.shows("again"));
        stage.tap("closeBtnNode");
    }
    EXPECT_TRUE(stage.said("exceptMsg3"));
    // The binding is remembered although the step after it failed, so the login button is enough
    // to reach the same character.
    EXPECT_THAT(savedNames(), ElementsAre(mail));
    EXPECT_EQ(stage.push("closeBtnNode").push("loginBtn").enter(), character);
}

TEST(AccountPlatform, TheServerBelievesOnlySignaturesCodesAndTokens) {
    AccountStage stage;
    stage.start();
    // A number needs a code that was asked for and then confirmed. Here neither has happened, and
    // after the next request only the second is missing.
    EXPECT_FALSE(stage.ask(QXOp::registerGeneral, {number, "852", password}).exists()) << "no code was asked for";
    stage.ask(QXOp::getVerification, {number, "852"});
    EXPECT_FALSE(stage.ask(QXOp::registerGeneral, {number, "852", password}).exists()) << "none was confirmed";
    // The right code under another region's prefix belongs to a different number.
    EXPECT_FALSE(stage.ask(QXOp::verifyCode, {number, "853", stage.code()}).exists());
    // Five wrong guesses use the code up, so even the right one is refused afterwards and a new
    // one has to be asked for.
    for (int guess = 0; guess < 5; ++guess) stage.ask(QXOp::verifyCode, {number, "852", "guess"});
    EXPECT_FALSE(stage.ask(QXOp::verifyCode, {number, "852", stage.code()}).exists());
    stage.ask(QXOp::getVerification, {number, "852"});
    // One second more than ten minutes, after which the new code is too old.
    stage.clock().played += 601;
    EXPECT_FALSE(stage.ask(QXOp::verifyCode, {number, "852", stage.code()}).exists());
    EXPECT_FALSE(stage.ask(QXOp::register_, {number, password}).exists());
    EXPECT_FALSE(stage.ask(QXOp::register_, {mail, "short"}).exists());

    const Json own = stage.ask(QXOp::register_, {mail, password})["user_token"];
    const Json uid = stage.ask(QXOp::verify, {own.toText()})["user_info"]["uid"];
    const Json another = stage.ask(QXOp::registerQuick, {})["user_token"];
    // This account is already bound to mail, and only a guest can be bound.
    EXPECT_FALSE(stage.ask(QXOp::bindEmail, {mail, password, "new@shu.example", password}).exists()) << "no guest";
    const auto openIdFor = [&](const Json& fields) {
        RequestTarget sender;
        sender.send(Req::KREQOpenId, fields);
        stage.settle();
        // Takes the id and leaves the field empty, so a refused request cannot pass off the id of
        // the one before as its own.
        return std::exchange(stage.user().openid_, "");
    };
    const Json fields{{"userid", uid}, {"login_type", "android_qx"}};
    const std::string openId = openIdFor(fields.with("login_code", own));
    EXPECT_GE(openId.size(), 32u);
    // The token is genuine but belongs to another account than the uid, so no id is given.
    EXPECT_EQ(openIdFor(fields.with("login_code", another)), "");
    EXPECT_NE(openIdFor(fields.with("login_type", "google")), openId);
    // The old id is put back first. Had the request without fields brought nothing, openIdFor
    // would return this id and the next check would fail.
    stage.user().openid_ = openId;
    EXPECT_NE(openIdFor({}), openId);
    // One second more than a day, after which the token that worked above is refused.
    stage.clock().played += 86'401;
    EXPECT_EQ(openIdFor(fields.with("login_code", own)), "");
}

TEST(AccountPlatform, ThoseWhoRegisterAtOnceAllStayAndOnlyOneGetsAName) {
    AccountStage stage;
    stage.start();
    std::vector<Json> answers;
    QXHttpComm clients[3], *next = clients;  // each sends one at a time
    for (const std::string name : {"liu@shu.example", "guan@shu.example", "liu@shu.example"})
        (next++)->sendRequest(QXOp::register_, {name, password}, stage.scene(),
                              [&](const Json& answer) { answers.push_back(answer); });
    // Two answers are expected, but the wait also lasts until no request is under way, so that a
    // wrong third answer would still be counted.
    stage.waitUntil([&] { return answers.size() >= 2 && the<Http>().underWay() == 0; });
    EXPECT_EQ(answers.size(), 2u);
    // Both requests for the doubled name used the same password, so this login works whichever of
    // them came first.
    for (const std::string name : {"liu@shu.example", "guan@shu.example"})
        EXPECT_TRUE(stage.ask(QXOp::login, {name, password}).exists()) << name;
}

TEST(AccountPlatform, AnotherSigningKeyIsTurnedAway) {
    // Only the client's key is changed, so its signatures do not match those the server works out.
    AccountStage stage({.settings = {.defaultEdition = "ios_qx", .QX_KEY = "ANOTHERKEYANOTHERKE"}});
    EXPECT_TRUE(stage.start().push("guestBtn").said("QXHttpCommTip10"));
    EXPECT_THAT(savedNames(), IsEmpty());
}

TEST(AccountPlatform, AQueryHasItsFieldsInOrderAndFailuresAreToasted) {
    // The HTTP server calls back from outside the test's own flow, so the lock guards both the
    // list of targets and the answer to give next.
    std::mutex mutex;
    std::vector<std::string> targets;
    HttpServer::Answer next;
    const HttpServer platform({.onRequest = [&](const HttpServer::Request& request) {
        const std::scoped_lock lock(mutex);
        targets.push_back(request.target);
        return next;
    }});
    AccountStage stage({.settings = {.defaultEdition = "android_hk", .QX_URL = platform.address()}});
    stage.host().target = TargetSystem::android;
    stage.host().answers["qxEncode"] = "ENC";
    stage.host().answers["GetAndroidSha1String"] = "SHA";
    // Read before the request is sent, as the query carries this time in whole seconds and the
    // signature covers it.
    const std::string now = Json(int64_t(stage.clock().now())).toText();
    stage.ask(QXOp::bindMobile, {"g 1&@", "886", "old", "912345678", "new"});
    {
        const std::scoped_lock lock(mutex);
        EXPECT_EQ(targets.at(0),
                  "/mobileauth/bindMobile/?user_account=g%201%26@&country_code=886&password=ENC&"
                  "user_account_new=912345678&password_new=ENC&source=VOLMERIN&timestamp=" +
                      now + "&skey=SHA");
    }
    // What is signed are the bare values in the order of the fields, with nothing between them and
    // before escaping: "g 1&@" stands here as it is, while the query has g%201%26@. The passwords
    // are already encoded in both.
    EXPECT_EQ(stage.host().argumentsOf("GetAndroidSha1String").at(0)[0].toText(),
              md5Hex("g 1&@886ENC912345678ENCVOLMERIN" + now + DEFAULT_QX_KEY));
    EXPECT_TRUE(stage.said("exceptMsg1")) << "an empty body";

    const std::tuple<QXOp, HttpServer::Answer, std::string> cases[]{
        {QXOp::login, {500}, "exceptMsg2"},
        {QXOp::login, {200, R"({"message": "1002"})"}, "QXHttpCommTip6"},
        {QXOp::login, {200, R"({"status": "no", "message": "1009"})"}, "QXHttpCommTip7"},
        {QXOp::getVerification, {200, R"({"status": "no", "message": "1009"})"}, "MobileRegisterTip4"},
    };
    for (const auto& [op, answer, key] : cases) {
        // The toast must not be there yet, or one left from an earlier case could pass for this
        // one.
        EXPECT_FALSE(stage.said(key));
        {
            // The lock ends with this block, before ask() is called, because the server needs the
            // same lock to answer.
            const std::scoped_lock lock(mutex);
            next = answer;
        }
        EXPECT_FALSE(stage.ask(op, {"a", "b"}).exists());
        EXPECT_TRUE(stage.said(key)) << key;
    }
}

TEST(AccountPlatform, TheListShowsTheOldestGuestFirstAndOldRecordsLoseTheirClearPassword) {
    AccountStage stage;
    the<Settings>().set("ACCOUNT_DATA",
                        R"([{"account": "first", "password": "clear1", "timeStamp": 9, "registerOrQuick": "register"},
        {"account": "guest", "password": "clear2", "timeStamp": 5, "registerOrQuick": "quick"}, 7])");
    for (const auto name : {"a", "b", "c", "d", "e"}) {
        // Each save is stamped 100 seconds earlier than the one before. The rows below still put
        // the last saved name first, so they follow the order of saving and not the clock.
        store().setSaveAccountData(name, "secret", Kind::register_);
        stage.clock().start -= 100;
    }
    EXPECT_THAT(the<Settings>().getText("ACCOUNT_DATA"), Not(HasSubstr("clear")));
    // The guest has moved to the front, which puts "first" second. Its password is still known,
    // though no longer readable in the settings, and the stray 7 in the old list is passed over.
    EXPECT_EQ(store().getAccount().at(1).password, "clear1");

    stage.start().push("accountBar");
    std::string rows;
    for (const char place : std::string_view("123456")) rows += stage.text(std::string("row") + place) + " ";
    // Seven accounts are saved, but only five get a row: the guest and the four saved last. The
    // sixth row is the way to another account.
    EXPECT_EQ(rows, "guest e d c b Another account ");
    EXPECT_EQ(stage.push("row4").text("accountName"), "c");
    // Choosing c has moved it up to the second row, so this removes c, and the choice falls back
    // to e.
    EXPECT_EQ(stage.push("accountBar").push("row2/removeBtn").text("accountName"), "e");
    // Removing the guest asks first: the left button keeps him, and the right one below removes
    // him. The account before went without a question.
    stage.push("accountBar").push("row1/removeBtn").push("leftBtnNode");
    EXPECT_THAT(savedNames(), Contains("guest"));
    stage.push("row1/removeBtn").push("rightBtnNode");
    EXPECT_THAT(savedNames(), ElementsAre("first", "a", "b", "d", "e"));
    EXPECT_THAT(stage.log(), Not(HasSubstr("auth/")));
}

TEST(AccountPlatform, SocialLoginsGoThroughTheHostAndSaveNothing) {
    const std::tuple<std::string, std::string, std::string, Json, std::string> cases[]{
        {"ios_qx",
         "onlyFacebookBtn",
         "FacebookHelp.sdkLogon",
         {{"loginState", "succeed"}, {"tokenString", "t"}, {"userID", "7"}},
         "ios_fb"},
        {"android_qx", "facebookBtn", "LogonFb", "t,7", "android_fb"},
        {"android_hk", "googleBtn", "LogonGooglePlus", "t,7", "google"},
    };
    // On iOS the host answers with named fields and on Android with the text "t,7". Both must
    // reach the server as the code t and the user 7.
    for (const auto& [edition, button, operation, answer, type] : cases) {
        AccountStage stage({.settings = {.defaultEdition = edition}});
        // On a desktop there is no host to ask, so the button only says so. The target is changed
        // afterwards and the same button pressed again.
        EXPECT_TRUE(stage.start().push(button).said("QXLoginLayerNoHost"));
        stage.host().target = edition == "ios_qx" ? TargetSystem::iPhone : TargetSystem::android;
        stage.push(button).host().callBack(operation, "callback", answer);
        stage.wait(0.2).settle();
        const Json sent = stage.server().takeReceived().at(0).fields;
        EXPECT_EQ(sent["login_code"].toText() + sent["userid"].toText() + sent["login_type"].toText(), "t7" + type);
        // The player may enter the game, yet the list of remembered accounts stays empty.
        EXPECT_TRUE(stage.mayPress("enterBtn"));
        EXPECT_THAT(savedNames(), IsEmpty());
    }
}
