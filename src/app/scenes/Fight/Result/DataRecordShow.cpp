/*
 * Lists the damage dealers of both sides as rows of head, total and bar, read from the hurt record
 * of FightDirector when the window opens. The mode decides whether it shows the word of victory
 * and ignores touches at first.
 */
#include "app/scenes/Fight/Result/DataRecordShow.h"

#include "app/Common/Icons/ComLeaderHead.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Leader/LeaderInfo.h"
#include "app/Data/Rules/LeaderLook.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/TeamSetup/EnemyPreview.h"

namespace {

// Leader data is asked for first, so an enemy that carries it gets a leader's head. Only a unit
// that is neither leader nor enemy falls through to the hero's portrait.
void addOneHead(Node& holder, const CardInfo& unit) {
    if (const auto& leader = unit.leaderInfo)
        holder.add<ComLeaderHead>(PlayerHead{
            {ComFunc::getShowLeader(leader->leader_id, leader->shaper), leader->avatar_info.frame}, leader->lv});
    else if (unit.infoType == InfoType::enemy)
        holder.add<PreviewHead>(unit.record.with("cid", unit.cid));
    else
        holder.add<ComHeroHead>(HeroPortrait::of(unit.cid, unit.base.lv_, unit.stage, unit.star));
}

}  // namespace

void addStatisticsButton(const Ui& ui, CLayerBase& screen) {
    ui.button("dataBtn", {"IMGUI/BattleField/DataRecord/dataBtn.png"}, [&screen] { open<DataRecordShow>(screen); });
}

void DataRecordShow::initUI() {
    loadCsbFile("CSB/BattleField/DataRecord.csb");
    const FightHurtRecord& record = the<FightDirector>().getSoldierHurtRecord();
    // Both sides are measured against the same largest value, so their bars can be compared across
    // the screen.
    showSide("army", record.getFinalData(SoldierGroupType::Army), record.getMaxHurt().value_or(0));
    showSide("enemy", record.getFinalData(SoldierGroupType::Enemy), record.getMaxHurt().value_or(0));
    ui_.show("victory", mode_ == Mode::asWinScreen);
    if (mode_ == Mode::onDemand) return;
    ui_.get("frame").pos.y -= 46;
    // The timer does nothing by itself; touchBegan only asks whether it still runs. On demand it
    // is not started, and the first touch closes the window.
    sleep_ = after(1, [] {});
}

void DataRecordShow::showSide(std::string_view holder, const std::vector<FightHurtRecord::Entry>& dealers,
                              int64_t largest) {
    float y = 560;
    for (const FightHurtRecord::Entry& dealer : dealers) {
        auto& row = ui_.get(holder).add<UiNode>(holder == "army" ? "CSB/BattleField/ArmyRecordRow.csb"
                                                                 : "CSB/BattleField/EnemyRecordRow.csb");
        // The step is taken before the row is placed: the first stands at 460, the second at 360,
        // a fifth at 60.
        row.pos = {0, y -= 100};
        row.ui().text("total", dealer.totalHurt);
        row.ui().bar("share", dealer.totalHurt, largest);
        if (dealer.cardInfo) addOneHead(row.ui().get("head"), *dealer.cardInfo);
        // Dealers that tie at the largest value are all marked; a row without card data is not.
        row.ui().show("mvp", dealer.cardInfo && dealer.totalHurt == largest);
    }
}

bool DataRecordShow::touchBegan(const Touch&) {
    if (!sleep_.running()) deleteMe();
    return true;
}
