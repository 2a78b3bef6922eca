/*
 * Keeps what the server says about the gold, coin and VIP draws, and the awards of the latest
 * draw. Several replies carry the draw information, each in its own place, and all lead to
 * setBaseInfo(), while the draws themselves report to takeResult(). The VIP offer is stored as it
 * came and only worked out when somebody asks for it.
 */
#include "app/Data/Draws/BarGachaData.h"

#include <algorithm>

#include "app/Data/Dict/DICT.h"
#include "app/Data/Module/Fields.h"
#include "app/Data/Rules/Awards.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/Language/Language.h"
#include "app/Network/Replies.h"
#include "app/Network/ServerClock.h"
#include "engine/base/Services.h"

namespace {

// One of each, by their qualification.
std::vector<StuffInfo> heroesOnOffer(const std::vector<Json>& ids) {
    std::vector<Json::Member> once;
    // Each id becomes a key with a count of 1, the shape in which TidyAwardData() takes awards.
    for (const Json& id : ids)
        if (id.exists()) once.push_back({id.toText(), 1});
    std::vector<StuffInfo> heroes = ComFunc::TidyAwardData(Json::object(once), AwardOrder::bestFirst);
    // Ascending, and stable so that heroes of equal qualification keep their best-first order: A,
    // B and C with 2, 1 and 2 become B, A, C. A card without the field counts as 1.
    std::ranges::stable_sort(heroes, {}, [](const StuffInfo& hero) {
        return the<DICT>().getBaseCardByCid(hero.id_)["qualification"].toInt(1);
    });
    return heroes;
}

}  // namespace

void DrawInfo::update(const Json& info) {
    take(single_cost, info["single_cost"]);
    take(ten_cost, info["ten_cost"]);
    take(next_free_gacha_time, info["next_free_gacha_time"]);
    take(rest_cnt, info["rest_cnt"]);
    take(total_cnt, info["total_cnt"]);
    take(need_gacha_cnt, info["need_gacha_cnt"]);
    take(discount, info["discount"]);
    take(end_stamp, info["end_stamp"]);
}

// Without a known time the draw isn't free. A missing rest_cnt counts as one draw left, but a
// count of 0 rules it out.
bool DrawInfo::isFree() const {
    return next_free_gacha_time && *next_free_gacha_time <= the<ServerClock>().getTimeStamp() &&
           rest_cnt.value_or(1) > 0;
}

BarGachaData::BarGachaData() {
    Replies& replies = the<Replies>();
    replies.on(*this, {Req::GachaGetGachaInfo}, [this](const Json& data) { setBaseInfo(data["api_return"]); });
    replies.on(*this, {Req::NewDayInfo}, [this](const Json& data) { setBaseInfo(data["gacha_info"]); });
    replies.on(*this, {Req::HiredPeopel}, [this](const Json& data) { setBaseInfo(data["api_return"]["gacha_info"]); });
    replies.on(*this, {Req::GachaGoldGacha, Req::GachaCoinGacha, Req::GachaVipGacha, Req::gachaLimitGacha},
               [this](const Json& data) { takeResult(data); });
}

void BarGachaData::setBaseInfo(const Json& infos) {
    // A reply without this part leaves everything as it was.
    if (!infos.exists()) return;
    gold_ = taken<DrawInfo>(infos["gold_gacha_info"]);
    coin_ = taken<DrawInfo>(infos["coin_gacha_info"]);
    vipInfo_ = infos["vip_gacha_info"];
    // Drops the offer built from the old information, so that the next getVipGachaInfo() builds it
    // anew. References handed out earlier end here.
    vip_.reset();
}

const VipDrawInfo& BarGachaData::getVipGachaInfo() {
    if (vip_) return *vip_;
    VipDrawInfo& vip = vip_.emplace();
    take(vip.vip_cost, vipInfo_["single_cost"]);
    take(vip.start_date, vipInfo_["start_date"]);
    take(vip.period_hour, vipInfo_["period_hour"]);
    vip.pathData = heroesOnOffer(vipInfo_["vip_day_card"].items());
    // The week has a single card, wrapped into a list; if it is missing, the list of heroes stays
    // empty.
    vip.weekData = heroesOnOffer({vipInfo_["vip_week_card"]});
    return vip;
}

void BarGachaData::takeResult(const Json& data) {
    // Otherwise a draw without an extra gift would still show the text of the one before.
    exText_.clear();
    for (const StuffInfo& gift : ComFunc::TidyAwardData(data["extra_give"]))
        exText_ = Language::getLanText("getAndSend", gift.name_, gift.num_);
    aWarddata_ = ComFunc::getAwardData(data["award_show"]);
}

BarGachaData::FreeDraws BarGachaData::getRedTip() const {
    // Asked quietly, and while the feature is closed neither draw is looked at.
    if (!ComFunc::checkOpen(Feature::prayGod, Quiet::yes)) return {};
    return {gold_.isFree(), coin_.isFree()};
}
