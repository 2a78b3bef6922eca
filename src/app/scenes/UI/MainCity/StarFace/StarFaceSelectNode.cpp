/*
 * Shows the star hall, one cell for each room that StarRooms counts, and hands the id of the
 * chosen room to the callback that the opener gave. The cells are filled once, when the layer is
 * built, from the state that StarFaceData holds at that moment. A tap on a door goes through
 * StarRooms::enter, so the lock is checked again at the tap and not taken from the drawing.
 */
#include "app/scenes/UI/MainCity/StarFace/StarFaceSelectNode.h"

#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Toolkit.h"
#include "app/Data/StarSigns/StarFaceData.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"
#include "app/scenes/UI/MainCity/StarFace/StarRooms.h"

CLayerBase* FromCity::starRoomPicker(Node& city, WeakCallback<const std::string&> onChoice) {
    return &open<StarFaceSelectNode>(city, std::move(onChoice));
}

void StarFaceSelectNode::initUI() {
    loadCsbFile("CSB/MainCity/StarFace/StarFaceSelectNode.csb");
    ComFunc::shrinkInFlatWindow(ui_.get("front"));
    leavesBy(ui_.button("btnBack", {.picture = "IMGUI/BattleField/Mission/back.png", .sound = Click::close},
                        [this] { dismiss(); }));
    for (int number = 1; number <= StarRooms::count; ++number) show(number);
    NewbieDialog::offer(
        *this, [this] { return GuideSteps{{.serverStep = "4_4", .myStep = 3, .touchNode = ui_.get("room1/door")}}; });
}

void StarFaceSelectNode::show(int number) {
    const std::string id = StarRooms::idOf(number);
    const StarRoomState state = the<StarFaceData>().getSomeData(id);
    const bool open = StarRooms::isOpen(id);
    const Ui cell = ui_.part(formatText("room%d", number));
    // A closed room gets its button too: the tap then ends in the toast that names what opens it.
    auto& door = cell.button("door", {formatText("IMGUI/MainCityRes/StarFaceRes/newStarRes/faceRoom%d.png", number)},
                             [this, id] { pick(id); });
    UIRedTipEx::extend(door, {116, 206}, the<StarFaceData>().getRedTip(id));
    cell.show("lock", !open);
    cell.text("need", open ? "" : getLanText("StarFaceTip11", state.needLv, state.needRelations));
    // Only an open room has the count, such as "3/10" for 3 active relations out of 10.
    if (!open) return;
    ColorLabel& line = cell.keep<ColorLabel>("line");
    line.addString(getLanText("StarFaceSelectNodeTip1"), Palette::aside, 22);
    line.addString(std::to_string(state.active), QualityColor::yellow);
    line.addString("/" + std::to_string(state.relations), {}, 22);
    line.setCenter();
}

void StarFaceSelectNode::pick(const std::string& roomId) {
    // While the layer is closing a second tap does nothing, not even a toast.
    if (closing() || !StarRooms::enter(roomId)) return;
    // The id is a reference to the copy that the door's handler holds, so it is used before the
    // layer goes.
    onPick_(roomId);
    deleteMe();
}
