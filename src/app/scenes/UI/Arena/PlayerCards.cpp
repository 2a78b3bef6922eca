#include "app/scenes/UI/Arena/PlayerCards.h"

#include "app/Common/Toolkit.h"
#include "app/scenes/UI/Arena/ArenaViews.h"

using ArenaViews::Names;

void PlayerCard::show(Mortal& opener, Arena arena, const Json& player) {
    if (arena == Arena::single) open<KillGeneralInfo>(opener, player);
    if (arena == Arena::warlords) open<WarlordsInfo>(opener, player);
    if (arena == Arena::fuzion) open<FuzionDeckInfoLayer>(opener, player);
}

void PlayerCard::initUI() {
    const ArenaTraits& traits = ArenaTraits::of(form_.arena);
    loadDialog(form_.layout, Outside::tap);
    ui_.text("descLabel", getLanText(form_.standing, player_[traits.rank].toInt(), player_[traits.wins].toInt(),
                                     player_[traits.losses].toInt()));
    ui_.text("nameLabel", player_["name"]);
    ui_.text("userLvLabel", getLanText("ArenaLevel", player_["lv"].toInt()));
    ui_.text("fightPowerNode", player_[traits.cardPower].toInt());
    const std::string guild = player_["guild_name"].toText();
    ui_.text("guildLabel", guild.empty() ? getLanText("ComFuncNoGuild") : guild);
    ui_.get("guildLabel").pos.x = ui_.get("fightPowerNode").pos.x + ui_.get("fightPowerNode").size.width + 20;
    ui_.keep<ComLeaderHead>("userNode", ArenaViews::headOf(player_)).showLevel(false);

    const std::string fight = getLanText("Text_GodWeaponPlaceFloor1");
    if (onFight_)
        ui_.button("btnFIght", {anniu(2), fight}, [this] {
            if (closing()) return;
            onFight_();
            deleteMe();
        });
    else if (form_.arena == Arena::single)
        ui_.button("btnFIght", {anniu(6), fight}, {});
    else
        ui_.button("btnFIght", {anniu(2), getLanText("T_sure")}, [this] { deleteMe(); });
}

KillGeneralInfo::KillGeneralInfo(Json player, Callback<> onFight)
    : PlayerCard({Arena::single, "CSB/MainCity/KillGeneral/KillGeneralInfo.csb", "KillGTip3"}, std::move(player),
                 std::move(onFight)) {}

void KillGeneralInfo::updateUI() {
    ui_.keep<ComLeaderHead>("leaderNode", ArenaViews::leaderOf(player_));
    ArenaViews::showHeroes(ui_, defence(), Names::shown);
}

WarlordsInfo::WarlordsInfo(Json player)
    : PlayerCard({Arena::warlords, "CSB/MainCity/Pvp/WarlordsInfo.csb", "Warlords1"}, std::move(player), {}) {}

void WarlordsInfo::updateUI() {
    ArenaViews::showHeroesByPosition(ui_, defence(), Names::shown);
}

FuzionDeckInfoLayer::FuzionDeckInfoLayer(Json player, Callback<> onFight)
    : PlayerCard({Arena::fuzion, "CSB/MainCity/Pvp/Fuzion/FuzionDeckInfoLayer.csb", "FuzionDeckInfoLayerTip1"},
                 std::move(player), std::move(onFight)) {}

void FuzionDeckInfoLayer::updateUI() {
    ArenaViews::showTeams(ui_, defence());
}
