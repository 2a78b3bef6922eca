/*
 * Shows the spoils of a beaten star boss from the reply in result_, and offers another fight if
 * that reply allows one. A new fight's reply replaces result_ and redraws the same window, so
 * spoils, price and offer change together.
 */
#include "app/scenes/UI/MainCity/StarFace/StarFaceBattleWin.h"

#include "app/Common/Buttons/LateTaps.h"
#include "app/Common/Prompts/Shortfalls.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/Awards.h"
#include "app/Data/StarSigns/StarFaceData.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/FightCommon/FightOpeners.h"
#include "app/scenes/UI/MainCity/StarFace/StarRooms.h"
#include "rules/heroes/StarSignRules.h"

void openStarFaceBattleWin(FightLayer& battle, const Json& reply) {
    open<StarFaceBattleWin>(battle, reply, AwardWindow::Of::fight);
}

void StarFaceBattleWin::initUI() {
    loadWindow("CSB/MainCity/StarFace/StarFaceBattleWin.csb");
    ui_.button("btnAgain", {anniu(1), getLanText("Text_StarFaceBattleWin2"), 35}, [this] { again(); });
}

void StarFaceBattleWin::updateUI() {
    constexpr float middle = 667, aside = 804;
    std::vector<StuffInfo> drops = ComFunc::TidyAwardData(result_["drop"]);
    // Sorts downwards by a pair, essence first and quality second: essence of quality 2 stands
    // before a piece of quality 5. Equal drops keep their order.
    std::ranges::stable_sort(drops, std::greater{}, [](const StuffInfo& drop) {
        return std::pair(drop.id_ == StarSignRules::essence, drop.quality_);
    });
    showAwards(std::move(drops));
    ui_.text("soulNum", formatText("+%d", result_["soul"].toInt()));
    const bool offersAgain = result_["need_user_again"].toBool();
    ui_.show("btnAgain", offersAgain);
    ignoreLateTaps(ui_, {"btnAgain"});
    ui_.show("againCostBg", offersAgain);
    ui_.amount("againCostBg/costNum", "coin", result_["need_coin"].toInt());
    // Without the second button, the confirm button moves to the middle.
    ui_.get("btnSure").pos.x = offersAgain ? aside : middle;
}

void StarFaceBattleWin::cbRequest(Request request, const Json& reply) {
    // This reply brings no spoils, so it must not reach result_.
    if (request == Req::StarBuyStarCnt) return showToast(getLanText("Text_PvpLayer5"));
    result_ = reply;
    updateUI();
    contentNode().setScale(0.2f);
    contentNode().run(scaleTo(0.3, 1, ease::elasticOut(1)));
}

// Who has no fight left needs the diamonds for both: one alone wouldn't bring the boss back.
void StarFaceBattleWin::again() {
    const StarInfo& stars = the<StarFaceData>().UserFaceStarInfo.star_info;
    const bool needsFight = stars.left_star_cnt < 1;
    if (needsFight && !StarRooms::maySellFight()) return;
    // With a boss at 50 and a missing fight at 20, the player needs 70; with a fight left, 50.
    const int64_t boss = result_["need_coin"].toInt(), fight = needsFight ? stars.buy_star_cnt_cost : 0;
    if (user().coin_ < boss + fight) return void(ComFunc::jumpToCharge(*this));
    // This tap ends with the purchase of the fight. The boss is paid for by a later one, which
    // then finds a fight left.
    if (needsFight) return StarRooms::buyFight(*this, "Text_PvpLayer11");
    // While one request is on its way, further taps send no second one.
    if (!isSending(Req::StarDungeonEnd))
        send(Req::StarDungeonEnd, {{"res", 1}, {"fight_again", true}, {"sroom_type", result_["sroom_type"]}},
             Shown{boss});
}
