/*
 * Runs the screen of daily trials and the small accessors that read a trial from configuration,
 * player progress and clock. The screen stays hidden until the server answers its first request;
 * after that the cells are redrawn on merged changes and on return to the screen, and their tries
 * or countdown twice a second. A tap on a door or on the sweep button passes mayPlay() before it
 * opens the difficulty or sweep dialog. A chosen difficulty comes back through a weak callback and
 * opens the team setup.
 */
#include "app/scenes/UI/MainCity/ActivityDungeon/ActivityDungeonLayer.h"

#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/AcheronData.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/GameTime.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/Network/ServerClock.h"
#include "app/Openers/Shops.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/MainCity/ActivityDungeon/ActFightChooseLayer.h"
#include "app/scenes/UI/MainCity/ActivityDungeon/ActivityDungeonClear.h"
#include "app/scenes/UI/MainCity/ActivityDungeon/ActivityDungeonDifficulty.h"
#include "app/scenes/UI/MainCity/ActivityDungeon/ActivityDungeonResult.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"
#include "rules/battles/DailyTrials.h"

namespace {

constexpr int trials = int(DailyTrials::kinds.size());

std::string cellOf(int index) {
    return formatText("trial%d", index);
}

// True while the guide stands at any of the trials, not just at the one that was tapped.
bool isGuided() {
    for (int i = 1; i <= trials; ++i)
        if (NewbieDialog::getOpenStep() == DailyTrial::at(i).guide) return true;
    return false;
}

}  // namespace

// Numbers start at 1, and anything outside the table throws. The order matters beyond this
// function, because the number also picks the cell, the door's picture and the team screen's hint.
// The table is static, so callers may keep the reference.
const DailyTrial& DailyTrial::at(int index) {
    static constexpr std::array<DailyTrial, trials> all{{{"fly", Feature::fly, "3_8"},
                                                         {"sky", Feature::sky, "3_9"},
                                                         {"party", Feature::party, "4_2"},
                                                         {"food", Feature::food, "4_9"}}};
    return all.at(size_t(index - 1));
}

Json DailyTrial::config() const {
    return the<DICT>().sepcialDungeonWorldConfig[world];
}

const SpecialDungeon& DailyTrial::course() const {
    return the<AcheronData>().getInfoById(world);
}

int64_t DailyTrial::triesLeft() const {
    // Held at 0, so that more plays than the configured maximum don't give a negative count.
    return std::max<int64_t>(0, config()["max_times"].toInt() - course().today_times);
}

// Seconds until the rest after a win is over. With no tries left it is 0, so the cell then shows
// the used-up tries and not a countdown to nothing.
int64_t DailyTrial::restLeft() const {
    const int64_t left = course().last_win_times + DailyTrials::restAfterWin - the<ServerClock>().getTimeStamp();
    return triesLeft() > 0 ? std::max<int64_t>(0, left) : 0;
}

Json DailyTrial::difficulty(int number) const {
    // Rooms are found by world and number, such as "fly_3".
    return the<DICT>().getSepcialRoomsCfgById(formatText("%s_%d", world, number));
}

CLayerBase* FromCity::dailyTrials(Node& city) {
    return &open<ActivityDungeonLayer>(city);
}

bool CityTips::dailyTrials() {
    return the<AcheronData>().getActivityRedTip();
}

void ActivityDungeonLayer::initUI() {
    loadDialog("CSB/MainCity/ActivityDungeon/ActivityDungeonLayer.csb", Outside::never);
    ui_.button("btnHelp", {"IMGUI/Common/helpIcon.png"},
               [] { CommonRules::showDlg(BUYSERVER ? "activityDungeonNew" : "activityDungeon"); });
    // Hidden until cbRequest() has the first answer, so no cells are seen before they are filled.
    ui_.show("viewNode", false);
    afterMerge(*this, {Req::NewDayInfo}, [this] { updateUI(); });
    // The sweep is sent by the dialog, which closes itself on the answer, so the spoils are opened
    // from this screen, which stays.
    afterMerge(*this, {Req::DungeonSpecialClear}, [this] {
        updateUI();
        open<ActivityDungeonResult>(*this, AwardWindow::Of::sweep);
    });
    // Twice a second keeps a countdown in seconds from visibly skipping one. Only the times are
    // rewritten, not the whole cell.
    every(0.5, [this] {
        for (int i = 1; i <= trials; ++i) showTries(i);
    });
    send(Req::DungeonSpecialDungeonInfo);
}

// A battle is over.
void ActivityDungeonLayer::onEnter() {
    // Before the first answer there is nothing to refresh, and cbRequest() will fill the cells.
    if (ui_.get("viewNode").visible) updateUI();
}

void ActivityDungeonLayer::cbRequest(Request, const Json&) {
    ui_.show("viewNode");
    updateUI();
    offerGuides();
}

void ActivityDungeonLayer::updateUI() {
    for (int i = 1; i <= trials; ++i) show(i);
}

void ActivityDungeonLayer::show(int index) {
    const DailyTrial& trial = DailyTrial::at(index);
    const Json config = trial.config();
    const Ui cell = ui_.part(cellOf(index));
    // Two separate questions: `open` asks whether the trial can be joined and rules the cover, the
    // times and the sweep button; `unlocked` asks about the feature and only picks which text
    // explains the opening.
    const bool open = the<AcheronData>().canJoinById(trial.world);
    const bool unlocked = ComFunc::checkOpen(trial.feature, Quiet::yes);
    cell.button("door", {formatText("IMGUI/MainCityRes/ActivityDungeonRes/activityDungeonImg%d.png", index)},
                [this, index] { play(index); })
        .setSelectSacle(1);
    cell.text("play_fun", config["play_fun"]);
    cell.text("fight_condition", config["fight_condition"]);
    cell.text("can_get", config["can_get"]);
    cell.text("stamina", trial.difficulty(1)["stamina"].toInt());
    cell.text("open_desc", unlocked ? config["open_desc"]
                                    : the<DICT>().serverguidHelpConfig[std::to_string(int(trial.feature))]["desc"]);
    cell.show("cover", !open);
    cell.show("timesBg", open);
    cell.show("btnClear", open);
    cell.button("btnClear", {"IMGUI/MainCityRes/ActivityDungeonRes/oneKeyClear.png"}, [this, index] { sweep(index); });
    UIRedTipEx::extendDouble(cell.get("double"), {}, the<UserData>().checkDouble(trial.world).value_or(0));
    showTries(index);
}

void ActivityDungeonLayer::showTries(int index) {
    const DailyTrial& trial = DailyTrial::at(index);
    const int64_t rest = trial.restLeft();
    // A rest of 125 seconds is passed as 2 and 5. Without a rest, the tries left and the daily
    // maximum are shown.
    ui_.part(cellOf(index))
        .text("times", rest > 0 ? getLanText("ActivityDTip5", rest / 60, rest % 60)
                                : getLanText("ActivityDTip6", trial.triesLeft(), trial.config()["max_times"].toInt()));
}

// Shared by playing and sweeping, so a trial that is resting can't be swept either. The checks run
// in order and the first that fails gives the one message; the feature comes first, and its check
// is made without Quiet here.
bool ActivityDungeonLayer::mayPlay(const DailyTrial& trial) const {
    if (!ComFunc::checkOpen(trial.feature)) return false;
    const int64_t needLv = trial.config()["need_lv"].toInt();
    if (trial.triesLeft() <= 0)
        showToast(getLanText("ComFuncDayTimeOver"));
    else if (trial.restLeft() > 0)
        showToast(getLanText("ActivityDTip4"));
    else if (!the<AcheronData>().canJoinById(trial.world))
        return false;  // its cover says when
    else if (user().lv_ < needLv)
        showToast(getLanText("ComFuncHeroLvOpen", needLv));
    else
        return true;
    return false;
}

void ActivityDungeonLayer::play(int index) {
    const DailyTrial& trial = DailyTrial::at(index);
    if (!mayPlay(trial)) return;
    // The price of the first difficulty is the measure, the same number the cell shows, because
    // the difficulty isn't chosen yet. A guided player goes on without it, so the guide isn't cut
    // short by the stamina shop.
    if (user().stamina_ < trial.difficulty(1)["stamina"].toInt() && !isGuided()) return openBuyStamina(*this);
    // The callback is tied to this screen, since the dialog calls it later and the team setup is
    // opened from here.
    open<ActivityDungeonDifficulty>(*this, index, WeakCallback<int>{*this, [this, index](int difficulty) {
                                                                        open<ActFightChooseLayer>(*this, index,
                                                                                                  difficulty);
                                                                    }});
}

void ActivityDungeonLayer::sweep(int index) {
    if (mayPlay(DailyTrial::at(index))) open<ActivityDungeonClear>(*this, index);
}

void ActivityDungeonLayer::offerGuides() {
    NewbieDialog::offer(*this, [this] {
        GuideSteps steps;
        // All the trials are offered together, each under its own guide name, and only the first
        // brings a text. The difficulty dialog follows with step 4.
        for (int i = 1; i <= trials; ++i)
            steps.push_back({.serverStep = std::string(DailyTrial::at(i).guide),
                             .myStep = 3,
                             .touchNode = ui_.part(cellOf(i)).get("door"),
                             .text = i == 1 ? getLanText("ActivityDTip7") : ""});
        return steps;
    });
}
