/*
 * Shows how many shards of one hero or weapon are held against the number needed. With enough of
 * them the button composes; otherwise it slides the panel aside to uncover a list of ways to get
 * more, and slides it back on the next press. The stock is looked up through held() at each step,
 * so an answer from the server or a return to the screen redraws current numbers, and the dialog
 * closes itself when no shards are left.
 */
#include "app/scenes/UI/MainCity/Pack/PackPatchNode.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Prompts/PathJumpNode.h"
#include "app/Common/Screens/JumpFunc.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Items/ItemData.h"
#include "app/Data/Rules/OwnedCount.h"
#include "app/scenes/Newbie/NewbieDialog.h"

namespace {

constexpr float slideWay = 273;

}  // namespace

const Shards* PackPatchNode::held() const {
    const ItemData& store = the<ItemData>();
    const Shards* shards =
        stuff_.isCard() ? store.getAllUserCardPatchById(stuff_.id_) : store.getAllUserWeaponPatchById(stuff_.id_);
    // A record with a count of zero is treated like a missing one, so callers test for null alone.
    return shards && shards->num_ > 0 ? shards : nullptr;
}

void PackPatchNode::initUI() {
    // Must come first: the path list below reads held()->needed_ without a test.
    if (!held()) return deleteMe();
    loadCsbFile("CSB/MainCity/Pack/PackPatchNode.csb");
    addCloseButton(ui_.get("message/closeBtnNode"));
    closeOnTouchOutside(ui_.get("bounds"), Outside::tap);
    ui_.put<ComStuffHead>("icon", stuff_);
    ComFunc::setClearCityFunc(closeBag_);
    PathJumpNode::list(ui_, "pathList", stuff_.get_way_,
                       {.neededCount = held()->needed_, .itemId = stuffId(), .onJumped = [this] { closeBag_(); }});
    placePanels(false);
}

void PackPatchNode::onEnter() {
    CLayerBase::onEnter();
    // The first entry just sets the flag. Later ones count as a change, since shards may have been
    // won or spent elsewhere.
    if (std::exchange(entered_, true)) {  // back from a room
        markChanged();
        updateUI();
    }
    NewbieDialog::offer(
        *this,
        [this] {
            return GuideSteps{{9, 5, ui_.get("btnAction"), getLanText("City_NewTip2")}};
        },
        0.3);
}

void PackPatchNode::updateUI() {
    const Shards* shards = held();
    if (!shards) return deleteMe();
    const bool enough = shards->num_ >= shards->needed_;
    const std::string about = shards->isCard() ? shards->card_desc2_ + "\n" + shards->desc_ : shards->desc_;
    ui_.text("name", shards->fullName(), QualityColor::StageColor[1]);
    ui_.text("desc", getLanText("PacthTip1", shards->needed_, shards->name_, about));
    ui_.text("num", std::to_string(shards->num_) + "/" + std::to_string(shards->needed_),
             enough ? Palette::good : Palette::goldLight);
    ui_.show("gradeBox", !shards->isCard());
    ui_.text("grade", shards->pinji_);
    ui_.show("costRow", enough);
    ui_.amount("cost", "gold", shards->patch_gold_);
    ui_.get("infoBox").size.height = enough ? 158 : 200;
    ui_.button("btnAction", {anniu(enough ? 1 : 2), getLanText(enough ? "Text_HeroTemplePathNode1" : "getWay")},
               [this] { act(); });
    // The way list is no longer needed, so it is shut. A slide still running is stopped first, or
    // its next step would move the panels apart again.
    if (enough) {
        sliding_.stop();
        placePanels(false);
    }
}

void PackPatchNode::act() {
    const Shards* shards = held();
    if (!shards) return;
    // apart_ still holds the last settled state, so its opposite is the side to move to.
    if (shards->num_ < shards->needed_) return slide(!apart_);
    if (ComFunc::getNumById("gold") < shards->patch_gold_)
        showToast(getLanText("T_noGold"));
    else if (shards->isCard())
        send(Req::CardMakeCardsByPatch, {{"card_patch", stuffId()}});
    else
        send(Req::WeaponMakeWeaponByPatch, {{"weapon_patch", stuffId()}});
}

void PackPatchNode::slide(bool apart) {
    // apart_ changes when the slide ends, so a press during it would start the same slide over.
    if (sliding_.running()) return;
    ui_.show("path");
    // Opening takes x from 0 to 273 and closing from 273 to 0, the two panels moving in opposite
    // directions. The easing can overshoot, so placePanels sets the exact end.
    const auto step = [this, apart](double share) {
        const float x = slideWay * float(apart ? share : 1 - share);
        ui_.get("path").pos.x = x;
        ui_.get("message").pos.x = -x;
    };
    sliding_ = run(seq(tween(0.5, step, ease::elasticOut(0.8)), call([this, apart] { placePanels(apart); })));
}

void PackPatchNode::placePanels(bool apart) {
    apart_ = apart;
    const float x = apart ? slideWay : 0;
    ui_.get("path").pos.x = x;
    ui_.get("message").pos.x = -x;
    ui_.show("path", apart);
    // The touch area grows with the panels: apart, it is 546 wider than the message, so a tap on
    // the way list does not count as outside and close the dialog.
    ui_.get("bounds").size.width = ui_.get("message").size.width + 2 * x;
}

void PackPatchNode::cbRequest(Request, const Json&) {
    markChanged();
    updateUI();
}
