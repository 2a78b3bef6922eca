/*
 * Adapts the shared team setup and award window to the trial of the gods. `trialParams` derives
 * the number of places, their position and the hint from the current god's hero limit, and names
 * the request that starts the battle. After a victory `openGachaBattleWin` opens the award window,
 * which may also carry on the tutorial.
 */
#include "app/scenes/UI/MainCity/GaCha/GachaFight.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Rules/Awards.h"
#include "app/Data/Temple/TempleData.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/FightCommon/FightOpeners.h"
#include "app/scenes/Fight/Result/BattleExits.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "rules/battles/GodTrial.h"

namespace {

FightChooseLayer::Params trialParams() {
    const int limit = GodTrial::heroLimit(the<TempleData>().getGodData()["current_god"].toText());
    auto params = FightChooseLayer::Params::leaderless();
    params.dungeonType = DungeonType::GodTemple;
    // Sets the open places and the hero count to the same limit in one go.
    params.heroCnt = params.openPlaces.emplace(limit);
    // A limit of 5 gives 475, and each further hero shifts it by 125, so 7 gives 225. The tip
    // number below runs from 1 to 3 for the same limits.
    params.deckPrePos = 475 - 125 * float(limit - 5);
    params.fullTip = formatText("GachaChooseLayerTip%d", std::clamp(limit - 4, 1, 3));
    // Read when the setup asks for it, not when the parameters are made.
    params.savedDeck = [] { return Deck::of(the<TempleData>().getGodDeck()); };
    params.start = {.request = Req::GodStart, .introducesBosses = true};
    return params;
}

}  // namespace

GachaFightChooseLayer::GachaFightChooseLayer() : FightChooseLayer(trialParams()) {}

void openGachaBattleWin(FightLayer& battle, const Json&) {
    open<GachaBattleWin>(battle);
}

void GachaBattleWin::initUI() {
    loadWindow("CSB/MainCity/GaCha/GachaBattleWin.csb");
    showAwards(ComFunc::TidyAwardData(the<TempleData>().getDunAwardData(), AwardOrder::bestFirst));
    // The awards are already shown by now; only the guidance depends on this tutorial step.
    if (NewbieDialog::getOpenStep() != "2_2_2") return;
    NewbieDialog::offer(
        *this,
        [this] {
            return GuideSteps{
                {.serverStep = "2_2_2", .myStep = 1, .touchNode = ui_.get("btnSure"), .openCallback = exitGuidedTrial}};
        },
        0.3);
}
