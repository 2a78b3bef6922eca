/*
 * Lists rallies or reinforced cities in one dialog, depending on the `kind_` it was opened with.
 * `updateUI` takes the list from `SLGData` afresh: after map info has been merged, after most
 * replies, and when a row reports that its phase is over. A row's act goes to `carryOut` with this
 * layer as host, so the reply comes back to `cbRequest`.
 */
#include "app/scenes/UI/SLG/Marshal/SLGMarshalLayer.h"

#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Player/User.h"
#include "app/Data/WorldMap/SLGData.h"
#include "app/scenes/UI/SLG/MapActions.h"
#include "app/scenes/UI/SLG/MapFeatures.h"
#include "app/scenes/UI/SLG/Marshal/SLGMarshalCellCellNode.h"
#include "app/scenes/UI/SLG/SLGScene.h"

CLayerBase* FromMap::rallies(Node& screen) {
    return &open<SLGMarshalLayer>(screen, Muster::Kind::rally);
}

CLayerBase* FromMap::reinforcements(Node& screen) {
    return &open<SLGMarshalLayer>(screen, Muster::Kind::reinforcement);
}

void SLGMarshalLayer::initUI() {
    loadDialog("CSB/SLG/SLGMarshalLayer.csb");
    ui_.text("title", getLanText(kind_ == Muster::Kind::rally ? "SLGRallies" : "SLGReinforcements"));
    list_ = &ui_.grid("list", {1010, 250}, "CSB/SLG/SLGMarshalCellNode.csb", musters_,
                      [this](const Ui& cell, const Muster& muster) { showRow(cell, muster); });
    the<SLGData>().refresh.setReqNum(-1);
    afterMerge(*this, {Req::SlgSlgInfo}, [this] { updateUI(); });
}

void SLGMarshalLayer::updateUI() {
    // Taken before the list is replaced, to choose between `refresh` and `reload`. Only the number
    // counts: one rally gone and another come still means `refresh`.
    const size_t before = musters_.size();
    musters_ = kind_ == Muster::Kind::rally ? the<SLGData>().getMarshalRecordArr() : the<SLGData>().getMyHelpInfoArr();
    musters_.size() == before ? list_->refresh() : list_->reload();
    ComFunc::shwNoTip(ui_.get("list"), ui_.get("list").size.center(), musters_.size());
}

void SLGMarshalLayer::showRow(const Ui& cell, const Muster& muster) {
    const MapPlace& goal = muster.goal;
    // Looked up by level for any goal, but read only when the goal is a monster.
    const Json monster = the<DICT>().slgmonCfg[std::to_string(goal.lv)];
    cell.picture("picture", MapPictures::getOrePic(goal.building_type,
                                                   goal.isMonster() ? monster["mon_id"].toText() : goal.city_fashion));
    const Size picture = cell.get("picture").size;
    // Brings the longer side to 110: a picture of 220 by 100 gets the scale 0.5. One without width
    // keeps scale 1, which avoids a division by zero.
    cell.get("picture").setScale(picture.width > 0 ? 110 / std::max(picture.width, picture.height) : 1);
    cell.text("mName", goal.isKnown() ? MapActions::nameOf(goal) : "");
    cell.text("mLv", goal.isMonster() ? monster["name"].toText() : "Lv." + std::to_string(goal.lord_lv));
    cell.text("mPos", formatText("x:%d,y:%d", muster.target.x, muster.target.y));
    // The row's callbacks carry copies, because `updateUI` replaces `musters_` while the rows may
    // still be tapped.
    cell.onTap("touch", [target = muster.target] {
        if (SLGScene* scene = SLGScene::current()) scene->goToNow(target);
    });
    auto& members = cell.keep<SLGMarshalCellCellNode>("members");
    // Set again each time the row is filled, so that an act applies to the muster now shown in it.
    members.onAct = [this, muster](MusterActions::Act act) { MusterActions::carryOut(*this, muster, act); };
    members.onStale = [this] { updateUI(); };
    members.updateUI(muster);

    // This holds for reinforcements only; a rally that the player leads keeps its button.
    const bool isOwnCity = !muster.isRally() && muster.teamleaderlord == user().uid_;
    cell.show("btnMore", !isOwnCity);
    cell.button("btnMore", {anniu(2), getLanText("SLGmarTwo1"), 28}, [this, target = muster.target] {
        // Unlike the tap above, this closes the list and opens the place as well. After `deleteMe`
        // only the copied `target` is used, no member of the layer.
        deleteMe();
        if (SLGScene* scene = SLGScene::current()) scene->goToNow(target, SLGScene::Opens::yes);
    });
}

void SLGMarshalLayer::cbRequest(Request request, const Json&) {
    // Once a rally has been sent off the list closes; other replies fill it anew.
    request == Req::slg_send_attack_muster ? deleteMe() : updateUI();
}
