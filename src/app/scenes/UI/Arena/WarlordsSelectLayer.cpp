/*
 * Strikes heroes from both decks and then starts the fight. Two copies of the bans carry the
 * state: noBans_ stays as it was at opening, for drawing and for taking everything back, while
 * bans_ changes with the taps. The first ban sends a request whose reply brings time_id_, and the
 * start waits for that as well as for a complete set of bans.
 */
#include "app/scenes/UI/Arena/WarlordsSelectLayer.h"

#include "app/Common/Icons/ComHeroHead.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Arena/WarlordsData.h"
#include "app/scenes/UI/Arena/ArenaViews.h"

// Members are initialised in the order the class declares them: noBans_ reads opponent_ and bans_
// copies noBans_, so those declarations must keep their order.
WarlordsSelectLayer::WarlordsSelectLayer(int place, Json opponent)
    : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}},
      place_(place),
      opponent_(std::move(opponent)),
      noBans_(opponent_["war_fight_info"], the<WarlordsData>().getMyDefendDeck(),
              the<WarlordsData>().getBaseInfo().pos_strength),
      bans_(noBans_) {}

void WarlordsSelectLayer::initUI() {
    loadDialog("CSB/MainCity/Pvp/WarlordsSelectLayer.csb", Outside::never);
    ui_.text("enemy/who", opponent_["name"]);
    ArenaViews::showHeroesByPosition(ui_.part("enemy"), opponent_["war_defend_deck"]);
    ArenaViews::showHeroesByPosition(ui_.part("own"), the<WarlordsData>().getBaseInfo().defend_deck);
    for (int position = 1; position <= Deck::slots; ++position)
        ui_.keep<ComHeroHead>(formatText("enemy/hero%d", position)).onClick = [this, position] {
            cbForbiden(position);
        };
}

void WarlordsSelectLayer::updateUI() {
    showSide("enemy", bans_.enemy(), noBans_.enemy());
    showSide("own", bans_.own(), noBans_.own());
    ui_.text("banCount", getLanText("WarlordsBans", bans_.count(), Bans::needed));
    ui_.button("btnStart", {anniu(canStart() ? 2 : 6), getLanText("Text_GodWeaponPlaceFloor1")}, [this] { start(); });
}

void WarlordsSelectLayer::showSide(std::string_view part, const Bans::Side& now, const Bans::Side& atFirst) {
    const Ui side = ui_.part(part);
    side.text("power", now.power());
    // Walks the side as it was at first: a banned position is missing from the current one and
    // would never get its dark look.
    for (const auto& [position, power] : atFirst.powers) {
        auto& head = side.keep<ComHeroHead>(formatText("hero%d", position));
        head.setDark(!now.powers.contains(position));
        head.showForbiden(!now.powers.contains(position));
    }
}

void WarlordsSelectLayer::cbForbiden(int position) {
    MusicDirector::playUISure();
    if (!bans_.canComplete()) return showToast(getLanText("WarlordsTooFew", Bans::needed));
    if (!bans_.ban(position)) return;
    // Only the ban that brings the count to 1 asks for the time id; later bans are kept here until
    // the start.
    if (bans_.count() == 1) send(Req::WarlordsMinusWarTimes);
    updateUI();
}

void WarlordsSelectLayer::start() {
    if (!canStart() || closing()) return;
    // Stored before sending, because the reply enters the fight with the attack deck read back
    // from the store.
    the<WarlordsData>().setAttackDeck(bans_.own().deck);
    send(Req::WarlordsStartFight, {{"opp_index", place_},
                                   {"oppo_choice_deck", bans_.enemy().deck.toJson()},
                                   {"me_choice_deck", bans_.own().deck.toJson()},
                                   {"time_id", time_id_}});
}

void WarlordsSelectLayer::cbRequest(Request request, const Json& reply) {
    if (request == Req::WarlordsMinusWarTimes) {
        time_id_ = reply["time_id"];
        return updateUI();
    }
    if (!reply["busy"].toBool()) ArenaViews::enterFight(DungeonType::Warlords, the<WarlordsData>().getMyAttackDeck());
    deleteMe();
}

void WarlordsSelectLayer::cbRefused(Request request) {
    // A refused start keeps the bans and the time id, so it can be tried again. A refused first
    // ban takes back every ban, also those made while waiting.
    if (request != Req::WarlordsMinusWarTimes) return;
    bans_ = noBans_;
    updateUI();
}
