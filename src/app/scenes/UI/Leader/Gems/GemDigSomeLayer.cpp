/*
 * Turns the picker's number into a count and a price that go back to the caller on confirmation.
 * Each change passes through want, which clamps it, and updateUI, which writes it back to the
 * picker and reprices it.
 */
#include "app/scenes/UI/Leader/Gems/GemDigSomeLayer.h"

#include "app/Common/Labels/NumAddNodeEasy.h"
#include "app/Common/Prompts/Shortfalls.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Leader/GemDigData.h"
#include "app/Data/Player/UserData.h"

void GemDigSomeLayer::initUI() {
    loadDialog("CSB/MainCity/GemDig/GemDigSomeLayer.csb");
    ui_.text("tip", getLanText("GemDigTips4", GemDigData::terms().discountPercent));
    ui_.button("btnDigAll", {anniu(5), getLanText("GemDigTips1")}, [this] { confirm(); });
    picker_ = &ui_.put<NumAddNodeEasy>("picker", [this](int64_t digs) { want(digs); });
    digs_ = std::min<int64_t>(the<GemDigData>().getCurFreeCount(), Gems::mostDigs);
}

void GemDigSomeLayer::updateUI() {
    picker_->setMyNum(digs_);
    price_ = GemDigData::terms().price(digs_, the<GemDigData>().getCurFreeCount());
    ui_.text("totalPrice", price_);
}

void GemDigSomeLayer::want(int64_t digs) {
    const int64_t most =
        GemDigData::terms().affordable(the<UserData>().getUserInfo().coin_, the<GemDigData>().getCurFreeCount());
    // Only a push beyond a limit already reached gets an answer. With a limit of 20, asking for 30
    // from 5 quietly gives 20; asking for 21 from 20 brings the toast or the top-up.
    if (digs > most && digs_ >= most) {
        if (most == Gems::mostDigs)
            showToast(getLanText("GemDigTips6"));
        else
            ComFunc::jumpToCharge(*this, Lack::diamonds, {}, [this] { updateUI(); });
    }
    digs_ = std::clamp<int64_t>(digs, 0, most);
    updateUI();
}

void GemDigSomeLayer::confirm() {
    if (digs_ == 0) return showToast(getLanText("PackBatchUseTip2"));
    onChosen_(digs_, Shown{price_});
    deleteMe();
}
