/*
 * The player's own guild page draws itself from LaborUnionData and opens the further guild pages.
 * initUI wires the buttons and asks for the guild's data; the reply, a merged notice edit, a
 * "member_data" push and the closing of two of the pages lead back to updateUI, which redraws from
 * the store. The rights of the player's post decide whether he sees the notice's edit button, and
 * whether the last button lets him leave or dissolve the guild.
 */
#include "app/scenes/UI/MainCity/LaborUnion/MyUnMessage.h"

#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Guild/LaborUnionData.h"
#include "app/Network/TeamHttpComm.h"
#include "app/Openers/GuildHall.h"
#include "app/scenes/UI/MainCity/LaborUnion/GuildListLayer.h"
#include "app/scenes/UI/MainCity/LaborUnion/GuildQuestion.h"
#include "app/scenes/UI/MainCity/LaborUnion/GuildTextLayer.h"
#include "app/scenes/UI/MainCity/LaborUnion/MyUnPersionLayer.h"
#include "app/scenes/UI/MainCity/LaborUnion/MyUnRecordLayer.h"
#include "rules/guild/GuildPosts.h"

namespace {

std::string picture(std::string_view name) {
    return formatText("IMGUI/MainCityRes/LaborUnionRes/%s.png", name);
}

std::string orUnknown(const std::string& text) {
    return text.empty() ? "???" : text;
}

}  // namespace

void MyUnMessage::initUI() {
    loadDialog("CSB/MainCity/LaborUnion/MyUnMessage.csb", Outside::never);
    // Used as onClose by the pages whose work can alter the figures here. It ignores its argument,
    // so a page closed without a change also causes a redraw.
    const auto refill = [this](Changed) { updateUI(); };
    ui_.button("Node_4", {picture("nPersionBtn")}, [this, refill] { open<MyUnPersionLayer>(*this).onClose = refill; });
    // The log page isn't opened by the tap. Its content is the reply itself, so cbRequest opens it
    // when that arrives.
    ui_.button("Node_5", {picture("nRecordBtn")}, [this] { send(Req::GuildGuildLog); });
    ui_.button("Node_6", {picture("guildBtn")}, [this, refill] { open<UNListViewLayer>(*this).onClose = refill; });
    ui_.button("editNode", {picture("editBtn")}, [this] { open<MyUnEditLayer>(*this); });
    afterMerge(*this, {Req::EditGuildNotice}, [this] { updateUI(); });
    the<TeamHttpComm>().watchGuild("member_data", {*this, [this] { updateUI(); }});
    send(Req::GuildmMyGuildMember);
}

void MyUnMessage::cbRequest(Request request, const Json& reply) {
    if (request == Req::GuildGuildLog) open<MyUnRecordLayer>(*this, reply);
    if (request == Req::GuildmMyGuildMember) updateUI();
}

void MyUnMessage::updateUI() {
    const LaborUnionData& store = the<LaborUnionData>();
    const GuildInfo& guild = store.getMyUnInfo();
    people_ = guild.people;
    ui_.text("textName", orUnknown(guild.name));
    ui_.text("textLeader", orUnknown(guild.leader_name));
    ui_.text("textOrder", guild.top > 0 ? std::to_string(guild.top) : "???");
    ui_.text("textLv", guild.lv);
    ui_.text("textNum", formatText("%d/%d", guild.people, guild.total_people));
    ui_.text("textExp", formatText("%d/%d", guild.exp, guild.next_exp));
    ui_.bar("expBar", guild.exp, guild.next_exp);
    ui_.text("textAdMessage", guild.notice);

    const GuildMember* me = store.getMyself();
    // Without an own member entry in the store the player gets the rights of an ordinary member,
    // so the page can still be drawn.
    const int post = me ? me->position : GuildPosts::ordinary;
    const bool leads = GuildPosts::may(GuildPosts::Right::dissolve, post);
    // The handler keeps `leads` as it was at this drawing and reads people_ when tapped. Both are
    // renewed here, so a change of post takes effect with the next updateUI. A leader of more than
    // mostToDissolve people gets a toast instead of the question.
    ui_.button("Node_7", {picture(leads ? "nOver" : "nExit")}, [this, leads] {
        if (!leads) {
            open<MyUnExitLayer>(*this);
        } else if (people_ > GuildPosts::mostToDissolve) {
            showToast(getLanText("LabUnTipB2"));
        } else {
            open<MyUnDissolveLayer>(*this);
        }
    });
    ui_.show("editNode", GuildPosts::may(GuildPosts::Right::editNotice, post));
    UIRedTipEx::extend(ui_.get("Node_4"), {44, 44}, store.getGuildApplicationRed());
}

CLayerBase* FromHall::ownGuild(Node& hall) {
    return &open<MyUnMessage>(hall);
}
