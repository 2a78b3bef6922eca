/*
 * Shows one mail and offers a single action on it: claiming when the mail carries awards, deleting
 * when it carries none. The choice is made once, while the popup is built, and decides the
 * button's look, its label and the request it sends. The reply then closes the popup with
 * `Changed::yes`.
 */
#include "app/scenes/UI/MainCity/Email/EmailContentNode.h"

#include "app/Common/Awards/AwardListNode.h"
#include "app/Common/Toolkit.h"
#include "app/scenes/Popups/FlowersAndEggs.h"
#include "engine/widgets/ScrollView.h"

void EmailContentNode::initUI() {
    loadDialog("CSB/MainCity/Email/EmailContentNode.csb", Outside::tap);
    ui_.text("title", mail_.title);
    ui_.text("from", mail_.mail_from);
    ui_.text("time", mail_.sendtime);
    showBody();
    const bool claims = !mail_.awardList.empty();
    const ButtonLook look{anniu(claims ? 5 : 2), getLanText(claims ? "LingQue" : "EmailDelete"), 35, Click::award};
    ui_.button("btnNode", look, [this, claims] {
        send(claims ? Req::MailGetAward : Req::MailDelete, {{"mail_id", mail_.mail_id}});
    });
}

// What it holds lies at the foot, or below a long text.
void EmailContentNode::showBody() {
    constexpr float stripHeight = 150, gap = 16;
    auto& body = ui_.get<ScrollView>("body");
    auto& text = ui_.get<Label>("text");
    text.setText(mail_.text);
    const float strip = mail_.awardList.empty() ? 0 : stripHeight + gap;
    // The content is never shorter than the view. With a view of 400, a text of 300 and awards, it
    // becomes 300 + 150 + 16 = 466 high; without awards it stays at 400.
    body.setContentSize({body.size.width, std::max(body.size.height, text.size.height + strip)});
    text.pos = {0, body.content().size.height};
    if (strip > 0)
        ui_.get("awards").add<AwardListNode>(mail_.awardList, AwardListNode::Params{.width = body.size.width});
}

void EmailContentNode::cbRequest(Request request, const Json&) {
    if (request == Req::MailDelete) showToast(getLanText("EmailLayerTip3"));
    // `mail_` is the popup's own copy, so its id can still be looked up after the mail has left
    // the list. A mail that is no longer listed gets no flowers.
    const bool hadExpired =
        std::ranges::count(the<EmailData>().getAllEmailInfo(), mail_.mail_id, &EmailModule::mail_id) == 0;
    if (request == Req::MailGetAward && mail_.fireworks && !hadExpired) the<FlowersAndEggs>().showFlower();
    deleteMe(Changed::yes);
}
