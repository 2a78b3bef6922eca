/*
 * Shows the guild's members on one tab and its applicants on the other. The outer layer puts a
 * fresh page into "body" at each change of tab and keeps the red dot of the applications tab. Both
 * pages copy their list from LaborUnionData and redraw after the merged replies and "member_data"
 * pushes that concern them. The applicants' page also offers the review, the conditions and the
 * advertisement, each behind a check of the player's rights at the tap.
 */
#include "app/scenes/UI/MainCity/LaborUnion/MyUnPersionLayer.h"

#include "app/Common/Icons/ComLeaderHead.h"
#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/GameTime.h"
#include "app/Network/TeamHttpComm.h"
#include "app/Openers/Players.h"
#include "app/scenes/UI/MainCity/LaborUnion/GuildQuestion.h"
#include "app/scenes/UI/MainCity/LaborUnion/GuildRows.h"
#include "app/scenes/UI/MainCity/LaborUnion/GuildTextLayer.h"
#include "app/scenes/UI/MainCity/LaborUnion/MyUnSetRecruitLayer.h"
#include "app/scenes/UI/MainCity/LaborUnion/UnTipNode.h"
#include "rules/guild/GuildPosts.h"

namespace {

using GuildPosts::Right;

constexpr float rowHeight = 86;

// A toast says so when he may not.
bool isAllowed(Right right) {
    // The post is read anew at each call, so a promotion or a loss of post counts from the next
    // tap. A player without a member entry is treated as ordinary.
    const GuildMember* me = the<LaborUnionData>().getMyself();
    const bool may = GuildPosts::may(right, me ? me->position : GuildPosts::ordinary);
    if (!may) showToast(getLanText("LabUnTipB5"));
    return may;
}

}  // namespace

void MyUnPersionLayer::initUI() {
    loadDialog("CSB/MainCity/LaborUnion/MyUnPersionLayer.csb", Outside::never);
    // The callback ends in showWaiting, which goes through tabs_. The pointer must therefore be
    // set before setState selects the first tab.
    const auto show = [this](int tab) { showTab(tab); };
    tabs_ = &ui_.get("tabs").add<BtnListNode>(BtnListNode::Items{
        {.itag = members, .text = getLanText("GuildMembers"), .fucb = show},
        {.itag = applications, .pt = {190, 0}, .text = getLanText("GuildApplications"), .fucb = show}});
    tabs_->setState(members);
    afterMerge(*this, {Req::GuildDealApply, Req::GuildmMyGuildMember}, [this] { showWaiting(); });
    the<TeamHttpComm>().watchGuild("member_data", {*this, [this] { showWaiting(); }});
}

void MyUnPersionLayer::showWaiting() {
    const bool waiting = the<LaborUnionData>().getGuildApplicationRed();
    // The tabs count from 1 and the button list from 0, so applications, which is 2, finds its
    // button at index 1.
    UIRedTipEx::extend(*tabs_->myBtnList()[applications - 1], {74, 20}, waiting);
}

void MyUnPersionLayer::showTab(int tab) {
    showWaiting();
    // This test must stay ahead of the put calls, which fill "body": after them the first page
    // would look like a later one and ask a second time.
    if (!ui_.get("body").children().empty()) send(Req::GuildmMyGuildMember);  // for the first page the opener has asked
    if (tab == members)
        ui_.put<MyUnPersionPerLayer>("body");
    else
        ui_.put<MyUnPersionPCheckLayer>("body");
}

void MyUnPersionPerLayer::initUI() {
    const GridShape shape{ui_.get("tableNode").size.width, rowHeight};
    // The grid is given members_ itself. updateUI writes the new list into that vector and then
    // calls refresh, in this order, so that the rows follow the new data.
    list_ = &ui_.grid("tableNode", shape, "CSB/MainCity/LaborUnion/MemberRow.csb", members_,
                      [this](const Ui& row, const GuildMember& member, int index) { showMember(row, member, index); });
    // The replies that can change who is in the list, or a member's post and with it his colour.
    afterMerge(*this,
               {Req::GuildAppointPosition, Req::GuildRemovePosition, Req::GuildAbdication, Req::GuildDelLasyLeader,
                Req::GuildDelMember, Req::GuildmMyGuildMember},
               [this] { updateUI(); });
    the<TeamHttpComm>().watchGuild("member_data", {*this, [this] { updateUI(); }});
    // Draws at once what the store already holds; the reply to the outer layer's request redraws
    // it later.
    updateUI();
}

void MyUnPersionPerLayer::updateUI() {
    members_ = the<LaborUnionData>().getMyUnMyMberMessage();
    list_->refresh();
    ui_.text("numShowText", formatText("%d/%d", members_.size(), the<LaborUnionData>().getMyUnInfo().total_people));
}

void MyUnPersionPerLayer::showMember(const Ui& row, const GuildMember& member, int index) {
    GuildRows::showMember(row, member, index);
    row.text("login", ComFunc::getTimeAgo(member.player["login_time"].toInt()));
    row.text("contribution", member.player["guild_token_history"].toInt());
    for (const char* column : {"login", "contribution"})
        row.get<Label>(column).setColor(LaborUnionData::getPerColorPos(member.position));
    // The member is captured by value, since members_ may have been replaced by the time of the
    // tap. A tap on the player's own row does nothing.
    row.onTap("ground", [this, member] {
        if (member.uid != user().uid_) open<UnTipNode>(*this, member);
    });
}

void MyUnPersionPCheckLayer::initUI() {
    const GridShape shape{ui_.get("tableNode").size.width, rowHeight};
    list_ = &ui_.grid("tableNode", shape, "CSB/MainCity/LaborUnion/ApplicantRow.csb", applicants_,
                      [this](const Ui& row, const Json& one, int index) { showApplicant(row, one, index); });
    ui_.button("setNode", {anniu(2), getLanText("LabUnTipB4"), 32}, [this] {
        // The button stays visible to everyone, and a player without the right learns of it from
        // the toast in isAllowed.
        if (isAllowed(Right::setCondition)) open<MyUnSetRecruitLayer>(*this);
    });
    ui_.button("deleteNode", {anniu(3), getLanText("LabUnTipB7"), 32, Click::close}, [this] { refuseAll(); });
    // The rest runs down without any message from the server, so the button is redrawn every
    // second. updateUI calls showRest too, which spares the wait for the first tick.
    every(1, [this] { showRest(); });
    afterMerge(*this, {Req::GuildDealApply, Req::GuildEditApplyCondition, Req::GuildmMyGuildMember},
               [this] { updateUI(); });
    the<TeamHttpComm>().watchGuild("member_data", {*this, [this] { updateUI(); }});
    updateUI();
}

void MyUnPersionPCheckLayer::updateUI() {
    const LaborUnionData& store = the<LaborUnionData>();
    applicants_ = store.getMyUnAppleMberMessage();
    list_->refresh();
    ui_.show("emptyText", applicants_.empty());
    const int64_t most = the<DICT>().serverMainCfg["guild_can_apply_max"].toInt(33);
    ui_.text("numShowText", formatText("%d/%d", applicants_.size(), most));
    // With the condition on, whoever applies is admitted, and the line is green. The required
    // strength is written in both cases.
    const bool on = store.getMyUnInfo().apply_condition.on;
    ui_.text("rNeed", getLanText(on ? "LabUnTipB9" : "WLabor24"), on ? QualityColor::green : Palette::aside);
    ui_.text("power", store.getMyUnInfo().apply_condition.total_strength);
    showRest();
}

void MyUnPersionPCheckLayer::showApplicant(const Ui& row, const Json& applicant, int index) {
    GuildRows::showPerson(row, applicant, index);
    row.text("login", ComFunc::getTimeAgo(applicant["login_time"].toInt()));
    // Set again each time the row is filled, with a copy of the applicant, so a reused head
    // doesn't open the menu of the person it showed before.
    row.keep<ComLeaderHead>("head").onClick = [this, applicant] {
        if (applicant["uid"].toText() != user().uid_) openPlayerMenu(*this, applicant, {.canBlock = true});
    };
    row.button("btnReview", {anniu(2), getLanText("LabUnTipC2"), 35, Click::sure, 0.65f}, [this, applicant] {
        if (isAllowed(Right::review)) open<MyUnCheckLayer>(*this, applicant);
    });
}

// An advertisement is followed by a rest, which the button counts down.
void MyUnPersionPCheckLayer::showRest() {
    // A negative value means that no rest is left. With 12 the button reads "12" and is disabled,
    // with 0 it reads "0" and is still disabled, and only below 0 does it offer the advertisement.
    const int64_t left = MyUnPostRecruitLayer::restLeft();
    const ButtonLook look =
        left < 0 ? ButtonLook{anniu(2), getLanText("LabUnTipB6"), 32} : ButtonLook{anniu(6), std::to_string(left), 35};
    ui_.button("pNode", look,
               [this, left] {
                   // The time is tested first, so that a tap during the rest doesn't bring up the
                   // toast about rights.
                   if (left < 0 && isAllowed(Right::advertise))
                       open<MyUnPostRecruitLayer>(*this).onClose = [this](Changed) { updateUI(); };
               })
        .setBtnDisable(left >= 0);
}

void MyUnPersionPCheckLayer::refuseAll() {
    // Rights come before the empty list: a player who may not review hears that, even when there
    // is nobody to refuse.
    if (!isAllowed(Right::review)) return;
    if (applicants_.empty()) return showToast(getLanText("LabUnTipB8"));
    // The word "all" stands in the place of a single uid, so one request refuses the whole list.
    send(Req::GuildDealApply, {{"apply_uid", "all"}, {"deal_type", "refuse"}});
}
