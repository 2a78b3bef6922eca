/*
 * Lets the player pick an arena from a row of rooms and hands the choice to the opener as a
 * number. `closedGate` decides both how a room is drawn and whether it can be chosen, so a locked
 * room and its refusal show the same needs. A pending jump from elsewhere makes the choice by
 * itself on entry, through the same `choose` as a tap.
 */
#include "app/scenes/UI/Arena/PvpSelectNode.h"

#include "app/Common/Screens/JumpFunc.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Arena/PvpData.h"
#include "app/Data/Arena/WarlordsData.h"
#include "app/Data/Player/UserData.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"

namespace {

// The gate that keeps the player out of that room, if any does.
const ArenaGate* closedGate(Arena arena) {
    // The single arena has no gate, so null means open for it as for a gate that has been passed.
    if (arena == Arena::single) return nullptr;
    const ArenaGate& gate = arena == Arena::warlords ? warlordsGate : fuzionGate;
    return gate.isOpen() ? nullptr : &gate;
}

std::string needsOf(const ArenaGate& gate) {
    return getLanText("WPvp8", gate.needLv, gate.needHeroNum);
}

}  // namespace

void PvpSelectNode::initUI() {
    const bool three = UserData::getShowFeaturesEN(4);
    // The room has to be added before the grid is made, whose cell width depends on their number:
    // a view 900 wide gives three rooms 300 each.
    if (three) rooms_.push_back(Arena::fuzion);
    loadCsbFile("CSB/MainCity/Pvp/PvpSelectNode.csb");
    ui_.button("backBtn", {.picture = "IMGUI/BattleField/Mission/back.png", .sound = Click::close},
               [this] { dismiss(); });
    leavesBy(ui_.get("backBtn"));
    const char* list = three ? "threeRooms" : "twoRooms";
    const Size view = ui_.get(list).size;
    GridView& rooms =
        ui_.grid(list, {view.width / float(rooms_.size()), view.height, Direction::horizontal},
                 "CSB/MainCity/Pvp/PvpRoom.csb", rooms_, [this](const Ui& room, Arena arena) { fill(room, arena); });
    // The guide points to the first cell, so the grid must exist by now.
    NewbieDialog::offer(*this, [&rooms] { return GuideSteps{{"2_10", 3, rooms.cellAt(0), getLanText("CityTipA8")}}; });
}

void PvpSelectNode::fill(const Ui& room, Arena arena) {
    room.root().name = formatText("room%d", int(arena));
    room.button("door", {formatText("IMGUI/MainCityRes/PvpRes/Warlords/pvpRooms%d.png", int(arena))},
                [this, arena] { choose(arena); })
        .setSelectSacle(0.99f);
    const ArenaGate* gate = closedGate(arena);
    room.show("locked", gate);
    if (gate) room.text("needs", needsOf(*gate));
}

// The gate is checked at the tap, so a room opened since it was drawn can be entered. A closed one
// shows its needs and leaves the picker open.
void PvpSelectNode::choose(Arena arena) {
    if (closing()) return;
    if (const ArenaGate* gate = closedGate(arena)) return showToast(needsOf(*gate));
    onChoice_(int(arena));
    deleteMe();
}

void PvpSelectNode::onEnter() {
    const std::string wanted = the<JumpFunc>().takeKind();
    // Other kinds of jump leave the choice to the player.
    if (wanted != "pvp_one" && wanted != "pvp_more") return;
    // Put off until entering is over, because a choice deletes this node. The gate still counts:
    // "pvp_more" with the warlords' room closed only shows what it needs.
    after(0, [this, wanted] { choose(wanted == "pvp_one" ? Arena::single : Arena::warlords); });
}

CLayerBase* FromCity::arenaPicker(Node& city, WeakCallback<int> onChoice) {
    return &open<PvpSelectNode>(city, std::move(onChoice));
}

// One arena's tip is enough; the second is asked only if the first has none.
bool CityTips::arena() {
    return the<PvpData>().getRedTip() || the<WarlordsData>().getRedTip();
}
