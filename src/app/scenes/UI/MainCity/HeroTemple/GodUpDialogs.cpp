/*
 * Fills the dialogs that show a god before and after a rise, and the one that lists where a star's
 * item is found. The two rise dialogs share showRise, which draws the snapshots in rise_ and asks
 * the game's data for nothing.
 */
#include "app/scenes/UI/MainCity/HeroTemple/GodUpDialogs.h"

#include "app/Common/Prompts/PathJumpNode.h"
#include "app/Common/Screens/JumpFunc.h"
#include "app/Common/Toolkit.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/MainCity/HeroTemple/TempleViews.h"

using namespace TempleViews;

void UpConfirmLayer::showRise(std::string_view layout) {
    loadDialog(layout);
    showHead(ui_.part("oldNode"), rise_.before);
    showHead(ui_.part("newNode"), rise_.after);
    ui_.text("powerOld", rise_.powerBefore);
    ui_.text("powerNew", rise_.powerAfter);
    ui_.button("btnConfirm", {anniu(2), getLanText("T_sure"), 35}, [this] { dismiss(); });
}

void LevelUpConfirmLayer::initUI() {
    // showRise comes first because it loads the layout that the lines below write into.
    showRise("CSB/MainCity/HeroTemple/LevelUpConfirmLayer.csb");
    showSkillName(ui_, rise_.after);
    ui_.text("levelOld", formatText("Lv.%d", rise_.before.lv_));
    ui_.text("levelNew", formatText("Lv.%d", rise_.after.lv_));
}

void LevelUpConfirmLayer::cbEnterAnim() {
    NewbieDialog::showOpenNewbie(*this, {"4_2_2", 4, ui_.get("btnConfirm")});
}

void HeroTempleStarPath::initUI() {
    loadDialog("CSB/MainCity/HeroTemple/HeroTempleStarPath.csb");
    ui_.text("title", item_.name_);
    // The temple is handed over to be closed both here and as onJumped in the path list.
    ComFunc::setClearCityFunc({*this, closeTemple});
    PathJumpNode::list(ui_, "itemPathNode", item_.get_way_,
                       {.neededCount = needed_, .itemId = item_.gitem_id_, .onJumped = closeTemple});
}
