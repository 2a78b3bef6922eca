/*
 * Turns each request into a named HostBridge call, choosing the operation name and the shape of
 * the arguments by platform: Android mostly takes a list by position, iOS mostly takes named
 * values. A result comes back at once, as the optional that the call returns, or later through
 * callbacks that are passed under a text key along with their owner. Android's callback texts are
 * cut at their commas and iOS records are read by field, so that both fill the same structs.
 * Nothing is kept here between calls.
 */
#include "app/Host/Host.h"

#include <cmath>

#include "app/Host/Channels.h"
#include "engine/base/Digest.h"
#include "engine/base/Services.h"
#include "engine/base/Settings.h"
#include "engine/device/HostBridge.h"
#include "rules/protocol/QXProtocol.h"

namespace {

HostBridge& host() {
    return the<HostBridge>();
}

// A call that got no answer is read as a default Json, so the caller can't tell a missing answer
// from an empty one.
std::string textOf(const std::optional<Json>& answer) {
    return answer.value_or(Json()).toText();
}

// Of a text whose pieces are joined by commas; empty beyond the last.
std::string pieceOf(std::string_view text, int index) {
    // Each round drops the first piece with its comma: "a,b,c" with index 1 becomes "b,c", and the
    // cut below then gives "b". Once no comma is left the text becomes empty and stays so, which
    // makes a too large index harmless. The last piece has no comma after it, so find answers npos
    // and substr takes the rest.
    for (; index > 0; --index) text = text.find(',') == text.npos ? "" : text.substr(text.find(',') + 1);
    return std::string(text.substr(0, text.find(',')));
}

// The handler is captured by copy, because the host calls back after the function that built this
// has returned.
Callback<const Json&> withoutValue(const Callback<>& handler) {
    return [handler](const Json&) { handler(); };
}

// The host sends one text with the token before the comma and the user id after it. The returned
// flag only says that the host answered the call, not that the player has logged in.
bool androidSocialLogin(const std::string& operation, Owner owner, const Callback<const Host::SocialLogin&>& onLogin) {
    if (!host().isAndroid()) return false;
    const auto split = [onLogin](const Json& text) { onLogin({pieceOf(text.toText(), 0), pieceOf(text.toText(), 1)}); };
    return host().call(operation, Json::array({}), owner, {{"callback", split}}).has_value();
}

Host::RoleReport androidRoleReport(const std::string& text) {
    const auto number = [&](int index) { return int(std::lround(Json(pieceOf(text, index)).toReal())); };
    return {.fbActionCount = number(1), .showMorePayment = number(2), .fbShow = number(0), .fiveStarShow = number(3)};
}

}  // namespace

// As versions are compared as texts, the number of digits matters: "a1.1000" would sort before
// "a1.300".
std::string Host::ClientHelp() {
    const std::string version = the<Settings>().getText("DE_VERSION");
    return version.empty() ? "a1.300" : version;
}

bool Host::playMovie(Owner owner, Callback<> onEnd) {
    if (host().isDesktop()) return false;
    const char* operation = host().isIos() ? "ZQViewController.playMovie" : "playMovie";
    return host().call(operation, {}, owner, {{"callback", withoutValue(onEnd)}}).has_value();
}

// Elsewhere than on iOS this returns without a sign and onId is never called, so nothing may wait
// for it.
void Host::getIDFA(Owner owner, Callback<const std::string&> onId) {
    if (!host().isIos()) return;
    const auto take = [onId](const Json& record) { onId(record["IDFA"].toText()); };
    host().call("ZQViewController.getIDFA", {}, owner, {{"callback", take}});
}

std::string Host::SetAndroidID() {
    return host().isAndroid() ? textOf(host().call("SetAndroidID", Json::array({1}))) : "";
}

// The key under which a handler is passed must be the one the host calls: plain "login" and
// "logout" on Android, the prefix with "func1" to "func3" on iOS. onLogin gets the host's answer
// unchanged, so its caller has to read both forms.
bool Host::channelLogin(Owner owner, const ChannelLogin& login) {
    if (host().isDesktop()) return false;
    const bool ios = host().isIos();
    HostBridge::Callbacks callbacks{{ios ? login.keyPrefix + "func1" : "login", login.onLogin}};
    if (login.onLogout) callbacks[ios ? login.keyPrefix + "func2" : "logout"] = withoutValue(login.onLogout);
    if (login.onCancel && ios) callbacks[login.keyPrefix + "func3"] = withoutValue(login.onCancel);

    // Both argument forms are built and the platform picks one, so `first` has no effect on iOS
    // and `extra` none on Android. With first "abc" and the mode atOnce the list is ["abc", 2],
    // without it [2].
    std::vector<Json> list{int(login.mode)};
    if (login.first) list.insert(list.begin(), *login.first);
    const Json named = login.extra.orElse(Json::object()).with("functype", int(login.mode));
    return host().call(login.operation, ios ? named : Json::array(list), owner, callbacks).has_value();
}

void Host::CreatRole(std::string_view areaId) {
    if (host().isAndroid()) host().call("CreatRole", Json::array({areaId}));
}

// Android tells password and key apart only by their place in the list, so their order must stay.
std::string Host::qxEncode(std::string_view password, std::string_view key) {
    if (host().isAndroid()) return textOf(host().call("qxEncode", Json::array({password, key})));
    return host().isIos() ? textOf(host().call("SDKHelp.qxEncode", {{"password", password}, {"key", key}}))
                          : QXProtocol::encodePassword(password, key);
}

std::string Host::sha1String(std::string_view text) {
    if (host().isAndroid()) return textOf(host().call("GetAndroidSha1String", Json::array({text})));
    if (host().isDesktop()) return sha1Hex(text);
    // iOS answers with a record, not a bare text, and the digest is taken from its "shaString"
    // field. Without an answer the field is looked up in a default Json.
    return host()
        .call("FBHelpController.getIOSSha1String", {{"md5string", text}})
        .value_or(Json())["shaString"]
        .toText();
}

// The SHA-1 is taken over the MD5 digest's hexadecimal text, not over its raw bytes.
std::string ComFunc::getSha1String(std::string_view text) {
    return Channel::current().shape == LoginShape::accountPlatform ? Host::sha1String(md5Hex(text)) : "";
}

// A desktop also takes the Android road, which answers false there.
bool Host::LogonFb(Owner owner, Callback<const SocialLogin&> onLogin) {
    if (!host().isIos()) return androidSocialLogin("LogonFb", owner, onLogin);
    const auto take = [onLogin](const Json& record) {
        // Any other state is dropped without a word, so a caller that got true may still never
        // hear of a login.
        if (record["loginState"].toText() != "succeed") return;
        onLogin({record["tokenString"].toText(), record["userID"].toText()});
    };
    return host().call("FacebookHelp.sdkLogon", {}, owner, {{"callback", take}}).has_value();
}

bool Host::LogonGooglePlus(Owner owner, Callback<const SocialLogin&> onLogin) {
    return androidSocialLogin("LogonGooglePlus", owner, onLogin);
}

// On a desktop neither branch runs and onReport is never called.
void Host::submitRole(std::string_view roleId, std::string_view serverId, Owner owner,
                      Callback<const RoleReport&> onReport) {
    if (host().isAndroid()) {
        const auto take = [onReport](const Json& text) { onReport(androidRoleReport(text.toText())); };
        host().call("SubmitData", Json::array({roleId, serverId}), owner, {{"callback", take}});
    } else if (host().isIos()) {
        const auto take = [onReport](const Json& record) {
            // fbShow and fiveStarShow stay unset here, which lets the caller tell a switch that
            // was not sent from one that is 0.
            onReport({.fbActionCount = int(record["count"].toInt()), .showMorePayment = int(record["iShow"].toInt())});
        };
        host().call("SDKHelp.checkFBAction", {{"roleId", roleId}, {"serverId", serverId}}, owner, {{"func4", take}});
    }
}

// Only Android is given the two ids; the iOS call goes without arguments.
void Host::showFBAction(std::string_view roleId, std::string_view serverId) {
    if (host().isAndroid()) host().call("ShowFBAction", Json::array({roleId, serverId}));
    if (host().isIos()) host().call("SDKHelp.showFBAction");
}

void Host::shareFacebook(const SharedLink& link, Owner owner, Callback<> onShared) {
    // The failure handler is there but does nothing, so a failed share reaches nobody. On iOS only
    // the success key is passed.
    if (host().isAndroid())
        host().call("ShareFacebook", Json::array({link.url, link.picture, link.caption, link.description}), owner,
                    {{"success", withoutValue(onShared)}, {"failure", [](const Json&) {}}});
    if (host().isIos())
        host().call("FBHelpController.shareFacebookDic",
                    {{"caption", link.caption},
                     {"link", link.url},
                     {"picture", link.picture},
                     {"description", link.description}},
                    owner, {{"func2", withoutValue(onShared)}});
}

void Host::shareWX(std::string_view url, Owner owner, Callback<> onShared) {
    if (host().isAndroid()) host().call("ShareWX", Json::array({url}), owner, {{"callback", withoutValue(onShared)}});
    if (host().isIos())
        host().call("WXHelpController.share", {{"shareType", 1}, {"shareFriendType", 1}, {"url", url}}, owner,
                    {{"func8", withoutValue(onShared)}});
}

void Host::showFiveStar() {
    if (host().isAndroid()) host().call("ShowFiveStar", Json::array({1}));
    if (host().isIos()) host().call("ZQViewController.showFiveStar");
}
