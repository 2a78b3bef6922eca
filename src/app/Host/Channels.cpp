/*
 * Holds a fixed table of how the editions of the distribution channels log in and otherwise
 * differ, and picks the row for the running one. A row names just what departs from the defaults
 * in `Channel`; the rest of its fields keep them. `Channel::current` reduces the app's platform id
 * to a table id, compares it with the rows in turn and hands out a reference to the match or to
 * the plain row. Both live as long as the program, so the reference can be kept.
 */
#include "app/Host/Channels.h"

#include <algorithm>

#include "app/MyApp.h"

namespace {

using enum LoginShape;

constexpr std::string_view sdkLogon = "SDKHelp.sdkLogon", peluLogon = "PeLuViewController.logonPelu";
constexpr std::string_view peluFamily = "android_pelu";  // every id that holds this

// Has the defaults throughout: a login by the saved open id, no host operation, the logo shown and
// the relogon armed. Its id is empty, so `isAndroid` is false for an edition that falls back to
// it.
constexpr Channel plain;
// clang-format off
constexpr Channel channels[]{
    {.id = "ios_qx", .shape = accountPlatform},
    {.id = "android_qx", .shape = accountPlatform},
    {.id = "android_hk", .shape = accountPlatform},

    {.id = peluFamily, .shape = pair, .operation = "LogonPelu", .logsOut = true, .submitsRole = true},
    {.id = "android_anvil", .shape = pair, .operation = "LogonPelu", .logsOut = true, .submitsRole = true},
    {.id = "android_en", .shape = uid, .operation = "LogonZQ", .offersLogout = true},
    {.id = "android_weben", .shape = uid, .operation = "LogonZQ", .offersLogout = true},
    {.id = "android_willow", .shape = pair, .operation = "LogonWillow", .offersLogout = true, .showsLogo = false},
    {.id = "android_lotus", .shape = pair, .operation = "LogonLotus", .logsOut = true, .armsRelogon = false},
    {.id = "android_maple", .shape = pair, .operation = "LogonMaple", .logsOut = true, .partnerStore = 1,
     .hearsOfNewRoles = true},
    {.id = "android_cedar", .shape = pair, .operation = "LogonCedar", .logsOut = true, .threeModes = true},
    {.id = "android_reed", .shape = pair, .operation = "LogonReed", .logsOut = true, .hidesEnterButton = true},
    {.id = "android_plum", .shape = pairAndTime, .operation = "LogonPlum", .logsOut = true},
    {.id = "android_twin", .shape = twoButton, .operation = "LogonTwin", .logsOut = true,
     .loginTypes = {"phone", "mail"}},
    {.id = "android_pine", .shape = session, .operation = "LogonPine", .logsOut = true},
    {.id = "android_ginkgo", .shape = session, .operation = "LogonGinkgo", .encodesSession = true},
    {.id = "android_peony", .shape = playerAndSession, .operation = "LogonPeony", .partnerStore = 2},
    {.id = "android_orchid", .shape = sid, .operation = "LogonOrchid", .logsOut = true, .threeModes = true},
    {.id = "android_aster", .shape = uid, .operation = "LogonAster", .logsOut = true, .hearsOfNewRoles = true},
    {.id = "android_elm", .shape = openId, .operation = "LogonElm", .word = "elm", .openIdPath = "elm_open_id/"},
    {.id = "android_fern", .shape = openId, .operation = "LogonFern", .logsOut = true, .word = "fern"},

    {.id = "ios_pelu", .shape = pelu, .operation = peluLogon, .cancels = true, .submitsRole = true},
    {.id = "ios_peluhd", .shape = pelu, .operation = peluLogon, .cancels = true, .submitsRole = true},
    {.id = "ios_en", .shape = english, .operation = sdkLogon, .logsOut = true, .offersLogout = true},
    {.id = "ios_crane", .shape = tokenAndUid, .operation = sdkLogon, .logsOut = true, .clientType = "pelu_other"},
    {.id = "ios_heron", .shape = tokenAndUid, .operation = sdkLogon, .logsOut = true, .sendsNoUid = true},
    {.id = "ios_swift", .shape = tokenAndUid, .operation = sdkLogon, .logsOut = true, .enablesEnterEarly = true},
    {.id = "ios_egret", .shape = tokenAndUid, .operation = sdkLogon, .logsOut = true, .word = "egret",
     .showsExitNotice = true},
    {.id = "ios_finch", .shape = alwaysWithUid, .operation = "FinchHelp.logon", .keyPrefix = "fi", .logsOut = true,
     .cancels = true},
    {.id = "ios_oriole", .shape = alwaysWithUid, .operation = "OrioleHelp.logon", .keyPrefix = "or", .logsOut = true},
    {.id = "ios_magpie", .shape = token, .operation = "MagpieHelp.logon", .keyPrefix = "ma", .logsOut = true},
    {.id = "ios_quail", .shape = none},
};
// clang-format on

}  // namespace

// The table is searched anew with each call, and nothing is stored between calls.
const Channel& Channel::current() {
    const std::string_view edition = the<MyApp>().MYPlatform;
    // An id that merely contains the family's name is replaced by it, so "android_pelu_x" finds
    // the row "android_pelu". Other ids have to match a row exactly, which is why "ios_pelu" and
    // "ios_peluhd" have one each.
    const std::string_view id = edition.find(peluFamily) == edition.npos ? edition : peluFamily;
    const auto row = std::ranges::find(channels, id, &Channel::id);
    // An unknown id is no error: the edition then runs as the plain one.
    return row == std::end(channels) ? plain : *row;
}
