/*
 * Saves the team and starts the battle with it against the caravan in `AcheronData`, together with
 * the chosen accomplice. A second press does nothing while the start is being sent or the dungeon
 * entered.
 */
#include "app/scenes/UI/MainCity/Acheron/NightStrike/NightGrabChooseLayer.h"

#include "app/Data/Campaign/AcheronData.h"
#include "app/Data/Campaign/DungeonData.h"

void NightGrabChooseLayer::saveAndStartFight() {
    if (isSending(Req::StrikeStart) || bEnterDungeon) return;
    const Json deck = saveDeck().toJson();
    the<DungeonData>().setFightType(FightType::Normal);
    const EscortDetails& target = the<AcheronData>().getEscortInfo();
    start(Req::StrikeStart, {{"target", target.escort_id},
                             {"accomplice", target.accomplice_info.record["uid"].toText()},
                             {"card_deck", deck}});
}
