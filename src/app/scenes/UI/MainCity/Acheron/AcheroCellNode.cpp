/*
 * Shows one room of the last stand and leads into its team setup. initUI builds the fixed parts,
 * while updateUI writes only the tries, on entering and after a new day's data. The daily limit
 * and the used tries belong to "who" as a whole, so both difficulties draw on the same count.
 */
#include "app/scenes/UI/MainCity/Acheron/AcheroCellNode.h"

#include "app/Common/Awards/AwardListNode.h"
#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/AcheronData.h"
#include "app/Data/Dict/DICT.h"
#include "app/scenes/Fight/TeamSetup/FightChooseLayer.h"
#include "app/scenes/UI/MainCity/Acheron/ExpeditionDrops.h"

namespace {

int64_t triesADay() {
    return the<DICT>().sepcialDungeonWorldConfig["who"]["max_times"].toInt();
}

}  // namespace

void AcheroCellNode::initUI() {
    loadDialog("CSB/MainCity/Acheron/AcheroCellNode.csb");
    const Json room = the<DICT>().getSepcialRoomsCfgById(roomId_);
    ui_.text("title", room["name"]);
    showDrops(ui_, room);
    ui_.button("btnRule", {"IMGUI/Common/helpIcon.png"}, [] { CommonRules::showDlg("acheron"); });
    ui_.button("goToNode", {anniu(2), getLanText("Text_GodWeaponPlaceFloor1"), 35}, [this] { fight(); });
    afterMerge(*this, {Req::NewDayInfo}, [this] { updateUI(); });
}

void AcheroCellNode::updateUI() {
    ui_.text("timesTip", getLanText("AcheronTip3", triesLeft(), triesADay()));
}

int64_t AcheroCellNode::triesLeft() const {
    // Never below 0: with 3 tries a day and 4 used it gives 0.
    return std::max<int64_t>(0, triesADay() - the<AcheronData>().getInfoById("who").today_times);
}

void AcheroCellNode::fight() {
    // Counted again at the tap, since the number on screen is only as new as the last updateUI.
    if (triesLeft() < 1) return showToast(getLanText("AcheronTip2"));
    open<FightChooseLayer>(
        *this, FightChooseLayer::Params{.dungeonType = DungeonType::Acheron, .roomCfg = {{"myRoodid", roomId_}}});
}
