/*
 * Lists the player's enemies with a countdown for each, and lets him attack those whose waiting
 * time is over. `enemies_` is a copy of the shared map data; `myUpdate` redraws the countdowns
 * from it and fetches it anew once an entry has run out. Each enemy is in one of three states,
 * attacking, ready or still waiting, and text, colour and button follow from that.
 */
#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Icons/ComLeaderHead.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Rules/GameTime.h"
#include "app/Network/ServerClock.h"
#include "app/scenes/UI/SLG/MapActions.h"
#include "app/scenes/UI/SLG/SLGScene.h"
#include "app/scenes/UI/SLG/SLGUI/WallPages.h"

namespace {

constexpr Color danger{255, 90, 70};

int64_t now() {
    return the<ServerClock>().getTimeStamp();
}

std::string timeText(int64_t until) {
    return ComFunc::getHourMinSec(until - now()).text();
}

}  // namespace

void SLGWallDQNode::initUI() {
    list_ = &ui_.grid("list", {1010, 130}, "CSB/SLG/SLGWallDQCellNode.csb", enemies_,
                      [this](const Ui& cell, const SLGData::Enemy& enemy) { showEnemy(cell, enemy); });
}

void SLGWallDQNode::updateUI() {
    // The old count must be taken before the copy is replaced: an equal count only refreshes the
    // cells, a different one reloads the list.
    const size_t before = enemies_.size();
    enemies_ = the<SLGData>().getEnemyInfo();
    enemies_.size() == before ? list_->refresh() : list_->reload();
    ComFunc::shwNoTip(ui_.get("list"), ui_.get("list").size.center(), enemies_.size());
}

void SLGWallDQNode::myUpdate() {
    const bool isOver =
        std::ranges::any_of(enemies_, [](const SLGData::Enemy& enemy) { return enemy.endTime < now(); });
    isOver ? updateUI() : list_->refresh();
}

void SLGWallDQNode::showEnemy(const Ui& cell, const SLGData::Enemy& enemy) {
    const SLGData& map = the<SLGData>();
    // Details of the player may be lacking, in which case name, level and power fall back to
    // dashes.
    const Json player = map.getEnemyInfoUidByUid(enemy.uid);
    auto& head = cell.keep<ComLeaderHead>("headNode");
    head.updateUI(PlayerHead::of(player));
    head.onClick = [enemy] {
        MusicDirector::playUISure();
        // The jump to the enemy's position works only while he is not the one attacking.
        if (SLGScene* scene = SLGScene::current(); scene && !enemy.attacks) scene->goToNow(enemy.pos);
    };
    cell.text("name", player["username"].orElse("---"));
    cell.text("lv", player["lv"].exists() ? "Lv." + player["lv"].toText() : "---");
    cell.text("power", player["total_strength"].orElse("---"));

    // Ready from `minTime` itself on: with 500, the difference at 499 is 1 and he still waits, at
    // 500 it is 0.
    const bool isReady = !enemy.attacks && enemy.minTime - now() < 1;
    cell.text("way", isReady ? getLanText("SLGEleveTip7") +
                                   ComFunc::getHourMinSec(map.sPosBySPosTime(map.getMySPos(), enemy.pos)).text()
                             : "");
    if (enemy.attacks)
        cell.text("time", getLanText("SLGSecTop8") + timeText(enemy.endTime), danger);
    else
        cell.text("time",
                  isReady ? getLanText("SLGSecTop6") + timeText(enemy.endTime)
                          : getLanText("SLGSecTop7") + timeText(enemy.minTime),
                  Color::white);
    cell.show("btnNode", isReady);
    // The position is copied into the callback, because `enemies_` can be replaced before the
    // click.
    cell.button("btnNode", {anniu(3), getLanText("SLGAttack")}, [this, target = enemy.pos] {
        MapActions::endPeace(*this, "SLGFiveTop9", [target] {
            SLGScene* scene = SLGScene::current();
            if (!scene) return;
            // The wall is closed before the march starts on the map; without a scene neither
            // happens.
            scene->closeWall();
            scene->doSLGAttack(target, false);
        });
    });
}
