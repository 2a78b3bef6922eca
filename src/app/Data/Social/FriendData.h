#pragma once

#include <set>
#include <string>
#include <vector>

#include "engine/base/Json.h"
#include "engine/base/Weak.h"

// The player's friends, those recommended to him, and whom he has blocked. Records are the server's own. The session
// owns it.
class FriendData : public virtual Mortal {
public:
    struct Tab {
        std::string myId, myName;
    };

    FriendData();

    void setFriendData(const Json& data);
    const std::vector<Json>& getFriendList() const { return friendList_; }                  // in the server's order
    const std::vector<Json>& getFriendRecommendList() const { return recommend_friends_; }  // or what was found
    bool getIsMyFriend(std::string_view uid) const { return friendListKV_.contains(uid); }
    bool getBlackId(std::string_view uid) const { return balckList_.contains(uid); }
    static std::vector<Tab> getFriendHeadList();  // the tabs of the friends screen

    void setRedTip(bool on) { redTip_ = on; }
    bool getRedTip() const;  // none while friends are locked

private:
    using Uids = std::set<std::string, std::less<>>;

    std::vector<Json> friendList_, recommend_friends_;
    Uids balckList_, friendListKV_;
    bool redTip_ = false;
};
