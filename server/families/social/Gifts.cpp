// Gifts and eggs that players send each other, and the records of them.

#include "server/families/social/Gifts.h"

#include <algorithm>

#include "rules/Calendar.h"
#include "rules/social/Gifts.h"
#include "server/Routes.h"
#include "server/families/battles/Campaign.h"
#include "server/families/social/Favours.h"
#include "server/people/People.h"

namespace {

constexpr int giftsGuide = 21;
// `recordsKept` holds for each list of one player, but `shelfKept` for all made-up players of an
// area together.
constexpr size_t recordsKept = 50, shelfKept = 300, historyShown = 20;
constexpr int64_t historyDays = 3;  // of what made-up players give each other

// Puts the gift in front and drops the oldest beyond `most`. The list is the latest first only if
// gifts are handed in by order of time.
void keep(std::vector<GiftGiven>& list, const GiftGiven& gift, size_t most) {
    list.insert(list.begin(), gift);
    list.resize(std::min(list.size(), most));
}

SocialGift giftOf(const Call& call, int id) {
    return {id, call.table("giftsconfig").need(std::to_string(id))};
}

SocialGift::Sender senderIn(const Account& account) {
    const Property::Gift& counts = account.property.gift;
    return {account.vipLv, counts.left_gift_times, counts.has_send_free_flower};
}

// Made-up players have no records of their own. Theirs are put together from the shelf, which
// holds what real players gave, and from the gifts that `giftsAmongMadeUp` yields for the last
// days.
std::vector<GiftGiven> receivedBy(Call& call, const Account& player) {
    if (!People::isMadeUp(player.uid)) return player.state<GiftRecords>().received;
    std::vector<GiftGiven> gifts = std::as_const(call.area()).state<GiftShelf>().gifts;
    // Ends where popularity has been counted, so the history shows no gift that the popularity
    // beside it lacks. The caller brings that up to date first.
    const int64_t counted = popularityIn(call).countedUpTo;
    for (GiftGiven& gift : giftsAmongMadeUp(call, counted - historyDays * Calendar::day, counted))
        gifts.push_back(std::move(gift));
    std::erase_if(gifts, [&](const GiftGiven& gift) { return gift.to != player.uid; });
    // The two sources were simply joined, so the order by time has to be made here.
    std::ranges::stable_sort(gifts, std::greater{}, &GiftGiven::time);
    return gifts;
}

// ---- The records ----

class Records {
public:
    explicit Records(Call& call) : call_(call) {}

    void tell() {
        // All four lists are there from the start, so one without gifts is sent as empty and not
        // left out.
        std::map<std::string, std::vector<Json>> lists{
            {"gifts", {}}, {"flower", {}}, {"make_trouble", {}}, {"has_send", {}}};
        for (const GiftGiven& gift : records_.received)
            if (const Json row = rowOf(gift, gift.from); row.exists()) lists[listOf(gift.id)].push_back(row);
        for (const GiftGiven& gift : records_.sent)
            if (const Json row = rowOf(gift, gift.to); row.exists()) lists["has_send"].push_back(row);
        call_.reply("gift", toJson(lists));
    }

private:
    static std::string listOf(int id) {
        return id >= SocialGift::firstEgg ? "make_trouble" : id == SocialGift::flower ? "flower" : "gifts";
    }

    // Looks up each player once. `try_emplace` leaves an empty head at first sight; if he isn't
    // found it stays empty, and all his rows are skipped without another search.
    Json rowOf(const GiftGiven& gift, const std::string& uid) {
        const auto [head, isNew] = heads_.try_emplace(uid);
        if (const Account* player = isNew ? People::find(call_, uid) : nullptr)
            head->second = People::headOf(call_, *player).with("can_send", !records_.turns.contains(uid));
        if (!head->second.exists()) return {};
        return head->second.with({{"gift_id", gift.id}, {"time", gift.time}});
    }

    // Must be declared before `records_`, which is initialised from it.
    Call& call_;
    const GiftRecords& records_ = std::as_const(call_.account).state<GiftRecords>();
    std::map<std::string, Json> heads_;
};

void showReceiver(Call& call) {
    const Account& other = People::namedBy(call, "other_uid");
    // Has to come before `receivedBy` and before the amount is read, as both rely on the
    // popularity counted so far.
    updatePopularity(call);
    std::vector<Json> history;
    for (const GiftGiven& gift : receivedBy(call, other)) {
        const Account* giver = People::find(call, gift.from);
        // Givers who can't be found don't use up any of the places shown.
        if (giver && history.size() < historyShown)
            history.push_back({{"name", giver->property.username}, {"gift_id", gift.id}, {"time", gift.time}});
    }
    call.reply("other_user", {{"can_send", !std::as_const(call.account).state<GiftRecords>().turns.contains(other.uid)},
                              {"popular", amountIn(popularityIn(call).of, other.uid)},
                              {"has_get", Json::array(history)}});
}

// The client adds them up until it shows them.
void tellArrivals(Call& call) {
    const GiftRecords& records = std::as_const(call.account).state<GiftRecords>();
    if (records.flowers + records.eggs == 0) return;
    call.reply("property", call.data["property"].with({{"flower_num", records.flowers}, {"egg_num", records.eggs}}));
    GiftRecords& told = call.account.state<GiftRecords>();
    // Set to zero only after the reply has read them, so that the client doesn't add the same
    // gifts twice.
    told.flowers = told.eggs = 0;
}

// ---- Sending ----

void give(Call& call) {
    requireFeature(call.account, giftsGuide, call.content());
    const SocialGift gift = giftOf(call, int(call.count("gift_id", 1, SocialGift::kinds)));
    const std::string other = People::namedBy(call, "other_uid").uid;
    require(other != call.account.uid, "A gift is for somebody else.");
    require(call.account.vipLv >= gift.needVip(), "Your VIP level is too low.");

    GiftRecords& records = call.account.state<GiftRecords>();
    Property::Gift& counts = call.account.property.gift;
    const SocialGift::Sender sender = senderIn(call.account);
    // One turn a day for each receiver. It decides the offer, the message of refusal and whether
    // the gift yields anything.
    const bool canSend = !records.turns.contains(other);
    require(gift.isOfferedTo(sender, canSend),
            canSend ? "You have sent all your gifts for today." : "You have sent that player a gift today.");
    // All that can be refused by `require` has been tested by now, so nobody pays for a gift that
    // isn't sent.
    const auto [stuffId, count] = gift.priceFor(sender);
    call.pay(stuffId, count);
    // Once set, the mark stays: a later gift that isn't free doesn't clear it.
    counts.has_send_free_flower |= gift.isFreeFor(sender);
    // A gift may be allowed and yet yield nothing; then it costs no turn, and the receiver isn't
    // noted.
    if (gift.yieldsTo(sender, canSend)) {
        --counts.left_gift_times;
        records.turns.insert(other);
        call.account.amountOf("stamina") += gift.stamina();
        counts.heroism += gift.heroism();
    }

    const GiftGiven given{call.account.uid, other, gift.id(), call.now};
    keep(records.sent, given, recordsKept);
    deliver(call, given);
    // Does nothing unless the receiver is made up.
    planAnswer(call, given);
    call.deed(gift.isEgg() ? "egg" : "gift");
    // Built last, so that it shows the new record and "can_send" already reflects the turn just
    // used.
    Records(call).tell();
}

}  // namespace

// Used for the gifts of real players and for the favours of made-up ones, so it neither tests
// turns nor takes payment.
void deliver(Call& call, const GiftGiven& gift) {
    // Comes before the change, because the new popularity is worked out from the present one.
    updatePopularity(call);
    Popularity& popularity = call.area().state<Popularity>();
    int64_t& popular = popularity.of[gift.to];
    const SocialGift kind = giftOf(call, gift.id);
    popular = kind.popularityAfter(popular);
    // Eggs change the popularity but aren't counted among the gifts received, which the friend
    // list shows.
    if (!kind.isEgg()) ++popularity.received[gift.to];
    // A made-up receiver has no account state to write to, so the gift goes on the area's shelf
    // and the counters below are passed over.
    if (People::isMadeUp(gift.to)) return keep(call.area().state<GiftShelf>().gifts, gift, shelfKept);
    GiftRecords& records = call.player(gift.to).state<GiftRecords>();
    keep(records.received, gift, recordsKept);
    // These wait until `tellArrivals` has told the player.
    if (kind.isEgg()) ++records.eggs;
    if (kind.id() == SocialGift::flower) ++records.flowers;
}

void addGifts(Routes& routes) {
    routes.on(Req::GiftGiftInfo, [](Call& call) { Records(call).tell(); });
    routes.on(Req::GiftOtherGiftInfo, showReceiver);
    routes.on(Req::GiftGiveGift, give);
    routes.property["gift"] = [](const Account& account, const Content&, const Area& area) {
        return toJson(account.property.gift).with("popular", amountIn(area.state<Popularity>().of, account.uid));
    };
    routes.once(tellArrivals);
    // A new day gives back the turn with every receiver.
    routes.atMidnight([](const TimePassed& passed) {
        if (!std::as_const(passed.account).state<GiftRecords>().turns.empty())
            passed.account.state<GiftRecords>().turns.clear();
    });
}
