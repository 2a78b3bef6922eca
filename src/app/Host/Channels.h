#pragma once

#include <array>
#include <string_view>

// How a distribution channel's edition differs from the plain one. A row of the table in Channels.cpp.
struct Channel {
    std::string_view id;          // its `MYPlatform`
    std::string_view clientType;  // when not empty, it replaces `ClientType`
    bool showsLogo = true;
    bool armsRelogon = true;                       // two hours in the background log the player out
    std::array<std::string_view, 2> loginTypes{};  // the words of two buttons that stand in for the enter button

    bool hasLoginTypes() const { return !loginTypes[0].empty(); }

    static const Channel& current();  // the plain row for an edition that the table lacks
};
