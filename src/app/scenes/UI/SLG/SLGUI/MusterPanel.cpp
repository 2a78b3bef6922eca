#include "app/scenes/UI/SLG/SLGUI/MusterPanel.h"

#include "app/scenes/UI/SLG/Marshal/SLGMarshalCellCellNode.h"
#include "app/scenes/UI/SLG/SLGScene.h"

void showMuster(CLayerBase& screen, const Ui& ui, const Muster* muster) {
    constexpr float lift = 120;  // makes room for the panel
    ui.show("muster", muster != nullptr);
    ui.root().pos.y = designSize.height / 2 + (muster ? lift : 0);
    if (!muster) return;
    auto& members = ui.keep<SLGMarshalCellCellNode>("muster/members");
    members.onAct = [&screen, shown = *muster](MusterActions::Act act) { MusterActions::carryOut(screen, shown, act); };
    members.onStale = [] {
        if (SLGScene* scene = SLGScene::current()) scene->removeLGLayer();
    };
    members.updateUI(*muster);
}
