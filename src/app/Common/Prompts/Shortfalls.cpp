/*
 * Decides what the player sees when diamonds, purchases or items are short. The `jumpToCharge`
 * family first checks whether a higher VIP level would help at all, and toasts if not. Otherwise a
 * `TopUpRoad` opens a question or a dialog and, on a yes, the top-up screen, carrying the caller's
 * two callbacks along. `checkRes` deals with items instead and opens the where-to-obtain popup.
 */
#include "app/Common/Prompts/Shortfalls.h"

#include "app/Common/Prompts/NoCoinLayer.h"
#include "app/Common/Screens/JumpFunc.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/Awards.h"
#include "app/Data/Rules/OwnedCount.h"
#include "app/Data/Rules/Purchases.h"
#include "app/Openers/Heroes.h"
#include "app/Openers/Shops.h"

namespace {

// While the highest level is unknown, 0 stands in for it, so everyone counts as top and gets the
// prompt without a next level.
bool isTopVip() {
    const UserData& data = the<UserData>();
    return data.getUserInfo().viplv_ >= data.maxVipLevel.value_or(0);
}

// A prompt falls silent with its opener, and must lead on also for a cell or dialog that is gone by then.
Mortal& screenAbove(Mortal& host) {
    // Starts at the host itself. For a cell in a closing dialog it passes both and returns the
    // screen or scene above; a host that is no node, or is cut off from the scene, gets the
    // running scene.
    for (Node* node = dynamic_cast<Node*>(&host); node && node->alive(); node = node->parent()) {
        const auto* screen = dynamic_cast<CLayerBase*>(node);
        if ((screen && !screen->closing()) || dynamic_cast<Scene*>(node)) return *node;
    }
    return the<Director>().running();
}

// One way to the top-up screen and back.
class TopUpRoad {
public:
    // The prompt hangs on the screen, the callbacks on the host: if the host goes, the prompt
    // still leads to the top-up screen, but nobody is called back.
    TopUpRoad(Mortal& host, Callback<> done, Callback<> after)
        : screen_(screenAbove(host)), done_(host, std::move(done)), after_(host, std::move(after)) {}

    // Only the second button leads to the top-up screen; any other answer counts as declining. The
    // answer's callback holds a copy of the road, which is itself a temporary of the caller.
    void ask(std::string question) const {
        open<TipNode>(screen_, TipNode::Params{
                                   .mytype = TipNode::typeTwo,
                                   .myContent = std::move(question),
                                   .btnTextOne = getLanText("T_sure"),
                                   .btnTextTwo = getLanText("ComFuncRecharge"),
                                   .btnTypeOne = 2,
                                   .btnTypeTwo = 5,
                                   .isRevert = true,
                                   .fncb = [*this](TipNode::Answer answer) { goOn(answer == TipNode::Answer::two); }});
    }

    void prompt(Lack lack) const {
        if (lack.what == Lack::purchases) return ask(getLanText("ComFuncVipUPTimes", lack.vipWithMore));
        NoCoinLayer& dialog = isTopVip() ? open<NoCoinLayer>(screen_) : open<NoCoinVipLayer>(screen_);
        dialog.onClose = [*this](Changed topsUp) { goOn(topsUp == Changed::yes); };
    }

private:
    // Declining calls `after_` alone; a visit to the top-up screen calls `done_` and then `after_`
    // when it closes.
    void goOn(bool topsUp) const {
        if (!topsUp) return after_();
        // Copies the callbacks instead of `this`, since the road may be gone with its prompt
        // before the screen closes.
        openTopUp(screen_, [done = done_, after = after_] {
            done();
            after();
        });
    }

    Mortal& screen_;
    WeakCallback<> done_, after_;
};

// True ends the matter with a toast. With `vipWithMore` 0 and three left the text is
// "ComFuncDayTimeOver2", with none left the other; a positive `vipWithMore` gives false, and the
// prompt follows.
bool toastsThatNoneIsLeft(Lack lack, int64_t leftTimes = 0) {
    if (lack.what != Lack::purchases || lack.vipWithMore > 0) return false;
    showToast(leftTimes > 0 ? getLanText("ComFuncDayTimeOver2") : getLanText("ComFuncDayTimeOver"));
    return true;
}

}  // namespace

Lack Lack::dailyLimit(std::string_view limitField) {
    const std::optional<VipGain> more = ComFunc::getNNextHaveTimes(limitField);
    return {purchases, more ? more->level : 0};
}

bool ComFunc::jumpToCharge(Mortal& host, Lack lack, Callback<> done, Callback<> after) {
    if (toastsThatNoneIsLeft(lack)) return true;
    TopUpRoad(host, std::move(done), std::move(after)).prompt(lack);
    return false;
}

bool ComFunc::jumpToChargeXuMing(Mortal& host, Lack lack, Callback<> done, int64_t leftTimes) {
    // If the first check doesn't toast, the same one inside `jumpToCharge` doesn't either, so
    // there is never a second toast.
    return toastsThatNoneIsLeft(lack, leftTimes) || jumpToCharge(host, lack, std::move(done));
}

bool ComFunc::jumpToChargeLoong(Mortal& host, Lack lack, Callback<> done, Callback<> after) {
    // Only missing diamonds are put differently here; a reached limit is a plain question in both.
    if (lack.what == Lack::purchases) return jumpToCharge(host, lack, std::move(done), std::move(after));
    TopUpRoad(host, std::move(done), std::move(after)).ask(getLanText("T_noCoin"));
    return false;
}

void ComFunc::jumpToChargeWithContent(std::string text, std::string buttonTitle) {
    Scene& scene = the<Director>().running();
    const auto topUp = [&scene](TipNode::Answer answer) {
        if (answer == TipNode::Answer::one) openTopUp(scene);
    };
    open<TipNode>(scene, TipNode::Params{.mytype = TipNode::typeOne,
                                         .myContent = std::move(text),
                                         .btnTextOne = std::move(buttonTitle),
                                         .isRevert = true,
                                         .fncb = topUp});
}

void ComFunc::tellVipWithMore(std::string_view limitField, std::string_view text, std::string_view noneHasMore) {
    const std::optional<VipGain> more = getNNextHaveTimes(limitField);
    // The text must take the level first and the extra purchases second.
    showToast(more ? getLanText(text, more->level, more->extra) : getLanText(noneHasMore));
}

bool ComFunc::checkRes(Mortal& host, const Json& costs, Callback<> done) {
    const WeakCallback<> closeScreens(host, std::move(done));
    // Set before anything is checked, so that it also holds for a later jump when nothing is
    // short.
    setClearCityFunc(closeScreens);
    for (const StuffCount& cost : readAwardMap(costs)) {
        // Owning exactly the cost is enough: 500 of 500 passes.
        if (getNumById(cost.id) >= cost.num) continue;
        // The popup gets the owned count, not the cost, and the first shortage ends the loop, so
        // only one opens.
        openGetWay(screenAbove(host), getAwardInfo({cost.id, getNumById(cost.id)}), {.onJump = closeScreens});
        return true;
    }
    return false;
}
