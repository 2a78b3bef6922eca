/*
 * Lets the player pick one of three difficulties and go out: to a fight with a team of his choice,
 * or, where he has already won, to a sweep that takes only a request. What is open, won or left is
 * worked out from AcheronData at each call, so updateUI() alone brings the screen up to date. It
 * runs on entering, after a choice, after a reply and when a new day's data is in.
 */
#include "app/scenes/UI/MainCity/Acheron/WarcraftComeLayer.h"

#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/AcheronData.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Player/User.h"
#include "app/scenes/Fight/TeamSetup/FightChooseLayer.h"
#include "app/scenes/UI/MainCity/Acheron/ExpeditionDrops.h"
#include "app/scenes/UI/MainCity/Acheron/WarcraftBattleWin.h"
#include "engine/base/Settings.h"

namespace {

constexpr int difficulties = 3;

// The level is part of the name: at level 30, difficulty 2 is "mon_30_2". A level gained leads to
// other rooms, and wins in the old ones no longer count.
std::string roomOf(int difficulty) {
    return formatText("mon_%d_%d", user().lv_, difficulty);
}

const SpecialDungeon& course() {
    return the<AcheronData>().getInfoById("mon");
}

// An entry counts as won unless it is the boolean false. One that is not a boolean counts whatever
// its value.
bool isCanClear(int difficulty) {
    const Json won = course().has_play[roomOf(difficulty)];
    return won.exists() && (!won.isBool() || won.toBool());
}

bool isCanFight(int difficulty) {
    return difficulty == 1 || isCanClear(difficulty - 1);
}

int64_t triesADay() {
    return the<DICT>().sepcialDungeonWorldConfig["mon"]["max_times"].toInt();
}

// Kept from falling below 0, because goOut() tests for exactly 0: with 5 tries a day and 6 made,
// this gives 0 and not -1.
int64_t triesLeft() {
    return std::max<int64_t>(0, triesADay() - course().today_times);
}

std::string settingsKey() {
    return "WarcraftComeLayer" + user().uid_;
}

}  // namespace

void WarcraftComeLayer::initUI() {
    loadDialog("CSB/MainCity/Acheron/WarcraftCome/WarcraftComeLayer.csb");
    const std::string kept = the<Settings>().getText(settingsKey());
    // Anything but "2" or "3", also when nothing has been kept, leaves difficulty 1.
    if (kept == "2" || kept == "3") difficulty_ = kept[0] - '0';
    ui_.button("ruleNode", {"IMGUI/Common/helpIcon.png"}, [] { CommonRules::showDlg("warcraft"); });
    for (int i = 1; i <= difficulties; ++i)
        ui_.part(formatText("Node_%d", i))
            .button("door", {formatText("IMGUI/MainCityRes/AcheronRes/lair%d.png", i)}, [this, i] { choose(i); })
            .setSelectSacle(1);
    afterMerge(*this, {Req::NewDayInfo}, [this] { updateUI(); });
}

void WarcraftComeLayer::choose(int difficulty) {
    if (!isCanFight(difficulty)) return showToast(getLanText("WarcraftComeLayerTip1"));
    difficulty_ = difficulty;
    updateUI();
}

void WarcraftComeLayer::updateUI() {
    // A difficulty kept from before may be closed at the present level. The first one is open at
    // every level, so it is the one to fall back to.
    if (!isCanFight(difficulty_)) difficulty_ = 1;
    the<Settings>().set(settingsKey(), std::to_string(difficulty_));
    the<Settings>().flush();
    for (int i = 1; i <= difficulties; ++i) {
        const Ui cell = ui_.part(formatText("Node_%d", i));
        cell.show("selected", i == difficulty_);
        cell.show("coverBox", !isCanFight(i));
    }
    showDrops(ui_, the<DICT>().getSepcialRoomsCfgById(roomOf(difficulty_)));
    ui_.text("leftText", getLanText("DungeonInfoTip6", triesLeft(), triesADay()));
    ui_.button("goToNode",
               {anniu(2), getLanText(isCanClear(difficulty_) ? "ShaoDang" : "Text_GodWeaponPlaceFloor1"), 35},
               [this] { goOut(); });
    UIRedTipEx::extend(ui_.get("goToNode"), {86, 26}, the<AcheronData>().getWarcraftRed());
}

void WarcraftComeLayer::goOut() {
    if (triesLeft() == 0) return showToast(getLanText("AcheronTip2"));
    const std::string room = roomOf(difficulty_);
    // The first win has to be fought for. The return keeps the sweep below from being sent as
    // well.
    if (!isCanClear(difficulty_))
        return void(
            open<FightChooseLayer>(*this, FightChooseLayer::Params{.dungeonType = DungeonType::Warcraft,
                                                                   .roomCfg = the<DICT>().getSepcialRoomsCfgById(room),
                                                                   .reqData = {{"room_id", room}}}));
    // Further taps do nothing while a sweep is on its way, so they send no second one.
    if (!isSending(Req::DungeonClearExpeditionMon)) send(Req::DungeonClearExpeditionMon, {{"room_id", room}});
}

// The sweep is the only request that this layer sends, so a reply needs no test before the awards
// are opened.
void WarcraftComeLayer::cbRequest(Request, const Json&) {
    updateUI();
    open<WarcraftBattleWin>(*this, AwardWindow::Of::sweep);
}
