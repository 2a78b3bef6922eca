/*
 * Shows one player's card, with the frame common to the arenas in `initUI` and the team in each
 * subclass's `updateUI`. `Form` gives the layout and the text for the standing, while the arena's
 * traits name the fields to read. The single arena's card also serves the generals' pass, where it
 * adds the health left to the enemy team and a step of the newbie guide.
 */
#include "app/scenes/UI/Arena/PlayerCards.h"

#include <cmath>

#include "app/Common/Icons/ComHeroHead.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/KillGeneralData.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/Arena/ArenaViews.h"

using ArenaViews::Names;

// Passes no callback for a fight, so the button either does nothing or just closes the card.
void PlayerCard::show(Mortal& opener, Arena arena, const Json& player) {
    if (arena == Arena::single) open<KillGeneralInfo>(opener, player);
    if (arena == Arena::warlords) open<WarlordsInfo>(opener, player);
    if (arena == Arena::fuzion) open<FuzionDeckInfoLayer>(opener, player);
}

void PlayerCard::initUI() {
    const ArenaTraits& traits = ArenaTraits::of(form_.arena);
    loadDialog(form_.layout, Outside::tap);
    // `standing` is virtual, so it is called here and not in the constructor, where a subclass's
    // version would not be reached.
    ui_.text("descLabel", standing());
    ui_.text("nameLabel", player_["name"]);
    ui_.text("userLvLabel", getLanText("ArenaLevel", player_["lv"].toInt()));
    ui_.text("fightPowerNode", player_[traits.cardPower].toInt());
    const std::string guild = player_["guild_name"].toText();
    ui_.text("guildLabel", guild.empty() ? getLanText("ComFuncNoGuild") : guild);
    // Must follow the power's text, whose width it uses: a number at x 200 that is 80 wide puts
    // the guild at 300.
    ui_.get("guildLabel").pos.x = ui_.get("fightPowerNode").pos.x + ui_.get("fightPowerNode").size.width + 20;
    ui_.keep<ComLeaderHead>("userNode", ArenaViews::headOf(player_)).showLevel(false);

    const std::string fight = getLanText("Text_GodWeaponPlaceFloor1");
    // With a callback the button fights. Without one, the single arena still shows it but with no
    // action, and the other arenas turn it into a confirmation that closes the card.
    if (onFight_)
        ui_.button("btnFIght", {anniu(2), fight}, [this] {
            // Keeps a second tap on a closing card from running the callback twice.
            if (closing()) return;
            onFight_();
            deleteMe();
        });
    else if (form_.arena == Arena::single)
        ui_.button("btnFIght", {anniu(6), fight}, {});
    else
        ui_.button("btnFIght", {anniu(2), getLanText("T_sure")}, [this] { dismiss(); });
}

std::string PlayerCard::standing() const {
    const ArenaTraits& traits = ArenaTraits::of(form_.arena);
    return getLanText(form_.standing, player_[traits.rank].toInt(), player_[traits.wins].toInt(),
                      player_[traits.losses].toInt());
}

// ---- The single arena's, and the pass's

KillGeneralInfo::KillGeneralInfo(Json player, Callback<> onFight, Form form)
    : PlayerCard({Arena::single, "CSB/MainCity/KillGeneral/KillGeneralInfo.csb", "KillGTip3"}, std::move(player),
                 std::move(onFight)),
      of_(form) {}

// In the pass the barrier's number takes the place of rank, wins and losses.
std::string KillGeneralInfo::standing() const {
    if (of_ == Form::pvp) return PlayerCard::standing();
    return getLanText("KillGTip2", the<KillGeneralData>().getBarrierId());
}

void KillGeneralInfo::updateUI() {
    ui_.keep<ComLeaderHead>("leaderNode", ArenaViews::leaderOf(player_));
    if (of_ == Form::pvp) return ArenaViews::showHeroes(ui_, defence(), Names::shown);
    const std::vector<Json> cards = defence().items();  // the leader's first
    // Skips the leader's card, as he has a node of his own: three cards leave two heroes. With no
    // cards the offset is 0, so the range stays empty and doesn't start past the end.
    ArenaViews::showHeroes(ui_, Json::array({cards.begin() + !cards.empty(), cards.end()}));
    showHealth();
    offerStep();
}

// Reads the heads that `updateUI` has just filled, so it has to run after them.
void KillGeneralInfo::showHealth() {
    const KillGeneralData::Health& health = the<KillGeneralData>().getEnemyCard();
    const double leader = health.of(player_["leader_id"].toText());
    ui_.show("leaderBlood");
    // The share is drawn in thousandths: 0.256 gives 256 of 1000. A share of 0.0004 rounds to an
    // empty bar, yet the leader isn't marked dead, since that test uses the unrounded value.
    ui_.bar("leaderBlood/left", std::lround(1000 * leader), 1000);
    ui_.show("leaderDead", leader <= 0);
    ui_.made<ComLeaderHead>("leaderNode").setDark(leader <= 0);
    for (int place = 1; ui_.find(formatText("hero%d", place)); ++place) {
        auto& head = ui_.made<ComHeroHead>(formatText("hero%d", place));
        // Health is looked up by the hero in the head, not by place, so closed gaps don't shift
        // it.
        const double left = health.of(head.cardInfo().cid_);
        head.showBlood(left);
        if (left > 0) continue;
        head.setDark(true);
        head.add<Sprite>("IMGUI/MainCityRes/KillGeneralRes/heroDead.png");
    }
}

void KillGeneralInfo::offerStep() {
    // The button is looked up when the delay has run out, not when the step is ordered.
    NewbieDialog::showOpenNewbieDelay(*this, 0.2, [this] {
        NewbieDialog::showOpenNewbie(*this, {.serverStep = "6_9",
                                             .myStep = 4,
                                             .touchNode = ui_.get("btnFIght"),
                                             .text = getLanText("KillGTip11"),
                                             .myEnd = true});
    });
}

WarlordsInfo::WarlordsInfo(Json player)
    : PlayerCard({Arena::warlords, "CSB/MainCity/Pvp/WarlordsInfo.csb", "Warlords1"}, std::move(player), {}) {}

// Uses the deck's positions, so empty places stay visible as gaps, unlike on the single arena's
// card.
void WarlordsInfo::updateUI() {
    ArenaViews::showHeroesByPosition(ui_, defence(), Names::shown);
}

FuzionDeckInfoLayer::FuzionDeckInfoLayer(Json player, Callback<> onFight)
    : PlayerCard({Arena::fuzion, "CSB/MainCity/Pvp/Fuzion/FuzionDeckInfoLayer.csb", "FuzionDeckInfoLayerTip1"},
                 std::move(player), std::move(onFight)) {}

void FuzionDeckInfoLayer::updateUI() {
    ArenaViews::showTeams(ui_, defence());
}
