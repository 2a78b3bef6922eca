/*
 * Gives the screens of map cells their rally panel. rallyAgainst looks the rally up in the store,
 * showMuster draws it beside the screen, and followMusters asks for news on a timer and redraws
 * when they are merged.
 */
#include "app/scenes/UI/SLG/SLGUI/MusterPanel.h"

#include "app/Common/Screens/AfterMerge.h"
#include "app/Data/WorldMap/SLGData.h"
#include "app/scenes/UI/SLG/Marshal/SLGMarshalCellCellNode.h"
#include "app/scenes/UI/SLG/SLGScene.h"

void showMuster(CLayerBase& screen, const Ui& ui, const Muster* muster) {
    constexpr float room = 260;  // for the panel
    constexpr Point belowThem{232, -42};
    ui.show("muster", muster != nullptr);
    ui.root().pos.x = designSize.width / 2 - (muster ? room : 0);
    if (!muster) return;
    auto& members = ui.keep<SLGMarshalCellCellNode>("muster/members");
    // The rally is copied into the callback: the pointer belongs to the caller, and may no longer
    // hold when the player taps.
    members.onAct = [&screen, shown = *muster](MusterActions::Act act) { MusterActions::carryOut(screen, shown, act); };
    members.onStale = [] {
        if (SLGScene* scene = SLGScene::current()) scene->removeLGLayer();
    };
    members.ui().get("btnAct").pos = belowThem;
    members.updateUI(*muster);
}

void followMusters(CLayerBase& screen, Callback<> redraw) {
    constexpr double pause = 20;
    screen.every(pause, [] { the<SLGData>().refresh.setReqNum(-1); });
    afterMerge(screen, {Req::SlgSlgInfo}, std::move(redraw));
}

const Muster* rallyAgainst(const MapPlace& place) {
    const SLGData::RallyState state = the<SLGData>().getMarshalState(place);
    if (!state.from) return nullptr;
    const Muster* rally = the<SLGData>().getMarshalRecordByPos(*state.from, place.cell);
    // The state tells of a rally whose record isn't there yet; the scene then fetches it and the
    // caller gets null for now.
    if (SLGScene* scene = SLGScene::current(); scene && !rally) scene->findRally(place.cell);
    return rally;
}
