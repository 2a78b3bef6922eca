// The step between the intro and the server list: the edition's login, up to the request for the open id.

#include "app/Common/Toolkit.h"
#include "app/Data/Player/QXLogonData.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Shops/ChargeData.h"
#include "app/Host/Channels.h"
#include "app/Host/Host.h"
#include "app/MyApp.h"
#include "app/scenes/UI/Login/LogonScene.h"
#include "app/scenes/UI/QXLogon/QXLogonMain.h"
#include "engine/base/Settings.h"
#include "rules/protocol/InputChecks.h"

namespace {

using Text = std::optional<std::string>;

// Seconds. An Android host is given time to come back from its own screens.
constexpr double afterAndroidLogin = 1.5, afterAndroidLogout = 0.1;
// The first is the gap between two requests for the open id, the second keeps the exit toast on
// screen before the host quits.
constexpr double androidRepeat = 5, beforeExit = 2;

// Cuts one field out of a payload, counting from 0. In "7,abc" index 1 gives "abc" and index 2
// gives nullopt, as a separator is missing. Index 0 yields a text even for an empty payload.
Text pieceOf(std::string_view text, char separator, int index) {
    for (; index > 0; --index) {
        if (text.find(separator) == text.npos) return std::nullopt;
        text.remove_prefix(text.find(separator) + 1);
    }
    return std::string(text.substr(0, text.find(separator)));
}

// Keeps a missing member apart from an empty text, so that takeIosRecord can tell an answer
// without a token or uid.
Text textOf(const Json& value) {
    return value.exists() ? Text(value.toText()) : std::nullopt;
}

Json field(const Text& text) {
    return text ? Json(*text) : Json();
}

// A desktop has no channel's host: there those editions know the player by the device.
LoginShape shapeHere() {
    // The account platform keeps its shape on a desktop too, as loginQX opens the game's own
    // screens and asks no host.
    const LoginShape shape = Channel::current().shape;
    return the<HostBridge>().isDesktop() && shape != LoginShape::accountPlatform ? LoginShape::device : shape;
}

// It comes in any scene, long after the start scene has gone.
void channelLoggedOut() {
    const auto logOut = [] { the<MyApp>().reLogon(LogonMode::atOnce); };
    Channel::current().isAndroid() ? void(the<Director>().background().after(afterAndroidLogout, logOut)) : logOut();
}

// An old host has to be started anew once, after the update to this version.
bool exitsForUpdate(const Channel& channel) {
    const double version = Json(the<MyApp>().GAME_VERSION).toReal();
    const std::string noticed = std::string(channel.word) + Json(version).toText();
    if (!channel.showsExitNotice || Host::ClientHelp() >= "a1.500" || version != 1.502) return false;
    if (the<Settings>().getBool(noticed)) return false;
    showToast(getLanText("logonSenceExit"));
    // The mark is written and flushed before the timer ends the program, so the next start finds
    // it and goes on to the login.
    the<Settings>().set(noticed, true);
    the<Settings>().flush();
    the<Director>().background().after(beforeExit, [] { the<HostBridge>().exit(); });
    return true;
}

}  // namespace

// The device shape goes straight to the open id, the account platform opens its own screens, and
// the shapes without a case here ask the host. On a desktop `none` has already become `device`.
void LogonScene::multiPlatformLogon() {
    switch (shapeHere()) {
    case LoginShape::device: return checkOpenId();
    case LoginShape::accountPlatform: return loginQX();
    case LoginShape::none: return offerLogin();
    default: return loginChannel();
    }
}

// Builds one login request from the channel's flags and hands it to the host. The answer comes
// back through onLogin, and a cancelled or untaken login ends in offerLogin, which brings the
// buttons back.
void LogonScene::loginChannel() {
    const Channel& channel = Channel::current();
    if (exitsForUpdate(channel)) return;
    MyApp& app = the<MyApp>();
    LogonMode& mode = app.Game_FirstLogon;
    // `mode` refers to the app's own field, so this change outlasts the scene. startOverAt sets
    // atOnce, which a channel with three modes gets as waitForButton.
    if (channel.threeModes && mode == LogonMode::atOnce) mode = LogonMode::waitForButton;
    if (channel.hidesEnterButton) enterBtn_->visible = false;
    if (channel.enablesEnterEarly && mode == LogonMode::launch) offerLogin();

    Host::ChannelLogin login{.operation = std::string(channel.operation), .mode = mode};
    login.keyPrefix = channel.keyPrefix;
    if (!channel.openIdPath.empty()) login.first = app.INFOURL + std::string(channel.openIdPath);
    // This replaces an address set on the line above: with two buttons the host gets the last
    // platform detail, or "none" while there isn't one.
    if (channel.shape == LoginShape::twoButton) login.first = platformDetail.value_or("none");
    if (channel.shape == LoginShape::pelu) login.extra = {{"areaid", "all_" + the<UserData>().getUserInfo().areaid_}};
    login.onLogin = whileAlive([this](const Json& answer) {
        Channel::current().isAndroid() ? takeAndroidPayload(answer.toText()) : takeIosRecord(answer);
    });
    if (channel.cancels) login.onCancel = whileAlive([this] { offerLogin(); });
    if (channel.logsOut) login.onLogout = channelLoggedOut;

    // Without this the player could be left with no button, since hidesEnterButton may have taken
    // it away above.
    if (!Host::channelLogin(app, login)) offerLogin();
    // The launch mode serves one attempt. This runs whether or not the host took the login, and
    // the next call finds the new mode.
    mode = channel.threeModes ? LogonMode::waitForButton : LogonMode::atOnce;
}

// Not on the scene's own timers, which an open id's arrival ends.
void LogonScene::takeAndroidPayload(const std::string& payload) {
    if (!payload.empty()) {
        // The payload is captured by value, because the caller's string is gone when the timer
        // fires.
        the<Director>().background().after(afterAndroidLogin, whileAlive([this, payload] {
                                               parseAndroidPayload(payload);
                                               checkOpenId();
                                           }));
        return;
    }
    // With the open id dropped, the next tap in menuCallback asks the channel again instead of
    // logging in with the old id.
    if (Channel::current().shape == LoginShape::openId) P_Opid.reset();
    offerLogin();
}

// Sorts the payload into the P_ fields by the channel's shape. It must run before checkOpenId,
// whose request is built from them in openIdFields.
void LogonScene::parseAndroidPayload(const std::string& payload) {
    const Channel& channel = Channel::current();
    Text playerId;
    switch (channel.shape) {
    case LoginShape::session: P_Session = channel.encodesSession ? ComFunc::encodeURI(payload) : payload; break;
    case LoginShape::sid: P_Sid = payload; break;
    case LoginShape::uid: P_Uid = payload; break;
    case LoginShape::playerAndSession:
        playerId = pieceOf(payload, ';', 0);
        P_Session = pieceOf(payload, ';', 1);
        break;
    case LoginShape::openId:
        // The channel's word goes in front: "abc" and a payload of "42" give "abc_42". The
        // settings are flushed later, in takeOpenId.
        P_Opid = the<UserData>().getUserInfo().openid_ = std::string(channel.word) + "_" + payload;
        the<Settings>().set(SAVED_OPEN_ID, *P_Opid);
        break;
    default:
        // "7,abc,99" gives the uid 7 and the session "abc". The 99 becomes the login time or the
        // platform detail in the two shapes below, and other shapes ignore it.
        playerId = P_Uid = pieceOf(payload, ',', 0);
        P_Session = pieceOf(payload, ',', 1);
        if (channel.shape == LoginShape::pairAndTime) loginTime = pieceOf(payload, ',', 2);
        if (channel.shape == LoginShape::twoButton) platformDetail = pieceOf(payload, ',', 2);
    }
    // Only the shapes that split their payload fill playerId, so a channel with a partnerStore
    // must have one of those. Their index 0 is then sure to hold a value.
    if (channel.partnerStore) the<ChargeData>().setPartnerPlayerId(channel.partnerStore, *playerId);
}

void LogonScene::takeIosRecord(const Json& record) {
    const LoginShape shape = Channel::current().shape;
    const Text uid = textOf(record[shape == LoginShape::pelu ? "userID" : "uid"]), token = textOf(record["token"]);
    // Two shapes can't go on without their key member and go back to the button. The others
    // continue, and openIdFields passes on what is missing as an empty Json.
    if ((shape == LoginShape::tokenAndUid && !token) || (shape == LoginShape::english && !uid)) return offerLogin();
    if (shape != LoginShape::token) P_Uid = uid;
    if (shape != LoginShape::english) P_Session = token;
    if (shape == LoginShape::english) the<ChargeData>().setOvixUserId(*uid);
    checkOpenId();
}

// The button stays hidden until the hub closes, and offerLogin does nothing while the hub is
// there.
void LogonScene::loginQX() {
    enterBtn_->visible = false;
    hub_ = open<QXLogonMain>(*this);
    hub_->onClose = [this](Changed) { cbQXLogonMain(); };
}

void LogonScene::cbQXLogonMain() {
    enterBtn_->visible = true;
    checkOpenId();
}

void LogonScene::checkOpenId() {
    // Android channels repeat the request until an answer comes, the others send it once. Only the
    // device shape goes on below, with the open id saved by an earlier login.
    if (shapeHere() != LoginShape::device) return Channel::current().isAndroid() ? andoridLogon() : updateTime();
    the<UserData>().getUserInfo().openid_ = the<Settings>().getText(SAVED_OPEN_ID);
    send(Req::KREQOpenId);
}

// Until a reply succeeds.
void LogonScene::andoridLogon() {
    // The repeat is one of the scene's own timers, so stopAllActions in takeOpenId ends it. The
    // call below sends the first request without waiting 5 seconds.
    every(androidRepeat, [this] { updateTime(); });
    updateTime();
}

void LogonScene::updateTime() {
    send(Req::KREQOpenId, openIdFields());
}

// What a shape doesn't fill is left out.
Json LogonScene::openIdFields() const {
    if (const QXLogonData& account = the<QXLogonData>(); shapeHere() == LoginShape::accountPlatform)
        return {{"login_code", field(account.userToken)},
                {"userid", field(account.userUid)},
                {"login_type", field(account.loginType)}};
    // A sid goes before a session when both are there.
    return {{"login_code", field(P_Sid ? P_Sid : P_Session)},
            {"userid", Channel::current().sendsNoUid ? Json() : field(P_Uid)},
            {"login_time", field(loginTime)},
            {"platform_detail", field(platformDetail)}};
}
