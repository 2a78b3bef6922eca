/*
 * Shows a ranking of the guild's members or of all guilds, along with the player's or the guild's
 * own figures. Choosing a tab sends that tab's request and at once draws what MonsTowerData
 * already holds; the reply then draws again through updateUI. rows_ is rebuilt each time, and the
 * grid shows what it holds.
 */
#include "app/scenes/UI/MainCity/LaborUnion/Tower/MonsTowerScoreLayer.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Guild/MonsTowerData.h"
#include "app/Data/Player/User.h"
#include "app/scenes/UI/MainCity/LaborUnion/ColorRanking.h"

void MonsTowerScoreLayer::initUI() {
    loadDialog("CSB/MainCity/LaborUnion/MonsTowerScoreLayer.csb");
    const auto choose = [this](int tab) {
        tab_ = Tab(tab);
        send(tab_ == members ? Req::GuildMonTowerTop : Req::GuildAllMon_TowerTop);
        updateUI();
        // list_ is null until the grid is built, which happens after the tabs.
        if (list_) list_->reload();  // from its top
    };
    ui_.keep<BtnListNode>(
           "tabs",
           BtnListNode::Items{{.itag = members, .text = getLanText("MonsTowerMembers"), .fucb = choose},
                              {.itag = guilds, .pt = {190, 0}, .text = getLanText("MonsTowerGuilds"), .fucb = choose}})
        .setState(members);
    list_ = &ui_.grid("tableNode", {575, 40}, "CSB/MainCity/LaborUnion/MonsTowerScoreCell.csb", rows_,
                      [](const Ui& cell, const Row& row, int index) {
                          // index counts from 0 and ranks from 1, so the top row gets the colour
                          // of rank 1.
                          const Color color = ColorRanking::colorOf(index + 1);
                          cell.text("rank", row.rank, color);
                          cell.text("name", row.name, color);
                          cell.text("first", row.first, color);
                          cell.text("second", row.second, color);
                      });
}

void MonsTowerScoreLayer::updateUI() {
    // Old rows go first, because both show methods only append.
    rows_.clear();
    tab_ == members ? showMembers() : showGuilds();
    ui_.show("empty", rows_.empty());
    if (list_) list_->refresh();
}

void MonsTowerScoreLayer::showMembers() {
    ui_.text("textTip1", getLanText("WLabor11"));
    ui_.text("textTip2", getLanText("MonsTowerTip6"));
    ui_.text("textTip3", getLanText("MonsTowerTip7"));
    ui_.picture("PersonBest", "IMGUI/MainCityRes/LaborUnionRes/TripodRes/PersonBest.png");
    Json own;
    for (const Json& member : the<MonsTowerData>().getTowerTopData().items()) {
        // Takes the first entry with the player's uid. If there is none, own stays empty and both
        // figures below fall back to 0.
        if (!own.exists() && member["uid"].toText() == user().uid_) own = member;
        // The size is read before the row is added, so the first row is numbered 1 and the numbers
        // follow the order of the data.
        rows_.push_back({formatText("%d.", rows_.size() + 1), member["name"].toText(), member["attack_cnt"].toText("0"),
                         member["total_dmg"].toText("0")});
    }
    ui_.text("myNum1", own["attack_cnt"].toText("0"));
    ui_.text("myNum2", own["total_dmg"].toText("0"));
}

void MonsTowerScoreLayer::showGuilds() {
    ui_.text("textTip1", getLanText("MonsTowerScoreLayerTip1"));
    ui_.text("textTip2", getLanText("MonsTowerScoreLayerTip2"));
    ui_.text("textTip3", getLanText("MonsTowerScoreLayerTip3"));
    ui_.picture("PersonBest", "IMGUI/MainCityRes/LaborUnionRes/MonsTowerScore/guildSp.png");
    const Json& top = the<MonsTowerData>().getTowerGuildTop();
    // The rank column stays blank for guilds; the own guild's rank comes in a field apart from the
    // list.
    for (const Json& guild : top["guilds"].items())
        rows_.push_back({"", guild["name"].toText(), guild["score"].toText("0"), guild["best_score"].toText("0")});
    ui_.text("myNum1", top["my_guild_rank"].toText("0"));
    ui_.text("myNum2", top["my_guild_score"].toText("0"));
}
