/*
 * Pages through guild lists and offers, row by row, what the visitor may do with a guild. A search
 * or an arrow goes through doRequest(); when the reply is in, showPage() reads the page from
 * LaborUnionData into the members from which the next request starts. showGuild() paints what both
 * lists share and leaves the rest of the row to fill(), where the subclasses differ. UNListLayer
 * also looks after its replies whether the player has a guild by now, and then closes.
 */
#include "app/scenes/UI/MainCity/LaborUnion/GuildListLayer.h"

#include "app/Common/Icons/ComLeaderHead.h"
#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Guild/LaborUnionData.h"
#include "app/Data/Guild/RedBagData.h"
#include "app/Data/Module/Fields.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/PlayerName.h"
#include "app/Openers/GuildHall.h"
#include "app/Openers/Players.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"
#include "app/scenes/UI/MainCity/LaborUnion/UNApplyLayer.h"
#include "app/scenes/UI/MainCity/LaborUnion/UNCreateLayer.h"
#include "app/scenes/UI/MainCity/LaborUnion/UNMessageLayer.h"
#include "engine/widgets/TextField.h"
#include "rules/protocol/InputChecks.h"

namespace {

constexpr size_t longestSearch = 10;
constexpr int mayApply = 1, hasApplied = 2;

}  // namespace

void GuildListLayer::initUI() {
    loadDialog("CSB/MainCity/LaborUnion/UNListLayer.csb", Outside::never);
    auto& field = ui_.get<TextField>("findName");
    field.setRule(nameRule(longestSearch));
    // The name is taken over at this press and not while typing, so the arrows go on paging
    // through the last search whatever stands in the field.
    ui_.button("btnFind", {"IMGUI/MainCityRes/LaborUnionRes/find.png"}, [this, &field] {
        field.endEditing();
        findName_ = field.text();
        doRequest();
    });
    ui_.button("btnLeft", {"IMGUI/MainCityRes/LaborUnionRes/btnRo.png"}, [this] { doRequest(-1); });
    ui_.button("btnRight", {"IMGUI/MainCityRes/LaborUnionRes/btnRo.png"}, [this] { doRequest(+1); }).scaleX = -1;
    list_ = &ui_.grid("tableNode", {1112, 86}, "CSB/MainCity/LaborUnion/UNListCell.csb", guilds_,
                      [this](const Ui& row, const GuildInfo& guild, int index) { showGuild(row, guild, index); });
    // The starting values, page 1 of 10, let this first request pass the range check in
    // doRequest() before a real count is known.
    doRequest();
}

// Steps outside the range are dropped without a word: on page 3 of 3, +1 gives 4 and nothing is
// sent. idx_ is not moved here but in showPage(), so a refused request leaves number and rows in
// agreement.
void GuildListLayer::doRequest(int64_t step) {
    const int64_t page = idx_ + step;
    if (page >= 1 && page <= allnum_)
        send(Req::GuildSearchGuild, {{"search_name", ComFunc::encodeURI(findName_)}, {"page", page}});
}

void GuildListLayer::cbRequest(Request request, const Json&) {
    showPage();
    if (request == Req::GuildSearchGuild) list_->reload();  // another page begins at its top
}

void GuildListLayer::showPage() {
    const Json& page = the<LaborUnionData>().getUnListData();
    idx_ = page["current_page"].toInt(1);
    allnum_ = page["total_page"].toInt(1);
    guilds_ = taken<std::vector<GuildInfo>>(page["guilds"]);
    list_->refresh();
    ui_.text("pageNum", formatText("%d/%d", idx_, allnum_));
    ui_.show("emptyText", guilds_.empty());
}

// Backgrounds alternate by index: row 0 takes unMCellBg1, row 1 unMCellBg2, row 2 unMCellBg1
// again. fill() comes last because it works on the button and the head that are set up here.
void GuildListLayer::showGuild(const Ui& row, const GuildInfo& guild, int index) {
    row.root().name = formatText("guild%s", guild.guid);
    row.picture("ground", formatText("IMGUI/MainCityRes/LaborUnionRes/unMCellBg%s.png", index % 2 + 1));
    row.text("name", guild.name);
    auto& head = row.keep<ComLeaderHead>("head");
    head.updateUI(PlayerHead::of(guild.leader));
    head.showLevel(false);
    row.text("leader", guild.leader_name);
    row.text("lv", guild.lv);
    row.text("people", formatText("%d/%d", guild.people, guild.total_people));
    // The tap keeps its own copy of the guid, since showPage() replaces guilds_ and a reference
    // into it would dangle.
    row.button("btnView", {anniu(2), getLanText("ChatTip4"), 35, Click::sure, 0.7f},
               [this, guid = guild.guid] { open<UNMessageLayer>(*this, guid); });
    fill(row, guild);
}

void UNListLayer::initUI() {
    GuildListLayer::initUI();
    ui_.button("createBtnNode", {anniu(2), getLanText("LabUnTipD2"), 28},
               [this] { open<UNCreateLayer>(*this).onClose = [this](Changed) { enterIfMember(); }; });
    ui_.button("quickBtnNode", {anniu(1), getLanText("LabUnTipD3"), 28}, [this] {
        if (!isSending(Req::GuildAutoEnterGuild)) send(Req::GuildAutoEnterGuild);
    });
    // These two requests belong to the dialogs opened from here, so their replies are picked up by
    // afterMerge() and not by cbRequest(). The page is redrawn first, because enterIfMember() may
    // close the layer.
    afterMerge(*this, {Req::GuildApplyGuild, Req::GuildCreateGuild}, [this] {
        showPage();
        enterIfMember();
    });
}

// One button serves two states: with 1 it opens the application form, with 2 it withdraws the
// application. With another value it is hidden.
void UNListLayer::fill(const Ui& row, const GuildInfo& guild) {
    const bool applied = guild.apply_state == hasApplied;
    row.show("btnApply", applied || guild.apply_state == mayApply);
    const ButtonLook look{anniu(applied ? 3 : 2), getLanText(applied ? "T_cancel" : "LabUnTipC7"), 35,
                          applied ? Click::close : Click::sure, 0.7f};
    row.button("btnApply", look, [this, applied, guild] {
        // The withdrawal names page and search as doRequest() does; its reply goes through
        // showPage() as well.
        if (applied)
            send(Req::GuildCancelApply,
                 {{"guid", guild.guid}, {"page", idx_}, {"search_name", ComFunc::encodeURI(findName_)}});
        else
            open<UNApplyLayer>(*this, guild, idx_, findName_);
    });
}

void UNListLayer::cbRequest(Request request, const Json& reply) {
    if (request != Req::GuildAutoEnterGuild) GuildListLayer::cbRequest(request, reply);
    enterIfMember();  // also when an application was accepted while he was reading
}

// Goes by the player's own guild id and not by the kind of reply, so it may be called after any of
// them; without a guild it does nothing.
void UNListLayer::enterIfMember() {
    if (!user().guild_id_.empty()) deleteMe(Changed::yes);
}

void UNListViewLayer::fill(const Ui& row, const GuildInfo& guild) {
    // With btnApply gone, btnView is moved. The click is set on the head that showGuild() has
    // already filled, and a guild led by the player himself opens no menu.
    row.show("btnApply", false);
    row.get("btnView").pos.x = 940;
    row.keep<ComLeaderHead>("head").onClick = [this, guild] {
        if (guild.uid != user().uid_) openPlayerMenu(*this, guild.leader, {.canBlock = true});
    };
}

// Three sources share one mark, so it stays lit until none of them is waiting.
bool CityTips::guild() {
    return the<LaborUnionData>().getGuildRed() || the<RedBagData>().getMyRedEnvelopeRed() ||
           FromHall::technologyRedTip();
}

CLayerBase* FromCity::guildList(Node& city) {
    return &open<UNListLayer>(city);
}
