/*
 * Feeds seven kinds of friend reply through one setter into the lists of friends, recommended
 * players and blocked uids. Sets of uids answer the lookups without a search through the records.
 */
#include "app/Data/Social/FriendData.h"

#include "app/Data/Module/Fields.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/Language/Language.h"
#include "app/Network/Replies.h"
#include "engine/base/Services.h"

FriendData::FriendData() {
    the<Replies>().on(*this,
                      {Req::FriendGetFriendList, Req::FriendAddFriend, Req::FriendDelFriend, Req::FriendSendGift,
                       Req::FriendGetGift, Req::FriendGetRecommendFriends, Req::doBlackUid},
                      [this](const Json& data) { setFriendData(data); });
    the<Replies>().onRedPoint(*this, "friend", [this](const Json& on) { setRedTip(on.toBool()); });
}

// Each of those replies names all who are blocked.
void FriendData::setFriendData(const Json& data) {
    take(friendList_, data["friends"]);
    take(recommend_friends_, data["recommend_friends"]);
    balckList_.clear();
    for (const Json& uid : data["black_uid"].items()) balckList_.insert(uid.toText());
    // Rebuilt from the list as it now stands, not from the reply, so the uids match `friendList_`
    // whatever `take` did with it.
    friendListKV_.clear();
    for (const Json& player : friendList_) friendListKV_.insert(player["uid"].toText());
}

std::vector<FriendData::Tab> FriendData::getFriendHeadList() {
    std::vector<Tab> tabs;
    // The ids are also keys of the language table, so their spelling has to match it.
    for (const std::string_view id : {"firendList", "firendAdd"})
        tabs.push_back({std::string(id), Language::getLanTable("FriendDataTitle")[id].toText()});
    return tabs;
}

bool FriendData::getRedTip() const {
    // The flag is kept even while friends are locked, so it can show as soon as they open.
    return redTip_ && ComFunc::checkOpen(Feature::friend_, Quiet::yes);
}
