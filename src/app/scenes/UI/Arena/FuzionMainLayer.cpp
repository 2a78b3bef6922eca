/*
 * Adds three editable teams to the common arena screen, and a battle that starts straight from the
 * opponent's card. The card's button sends `ChaosStartFight`, and its reply enters the fight with
 * the player's first team.
 */
#include "app/scenes/UI/Arena/FuzionMainLayer.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Arena/FuzionData.h"
#include "app/scenes/UI/Arena/ArenaChooseLayer.h"
#include "app/scenes/UI/Arena/ArenaViews.h"
#include "app/scenes/UI/Arena/PlayerCards.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"

void FuzionMainLayer::initUI() {
    ArenaLayer::initUI();
    for (int team = 1; team <= FuzionData::teams; ++team)
        editDefenceBy<FuzionChooseLayer>(formatText("team%d", team), team);
}

void FuzionMainLayer::showDefence() {
    ArenaViews::showTeams(ui_, store().getBaseInfo().defend_deck);
}

// Without a callback the card is only for looking, which holds for place 0 even if a fight was
// asked for.
void FuzionMainLayer::cbCard(const Json& player, int place, Purpose purpose) {
    const auto fight = [this, place] { send(Req::ChaosStartFight, {{"opp_index", place}}); };
    open<FuzionDeckInfoLayer>(*this, player, place > 0 && purpose == Purpose::fight ? Callback<>(fight) : Callback<>());
}

void FuzionMainLayer::cbRequest(Request request, const Json& reply) {
    // The start's reply is kept from the base class, which would take it for a new record and
    // redraw.
    if (request != Req::ChaosStartFight) return ArenaLayer::cbRequest(request, reply);
    if (!reply["busy"].toBool())
        ArenaViews::enterFight(DungeonType::Fuzion, the<FuzionData>().getMyDefendDeckByIndex(1));
}

CLayerBase* FromCity::threeTeamArena(Node& city) {
    return &open<FuzionMainLayer>(city);
}
