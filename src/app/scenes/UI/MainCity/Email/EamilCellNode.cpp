/*
 * Fills one mail's row from its `EmailModule`; the tap is bound once in `initUI`, while `updateUI`
 * may run again for another mail.
 */
#include "app/scenes/UI/MainCity/Email/EamilCellNode.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Rules/GameTime.h"
#include "app/Data/Social/EmailData.h"

void EamilCellNode::initUI() {
    ui_.onTap("mail", [this] { onTap(); });
}

// The time that is left stands still: it is that of the latest reply.
void EamilCellNode::updateUI(const EmailModule& mail) {
    auto& icon = ui_.keep<ComStuffHead>("iconNode");
    icon.touch = TouchMode::off;
    // An empty list has no front, so a mail without awards shows the general mail icon.
    icon.updateUI(mail.awardList.empty() ? ComFunc::getStuffInfoById("email") : mail.awardList.front());
    ui_.text("eName", mail.title);
    ui_.text("eFromName", mail.mail_from);
    ui_.text("eFromTime", mail.sendtime);
    ui_.text("eRestTime", ComFunc::getHourMinSec(mail.left_time).text());
    // Written in both cases, so no earlier state remains.
    ui_.text("eState", mail.is_award ? getLanText("noGet") : "");
}
