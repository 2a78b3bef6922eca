/*
 * Fits the common arena screen to one team against another. Here a challenge opens team setup at
 * once, without fetching the opponent's card first; a card is fetched only to be looked at, and
 * its button leads to the same setup.
 */
#include "app/scenes/UI/Arena/PvpLayer.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Leader/LeaderData.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/Arena/ArenaChooseLayer.h"
#include "app/scenes/UI/Arena/ArenaViews.h"
#include "app/scenes/UI/Arena/PlayerCards.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"

void PvpLayer::initUI() {
    ArenaLayer::initUI();
    editDefenceBy<PvpChooseLayer>("defence");
}

void PvpLayer::showDefence() {
    const ArenaRecord& record = store().getBaseInfo();
    const UserModule& user = the<UserData>().getUserInfo();
    // Replaces the power that `updateUI` has just written, when the record holds none.
    if (record.strength == 0) ui_.text("fightPower", the<LeaderData>().getLeaderInfo().getHeroAddInfo().fightPower);
    ui_.keep<ComLeaderHead>("myHead").updateUI(PlayerHead::of(user));
    ArenaViews::showHeroes(ui_.part("defence"), record.defend_deck);
    // Either the opened feature or VIP level 4 removes the lock: with the feature closed, level 3
    // still shows it.
    ui_.show("lock", !ComFunc::checkOpen(Feature::heroPos2, Quiet::yes) && user.viplv_ < 4);
}

void PvpLayer::challenge(int place) {
    open<FightChooseLayer>(*this, FightChooseLayer::Params{.dungeonType = DungeonType::Pvp, .pvpIndex = place});
}

void PvpLayer::cbCard(const Json& player, int place, Purpose) {
    // The card can stay open while things change, so the wait and the count are checked at the
    // tap. After a refusal the card still closes.
    const auto fight = [this, place] {
        if (!canFight()) return showToast(getLanText("PvpTip3"));
        if (store().challengesLeft() <= 0) return showToast(getLanText("AcheronTip2"));
        challenge(place);
    };
    open<KillGeneralInfo>(*this, player, place > 0 ? Callback<>(fight) : Callback<>());
}

void PvpLayer::cbRequest(Request request, const Json& reply) {
    // The base class goes first because it draws the opponent's button that the guide points to.
    ArenaLayer::cbRequest(request, reply);
    if (request != Req::PvpGetPvpInfo) return;
    NewbieDialog::offer(*this, [this] {
        return GuideSteps{{.serverStep = "2_10",
                           .myStep = 4,
                           .touchNode = ui_.get("opponent1/btn"),
                           .text = getLanText("WPvp11"),
                           .myEnd = true}};
    });
}

CLayerBase* FromCity::singleArena(Node& city) {
    return &open<PvpLayer>(city);
}
