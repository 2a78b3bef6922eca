#pragma once

#include <optional>
#include <string>

#include "engine/base/Callback.h"
#include "engine/base/Json.h"
#include "engine/base/Weak.h"

enum class LogonMode;

// What the login and the city ask of a phone's host application, in one form for Android and iOS. Which editions ask
// is the caller's business; a system that lacks an operation is not called. Callbacks come in a later frame, while
// their owner lives, or never.
namespace Host {

std::string ClientHelp();  // the host application's version, as "a1.300"; versions compare as texts

bool playMovie(Owner, Callback<> onEnd);  // false: no film plays, and no call will come

void getIDFA(Owner, Callback<const std::string&>);  // iOS: the advertising id
std::string SetAndroidID();                         // Android: the device id, or an empty text

struct ChannelLogin {
    std::string operation;  // "LogonPelu", "LogonZQ", or with its iOS module "SDKHelp.sdkLogon"
    LogonMode mode;
    std::optional<std::string> first;  // Android: a text that goes before the mode
    Json extra;                        // iOS: further named arguments
    std::string keyPrefix;             // iOS: the channel's code before "func1"
    Callback<const Json&> onLogin;     // Android: a text, empty for no login. iOS: a record
    Callback<> onLogout, onCancel;     // passed only when they are set; Android has no cancel
};
bool channelLogin(Owner, const ChannelLogin&);  // false: this host has no such login, and no call will come
void CreatRole(std::string_view areaId);        // Android

// For the account platform. A desktop does both itself; a phone's host that can't answers an empty text.
std::string qxEncode(std::string_view password, std::string_view key);
std::string sha1String(std::string_view text);

// Only a login that succeeded is reported. Both answer false when this host has none.
struct SocialLogin {
    std::string token, userId;
};
bool LogonFb(Owner, Callback<const SocialLogin&>);
bool LogonGooglePlus(Owner, Callback<const SocialLogin&>);  // Android

// What the host answers to the report of a role. iOS leaves the two switches out.
struct RoleReport {
    int fbActionCount = 0, showMorePayment = 0;
    std::optional<int> fbShow, fiveStarShow;
};
void submitRole(std::string_view roleId, std::string_view serverId, Owner, Callback<const RoleReport&>);
void showFBAction(std::string_view roleId, std::string_view serverId);

// Only a share that was made is reported.
struct SharedLink {
    std::string url, picture, caption, description;
};
void shareFacebook(const SharedLink&, Owner, Callback<> onShared);
void shareWX(std::string_view url, Owner, Callback<> onShared);
void showFiveStar();  // the store's rating prompt

}  // namespace Host

namespace ComFunc {

// The host's SHA-1 digest of the text's MD5 digest; an empty text on editions without the account platform.
std::string getSha1String(std::string_view text);

}  // namespace ComFunc
