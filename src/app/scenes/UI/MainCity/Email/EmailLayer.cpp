/*
 * Lists the player's mails and sends the requests that concern all of them, while a single mail is
 * handled by the popup opened from its row. Data comes back through `EmailData`: each of the five
 * mail requests is tied to `showMails`, which redraws the list, the count and the empty notice
 * from there. The checks before claiming or deleting everything read the same data.
 */
#include "app/scenes/UI/MainCity/Email/EmailLayer.h"

#include <algorithm>

#include "app/Common/Awards/AwardShowInstance.h"
#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Social/EmailData.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"
#include "app/scenes/UI/MainCity/Email/EamilCellNode.h"
#include "app/scenes/UI/MainCity/Email/EmailContentNode.h"

CLayerBase* FromCity::mail(Node& city) {
    return &open<EmailLayer>(city);
}

bool CityTips::mail() {
    return the<EmailData>().getRedTip();
}

void EmailLayer::initUI() {
    loadDialog("CSB/MainCity/Email/EmailLayer.csb", Outside::never);
    ui_.button("getAllNode", {anniu(1), getLanText("oneGetAll")}, [this] { claimAll(); });
    ui_.button("delteAllNode", {anniu(2), getLanText("oneDelteAll")}, [this] { deleteAll(); });
    the<EmailData>().setRedTip(false);
    // Tied before the first request goes out, and to the requests that the popup sends too, so the
    // list also follows a claim or deletion made there.
    afterMerge(*this, {Req::MailGetMails, Req::MailGetAward, Req::MailGetAllAward, Req::MailDelete, Req::MailDeleteAll},
               [this] { showMails(); });
    send(Req::MailGetMails);
}

void EmailLayer::showMails() {
    const std::vector<EmailModule>& mails = the<EmailData>().getAllEmailInfo();
    // The grid is made on the first call only; later calls find `list_` set and just reload it.
    if (!list_)
        list_ = &ui_.grid<EamilCellNode>("list", {ui_.get("list").size.width, 112}, mails,
                                         [this](EamilCellNode& cell, const EmailModule& mail) {
                                             cell.updateUI(mail);
                                             // The row keeps the mail's id, not the mail, and
                                             // `showMail` looks it up again at the tap. If the
                                             // mail has gone by then, nothing opens.
                                             cell.onTap = [this, id = mail.mail_id] { showMail(id); };
                                         });
    list_->reload();
    ui_.text("eHaveNum", mails.size());
    ComFunc::shwNoTip(ui_.get("list"), ui_.get("list").size.center(), mails.size());
}

void EmailLayer::cbRequest(Request request, const Json&) {
    if (request == Req::MailDeleteAll) showToast(getLanText("EmailLayerTip3"));
}

void EmailLayer::showMail(const std::string& mailId) {
    if (AwardShowInstance::LISTNOTDO()) return;
    const std::vector<EmailModule>& mails = the<EmailData>().getAllEmailInfo();
    const auto mail = std::ranges::find(mails, mailId, &EmailModule::mail_id);
    if (mail != mails.end()) open<EmailContentNode>(*this, *mail);
}

void EmailLayer::claimAll() {
    if (!the<EmailData>().hasAwards()) return showToast(getLanText("youNotCanGetAward"));
    send(Req::MailGetAllAward);
}

// Refuses with a toast when `isNotAwardEmail` is false; otherwise nothing is sent until the player
// confirms.
void EmailLayer::deleteAll() {
    if (!the<EmailData>().isNotAwardEmail()) return showToast(getLanText("EmailLayerTip2"));
    open<TipNode>(*this, TipNode::okCancel(getLanText("EmailLayerTip1"), [this] { send(Req::MailDeleteAll); }));
}
