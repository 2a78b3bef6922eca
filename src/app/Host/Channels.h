#pragma once

#include <array>
#include <string_view>

// How an edition learns who the player is.
enum class LoginShape {
    device,           // by the open id that the device has saved
    accountPlatform,  // on the game's own account screens
    none,             // not at all

    // An Android host answers a text.
    pair,              // "user,session"
    pairAndTime,       // "user,session,time"
    twoButton,         // "user,session,login type"
    session,           // all of it
    playerAndSession,  // "player;session"
    sid,
    uid,
    openId,  // the user, of which the open id is made without asking the info server

    // An iOS host answers a record.
    pelu,           // "userID" and "token"
    tokenAndUid,    // without a token the player has cancelled
    alwaysWithUid,  // "uid" and "token"; cancelling has a callback of its own, if any
    token,
    english,  // without a "uid" the player has cancelled
};

// How a distribution channel's edition differs from the plain one. A row of the table in Channels.cpp.
struct Channel {
    std::string_view id;  // its `MYPlatform`
    LoginShape shape = LoginShape::device;

    // The host's login.
    std::string_view operation;  // on iOS with its module
    std::string_view keyPrefix;  // iOS: the channel's code in the names of the callbacks
    bool logsOut = false;        // the host may report a log-out
    bool cancels = false;        // iOS: the host may report a cancelled login
    bool threeModes = false;     // after its first login it always waits for the enter button

    // Extras of the login.
    bool sendsNoUid = false;
    bool encodesSession = false;
    bool hidesEnterButton = false;   // while the host is asked
    bool enablesEnterEarly = false;  // during the first login of a run
    int partnerStore = 0;            // 1 or 2: the store whose payments need the channel's player id
    std::string_view word;           // begins its open ids, and the key of its exit notice
    std::string_view openIdPath;     // the host is told this address of the info server
    bool showsExitNotice = false;

    std::string_view clientType;   // when not empty, it replaces `ClientType`
    bool submitsRole = false;      // to the partner's social platform
    bool hearsOfNewRoles = false;  // its host is told the area of a new leader
    bool offersLogout = false;     // the profile has a button for it
    bool showsLogo = true;
    bool armsRelogon = true;                       // two hours in the background log the player out
    std::array<std::string_view, 2> loginTypes{};  // the words of two buttons that stand in for the enter button

    bool hasLoginTypes() const { return !loginTypes[0].empty(); }

    bool isAndroid() const { return id.starts_with("android_"); }

    static const Channel& current();  // the plain row for an edition that the table lacks
};
