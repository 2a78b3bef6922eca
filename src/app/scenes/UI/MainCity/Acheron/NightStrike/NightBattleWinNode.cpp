/*
 * Opens the popup over the battle and fills it with the result of the robbery that `AcheronData`
 * holds.
 */
#include "app/scenes/UI/MainCity/Acheron/NightStrike/NightBattleWinNode.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/AcheronData.h"
#include "app/Openers/Expedition.h"

void openNightStrikeWin(Mortal& battle) {
    open<NightBattleWinNode>(battle);
}

void NightBattleWinNode::initUI() {
    loadWindow("CSB/MainCity/Acheron/NightBattleWinNode.csb");
    showAwards(the<AcheronData>().getGrabResultInfo());
}
