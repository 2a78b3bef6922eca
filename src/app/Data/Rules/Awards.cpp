/*
 * Turns award maps into `StuffInfo` entries, and these into text or toasts. `getAwardInfo` makes
 * each entry, `TidyAwardData` a map's worth of them, and `getAwardData` joins the maps of a list
 * for `awardText` and `showAwardAlert`. `toastAwardsOf` ties the alerts to the replies of certain
 * requests.
 */
#include "app/Data/Rules/Awards.h"

#include <algorithm>

#include "app/Data/Rules/OwnedCount.h"
#include "app/Language/Language.h"
#include "app/Network/Replies.h"
#include "app/Openers/Toasts.h"
#include "engine/base/Services.h"

StuffInfo ComFunc::getAwardInfo(const StuffCount& entry) {
    const StuffId id(entry.id);
    StuffInfo info = getStuffInfoById(id.bare);
    info.becomeAward(entry);
    // The info was looked up by the bare id, so a patch has its owned count read again by the full
    // one, such as "19_card_patch".
    if (id.isPatch) info.myNum_ = getNumById(entry.id);
    return info;
}

std::vector<StuffInfo> ComFunc::TidyAwardData(const Json& awardMap, AwardOrder order) {
    std::vector<StuffInfo> awards;
    for (const StuffCount& entry : readAwardMap(awardMap)) awards.push_back(getAwardInfo(entry));
    // Stable, so awards of equal quality keep their written order: 2, 4, 2 becomes 4, 2, 2 with
    // the first 2 still ahead of the other.
    if (order == AwardOrder::bestFirst) std::ranges::stable_sort(awards, std::greater{}, &StuffInfo::quality_);
    return awards;
}

std::vector<StuffInfo> ComFunc::getAwardData(const Json& awardList, AwardOrder order) {
    std::vector<StuffInfo> awards;
    // Sorting happens before the joining: maps with qualities 1, 3 and 5 alone give 3, 1, 5.
    for (const Json& map : awardList.items()) std::ranges::move(TidyAwardData(map, order), std::back_inserter(awards));
    return awards;
}

std::string ComFunc::awardText(const Json& awardList) {
    std::string text;
    for (const StuffInfo& award : getAwardData(awardList)) text += (text.empty() ? "" : ", ") + award.exText();
    return text;
}

void ComFunc::showAwardAlert(const Json& awardList, AwardWording wording) {
    const std::string opening = Language::getLanText(wording == AwardWording::redPacket ? "ComFuncGetRedBag" : "gxhd");
    std::vector<std::string> lines;
    for (const StuffInfo& award : getAwardData(awardList))
        if (award.num_ > 0) lines.push_back(opening + award.exText());
    showToasts(lines);
}

void toastAwardsOf(Replies& replies) {
    replies.on(replies,
               {Req::FriendInputGiftCode, Req::WeaponMakeWeaponByPatch, Req::BuyBuyStamina, Req::BuyBuySStamina,
                Req::BuyBuyTicket, Req::BuyBuyCardExpItems, Req::BuyUseItems, Req::StarMakeStar, Req::StarMakeSoul,
                Req::StarMakeCard, Req::GuildLoongBreak},
               [](const Json& data) { ComFunc::showAwardAlert(data["award_show"]); });
    replies.on(replies, {Req::MainGetRedGift},
               [](const Json& data) { ComFunc::showAwardAlert(data["award_show"], AwardWording::redPacket); });
}
