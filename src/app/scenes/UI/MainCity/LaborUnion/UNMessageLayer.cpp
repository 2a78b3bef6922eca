/*
 * Asks for one guild by its id and fills the card from the reply. The grid is tied to members_
 * from the start and has nothing to draw until cbRequest has filled, sorted and reloaded it.
 */
#include "app/scenes/UI/MainCity/LaborUnion/UNMessageLayer.h"

#include <algorithm>

#include "app/Common/Toolkit.h"
#include "app/Data/Module/Fields.h"
#include "app/Data/Player/User.h"
#include "app/Openers/Guilds.h"
#include "app/Openers/Players.h"
#include "app/scenes/UI/MainCity/LaborUnion/GuildRows.h"

void UNMessageLayer::initUI() {
    loadDialog("CSB/MainCity/LaborUnion/UNMessageLayer.csb");
    list_ = &ui_.grid("tableNode", {736, 86}, "CSB/MainCity/LaborUnion/GuildCardRow.csb", members_,
                      [this](const Ui& row, const GuildMember& member, int index) { showMember(row, member, index); });
    send(Req::GuildGuildDetails, {{"guid", guid_}});
}

void UNMessageLayer::cbRequest(Request, const Json& reply) {
    const Json record = reply["guilds"];
    const auto guild = taken<GuildInfo>(record);
    ui_.text("unTextName", guild.name);
    ui_.text("unTextLv", guild.lv);
    ui_.text("unTextLeader", guild.leader_name);
    ui_.text("unTextNum", formatText("%d/%d", guild.people, guild.total_people));
    ui_.text("unTextOrder", guild.top);
    ui_.text("unTextExp", formatText("%d/%d", guild.exp, guild.next_exp));
    // A guild that hasn't introduced itself gets a stock text.
    ui_.text("unTextIntroduction", guild.introduce.empty() ? getLanText("LabUnTipD4") : guild.introduce);
    members_ = taken<std::vector<GuildMember>>(record["member"]);
    // Sorts by rising position; members of equal position keep the order of the reply.
    std::ranges::stable_sort(members_, {}, &GuildMember::position);
    list_->reload();
}

void UNMessageLayer::showMember(const Ui& row, const GuildMember& member, int index) {
    GuildRows::showMember(row, member, index);
    // The row keeps its own copy of the member, so the tap doesn't depend on members_ staying as
    // it is. The player's own row does nothing.
    row.onTap("ground", [this, member] {
        if (member.uid != user().uid_) openPlayerMenu(*this, member.player);
    });
}

void openGuildCard(Mortal& opener, const std::string& guildId) {
    open<UNMessageLayer>(opener, guildId);
}
