/*
 * Lists the guild's technologies with their present and next levels, and lets members spend herbs
 * to shorten running research. `rows_` is a copy of the shared map data, taken anew after each
 * reply and purchase. A tick every half second redraws the countdowns from that copy and asks the
 * server again when research has run out. Drawing a row and pressing its button apply the same
 * conditions, so both must change together.
 */
#include "app/scenes/UI/SLG/SLGUI/SLGTechnologyNode.h"

#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Guild/LaborUnionData.h"
#include "app/Data/Rules/GameTime.h"
#include "app/Data/Rules/ResIcons.h"
#include "app/Network/ServerClock.h"
#include "app/Openers/GuildHall.h"
#include "app/scenes/UI/SLG/SLGUI/ResourceBar.h"

namespace {

constexpr Color lacking{255, 90, 70};
constexpr const char* icons[]{"IMGUI/SLGRes/Technology/iconGo.png", "IMGUI/SLGRes/Technology/iconAttack.png"};

SLGData& map() {
    return the<SLGData>();
}

int64_t now() {
    return the<ServerClock>().getTimeStamp();
}

// A level past the last one has no row; callers take that as the highest level being reached.
Json rowOf(int lv) {
    return the<DICT>().guildSkillCfg[std::to_string(lv)];
}

int guildLevel() {
    return the<LaborUnionData>().getMyUnInfo().lv;
}

bool isAllowed(const Json& next) {
    return next.exists() && guildLevel() >= next["need_guild_lv"].toInt();
}

double bonusOf(const SLGData::Technology& technology, const Json& row) {
    // The column is named after the technology, and the bonus is given as a total percentage: 0.05
    // becomes 105.
    return row[technology.typ + "_add"].toReal() * 100 + 100;
}

}  // namespace

CLayerBase* FromHall::technology(Node& hall) {
    return &open<SLGTechnologyNode>(hall);
}

void SLGTechnologyNode::initUI() {
    loadDialog("CSB/SLG/SLGTechnologyNode.csb");
    // A purchase can change the herbs, which decide the colours and the button of each row.
    ui_.keep<ResourceBar>("resources").onBought = [this] { updateUI(); };
    list_ = &ui_.grid(
        "list", {1010, 170}, "CSB/SLG/SLGTechnologyCellNode.csb", rows_,
        [this](const Ui& cell, const SLGData::Technology& technology, int index) { showRow(cell, technology, index); });
    every(0.5, [this] { update(); });
    whenOutdated(*this, [this] { map().sendRequest(*this, Req::GuildTechInfo); });
}

void SLGTechnologyNode::updateUI() {
    rows_ = map().getGuilTechInfo();
    list_->refresh();
    const int64_t left = map().getGuilTechTimes();
    ui_.text("restAddTimes", getLanText("SLGEightTop3") + std::to_string(left), left < 1 ? lacking : Color::white);
}

// Research that has ended brings the next level with fresh information, which is asked for once.
void SLGTechnologyNode::update() {
    const bool hasEnded = std::ranges::any_of(rows_, [](const SLGData::Technology& technology) {
        // An end time of 0 means nothing is running. Research whose next level is missing or
        // barred by the guild's level is left out, as its end is no reason to ask.
        return technology.end_time > 0 && technology.end_time <= now() && isAllowed(rowOf(technology.lv + 1));
    });
    if (hasEnded && !isSending(Req::GuildTechInfo)) {
        // Clearing the ended times in the copy keeps the next tick from asking again; the reply
        // brings the real values. While a request is still under way nothing is cleared, so a
        // later tick can try again.
        for (SLGData::Technology& technology : rows_)
            if (technology.end_time <= now()) technology.end_time = 0;
        map().sendRequest(*this, Req::GuildTechInfo);
    }
    list_->refresh();
}

void SLGTechnologyNode::showRow(const Ui& cell, const SLGData::Technology& technology, int index) {
    const Json row = rowOf(technology.lv), next = rowOf(technology.lv + 1);
    const auto wordOf = [index](const char* table) { return Language::getLanTable(table)[size_t(index)].toText(); };
    cell.picture("icon", icons[std::clamp(index, 0, 1)]);
    cell.text("sName", wordOf("SLGEightTop4") + " Lv." + std::to_string(technology.lv));
    cell.text("sHelpTip", wordOf("SLGEightTop5"));
    cell.text("sAddNum", getLanText(index == 1 ? "SLGEightTop7" : "SLGEightTop8", bonusOf(technology, row)));
    cell.show("lvMax", !next.exists());
    cell.show("nextNode", next.exists());
    // Everything below describes the next level, so a finished technology stops here.
    if (!next.exists()) return;

    const int64_t need = next["need_herbs"].toInt(), herbs = map().getMySGRes("herb");
    cell.text("sNextLv", formatText("Lv.%d  %.2f%%", technology.lv + 1, bonusOf(technology, next)));
    cell.text("needGuildLv", getLanText("SLGNightTop1", next["need_guild_lv"].toInt()),
              isAllowed(next) ? Color::white : lacking);
    cell.text("herbs", std::to_string(herbs) + '/' + std::to_string(need), herbs < need ? lacking : Color::white);
    const bool isRunning = isAllowed(next) && technology.end_time > now();
    cell.text("downTime", isRunning ? ComFunc::getHourMinSec(technology.end_time - now()).text() : "");
    // This only picks the look of the button. It can be pressed either way, and `accelerate` then
    // says what is lacking.
    const bool isLive = isAllowed(next) && herbs >= need && map().getGuilTechTimes() > 0;
    cell.button("stateBtn", {anniu(isLive ? 2 : 6), getLanText("CorwAddSpeed")},
                [this, technology, next] { accelerate(technology, next); });
}

void SLGTechnologyNode::accelerate(const SLGData::Technology& technology, const Json& next) {
    const int64_t need = next["need_herbs"].toInt();
    // The first failed condition gives the toast: guild level, then remaining tries, then herbs.
    // Tries and herbs are read afresh at the click, not taken from the drawn row.
    if (!isAllowed(next)) return showToast(getLanText("LabUnTipE7", next["need_guild_lv"].toInt()));
    if (map().getGuilTechTimes() < 1) return showToast(getLanText("SLGSOneTip4"));
    if (map().getMySGRes("herb") < need) return showToast(getLanText("notEnough"));
    open<TipNode>(*this, TipNode::okCancel(getLanText("SLGNightTop2", need), [this, technology] {
        // Research may end while the question is open, so the time is checked again on consent; if
        // it is over, nothing is sent. A second consent during a running request is dropped too.
        if (technology.end_time > now() && !isSending(Req::GuildAccelerateTech))
            map().sendRequest(*this, Req::GuildAccelerateTech, {{"tech", technology.typ}});
    }));
}
