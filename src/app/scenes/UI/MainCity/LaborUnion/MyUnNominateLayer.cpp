/*
 * Lets the player pick one of three posts for a member and sends the appointment. A tap on a post
 * sets post_ and moves the tick; confirm checks the choice and may ask once more before appoint
 * sends it. The reply closes the dialog and reports a change to its opener.
 */
#include "app/scenes/UI/MainCity/LaborUnion/MyUnNominateLayer.h"

#include "app/Common/Toolkit.h"
#include "rules/guild/GuildPosts.h"

namespace {

constexpr int posts[]{GuildPosts::deputy, GuildPosts::warGod, GuildPosts::tiger};

}  // namespace

void MyUnNominateLayer::initUI() {
    loadDialog("CSB/MainCity/LaborUnion/MyUnNominateLayer.csb");
    auto& line = ui_.get("unNameText").add<ColorLabel>();
    line.addString(getLanText("GuildAppoint1"), Color::white, 28);
    line.addString(member_.name.empty() ? "name" : member_.name, QualityColor::gold, 28);
    line.addString(getLanText("GuildAppoint2"), Color::white, 28);
    line.setCenter();
    line.fitInto(680);
    for (const int post : posts)
        ui_.onTap(formatText("rightCase%d", post), [this, post] {
            post_ = post;
            updateUI();
        });
    ui_.button("btnNode1", {anniu(3), getLanText("T_cancel"), 35, Click::close}, [this] { dismiss(); });
    ui_.button("btnNode2", {anniu(2), getLanText("T_sureEX"), 35}, [this] { confirm(); });
}

void MyUnNominateLayer::updateUI() {
    // post_ starts as the member's present position. If that is none of the three, no tick shows
    // until one is tapped.
    for (const int post : posts) ui_.show(formatText("rightCase%d/tick", post), post == post_);
}

void MyUnNominateLayer::confirm() {
    // Catches the case where nothing was tapped and the member's own position lies outside the
    // range from deputy to tiger.
    if (post_ < GuildPosts::deputy || post_ > GuildPosts::tiger) return showToast(getLanText("LabUnTipB3"));
    // A post with room for several, or one for which isGuildMenmber answers no, is given at once.
    // Otherwise the player must agree to a prompt first.
    if (GuildPosts::holdersOf(post_) > 1 || !the<LaborUnionData>().isGuildMenmber(post_)) return appoint();
    open<TipNode>(*this, TipNode::okCancel(getLanText("MyUnNominateLayerTip1"), [this] { appoint(); }));
}

void MyUnNominateLayer::appoint() {
    // A second tap while the request is still under way sends nothing.
    if (!isSending(Req::GuildAppointPosition))
        send(Req::GuildAppointPosition, {{"position", post_}, {"appoint_uid", member_.uid}});
}
