/*
 * Fills a level-up screen from the reply's two levels and stamina, sets its figure and light
 * moving once, and asks the leader's record for the stats at each level.
 */
#include "app/scenes/UI/Leader/LeaderLevelUp.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Leader/LeaderData.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/LeaderLook.h"

LeaderLevelUp::LeaderLevelUp(const Json& lvUp)
    : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT, .over = Over::levelUp}},
      oldLv_(int(lvUp["old_lv"].toInt())),
      newLv_(int(lvUp["new_lv"].toInt())),
      stamina_(lvUp["stamina"].toInt()) {}

void LeaderLevelUp::initUI() {
    loadCsbFile("CSB/MainCity/LeaderLevelUp/LeaderLevelUp.csb");
    ui_.button("btnConfirm", {anniu(2), getLanText("Text_LeaderLevelUp1"), 32}, [this] { dismiss(); });
    leavesBy(ui_.get("btnConfirm"));
    ui_.get("backLight").run(forever(rotateBy(1, 15)));

    Node& leader = ui_.get("cPlayer");
    // The layout's place is passed as the goal before the next line moves the figure to x = -256;
    // in the other order the goal itself would lie at the left.
    leader.run(moveTo(0.3, leader.pos, ease::sineOut));
    leader.pos.x = -256;
    MusicDirector::PlayeLvUpEffect();
}

void LeaderLevelUp::updateUI() {
    const UserModule& user = the<UserData>().getUserInfo();
    ui_.text("userName", user.name_);
    ui_.picture("cPlayer", ComFunc::getLeaderBodyShowPic(user.leader_id_, user.shaper_));
    ui_.show("gift", stamina_ > 0);
    ui_.text("stamina", formatText("+%d", stamina_));
    showColumn("old", oldLv_);
    showColumn("new", newLv_);
}

// The prefix picks the column's labels, so "old" fills oldLv, oldHp and the rest. The stats are
// asked for by level, so one method serves both columns.
void LeaderLevelUp::showColumn(const std::string& prefix, int level) {
    const Stats stats = the<LeaderData>().getLeaderInfo().getLeaderAttributesByLv(level);
    ui_.text(prefix + "Lv", level);
    ui_.text(prefix + "Hp", stats.hp);
    ui_.text(prefix + "Attack", stats.attack);
    ui_.text(prefix + "Defend", stats.defence);
    ui_.text(prefix + "Mdefend", stats.mdefence);
}
