/*
 * Shows the guild rankings taken when the layer was constructed, and the members of one guild on
 * request. Choosing a tab leads to select(), which swaps the rows, the headings and the player's
 * own line. An info button either opens a guild's card or sends a request for its members; the
 * reply opens the detail popup, which reads them from the store.
 */
#include "app/scenes/UI/MainCity/LaborUnion/Loong/LoongScoreLayer.h"

#include "app/Common/Awards/AwardLine.h"
#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Icons/ComLeaderHead.h"
#include "app/Common/Lists/RankRow.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Guild/LoongData.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/Awards.h"
#include "app/Openers/Guilds.h"
#include "app/Openers/Players.h"

namespace {

constexpr std::string_view tabs[]{"now", "last", "history"};

void showAward(const Ui& ui, std::string_view path, const Json& award, float size = 22) {
    addAwards(ui.put<ColorLabel>(path), ComFunc::TidyAwardData(award), {}, size);
}

}  // namespace

LoongScoreLayer::LoongScoreLayer() : CLayerBase{{.bDark = true}}, ranking_(the<LoongData>().getLoongScoreData()) {}

void LoongScoreLayer::initUI() {
    loadDialog("CSB/MainCity/LaborUnion/Loong/LoongScoreLayer.csb");
    // Set up before the tabs, because select() reloads it through list_. The grid shows rows_, so
    // whoever changes rows_ must call reload() afterwards.
    list_ = &ui_.grid("list", {872, 100}, "CSB/MainCity/LaborUnion/Loong/LoongScoreRow.csb", rows_,
                      [this](const Ui& row, const Json& guild, int index) { fill(row, guild, index); });
    BtnListNode::Items items;
    // Tabs count from 1 and stand 120 apart: the third lies at -240, and select() turns its number
    // into tabs[2].
    for (int tab = 1; tab <= std::ssize(tabs); ++tab)
        items.push_back({.spOn = "IMGUI/MainCityRes/RecordAndOrderRes/orderSelect.png",
                         .spOff = "IMGUI/MainCityRes/RecordAndOrderRes/orderNormal.png",
                         .itag = tab,
                         .pt = {0, -120.f * float(tab - 1)},
                         .text = getLanText(formatText("DragonTab%d", tab)),
                         .fontsiz = 30,
                         .fucb = [this](int chosen) { select(chosen); }});
    ui_.get("tabs").add<BtnListNode>(std::move(items)).setState(1);
    // Hours, minutes and seconds: 3725 seconds left give 1, 2 and 5. Once the time is up the text
    // is empty.
    ui_.countdown("countdown", ranking_["next_cal_time"].toInt(), {.wording = [](int64_t left) {
                      return left > 0 ? getLanText("UnLoongSTip3", left / 3600, left / 60 % 60, left % 60) : "";
                  }});
}

void LoongScoreLayer::select(int tab) {
    tab_ = tabs[tab - 1];
    const Json board = ranking_[tab_];
    rows_ = board["top20"].items();
    ComFunc::shwNoTip(ui_.get("empty"), {}, rows_.size());
    // The history has the leader in the third column and the score in the fourth; the other tabs
    // have the score and then the award. fill() follows the same split.
    const bool history = tab_ == "history";
    ui_.text("head3", getLanText(history ? "GuildListMaster" : "DragonPoints"));
    ui_.text("head4", getLanText(history ? "DragonPoints" : "DragonAward"));
    list_->reload();
    showOwnLine(board["me"]);
}

void LoongScoreLayer::showOwnLine(const Json& mine) {
    const int64_t rank = mine["rank"].toInt();
    // The board lists twenty guilds, so a rank of 0 or 21 gets the wording for the unranked and no
    // award. With no rows at all the whole line is hidden below.
    const bool ranked = rank >= 1 && rank <= 20, any = !rows_.empty();
    ui_.text("myRank", !any ? "" : ranked ? getLanText("UnLoongSTip4", rank) : getLanText("UnLoongSTip7"));
    ui_.text("myScore", any ? getLanText("UnLoongSTip5", mine["score"].toInt()) : "");
    auto& award = ui_.put<ColorLabel>("myAward");
    if (any && ranked && tab_ != "history") {  // which earns nothing
        award.addString(getLanText("UnLoongSTip6"), Palette::aside, 22);
        addAwards(award, ComFunc::TidyAwardData(mine["member_award"]), {}, 22);
    }
    ui_.button("myInfo", {anniu(2), getLanText("DragonInfo")}, [this] {
        // The tab is read at the tap, so the button follows a later change of tab.
        if (tab_ == "history") return openGuildCard(*this, user().guild_id_);
        askForMembers(user().guild_id_, user().guild_name_);
    });
    ui_.show("mine", any);
}

// Writes the cells of both layouts each time and blanks those that the tab doesn't use, so a row
// filled again keeps nothing from another tab.
void LoongScoreLayer::fill(const Ui& row, const Json& guild, int index) {
    const bool history = tab_ == "history";
    showRank(row, index + 1);
    row.text("guild", guild["guild_name"]);
    row.text("leader", history ? guild["leader_name"] : Json(""));
    row.text("score", history ? Json("") : guild["score"]);
    row.text("bestScore", history ? guild["score"] : Json(""));
    showAward(row, "award", history ? Json() : guild["member_award"]);
    // Holds its own guild instead of an index, since rows_ is replaced when the tab changes.
    row.button("info", {anniu(2), getLanText("DragonInfo")}, [this, guild] {
        // Other guilds show their members for the running period only, while the player's own line
        // does so for the last one too.
        if (tab_ != "now") return openGuildCard(*this, guild["guid"].toText());
        askForMembers(guild["guid"].toText(), guild["guild_name"].toText());
    });
}

void LoongScoreLayer::askForMembers(const std::string& guid, const std::string& name) {
    // One request at a time, because asked_ holds a single name: a second tap before the reply
    // would put the wrong guild's name above the members.
    if (isSending(Req::SingleGuildLoongTop)) return;
    asked_ = name;
    send(Req::SingleGuildLoongTop, {{"guid", guid}, {"top_type", tab_}});
}

void LoongScoreLayer::cbRequest(Request, const Json&) {
    open<LoongScoreDetail>(*this, asked_);
}

// Reads the members from the store at construction, so it must be opened after the reply has come,
// as cbRequest() does.
LoongScoreDetail::LoongScoreDetail(std::string guild)
    : CLayerBase{{.bDark = true}},
      guild_(std::move(guild)),
      rows_(the<LoongData>().getLoongScoreDetailData()["total"].items()) {}

void LoongScoreDetail::initUI() {
    loadDialog("CSB/MainCity/LaborUnion/Loong/LoongScoreDetail.csb");
    ui_.text("title2", getLanText("UnLoongSTip2", guild_));
    ui_.show("empty", rows_.empty());
    ui_.grid("list", {776, 80}, "CSB/MainCity/LaborUnion/Loong/LoongScoreMember.csb", rows_,
             [this](const Ui& row, const Json& member, int index) {
                 // Alternates two backgrounds: index 0 takes picture 2, index 1 takes picture 1.
                 row.picture("back", formatText("IMGUI/MainCityRes/LaborUnionRes/cellBg%d.png", (index + 1) % 2 + 1));
                 showRank(row, index + 1);
                 auto& head = row.keep<ComLeaderHead>("head");
                 head.updateUI(PlayerHead::of(member));
                 head.onClick = [this, member] {
                     // A tap on the player's own head does nothing.
                     if (member["uid"].toText() != user().uid_) openPlayerMenu(*this, member, {.canBlock = true});
                 };
                 row.text("name", member["name"]);
                 row.text("points", member["jifen"].toInt());
                 showAward(row, "award", member["member_award"]);
             });
}
