/*
 * Sets up the choice of heroes for a fight at the pass. The constructor hands FightChooseLayer its
 * parameters: the heroes to list, how each is marked, and the request that starts the fight with
 * the barrier's id. The reply either closes the layer or goes on to the base.
 */
#include "app/scenes/UI/MainCity/KillGeneral/KillGeneralChooseLayer.h"

#include "app/Data/Campaign/KillGeneralData.h"
#include "app/Data/Heroes/CardData.h"

KillGeneralChooseLayer::KillGeneralChooseLayer(int barrierId)
    : FightChooseLayer([&] {
          Params params = Params::leaderless();
          params.dungeonType = DungeonType::KillGeneral;
          params.emptyTip = "KillGTip1";
          params.heroes = [] { return the<CardData>().getAllUserCardsKG(); };
          params.markOf = [](const CardModule& hero) -> Mark {
              // A hero with nothing left gets the badge and cannot be chosen; one at 0.4 stays
              // available and shows that health.
              const double left = the<KillGeneralData>().getBattleCard().of(hero.ucid_);
              const bool fallen = left <= 0;
              return {.badge = fallen ? "IMGUI/MainCityRes/KillGeneralRes/heroDead.png" : "",
                      .blocked = fallen,
                      .health = left};
          };
          params.start = {.request = Req::DungeonKillGeneralStart, .data = {{"barrier_id", barrierId}}};
          return params;
      }()) {}

// The morning may have manned the pass anew: then nobody fights.
void KillGeneralChooseLayer::cbRequest(Request request, const Json& reply) {
    if (the<KillGeneralData>().getRefreshFiveAm()) return deleteMe();
    // Stored only after the refresh check, so a line-up for a fight that will not take place is
    // not kept.
    the<KillGeneralData>().initMyDeck(lineUp());
    FightChooseLayer::cbRequest(request, reply);
}
