/*
 * Leads a member from a kind of packet to one of its two tiers and has it paid. The page shows the
 * sends left today and checks the right to send before it opens the dialog. The dialog joins kind
 * and tier into the key of the configuration, which is also the type sent to the server. When it
 * closes, the page counts the sends afresh.
 */
#include "app/scenes/UI/MainCity/LaborUnion/UNRedBag/UnRedBagSendNode.h"

#include "app/Common/Awards/AwardLine.h"
#include "app/Common/Prompts/PaidAction.h"
#include "app/Common/Prompts/Shortfalls.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Guild/RedBagData.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/Awards.h"
#include "app/Data/Rules/Purchases.h"

namespace {

struct Kind {
    std::string_view prefix, picture;
};
// The order matters: a button passes its number from 1, and kind 2 reads kinds[1], the coin
// packets.
constexpr Kind kinds[]{{"gold_", "lowClass"}, {"coin_", "midClass"}, {"stone_", "hightClass"}};

Quote sendsOfToday() {
    return ComFunc::getNeedCoinByVip("guidRed", the<RedBagData>().sentToday());
}

}  // namespace

void UnRedBagSendNode::initUI() {
    for (int kind = 1; kind <= std::ssize(kinds); ++kind)
        ui_.button(formatText("class%d", kind), {"IMGUI/MainCityRes/LaborUnionRes/UnRedBagRes/un_redBag.png"},
                   [this, kind] { choose(kind); });
}

void UnRedBagSendNode::updateUI() {
    const Quote sends = sendsOfToday();
    // What is left stands before the limit: two left of five reads "2/5".
    ui_.text("sendNum", formatText("%d/%d", sends.left(), sends.limit));
}

void UnRedBagSendNode::choose(int kind) {
    // The right to take part is checked before the quota, so a member without it isn't sent to the
    // VIP offer.
    if (!user().can_join_guild_active_) return showToast(getLanText("UnRedBagTip5"));
    if (sendsOfToday().left() <= 0) return ComFunc::tellVipWithMore("send_red_times", "UnRedBagTip2");
    open<UnRedBagSelectNode>(*this, kind).onClose = [this](Changed) { updateUI(); };
}

std::string UnRedBagSelectNode::pictureOf(std::string_view type) {
    // "coin_2" matches "coin_" and gets midClass. An unknown type gets the first picture, as the
    // end of the table mustn't be read.
    const Kind* kind = std::ranges::find_if(kinds, [&](const Kind& one) { return type.starts_with(one.prefix); });
    return formatText("IMGUI/MainCityRes/LaborUnionRes/UnRedBagRes/%s.png",
                      (kind == std::end(kinds) ? kinds[0] : *kind).picture);
}

void UnRedBagSelectNode::initUI() {
    loadDialog("CSB/MainCity/LaborUnion/RedBag/UnRedBagSelectNode.csb");
    // Kind 3 and tier 2 give "stone_2".
    for (int tier : {1, 2})
        showTier(ui_.part(formatText("tier%d", tier)), std::string(kinds[kind_ - 1].prefix) + std::to_string(tier));
}

void UnRedBagSelectNode::showTier(const Ui& cell, const std::string& type) {
    const Json row = the<DICT>().guildRedConfig[type];
    cell.picture("iconType", pictureOf(type));
    cell.picture("limitVip",
                 formatText("IMGUI/MainCityRes/LaborUnionRes/UnRedBagRes/V%d.png", row["need_vip"].toInt()));
    cell.text("Text_4", getLanText("RedBagName", row["name"], row["red_num"].toInt()));
    addAwards(cell.put<ColorLabel>("own"), ComFunc::TidyAwardData(row["send_produce"]));
    addAwards(cell.put<ColorLabel>("others"), ComFunc::TidyAwardData(row["other_total_get"]));
    cell.amount("price", "coin", row["send_cost"]["coin"].toInt(), {}, 28);
    // Type and row are copied into the callback, because both are gone by the time of the tap.
    cell.button("btnNode", {anniu(2), getLanText("UnRedBagTip1")}, [this, type, row] { sendPacket(type, row); });
}

void UnRedBagSelectNode::sendPacket(const std::string& type, const Json& row) {
    const int needed = row["need_vip"].toInt();
    // A level equal to the needed one is enough; a lower one leads to the recharge before any
    // payment starts.
    if (user().viplv_ < needed)
        return ComFunc::jumpToChargeWithContent(getLanText("GiftNeedsVip", needed), getLanText("ComFuncRecharge"));
    pay(*this, {.price = row["send_cost"]["coin"].toInt(),
                .request = Req::GuildSendRedEnvelope,
                .data = {{"red_type", type}}});
}
