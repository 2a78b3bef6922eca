/*
 * Fills the rows of two award lists that go by the player's level. The fund's list draws each row
 * as the plain list does and then alters some of them. It also sells the fund: the VIP level and
 * the coins are checked first, then the player is asked, and the host sends the request.
 */
#include "app/scenes/UI/MainCity/Award/Pages/Milestones.h"

#include "app/Common/Prompts/Shortfalls.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Player/UserData.h"

void PlayerUpAwardLayer::showRow(const Ui& cell, const ClaimRow& row) {
    const std::string grade = getLanText("Text_Grade");
    auto& title = cell.keep<ColorLabel>("heading");
    // The label is kept with the cell, so without this a cell shown again would add its heading to
    // the old one.
    title.cleanUp();
    title.addString(getLanText("HeroLvIsText"));
    title.addString(row.award_id.toText() + grade, Palette::good);
    title.addString(getLanText("canGet"));
    ClaimRows::showProgress(cell, "", the<UserData>().getUserInfo().lv_, row.award_id.toInt(), grade);
    ClaimRows::showAwards(cell, row);
    ClaimRows::showClaim(cell, row, [this, row] { claim(row); });
}

void GrowthFundLayer::showEntry() {
    ClaimListPage::showEntry();
    ui_.button("btnBuy", {anniu(2), getLanText("buyText"), 34, Click::silent, 0.8f}, [this] { buy(); });
    // An entry that doesn't say counts as bought, which keeps the button hidden.
    ui_.show("btnBuy", !entry_.value["has_buy"].toBool(true));
}

void GrowthFundLayer::showRow(const Ui& cell, const ClaimRow& row) {
    PlayerUpAwardLayer::showRow(cell, row);
    // Only a row with both flags set is altered: its claimed mark goes, and the button's new
    // handler shows a message in place of claiming.
    if (!row.has_got || !row.can_get) return;
    cell.show("isHave", false);
    cell.show("btnNode");
    cell.button("btnNode", ClaimRows::claimLook(true), [] { showToast(getLanText("AwardTip5")); });
}

void GrowthFundLayer::buy() {
    MusicDirector::playUIEffect("shopBtn");
    const UserModule& user = the<UserData>().getUserInfo();
    const int64_t needVipLv = entry_.value["need_vip_lv"].toInt(), needCoin = entry_.value["need_coin"].toInt();
    // The VIP level goes first, so a player short of both hears of that alone. Having exactly the
    // needed level or coins is enough.
    if (user.viplv_ < needVipLv)
        return ComFunc::jumpToChargeWithContent(getLanText("ActivityTip6", needVipLv), getLanText("ComFuncRecharge"));
    if (user.coin_ < needCoin)
        return ComFunc::jumpToChargeWithContent(getLanText("ActivityTip7", needCoin), getLanText("ComFuncRecharge"));
    open<TipNode>(*this, TipNode::Params{.mytype = TipNode::typeOne,
                                         .myContent = getLanText("ActivityTip8", needCoin),
                                         .btnTextOne = getLanText("buyText"),
                                         .fncb = whileAlive([this, needCoin](TipNode::Answer answer) {
                                             // Any other answer closes the question without a
                                             // request.
                                             if (answer == TipNode::Answer::one) host_.requestGrowthFund({needCoin});
                                         })});
}
