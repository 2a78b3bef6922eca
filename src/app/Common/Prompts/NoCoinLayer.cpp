/*
 * Fills the two prompts for missing diamonds. Both share `initUI`, which loads whichever layout
 * the constructor chose and makes the top-up button close with `Changed::yes`. The VIP variant
 * adds in `updateUI` the way to the next level and a row of awards, one `AwardCell` each.
 */
#include "app/Common/Prompts/NoCoinLayer.h"

#include "app/Common/Figures/ArmatureFile.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Icons/ComVipNode.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/Awards.h"
#include "engine/figure/Figure.h"

namespace {

constexpr float awardWidth = 146;

// Has the shape of a "vip_pack", id and count, because both go through the same tidying.
Json firstTopUpAwards() {
    return {{"19_card_patch", 80}, {"23_item", 50}, {"statima", 100}, {"gold", 100'000}};
}

// An award with its count and name; shards glitter.
class AwardCell final : public Node {
public:
    void show(const StuffInfo& award) {
        icon_->updateUI(award);
        glitter_->visible = award.exPatch_;
    }

private:
    void init() override {
        icon_ = &add<ComStuffHead>().showNum().setNumScale(1.5f).showName();
        icon_->addLongCall();
        icon_->pos.y = 16;
        icon_->setScale(0.85f);
        // As a child of the icon it takes on the icon's scale too: 4/3 of 0.85 is about 1.13.
        glitter_ = &icon_->add<Figure>(ArmatureFile::ui("redbag"));
        glitter_->setScale(4.f / 3);
        glitter_->z = 1000;
        glitter_->play("redbag");
    }

    ComStuffHead* icon_ = nullptr;
    Figure* glitter_ = nullptr;
};

}  // namespace

void NoCoinLayer::initUI() {
    loadDialog(layout_, Outside::never);
    ui_.button("node_coin", {anniu(2), getLanText("ComFuncRecharge"), 32}, [this] { deleteMe(Changed::yes); });
}

void NoCoinVipLayer::updateUI() {
    const UserModule& user = the<UserData>().getUserInfo();
    // There must be a next level: `TopUpRoad::prompt` opens this dialog only below the highest
    // one.
    const int next = user.viplv_ + 1;
    ui_.put<ComVipNode>("node_curVip", user.viplv_);
    ui_.put<ComVipNode>("node_curVip2", user.viplv_);
    ui_.put<ComVipNode>("node_nextVip2", next);
    // With 300 of 500 gathered, the label says 200 and the bar shows 300 of 500.
    ui_.amount("node_nextVip", "coin", user.next_viplv_need_coin_ - user.this_viplv_now_coin_);
    ui_.bar("bar_vipExp", user.this_viplv_now_coin_, user.next_viplv_need_coin_);

    const bool isFirst = user.has_charged_ == 0;
    ui_.text("text_title", isFirst ? getLanText("NoCoinVipLayerTips3") : getLanText("NoCoinVipLayerTips4", next));
    awards_ = ComFunc::NotCloneTidyAwardData(isFirst ? firstTopUpAwards()
                                                     : the<DICT>().serverVipCfg[std::to_string(next)]["vip_pack"]);
    Node& row = ui_.get("awards");
    // Three awards narrow the row to 438; it never grows beyond the width in the layout.
    row.size.width = std::min(row.size.width, awardWidth * float(awards_.size()));
    ui_.grid<AwardCell>("awards", {awardWidth, row.size.height, Direction::horizontal}, awards_,
                        [](AwardCell& cell, const StuffInfo& award) { cell.show(award); });
}
