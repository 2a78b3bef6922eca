/*
 * Holds the running activities, the results of their last draws and one timed award with its
 * countdown. Replies come in by two ways: merged data replaces the entries or the timed award,
 * while `takeResults` handles the answers to single requests. The countdown is stored in the
 * settings under a key for award and player. It goes down only when `getTimeAwardTime` is called,
 * by the device time passed since `Pro`. `setTimeAward` must therefore set `Pro` before the first
 * such call.
 */
#include "app/Data/Activities/ActivityData.h"

#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/Awards.h"
#include "app/Language/Language.h"
#include "app/Network/Replies.h"
#include "app/Openers/Awards.h"
#include "engine/base/Services.h"
#include "engine/base/Settings.h"
#include "engine/device/Clock.h"

namespace {

// The kinds that tell who has won what, and the text between winner and winnings.
constexpr std::pair<std::string_view, std::string_view> recordTexts[]{{"lucky_wheel", "LuckyWheelLayerTip10"},
                                                                      {"lucky_grid", "LuckyWheelLayerTip10"},
                                                                      {"lucky_wheel_sale", "LuckyWheelLayerTip11"},
                                                                      {"flash_sale", "ServiceBuysNodeTip3"}};

std::vector<std::string> recordOf(const Json& tips, std::string_view textKey) {
    std::vector<std::string> lines;
    for (const Json& tip : tips.items()) {
        // `awardText` is given a list, so the single award is wrapped in one.
        lines.push_back(tip["name"].toText() + Language::getLanText(textKey) +
                        ComFunc::awardText(Json::array({tip["award"]})));
    }
    return lines;
}

// A kind is either a list of rows, or a record that may hold one.
Json rowsOf(std::string_view kind, const Json& value) {
    // The kinds named next have no rows; the wheel's "award" holds its places, which `entryOf`
    // reads itself.
    if (value.isArray()) return value;
    if (kind == "lucky_wheel" || kind == "ar_gacha" || kind == "concern_gift") return {};
    return value[kind == "smash_egg" ? "exchange_award" : "award"];
}

std::string countdownKey(const Json& awardId) {
    // The player's id keeps apart the countdowns of several players on one device. A change to any
    // part of the key would lose the countdowns already stored.
    return "dsfdeesfdasfddsaf" + awardId.toText() + the<UserData>().getUserInfo().uid_;
}

int64_t deviceSeconds() {
    return int64_t(the<Clock>().now());
}

}  // namespace

ActivityData::ActivityData() : EntryStore("ActivityDataTitle") {
    Replies& replies = the<Replies>();
    replies.take(*this, Merge::active, [this](const Json& data) { setAllActivityInfo(data); });
    replies.take(*this, Merge::timeAward, [this](const Json& list) { setTimeAward(list); });
    replies.onRedPoint(*this, "active", [this](const Json& flags) { setRedTips(flags); });
    takeResults();
}

void ActivityData::takeResults() {
    const auto on = [this](Request request, const Replies::Branch& branch) {
        the<Replies>().on(*this, {request}, branch);
    };
    on(Req::ActiveGetAward, [this](const Json& data) {
        const Json& claim = the<Replies>().sent();
        // The reply does not say what was claimed, so the request it answers is looked at. Only a
        // claim of the timed award ends a countdown and fills `resultInfo_`; the awards are shown
        // in either case.
        if (timeAward_ && claim["award_type"] == Json(timeAward_->myId)) {
            setTimeAwardNone(claim["award_id"]);
            resultInfo_ = ComFunc::getAwardData(data["award_show"]);
        }
        showAwardsOneByOne(data["award_show"]);
    });
    for (const Request request :
         {Req::ActiveBuySmashHammer, Req::KREQ_ActiveExchange_LuckyWheel, Req::KREQ_ActiveBuy_FlashSale})
        on(request, [](const Json& data) { showAwardsOneByOne(data["award_show"]); });
    on(Req::ARGachaInfo, [this](const Json& data) { arGachaInfo_ = data["api_return"]; });
    on(Req::ARGacha, [this](const Json& data) {
        awardShowData = data;
        restArCnt = data["daily_rest_cnt"].toInt();
    });
    on(Req::ActiveSmashEgg, [this](const Json& data) { eggAward = data["award_show"]; });
    on(Req::ActiveRollLuckyWheel, [this](const Json& data) {
        // The places of the last roll must go, or the new ones would be added to them.
        luckyAwardIds.clear();
        for (const Json& place : data["award_idx"].items()) luckyAwardIds.push_back(int(place.toInt()));
        luckyAward = data["award_show"];
    });
    on(Req::Active_RollLuckyGrid, [this](const Json& data) {
        // The -1 keeps a reply without an index from passing for place 0.
        rollLuckyAwardId = data["award_idx"].toInt(-1);
        rollLuckyAwardInfo = data["award_show"];
    });
    on(Req::ActiveLuckyWheelRank, [this](const Json& data) { wheelRank = data["api_return"]; });
}

ActivityEntry ActivityData::entryOf(const std::string& kind, const Json& value) const {
    const std::string ownName = value["name"].toText();
    ActivityEntry entry =
        ActivityEntry::of(kind, ownName.empty() ? getTitleWithId(kind) : ownName, value, rowsOf(kind, value));
    for (const auto& [recorded, textKey] : recordTexts)
        if (kind == recorded) entry.record = recordOf(value["tips"], textKey);
    if (kind != "lucky_wheel") return entry;
    for (const Json& field : value["award"].items()) {
        const std::vector<StuffInfo> awards = ComFunc::TidyAwardData(field);
        // A place without an award gets an empty one, so that `award[i]` still belongs to place i.
        // Of several awards in a place, the first is taken.
        entry.award.push_back(awards.empty() ? StuffInfo() : awards.front());
    }
    return entry;
}

void ActivityData::setAllActivityInfo(const Json& data) {
    if (!data["active"].exists()) return;
    std::vector<ActivityEntry> entries;
    for (const Json& element : data["active"].items())
        for (const auto& [kind, value] : element.members()) entries.push_back(entryOf(kind, value));
    setEntries(std::move(entries), data["active_type"]);
}

void ActivityData::setTimeAward(const Json& list) {
    if (!list.exists()) return;
    // A list that did come replaces the old award, even if it brings none. Should its first
    // element have several kinds, the last one stays.
    timeAward_.reset();
    for (const auto& [kind, rows] : list[0].members())
        timeAward_ = ActivityEntry::of(kind, getTitleWithId(kind), rows, rows);
    if (!timeAward_ || timeAward_->myData.empty()) return;

    // The first row's id does double duty: it names the countdown and is its length in seconds. An
    // id of 300 starts a wait of 300 seconds.
    const Json& wait = timeAward_->myData.front().award_id;
    // Time is counted from here, so the time before this reply is not taken off a countdown stored
    // earlier.
    Pro = deviceSeconds();
    // A countdown that is already stored goes on instead of starting over with each reply.
    if (the<Settings>().getText(countdownKey(wait)).empty()) the<Settings>().set(countdownKey(wait), wait.toText());
}

// Reading the time also moves the countdown on. With 300 stored and 5 seconds passed since the
// last call, 295 is stored and this call returns 300; the next call starts from 295. The two
// special results tell apart no countdown at all and a timed award whose rows have run out.
int64_t ActivityData::getTimeAwardTime() {
    if (!timeAward_) return noCountdown;
    if (timeAward_->myData.empty()) return noTimeAwardLeft;
    const std::string key = countdownKey(timeAward_->myData.front().award_id);
    // `Pro` moves to the present at each call, so no second is taken off twice. If the device
    // clock was set back, the difference is negative and counts as 0, so the wait does not grow.
    const int64_t now = deviceSeconds(), elapsed = std::max<int64_t>(now - std::exchange(Pro, now), 0);
    const int64_t left = the<Settings>().value(key).toInt(noCountdown);
    if (left == noCountdown) return noCountdown;
    // Calls within the same second, or after the countdown has reached 0, write nothing.
    if (left > 0 && elapsed > 0) the<Settings>().set(key, std::to_string(std::max<int64_t>(left - elapsed, 0)));
    return std::max<int64_t>(left, 0);
}

void ActivityData::setTimeAwardNone(const Json& awardId) {
    the<Settings>().set(countdownKey(awardId), "");
}
