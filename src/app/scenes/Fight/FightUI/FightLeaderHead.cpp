/*
 * Fills a leader's portrait, level and name from a Params built out of either the player's account
 * or a unit's fight data, then turns hit-point shares into bar percentages. Every share passes
 * through setHpRate, which feeds the bar and, for a leader not marked as an enemy, the
 * FightLayer's warning. setBloodDark ends that flow for the life of the node.
 */
#include "app/scenes/Fight/FightUI/FightLeaderHead.h"

#include "app/Common/Icons/CircleClip.h"
#include "app/Data/Leader/LeaderInfo.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/LeaderLook.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/FightCommon/Stats/FightFactor.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"

FightLeaderHead::Params FightLeaderHead::ofPlayer() {
    const UserModule& user = the<UserData>().getUserInfo();
    return {.id = ComFunc::getShowLeader(user.leader_id_, user.shaper_), .lv = user.lv_, .name = user.name_};
}

FightLeaderHead::Params FightLeaderHead::of(const BaseSoldier& leader) {
    const LeaderInfo* info = leader.getFightFactor().getLeaderInfo();
    // A unit without LeaderInfo gets the account's data. Both ways leave bEnemy false, so a caller
    // who shows an opponent has to set it.
    if (!info) return ofPlayer();
    return {.id = ComFunc::getShowLeader(info->leader_id, info->shaper), .lv = info->lv, .name = info->name};
}

void FightLeaderHead::init() {
    ui_ = Ui::load(*this, "CSB/Fight/LeaderHead.csb");
    ui_.get("portrait").add<CircleClip>("IMGUI/Card/Head/" + params_.id + ".png", 104);
    ui_.text("leaderLv", params_.lv);
    ui_.text("leaderName", params_.name);
    ui_.show("namePlate", !params_.name.empty());
}

void FightLeaderHead::setHpRate(double share) {
    // Leaving here also freezes the low-hit-point warning in its last state, not just the bar.
    if (bBloodDark) return;
    ui_.get<ProgressBar>("leaderHp").setPercent(share * 100);
    FightLayer* layer = the<FightDirector>().getFightLayer();
    if (layer && !params_.bEnemy) layer->showLowHPAnim(share < lowHpShare);
}

void FightLeaderHead::setBloodDark() {
    bBloodDark = true;
    auto& bar = ui_.get<ProgressBar>("leaderHp");
    bar.setPercent(100);
    bar.grey = Grey::filter;
}
