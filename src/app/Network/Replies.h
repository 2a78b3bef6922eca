#pragma once

#include <map>

#include "engine/base/Json.h"
#include "engine/base/WeakCallback.h"
#include "engine/scene/Signal.h"
#include "rules/Requests.h"

// The places in the merge of a reply, in their order. Each is reached when the reply's `data` has the block that it
// is named after, and its takers are given that block, unless a comment says otherwise.
enum class Merge {
    myCity,  // "property"; of a success only, and before the request's own branch

    item,
    weaponPatch,
    cardPatch,
    weapon,
    armor,
    cards,  // always
    casern,
    user,  // always; the whole data
    god,
    gitem,
    treasure,
    leader,
    star,  // the whole data
    godWeapons,
    active,  // the whole data
    timeAward,
    returnInfo,  // the whole data
    usualAward,  // the whole data; sorted when `succeeding(Req::ActiveGetUsualActiveInfo)`
    beautyInfo,
    shardTips,       // always; nothing
    armorTips,       // with "cards" or "armor"; nothing
    userInfoEvent,   // "property"
    counters,        // "property": the palace's stamina, the lottery's tokens. The red points follow here.
    worldMapTips,    // "red_point" of "property"
    flowersAndEggs,  // "property"
    leaderPower,     // with whatever changes the leader's fight power; nothing
    heroPower,       // with whatever changes a hero's; nothing
    nextRedGiftTime,
    mapThrottle,  // always, and also when a request is given up; nothing

    // Of a success only.
    heroAttributes,  // after the requests that change every hero; nothing
    levelUp,         // "lv_up" of "client_message", unless it is held back
    karmaChange,     // "karma_lv_change" that is not empty, unless it is held back
};

// Hands the `data` of each reply to the stores, `the<Replies>()`. It knows none of them: each says what it takes, in
// its constructor, for as long as it lives.
//
//     the<Replies>().take(*this, Merge::weapon, [this](const Json& weapons) { addEquipWithTab(weapons); });
//     the<Replies>().on(*this, {Req::MailGetMails}, [this](const Json& data) { setAll(data["mails"]); });
//     the<Replies>().onRedPoint(*this, "mails", [this](const Json& on) { redTip_ = on.toBool(); });
//
// "award_show" always arrives as a list of award maps. A taker that throws doesn't keep the reply from the others.
class Replies : public virtual Mortal {
public:
    using Taker = Callback<const Json&>;
    using Branch = Callback<Json&>;

    Replies();

    void take(const Mortal& owner, Merge, Taker);
    // What a success of these requests does before the merge. A branch may replace `data` for all that follow.
    void on(const Mortal& owner, std::initializer_list<Request>, const Branch&);
    // Given the member of "red_point", which is nothing when the tip is off. Throws for a key that no server sends.
    void onRedPoint(const Mortal& owner, std::string_view key, Taker);

    // The whole road of a success, whose request had the data `sent`; answers the method's own result.
    Json succeed(Request, const Json& data, const Json& sent = {});
    // The common merge alone, for a refusal that brings the true state.
    void setUserData(const Json& data);
    void setMyCity(const Json& property) const { giveIfThere(Merge::myCity, property); }  // from the background poll
    void releaseThrottle() const { give(Merge::mapThrottle); }
    bool succeeding(Request request) const { return succeeding_ == request; }
    const Json& sent() const { return sent_; }  // in a branch: the data of the request whose reply it takes

    // What is on show may be old: a new day has begun, or the server has refused what was asked by an older picture.
    // Pages hear it through `whenOutdated` (Common/Screens/AfterMerge.h).
    Signal<> outdated;

    // Held back for the screen that shows them after its own animation, and then clears them.
    Json userLvUpInfo;
    Json karmaChangeInfo;

private:
    void give(Merge, const Json& = {}) const;
    void giveIfThere(Merge, const Json& block) const;
    void mergeStores(const Json& data) const;
    void mergeProperty(const Json& property) const;
    void showChanges(Request, const Json& data);

    std::multimap<Merge, WeakCallback<const Json&>> takers_;
    std::multimap<Request, WeakCallback<Json&>> branches_;
    std::multimap<size_t, WeakCallback<const Json&>> redPoints_;  // by their place in the table of red points
    std::optional<Request> succeeding_;
    Json sent_;
};
