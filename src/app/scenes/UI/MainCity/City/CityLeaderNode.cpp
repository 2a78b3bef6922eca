/*
 * Shows the player's data in a panel whose layout and touch area are set up once in `init`.
 * `updateUI` then copies everything afresh from the stores; nothing here watches them, so it must
 * be called after a change.
 */
#include "app/scenes/UI/MainCity/City/CityLeaderNode.h"

#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Icons/ComLeaderHead.h"
#include "app/Common/Icons/ComVipNode.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Leader/LeaderData.h"
#include "app/Data/Player/UserData.h"

void CityLeaderNode::init() {
    name = "cityLeaderNode";
    ui_ = Ui::load(*this, "CSB/MainCity/City/CityLeaderNode.csb");
    ui_.keep<ComLeaderHead>("headNode").touch = TouchMode::off;
    // It takes in the head, which stands before the background's left end.
    Rect area = ui_.get("infoBg").box();
    // The width is taken before the origin moves, because `right()` depends on both. A background
    // from 60 to 460 gives a box from 0 to 360.
    area.size.width = area.right() - 100;
    area.origin.x = 0;  // the window's edge
    setTouchBox(area);
}

void CityLeaderNode::updateUI() {
    const UserModule& user = the<UserData>().getUserInfo();
    ui_.keep<ComLeaderHead>("headNode").updateUI(PlayerHead{user.avatar_info_});
    ui_.text("lvText", user.lv_);
    ui_.text("userName", user.name_, StageColor[6]);
    ComFunc::fitInto(ui_.get("userName"), 220);
    // Placed after `fitInto`, which may change where the name ends.
    ui_.get("vipNumNode").pos.x = ui_.get("userName").box().right() + 10;
    ui_.keep<ComVipNode>("vipNumNode", 0, Align::left).setString(user.viplv_);
    // At -1 the bar is drawn as 1 of 1, thus full. Otherwise 30 gained with 70 to go gives 30 of
    // 100.
    const bool atTop = user.now_lv_exp_ == -1;
    ui_.bar("leaderExp", atTop ? 1 : user.now_lv_exp_, atTop ? 1 : user.now_lv_exp_ + user.next_lv_gap_);
    ui_.text("fightPowerNode", the<LeaderData>().getBestTeamPower());
}
